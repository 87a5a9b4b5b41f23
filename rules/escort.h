#pragma once
// What a fleet earns by escorting convoys: the same for every cycle, until the risk has reached 100. An escort ends
// in the port or by a battle, and both settle it here. Works on the records in force.

#include <limits>

#include "core/records/catalogue.h"
#include "core/records/facilities.h"
#include "rules/writes.h"

// "Chapter", "Stage", "Count" and "EndTime"; one that a battle has ended also says "Battle".
constexpr WriteKind kEscortCeaseWrite{"Port", "EscortCease"};
constexpr WriteKind kEscortClearWrite{"EscortClear", "Success"}; // "Chapter", "Stage"

constexpr int kFullRisk = 100;
constexpr int kAccountExpACycle = 5; // when the port ends an escort; a battle pays none

Ref<EscortData> FindEscort(int chapter, int stage);         // none while the stage is locked
Ref<EscortStatus> FindEscortStatus(int chapter, int stage); // none when the table has no such stage
bool IsEscortRunning(const EscortData *escort);             // a fleet that exists is out, on a stage of the table

// In percent, by the classes of the fleet's ships.
struct EscortFleetBonus {
	float time = 0, reward = 0, experience = 0;
};
EscortFleetBonus EscortBonusOf(int fleet);

struct EscortPay {
	int Risk = 0;            // after the cycles
	int Count = 0;           // of the cycles
	int Exp = 0;             // for each ship
	OrderedMap<int> Rewards; // all that the stage has, in its order
};

// For a running escort. Times count in whole seconds, as the back end hears them.
EscortPay CalculateEscortRewrad(const EscortData &ed, DateTime utcNow, int mostCycles = std::numeric_limits<int>::max());
// Gives the pay to fleet and store, whatever room that has, and calls the fleet home. The stage keeps that risk.
void EndEscort(EscortData &ed, const EscortPay &pay, int risk, DateTime utcNow);
