/*
 * Fills, replaces and empties the ship slots of the fleet on the fleet screen, and queues each
 * accepted change for the back end. Opening the list sets the kind of ship and the slot to replace
 * and copies the fleet's slots; clicks on cells then change only the copy, and the confirm hands
 * it to CommitShips. Slot 0 is the carrier's and the slots after it are the warships', which the
 * list, the picks and the ship window all rely on. A change of slots and a drag on the grid both
 * end in Commit, where the lineup must be accepted before anything is written.
 */
#include "facilities/command/fleet_ships.h"

#include "backend/manager_playfab.h"
#include "core/kit/drag.h"
#include "core/kit/elements.h"
#include "core/records/empty_slot.h"
#include "core/texts/texts.h"
#include "facilities/command/manager_formation.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "lobby/ships/ship_stats.h"
#include "lobby/ships/ship_window.h"
#include "rules/fleet.h"
#include "rules/formation.h"
#include "rules/items.h"
#include "specs/calculate_ship.h"
#include "specs/ship_list.h"

COMPONENT(FleetShips)
HANDLERS(FleetShips, Formation_ShipClick, Formation_ShipChange, Formation_EquipShipConfirm, Formation_ShipRelease,
         Formation_ShipInfomation, Formation_EquipFlagShipConfirm)

namespace {

const BackRow s_List(18, "FormationShipList", {.closes = "Popup_FormationShipList"});
const BackRow s_Comparison(19, "ShipCompare", {.closes = "Popup_ShipCompare"});

// A rebuild is a full refresh, so picks that are not confirmed yet are lost, while the slot to be
// replaced stays chosen.
void Rebuild() { Screen<FleetShips>()->Formation_ShipListRefresh(); }
const ItemChange s_Ships(Changed::ShipBar, "FormationShipList", Rebuild);
const ItemChange s_Carriers(Changed::CarrierBar, "FormationShipList", Rebuild);

Manager_Formation &Formation() { return *Screen<Manager_Formation>(); }
// The slot must exist: at() throws otherwise, also for -1, which turns into a huge size_t. Code
// that may hold -1 has to check it first, as the confirm does.
const std::string &IdIn(int slot) { return Formation().Fleet().ShipList.at(size_t(slot)); }

void TellFlagship()
{
	ReplaceWrite(kFleetFlagShipChange, "TargetFleet",
	             {{"TargetFleet", Formation().FleetIndex()}, {"TargetFlagShip", Formation().Fleet().FlagShipID}});
}

bool Commit(const FleetLineup &lineup)
{
	const int fleet = Formation().FleetIndex();
	// A copy, since ChangeFleetShips may change the flagship and the comparison further down needs
	// the id from before.
	const std::string flagship = Formation().Fleet().FlagShipID;
	// A refused lineup leaves here before anything is queued, so the back end hears only of
	// changes that were made locally.
	if(!ChangeFleetShips(fleet, lineup))
		return false;
	const WriteValues values{{"TargetFleet", fleet},
	                         {"TargetList", lineup.ShipList},
	                         {"XPosition", lineup.ShipPosition_X},
	                         {"YPosition", lineup.ShipPosition_Y}};
	// The write that formed the fleet must not move behind the start of its escort.
	if(StaticFunction::isEscortFleet(fleet))
		QueueWrite(kFleetShipChange, values);
	else
		ReplaceWrite(kFleetShipChange, "TargetFleet", values);
	// She may be back before the batch leaves, and the back end would never learn that she was gone.
	if(flagship != Formation().Fleet().FlagShipID)
		TellFlagship();
	return true;
}

// Builds a lineup with grid positions from the bare ids, because Commit wants both. The screen is
// redrawn only after a success. A drag calls Commit itself and so skips this redraw.
bool CommitShips(const std::vector<std::string> &ships)
{
	if(!Commit(Formation_ShipPositionSet(Formation().Fleet(), ships)))
		return false;
	Formation().ShowAgain();
	return true;
}

void DrawCard(const Obj &card, const PossessionShip &ship)
{
	if(ship.Category == "CV")
		CarrierFrameSetting(card, ship, true);
	else
		ShipFrameSetting(card, ship, true);
}

// The id must name a ship, since her calculation is used at once; the confirm turns away an empty
// replaced slot before it asks for a comparison. Each side holds a slot of both kinds and shows
// the one that fits.
void ShowSide(const Obj &side, const std::string &id)
{
	const Ref<O_CalculateShip> ship = CalculationOf(id);
	const bool isCarrier = ship->m_PossessionShip->Category == "CV";
	Show(side, "CarrierSlot", isCarrier);
	Show(side, "ShipSlot", !isCarrier);
	DrawCard(side->Find(isCarrier ? "CarrierSlot" : "ShipSlot"), *ship->m_PossessionShip);
	SetText(side, "Group_Effect/Image_TopBG/Text", LocalizationText(ship->m_ShipSpecStatus->NameIndex));
	SetText(side, "Group_Effect/Image_TopBG/Text_Value", Format(ship->m_BattleScore, "n0"));
	ShowShipScores(side->Find("Group_Effect/Group_Info"), *ship);
}

} // namespace

