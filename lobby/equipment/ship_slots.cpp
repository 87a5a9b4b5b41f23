/*
 * Fills, swaps and empties the slots of the lobby's current ship. Parts and crews share
 * SlotPicker, steered by a Kind and by the methods of PartSlots and CrewSlots; aircraft and
 * modules have shorter paths of their own. A picker edits a copy of the slots: Open and Rebuild
 * prepare it, Pick toggles entries, and Confirm hands it to a rule that may refuse. Once a rule
 * accepts, ReportSlots sends the write and tells the other screens. A replacement empties the
 * ship's real slot meanwhile, so Abandon has to restore it before the rule runs or the window
 * closes.
 */
#include "lobby/equipment/ship_slots.h"

#include "backend/answer_views.h"
#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/crew_popup.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/item_lines.h"
#include "lobby/equipment/module_picker.h"
#include "lobby/equipment/module_popup.h"
#include "lobby/equipment/part_popup.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/list_view.h"
#include "rules/fitting.h"
#include "specs/calculate_ship.h"

COMPONENT(PartSlots)
HANDLERS(PartSlots, Ship_EquipPartSetting, Ship_PartSlotClick, Ship_PartChange, Ship_EquipPartConfirm, Ship_PartRelease,
         Ship_PartInfomationPopup)
COMPONENT(CrewSlots)
HANDLERS(CrewSlots, Ship_EquipCrewSetting, Ship_CrewSlotClick, Ship_CrewChange, Ship_EquipCrewConfirm, Ship_CrewRelease,
         Ship_CrewInfomationPopup)
COMPONENT(AircraftSlots)
HANDLERS(AircraftSlots, Ship_EquipAircraftSetting, Ship_AircraftSlotClick, Ship_EquipAircraftConfirm, Ship_AircraftRelease)
COMPONENT(ModuleSlots)
HANDLERS(ModuleSlots, Ship_ModernizationInfomationPopup, Ship_ModernizationRelease, Ship_ModernizationChange,
         Ship_ModernizationSlotClick)

// All in which the pickers of parts and of crews differ, but for their drawing.
struct SlotPicker::Kind {
	const char *Window, *Popup, *CompareWindow, *ComparePopup;
	const char *Card, *Details; // as the popups name them
	const char *TabDetails;
	const char *FillTitle, *ReplaceTitle, *Filled, *Replaced; // texts' keys
	// Pointers to members, applied to the current ship or the lobby at each use, so one Kind
	// serves whichever ship is open.
	SlotList PossessionShip::*Slots;
	int PossessionShip::*OpenSlots;
	Obj Manager_UI::*ChosenSlot;
	WriteKind Write;
	// Returns false when the rule refuses; then nothing is written and nobody is told.
	bool (*Fit)(const std::string &shipId, const SlotList &slots);
};

