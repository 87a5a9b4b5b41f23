/*
 * Checks how battles, exercises and escorts turn into experience, pay, stars and newly opened
 * facilities. The battle cases start from one front and one set of deeds, change a single input
 * and compare the result with numbers worked from the fixture. Some rules only compute, while
 * others write to the shared player records, so the order of calls within a case matters. Boosts
 * are switched on through the tables and stay on for the rest of the case.
 */
#include "rules/battle_earnings.h"

#include <gtest/gtest.h>

#include "rules/escort.h"
#include "specs/ship_list.h"
#include "tests/specs/account.h"

namespace {

class Earnings : public testing::Test, public TestAccount {
protected:
	Earnings()
	{
		front.DifficultyLevel = {16, 50, 81};
		front.Exp = 100;
		front.Reward = {{200, 10, 5, 40, 3}};
		// The deeds end one day after this, which is near enough for a boost to count.
		tables.ServerRefreshData.EventBuffLastTime = start;
	}
	// The number goes into both the new row and the refresh data, since the two must agree for the
	// boost to be the current one. Its value of 50 adds half again to what that number covers.
	void Boost(int number)
	{
		EventStatus_Boost &boost = Add(tables.Event.BoostEventStatusList, {});
		tables.ServerRefreshData.EventBuffNum = boost.Number = number;
		boost.Calculate = "Per_Multiply";
		boost.Value = 50;
	}