// What the tokens on the fleet screen's grid ask while one of them is dragged.
class FleetGrid : public FormationGrid {
public:
	int ShipLength(int Slot) const override { return Lineup().Length(Slot); }
	bool Formation_ShipPositionCheck(int RemoveSlot, int Cur_X, int Cur_Y) override
	{
		return Lineup().Fits(RemoveSlot, Cur_X, Cur_Y);
	}
	void Formation_ShipPosition_DragSet(int Slot, int Cur_X, int Cur_Y) override
	{
		// The token is moved in a copy, so a lineup that Commit refuses leaves the fleet as it
		// was.
		FleetLineup lineup = Lineup();
		lineup.Place(Slot, Cur_X, Cur_Y);
		Commit(lineup);
	}

private:
	// Built from the fleet for each question, so the answer always follows the last accepted
	// lineup.
	static FleetLineup Lineup() { return FleetLineup::Of(Formation().Fleet()); }
};
COMPONENT(FleetGrid)

// --- The list

void FleetShips::Formation_ShipClick(bool isCarrier) { Open(isCarrier, -1); }

void FleetShips::Formation_ShipChange(int Slot)
{
	// Slot 0 opens the carriers, while slot 3, say, opens the warships to replace the one in slot
	// 3. An empty slot has nobody to replace, so the click is ignored.
	if(IdIn(Slot) != kEmptySlot)
		Open(Slot == 0, Slot);
}

void FleetShips::Open(bool isCarrier, int replacedSlot)
{
	PlaySound();
	if(Formation().RefuseOnEscort())
		return;
	// Both must be set before the refresh, which chooses the scroll view and the sorting by the
	// kind and the pick limit by the slot.
	Formation_isCarrier = isCarrier;
	Formation_ItemChangeSlot = replacedSlot;
	Manager_UI::Instance()->OpenPopup("FormationShipList", Popup());
	Formation_ShipListRefresh();
}

void FleetShips::DropPicks()
{
	// The slot to be replaced was chosen in the other fleet, so an open list goes back to filling
	// empty slots. A closed one needs no redraw, as Open refreshes it anyway.
	Formation_ItemChangeSlot = -1;
	if(Popup()->IsActiveSelf())
		Formation_ShipListRefresh();
}

Obj FleetShips::List() const
{
	return Popup()->Find(Formation_isCarrier ? "Image_Popup/CarrierScrollView" : "Image_Popup/ScrollView");
}

