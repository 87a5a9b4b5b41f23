#pragma once
// Small pieces that several pages of the sortie window and its popups show.

#include "core/game.h"
#include "rules/sortie.h"

struct FleetData;
struct O_BattleFront;

std::string SpacedName(CampaignStage stage); // "2 - 5"
std::string EnemyLevel(const O_BattleFront &front, int difficulty);

// A material's picture in "Image_Icon" and the amount in "Text".
void ShowReward(const Obj &row, std::string_view material, std::string amount);
// The card "grid": each ship as long as her class is, with her bow in her cell.
void ShowFormation(const Obj &grid, const FleetData &fleet);
