/*
 * Builds the tables of the ten tutorials once and hands them out through TutorialScripts(). Steps
 * hold plain function pointers, so a Before or an Action can't capture anything and reaches the
 * game through the singletons and Screen<>() when it runs. EmptyFirstFleet and EmptyFirstTrain
 * hang on the first steps of two scripts and clear records on the device, and s_Rehearsing reports
 * those times. FindControl looks up a step's control anew at each call.
 */
#include "story/tutorial_scripts.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/ui/controls.h"
#include "facilities/command/fleet_ships.h"
#include "facilities/production/manager_train_station.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/manager_ui.h"
#include "modes/sortie/battle_entry.h"
#include "modes/sortie/manager_battle.h"
#include "rules/account_level.h"
#include "rules/fleet.h"
#include "rules/train_station.h"
#include "story/manager_dialog.h"

namespace {

using Step = TutorialStep;
using enum TutorialStep::Kind;

constexpr Vec2 kBuildingCircle{400};
constexpr const char *kMissions = "Group_Main/Group_Daily/Scroll View/Content";
constexpr const char *kMissionMap = "Popup_DailyMission/Image_Popup/Group_Infomation/Image_Map";
constexpr int kFirstSortieLine = 14; // it shares the scene of the fleet's tutorial

Manager_Dialog &Director() { return *Manager_Dialog::Instance(); }
Manager_Battle &Sortie() { return *Manager_Battle::Instance(); }

// The fleet and the train are emptied on the device only, and filled again by what the player is led to do.
const RecordsApart s_Rehearsing([] {
	// Emptying the train raises isDataReset, but emptying the fleet doesn't, which is why the
	// whole of Tutorial_002 counts as well. Without a director or a current tutorial the answer is
	// no.
	const Handle<Manager_Dialog> &director = Manager_Dialog::Instance();
	return director && director->CurrentTutorialStatus &&
	       (director->isDataReset || director->CurrentTutorialStatus->Index == "Tutorial_002");
});

// Ship and fleet both record their link, so both are cleared. The fleet is overwritten in place,
// and whoever holds it sees it empty. One that is empty already returns early and raises no doubt
// about the records.
void EmptyFirstFleet()
{
	FleetData &fleet = *Player().FleetDataList.at(0);
	if(StaticFunction::isEmptyFleet(fleet))
		return;
	Manager_Playfab::Instance()->RecordsInDoubt = true; // what the lesson doesn't bring back comes from the store
	for(const Ref<PossessionShip> &ship : Player().ShipList)
		ship->Fleet = 0;
	fleet = FleetData::MakeEmpty();
}

// A lesson that breaks off leaves the player in the station, where the line would look free.
Routine PutTrainBack(TrainData run)
{
	// Ends when isDataReset is cleared or the director is gone, so the train comes back in both
	// cases.
	co_await While([] { return Manager_Dialog::Instance() && Director().isDataReset; });
	// Fetched after the wait, since a reference taken before it would dangle if the records were
	// replaced meanwhile.
	TrainData &train = *Player().BuildingData.TrainStationData.TrainList.at(0);
	// A type means that a train was sent in the meantime; that one stays and the saved run is
	// dropped.
	if(!train.Type.empty())
		co_return;
	train = run;
	if(Manager_UI::Instance())
		TrueRecordsView::Run();
}

// What has arrived is the player's already.
bool UnloadFirstTrain()
{
	// One time serves both the unloading here and the queued write, so that both sides judge the
	// arrival alike. If UnloadRun refuses, nothing is credited or queued.
	const DateTime now = WriteTime();
	if(!UnloadRun(0, false, false, now))
		return false;
	AddAccountExperience(kTrainExperience);
	QueueWrite(kTrainEndWrite, {{"Slot", 0}, {"EndTime", now}, {"isAds", false}, {"isRestart", false}});
	Manager_UI::Instance()->ResourceRefresh();
	Manager_UI::Instance()->PlayerRefresh();
	return true;
}

// Three cases: a free line needs nothing; a train that has arrived is unloaded for good, on both
// sides; one still under way is taken off the device only and left to PutTrainBack.
void EmptyFirstTrain()
{
	TrainData &train = *Player().BuildingData.TrainStationData.TrainList.at(0);
	if(train.Type.empty() || UnloadFirstTrain())
		return;
	// Raised before the routine starts, because its wait ends once the flag is down.
	Director().isDataReset = true;
	// exchange moves the run out and leaves an empty TrainData in one go; the routine takes it by
	// value and so owns it through the wait.
	Manager_Playfab::Instance()->StartRoutine(PutTrainBack(std::exchange(train, {})));
}

// The way back is barred while a tutorial runs, also for the picker's own confirm.
void CloseShipPicker()
{
	Director().isTutorialStart = false;
	Manager_UI::Instance()->BackButton();
	Director().isTutorialStart = true;
}

// Before takes no arguments, so the offset is a template argument: ScrollMissions<416> is a
// function of its own that puts the list at y = 416, wherever the player had scrolled it.
template<int kOffset>
void ScrollMissions()
{
	Sortie().RT_Battle->Find(kMissions)->Layout()->SetAnchoredPosition({0, kOffset});
}

// What the player's own tap on it would do.
void Click(Obj control)
{
	if(const Handle<Button> button = control->GetBelow<Button>())
		button->Click();
}

void PickShip(Obj row) { Screen<FleetShips>()->Formation_ShipSlotClick(NumberOf(row)); }
void SendTrain(Obj) { Screen<Manager_TrainStation>()->TrainStation_TrainStart(); } // also when the port's store is full
void OpenMission(Obj row) { Sortie().Battle_DailyMissionClick(NumberOf(row)); }

// Filled by position: nullptr and 0 stand for Before and Delay, only to reach Size. A field added
// in between in TutorialStep would shift them.
Step Building(int number, const char *path) { return {number, Touch, "Lobby", path, Click, nullptr, 0, kBuildingCircle}; }
Step BattleButton(int number) { return {number, Touch, "Lobby", "Battle", Click}; }
// Has no Action: the touch only leads on to the Chain step that follows it in both scripts, and
// that one leaves the screen.
Step BackButton(int number) { return {number, Touch, "", "Top/Group_Back/Back"}; }
Step TalkAfter(int number, float delay) { return {.Number = number, .What = Talk, .Delay = delay}; }

std::vector<Step> Dockyard()
{
	// Gaps in the numbers are spoken lines: after the Talk at 2, the numbers 3 to 7 each show one
	// more line until the popup at 8.
	return {{1, DimIntro},
	        {2, Talk},
	        {8, Countdown},
	        Building(9, "Group_Center/Dockyard"),
	        {.Number = 10, .What = Touch, .Screen = "Dockyard", .Path = "Group_Type/DryDock", .Action = Click, .Delay = 1},
	        TalkAfter(11, 1),
	        {17, EndPopup},
	        {18, PresentShip},
	        {19, ShipResult},
	        {20, Talk},
	        {.Number = 22, .What = Countdown, .Next = "Tutorial_002"},
	        BackButton(23),
	        {.Number = 24, .What = Chain, .Next = "Tutorial_002", .NextSequence = 1}};
}

std::vector<Step> Formation()
{
	// The fleet is emptied on step 1, before anything is picked. Steps 13 to 15 pick the first
	// three rows and 16 confirms; only then may 17 close the picker, because 18 needs the grid
	// behind it.
	return {{.Number = 1, .What = Countdown, .Before = EmptyFirstFleet},
	        Building(2, "Group_Center/Formation"),
	        TalkAfter(3, 1),
	        {10, Touch, "Formation", "Group_Infomation/Scroll View/Content/01",
	         [](Obj) { Screen<FleetShips>()->Formation_ShipClick(false); }},
	        {11, Talk},
	        {13, Touch, "", "Popup_FormationShipList/Image_Popup/ScrollView/Content/000", PickShip},
	        {14, TouchOn, "", "Popup_FormationShipList/Image_Popup/ScrollView/Content/001", PickShip},
	        {15, TouchOn, "", "Popup_FormationShipList/Image_Popup/ScrollView/Content/002", PickShip},
	        {16, Touch, "", "Popup_FormationShipList/Image_Popup/Image_Active",
	         [](Obj) { Screen<FleetShips>()->Formation_EquipShipConfirm(); }},
	        {.Number = 17, .What = Talk, .Before = CloseShipPicker},
	        {18, Touch, "Formation", "Group_Infomation/Group_Formation/Group_Grid/Ship_01/Image_BG/Image_FlagShip",
	         [](Obj) { Screen<FleetShips>()->Formation_EquipFlagShipConfirm(1); }},
	        TalkAfter(19, 1),
	        {21, EndPopup},
	        {22, Reward},
	        {23, Talk},
	        BackButton(25),
	        {.Number = 26, .What = Chain, .Next = "Tutorial_003"}};
}

std::vector<Step> FirstSortie()
{
	// isActionLast on 11 lets Finish at 12 begin before the confirm runs, so the tutorial is
	// already over when the fleet is confirmed.
	return {BattleButton(1),
	        {2, Touch, "Battle", "Group_Main/Group_Stage", [](Obj) { Sortie().Battle_FrontlineClick(); }},
	        {3, Touch, "Battle", "Group_Stage/Group_Infomation/Image_Active",
	         [](Obj) { Sortie().Battle_FrontlineStageInfomationClick(); }},
	        {.Number = 4, .What = Talk, .Before = [] { Director().CurrentDialogSequence = kFirstSortieLine; }, .Delay = 1},
	        {10, Touch, "Battle", "Group_StageInfomation/Group_SelectFleet/Image_Active",
	         [](Obj) { Sortie().Battle_FrontlineSelectFleetClick(); }},
	        {.Number = 11,
	         .What = Touch,
	         .Path = "Popup_FleetSelect/Image_Popup/Image_Active",
	         .Action = [](Obj) { Screen<BattleEntry>()->Battle_SelectFleetConfirm(); },
	         .isActionLast = true},
	        {12, Finish}};
}

std::vector<Step> TrainStation()
{
	// The line is cleared before the intro, so that SendTrain at 20 can find it free.
	return {{.Number = 1, .What = DimIntro, .Before = EmptyFirstTrain},
	        {2, Talk},
	        {4, Countdown},
	        Building(5, "Group_Center/Train"),
	        TalkAfter(6, 3),
	        {.Number = 10, .What = Look, .Screen = "TrainStation", .Path = "Group_Time/Group_Minus", .Size = {160, 96}},
	        {11, Talk},
	        {.Number = 15, .What = Look, .Screen = "TrainStation", .Path = "Group_Reward/01", .Size = {1024, 416}},
	        {16, Talk},
	        {18, Touch, "TrainStation", "Group_Reward/02", Click},
	        {19, Talk},
	        {.Number = 20,
	         .What = Touch,
	         .Screen = "TrainStation",
	         .Path = "Image_Active",
	         .Action = SendTrain,
	         .isTwoFaced = true},
	        {21, Talk},
	        {22, EndPopup},
	        {23, Reward},
	        {24, Close}};
}

std::vector<Step> Academy()
{
	// Once the building is entered no step has an Action, so the lesson shows the place and
	// recruits nobody.
	return {{1, DimIntro},    {2, Talk},
	        {12, Countdown},  Building(13, "Group_Center/Academy"),
	        TalkAfter(14, 2), {15, Look, "Academy", "Group_Recruit/Group_Empty"},
	        {16, Talk},       {19, Glance, "Academy", "Group_Type/CrewList"},
	        {23, EndPopup},   {24, CrewReward},
	        {25, Close}};
}

std::vector<Step> Factory()
{
	return {{1, DimIntro},    {2, Talk},
	        {7, Countdown},   Building(8, "Group_Center/Factory"),
	        TalkAfter(9, 2),  {15, Touch, "Factory", "Group_Type/Consumable", Click},
	        TalkAfter(16, 1), {25, EndPopup},
	        {26, Reward},     {27, Close}};
}

std::vector<Step> Lab()
{
	return {{1, DimIntro},   {2, Countdown},
	        {3, Talk},       Building(8, "Group_Center/Lab"),
	        TalkAfter(9, 2), {11, Look, "Lab", "Group_Consumable/Scroll View"},
	        {12, Talk},      {20, EndPopup},
	        {21, Reward},    {22, Close}};
}

std::vector<Step> FirstMission()
{
	return {{1, DimIntro},
	        {2, Talk},
	        {5, Countdown},
	        BattleButton(6),
	        {7, Touch, "Battle", "Group_Main/Group_Daily/Scroll View/Content/00", OpenMission, ScrollMissions<0>},
	        TalkAfter(8, 1),
	        {12, Look, "", kMissionMap},
	        {13, Talk},
	        {21, EndPopup},
	        {22, Reward},
	        {23, Close}};
}

std::vector<Step> SecondMission()
{
	return {{1, DimIntro},
	        {2, Talk},
	        {9, Countdown},
	        BattleButton(10),
	        {11, Touch, "Battle", "Group_Main/Group_Daily/Scroll View/Content/01", OpenMission, ScrollMissions<416>},
	        TalkAfter(12, 1),
	        {16, EndPopup},
	        {17, Reward},
	        {18, Close}};
}

std::vector<Step> ThirdMission()
{
	// Look follows the touch without a delayed talk between them, so FindControl may give none
	// until the popup is there.
	return {{1, DimIntro},
	        {2, Talk},
	        {11, Countdown},
	        BattleButton(12),
	        {13, Touch, "Battle", "Group_Main/Group_Daily/Scroll View/Content/02", OpenMission, ScrollMissions<523>},
	        {14, Look, "", kMissionMap},
	        {15, Talk},
	        {21, EndPopup},
	        {22, Reward},
	        {23, Close}};
}

} // namespace