namespace {

// Marks a free slot in the lists of parts, crews and aircraft. The module slots are tested with
// empty() instead.
constexpr const char *kEmpty = "0";
constexpr const char *kAircraftStatus = "Group_ShipInfomation/Group_CarrierEquipment/Group_Aircraft/Group_Status";

constexpr SlotPicker::Kind kParts{.Window = "ShipPartList",
                                  .Popup = "Popup_ShipEquipList",
                                  .CompareWindow = "PartCompare",
                                  .ComparePopup = "Popup_PartCompare",
                                  .Card = "PartSlot",
                                  .Details = "Group_Effect",
                                  .TabDetails = "Group_ShipInfomation/Group_Equipment/Group_Part/Group_Effect",
                                  .FillTitle = "UI_Menu_Port_01_02_Equip_Equipment",
                                  .ReplaceTitle = "UI_Menu_Port_01_02_Replace_Equipment",
                                  .Filled = "UI_Menu_Port_01_02_Equipped_Equipment",
                                  .Replaced = "UI_Menu_Port_01_02_Replace_Equipment_Notice",
                                  .Slots = &PossessionShip::EquipList,
                                  .OpenSlots = &PossessionShip::EquipMax,
                                  .ChosenSlot = &Manager_UI::RT_CurrentPart_Select,
                                  .Write = kPartChangeWrite,
                                  .Fit = FitParts};

constexpr SlotPicker::Kind kCrews{.Window = "ShipCrewList",
                                  .Popup = "Popup_ShipCrewList",
                                  .CompareWindow = "CrewCompare",
                                  .ComparePopup = "Popup_CrewCompare",
                                  .Card = "CrewSlot",
                                  .Details = "Group_Skill",
                                  .TabDetails = "Group_ShipInfomation/Group_Equipment/Group_Crew/Group_Skill",
                                  .FillTitle = "UI_Menu_Port_01_02_Equip_Crew",
                                  .ReplaceTitle = "UI_Menu_Port_01_02_Replace_Crew",
                                  .Filled = "UI_Menu_Port_01_02_Equipped_Crew",
                                  .Replaced = "UI_Menu_Port_01_02_Replace_Crew_Notice",
                                  .Slots = &PossessionShip::CrewList,
                                  .OpenSlots = &PossessionShip::CrewMax,
                                  .ChosenSlot = &Manager_UI::RT_CurrentCrew_Select,
                                  .Write = kCrewChangeWrite,
                                  .Fit = FitCrews};

// Going back runs Abandon before the popup closes, so a replacement that was not confirmed puts
// the old crew back.
const BackRow s_Crews(44, kCrews.Window,
                      {.closes = kCrews.Popup, .topBar = false, .before = [](BackAction &) { Screen<CrewSlots>()->Abandon(); }});
// Has no Abandon: going back from the comparison returns to the picker with the replacement and
// its pick still standing.
const BackRow s_CrewCompare(45, kCrews.CompareWindow, {.closes = kCrews.ComparePopup, .topBar = false});
const BackRow s_Parts(47, kParts.Window,
                      {.closes = kParts.Popup, .topBar = false, .before = [](BackAction &) { Screen<PartSlots>()->Abandon(); }});
const BackRow s_PartCompare(48, kParts.CompareWindow, {.closes = kParts.ComparePopup, .topBar = false});
const BackRow s_Aircraft(49, "ShipAircraftList", {.closes = "Popup_ShipAircraftList", .topBar = false});

// A change in the bar builds the list from the ship's slots again, so picks not yet confirmed are
// dropped.
const ItemChange s_PartBar(Changed::PartBar, kParts.Window, [] { Screen<PartSlots>()->Rebuild(); });
const ItemChange s_CrewBar(Changed::CrewBar, kCrews.Window, [] { Screen<CrewSlots>()->Rebuild(); });
const ItemChange s_AircraftBar(Changed::AircraftBar, "ShipAircraftList",
                               [] { Screen<AircraftSlots>()->Ship_EquipAircraftListRefresh(); });

const ItemChange s_PartGrew(Changed::Parts, "ShipInfomation", [] { Screen<PartSlots>()->ShowSlotDetails(true); });
const ItemChange s_CrewGrew(Changed::Crews, "ShipInfomation", [] { Screen<CrewSlots>()->ShowSlotDetails(true); });

// While a replacement is open, the ship's own list holds "0" where the old item still belongs, so
// the records differ from what has been written.
const RecordsApart s_Replacing([] {
	return Screen<PartSlots>() && (Screen<PartSlots>()->IsReplacing() || Screen<CrewSlots>()->IsReplacing());
});

// Needs Current_ShipData to be set; each caller here works on the live record, not on a copy.
PossessionShip &Ship() { return *Lobby().Current_ShipData; }

bool Holds(const std::vector<std::string> &list, const std::string &entry) { return std::ranges::count(list, entry) > 0; }

// Tells the player why not.
bool MayChangeSlots()
{
	if(!IsOnEscort(Ship()))
		return true;
	Toast("UI_Menu_Fleet_Warning_02");
	return false;
}

// After a rule has changed her slots. A carrier's id is her index.
void ReportSlots(WriteKind write, const char *key, const SlotList &slots, Changed what)
{
	// The whole slot list goes out, not just the slot that changed. The key serves twice, as an
	// argument of the write and as the field that carries the ship's id.
	ReplaceWrite(write, key, {{key, Ship().InstanceId}, {"TargetList", slots}});
	ItemChange::Tell(what);
}

template<class T>
std::vector<std::string> IdsOf(const Records<T> &items)
{
	std::vector<std::string> ids;
	for(const Ref<T> &item : items)
		ids.push_back(item->InstanceId);
	return ids;
}

// As it flies from this carrier.
O_AircraftSpecStatus OnDeck(const O_AircraftSpecStatus &row)
{
	// Copied first, because SetLevelValue changes the object and the table's row is shared by all
	// who look it up.
	O_AircraftSpecStatus aircraft = row;
	aircraft.SetLevelValue(Ship().Level, Ship().Grade);
	return aircraft;
}

} // namespace

