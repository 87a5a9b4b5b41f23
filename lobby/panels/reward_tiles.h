#pragma once
// What the panels of this folder do alike.

#include "core/kit/elements.h"
#include "core/kit/on_tap.h"

// A tile (scenes/main/cards/panels/reward.xml) with a material and its amount.
void ShowReward(const Obj &tile, const std::string &material, int count);
// The same, and a tap on it tells what the material is.
void ShowRewardToLookAt(const Obj &tile, const std::string &material, int count);
void ShowClaim(const Obj &tile, bool isClaimable, bool isClaimed);

void PlayEffect(const Obj &root, std::string_view path);
// The home's dot, after the mailbox has changed.
void ShowMailDot();
