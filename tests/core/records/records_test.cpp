/*
 * Pins down the behaviour of the record types: enumeration numbers, JSON round trips, deep copies,
 * and objects built from table rows. Most tests fill a record in memory, pass it through one
 * operation and compare the result. RecordsInForce is the exception, as it changes what the global
 * Player() returns, so there the order of construction and destruction is what is tested.
 */
#include "core/records/battle_modes.h"
#include "core/records/edit_control.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/records/stage_level.h"
#include "engine/data/copy.h"
#include "engine/data/json.h"

#include <gtest/gtest.h>

// The numbers are written out so that inserting or moving an enumerator, which would shift the
// values after it, fails here.
TEST(Records, EnumerationsHaveTheirStoredValues)
{
	EXPECT_EQ(int(FlightPlan::Stay), -1);
	EXPECT_EQ(int(FlightPlan::End), 11);
	EXPECT_EQ(int(TurnAxis::Left), -1);
	EXPECT_EQ(int(MainCategory::F), 13);
	EXPECT_EQ(int(UnitType::None), 4);
	EXPECT_EQ(int(AI_BattleRange::Persistent), 10);
	EXPECT_STREQ(EnumName(AI_TargetCategory::AGR), "AGR");
}

TEST(Records, PlayersAndTablesGoThroughJson)
{
	BuildingData building;
	// A null entry must survive the round trip, because its position in the list would otherwise
	// shift.
	building.DockyardData.SlotDataList = {std::make_shared<DockyardSlotData>(), nullptr};
	building.LabData.ConsumableLevel["b"] = 2;
	building.PortData.EscortList.push_back(std::make_shared<EscortData>(2, 5));
	BuildingData read = FromJson<BuildingData>(ToJson(building));
	EXPECT_EQ(read.PortData.EscortList[0]->Fleet, -1);
	// Comparing the two texts covers every stored field without naming it.
	EXPECT_EQ(ToJson(read), ToJson(building));

	auto ships = FromJson<Records<UnitSpecStatus>>(
	        R"([{"Index":"BB_1","Hull":{"Armor":5},"Torpedo":{"Barrel":[1,3],"ShootAngle":[10,10]}}])");
	// The copy does not show the numbers of the text: Armor is given as 5 and comes out as 1, and
	// the first ShootAngle is given as 10 and comes out as 0.
	UnitSpecStatus copy = *ships[0];
	EXPECT_EQ(copy.Hull.Armor, 1);
	EXPECT_EQ(copy.Torpedo.ShootAngle, (std::vector<float>{0, 10}));
}

TEST(Records, WorkingFieldsAreNotStored)
{
	PossessionCrew crew;
	// A value other than the default makes sure that the field is missing because it is not
	// stored, not because it is empty.
	crew.lastExp = 7;
	EXPECT_EQ(ToJson(crew).find("lastExp"), std::string::npos);
	EXPECT_EQ(ToJson(FleetData()).find("checkShip"), std::string::npos);
}

TEST(Records, DeepCopiesShareNothing)
{
	StageLevelStatus stage;
	stage.FleetInfo.push_back(std::make_shared<StageLevel_GroupInfo>());
	stage.FleetInfo[0]->MemberPosition = {{1, 2, 3}};
	StageLevelStatus copy = DeepCopy(stage);
	// The change goes through a shared pointer inside a list, so a copy that took over the pointer
	// would alter the original too.
	copy.FleetInfo[0]->MemberPosition[0].x = 9;
	EXPECT_EQ(stage.FleetInfo[0]->MemberPosition[0].x, 1);
}

TEST(Records, BattleModesAreMadeFromTheirRows)
{
	BattleFront row;
	row.Hard = "Map_H";
	row.HardArea.push_back(std::make_shared<BattleFront_Path>());
	row.HardArea[0]->Level = "1_1_Hard_0";
	// The 0 is dropped when the path is built, so {2, 0, 5} is expected as {2, 5}.
	row.HardArea[0]->NextNumber = {2, 0, 5};
	O_BattleFront front(row);
	EXPECT_EQ(front.DifficultyPrefab[1], "Map_H");
	ASSERT_TRUE(front.GetPath(1, "1_1_Hard_0"));
	EXPECT_EQ(front.GetPath(1, "1_1_Hard_0")->NextNumber, (std::vector<int>{2, 5}));
	// The path was added to the hard area, which is difficulty 1; asking for it under 0 or 3 gives
	// an empty result.
	EXPECT_FALSE(front.GetPath(0, "1_1_Hard_0"));
	EXPECT_FALSE(front.GetPath(3, "1_1_Hard_0"));

	O_BattleDaily_Reward reward;
	reward.Basic = {100, 50, 30};
	// The counts are multiplied with the rewards place by place: 2 * 100 + 0 * 50 + 1 * 30 = 230.
	EXPECT_EQ(reward.GetDailyReward_Basic({2, 0, 1}), 230);
	EXPECT_EQ(O_BattleEscort(BattleEscort{3, 12, 0, 0, "", "", 0}).Index, "BattleEscort_3_12");
}

TEST(Records, CatalogueItemsNameTheirClass)
{
	UnitSpecStatus ship;
	ship.Category = "BB";
	ship.Index = "BB_1";
	EXPECT_EQ(Catalog(ship).Tags[1], "Icon_Ship_Category_01");
	EXPECT_EQ(Catalog(ship).CustomData,
	          R"({"Index":"BB_1","Grade":0,"SortOrder":0,"ResourceIndex":"","InfoResourceIndex":"","ShipResourceIndex":""})");
	ship.Category = "SS";
	// A category without tags still gives five entries, all empty, so reading Tags[1] stays within
	// the list.
	EXPECT_EQ(Catalog(ship).Tags, std::vector<std::string>(5));
}

TEST(Records, WeaponRingsGoRound)
{
	EditControl control;
	// A new control steps to MainGun first. None is one of the six stops, and the seventh step is
	// back at MainGun.
	for(ShootType next : {ShootType::MainGun, ShootType::SecondaryGun, ShootType::Torpedo, ShootType::AAGun,
	                      ShootType::DepthCharge, ShootType::None, ShootType::MainGun}) {
		control.WeaponRangeTypeControl();
		EXPECT_EQ(control.m_WeaponRangeType, next);
	}
}

TEST(Records, TheLatestRecordsAreInForce)
{
	GameTables tables;
	PlayerRecords game, account;
	// Held by pointer so that the older object can be destroyed while the newer one is still
	// alive, which plain scopes cannot do.
	auto first = std::make_unique<RecordsInForce>(tables, game);
	{
		RecordsInForce backEnd(tables, account);
		EXPECT_EQ(&Player(), &account);
		first.reset(); // signed out meanwhile
		EXPECT_EQ(&Player(), &account);
	}
	// Both objects are gone here. Player() must not fall back to the older records, and it still
	// returns something readable, with an empty ship list.
	EXPECT_NE(&Player(), &game);
	EXPECT_TRUE(Player().ShipList.empty());
}

TEST(Records, CopiesShareNothingWithTheTables)
{
	StageLevelStatus stage;
	stage.FleetInfo = {std::make_shared<StageLevel_GroupInfo>()};
	stage.Clone()->FleetInfo[0]->Level = 9;
	EXPECT_EQ(stage.FleetInfo[0]->Level, 0);

	ModernizationData module;
	module.ModList = {std::make_shared<ModernizationModData>()};
	// Pointers are compared, not contents: the clone must own a different object.
	EXPECT_NE(module.Clone()->ModList[0], module.ModList[0]);
}