// --- The picker of parts and crews

Obj SlotPicker::Window() const { return Find(GetKind().Popup)->Find("Image_Popup"); }

// A reference into the ship's record: writing through it changes her at once, without rule or
// report. Only Open and Abandon do so.
std::vector<std::string> &SlotPicker::Slots() const { return Ship().*GetKind().Slots; }

// Gives an empty string for a free slot and for one outside the list. With slots {"a", "0"}, slot
// 0 gives "a", slots 1 and 5 give nothing, and so does -1, which becomes a huge size_t and fails
// the size test.
std::string SlotPicker::IdIn(int slot) const
{
	return size_t(slot) < Slots().size() && Slots()[size_t(slot)] != kEmpty ? Slots()[size_t(slot)] : "";
}

void SlotPicker::SelectSlot(Obj slot)
{
	if(Choose(Lobby().*GetKind().ChosenSlot, slot))
		ShowSlotDetails(false);
}

// A slot that was emptied stays the chosen one.
void SlotPicker::ShowSlotDetails(bool hasGrown)
{
	const Obj &slot = Lobby().*GetKind().ChosenSlot;
	if(!slot)
		return;
	const Obj details = Find(GetKind().TabDetails);
	const std::string id = IdIn(NumberOf(slot));
	details->SetActive(!id.empty());
	if(!id.empty())
		DrawDetails(details, id, hasGrown);
}

void SlotPicker::Open(int replacedSlot)
{
	PlaySound();
	// A second Open during a replacement would overwrite the remembered id, and the old item could
	// not be put back.
	if(IsReplacing() || !MayChangeSlots())
		return;
	// A free slot gives no id, and then the window opens for filling instead of replacing.
	Ship_ItemBeforeInstanceId = IdIn(replacedSlot);
	if(!Ship_ItemBeforeInstanceId.empty()) {
		Ship_ItemChangeSlot = replacedSlot;
		// With the slot emptied before Rebuild, the old item's index and type no longer count as
		// taken, so others of its type can be offered in its place.
		Slots()[size_t(replacedSlot)] = kEmpty;
	}
	Lobby().OpenPopup(GetKind().Window, Find(GetKind().Popup));
	Rebuild();
}

// Puts the old item back, then forgets the slot, in that order because the first step needs the
// number. Confirm calls it before the back action does; by then the slot is -1, so the second call
// leaves the newly fitted item alone.
void SlotPicker::Abandon()
{
	if(IsReplacing())
		Slots()[size_t(Ship_ItemChangeSlot)] = Ship_ItemBeforeInstanceId;
	Ship_ItemChangeSlot = -1;
	Lobby().Ship_EquipItemType.clear(); // or the bars of other lists would refuse these types
}

void SlotPicker::Rebuild()
{
	const Kind &kind = GetKind();
	const Obj window = Window();
	// The picker edits this copy, and the ship's own list stays untouched until the rule accepts.
	Ship_TempItemList = Slots();
	NoteTaken();
	Ship_CurItem = 0;
	// Needs NoteTaken to have run, as the size of Ship_EquipItemIndex is the number of filled
	// slots. With 4 open slots and 2 filled, 2 picks are left; a replacement allows 1. The floor
	// of 0 covers a ship with more filled than open.
	Ship_ItemMax = IsReplacing() ? 1 : std::max(Ship().*kind.OpenSlots - int(Ship_EquipItemIndex.size()), 0);
	SetText(window, "Image_TopBG/Text_Title", LocalizationText(IsReplacing() ? kind.ReplaceTitle : kind.FillTitle));

	const std::vector<std::string> rows = ListRows(window->Find("Bar"));
	// Called again on each redraw, after this function has returned. It therefore holds its own
	// copy of the rows but reads the marks from the picker's current state.
	auto draw = [this, rows](Obj cell, int row) {
		const std::string &id = rows[size_t(row)];
		DrawCard(cell, id);
		Show(cell, "Image_isSelect", Ship_EquipSelect(id));
		Show(cell, "Image_Cover", Ship_EquipCover(id));
	};
	ShowList(window->Find("ScrollView"), rows.size(), draw, [this, rows](int row) { Pick(rows[size_t(row)]); });
	ShowPicks("");
}

