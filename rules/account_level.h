#pragma once
// The account's level and the timers of its lasting items. Works on the records in force.

#include "core/game.h"

constexpr int kDiamondsPerLevel = 100;

// Adds experience and raises the level as far as it reaches. Answers the levels gained; each is worth diamonds.
int AddAccountExperience(int exp);

// Whether the item of that name, such as "AdsSkip", still runs.
bool IsTimerGroupRunning(std::string_view name, DateTime utcNow);
