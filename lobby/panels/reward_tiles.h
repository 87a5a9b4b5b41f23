#pragma once
// The tiles on which quests and events offer their rewards (scenes/main/cards/panels/reward.xml).

#include "core/game.h"

// A material and its amount; a tap on it tells what the material is.
void ShowRewardToLookAt(const Obj &tile, const std::string &material, int count);
void ShowClaim(const Obj &tile, bool isClaimable, bool isClaimed);