	World world;
	const DateTime start = DateTime::Of(2026, 5, 1);
	O_BattleFront front;
	// Must stay below front and start: members are initialised in the order of declaration, and
	// this one uses both.
	BattleDeeds deeds{BattleType::BattleFront, &front, 1, nullptr, 4, 1, 0, start.AddDays(1)};
};

TEST_F(Earnings, ExperienceGoesByTheLevelsBetweenFleetAndStage)
{
	// The stage has level 50, and four losses at 100 each make 400. Each level of difference moves
	// this by 5 percent: 55 gives 300, 70 gives nothing, 30 gives double, and 20 still only
	// double.
	for(auto [level, ship] : {std::pair(50, 400), {55, 300}, {70, 0}, {30, 800}, {20, 800}})
		EXPECT_EQ(GetShipExp(deeds, level), ship) << level;
	// A crew gets 133 for each loss where a ship gets 100. Far below the stage's level a crew's
	// share doubles and a commander's triples.
	EXPECT_EQ(GetCrewExp(deeds, 50), 133 * 4);
	EXPECT_EQ(GetCrewExp(deeds, 10), 133 * 4 * 2);
	EXPECT_EQ(GetCommanderExp(deeds, 10), 133 * 4 * 3);
	deeds.DestroyEnemyCount = 20;
	// Twenty losses at the doubled rate would make 4000, but a single battle teaches a ship no
	// more than 2500.
	EXPECT_EQ(GetShipExp(deeds, 30), 2500);
}

TEST_F(Earnings, EachFurtherBattleOfARunTeachesATenthMore)
{
	O_BattleDaily run;
	run.ShipExp = 100;
	run.ShipAdditionalExp = 10;
	run.CrewExp = 50;
	run.CrewAdditionalExp = 5;
	deeds.Type = BattleType::Bermuda;
	deeds.Daily = &run;
	deeds.DestroyEnemyCount = 2;
	// The third battle has two increments: (100 + 2 * 10) * 2 losses is 240 for the ship and (50 +
	// 2 * 5) * 2 is 120 for the crew. Level 1 brings no doubling here, unlike on a front.
	for(const auto &[battle, ship, crew] : {std::tuple(1, 200, 100), {3, 240, 120}}) {
		deeds.BattleCount = battle;
		EXPECT_EQ(std::pair(GetShipExp(deeds, 1), GetCrewExp(deeds, 1)), std::pair(ship, crew)) << battle;
	}
}

TEST_F(Earnings, TheAccountLearnsMostFromAnExercise)
{
	// The type alone decides, whatever was sunk.
	for(const auto &[type, experience] : {std::pair(BattleType::BattleFront, 10),
	                                      {BattleType::Daily01, 15},
	                                      {BattleType::Daily03, 15},
	                                      {BattleType::Escort, 5},
	                                      {BattleType::Bermuda, 0}})
		EXPECT_EQ(GetPlayerExp(type), experience) << EnumName(type);
}

TEST_F(Earnings, WhatACrewLearnsInBattleStrengthensItsShipAtOnce)
{
	CrewStatus stokers;
	stokers.Index = "Stokers";
	stokers.SkillCategory = {"Hull"};
	stokers.SkillType = {"Survivability"};
	stokers.SkillCalculate = {"Float_Plus"};
	stokers.SkillValue = {1000};
	stokers.SkillTermCategory = stokers.SkillTermType = {""};
	stokers.SkillTermValue = {0};
	Add(tables.CrewStatusList, O_CrewStatus(stokers));
	tables.ExpTable.Crew.assign(92, 100);
	PossessionCrew &crew = Add(player.CrewList, PossessionCrew("Stokers", "Crew"));
	crew.Proficiency = 10;
	AddType("Fletcher", "DD");
	const Ref<PossessionShip> ship = AddShip("Fletcher", 100); // she has nothing left to learn herself
	ship->CrewList[0] = "Crew";
	CalculateShips();
	// Looks the ship up anew at each call, so that it sees the values of the latest calculation.
	auto strength = [&] { return CalculationOf(ship->InstanceId)->m_ShipSpecStatus->Hull.Survivability; };
	const auto before = strength();

	FleetData fleet = FleetData::MakeEmpty();
	fleet.ShipList[1] = ship->InstanceId;
	RewardSpecStatus modifiers;
	modifiers.CrewExp.SetData(100);
	// Taken before GrowFleet(), because a higher proficiency may change the result. At 10 it is
	// 133 * 4 * 2 = 1064, and the modifier of 100 percent makes 2128.
	const int usual = GetCrewExp(deeds, crew.Proficiency);
	EXPECT_EQ(GrowFleet(deeds, fleet, modifiers).CrewExp, std::vector{2 * usual});
	ASSERT_GT(crew.Proficiency, 10);
	// CalculateShips() isn't called again here, so GrowFleet() has to bring the ship's values up
	// to date itself.
	EXPECT_GT(strength(), before);
}

TEST_F(Earnings, TheAcademyTeachesOnlyThoseInTraining)
{
	// A step of 1000 keeps the 30 gained visible as experience, with no rise in proficiency.
	tables.ExpTable.Crew.assign(92, 1000);
	tables.BuildingStatus.AcademyStatus.TrainingExperience = {30};
	for(const char *id : {"Pupil", "Idler"})
		Add(player.CrewList, PossessionCrew("Stokers", id)).Proficiency = 10;
	player.BuildingData.AcademyData.TrainingList = {"Pupil"};
	TrainAcademyCrews();
	EXPECT_EQ(std::pair(player.CrewList[0]->Experience, player.CrewList[1]->Experience), std::pair(30, 0));
}

TEST_F(Earnings, AnExerciseThatTheAccountLacksKeepsItsBestResult)
{
	O_BattleDaily exercise;
	exercise.Index = "DailyMission_004";
	exercise.DailyReward.Basic = exercise.DailyReward.Bonus = {10, 20, 30};
	ClearExercise(exercise, {2, 1, 0}, {0, 0, 0});
	// Worse in the basic part, with 1 against 2 + 1, and better in the bonus part, with 1 against
	// 0. The one record keeps the better of each, so 3 isn't lowered or added to.
	ClearExercise(exercise, {1, 0, 0}, {1, 0, 0});
	const Records<DailyBattleData> &results = Player().BattleData.DailyBattleList;
	ASSERT_EQ(results.size(), 1u);
	EXPECT_EQ(results[0]->Index, exercise.Index);
	EXPECT_EQ(results[0]->BasicCount, 3);
	EXPECT_EQ(results[0]->BonusCount, 1);
	EXPECT_EQ(results[0]->BonusScore, 10);
}

TEST_F(Earnings, ABoostCountsUntilThreeDaysBeforeTheBattlesEnd)
{
	Boost(1);
	EXPECT_EQ(GetShipExp(deeds, 50), 600);
	EXPECT_EQ(GetCrewExp(deeds, 50), 133 * 4);
	// Exactly three days after the boost's time is already too late. Boost 1 reaches ships only:
	// 400 becomes 600 while the crew's share stays.
	deeds.EndTime = start.AddDays(3);
	EXPECT_EQ(GetShipExp(deeds, 50), 400);
}

TEST_F(Earnings, PayRisesWithDifficultyModifiersAndBoostAndMakesItsStacks)
{
	Boost(3);
	deeds.Difficulty = 2;
	RewardSpecStatus own, told;
	own.Gold.SetData(32);
	own.Prium.SetData(50);
	own.Lenium.SetData(100);
	EXPECT_EQ(RewardCheck(own), "32V0T50V0T100V0");
	// The pay is worked out from told, so it is right only if the text carried all three modifiers
	// over.
	ASSERT_TRUE(ReadRewardCheck(RewardCheck(own), told));
	const FrontPay pay = PayFront(deeds, told);
	EXPECT_EQ(std::tuple(pay.Gold, pay.Prium, pay.Lenium), std::tuple(594, 21, 14));
	EXPECT_EQ(player.MaterialList.size(), 3u);
	EXPECT_FLOAT_EQ(WreckChance(deeds, told), 64);
	// Refused are an empty text, too few parts, something that isn't a number, and values far too
	// high or below zero.
	for(const char *wrong : {"", "1V2T3V4", "nanV0T0V0T0V0", "1e30V0T0V0T0V0", "-500V0T0V0T0V0"})
		EXPECT_FALSE(ReadRewardCheck(wrong, told)) << wrong;
}

TEST_F(Earnings, ClearedFrontsBringStarsInOrderAndOpenWhatLiesBehindThem)
{
	BuildingData &port = player.BuildingData;
	port.LabData.Level = 0;
	// Counted from zero, this is stage 1-10, the last of its chapter. Clearing it must go over to
	// "01_00", not to a tenth stage.
	player.BattleData.CurrentStage = "00_09";
	front.Index = "Battlefront_1_10";
	EXPECT_FALSE(ClearFront(front, 1)) << "the first star is Normal's";
	EXPECT_TRUE(ClearFront(front, 0));
	EXPECT_FALSE(ClearFront(front, 0));
	EXPECT_EQ(player.BattleData.CurrentStage, "01_00");
	EXPECT_EQ(port.LabData.Level, 1);
	EXPECT_EQ(port.NavalCommandData.BattleStar, 1);
	EXPECT_EQ(port.PortData.EscortList.back()->Chapter, 2);

	player.BattleData.CurrentStage = "03_09";
	front.Index = "Battlefront_4_10";
	ClearFront(front, 0);
	// The fourth chapter is the last, so its final stage has nothing to move on to.
	EXPECT_EQ(player.BattleData.CurrentStage, "03_09");
	EXPECT_EQ(port.PortData.EscortList.size(), 15u);
}

TEST_F(Earnings, EachFacilityOpensWithAStageOfTheFirstChapter)
{
	BuildingData &port = player.BuildingData;
	int *const levels[] = {&port.TrainStationData.Level, &port.AcademyData.Level, &port.FactoryData.Level, &port.LabData.Level};
	for(int *level : levels)
		*level = 0;
	std::string open;
	for(int stage = 1; stage <= 10; stage++) {
		front.Index = "Battlefront_1_" + std::to_string(stage);
		ClearFront(front, 0);
		// Adds one digit per stage, the number of facilities now at level 1. The expected text
		// thus says that one opens at each of the stages 2, 5, 7 and 10.
		open += std::to_string(std::ranges::count(levels, 1, [](const int *level) { return *level; }));
	}
	EXPECT_EQ(open, "0111223334");
}

TEST_F(Earnings, EachLossOfTheEnemysCountsForItsClass)
{
	// Five different numbers, so two classes that were mixed up would show.
	CountKills(1, 2, 3, 4, 5);
	int kills = 0;
	for(const char *counter : {"KillCV", "KillBB", "KillCL", "KillDD", "KillSS"})
		EXPECT_EQ(player.AnalyticsStatus.Get(counter), ++kills) << counter;
}

TEST_F(Earnings, AnEscortEarnsWholeCyclesUntilItsRiskIsFull)
{
	EscortStatus &stage = Add(tables.EscortStatusList, {});
	stage.Chapter = stage.Stage = 1;
	stage.RewardIndex = {"Resource_001"};
	stage.RewardValue = {101};
	stage.Experience = 10;
	stage.Time = 1000;
	stage.Risk = 40;
	EscortBonus &bonus = tables.BuildingStatus.PortStatus.EscortBonus;
	// The destroyer takes the third entry of both lists: a cycle of 1000 seconds shrinks to 900,
	// and 101 becomes 111.1, rounded up to 112.
	bonus.Time = {0, 0, -10};
	bonus.Reward = {0, 0, 10};
	AddType("Fletcher", "DD");
	player.FleetDataList = {std::make_shared<FleetData>(FleetData::MakeEmpty())};
	player.FleetDataList[0]->ShipList[1] = AddShip("Fletcher")->InstanceId;
	EscortData escort(1, 1);
	escort.Fleet = 0;
	escort.StartTime = start;

	// One second short of a cycle pays nothing, though the resource is still listed with 0. In
	// 90000 seconds 100 cycles would fit, but risk rises by 40 each time and is full at the third,
	// where it stops at 100.
	for(auto [seconds, cycles, risk] : {std::tuple(899, 0, 0), {1800, 2, 80}, {90000, 3, 100}}) {
		const EscortPay pay = CalculateEscortRewrad(escort, start.AddSeconds(seconds));
		EXPECT_EQ(std::tuple(pay.Count, pay.Risk, pay.Exp), std::tuple(cycles, risk, cycles * 10));
		EXPECT_EQ(pay.Rewards, (OrderedMap<int>{{"Resource_001", cycles * 112}}));
	}
	tables.ExpTable.Ship = {1 << 20};
	const int before = player.ShipList[0]->Experience;
	// A copy is ended, because the running escort is needed once more below.
	EscortData ended = escort;
	EndEscort(ended, CalculateEscortRewrad(escort, start.AddSeconds(1800)), 0, start);
	EXPECT_EQ(player.ShipList[0]->Experience - before, 20);
	Boost(15);
	// The reward is rounded before the boost: 112 * 1.5 is 168, whereas 111.1 * 1.5 would come to
	// 167 at most.
	EXPECT_EQ(CalculateEscortRewrad(escort, start.AddSeconds(900)).Rewards.Get("Resource_001"), 168);
}

} // namespace
