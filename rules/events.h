#pragma once
// When limited-time events run. Their dates are eight digits and mean whole days, UTC.

#include "core/game.h"
#include "core/records/events.h"

DateTime EventEnd(const EventStatus_Basic &event);                    // the midnight after the last day
bool IsEventRunning(const EventStatus_Basic &event, DateTime utcNow); // one without a start is off
