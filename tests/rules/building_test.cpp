/*
 * Checks when a building may rise, what that costs, what is left to pay for finishing early, and
 * what the new level brings. Every building starts at level 1 in small tables whose entries are
 * looked up by level. Permission and raising are separate calls, so a case can raise a building
 * without paying or waiting.
 */
#include "rules/building.h"

#include <gtest/gtest.h>

#include "rules/storage.h"
#include "tests/specs/account.h"

namespace {

const DateTime kNow = DateTime::Of(2026, 5, 1, 22);

struct Port : testing::Test, TestAccount {
	Port()
	{
		NavalCommandStatus &command = tables.BuildingStatus.NavalCommandStatus;
		// The rows are gold, stone, wood, seconds and the price of finishing at once.
		command.BuildingLevelUp = {{0, 1, 2}, {0, 10, 20}, {0, 100, 200}, {0, 3600}, {0, 100}};
		command.FleetLimit = {2, 2, 4};
		tables.BuildingStatus.DockyardStatus.Slot = {2, 2, 3};
		for(const char *type : {"NavalCommand", "Port", "TrainStation", "Factory", "Dockyard", "Academy", "Lab"})
			BuildingOf(type).Level = 1;
	}
};

} // namespace

TEST_F(Port, BuildingsRiseBelowTheNavalCommand)
{
	// The factory is level with the naval command and must wait for it, while the command itself
	// lacks stars.
	EXPECT_FALSE(MayRaiseBuilding("Factory"));
	EXPECT_FALSE(MayRaiseBuilding("NavalCommand"));
	player.BuildingData.NavalCommandData.BattleStar = 15;
	EXPECT_TRUE(MayRaiseBuilding("NavalCommand"));
	RaiseBuilding("NavalCommand");
	EXPECT_EQ(player.FleetDataList.size(), 4u);
	EXPECT_EQ(player.FleetDataList[3]->FormationTactics, "Tactic_100");
	EXPECT_TRUE(MayRaiseBuilding("Factory"));
	BuildingOf("Factory").LevelUpStartTime = kNow;
	EXPECT_FALSE(MayRaiseBuilding("Factory"));

	player.BuildingData.NavalCommandData.BattleStar = 1000;
	BuildingOf("NavalCommand").Level = 10;
	// Level 10 is the end, however many stars there are.
	EXPECT_FALSE(MayRaiseBuilding("NavalCommand"));
	EXPECT_FALSE(IsBuilding("Lobby"));
}

TEST_F(Port, FinishingEarlyCostsWhatIsLeft)
{
	BuildingOf("Dockyard").LevelUpStartTime = kNow;
	EXPECT_EQ(BuildingQuickPrice("Dockyard", kNow), 100);
	// 3599 of 3600 seconds are left, which is 99.97 and is cut to 99. The price stops at 0, but
	// the seconds go on below it.
	EXPECT_EQ(BuildingQuickPrice("Dockyard", kNow.AddSeconds(1)), 99);
	EXPECT_EQ(BuildingQuickPrice("Dockyard", kNow.AddHours(2)), 0);
	EXPECT_EQ(BuildingSecondsLeft("Dockyard", kNow.AddHours(2)), -3600);
	RaiseBuilding("Dockyard");
	EXPECT_FALSE(BuildingOf("Dockyard").IsRising());
	EXPECT_EQ(player.BuildingData.DockyardData.SlotDataList.size(), 3u);
}

TEST_F(Port, ALevelCostsStoneWoodAndGold)
{
	std::string price;
	for(auto [index, count] : BuildingLevelUpPrice(1))
		price += std::string(index) + " " + std::to_string(count) + " ";
	EXPECT_EQ(price, "Resource_101 10 Resource_102 100 Resource_001 1 ");
}

TEST_F(Port, StoresGrowByKind)
{
	*StorageOf("Part") = 100;
	EXPECT_EQ(player.PlayerData.PartInventory, 100);
	EXPECT_EQ(StorageLimit("Part"), 240);
	EXPECT_EQ(StorageOf("Gold"), nullptr);
}
