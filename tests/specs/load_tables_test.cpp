/*
 * Feeds a handful of JSON tables to the loader and checks which list each row ends up in.
 * LoadTexts runs before LoadGameTables, because rows take their names from the texts of the chosen
 * language. Rows are then sorted by release, category or name, and those that fit nowhere are
 * dropped.
 */
#include "specs/load_tables.h"

#include <gtest/gtest.h>

#include "specs/aircraft_spec.h"
#include "specs/ship_spec.h"
#include "tests/specs/account.h"

TEST(LoadTables, SortsRowsIntoTheGamesLists)
{
	TestAccount account;
	OrderedMap<std::string> data;
	data["LocalizingData_Kor"] = R"({"Name_1": "k"})";
	for(const char *language : {"Eng", "Jpn", "Rus", "Deu", "ChnT"})
		data[std::string("LocalizingData_") + language] = R"({"Name_1": "Thunderer"})";
	// Five rows, one ship: BB_0 is not released and X_1 has no known category. FB_1 and D_1 become
	// aircraft, in that order.
	data["UnitSpecStatus"] = R"([
		{"Release": false, "Index": "BB_0", "Category": "BB"},
		{"Release": true, "Index": "BB_1", "Category": "BB", "NameIndex": "Name_1", "SkinIndex": ["None", "Skin"],
		 "Hull": {"Armor": 5}, "Torpedo": {"Size": [53], "Barrel": [1], "ShootAngle": [4]}},
		{"Release": true, "Index": "X_1", "Category": "X"},
		{"Release": true, "Index": "FB_1", "Category": "FB", "DiveBomber": {"Damage": 500, "Precision": 40}},
		{"Release": true, "Index": "D_1", "Category": "D", "DiveBomber": {"Damage": 500}, "FlatBomber": {"Damage": 9}}])";
	// Flag_Signal fits two kinds and must count as a flag, which leaves one row for each list.
	data["CamouflageStatus"] = R"([{"NameIndex": "Flag_Signal"}, {"NameIndex": "A_Signal"}, {"NameIndex": "Paint"}])";
	data["BattleDaily"] = R"([{"Index": "DailyMission_002"}, {"Index": "Bermuda_1"}])";
	GameTables &tables = account.tables;
	account.player.OptionData.m_Language = "Eng";
	LoadTexts(data, tables);
	SetLogSink([](LogLevel, const std::string &) {}); // most tables are missing here, which is told for each
	LoadGameTables(data, tables);
	SetLogSink(nullptr);

	ASSERT_EQ(tables.ShipSpecStatusList.size(), 1u);
	EXPECT_EQ(tables.ShipSpecStatusList[0]->SortOrder, 2); // unreleased types keep their place
	EXPECT_EQ(tables.ShipSpecStatusList[0]->Name, "Thunderer");
	EXPECT_EQ(tables.ShipSpecStatusList[0]->SkinIndex, std::vector<std::string>{"Skin"});
	EXPECT_EQ(tables.ShipSpecStatusList[0]->Hull.Armor, 5); // as the table has it, however many entries follow
	EXPECT_EQ(tables.ShipSpecStatusList[0]->Torpedo.ShootAngle, std::vector<float>{4});
	ASSERT_EQ(tables.AircraftSpecStatusList.size(), 2u);
	// FB_1 has its numbers under DiveBomber in the table, yet they are read back under Bomber.
	EXPECT_EQ(tables.AircraftSpecStatusList[0]->GetStatus("Bomber", "Precision"), 40);
	EXPECT_FALSE(tables.AircraftSpecStatusList[1]->Bomber.UseCheck);
	EXPECT_EQ(tables.FlagStatusList.size(), 1u);
	EXPECT_EQ(tables.SignalStatusList.size(), 1u);
	EXPECT_EQ(tables.CamouflageStatusList.size(), 1u);
	EXPECT_EQ(tables.BattleDailyList.size(), 1u);
	EXPECT_EQ(tables.BattleBermudaList.size(), 1u);
}
