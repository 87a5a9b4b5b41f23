#pragma once
// What leads crews and commanders on to their next point of proficiency.

#include "core/records/owned.h"

constexpr int kTopProficiency = 100;

int ExperienceNeeded(const PossessionCrew &crew);
int ExperienceNeeded(const CommanderData &commander);
