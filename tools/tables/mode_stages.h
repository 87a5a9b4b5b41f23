#pragma once
// The battle maps of exercises, the foggy sea, convoys and ranked battles.

#include "core/records/stage_level.h"
#include "tools/tables/workbench.h"

Records<StageLevelStatus> MakeModeStages(const Workbench &bench);
