#pragma once
// The embedded back end has no clock but the player's, and that can be wrong for a while. When it was ahead and is
// set right, whatever the player has under way would stand still until those days have come again. So it moves
// back with the clock, as if no time had passed; and forth again, should it be the earlier time that was wrong.
// A step of less than a day moves nothing.

#include "services/embedded/account.h"

void FollowClock(Account &account, DateTime now); // at every sign-in