// Rebuilds both lists from the working copy, so they hold fitted items and fresh picks alike.
void SlotPicker::NoteTaken()
{
	Ship_EquipItemIndex.clear();
	Lobby().Ship_EquipItemType.clear();
	for(const std::string &id : Ship_TempItemList) {
		if(id == kEmpty)
			continue;
		Ship_EquipItemIndex.push_back(IndexOf(id));
		// An empty type must stay out of the list, or Ship_EquipCover would cover all entries that
		// have no type.
		if(std::string type = TypeOf(id); !type.empty())
			Lobby().Ship_EquipItemType.push_back(std::move(type));
	}
}

bool SlotPicker::Ship_EquipSelect(const std::string &id) const { return Holds(Ship_TempItemList, id); }

// Covers an entry when something fitted or picked shares its index or its type. If p and q are of
// one type and p is picked, q is covered; p itself is not, since it is selected.
bool SlotPicker::Ship_EquipCover(const std::string &id) const
{
	return !Ship_EquipSelect(id) && (Holds(Ship_EquipItemIndex, IndexOf(id)) || Holds(Lobby().Ship_EquipItemType, TypeOf(id)));
}

void SlotPicker::Pick(const std::string &id)
{
	PlaySound();
	const bool wasPicked = Ship_EquipSelect(id);
	// A replacement has one slot to work on. Otherwise a picked entry is found by its id, and a
	// new one takes the first free slot.
	const auto slot = IsReplacing() ? Ship_TempItemList.begin() + Ship_ItemChangeSlot
	                                : std::ranges::find(Ship_TempItemList, wasPicked ? id : kEmpty);
	// Taking a pick back is let through at any time; only adding has limits. With {"p", "0", "0"}
	// and room for 2, picking q gives {"p", "q", "0"} and a count of 1, and picking q again undoes
	// both. In a replacement a second choice is refused until the first is taken back.
	if(!wasPicked && (Ship_CurItem >= Ship_ItemMax || slot == Ship_TempItemList.end() || Ship_EquipCover(id)))
		return;
	*slot = wasPicked ? kEmpty : id;
	Ship_CurItem += wasPicked ? -1 : 1;
	// Must come before the redraw, as the cells' covers are read from these lists.
	NoteTaken();
	RedrawList(Window()->Find("ScrollView"));
	ShowPicks(wasPicked ? "" : id);
}

void SlotPicker::ShowPicks(const std::string &lastPick)
{
	const Obj window = Window();
	// Taking a pick back hides the preview even if other picks remain, for it shows the latest
	// pick only.
	ShowPreview(window, GetKind().Details, !lastPick.empty());
	if(!lastPick.empty()) {
		DrawCard(window->Find("Preview"), lastPick);
		DrawDetails(window->Find(GetKind().Details), lastPick, false);
	}
	ShowPickCount(window, Ship_CurItem, Ship_ItemMax, Ship_CurItem > 0);
}

void SlotPicker::Confirm()
{
	const Kind &kind = GetKind();
	PlaySound("Button_Equip");
	if(Ship_CurItem == 0)
		return;
	// Read before Abandon, which ends the replacement.
	const bool isReplacement = IsReplacing();
	// A replacement is confirmed twice: the first call opens the comparison, the second comes
	// while that is shown and goes on.
	if(isReplacement && !Find(kind.ComparePopup)->IsActiveSelf())
		return ShowComparison();

	Abandon(); // the rule frees what she had
	// A repeated call now stops at the check above.
	Ship_CurItem = 0;
	// Ship_TempItemList still holds the new item, as Abandon restored only the ship's own list. If
	// the rule refuses, there is no toast, but the windows close all the same.
	if(Fit(Ship_TempItemList))
		Toast(isReplacement ? kind.Replaced : kind.Filled);
	if(isReplacement)
		CloseQuestionAnd(Find(kind.Popup));
	else
		Lobby().BackButton();
}

