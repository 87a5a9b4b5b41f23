/*
 * Checks the rules of a battle: how launches build groups and units, how objectives are judged,
 * and what happens between the decision and the result. Tests launch by the name of a battle,
 * force events by moving or sinking ships, and then read the controller's state. Groups are spoken
 * of by number; 0 is the player's and 1 the main enemy.
 */
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/prediction_status.h"
#include "battle/control/util_control_camera.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "core/records/lookup.h"
#include "tests/battle/control/battle_run.h"

namespace {

using enum ObjectiveResultType;

class Battle : public BattleRun {
protected:
	// Puts a ship in place at once, so that no test has to wait for her to sail there.
	static void MoveTo(UnitControl_Ship &ship, Vec3 place) { ship.GetObject().SetPosition(place); }
};

// --- Building

TEST_F(Battle, AFleetKeepsItsSlotsAndOnlyItsShipsAreUnits)
{
	Fight("1_8_Normal_2", 1); // no carrier and four ships, who protect a convoy with a tug
	const LegionUnitGroupInfo &own = Group(0);
	// All seven slots stay in the list: four ships and three empty ones.
	ASSERT_EQ(own.m_Member.size(), 7u);
	EXPECT_EQ(own.emptyCount, 3);
	// An empty slot uses up no number, so the empty first slot has the same one as the ship after
	// it. That way m_Number is also the index among the units, across all groups.
	EXPECT_EQ(own.m_Member[0]->m_Number, own.m_Member[1]->m_Number);
	EXPECT_EQ(own.m_FleetLeader, own.m_Member[1]);
	EXPECT_EQ(own.m_Member[2]->m_ControlType, AI_ControlType::Fleet);
	for(size_t number = 0; number < Game().m_StageLevelUnit.size(); number++)
		EXPECT_EQ(Game().m_StageLevelUnit[number]->UC_Ship->m_Number, int(number));

	EXPECT_EQ(Game().m_GroupInfo_EnemyMain.get(), &Group(1));
	EXPECT_FALSE(Group(1).m_FleetLeader);
	// Without a leader there is no fleet to follow, and the ships act for themselves.
	Group(1).FleetGroupModeChange();
	EXPECT_EQ(Group(1).m_Member[0]->m_ControlType, AI_ControlType::Auto);
	EXPECT_EQ(Record().LevelStatus->FleetInfo[1]->LeaderNum, 0) << "the controller writes to a copy of its own";

	EXPECT_TRUE(Group(2).m_Member[2]->TrailerCheck());
	EXPECT_EQ(Group(2).liveListEnd, 2) << "a ship in tow doesn't count";
}

TEST_F(Battle, TheHarderAStageTheTougherItsShips)
{
	for(const auto &[difficulty, rate] :
	    {std::pair(DifficultyType::Normal, 1.f), {DifficultyType::Hard, 1.2f}, {DifficultyType::Impossible, 1.5f}}) {
		// Only the record is built, no scene. The difficulty is part of the layout's name, as in
		// 1_2_Hard_2, and raises both rates of the enemy alike.
		BattleInfo_Ingame battle(FindIndex(Tables().BattleFrontList, "Battlefront_1_2"), difficulty, false);
		battle.SetBattleFrontInit("1_2_" + std::string(EnumName(difficulty)) + "_2");
		const StageLevel_GroupInfo &enemies = *battle.LevelStatus->FleetInfo.at(1);
		EXPECT_EQ(std::pair(enemies.SurvivabilityRate, enemies.DamageRate), std::pair(rate, rate)) << EnumName(difficulty);
	}
	BattleInfo_Ingame salvage(FindIndex(Tables().BattleDailyList, "DailyMission_002"));
	salvage.SetBattleDailyInit();
	// Each route adds 0.2 to the rate of its raiders.
	for(const auto &[route, rate] : {std::pair(1u, 1.2f), {2u, 1.4f}, {3u, 1.6f}})
		EXPECT_EQ(salvage.LevelStatus->FleetInfo.at(route)->SurvivabilityRate, rate) << "raiders of route " << route;
}

TEST_F(Battle, ASquadronLaunchesWhatIsArmedAndIsReadyAgainWhenAllAreLost)
{
	Fight("Battlefront_1_1", 0);
	LegionAircraftSquadronInfo &squadron = *Game().m_GroupSquadron.at(0);
	ASSERT_EQ(squadron.Member.size(), 2u);
	// Starts from a known state, with nobody in the air.
	for(UnitControl_Aircraft *aircraft : squadron.Member)
		aircraft->m_Live = false;
	// One of two in the air makes a life rate of 0.5, and the squadron isn't ready while he flies.
	// SetSquadronInfo is called before Ready is read, here and below.
	squadron.Lunch(1);
	squadron.SetSquadronInfo();
	EXPECT_FALSE(squadron.Ready);
	EXPECT_EQ(squadron.GetLiveMember(), squadron.Member[0]);
	EXPECT_FLOAT_EQ(squadron.GetLifeRate(), 0.5f);
	squadron.Lunch(5);
	EXPECT_EQ(squadron.GetLiveMember(), squadron.Member[1]);

	squadron.Member[0]->m_Live = false;
	EXPECT_FALSE(squadron.GetLiveMember());
	squadron.Member[1]->m_Live = false;
	squadron.SetSquadronInfo();
	EXPECT_TRUE(squadron.Ready);

	// A squadron without members must give a rate of 0, not 0 / 0.
	LegionAircraftSquadronInfo nobody(*Group(0).m_Member[0], {});
	nobody.Refresh_SquadronStatus();
	nobody.SetSquadronInfo();
	EXPECT_FALSE(nobody.LunchCheck() || nobody.GetLiveMember());
	EXPECT_EQ(nobody.GetLifeRate(), 0);
}

TEST_F(Battle, FortressUnitsBringTheirLossesAndTheirDamage)
{
	const FortressSide theirs{{}, 1, PvpFleetInfo(2), {false, true, false, true, false, false, false}, 0.5f};
	const FortressSide ours{{}, 0, PvpFleetInfo(1), {false, true, true, true, true, false, false}, 1};
	// The enemy is named first on purpose: the second field of a side, not its place in the list,
	// decides which group it becomes.
	ASSERT_TRUE(Loading().SetLevelStart_PVE(0, {theirs, ours}));
	Begin();
	// The flags say which slots still have their ship: four of ours. Of theirs, slot 1 is the
	// first one filled and so leads.
	EXPECT_EQ(Group(0).liveListEnd, 4);
	EXPECT_TRUE(Group(0).m_Member[1]->m_UnitControl->UnitControlable);
	EXPECT_EQ(Group(1).m_Member[2]->m_SlotStatus, ShipSlotStatus::Empty);
	EXPECT_EQ(Group(1).m_FleetLeader, Group(1).m_Member[1]);
	EXPECT_NEAR(Group(1).m_Member[1]->m_UnitControl->GetSurvivabilityPer(), 0.5, 0.001);
	SinkGroup(1);
	EXPECT_EQ(Record().ResultType, Success);
}

TEST_F(Battle, ALaunchThatTheTablesCannotServeChangesNothing)
{
	const Ref<BattleInfo_Ingame> held = Loading().BI_Ingame;
	// Takes away a piece of data this layout needs, so the mission exists but can't be built.
	FindBy(Tables().StageLevelStatusList, &StageLevelStatus::Stage, "Daily_Gunnery")->ExtraInfo.pop_back();
	EXPECT_FALSE(LaunchBattle("DailyMission_001", 0));
	EXPECT_FALSE(LaunchBattle("Battlefront_1_1", 99));
	// The launches below are compared against this record, so it is put back first.
	Loading().BI_Ingame = held;
	EXPECT_FALSE(Loading().SetLevelStart_BattleDaily(0, "IngameScene_Navmesh", "DailyMission_404", 0));
	EXPECT_FALSE(Loading().SetLevelStart_Escort(0, 9, 9, 0));
	EXPECT_FALSE(Loading().SetLevelStart_Bermuda(0, "IngameScene_Navmesh", "Bermuda_001", 0, false));
	EXPECT_FALSE(Loading().SetLevelStart_BattleFront(0, "IngameScene_Navmesh", "1_1_Normal_1", 0, true));
	EXPECT_TRUE(Manager_Playfab::Instance()->AlarmPopupPlayCheck());
	// Time enough for a launch that slipped through to leave the scene.
	Pass(1);
	EXPECT_EQ(Loading().BI_Ingame, held);
	EXPECT_EQ(World::Get().ActiveScene().GetName(), "Managers");
}

// --- Objectives

TEST_F(Battle, OnlyTheHuntedShipCountsAndTheTextFollows)
{
	Fight("1_10_Normal_3");
	SinkGroup(1);
	EXPECT_EQ(Game().m_LevelObjectiveResult, Checking);
	// Each number may appear more than once in the text, and all its places are filled.
	Game().m_LevelObjectiveInfo = "#1/#2 #1";
	SinkGroup(2);
	EXPECT_EQ(Game().m_LevelObjectiveResult, Success);
	EXPECT_EQ(Game().m_GameSequence, SequenceType::End);
	EXPECT_EQ(Game().GetObjectiveInfo(false), "1/1 1");
}

TEST_F(Battle, AConvoyWinsByArrivingAndLosesWhenTooFewAreLeft)
{
	Fight("1_5_Normal_2");
	// Two ships at the target are enough to win.
	for(size_t ship : {0u, 1u})
		MoveTo(*Group(2).m_Member[ship], Group(2).m_GroupInfo->WayTargetPoint);
	Pass(0.2);
	EXPECT_EQ(Game().m_LevelObjectiveResult, Success);
	// The result comes between 4.5 and 5.5 seconds after this point.
	EXPECT_FALSE(ReachesResult(4.5));
	EXPECT_EQ(World::Get().Clock.TimeScale, 1) << "no slow motion for an arrival";
	EXPECT_TRUE(ReachesResult(1));

	Fight("1_5_Normal_2");
	// One loss can be borne, the second decides. Each call takes the next ship still in play.
	SinkGroup(2, 1);
	EXPECT_EQ(Game().m_LevelObjectiveResult, Checking);
	SinkGroup(2, 1);
	EXPECT_EQ(Game().m_LevelObjectiveResult, Fail);
}

TEST_F(Battle, RaidersWaitForTheirSalvageAndEscortsForAnIntruder)
{
	Fight("DailyMission_002");
	Pass(0.2);
	EXPECT_TRUE(Group(4).m_Member[0]->m_UnitControl->EnduceTrigger);
	EXPECT_EQ(Group(2).GetSlotStatusCount(ShipSlotStatus::Play), 0);
	// An own ship near the salvage wakes the raiders of that route alone; those of group 3 go on
	// waiting.
	MoveTo(*Group(0).m_Member[1], Group(5).m_GroupInfo->RootPoint + Vec3(0, 0, -30));
	EXPECT_TRUE(RunUntil([] { return Group(2).GetSlotStatusCount(ShipSlotStatus::Stay) == 0; }, 2));
	EXPECT_EQ(Group(3).GetSlotStatusCount(ShipSlotStatus::Play), 0);

	Fight("DailyMission_003");
	EXPECT_EQ(Group(6).GetGroupObjective(), StageLevel_ObjectiveType::TargetPointCount);
	MoveTo(*Group(0).m_Member[1], Group(6).m_GroupInfo->RootPoint + Vec3(0, 0, -100));
	EXPECT_TRUE(RunUntil([] { return Group(6).GetGroupObjective() == StageLevel_ObjectiveType::DestroyCount; }, 2));
	// The text is a pattern for one line and is repeated for each of three, with #1 as the line's
	// number. Two of the three ships in group 3 are sunk, which gives 2/3.
	Game().m_LevelObjectiveInfo = "#1:#2/#3,#4/#5";
	SinkGroup(3, 2);
	EXPECT_EQ(Game().GetObjectiveInfo(false), "1:0/3,0/3\n2:0/3,0/3\n3:2/3,0/3");
	EXPECT_EQ(Group(3).ObjectiveResult, Checking) << "the last of them may still arrive";
}

// --- The end

TEST_F(Battle, TheLastSinkingIsShownSlowlyAndThenWhoDidIt)
{
	Fight("Battlefront_1_1");
	SinkGroup(1);
	const UtilControl_Camera &camera = *Game().m_CamControl;
	// The slow motion ends between 2.8 and 3.2 seconds. Then the view turns to the player's ship,
	// and the result follows at least 2.5 seconds later.
	Pass(2.8);
	EXPECT_FLOAT_EQ(World::Get().Clock.TimeScale, 0.1f);
	EXPECT_TRUE(camera.ViewCheck(Group(1).m_Member.back()->GetObject().GetPosition()));
	Pass(0.4);
	EXPECT_EQ(World::Get().Clock.TimeScale, 1);
	EXPECT_TRUE(camera.ViewCheck(Game().m_StageLevelUnit[0]->GetCurrentPos()));
	EXPECT_FALSE(ReachesResult(2.5));
	EXPECT_TRUE(ReachesResult(1));
}

TEST_F(Battle, WithNothingToShowItStillReachesItsResult)
{
	// Clears the player's ships from all layouts. With -1 the layout's own ships are used, so the
	// battle begins with none and is lost at once.
	for(const Ref<StageLevelStatus> &stage : Tables().StageLevelStatusList)
		stage->FleetInfo[0]->Member.clear();
	Fight("Battlefront_1_1", -1); // the layout names no ship of the player's
	EXPECT_EQ(Game().m_LevelObjectiveResult, Fail);
	EXPECT_TRUE(ReachesResult(0.2));
	// The middle of no ships would be 0 / 0, which must not reach the camera.
	EXPECT_FALSE(glm::any(glm::isnan(Game().m_CamControl->m_CamPos)));

	Fight("Battlefront_1_1");
	// Now there is a fleet, but the camera has no ship on its lists for the closing pictures, and
	// these are skipped.
	Game().m_CamControl->allyShip.clear();
	Game().m_CamControl->enemyShip.clear();
	Game().SetAbandonCheck(true);
	EXPECT_TRUE(ReachesResult(0.2));
}

// Takes the place of the real dialogs: it notes what it was told to play and says that no dialog
// is running, so the battle doesn't wait for one.
struct Story : Component, DialogDirector {
	std::vector<std::string> played;
	bool isGone = false;
	void DialogStart(const std::string &Index, bool) override { played.push_back(Index); }
	bool IsDialog() const override { return false; }
	bool IsTutorialStart() const override { return false; }
	void ForcedDestroy() override { isGone = true; }
};

} // namespace

