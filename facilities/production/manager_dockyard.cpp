// The dockyard's frame, and its tab for dismantling.

#include "facilities/production/manager_dockyard.h"

#include "backend/answer_views.h"
#include "facilities/production/works.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/first_visit.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "rules/dockyard.h"

COMPONENT(Manager_Dockyard, RT_Dockyard)
HANDLERS(Manager_Dockyard, Dockyard_TypeClick, Dockyard_DailySlotClick, Dockyard_DailyConfirm, Dockyard_DailyChancePopup,
         Dockyard_EmergencyConfirm, Dockyard_EmergencyWarShipChangePopup, Dockyard_DryDockSlotClick, Dockyard_DryDockTypeClick,
         Dockyard_DryDockWarShipConfirm, Dockyard_DryDockEquipmentConfirm, DOckyard_DryDockWarShipCompleteConfirm,
         DOckyard_DryDockEquipmentCompleteConfirm, Dockyard_DryDockWarShipChangePopup, Dockyard_DryDockEquipmentChangePopup,
         Dockyard_DryDockOverhaulClick, Dockyard_DryDockOverhaulListConfirm, Dockyard_DryDockOverhaulRelease,
         Dockyard_DryDockOverhaulConfirm, Dockyard_DryDockOverhaulCancelSetting, Dockyard_DryDockOverhaulCancelConfirm,
         DOckyard_DryDockOverhaulCompleteConfirm, CarrierBuild_CountryClick, CarrierBuild_DetailClick,
         Dockyard_DismantleTypeClick, Dockyard_DismantleRefresh, Dockyard_DismantleConfirm, Dockyard_DismantleFinalConfirm)

namespace {

Manager_Dockyard &Dockyard() { return *Screen<Manager_Dockyard>(); }

struct Tab {
	const char *name, *resources;
	void (Manager_Dockyard::*show)();
};
constexpr Tab kTabs[] = {{"Daily", "", &Manager_Dockyard::Dockyard_DailyRefresh},
                         {"Emergency", "Diamond", &Manager_Dockyard::Dockyard_EmergencyRefresh},
                         {"DryDock", "Stone_Wood_Gold_Diamond", &Manager_Dockyard::Dockyard_DryDockSetting},
                         {"CarrierBuild", "Diamond", &Manager_Dockyard::CarrierBuildSetting},
                         {"Dismantle", "Wreck_TestReport_Gold", &Manager_Dockyard::Dockyard_DismantleSetting}};

// These lie beneath the top bar, whose home button closes no popup.
Routine CloseSheets()
{
	Dockyard().PutSheetAway();
	Show(Dockyard().RT_Dockyard, "Popup_ProduceResult", false);
	Show(Dockyard().RT_Dockyard, "Popup_OverhaulCancel", false);
	co_return;
}

const FacilityScreen s_Dockyard("Dockyard",
                                {.start = [] { Dockyard().Dockyard_Start(); },
                                 .end = [] { return Dockyard().Dockyard_EndPresentation(); },
                                 .beforeHome = CloseSheets,
                                 .root = []() -> Obj { return Screen<Manager_Dockyard>() ? Dockyard().RT_Dockyard : nullptr; }});

const TrueRecordsView s_TrueRecords([] {
	if(Screen<Manager_Dockyard>() && Lobby().CurrentWindow == "Lobby_Dockyard")
		Dockyard().ShowTab();
});

const BackRow s_Dismantle(28, "DismantlePopup", {.closes = "Popup_DockyardDismantle"});
const ListRefresh s_Ships(ListKind::Ship, "Dockyard", [] { Dockyard().Dockyard_DismantleRefresh(); });
const ListRefresh s_Parts(ListKind::Part, "Dockyard", [] { Dockyard().Dockyard_DismantleRefresh(); });

} // namespace

void Manager_Dockyard::Dockyard_Start()
{
	OpenFacility("Dockyard", RT_Dockyard);
	for(Ref<DockyardSlotData> &dock : Player().BuildingData.DockyardData.SlotDataList)
		if(!dock)
			dock = std::make_shared<DockyardSlotData>();
	ShowCaption();
	Dockyard_TypeClick(RT_Dockyard->Find("Group_Type/Daily"));
	StartRoutine(FadeInFacility(RT_Dockyard));
}

Routine Manager_Dockyard::Dockyard_EndPresentation()
{
	return FadeOutFacility(RT_Dockyard, {this, [this] { DropTab(RT_Dockyard, RT_Dockyard_TypeSelect); }});
}

void Manager_Dockyard::Dockyard_TypeClick(Obj Target)
{
	if(!SwitchTab(RT_Dockyard, RT_Dockyard_TypeSelect, Target))
		return;
	Show(RT_Dockyard, "Image_Backdrop/Image_EmergencyBG", Shows("Emergency"));
	Choose(RT_CarrierBuild_Select, {});
	DismantleIdList.clear();
	ShowTab();
}

