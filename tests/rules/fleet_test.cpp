/*
 * Checks the figures summed up over a fleet, such as level, radius, material and battle score, and
 * beside them the account's experience, event points and new ids. The fixture owns one carrier and
 * one battleship and starts with an empty first fleet. A test puts ship ids into slots, adds perks
 * through Research, and then asks the rules by fleet number. Time is passed in, so boosts and
 * events can be tried on both sides of their limits.
 */
#include "rules/fleet.h"

#include <gtest/gtest.h>

#include "core/helpers/static_function.h"
#include "rules/account.h"
#include "tests/specs/account.h"

using namespace StaticFunction;

namespace {

// Two hours before midnight, so that adding three hours passes the end of an event's last day.
const DateTime kNow = DateTime::Of(2026, 5, 1, 22);

struct Fleets : testing::Test, TestAccount {
	Ref<PossessionShip> carrier, battleship;

	Fleets()
	{
		AddType("CV_1", "CV");
		AddType("BB_1", "BB");
		carrier = AddShip("CV_1", 10);
		battleship = AddShip("BB_1", 20);
		player.FleetDataList[0] = std::make_shared<FleetData>(FleetData::MakeEmpty());
		tables.ShipTable.OperationRadius = {5, 6, 7, 8};
		// Only battleships have a price row. A carrier in the fleet therefore adds nothing to the
		// material.
		tables.ShipTable.BattlePrice = {std::make_shared<ValueContainer>(ValueContainer{"BB", {10, 20, 31, 40}})};
	}
	FleetData &Fleet() { return *player.FleetDataList[0]; }
	void Research(const char *index, float value)
	{
		WarEffortStatus row;
		row.Index = index;
		row.Value = value;
		Add(tables.WarEffortStatusList, row);
		player.BuildingData.NavalCommandData.WarEffortList.push_back(index);
	}
};

} // namespace

TEST_F(Fleets, AreEmptyAtFirst)
{
	EXPECT_TRUE(isEmptyFleet(Fleet()));
	EXPECT_TRUE(AllFleetEmptyCheck());
	EXPECT_EQ(FleetTotalLevel(0), 0);
	EXPECT_EQ(FleetTotalOperationRadius(0), 2);
	EXPECT_EQ(FleetTotalMaterial(0, kNow), 0);
}

TEST_F(Fleets, LeaveAShipInPortWhoseTypeTheGameNoLongerHas)
{
	Fleet().ShipList = {"0", AddShip("BB_Gone")->InstanceId, battleship->InstanceId};
	// The result keeps the slots in place: an empty slot and an unknown type both give null, and
	// the battleship stays third.
	EXPECT_EQ(ShipsOf(Fleet()), (Records<PossessionShip>{nullptr, nullptr, battleship}));
	EXPECT_EQ(PvpFleetInfo(0).GetShip(1), nullptr);
}

TEST_F(Fleets, TakePerksAndConsumablesIntoARankedBattle)
{
	TestAccount::Add(tables.ConsumableStatusList, {}).Index = "Shells";
	Fleet().ConsumableList = {"0", "Shells", "0"};
	player.BuildingData.LabData.ConsumableLevel["Shells"] = 4;
	Research("WarEffort_000", 1);
	const PvpFleetInfo snapshot(0);
	// Empty slots are left out, so three slots with one consumable give one level.
	EXPECT_EQ(snapshot.ConsumableLevel, std::vector{4});
	EXPECT_EQ(snapshot.WarEffortList, std::vector<std::string>{"WarEffort_000"});
}

TEST_F(Fleets, AddUpTheirShips)
{
	Fleet().ShipList[0] = carrier->InstanceId;
	Fleet().ShipList[3] = battleship->InstanceId;
	// An id that the player no longer owns counts as an empty slot in every sum.
	Fleet().ShipList[5] = "SOLD-LONG-AGO";
	EXPECT_EQ(FleetTotalLevel(0), 30);
	// 5.5 becomes 6, and the 2 that even an empty fleet has are added.
	EXPECT_EQ(FleetTotalOperationRadius(0), 8); // 5.5 rounds up
	Research("WarEffort_104", 1.9f);
	// A perk of 1.9 lifts the total by one and not by two.
	EXPECT_EQ(FleetTotalOperationRadius(0), 9);
	EXPECT_EQ(FleetTotalMaterial(0, kNow), 31);
	Research("WarEffort_103", -10);
	// A tenth less than 31 is 27.9, which counts as 28.
	EXPECT_EQ(FleetTotalMaterial(0, kNow), 28);

	// Only the battleship has calculated figures, so the carrier adds nothing to the score.
	player.CalculateShipList = {std::make_shared<O_CalculateShip>()};
	player.CalculateShipList[0]->SetData(battleship);
	EXPECT_EQ(FleetTotalBattleScore(0), player.CalculateShipList[0]->m_BattleScore);
}