void SlotPicker::ShowComparison()
{
	const Kind &kind = GetKind();
	const Obj popup = Find(kind.ComparePopup);
	Lobby().OpenPopup(kind.CompareWindow, popup);
	// The old id comes from the picker's memory, because the ship's own slot is empty at this
	// point; the new one comes from the working copy.
	for(const auto &[side, id] :
	    {std::pair{"Group_Before", Ship_ItemBeforeInstanceId}, {"Group_After", Ship_TempItemList[size_t(Ship_ItemChangeSlot)]}}) {
		const Obj group = popup->Find("Image_Popup")->Find(side);
		DrawCard(group->Find(kind.Card), id);
		DrawDetails(group->Find(kind.Details)->Find("Image_BG"), id, false);
	}
}

void SlotPicker::Release(int slot)
{
	if(IdIn(slot).empty())
		return;
	PlaySound();
	// Changed in a copy, so a ship on escort or a refusal by the rule leaves her slots as they
	// were.
	SlotList slots = Slots();
	slots[size_t(slot)] = kEmpty;
	if(MayChangeSlots())
		Fit(slots);
}

// The single way by which parts and crews reach the ship: the rule first, then the write and the
// news, then the chosen slot's details.
bool SlotPicker::Fit(const std::vector<std::string> &slots)
{
	if(!GetKind().Fit(Ship().InstanceId, slots))
		return false;
	ReportSlots(GetKind().Write, "TargetID", slots, Changed::Equipment);
	ShowSlotDetails(false);
	return true;
}

// --- Parts

const SlotPicker::Kind &PartSlots::GetKind() const { return kParts; }

std::vector<std::string> PartSlots::ListRows(const Obj &bar) const
{
	ItemLists &lists = *Screen<ItemLists>();
	lists.PartSort_UISet(bar);
	// Reads the lists that NoteTaken has filled, so Rebuild must call that first. What is fitted
	// already, by index or by type, is not offered.
	lists.PartSorting({.NotEquip = true,
	                   .IgnoreIndexList = Ship_EquipItemIndex,
	                   .IgnoreEquipTypeList = Lobby().Ship_EquipItemType,
	                   .ShipCategory = Ship().Category});
	return IdsOf(lists.SortPartList);
}

std::string PartSlots::IndexOf(const std::string &id) const
{
	const Ref<PossessionPart> &part = FindInstance(Player().PartList, id);
	return part ? part->Index : "";
}

// Goes from the id to the part, from its index to the table's row, and from there to the type. If
// the part or its row is missing, the type is empty and NoteTaken leaves it out.
std::string PartSlots::TypeOf(const std::string &id) const
{
	const Ref<O_PartStatus> &row = FindIndex(Tables().PartStatusList, IndexOf(id));
	return row ? row->EquipmentType : "";
}

void PartSlots::DrawCard(const Obj &card, const std::string &id) const
{
	if(const Ref<PossessionPart> &part = FindInstance(Player().PartList, id))
		PartFrameSetting(card, *part);
}

// The last argument is ignored, as parts show their effects the same way whether or not they have
// grown.
void PartSlots::DrawDetails(const Obj &group, const std::string &id, bool) const
{
	if(const Ref<PossessionPart> &part = FindInstance(Player().PartList, id))
		ShowPartEffects(group, ScaledPart(*part));
}

void PartSlots::Ship_PartInfomationPopup(int Slot)
{
	if(const Ref<PossessionPart> &part = FindInstance(Player().PartList, IdIn(Slot)))
		Screen<PartPopup>()->Part_PartClick(part);
}

// --- Crews

const SlotPicker::Kind &CrewSlots::GetKind() const { return kCrews; }

