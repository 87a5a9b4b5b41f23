#pragma once
// Small pieces that several pages of the sortie window and its popups show.

#include "core/game.h"
#include "rules/sortie.h"

struct FleetData;
struct O_BattleFront;

std::string SpacedName(CampaignStage stage); // "2 - 5"
std::string EnemyLevel(const O_BattleFront &front, int difficulty);

// The card "grid": each ship as long as her class is, with her bow in her cell.
void ShowFormation(const Obj &grid, const FleetData &fleet);
