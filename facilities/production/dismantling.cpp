// The dockyard's tab for dismantling: up to 25 free ships, or as many free parts, are chosen and turned into resources.
// The choice is a list of ids, from which each cell draws its mark.

#include "core/kit/elements.h"
#include "core/texts/texts.h"
#include "facilities/production/manager_dockyard.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "rules/dockyard.h"
#include "story/first_visit.h"

namespace {

Manager_Dockyard &Dockyard() { return *Screen<Manager_Dockyard>(); }

// The same window name is given to OpenPopup in Dockyard_DismantleConfirm.
const BackRow s_Question(28, "DismantlePopup", {.closes = "Popup_DockyardDismantle"});
// A change of the sorting bar goes through the full refresh, so it also empties the choice.
const ItemChange s_Ships(Changed::ShipBar, "Dockyard", [] { Dockyard().Dockyard_DismantleShipRefresh(); });
const ItemChange s_Parts(Changed::PartBar, "Dockyard", [] { Dockyard().Dockyard_DismantlePartRefresh(); });

} // namespace

// The selected tab's name is the only record of the type, so a tab must have been selected before
// this or DismantleGroup is called.
bool Manager_Dockyard::DismantlesShips() const { return RT_Dismantle_TypeSelect->GetName() == "WarShip"; }

Obj Manager_Dockyard::DismantleGroup() const { return TabGroup(RT_Dockyard->Find("Group_Dismantle"), RT_Dismantle_TypeSelect); }

// Worked out anew from the chosen ids at each call, so there is no stored total to keep in step
// with the list.
Price Manager_Dockyard::DismantleResourceList() const
{
	return DismantleYield(DismantlesShips() ? "Ship" : "Part", DismantleIdList);
}

void Manager_Dockyard::Dockyard_DismantleSetting()
{
	// The old tab is dropped first, so that the click below counts as a switch even if WarShip was
	// the one left open.
	DropTab(RT_Dockyard->Find("Group_Dismantle"), RT_Dismantle_TypeSelect);
	Dockyard_DismantleTypeClick(RT_Dockyard->Find("Group_Dismantle/Group_Type/WarShip"));
	FirstVisit::Tutorial("Tutorial_106");
}

void Manager_Dockyard::Dockyard_DismantleTypeClick(Obj Target)
{
	if(SwitchTab(RT_Dockyard->Find("Group_Dismantle"), RT_Dismantle_TypeSelect, Target))
		Dockyard_DismantleCancel();
}

// Besides the cancel button this serves as the fresh start after a change of type and after a
// dismantling, because both refreshes empty the choice.
void Manager_Dockyard::Dockyard_DismantleCancel()
{
	if(DismantlesShips())
		Dockyard_DismantleShipRefresh();
	else
		Dockyard_DismantlePartRefresh();
}

void Manager_Dockyard::Dockyard_DismantleShipRefresh()
{
	// Emptied before anything is drawn, as the yields, the counter and the marks all read this
	// list.
	DismantleIdList.clear();
	Dockyard_DismantleResourceRefresh();
	ItemLists &lists = *Screen<ItemLists>();
	lists.ShipSort_UISet(DismantleGroup()->Find("Bar"));
	// The sorting fills SortShipList, which ShowRecords takes below, so it has to run first.
	lists.ShipSorting({.UnlockCheck = true, .NoFleet = true, .EmptyShip = true, .Dismantle = true});
	// A cell looks itself up in the id list whenever it is drawn, so a tap needs only a redraw and
	// no new sorting.
	auto draw = [this](const Obj &cell, const PossessionShip &ship) {
		ShipFrameSetting(cell, ship, true);
		Show(cell, "Image_isSelect", std::ranges::count(DismantleIdList, ship.InstanceId));
	};
	auto toggle = [this](const Ref<PossessionShip> &ship) { Dockyard_DismantleSlotClick(ship->InstanceId); };
	ShowRecords(DismantleGroup()->Find("ScrollView"), lists.SortShipList, draw, toggle);
}

