#pragma once
// The battle score: six scores of 0 to 100 that compare a ship's stats with the values that earn the full
// share. It reads a calculated specification in the tables' units, never one converted for a scene.

#include "specs/aircraft_spec.h"
#include "specs/ship_spec.h"

struct CalBattleScore {
	static int Score_Durability(const O_ShipSpecStatus &specStatus);
	static int Score_Gun(const O_ShipSpecStatus &specStatus);
	static int Score_Speed(const O_ShipSpecStatus &specStatus);
	static int Score_Torpedo(const O_ShipSpecStatus &specStatus);
	static int Score_Aircraft(const O_ShipSpecStatus &specStatus, const std::vector<Ref<O_AircraftSpecStatus>> &squadronSpec);
	static int Score_AA(const O_ShipSpecStatus &specStatus, int level);
};
