#pragma once
// The fleet that is out on a campaign route or in the foggy sea. It carries each ship's durability from
// battle to battle: a battle's set-up reads it here, and its result writes back what is left.
#include <span>

#include "core/records/owned.h"

class O_CalculateShip;

struct Battle_FleetInfo {
	int FleetNum = 0;
	Ref<::FleetData> FleetData;
	std::vector<std::string> ConsumableIndex; // those of which the player still has one
	std::vector<int> ConsumableLevel;
	// One entry a slot of the fleet; none and 0 for an empty one.
	Records<O_CalculateShip> ObjectSpec;
	std::vector<int> Survivability_Current;
	std::vector<int> Survivability_Max;
	std::vector<std::string> SynergyIndex;
	std::vector<int> SynergyCount;

	// Takes that fleet, every ship at full durability.
	void SetFleetSpec(int fleetNum);
	// Stores what a battle left, by slot. A ship that gained a level keeps her share of the new maximum.
	void SetFleetSurvivability(int fleetNum, std::span<const int> currentSurvivability);
	// -1 for another fleet than this one.
	int GetFleetSurvivability(int fleetNum, int shipNum) const;
	// The repair between two nodes that the naval command can research.
	void SetBattleFront_WarEffort();
};
