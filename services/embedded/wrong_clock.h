#pragma once
// The embedded back end has no clock but the player's, and that can be wrong for a while. When
// it was ahead and is set right, whatever the player has under way would stand still until
// those days have come again.

#include "core/records/player_records.h"

// Moves the player's times back with the clock. False when it wasn't set back by a day or more.
bool FollowClockBack(PlayerRecords &player, DateTime now);