std::vector<std::string> CrewSlots::ListRows(const Obj &bar) const
{
	ItemLists &lists = *Screen<ItemLists>();
	lists.CrewSort_UISet(bar);
	// Unlike parts, crews are filtered neither by type nor by the ship's category, only by index.
	lists.CrewSorting({.NotEquip = true, .isTraining = true, .IgnoreIndexList = Ship_EquipItemIndex});
	return IdsOf(lists.SortCrewList);
}

std::string CrewSlots::IndexOf(const std::string &id) const
{
	const Ref<PossessionCrew> &crew = FindInstance(Player().CrewList, id);
	return crew ? crew->Index : "";
}

void CrewSlots::DrawCard(const Obj &card, const std::string &id) const
{
	if(const Ref<PossessionCrew> &crew = FindInstance(Player().CrewList, id))
		CrewFrameSetting(card, *crew, true);
}

void CrewSlots::DrawDetails(const Obj &group, const std::string &id, bool hasGrown) const
{
	if(const Ref<PossessionCrew> &crew = FindInstance(Player().CrewList, id))
		group->Get<CrewSkills>()->SetCrew(*crew, hasGrown);
}

void CrewSlots::Ship_CrewInfomationPopup(int Slot)
{
	if(const Ref<PossessionCrew> &crew = FindInstance(Player().CrewList, IdIn(Slot)))
		Screen<CrewPopup>()->Crew_CrewPopupRefresh(crew);
}

// --- Aircraft

void AircraftSlots::Ship_EquipAircraftSetting(Obj Target)
{
	// A carrier's EquipList holds aircraft indexes, not instance ids, so the table is searched
	// directly. A slot without a row leaves the former choice and its numbers standing.
	const Ref<O_AircraftSpecStatus> &row =
	        FindIndex(Tables().AircraftSpecStatusList, Nearest(Ship().EquipList, NumberOf(Target)));
	if(!row || !Choose(Lobby().RT_CurrentAircraft_Select, Target))
		return;
	ShowAircraftGroups(Find(kAircraftStatus), OnDeck(*row));
	Find(kAircraftStatus)->SetActive(true);
}

void AircraftSlots::Ship_AircraftSlotClick(int Slot)
{
	PlaySound();
	if(!MayChangeSlots())
		return;
	// Kept until the confirmation, which loads the pick into this slot.
	Ship_ItemChangeSlot = Slot;
	Lobby().OpenPopup("ShipAircraftList", Window()->GetParent());
	Ship_EquipAircraftListRefresh();
}

void AircraftSlots::Ship_EquipAircraftListRefresh()
{
	ItemLists &lists = *Screen<ItemLists>();
	lists.AircraftSort_UISet(Window()->Find("Bar"));
	lists.AircraftSorting(Ship().Index);
	// Cleared before the cells are drawn, so a change in the bar drops the pick and no cell is
	// marked.
	Ship_LastItemIndex.clear();
	auto draw = [this](const Obj &cell, const O_AircraftSpecStatus &type) {
		AircraftFrameSetting(cell, type);
		Show(cell, "Image_isSelect", type.Index == Ship_LastItemIndex);
	};
	ShowRecords(Window()->Find("ScrollView"), lists.SortAircraftList, draw,
	            [this](const auto &type) { Ship_EquipAircraftSlotClick(type->Index); });
	ShowPick();
}

void AircraftSlots::Ship_EquipAircraftSlotClick(const std::string &index)
{
	PlaySound();
	// A second click on the same type takes the pick back.
	Ship_LastItemIndex = index == Ship_LastItemIndex ? "" : index;
	RedrawList(Window()->Find("ScrollView"));
	ShowPick();
}

void AircraftSlots::ShowPick() const
{
	const Obj window = Window(), status = window->Find("Group_Status");
	const Ref<O_AircraftSpecStatus> &row = FindIndex(Tables().AircraftSpecStatusList, Ship_LastItemIndex);
	// At most one type can be picked, so the count is 0 or 1 of 1.
	ShowPickCount(window, row ? 1 : 0, 1, row != nullptr);
	ShowPreview(window, "Group_Status", row != nullptr);
	if(!row)
		return;
	AircraftFrameSetting(window->Find("Preview"), *row);
	SetText(status, "Text_Name", SquadronName(*row, Lobby().Current_ShipStatus->m_ShipSpecStatus->FlightDeck));
	ShowAircraftLines(status, OnDeck(*row));
}

