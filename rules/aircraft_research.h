#pragma once
// The research of a type of aircraft: four stages that are paid, test flights until one succeeds, and the entry
// into service. Works on the records in force. Each change answers false, and changes nothing, when the rules
// forbid it or its price can't be paid.

#include "core/records/facilities.h"
#include "rules/price.h"
#include "rules/writes.h"

constexpr WriteKind kResearchWrite{"Lab", "AircraftResearch"};            // "TargetIndex"; a flight: "Count", "Result"
constexpr WriteKind kResearchDoneWrite{"Lab", "AircraftResearchConfirm"}; // "TargetIndex"

constexpr int kTestFlightStage = 4, kResearchStages = 5;

AircraftResearchData ResearchOf(const std::string &index); // at 0 while it is not begun
// One entry a stage; that of the test flights is what makes success certain. Empty for what can't be researched.
Price ResearchPrices(const std::string &index);
// The player lacks the type, and has the one of the grade below.
bool MayBeginResearch(const std::string &index);
bool PayResearchStage(const std::string &index, DateTime utcNow);

int MostTestMaterial(const std::string &index); // for the next flight
float TestFlightChance(int grade, int count);   // percent, with two decimals
// A flight that brings the material spent to the stage's whole amount succeeds, lucky or not.
bool FlyTest(const std::string &index, int count, bool isLucky, DateTime utcNow);
bool TakeIntoService(const std::string &index);
