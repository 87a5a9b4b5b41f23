#pragma once
// Raising the home port's buildings: when a level-up may start, what it costs, what finishing it early costs,
// and what the new level brings. Buildings go by the names under which the game reports them: "NavalCommand",
// "Port", "TrainStation", "Factory", "Dockyard", "Academy" and "Lab". Works on the records in force.

#include <string_view>

#include "core/game.h"
#include "rules/price.h"
#include "rules/writes.h"

constexpr int kTopBuildingLevel = 10;
constexpr int kStarsPerLevel = 15; // they are compared, not spent

// Under the building's type.
constexpr WriteKind kLevelUpWrite{WriteKind::kAny, "Building_LevelUp"};               // "StartTime"
constexpr WriteKind kLevelUpConfirmWrite{WriteKind::kAny, "Building_LevelUpConfirm"}; // "EndTime", "isQuick"

// The part of a building's record that all of them have.
struct BuildingLevel {
	int &Level;
	DateTime &LevelUpStartTime; // zero while no level-up runs
	bool IsRising() const { return !LevelUpStartTime.IsZero(); }
};
bool IsBuilding(std::string_view type);
BuildingLevel BuildingOf(std::string_view type); // which must be a building

// What leads from that level to the next: stone, wood and gold, in the order in which they are paid.
Price BuildingLevelUpPrice(int level);
int BuildingLevelUpSeconds(int level);

// Nothing outranks the naval command, and that needs the stars of battles won; what the campaign has not opened
// stays closed. The price is not looked at.
bool MayRaiseBuilding(std::string_view type);
// Seconds until a running level-up is done; 0 or below when it is due.
double BuildingSecondsLeft(std::string_view type, DateTime utcNow);
// Diamonds that finish it now: less with every second that has passed.
int BuildingQuickPrice(std::string_view type, DateTime utcNow);
// Ends the level-up: one level more, and the fleets or docks that come with it.
void RaiseBuilding(std::string_view type);

// What the player does, paid for. Both change nothing and answer false when it is not allowed or too dear.
bool StartBuildingLevelUp(std::string_view type, DateTime utcNow);
bool FinishBuildingLevelUp(std::string_view type, DateTime utcNow); // free when it is due; with its account experience