// Follows the same steps as the ships' refresh, with the parts' own bar, filters and list.
void Manager_Dockyard::Dockyard_DismantlePartRefresh()
{
	DismantleIdList.clear();
	Dockyard_DismantleResourceRefresh();
	ItemLists &lists = *Screen<ItemLists>();
	lists.PartSort_UISet(DismantleGroup()->Find("Bar"));
	lists.PartSorting({.UnlockCheck = true, .NotEquip = true});
	auto draw = [this](const Obj &cell, const PossessionPart &part) {
		PartFrameSetting(cell, part);
		Show(cell, "Image_isSelect", std::ranges::count(DismantleIdList, part.InstanceId));
	};
	auto toggle = [this](const Ref<PossessionPart> &part) { Dockyard_DismantleSlotClick(part->InstanceId); };
	ShowRecords(DismantleGroup()->Find("ScrollView"), lists.SortPartList, draw, toggle);
}

void Manager_Dockyard::Dockyard_DismantleSlotClick(const std::string &id)
{
	// Erasing doubles as the test: if an id was removed, the tap meant to unchoose it. With the
	// list full, a tap on a chosen item still frees a place, while a tap on another one adds
	// nothing.
	const bool wasChosen = std::erase(DismantleIdList, id) > 0;
	if(!wasChosen && DismantleIdList.size() < kMostDismantled)
		DismantleIdList.push_back(id);
	RedrawList(DismantleGroup()->Find("ScrollView"));
	Dockyard_DismantleResourceRefresh();
}

void Manager_Dockyard::Dockyard_DismantleResourceRefresh() const
{
	const Obj group = DismantleGroup();
	// The yield is read by place, so it needs three entries in the order wreck, gold, book, also
	// when nothing is chosen.
	const Price yield = DismantleResourceList();
	ShowGoods(group->Find("Image_Wreck"), yield[0]);
	ShowGoods(group->Find("Image_Gold"), yield[1]);
	ShowGoods(group->Find("Image_Book"), yield[2]);
	Show(group, "Image_Cancel", !DismantleIdList.empty());
	SetText(group, "Image_Active/Text_Value", OutOf(int(DismantleIdList.size()), int(kMostDismantled)));
	ShowFaces(group, !DismantleIdList.empty());
}

// Parts may yield test reports too, but aren't said to.
void Manager_Dockyard::Dockyard_DismantleConfirm()
{
	const Obj popup = Find("Popup_DockyardDismantle"), title = popup->Find("Image_Popup/Text_Title");
	Lobby().OpenPopup("DismantlePopup", popup);
	SetText(title, "",
	        LocalizationText(DismantlesShips() ? "UI_Menu_Shipyard_Dismantle_Warship" : "UI_Menu_Shipyard_Dismantle_Equipment"));
	// The goods go to the title's children 00, 01 and 02 in the yield's own order.
	for(int place = 0; const ResourcePrice &goods : DismantleResourceList())
		ShowGoods(title->Find(Numbered(place++)), goods);
	Show(title, "02", DismantlesShips());
}

void Manager_Dockyard::Dockyard_DismantleFinalConfirm()
{
	const char *type = DismantlesShips() ? "Ship" : "Part";
	// Taken before Dismantle runs, because it is worked out from ids whose items are then gone.
	const Price yield = DismantleResourceList();
	// On a refusal nothing is queued or reported, and both the choice and the popup stay.
	if(!Dismantle(type, DismantleIdList, WriteTime()))
		return;
	// The write needs the ids, so it is queued before Dockyard_DismantleCancel empties the list.
	QueueWrite(kDismantleWrite, {{"Type", type}, {"TargetList", DismantleIdList}});
	ReportGain("Dockyard_Dismantle", yield);
	Toast(DismantlesShips() ? "UI_Menu_Shipyard_Dismantle_Warship_Notice" : "UI_Menu_Shipyard_Dismantle_Equipment_Notice");
	Dockyard_DismantleCancel();
	Lobby().BackButton();
}