TEST_F(Fleets, SailCheaperForThreeDaysOfTheBoost)
{
	Fleet().ShipList[1] = battleship->InstanceId;
	tables.ServerRefreshData.EventBuffNum = 10;
	tables.ServerRefreshData.EventBuffLastTime = kNow;
	auto boost = tables.Event.BoostEventStatusList.emplace_back(std::make_shared<EventStatus_Boost>());
	boost->Number = 10;
	boost->Calculate = "Per_Multiply";
	boost->Value = -50;
	// At the very moment of its start the boost does not count yet. Two days later half of 31 is
	// 15.5 and costs 16, and after exactly three days it is over.
	EXPECT_EQ(FleetTotalMaterial(0, kNow), 31);
	EXPECT_EQ(FleetTotalMaterial(0, kNow.AddDays(2)), 16);
	EXPECT_EQ(FleetTotalMaterial(0, kNow.AddDays(3)), 31);
}

TEST_F(Fleets, MayBeBusy)
{
	Fleet().ShipList[1] = battleship->InstanceId;
	auto dock = std::make_shared<DockyardSlotData>();
	dock->Type = "Overhaul";
	dock->Index = battleship->InstanceId;
	// An empty dock is null in the list and must be passed over.
	player.BuildingData.DockyardData.SlotDataList = {nullptr, dock};
	EXPECT_TRUE(isOverhaulFleet(0));
	player.BuildingData.PortData.EscortList = {std::make_shared<EscortData>(1, 1)};
	EXPECT_FALSE(isEscortFleet(0));
	player.BuildingData.PortData.EscortList[0]->Fleet = 0;
	EXPECT_TRUE(isEscortFleet(0));
	// The longest leg decides, not the sum of 12: a radius of 5 is enough and 4 is not. Spaces
	// make no difference.
	EXPECT_TRUE(isRouteRange("3 + 5 + 4", 5));
	EXPECT_FALSE(isRouteRange("3+5+4", 4));
}

TEST(Account, ExperienceForTheNextLevel)
{
	// The figures follow the level squared plus 20, rounded to the nearest ten with fives going
	// up: level 5 gives 45 and so 50.
	for(auto [level, need] : {std::pair(0, 20), {1, 20}, {3, 30}, {5, 50}, {10, 120}, {15, 250}, {25, 650}, {100, 10020}})
		EXPECT_EQ(GetAccountRequireExp(level), need) << level;
}

TEST(Account, EventsCreditPointsWhileTheyRun)
{
	TestAccount account;
	auto &events = account.tables.Event.EventStatusList;
	// An event without index or dates stands first. It must neither earn points nor keep the next
	// one from being reached.
	events.push_back(std::make_shared<EventStatus_Basic>());
	auto event = events.emplace_back(std::make_shared<EventStatus_Basic>());
	event->Index = "Event_1";
	event->StartDate = "20260428";
	event->EndDate = "20260501";
	// A condition listed twice counts twice: two uses earn 2 * (1 + 10) = 22, and the 100 for the
	// other condition stays out.
	event->PointCondition = {"Use_Manual", "Other", "Use_Manual"};
	event->PointValue = {1, 100, 10};
	const PlayerData &player = account.player.PlayerData;
	EventPointCalculate("Use_Manual", 2, kNow);
	EXPECT_EQ(player.PlayerEventList.Get("Event_1"), 22);
	ASSERT_EQ(player.EventInfoList.size(), 1u);
	// The end date belongs to the event, which closes at the following midnight. One hour later
	// its points and its entry are cleared.
	EXPECT_EQ(player.EventInfoList[0]->EventEndTime, DateTime::Of(2026, 5, 2));
	EventPointCalculate("Use_Manual", 1, kNow.AddHours(3));
	EXPECT_TRUE(player.PlayerEventList.empty());
	EXPECT_TRUE(player.EventInfoList.empty());
}

TEST(Account, NewIdsHaveTheStandardForm)
{
	std::string id = GenerateGUID("Ship");
	EXPECT_EQ(id.size(), 36u);
	EXPECT_EQ(id[8] == '-' && id[13] == '-' && id[14] == '4' && id[18] == '-' && id[23] == '-', true) << id;
	EXPECT_NE(id, GenerateGUID("Ship"));
}
