/*
 * Checks how ships are placed on a fleet's grid and who may belong to which fleet. Form turns a
 * short list of ids into a lineup based on the fleet's present cells, Move shifts one ship in a
 * copy of that lineup, and both hand it to ChangeFleetShips, which accepts or refuses it as a
 * whole. Ships and commanders store their fleet counted from one, with 0 for none, while the calls
 * count from zero.
 */
#include "rules/formation.h"

#include <gtest/gtest.h>

#include "rules/items.h"
#include "tests/specs/account.h"

namespace {

using Ids = std::vector<std::string>;
using Cells = std::vector<int>;

// One ship of each class, with her class as her id, and "DD2", a sister of the destroyer.
struct Formations : testing::Test, TestAccount {
	Formations()
	{
		for(const char *category : {"CV", "BB", "CL", "DD"}) {
			AddType(category, category);
			AddShip(category)->InstanceId = category;
		}
		AddShip("DD")->InstanceId = "DD2";
		for(Ref<FleetData> &fleet : player.FleetDataList)
			fleet = std::make_shared<FleetData>(FleetData::MakeEmpty());
	}
	FleetData &Fleet(size_t fleet = 0) { return *player.FleetDataList[fleet]; }
	bool Form(int fleet, Ids ships)
	{
		// Short lists are filled up with "0", since a lineup must name every slot.
		ships.resize(FleetData::kSlots, "0");
		return ChangeFleetShips(fleet, Formation_ShipPositionSet(Fleet(size_t(fleet)), ships));
	}
	bool Move(int slot, int x, int y)
	{
		FleetLineup lineup = FleetLineup::Of(Fleet());
		lineup.Place(slot, x, y);
		return ChangeFleetShips(0, lineup);
	}
	Cells CellOf(size_t slot) { return {Fleet().ShipPosition_X[slot], Fleet().ShipPosition_Y[slot]}; }
	void SendOnEscort(int fleet) { Add(player.BuildingData.PortData.EscortList, {}).Fleet = fleet; }
};

} // namespace

TEST_F(Formations, NewcomersTakeTheForemostFreePlace)
{
	ASSERT_TRUE(Form(0, {"CV", "BB", "CL"}));
	// A cell is the ship's highest column. The battleship covers columns 0 to 3 in front of
	// nothing else, the carrier ends at 8, and with that row full the cruiser starts the next one.
	// -1 marks a slot without a ship.
	EXPECT_EQ(Fleet().ShipPosition_X, (Cells{8, 3, 8, -1, -1, -1, -1}));
	EXPECT_EQ(Fleet().ShipPosition_Y, (Cells{0, 0, 1, -1, -1, -1, -1}));
	ASSERT_TRUE(Form(0, {"0", "BB", "CL", "DD"}));
	EXPECT_EQ(CellOf(0), (Cells{-1, -1}));
	EXPECT_EQ(CellOf(1), (Cells{3, 0}));
	// Those who stay keep their cells, and the destroyer gets the one that the carrier left.
	EXPECT_EQ(CellOf(3), (Cells{8, 0}));
	EXPECT_EQ(FindShip("CV")->Fleet, 0);
	EXPECT_EQ(FindShip("DD")->Fleet, 1);
}

TEST_F(Formations, AShipLiesInsideTheGridAndClearOfTheOthers)
{
	Form(0, {"0", "BB", "CL"});
	ASSERT_TRUE(Move(1, 6, 3)); // columns 3 to 6
	// The cruiser covers three columns. At 2 she lies beside the battleship, at 3 and 8 she
	// touches her, and at 1, 9 or row 7 she leaves the grid.
	for(auto [x, y, fits] : {std::tuple{2, 3, true}, {3, 3, false}, {8, 3, false}, {1, 2, false}, {9, 2, false}, {4, 7, false}})
		EXPECT_EQ(Move(2, x, y), fits) << x << "/" << y;
	EXPECT_TRUE(Move(1, 7, 3)) << "she is not in her own way";
}

