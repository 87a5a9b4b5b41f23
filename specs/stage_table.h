#pragma once
// What the tables' authors derive from the stage layouts: how strong a stage's enemy is, and the rows of the
// battle front, whose texts and numbers follow from its routes and layouts.

#include "core/records/battle_modes.h"
#include "core/records/stage_level.h"

// The average battle score of the enemies that must be destroyed; 0 when none must.
int StageBattleScore(const StageLevelStatus &stage);

// A row as the game reads it, from one as it is written by hand.
BattleFront MakeBattleFront(const BattleFront_Main &origin, const Records<BattleFront_Path> &pathList,
                            const Records<StageLevelStatus> &stages);

// Every layout that is packaged with the game, read anew.
Records<StageLevelStatus> ReadPackagedStages();
