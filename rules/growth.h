#pragma once
// How parts, crews and commanders grow, and what that costs. Works on the records in force.

#include "core/records/owned.h"

// --- The experience that leads on from a level or a proficiency
int PartExperienceNeeded(int grade, int level);
int ExperienceNeeded(const PossessionCrew &crew);
int ExperienceNeeded(const CommanderData &commander);
