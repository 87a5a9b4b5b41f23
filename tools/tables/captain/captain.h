#pragma once
// The sample account "captain": a player in the middle of the game, with something to do on every screen.
// captain.cpp lays the ground; each feature adds what it needs from a file of its own in this folder:
//
//     const CaptainAddition train([](Captain &captain) {
//         captain.Player.BuildingData.TrainStationData.TrainList[0]->StartTime = captain.Now.AddHours(-1);
//     });
//
// Her records and the tables are in force meanwhile, so all of rules/ can be called. Additions run in the order
// of their files' names. So that they don't get in each other's way, each takes ships and items of its own making;
// fleets 1 and 2 stay free to sail, fleet 3 is for an escort and fleet 4 for an overhaul.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"

class Captain {
public:
	PlayerRecords &Player;
	// Stands for the moment of her first sign-in: all her times move with it.
	const DateTime Now;

	// Each is made and added. Its id is its index, "-" and its number among those of that index: "Cruiser_us_Omaha-1".
	PossessionShip &Ship(const std::string &index, int level = 1, int completeness = 1);
	PossessionPart &Part(const std::string &index, int grade = 1);
	PossessionCrew &Crew(const std::string &index);
	ModernizationData &Module(const std::string &index, int grade = 1);
	void Stock(std::string_view material, int atLeast);
	// Fills an empty fleet, counted from 1, with new ships of these types. The first warship is the flagship.
	FleetData &Fleet(int number, const std::vector<std::string> &indexes, int level, int completeness = 1);
};

class CaptainAddition {
public:
	using Add = void (*)(Captain &captain);
	explicit CaptainAddition(Add add);
};
