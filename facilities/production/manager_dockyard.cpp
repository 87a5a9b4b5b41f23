/*
 * Opens the dockyard's screen, keeps one tab chosen and draws it through a table of names and
 * methods. A tap goes through the click handler, which drops what the carrier and dismantling tabs
 * had chosen and then draws. An answer with true records enters at the drawing step alone, so
 * those choices outlive it. The chosen tab's object is the state behind all this: its name picks
 * the row of the table.
 */
#include "facilities/production/manager_dockyard.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"

COMPONENT(Manager_Dockyard, RT_Dockyard)
HANDLERS(Manager_Dockyard, Dockyard_TypeClick, Dockyard_DailySlotClick, Dockyard_DailyConfirm, Dockyard_DailyChancePopup,
         Dockyard_EmergencyConfirm, Dockyard_EmergencyWarShipChangePopup, Dockyard_DryDockSlotClick, Dockyard_DryDockTypeClick,
         Dockyard_DryDockWarShipConfirm, Dockyard_DryDockEquipmentConfirm, DOckyard_DryDockWarShipCompleteConfirm,
         DOckyard_DryDockEquipmentCompleteConfirm, Dockyard_DryDockWarShipChangePopup, Dockyard_DryDockEquipmentChangePopup,
         Dockyard_DryDockOverhaulClick, Dockyard_DryDockOverhaulListConfirm, Dockyard_DryDockOverhaulRelease,
         Dockyard_DryDockOverhaulConfirm, Dockyard_DryDockOverhaulCancelSetting, Dockyard_DryDockOverhaulCancelConfirm,
         DOckyard_DryDockOverhaulCompleteConfirm, CarrierBuild_CountryClick, Dockyard_DismantleTypeClick,
         Dockyard_DismantleCancel, Dockyard_DismantleConfirm, Dockyard_DismantleFinalConfirm)

namespace {

Manager_Dockyard &Dockyard() { return *Screen<Manager_Dockyard>(); }

// A row applies when its name equals that of the chosen tab's object, so renaming a button under
// Group_Type cuts it off from its row.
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

const FacilityScreen s_Dockyard("Dockyard", {.start = [] { Dockyard().Dockyard_Start(); },
                                             .end = [] { return Dockyard().Dockyard_EndPresentation(); },
                                             .beforeHome = CloseSheets,
                                             .root = [] { return Dockyard().RT_Dockyard; }});

// Both checks come first because Dockyard() follows the screen's pointer, and because a tab must
// not change the lobby's resources while another window is open.
const TrueRecordsView s_TrueRecords([] {
	if(Screen<Manager_Dockyard>() && Lobby().CurrentWindow == "Lobby_Dockyard")
		Dockyard().ShowTab();
});

} // namespace

void Manager_Dockyard::Dockyard_Start()
{
	OpenFacility("Dockyard", RT_Dockyard);
	// A dock without a record gets an empty one before any tab is drawn. The loop runs by
	// reference, so the new entry lands in the player's own list.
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
	// The chosen tab is already the new one here, so the backdrop follows the tab just tapped.
	Show(RT_Dockyard, "Image_Backdrop/Image_EmergencyBG", Shows("Emergency"));
	Choose(RT_CarrierBuild_Select, {});
	DismantleIdList.clear();
	ShowTab();
}

// Names in the table differ, so at most one row is drawn. With no tab chosen, none matches and
// nothing happens.
void Manager_Dockyard::ShowTab()
{
	for(const Tab &tab : kTabs)
		if(Shows(tab.name)) {
			Lobby().ResourceSetting(tab.resources);
			(this->*tab.show)();
		}
}
