// Emblems, perks, the collection book, retirement and an escort's cycle.

#include <gtest/gtest.h>

#include "rules/academy.h"
#include "rules/collection_book.h"
#include "rules/escort_orders.h"
#include "rules/naval_command.h"
#include "rules/resources.h"
#include "specs/ship_list.h"
#include "tests/specs/account.h"

namespace {

struct Command : testing::Test, TestAccount {
	const DateTime now = DateTime::Of(2026, 5, 1);
	// Short names for parts of the account. The base class is built before them, so they refer to
	// objects that already exist.
	NavalCommandData &command = player.BuildingData.NavalCommandData;
	WarEffort &tree = tables.BuildingStatus.NavalCommandStatus.WarEffort;

	// Tier 0 has a perk of each group, tier 1 none of technology.
	Command()
	{
		// Each list has one price per tier: the first perk of a tier is paid in books, the second
		// and third in diamonds.
		tree.Price = {20, 35};
		tree.SecondPrice = {150, 200};
		tree.ThirdPrice = {300, 400};
		tree.Policy = {"", "WarEffort_000", "WarEffort_001"};
		tree.Strategy = {"", "WarEffort_100", "WarEffort_101"};
		tree.Technology = {"", "WarEffort_200", "WarEffort_201"};
		// WarEffort_201 stands in the tree but gets no row here, which is what leaves tier 1
		// without technology.
		for(const char *index : {"WarEffort_000", "WarEffort_100", "WarEffort_200", "WarEffort_001", "WarEffort_101"})
			Add(tables.WarEffortStatusList, {}).Index = index;
	}

	void Offer(const char *index, const char *material, const char *counter, int value)
	{
		PlayerEmblemStatus &row = Add(tables.PlayerEmblemStatusList, {});
		row.Index = index;
		row.ResourceIndex = material;
		row.UnlockConditionIndex = counter;
		// One value serves as the price and as the deed's threshold. Which of them counts depends
		// on whether a material or a counter was named.
		row.ResourcePrice = row.UnlockConditionValue = value;
	}
};

} // namespace

TEST_F(Command, AnEmblemIsHadOnceForItsPriceOrItsDeed)
{
	Offer("Emblem_Paid", "Paint_002", "", 60);
	Offer("Frame_Earned", "", "BattleCount", 100);
	// Both offers are missed by exactly one, so the single steps further down are what makes them
	// available.
	ResourceStack("Paint_002").Count = 59;
	player.AnalyticsStatus["BattleCount"] = 99;
	for(const char *index : {"Emblem_Paid", "Frame_Earned", "Emblem_Unknown"})
		EXPECT_FALSE(BuyIcon(index, now)) << index;
	// The pair is well formed but neither half is owned yet.
	EXPECT_FALSE(WearIcon(PlayerIcon("Frame_Earned/Emblem_Paid")));

	ResourceStack("Paint_002").Count++;
	player.AnalyticsStatus["BattleCount"]++;
	EXPECT_TRUE(BuyIcon("Emblem_Paid", now) && BuyIcon("Frame_Earned", now));
	EXPECT_EQ(ResourceCount("Paint_002"), 0);
	EXPECT_FALSE(BuyIcon("Frame_Earned", now));

	// The frame comes first and the emblem second. Both are owned by now, so these fail by their
	// form alone: the wrong order, one half missing, and a frame in the emblem's place.
	for(const char *pair : {"Emblem_Paid/Frame_Earned", "Frame_Earned", "Frame_Earned/Frame_Earned"})
		EXPECT_FALSE(WearIcon(PlayerIcon(pair))) << pair;
	EXPECT_TRUE(WearIcon(PlayerIcon("Frame_Earned/Emblem_Paid")));
	EXPECT_EQ(player.m_PlayerIcon, "Frame_Earned/Emblem_Paid");
}

