/*
 * Leads the player from the lobby's windows to a chosen fleet and on to a departure. Each mode
 * describes its needs in an Errand: the panel parts to show, a Terms callback that draws the
 * conditions and answers whether a fleet meets them, and a Confirm callback. OpenPicker hands it
 * to the shared picker. The confirms here test the fleet once more and pass her to Manager_Battle
 * or, for a daily mission, to the level loader. The picker's back action clears the choice, so a
 * confirm has to read ChosenFleet before it calls BackButton.
 */
#include "modes/sortie/battle_entry.h"

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/manager_audio.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "modes/sortie/manager_battle.h"
#include "modes/sortie/sortie_parts.h"
#include "rules/escort.h"
#include "rules/fleet.h"
#include "rules/resources.h"
#include "rules/war_effort.h"

COMPONENT(BattleEntry)
HANDLERS(BattleEntry, Battle_DailySelectFleet, Battle_BermudaSquadronClick, Battle_BermudaFleetRelease, Battle_BermudaFleetChange,
         Battle_BermudaEnemyLevelDir, Battle_BermudaPurchase, Battle_BermudaStart)

namespace {

using namespace StaticFunction;

constexpr int kMissions = 3, kAreas = 3;

Manager_Battle &Window() { return *Manager_Battle::Instance(); }

// A shortcut's node is forgotten only after the fade: the confirm that has closed the picker still needs it.
const BackRow picker(34, "SelectFleet",
                     {.closes = "Popup_FleetSelect",
                      .before = [](BackAction &) { Screen<BattleEntry>()->Picker().ClearChoice(); },
                      .after = [](BackAction &) { Window().SetCurrentRouteNum(); }});
const BackRow mission(63, "DailyMission", {.closes = "Popup_DailyMission"});
const BackRow bermuda(64, "Bermuda", {.closes = "Popup_Bermuda"});
const BackRow rules(66, "FrontlineRules", {.closes = "Popup_FrontlineRules"});

// Draws the price in supplies and returns what ShowPrice answers, which the terms below use as one
// of their conditions.
bool ShowCost(const Obj &panel, int supplies) { return ShowPrice(panel->Find("ResourceFrame"), {kSupplies, supplies}); }

// The test for -1 has to come first: as an index it would be out of range, and at() would throw.
bool HasShips(int fleet) { return fleet != -1 && !isEmptyFleet(*Player().FleetDataList.at(size_t(fleet))); }
bool CanSail(int fleet) { return HasShips(fleet) && ResourceCount(kSupplies) >= FleetTotalMaterial(fleet); }

// --- Escorts

void ShowBonus(const Obj &group, std::string_view path, float percent, bool isGood)
{
	// A negative number brings its own sign, so only the plus is added: 12.5 becomes "+12.5%" and
	// -3 becomes "-3%". The colour is the caller's choice, because a lower time is the better one.
	SetText(group->Find(path), "Text_Value", (percent >= 0 ? "+" : "") + Format(percent, "0.#") + "%", isGood ? Blue : Red);
}

// Draws what the convoy asks of this fleet and what she would add to it. Returns true only if the
// cost can be met and her total level reaches the stage's.
bool ShowEscortTerms(const Obj &panel, int fleet, const EscortStatus &stage)
{
	const Obj group = panel->Find("Group_EscortInfo");
	const EscortFleetBonus bonus = EscortBonusOf(fleet);
	// Cargo and experience include the player's war effort, while the time depends on the fleet
	// alone.
	const float cargo = bonus.reward + WarEffortValue(kEscortContracts);
	const float experience = bonus.experience + WarEffortValue(kConvoySchool);
	ShowBonus(group, "Text_Capacity", cargo, cargo >= 0);
	ShowBonus(group, "Text_Time", bonus.time, bonus.time < 0);
	ShowBonus(group, "Text_Exp", experience, experience >= 0);

	const int level = FleetTotalLevel(fleet);
	const Color color = level < stage.Level ? Red : White;
	SetText(panel, "Image_TopBG/Text_RequireLevel", LocalizationText("UI_Menu_Port_04_Convoys_LevelCondition", stage.Level),
	        color);
	SetText(group, "Text_RequireLevel", LocalizationText("UI_Menu_Port_04_Convoys_Squadron_RequiredLevel", stage.Level));
	SetText(group, "Text_RequireLevel/Text_Value", Format(level, "n0"), color);
	// ShowCost stands first because it also draws: behind a failed level test it would be skipped
	// and leave an old price on the panel.
	return ShowCost(panel, FleetTotalMaterial(fleet)) && level >= stage.Level;
}

// --- Daily missions

// One of a mission's two goals, with the player's best so far.
struct Goal {
	// References into the table's row, so a Goal must not outlive that row. ShowMission builds
	// each one just for the call.
	const std::string &Task, &Reward;
	const std::vector<int> &Amounts; // for each target, by area
	int Targets, Areas;
	int BestCount, BestScore;
};

void ShowGoal(const Obj &panel, const Goal &goal)
{
	SetText(panel, "", LocalizationText(goal.Task));
	for(int i = 0; i < kAreas; i++) {
		const Obj area = panel->Find("Area_" + Numbered(i));
		SetText(area, "Text_Count", Format(Nearest(goal.Amounts, i), "n0") + " x " + Format(goal.Targets));
		ShowMaterialIcon(area, "Image_Icon", goal.Reward);
	}
	// The best count is measured against all targets in all areas: 5 targets in 3 areas make 15,
	// and a best of 6 shows as 40%. Without targets the share is 0, which avoids a division by
	// zero.
	const int total = goal.Targets * goal.Areas;
	SetText(panel, "Text_BestPercent", Format(total > 0 ? float(goal.BestCount) / float(total) * 100 : 0, "0.#") + "%");
	SetText(panel, "Text_BestCount", OutOf(goal.BestCount, total));
	SetText(panel, "Text_BestScore", Format(goal.BestScore, "n0"));
}

void ShowMission(const Obj &panel, const O_BattleDaily &row, int number)
{
	const Obj details = panel->Find("Group_Infomation");
	// Clamped for display, so that the text stays between 0 and kDailyTickets whatever the stored
	// number is.
	const int tickets = std::clamp(Player().PlayerData.DailyMissionCount, 0, kDailyTickets);
	SetText(panel, "Image_TopBG/Text_Name", LocalizationText(row.Name));
	SetText(panel, "Image_TopBG/Text_Count", OutOf(tickets, kDailyTickets));
	ShowFaces(panel, tickets > 0);
	for(int i = 0; i < kMissions; i++)
		Show(details, "Image_Map/" + Numbered(i), i == number);
	SetText(details, "Text_Title", LocalizationText("UI_Menu_Departure_DailyExercises_" + Numbered(number + 1) + "_Rule"));
	SetText(details, "Text_Description", LocalizationText(row.Description));
	// The seconds become a date only to be formatted: 90 reads "01:30".
	SetText(details, "Text_Time", DateTime().AddSeconds(row.Time).Format("mm:ss"));

	const Ref<DailyBattleData> &kept = FindIndex(Player().BattleData.DailyBattleList, row.Index);
	// A mission never played has no record, and an empty one stands in for it.
	const DailyBattleData best = kept ? *kept : DailyBattleData();
	const O_BattleDaily_Reward &pay = row.DailyReward;
	ShowGoal(details->Find("Basic"), {pay.BasicTargetInfo, pay.BasicIndex, pay.Basic, pay.BasicTargetCount, pay.BasicAreaCount,
	                                  best.BasicCount, best.BasicScore});
	ShowGoal(details->Find("Bonus"), {pay.BonusTargetInfo, pay.BonusIndex, pay.Bonus, pay.BonusTargetCount, pay.BonusAreaCount,
	                                  best.BonusCount, best.BonusScore});
}

} // namespace