TEST_F(Formations, AReplacementKeepsTheCellOnlyWhereSheFits)
{
	// The battleship needs four columns. In place of a destroyer at 3 she covers 0 to 3 and stays.
	// At 1 she would stick out, so she is placed as a newcomer.
	for(auto [x, expected] : {std::pair{3, Cells{3, 4}}, {1, Cells{8, 0}}}) {
		Form(0, {"0", "DD"});
		ASSERT_TRUE(Move(1, x, 4));
		ASSERT_TRUE(Form(0, {"0", "BB"}));
		EXPECT_EQ(CellOf(1), expected);
	}
}

TEST_F(Formations, UnsoundFleetsAreRefused)
{
	// Two sisters in one fleet, a battleship in the first slot, a carrier outside it, and an
	// unknown ship.
	for(const Ids &ships : {Ids{"0", "DD", "DD2"}, Ids{"BB"}, Ids{"0", "CV"}, Ids{"0", "Stranger"}})
		EXPECT_FALSE(Form(0, ships)) << ships.back();
	EXPECT_FALSE(ChangeFleetShips(0, {{"0", "DD"}, {-1, 8}, {-1, 0}}));
	EXPECT_FALSE(ChangeFleetShips(2, FleetLineup::Of(Fleet())));
	EXPECT_FALSE(ChangeFlagShip(0, "Stranger"));

	Add(tables.ConsumableStatusList, {}).Index = "Shells";
	for(const Ids &load : {Ids{"Shells", "Shells", "0"}, Ids{"Rum", "0", "0"}, Ids{"Shells"}})
		EXPECT_FALSE(ChangeConsumables(0, load));
	EXPECT_TRUE(ChangeConsumables(0, {"0", "Shells", "0"}));
}

// As the back end hears of them when waiting writes were replaced.
TEST_F(Formations, AMoveBetweenFleetsEndsAlikeInEveryOrder)
{
	// Starts sorted, so next_permutation goes through all six orders before it returns false.
	std::array steps{0, 1, 2};
	do {
		// The second fleet is emptied first, which frees the battleship for the first fleet in
		// each round.
		Form(1, {});
		Form(0, {"0", "BB", "CL"});
		ChangeFlagShip(0, "BB");
		// The flagship may be named before she has joined the fleet, so that call must not insist
		// on her being there.
		for(int step : steps)
			ASSERT_TRUE(step == 0 ? Form(0, {"0", "0", "CL"}) : step == 1 ? Form(1, {"0", "BB"}) : ChangeFlagShip(1, "BB"));
		EXPECT_EQ(FindShip("BB")->Fleet, 2);
		EXPECT_EQ(Fleet(0).FlagShipID, "");
		EXPECT_EQ(Fleet(1).FlagShipID, "BB");
	} while(std::next_permutation(steps.begin(), steps.end()));
}

TEST_F(Formations, ACommanderLeadsOneFleet)
{
	CommanderData &first = Add(player.CommanderDataList, {.Index = "First"});
	CommanderData &second = Add(player.CommanderDataList, {.Index = "Second"});
	// The last call takes First from one fleet and displaces Second in the other, so both old ties
	// have to be undone.
	ASSERT_TRUE(ChangeCommander(0, "First") && ChangeCommander(1, "Second") && ChangeCommander(1, "First"));
	EXPECT_EQ(Fleet(0).Commander, "");
	EXPECT_EQ(first.Fleet, 2);
	EXPECT_EQ(second.Fleet, 0);
	EXPECT_FALSE(ChangeCommander(0, "Stranger"));
}

TEST_F(Formations, OnEscortOnlyPlacesAndTheFlagshipChange)
{
	Add(tables.ConsumableStatusList, {}).Index = "Shells";
	Add(player.CommanderDataList, {.Index = "First"});
	Form(0, {"0", "BB"});
	ChangeCommander(0, "First");
	SendOnEscort(0);
	EXPECT_TRUE(Move(1, 5, 5));
	EXPECT_TRUE(ChangeFlagShip(0, "BB"));
	EXPECT_FALSE(Form(0, {"0", "BB", "CL"}));
	// The second fleet is in port, but the ship it asks for is at sea. The same holds for the
	// commander below.
	EXPECT_FALSE(Form(1, {"0", "BB"}));
	EXPECT_FALSE(ChangeConsumables(0, {"Shells", "0", "0"}));
	EXPECT_FALSE(ChangeCommander(0, ""));
	EXPECT_FALSE(ChangeCommander(1, "First"));
}