TEST_F(Command, ATierOpensByStarsAndEachOfItsPerksCostsMore)
{
	// The books pay for the first perk of both tiers, 20 + 35. The diamonds pay for 150 + 300 and
	// leave 199, one short of the second perk in tier 1.
	ResourceStack("Resource_301").Count = 55;
	ResourceStack("Resource_002").Count = 649;
	command.BattleStar = 29;
	EXPECT_FALSE(ResearchPerk("WarEffort_001", now));
	command.BattleStar = 30;
	// Each row gives the perk, whether it is had, and what is left. A repeated, unknown or
	// unaffordable perk must cost nothing, so the stocks are compared after refusals too.
	const std::tuple<const char *, bool, int, int> steps[] = {
	        {"WarEffort_200", true, 35, 649}, {"WarEffort_200", false, 35, 649}, {"WarEffort_000", true, 35, 499},
	        {"WarEffort_100", true, 35, 199}, {"WarEffort_201", false, 35, 199}, {"WarEffort_101", true, 0, 199},
	        {"WarEffort_001", false, 0, 199}};
	for(const auto &[perk, isResearched, books, diamonds] : steps) {
		EXPECT_EQ(ResearchPerk(perk, now), isResearched) << perk;
		EXPECT_EQ(std::pair(ResourceCount("Resource_301"), ResourceCount("Resource_002")), std::pair(books, diamonds)) << perk;
	}
}

TEST_F(Command, APerkStrengthensShipsAtOnce)
{
	// The third row added by the fixture, WarEffort_200. It is changed in place, so the rules read
	// these values from the table.
	WarEffortStatus &perk = *tables.WarEffortStatusList[2];
	perk.Target = "AL";
	perk.Category = "Hull";
	perk.Type = "Survivability";
	perk.Calculate = "Per_Multiply";
	perk.Value = 10;
	AddType("Fletcher", "DD");
	const std::string ship = AddShip("Fletcher")->InstanceId;
	CalculateShips();
	auto strength = [&] { return CalculationOf(ship)->m_ShipSpecStatus->Hull.Survivability; };
	const auto before = strength();
	command.BattleStar = 15;
	ResourceStack("Resource_301").Count = 20;
	// Before it is researched a perk leaves the value as it is.
	EXPECT_EQ(NavalCommand_WarEffortCalculate(perk.Index, 200), 200);
	ASSERT_TRUE(ResearchPerk(perk.Index, now));
	// No CalculateShips() in between: researching has to recalculate the ships itself.
	EXPECT_GT(strength(), before);

	// With a value of 10 applied to 200, a percentage gives 220, a deduction 190 and an addition
	// 210. An unknown kind of calculation gives 0, not the value unchanged.
	for(const auto &[calculate, result] :
	    {std::pair{"Per_Multiply", 220.f}, {"Int_Minus", 190}, {"Float_Plus", 210}, {"Odd", 0}}) {
		perk.Calculate = calculate;
		EXPECT_FLOAT_EQ(NavalCommand_WarEffortCalculate(perk.Index, 200), result) << calculate;
	}
}

TEST_F(Command, AShipIsNewsUntilHerRewardIsClaimedAndAPartUntilItIsSeen)
{
	// She counts as a CL although her index also contains "Destroyer", so HasShipNews("DD") must
	// stay false.
	Add(player.CollectionData.ShipCollection, {"Cruiser_Destroyer_Leader", true, false});
	Add(player.CollectionData.PartCollection, {"Armor_001", true, false});
	EXPECT_TRUE(HasBookNews() && HasShipNews("CL"));
	EXPECT_FALSE(HasShipNews("DD") || HasBookNews("Part"));
	// Only ships have a reward to claim. The part's entry carries the same flags and yet is
	// neither claimable nor news.
	EXPECT_FALSE(ClaimDiscovery("Armor_001", now));
	EXPECT_TRUE(ClaimDiscovery("Cruiser_Destroyer_Leader", now));
	EXPECT_FALSE(ClaimDiscovery("Cruiser_Destroyer_Leader", now));
	// Paid once, although the claim was made twice.
	EXPECT_EQ(ResourceCount("Resource_002"), 50);
	EXPECT_FALSE(HasBookNews());
}

