#pragma once
// When limited-time events run. Their dates are eight digits and mean whole days, UTC. Beside them one boost is
// in force at a time, for three days.

#include "core/game.h"
#include "core/records/events.h"

DateTime EventEnd(const EventStatus_Basic &event);                    // the midnight after the last day
bool IsEventRunning(const EventStatus_Basic &event, DateTime utcNow); // one without a start is off

constexpr int kBoostDays = 3;
// The boost of that number while it is in force; null otherwise. What it changes goes by its `Calculate` and `Value`.
const EventStatus_Boost *RunningBoost(int number, DateTime utcNow);