void FleetShips::Formation_ShipListRefresh()
{
	// Copying the slots anew is what drops the picks. A copy kept from an earlier lineup would
	// bring that lineup back at the confirm.
	Formation_TempItemList = Formation().Fleet().ShipList;
	Formation_LastItemIndex.clear();

	ItemLists &lists = *Screen<ItemLists>();
	const Obj window = Popup()->Find("Image_Popup");
	for(const char *part : {"Image_TopBG", "ScrollView"})
		Show(window, part, !Formation_isCarrier);
	for(const char *part : {"Image_CarrierTopBG", "CarrierScrollView"})
		Show(window, part, Formation_isCarrier);
	if(Formation_isCarrier) {
		lists.CarrierSort_UISet(window->Find("Image_CarrierTopBG/Bar"));
		lists.CarrierSorting(true);
	} else {
		lists.ShipSort_UISet(window->Find("Image_TopBG/Bar"));
		lists.ShipSorting({.NoFleet = true, .IgnoreTypeList = {"CV"}});
	}
	// A copy, because the sorted lists are shared: Formation_ShipInfomation, for one, overwrites
	// them. The cells and clicks below know only a row number, which must keep meaning the same
	// ship.
	m_Rows = Formation_isCarrier ? lists.SortCarrierList : lists.SortShipList;
	ShowList(
	        List(), m_Rows.size(), [this](Obj cell, int row) { DrawCell(cell, *m_Rows.at(size_t(row))); },
	        [this](int row) { Formation_ShipSlotClick(row); });
	ShowPicks();
}

// Ships that are already in the fleet count as picked too, since the copy starts out with them.
bool FleetShips::IsPicked(const PossessionShip &ship) const
{
	return std::ranges::count(Formation_TempItemList, ship.InstanceId);
}

// InstanceId tells single ships apart, Index their kind: two ships with the same Index cannot be
// in one fleet. Slots without a ship are passed over.
bool FleetShips::IsKindTaken(const PossessionShip &ship) const
{
	return std::ranges::any_of(Formation_TempItemList, [&](const std::string &id) {
		const Ref<PossessionShip> &member = FindShip(id);
		return member && member->Index == ship.Index;
	});
}

void FleetShips::DrawCell(const Obj &cell, const PossessionShip &ship) const
{
	DrawCard(cell, ship);
	Show(cell, "Image_isSelect", IsPicked(ship));
	// A picked ship is of a taken kind herself, so without the first check her own pick would
	// cover her.
	if(!IsPicked(ship) && IsKindTaken(ship)) {
		Show(cell, "Image_Cover");
		Show(cell, "Image_Cover/Text");
		SetText(cell, "Image_Cover/Text", LocalizationText("UI_Fleet_KindTaken"));
	}
}

void FleetShips::Formation_ShipSlotClick(int row)
{
	PlaySound();
	const PossessionShip &ship = *m_Rows.at(size_t(row));
	std::vector<std::string> &slots = Formation_TempItemList;
	const bool isReplacing = Formation_ItemChangeSlot >= 0;
	// A second click takes a pick back, but not while a slot is being replaced: that slot must
	// keep a ship for the comparison.
	if(IsPicked(ship)) {
		if(isReplacing)
			return;
		*std::ranges::find(slots, ship.InstanceId) = kEmptySlot;
		Formation_LastItemIndex.clear();
	} else {
		// Carriers search slot 0 alone, warships slot 1 and up. With a carrier, a ship, an empty
		// slot and a ship, a new warship goes to slot 2. If none is empty, the search yields end
		// and the click does nothing. A replacement points at its slot without a search.
		const auto warships = slots.begin() + 1, end = Formation_isCarrier ? warships : slots.end();
		const auto slot = isReplacing ? slots.begin() + Formation_ItemChangeSlot
		                              : std::find(Formation_isCarrier ? slots.begin() : warships, end, kEmptySlot);
		if(slot == end || IsKindTaken(ship))
			return;
		*slot = Formation_LastItemIndex = ship.InstanceId;
	}
	// All cells are redrawn, not just the clicked one, because a pick also covers or uncovers
	// other ships of her kind.
	RedrawList(List());
	ShowPicks();
}