COMPONENT(Story)

TEST_F(Battle, TheFirstTutorialIsClosedWonOrLost)
{
	const Handle<Story> story = Loading().GetObject().Add<Story>();
	DialogDirector::Announce(story.get());
	// Sinking group 0 loses the battle, sinking group 1 wins it. Both must play the same dialogs
	// and complete the tutorial.
	for(size_t beaten : {0u, 1u}) {
		// The first round has completed the tutorial, so it is made new for the second.
		Player().PlayerData.CompleteTutorialIndex.clear();
		Fight("Battlefront_1_0", -1);
		EXPECT_TRUE(Group(1).m_FleetLeader);
		Game().GamePauseControl(true);
		// The request to pause is refused during this tutorial.
		EXPECT_FALSE(Game().m_GamePauseState);
		ASSERT_TRUE(RunUntil([&] { return !story->played.empty(); }));
		SinkGroup(beaten);
		ASSERT_TRUE(RunUntil([&] { return story->isGone; }));
		story->isGone = false;
		// Emptied by the exchange, so that the next round waits for its own first dialog.
		EXPECT_EQ(std::exchange(story->played, {}), (std::vector<std::string>{"01000204", "01000205", "01000006"}));
		EXPECT_EQ(Player().PlayerData.CompleteTutorialIndex, std::vector<std::string>{"Tutorial_000"});
		EXPECT_TRUE(WaitingWrite({"Tutorial_000"}));
		EXPECT_EQ(Game().m_GameSequence, SequenceType::End);
		// This battle closes by itself from End, without a result to confirm.
		EXPECT_TRUE(RunUntil([] { return !Manager_Game::Instance(); }));
	}
}
