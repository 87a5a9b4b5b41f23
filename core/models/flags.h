#pragma once
// Ensigns and signal flags, painted by rule on cloth that waves. A flag streams along its
// anchor's forward axis and hangs down from it; pieces are made for the pose that the game
// gives them there (turned by 90 degrees about x, twice as long in y).

#include <string_view>

#include "core/game.h"
#include "engine/models/model.h"

// "Flag_us" .. "Flag_kelvarin": one ensign.
// "Port_us" ..: the same in the gusts of the home port, for a pose that doesn't stretch it.
// "Signal_01" .. "Signal_08": strings of signal flags.
// A node without children when no flag has that name.
ModelNode BuildFlag(std::string_view name);
