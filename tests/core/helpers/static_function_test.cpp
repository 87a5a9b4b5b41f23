#include "core/helpers/static_function.h"

#include <gtest/gtest.h>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/text_files.h"

using Orvendale::StaticFunction;

namespace {

const DateTime kNow = DateTime::Of(2026, 5, 4, 12);

template<class T>
void Add(Records<T> &records, T record)
{
	records.push_back(std::make_shared<T>(std::move(record)));
}

class StaticFunctionTest : public ::testing::Test {
protected:
	GameTables tables;
	PlayerRecords player;
	RecordsInForce inForce{tables, player};

	void SetUp() override
	{
		for(auto &[key, text] : ReadTextFiles("texts"))
			Add(tables.LocalizingDataList, LocalizingData{key, text.Kor, text.Eng, text.Jpn, text.Rus, text.Deu, text.ChnT});
		tables.ShipTable.OperationRadius = {9, 5, 6, 7};
		Add(tables.ShipTable.BattlePrice, ValueContainer{"BB", {10, 25}});
	}
	void AddShip(int slot, const char *id, const char *category, int grade, int level)
	{
		PossessionShip ship;
		ship.InstanceId = id;
		ship.Category = category;
		ship.Grade = grade;
		ship.Level = level;
		Add(slot == 0 ? player.CarrierList : player.ShipList, ship);
		if(!player.FleetDataList[0])
			player.FleetDataList[0] = std::make_shared<FleetData>(FleetData::MakeEmpty());
		player.FleetDataList[0]->ShipList[size_t(slot)] = id;
	}
	void OwnPerk(const char *index, float value)
	{
		WarEffortStatus perk;
		perk.Index = index;
		perk.Value = value;
		Add(tables.WarEffortStatusList, perk);
		player.BuildingData.NavalCommandData.WarEffortList.push_back(index);
	}
};

} // namespace

TEST_F(StaticFunctionTest, ColoursAndGrades)
{
	EXPECT_EQ(StaticFunction::GetColor("Red", 0.5f), (Color{0.8627451f, 0.145098f, 0.0627451f, 0.5f}));
	EXPECT_EQ(StaticFunction::GetColor("Yellow", 0.5f), Color());
	EXPECT_EQ(StaticFunction::GetCompletenessColor(3), StaticFunction::m_Rare);
	EXPECT_EQ(StaticFunction::GetCompletenessFactor(0), 1);
	EXPECT_EQ(StaticFunction::GetCompletenessFactor(4), 2.5f);
	EXPECT_EQ(StaticFunction::GetCompletenessFactor(6), 1);
	EXPECT_EQ(StaticFunction::GetCompleteness(5), "Masterpiece");
	EXPECT_EQ(StaticFunction::ToRoman(1994), "MCMXCIV");
	EXPECT_EQ(StaticFunction::ToRoman(0), "");
}

TEST_F(StaticFunctionTest, EffectsAreNamedWithTheirAmount)
{
	EXPECT_EQ(StaticFunction::PartEffectDescription("Hull", "BeltArmor", "Per_Multiply", 5), "Hull Belt Armor +5%");
	EXPECT_EQ(StaticFunction::PartEffectDescription("Hull", "BeltArmor", "Per_Multiply", 0), "Hull Belt Armor");
	EXPECT_EQ(StaticFunction::PartEffectDescription("Reward", "Gold", "Int_Minus", 2.5f), "Gold Reward -2.5");
	EXPECT_EQ(StaticFunction::GetTacticsPriority(5), "Far");
	EXPECT_EQ(StaticFunction::GetTacticsPriority(6), "-");
	EXPECT_EQ(StaticFunction::GetTacticsPriority(-1), "-");
	EXPECT_EQ(StaticFunction::GetTacticsShipTypeString("CV", "Description"), "");
	EXPECT_EQ(StaticFunction::GetTacticsShipTypeString("XX", "Description"), "-");
}

TEST_F(StaticFunctionTest, CalculationsRoundAsTheyAreSpelled)
{
	const struct {
		const char *calculate;
		float origin, effect;
		int result;
	} cases[] = {{"Per_Multiply", 100, 15, 115}, {"Per_Multiply", 10, 15, 12}, {"Per_Multiply", 100, 7, 107},
	             {"Int_Minus", 10, 2.9f, 8},     {"Per", 10, 5, 10},           {"Int_Multiply", 10, 5, 10}};
	for(auto &[calculate, origin, effect, result] : cases)
		EXPECT_EQ(StaticFunction::CalculateValue(calculate, origin, effect), result) << calculate;
}

