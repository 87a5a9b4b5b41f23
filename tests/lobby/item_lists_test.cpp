/*
 * Checks which owned items the sorted lists keep and in what order. Each test fills a small
 * account with items named by single letters, runs a sort with a filter, and compares the
 * resulting list spelled out as a string, so one comparison covers both membership and order. The
 * filter bar's settings are fields of the lists object and last from one sort to the next, while
 * the filter argument holds for one call.
 */
#include "lobby/ships/item_lists.h"

#include <gtest/gtest.h>

#include "tests/specs/account.h"

namespace {

struct Lists : testing::Test, TestAccount {
	World world;
	ItemLists &lists = *NewObject("Lists")->Add<ItemLists>();

	// Type and ship share the name and the grade, and the name doubles as the instance id that
	// Spell reads.
	PossessionShip &Ship(const char *name, const char *category, int grade, int level, int fleet = 0)
	{
		AddType(name, category).Grade = grade;
		PossessionShip &ship = *AddShip(name, level);
		ship.InstanceId = name;
		ship.Grade = grade;
		ship.Fleet = fleet;
		ship.isLock = false;
		return ship;
	}
	// The ids are single letters.
	template<class T>
	static std::string Spell(const Records<T> &list)
	{
		std::string ids;
		for(const Ref<T> &item : list)
			ids += item->InstanceId;
		return ids;
	}
	std::string Ships(const ShipFilter &filter = {})
	{
		lists.ShipSorting(filter);
		return Spell(lists.SortShipList);
	}
};

} // namespace

TEST(FilterBar, ACodeIsAddedAndTakenAway)
{
	// Each row is state, code, result. Taking away the last code gives All, and CV_BB_DD without
	// BB closes up to CV_DD.
	const char *const cases[][3] = {{"All", "3", "3"}, {"3", "3", "All"},     {"3", "5", "3_5"},     {"3_5", "3", "5"},
	                                {"3_5", "5", "3"}, {"3_5", "All", "All"}, {"All", "All", "All"}, {"CV_BB_DD", "BB", "CV_DD"}};
	for(const auto &[state, code, expected] : cases)
		EXPECT_EQ(ToggleCode(state, code), expected) << state << " + " << code;
}

TEST_F(Lists, FleetsLeadInEitherDirection)
{
	Ship("a", "DD", 1, 50);
	Ship("b", "BB", 2, 10, 3);
	Ship("c", "CL", 4, 10);
	Ship("d", "DD", 2, 5, 1);
	// Level leads, 50 before 10 before 5, and at level 10 the c of grade 4 precedes the b of grade
	// 2.
	EXPECT_EQ(Ships(), "acbd");
	lists.ShipSort_isFleet = true;
	EXPECT_EQ(Ships(), "dbac");
	lists.ShipSort_Ascending = false;
	// Turning the direction swaps only a and c, which have no fleet; fleet 1 still precedes fleet
	// 3.
	EXPECT_EQ(Ships(), "dbca");
}

TEST_F(Lists, ATargetLiftsOnlyTheBarForShips)
{
	Ship("a", "DD", 1, 4).isLock = true;
	Ship("b", "BB", 2, 3).HullStress = 10;
	Ship("c", "DD", 4, 2).HullStress = 30;
	Ship("d", "DD", 4, 1);
	player.BuildingData.LabData.AnalysisShipID = "d";
	lists.ShipSort_Grade = "2_4";
	lists.ShipSort_Type = "DD";
	// a fails on grade, b on type, and d is out because the lab is analysing it.
	EXPECT_EQ(Ships(), "c");
	// Being a target lifts a over the grade bar, but does not free d from the lab.
	EXPECT_EQ(Ships({.TargetIndexList = {"a", "d"}}), "ac");
	// Here a drops out for its lock, while b passes although the bar asks for DD.
	EXPECT_EQ(Ships({.UnlockCheck = true, .OnlyTarget = true, .TargetIndexList = {"a", "b"}}), "b");
	// An overhaul also passes over the bar, and puts the stress of 30 before that of 10.
	EXPECT_EQ(Ships({.Overhaul = true}), "cb");
}

TEST_F(Lists, ATargetLiftsEverythingForCrews)
{
	for(auto [id, index] : {std::pair{"a", "Crew_12"}, {"b", "Crew_7"}, {"c", "Crew_3"}}) {
		PossessionCrew &crew = Add(player.CrewList, {});
		crew.InstanceId = id;
		crew.Index = index;
		crew.isLock = true;
	}
	// All three are locked, so c is out. a gets in as a target even though it is also on the
	// ignore list.
	lists.CrewSorting({.UnlockCheck = true, .TargetInstanceIdList = {"a", "b"}, .IgnoreInstanceIdList = {"a"}});
	EXPECT_EQ(Spell(lists.SortCrewList), "ba");
}

TEST_F(Lists, ATargetLiftsAllButTheIgnoreListsForModules)
{
	for(auto [id, suits] : {std::pair{"a", "All"}, {"b", "DD"}, {"c", "DD"}}) {
		ModernizationStatus &type = Add(tables.ModernizationStatusList, {});
		ModernizationData &module = Add(player.ModernizationList, {});
		type.Index = module.Index = module.InstanceId = id;
		type.Equip = suits;
	}
	lists.ModernizationSort({.ShipCategory = "BB"});
	EXPECT_EQ(Spell(lists.SortModernizationList), "a");
	// c suits only DD but is let in for a BB by the target type; b would be too, were it not
	// ignored.
	lists.ModernizationSort({.TargetEquipTypeList = {"DD"}, .IgnoreIndexList = {"b"}, .ShipCategory = "BB"});
	EXPECT_EQ(Spell(lists.SortModernizationList), "ac");
}