void FleetShips::ShowPicks() const
{
	const Obj window = Popup()->Find("Image_Popup"), info = window->Find("Group_Info");
	const Ref<O_CalculateShip> last = CalculationOf(Formation_LastItemIndex);
	info->SetActive(bool(last));
	Show(window, "Text_Hint", !last);
	if(last) {
		SetText(info, "Text_Name", LocalizationText(last->m_ShipSpecStatus->NameIndex));
		SetText(info, "Image_Ability/Text_Value", Format(last->m_BattleScore, "n0"));
		ShowShipScores(info->Find("Scores"), *last);
	}

	const std::vector<std::string> &slots = Formation().Fleet().ShipList;
	// A carrier or a replacement allows one pick. Otherwise it is the number of empty warship
	// slots in the fleet itself, not in the copy, so it stays put while picks are made: an empty
	// carrier slot, one ship and two empty slots give 2.
	const bool isSingle = Formation_isCarrier || Formation_ItemChangeSlot >= 0;
	ShowPickCount(window, slots, Formation_TempItemList,
	              isSingle ? 1 : int(std::count(slots.begin() + 1, slots.end(), kEmptySlot)));
}

void FleetShips::ShowComparison() const
{
	const Obj comparison = Find("Popup_ShipCompare");
	Manager_UI::Instance()->OpenPopup("ShipCompare", comparison);
	ShowSide(comparison->Find("Image_Popup/Group_Before"), IdIn(Formation_ItemChangeSlot));
	ShowSide(comparison->Find("Image_Popup/Group_After"), Formation_TempItemList[size_t(Formation_ItemChangeSlot)]);
}

// Of the list and of the comparison.
void FleetShips::Formation_EquipShipConfirm()
{
	PlaySound("Button_Equip");
	// Who was to be replaced has left if the back end refused her meanwhile.
	const bool isReplacing = Formation_ItemChangeSlot >= 0 && IdIn(Formation_ItemChangeSlot) != kEmptySlot;
	const bool isCompared = Find("Popup_ShipCompare")->IsActiveSelf();
	// The first confirm of a replacement only opens the comparison; the one pressed there finds it
	// active and goes on. Filling empty slots needs no comparison.
	if(isReplacing && !isCompared)
		return ShowComparison();
	// After a refusal the windows stay open and the picks are kept.
	if(!CommitShips(Formation_TempItemList))
		return;
	Toast(isReplacing ? "UI_Menu_Fleet_Warships_PopUp_Notice" : "UI_Menu_Fleet_Warships_PopUp_Notice_Arranged");
	if(isCompared)
		CloseQuestionAnd(Popup());
	else
		Manager_UI::Instance()->BackButton();
}

// --- The slots of the fleet screen

void FleetShips::Formation_ShipRelease(int Slot)
{
	if(IdIn(Slot) == kEmptySlot)
		return;
	PlaySound();
	if(Formation().RefuseOnEscort())
		return;
	std::vector<std::string> ships = Formation().Fleet().ShipList;
	// The slot is emptied in place and the others do not move up, or a warship could slide into
	// the carrier's slot 0.
	ships[size_t(Slot)] = kEmptySlot;
	CommitShips(ships);
}

// The window's arrows step through the fleet's warships.
void FleetShips::Formation_ShipInfomation(int Slot)
{
	const Ref<PossessionShip> ship = FindShip(IdIn(Slot));
	if(!ship)
		return;
	// The window steps through the shared lists, so the one for this kind is narrowed to the fleet
	// first, without its empty slots. The next sorting fills it again.
	ItemLists &lists = *Screen<ItemLists>();
	if(Slot == 0)
		lists.SortCarrierList = {ship};
	else {
		lists.SortShipList.clear();
		for(int slot = 1; slot < FleetData::kSlots; slot++)
			if(const Ref<PossessionShip> &member = FindShip(IdIn(slot)))
				lists.SortShipList.push_back(member);
	}
	Screen<ShipWindow>()->Ship_ShipClick(ship);
}

void FleetShips::Formation_EquipFlagShipConfirm(int Slot)
{
	PlaySound("Button_Equip");
	// Pressed on the flagship, it passes an empty id. TellFlagship has to follow the change,
	// because it reads the new flagship from the fleet.
	if(ChangeFlagShip(Formation().FleetIndex(), Formation().Fleet().FlagShipID == IdIn(Slot) ? "" : IdIn(Slot)))
		TellFlagship();
	Formation().ShowFlagship();
}