TEST_F(StaticFunctionTest, FleetsAddUp)
{
	EXPECT_EQ(StaticFunction::FleetTotalOperationRadius(0), 2);
	EXPECT_EQ(StaticFunction::FleetTotalLevel(7), 0);
	AddShip(1, "ship-1", "BB", 2, 10);
	AddShip(3, "ship-2", "CL", 1, 5);
	EXPECT_EQ(StaticFunction::FleetTotalLevel(0), 15);
	EXPECT_EQ(StaticFunction::FleetTotalOperationRadius(0), 8); // 5.5 goes up
	OwnPerk("WarEffort_104", 1.9f);
	EXPECT_EQ(StaticFunction::FleetTotalOperationRadius(0), 9);

	EXPECT_EQ(StaticFunction::FleetTotalMaterial(0, kNow), 25);
	OwnPerk("WarEffort_103", -10);
	EXPECT_EQ(StaticFunction::FleetTotalMaterial(0, kNow), 23); // 22.5
	tables.ServerRefreshData.EventBuffNum = 10;
	tables.ServerRefreshData.EventBuffLastTime = kNow.AddDays(-3);
	Add(tables.Event.BoostEventStatusList, EventStatus_Boost{10, "", "", "", "Int_Minus", 12});
	EXPECT_EQ(StaticFunction::FleetTotalMaterial(0, kNow), 23);
	EXPECT_EQ(StaticFunction::FleetTotalMaterial(0, kNow.AddSeconds(-1)), 10);

	EXPECT_FALSE(StaticFunction::isOverhaulFleet(0));
	Add(player.BuildingData.DockyardData.SlotDataList, DockyardSlotData{"Overhaul", "ship-2", 0, {}, {}});
	EXPECT_TRUE(StaticFunction::isOverhaulFleet(0));
	EXPECT_FALSE(StaticFunction::isEmptyFleet(*player.FleetDataList[0]));
	EXPECT_TRUE(StaticFunction::isEmptyFleet(FleetData::MakeEmpty()));
	EXPECT_TRUE(StaticFunction::isRouteRange("3 + 5 + 4", 5));
	EXPECT_FALSE(StaticFunction::isRouteRange("3+5+4", 4));
}

TEST_F(StaticFunctionTest, AccountLevelsCostWhatTheySay)
{
	const std::pair<int, int> cases[] = {{0, 20},   {1, 20},   {3, 30},   {5, 50},     {10, 120},
	                                     {15, 250}, {25, 650}, {30, 920}, {100, 10020}};
	for(auto [level, experience] : cases)
		EXPECT_EQ(StaticFunction::GetAccountRequireExp(level), experience) << level;
}

TEST_F(StaticFunctionTest, EventsCountUntilTheirLastDayIsOver)
{
	EventStatus_Basic event;
	event.Index = "Spring";
	event.StartDate = "20260501";
	event.EndDate = "20260504";
	event.PointCondition = {"Build", "Sail", "Build", "Short"};
	event.PointValue = {3, 5, 10};
	Add(tables.Event.EventStatusList, event); // the first takes no part
	event.Index = "Summer";
	Add(tables.Event.EventStatusList, event);

	StaticFunction::EventPointCalculate("Build", 2, kNow);
	StaticFunction::EventPointCalculate("Short", 2, kNow);
	ASSERT_EQ(player.PlayerData.PlayerEventList.size(), 1u);
	EXPECT_EQ(player.PlayerData.PlayerEventList.Get("Summer"), 26);
	EXPECT_EQ(player.PlayerData.EventInfoList[0]->EventEndTime, DateTime::Of(2026, 5, 5));
	StaticFunction::EventPointCalculate("Build", 1, DateTime::Of(2026, 5, 5));
	EXPECT_TRUE(player.PlayerData.PlayerEventList.empty());
	EXPECT_TRUE(player.PlayerData.EventInfoList.empty());
}

TEST_F(StaticFunctionTest, IdentifiersHaveTheirForm)
{
	std::string id = StaticFunction::GenerateGUID("Ship");
	ASSERT_EQ(id.size(), 36u);
	for(size_t i : {8, 13, 18, 23})
		EXPECT_EQ(id[i], '-');
	EXPECT_EQ(id.find_first_not_of("0123456789ABCDEF-"), id.npos);
	EXPECT_NE(id, StaticFunction::GenerateGUID("Ship"));
}
