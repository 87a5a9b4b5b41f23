#pragma once
// When limited-time events run. Their dates are eight digits and mean whole days, UTC. Beside them one boost is
// in force at a time, for three days.

#include "core/game.h"
#include "core/records/events.h"

DateTime EventEnd(const EventStatus_Basic &event);                    // the midnight after the last day
bool IsEventRunning(const EventStatus_Basic &event, DateTime utcNow); // one without a start is off

// The player's record of an event: "Flagship", "TaskForce" or one of the table. No write tells of a record that is
// only looked at, so both sides find or create it at every use, and one that is still blank counts as none.
EventInfomation &EventRecord(std::string_view index);
bool IsBlank(const EventInfomation &record);

constexpr int kBoostDays = 3;
// The boost of that number while it is in force; null otherwise. What it changes goes by its `Calculate` and `Value`.
const EventStatus_Boost *RunningBoost(int number, DateTime utcNow);