void AircraftSlots::Ship_EquipAircraftConfirm()
{
	PlaySound("Button_Equip");
	if(Ship_LastItemIndex.empty())
		return;
	// The pick is cleared before Load runs, so a repeated call returns at the check above. The
	// window closes even if the rule refuses; only the toast is left out.
	if(Load(Ship_ItemChangeSlot, std::exchange(Ship_LastItemIndex, "")))
		Toast("UI_Menu_Port_01_02_Equipped_Aircraft");
	Lobby().BackButton();
}

void AircraftSlots::Ship_AircraftRelease(int Slot)
{
	if(Nearest(Ship().EquipList, Slot) == kEmpty)
		return;
	PlaySound();
	if(MayChangeSlots())
		Load(Slot, kEmpty);
}

// The tab's redraw drops the chosen slot and its numbers.
bool AircraftSlots::Load(int slot, const std::string &index)
{
	SlotList slots = Ship().EquipList;
	// A slot outside the list throws here instead of writing past its end. The rule gets the
	// changed copy, and the ship's own list is not touched by hand.
	slots.at(size_t(slot)) = index;
	if(!LoadAircraft(Ship().InstanceId, slots))
		return false;
	ReportSlots(kAircraftChangeWrite, "TargetIndex", slots, Changed::Equipment);
	return true;
}

// --- Modules

void ModuleSlots::Ship_ModernizationInfomationPopup(int Slot)
{
	if(const Ref<ModernizationData> &module = FindInstance(Player().ModernizationList, Nearest(Ship().ModernizationList, Slot)))
		Screen<ModulePopup>()->Modernization_Click(module);
}

void ModuleSlots::Ship_ModernizationRelease(int Slot)
{
	if(Nearest(Ship().ModernizationList, Slot).empty())
		return;
	PlaySound();
	if(MayChangeSlots())
		Fit(Slot, "");
}

void ModuleSlots::Ship_ModernizationSlotClick(Obj Target) { Ship_ModernizationChange(NumberOf(Target)); }

void ModuleSlots::Ship_ModernizationChange(int Slot)
{
	if(!MayChangeSlots())
		return;
	FittingFilter filter{.NotEquip = true, .ShipCategory = Ship().Category};
	// Takes in the module of the slot being changed as well, so its own index is not offered as a
	// replacement. The pickers above differ: they empty that slot first.
	for(const std::string &id : Ship().ModernizationList)
		if(const Ref<ModernizationData> &module = FindInstance(Player().ModernizationList, id))
			filter.IgnoreIndexList.push_back(module->Index);
	// The slot is captured by value, as the choice is confirmed after this function has returned.
	Screen<ModulePicker>()->Open(std::move(filter), {this, [this, Slot] { Ship_ModernizationConfirm(Slot); }});
}

void ModuleSlots::Ship_ModernizationConfirm(int slot)
{
	PlaySound("Button_Equip");
	// Read before Fit changes the list, or a first fitting would be announced as an exchange.
	const bool wasEmpty = Nearest(Ship().ModernizationList, slot).empty();
	if(Fit(slot, Screen<ModulePicker>()->Chosen()->InstanceId))
		Toast(wasEmpty ? "UI_Menu_Port_01_04_Modernization_Equip_Notice" : "UI_Menu_Port_01_04_Modernization_Equipped_Notice");
	Lobby().BackButton();
}

// An empty id releases the slot, so release and change share this path. It tells of changed
// modules, where the other slots tell of changed equipment.
bool ModuleSlots::Fit(int slot, const std::string &id)
{
	SlotList slots = Ship().ModernizationList;
	slots.at(size_t(slot)) = id;
	if(!FitModules(Ship().InstanceId, slots))
		return false;
	ReportSlots(kModuleChangeWrite, "TargetID", slots, Changed::Modules);
	return true;
}
