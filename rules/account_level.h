#pragma once
// The account's level and the timers of its lasting items. Works on the records in force.

#include "core/game.h"

constexpr int kDiamondsPerLevel = 100;

// Adds experience and raises the level as far as it reaches, with the diamonds of each new level and the counter
// "PlayerLevel". Answers the levels gained. On the device Manager_Playfab::AccountLevelUp also shows them.
int AddAccountExperience(int exp);

// Whether the item of that name, such as "AdsSkip", still runs.
bool IsTimerGroupRunning(std::string_view name, DateTime utcNow);