// --- The fleet picker

FleetPicker &BattleEntry::Picker() const { return *Find<FleetPicker>("Popup_FleetSelect"); }

int BattleEntry::ChosenFleet() const { return Picker().ChosenFleet(); }

// Fills the picker before opening it. When SelectFleetRefresh finds nothing to offer, a toast
// appears instead, no window opens and the answer is false.
bool BattleEntry::OpenPicker(FleetPicker::Errand errand)
{
	if(!Picker().SelectFleetRefresh(std::move(errand))) {
		Toast("UI_Menu_Departure_Bermuda_Select_Warning");
		return false;
	}
	Lobby().OpenPopup("SelectFleet", &Picker().GetObject());
	return true;
}

void BattleEntry::PickEscortFleet(Ref<EscortStatus> stage, Listener confirm)
{
	// The terms hold their own reference to the stage, so it lives at least as long as the picker
	// may ask about it.
	OpenPicker({.Shown = {"Group_EscortInfo", "Image_TopBG/Text_RequireLevel", "ResourceFrame"},
	            .Terms = [stage](const Obj &panel, int fleet) { return ShowEscortTerms(panel, fleet, *stage); },
	            .Confirm = std::move(confirm)});
}

// --- The campaign

bool BattleEntry::PickFrontFleet()
{
	// Captures nothing: the front and the difficulty are read from the window at each call, so the
	// terms follow whatever is selected then.
	auto terms = [](const Obj &panel, int fleet) {
		const O_BattleFront &front = *Window().CurrentBattleFrontInfo;
		const int difficulty = Window().GetCurrentDifficulty();
		const bool reaches = isRouteRange(front.DifficultyRange.at(size_t(difficulty)), FleetTotalOperationRadius(fleet));
		ShowRouteDemands(panel, front, difficulty);
		SetColor(panel, "Group_BattleInfo/Text_RouteRange/Text_Value", reaches ? White : Red);
		// The cost is again drawn first. Beyond it the route must lie within the fleet's range,
		// and she must not be in use already.
		return ShowCost(panel, Window().DepartureCost(fleet)) && reaches && !Window().isUsingFleet(fleet);
	};
	return OpenPicker({.Taken = Window().ShortcutFleetNum,
	                   .Shown = {"Group_BattleInfo", "ResourceFrame"},
	                   .Terms = terms,
	                   .Confirm = {this, [this] { Battle_SelectFleetConfirm(); }}});
}

