/*
 * Lets owned ships, parts, crews, commanders and fleets grow or be judged, and compares the
 * outcome with numbers worked out by hand. The account tests first make a TestAccount, whose
 * tables and player the game code then reads, so types and table rows must be added before the
 * calls that look them up. Calls on a ship change her own record as well as the player's
 * statistics and the lobby's calculated ships.
 */
#include "specs/equipment_spec.h"

#include <gtest/gtest.h>

#include "specs/ship_list.h"
#include "tests/specs/account.h"

TEST(Owned, PartsGrowByGradeLevelAndEnhancement)
{
	auto value = [](float base, int grade, int level, int enhancement) {
		PartStatus row;
		row.Value = {base};
		row.IncreaseValue = {base > 0 ? 2.f : 0.f};
		O_PartStatus part(row);
		part.SetValue(grade, level, enhancement);
		return part.Value[0];
	};
	EXPECT_FLOAT_EQ(value(10, 5, 1, 0), 10);
	EXPECT_FLOAT_EQ(value(10, 1, 1, 0), 4);
	// The grade scales the grown sum: 10 plus 24 increases of 2 is 58, and grade 4 takes 0.85 of
	// it.
	EXPECT_FLOAT_EQ(value(10, 4, 15, 9), 58 * 0.85f);
	// Level 1 is the base, so level 0 lies one increase below it: 10 - 2 = 8.
	EXPECT_FLOAT_EQ(value(10, 3, 0, 0), 8 * 0.7f);
	EXPECT_FLOAT_EQ(value(-10, 1, 10, 5), -10); // a drawback stays whole
}

TEST(Owned, ShipsStopAtTheTopLevel)
{
	TestAccount account;
	account.AddType("DD_1", "DD");
	account.tables.ExpTable.Ship = {0, 10, 20};
	auto ship = account.AddShip("DD_1");
	O_CalculateShip &calculated = *account.player.CalculateShipList.emplace_back(std::make_shared<O_CalculateShip>());
	calculated.SetData(ship);
	ship->Experience = 0;
	// The steps cost 10 and then 20, which leaves 5 of the 35, less than the last entry asks for
	// another level.
	ship->LevelUp(35);
	EXPECT_EQ(ship->Level, 3);
	EXPECT_EQ(ship->Experience, 5);
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.TorpedoDefense, 3 * 0.2f); // the lobby's numbers follow
	// Asking hands over the levels gained since the last question and clears them.
	EXPECT_EQ(ship->LevelUpCheck(), 2);
	EXPECT_EQ(ship->LevelUpCheck(), 0);

	ship->Level = 99; // past the table's end: as its last entry
	// One level costs 20; the rest is dropped at level 100.
	ship->LevelUp(60);
	EXPECT_EQ(ship->Level, 100);
	EXPECT_EQ(ship->Experience, 0);
	EXPECT_EQ(account.player.AnalyticsStatus.Get("ShipLevelUpCount"), 3);
	EXPECT_EQ(account.player.AnalyticsStatus.Get("AchieveShipDestroyerLevel(100)"), 1);
	ship->HullStress = 10;
	ship->HullStressRefresh(-30);
	EXPECT_EQ(ship->HullStress, 0);
}

TEST(Owned, CrewsAndCommandersGainProficiency)
{
	TestAccount account;
	account.tables.ExpTable.Crew.assign(92, 10);
	account.tables.BuildingStatus.AcademyStatus.BaseProficiency = {0, 12};
	account.player.BuildingData.AcademyData.Level = 1;
	PossessionCrew crew("Crew_1", "Id");
	EXPECT_EQ(crew.Proficiency, 12);
	EXPECT_TRUE(crew.isLock);
	// At 10 a step, 85 gives 8 steps, from 12 to 20, and leaves 5.
	crew.ProficiencyUp(85);
	EXPECT_EQ(crew.ProficiencyUpCheck(), 8);
	EXPECT_EQ(crew.Experience, 5);
	EXPECT_EQ(account.player.AnalyticsStatus.Get("AchieveCrewProficiency(20)"), 1);
	crew.ProficiencyUp(10000);
	EXPECT_EQ(crew.Experience, 0);

	CommanderData commander{"Commander_1", 0, 99, 0};
	commander.ProficiencyUp(70);
	EXPECT_EQ(commander.Proficiency, 100);
	EXPECT_EQ(commander.Experience, 20); // a commander keeps what is left over
}

TEST(Owned, AFleetOfACarrierAloneCountsAsEmpty)
{
	TestAccount account;
	account.AddType("CV_1", "CV");
	account.AddType("BB_1", "BB");
	FleetData fleet = FleetData::MakeEmpty();
	fleet.ShipList[0] = account.AddShip("CV_1")->InstanceId;
	EXPECT_TRUE(fleet.EmptyCheck());
	auto ship = account.AddShip("BB_1");
	fleet.ShipList[4] = ship->InstanceId;
	EXPECT_FALSE(fleet.EmptyCheck());
	// EmptyCheck leaves the ship it found here, so the field is current only after a call.
	EXPECT_EQ(fleet.checkShip, ship);
	ship->Index = "BB_Gone";
	EXPECT_TRUE(fleet.EmptyCheck()) << "the game no longer has ships of her type";
}

TEST(Owned, TipsAreCounted)
{
	ToolTipStatus tips;
	// Sizes the counters to 7 and adds one to number 3, counted from 0.
	tips.OpenCheck(7, 3);
	EXPECT_EQ(tips.ViewCount, (std::vector<int>{0, 0, 0, 1, 0, 0, 0}));
}

TEST(Owned, ShipsOfUnknownTypesAreLeftOutOfTheLobby)
{
	TestAccount account;
	account.AddType("BB_1", "BB").ObjectResourceIndex = "Model";
	account.AddShip("BB_Gone");
	account.AddShip("BB_1");
	CalculateShips();
	EXPECT_EQ(account.player.CalculateShipList.size(), 1u);
	EXPECT_EQ(account.player.ShipList.size(), 2u);
	EXPECT_EQ(account.player.HighScoreShip, "Ship_BB_1");
	EXPECT_EQ(account.player.HighScoreShipCamouflage, "Model");
}

TEST(Owned, ShipsSpeakTheLanguageThatWasChosenLast)
{
	TestAccount account;
	account.AddType("BB_1", "BB").NameIndex = "Name";
	account.AddShip("BB_1");
	account.Add(account.tables.LocalizingDataList, LocalizingData{"Name", "", "Thunderer", "", "", "Donnerer", ""});
	auto name = [&](const char *language) {
		account.player.OptionData.m_Language = language;
		RenameUnits();
		return account.player.CalculateShipList.at(0)->m_ShipSpecStatus->Name;
	};
	EXPECT_EQ(name("Eng"), "Thunderer");
	EXPECT_EQ(name("Deu"), "Donnerer");
}