Obj TutorialStep::FindControl() const
{
	const Handle<Manager_UI> &frame = Manager_UI::Instance();
	// As a string_view it is compared by its text; == on the bare pointers would compare
	// addresses.
	const std::string_view screen = Screen;
	if(!frame)
		return nullptr;
	// An empty name starts at the frame, Lobby at the home, and another name at that facility's
	// root, which may not be there.
	const Obj root = screen.empty() ? frame->GetHost() : screen == "Lobby" ? frame->RT_Lobby : FacilityScreen::Root(screen);
	return root ? root->TryFind(Path) : nullptr;
}

const std::vector<TutorialScript> &TutorialScripts()
{
	// Built on the first call and shared from then on. The first three have no Counter: 001 and
	// 002 lead on through their Chain steps, while from 004 on each waits for a won stage.
	static const std::vector<TutorialScript> scripts = {
	        {"Tutorial_001", nullptr, Dockyard()},           {"Tutorial_002", nullptr, Formation()},
	        {"Tutorial_003", nullptr, FirstSortie()},        {"Tutorial_004", "BattleFront(1-2)", TrainStation()},
	        {"Tutorial_005", "BattleFront(1-5)", Academy()}, {"Tutorial_006", "BattleFront(1-6)", FirstMission()},
	        {"Tutorial_007", "BattleFront(1-7)", Factory()}, {"Tutorial_008", "BattleFront(1-9)", SecondMission()},
	        {"Tutorial_009", "BattleFront(1-10)", Lab()},    {"Tutorial_010", "BattleFront(2-4)", ThirdMission()},
	};
	return scripts;
}