void BattleEntry::Battle_SelectFleetConfirm()
{
	// Read before BackButton, which clears the choice. The shortcut's node is still known
	// afterwards, so the window can assign the fleet to it.
	const int fleet = ChosenFleet();
	if(!CanSail(fleet))
		return;
	Lobby().BackButton();
	Window().SetSelectFleetNum(fleet);
	Window().Battle_FrontlineStageInfomationRefresh();
	if(Window().SelectFleetNum != -1) // a shortcut's fleet alone is no departure yet
		Manager_Audio::Instance()->SetBGMType(Manager_Audio::BGM_Type::Route);
}

void BattleEntry::Battle_StageRulePopup() { Lobby().OpenPopup("FrontlineRules", Find("Popup_FrontlineRules")); }

// --- Daily missions

// Any other number than those of the missions means the one that was shown last.
void BattleEntry::Battle_DailyMissionClick(int Num)
{
	// A mission's number counts from 0 and its index from 1, so 0 looks up "DailyMission_001".
	if(Num >= 0 && Num < kMissions)
		o_BattleDaily = FindIndex(Tables().BattleDailyList, "DailyMission_" + Format(Num + 1, "000"));
	// Nothing has been shown yet, or the table has no such mission.
	if(!o_BattleDaily)
		return;
	// Turns the index back into the number by its last digit: "DailyMission_002" gives 1. This
	// holds for single digits only, which is enough for kMissions.
	ShowMission(Find("Popup_DailyMission/Image_Popup"), *o_BattleDaily, o_BattleDaily->Index.back() - '1');
	Lobby().OpenPopup("DailyMission", Find("Popup_DailyMission"));
}

