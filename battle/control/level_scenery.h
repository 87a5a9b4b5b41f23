#pragma once
// What belongs to a layout without being stored in it. The back end knows nothing of either: they are found by its name.
#include "core/game.h"

struct StageLevelStatus;

// Its hour and weather, which are only looked at.
void SetLevelSky(const std::string &layout);

// Walls for a layout, or a whole stage, whose islands leave a gap that ships must not take; none for all others.
Obj BuildEnvironmentSuport(const StageLevelStatus &level);