TEST_F(Command, RetirementPaysSteeplyAndTakesACrewFromWhereItServes)
{
	// Below 7 nothing is paid, and the reward climbs far faster than proficiency: from 50 to 100
	// it grows from 17 books to 338.
	for(const auto &[proficiency, books] : {std::pair{6, 0}, {7, 1}, {10, 1}, {50, 17}, {75, 78}, {100, 338}}) {
		PossessionCrew &crew = Add(player.CrewList, {});
		crew.InstanceId = std::to_string(proficiency);
		crew.Proficiency = proficiency;
		crew.isLock = proficiency == 75;
		EXPECT_EQ(RetirementReward({crew.InstanceId}), books) << proficiency;
	}
	AddType("Fletcher", "DD");
	PossessionShip &ship = *AddShip("Fletcher");
	// The post is entered on both sides, in the ship's list and in the crew's own record. The crew
	// of proficiency 100 was added last and is therefore at the back.
	ship.CrewList[0] = "100";
	player.CrewList.back()->EquipShipID = ship.InstanceId;
	player.BuildingData.AcademyData.TrainingList = {"10", "50"};

	// A locked crew, one named twice, a stranger and an empty list. One bad entry refuses the
	// whole order, so crew 10 must still be there afterwards.
	for(const std::vector<std::string> &ids : {std::vector<std::string>{"10", "75"}, {"10", "10"}, {"10", "Stranger"}, {}})
		EXPECT_FALSE(Retire(ids, now));
	ASSERT_TRUE(Retire({"100", "10"}, now));
	// 338 + 1. A refused order that had paid or removed somebody would show here or in the count
	// of four left.
	EXPECT_EQ(ResourceCount("Resource_301"), 339);
	EXPECT_EQ(player.CrewList.size(), 4u);
	EXPECT_NE(ship.CrewList[0], "100");
	EXPECT_EQ(player.BuildingData.AcademyData.TrainingList, std::vector<std::string>{"50"});
}

TEST_F(Command, EachRecruitTeachesTheAccount)
{
	Add(tables.CrewStatusList, O_CrewStatus(CrewStatus())).Index = "Stokers";
	// Room for exactly one, the recruit below.
	player.PlayerData.CrewInventory = 1;
	ASSERT_TRUE(Recruit("Stokers", "Id", now));
	EXPECT_EQ(player.PlayerData.Experience, 10);
}

TEST_F(Command, AFleetOfJustTheRoutesLevelMaySail)
{
	EscortStatus &route = Add(tables.EscortStatusList, {});
	route.Chapter = route.Stage = 1;
	Add(player.BuildingData.PortData.EscortList, EscortData(1, 1));
	AddType("Fletcher", "DD");
	player.FleetDataList = {std::make_shared<FleetData>(FleetData::MakeEmpty())};
	player.FleetDataList[0]->ShipList[1] = AddShip("Fletcher", 20)->InstanceId;
	// The fleet's one ship has level 20. The refusal is tried first, since a successful start
	// would send the fleet out before the other level was tested.
	for(const int level : {21, 20}) {
		route.Level = level;
		EXPECT_EQ(StartEscort(1, 1, 0, now), level == 20);
	}
}

TEST_F(Command, AnEscortsCycleIsAtLeastASecond)
{
	EscortStatus &stage = Add(tables.EscortStatusList, {});
	stage.Chapter = stage.Stage = stage.Risk = 1;
	stage.Time = 1000;
	// Takes the whole 1000 seconds away. A cycle of zero length could not be divided into the time
	// passed, so it is held at one second and three seconds make three cycles. With a risk of 1
	// each, the limit on risk plays no part.
	tables.BuildingStatus.PortStatus.EscortBonus.Time = {0, 0, -100};
	AddType("Fletcher", "DD");
	player.FleetDataList = {std::make_shared<FleetData>(FleetData::MakeEmpty())};
	player.FleetDataList[0]->ShipList[1] = AddShip("Fletcher")->InstanceId;
	EscortData escort(1, 1);
	escort.Fleet = 0;
	escort.StartTime = now;
	EXPECT_EQ(CalculateEscortRewrad(escort, now.AddSeconds(3)).Count, 3);
}