// They cost no supplies.
void BattleEntry::Battle_DailySelectFleet()
{
	PlaySound();
	// The second parameter is unused, since the levels shown belong to the mission and not to the
	// fleet. The mission must have been shown before, as o_BattleDaily is read without a test.
	auto terms = [this](const Obj &panel, int) {
		for(int area = 0; area < kAreas; area++)
			SetText(panel, "Group_DailyInfo/" + Numbered(area),
			        LocalizationText("UI_Menu_Departure_DailyExercises_Level", Nearest(o_BattleDaily->DailyLevel, area)));
		// No fleet is refused here; ships and tickets are checked on confirming.
		return true;
	};
	OpenPicker({.Shown = {"Group_DailyInfo"}, .Terms = terms, .Confirm = {this, [this] { Battle_DailyMissionFleetConfirm(); }}});
}

// The battle's result takes the ticket.
void BattleEntry::Battle_DailyMissionFleetConfirm()
{
	const int fleet = ChosenFleet();
	if(!HasShips(fleet) || Player().PlayerData.DailyMissionCount <= 0)
		return;
	Manager_UI_Loading::Instance()->SetLevelStart_BattleDaily(0, o_BattleDaily->Scene, o_BattleDaily->Index, fleet);
	Lobby().BackButton();
}

// --- The foggy sea

void BattleEntry::PickBermudaFleet()
{
	// Reached through Manager_Battle, which has noted the place to fill before the picker opens.
	// Fleets already in the line are passed as taken.
	OpenPicker({.Taken = Window().BermudaFleetList,
	            .Shown = {"ResourceFrame"},
	            .Terms = [](const Obj &panel, int fleet) { return ShowCost(panel, FleetTotalMaterial(fleet)); },
	            .Confirm = {this, [this] { Battle_BermudaFleetConfirm(); }}});
}

void BattleEntry::Battle_BermudaFleetConfirm()
{
	if(!CanSail(ChosenFleet()))
		return;
	// The choice is handed over before BackButton forgets it.
	Window().Battle_BermudaFleetSelectConfirm(ChosenFleet());
	Lobby().BackButton();
}

void BattleEntry::Battle_BermudaSquadronClick(int Num)
{
	PlaySound();
	// With a locked depth the tap only makes its sound.
	if(Window().IsDepthOpen())
		Window().Battle_BermudaFleetSelect(Num);
}

void BattleEntry::Battle_BermudaFleetRelease(Obj Target) { Window().Battle_BermudaFleetRelease(Target); }

void BattleEntry::Battle_BermudaFleetChange(Obj Target) { Window().Battle_BermudaFleetChange(Target); }

void BattleEntry::Battle_BermudaEnemyLevelDir(std::string Dir)
{
	PlaySound();
	Window().Battle_EnemyLevelDir(Dir);
}

void BattleEntry::Battle_BermudaPurchase()
{
	PlaySound();
	const int level = Window().BermudaDifficulty;
	// UnlockBermuda decides whether the depth can be bought. On a refusal nothing is written or
	// reported.
	if(!UnlockBermuda(level, WriteTime()))
		return;
	const O_BattleDaily &depth = *Tables().BattleBermudaList[size_t(level)];
	QueueWrite(kBermudaUnlockWrite, {{"TargetIndex", depth.Index}, {"TargetLevel", level}});
	ReportSpending("Battle_BermudaUnlock", {{kDiamonds, depth.UnlockDiamond}});
	// Redrawn last, so that the window shows the depth as it stands after the purchase.
	Window().Battle_BermudaRefresh();
}

void BattleEntry::Battle_BermudaStart()
{
	PlaySound();
	if(Window().IsDepthOpen())
		Window().Battle_BermudaStart();
}