void Manager_Dockyard::ShowTab()
{
	for(const Tab &tab : kTabs)
		if(Shows(tab.name)) {
			Lobby().ResourceSetting(tab.resources);
			(this->*tab.show)();
		}
}

// --- Dismantling

const char *Manager_Dockyard::DismantledType() const { return RT_Dismantle_TypeSelect->GetName() == "WarShip" ? "Ship" : "Part"; }

Obj Manager_Dockyard::DismantleGroup() const { return TabGroup(RT_Dockyard->Find("Group_Dismantle"), RT_Dismantle_TypeSelect); }

void Manager_Dockyard::Dockyard_DismantleSetting()
{
	DropTab(RT_Dockyard->Find("Group_Dismantle"), RT_Dismantle_TypeSelect);
	Dockyard_DismantleTypeClick(RT_Dockyard->Find("Group_Dismantle/Group_Type/WarShip"));
	FirstVisit::Tutorial("Tutorial_106");
}

void Manager_Dockyard::Dockyard_DismantleTypeClick(Obj Target)
{
	if(SwitchTab(RT_Dockyard->Find("Group_Dismantle"), RT_Dismantle_TypeSelect, Target))
		Dockyard_DismantleRefresh();
}

void Manager_Dockyard::Dockyard_DismantleRefresh()
{
	DismantleIdList.clear();
	ItemLists &lists = *Screen<ItemLists>();
	const Obj bar = DismantleGroup()->Find("Bar"), list = DismantleGroup()->Find("ScrollView");
	auto mark = [this](const Obj &cell, const std::string &id) {
		Show(cell, "Image_isSelect", std::ranges::count(DismantleIdList, id));
	};
	auto toggle = [this](const auto &item) { ToggleDismantled(item->InstanceId); };
	if(RT_Dismantle_TypeSelect->GetName() == "WarShip") {
		lists.ShipSort_UISet(bar);
		lists.ShipSorting({.UnlockCheck = true, .NoFleet = true, .EmptyShip = true, .Dismantle = true});
		auto draw = [mark](const Obj &cell, const PossessionShip &ship) {
			ShipFrameSetting(cell, ship, true);
			mark(cell, ship.InstanceId);
		};
		ShowRecords(list, lists.SortShipList, draw, toggle);
	} else {
		lists.PartSort_UISet(bar);
		lists.PartSorting({.UnlockCheck = true, .NotEquip = true});
		auto draw = [mark](const Obj &cell, const PossessionPart &part) {
			PartFrameSetting(cell, part);
			mark(cell, part.InstanceId);
		};
		ShowRecords(list, lists.SortPartList, draw, toggle);
	}
	ShowYield();
}

void Manager_Dockyard::ToggleDismantled(const std::string &id)
{
	if(!std::erase(DismantleIdList, id) && DismantleIdList.size() < kMostDismantled)
		DismantleIdList.push_back(id);
	RedrawList(DismantleGroup()->Find("ScrollView"));
	ShowYield();
}

void Manager_Dockyard::ShowYield() const
{
	const Obj group = DismantleGroup();
	const Price yield = DismantleYield(DismantledType(), DismantleIdList);
	ShowGoods(group->Find("Image_Wreck"), yield[0]);
	ShowGoods(group->Find("Image_Gold"), yield[1]);
	ShowGoods(group->Find("Image_Book"), yield[2]);
	Show(group, "Image_Cancel", !DismantleIdList.empty());
	SetText(group, "Image_Active/Text_Value", OutOf(int(DismantleIdList.size()), int(kMostDismantled)));
	ShowFaces(group, !DismantleIdList.empty());
}

void Manager_Dockyard::Dockyard_DismantleConfirm()
{
	const Obj popup = Find("Popup_DockyardDismantle"), title = popup->Find("Image_Popup/Text_Title");
	const bool areShips = RT_Dismantle_TypeSelect->GetName() == "WarShip";
	Lobby().OpenPopup("DismantlePopup", popup);
	SetText(title, "",
	        LocalizationText(areShips ? "UI_Menu_Shipyard_Dismantle_Warship" : "UI_Menu_Shipyard_Dismantle_Equipment"));
	const Price yield = DismantleYield(DismantledType(), DismantleIdList);
	for(size_t i = 0; i < yield.size(); i++)
		ShowGoods(title->Find(Numbered(int(i))), yield[i]);
	Show(title, "02", areShips);
}

void Manager_Dockyard::Dockyard_DismantleFinalConfirm()
{
	const std::string type = DismantledType();
	const Price yield = DismantleYield(type, DismantleIdList);
	if(!Dismantle(type, DismantleIdList, WriteTime()))
		return;
	QueueWrite(kDismantleWrite, {{"Type", type}, {"TargetList", DismantleIdList}});
	ReportGain("Dockyard_Dismantle", yield);
	Toast(type == "Ship" ? "UI_Menu_Shipyard_Dismantle_Warship_Notice" : "UI_Menu_Shipyard_Dismantle_Equipment_Notice");
	Dockyard_DismantleRefresh();
	Lobby().BackButton();
}
