#pragma once
// What the events give: the day's attendance, goods for points, the flagship's rewards and the task force. All of it
// goes by mail. A claim that answers false has changed nothing. Works on the records in force.

#include "rules/events.h"
#include "rules/writes.h"

// --- Attendance
constexpr WriteKind kAttendanceWrite{"Event", "Attendance"}; // "Slot", "Time"
constexpr const char *kAttendance = "Event_001";
constexpr int kAttendanceDays = 28;

int AttendedDays();
bool CanAttend(int day); // counted from 0
bool Attend(int day, DateTime utcNow);

// --- Limited events
constexpr WriteKind kPointPurchaseWrite{"Event", "LimitEventReward"}; // "TargetIndex", "TargetSlot", "Time"

Ref<EventStatus_Basic> RunningEvent(DateTime utcNow); // the first; empty when none runs
int EventPoints(const EventStatus_Basic &event);
bool IsRewardTaken(std::string_view event, int row);
// Rows that offer the same goods share their count.
int TimesBought(const EventStatus_Basic &event, int row);
bool CanBuyForPoints(const EventStatus_Basic &event, int row);
bool BuyForPoints(const EventStatus_Basic &event, int row, DateTime utcNow);
// Mails each row of a "PointAcc" event that the points have reached and that was not mailed before.
void PayReachedRewards(const EventStatus_Basic &event, DateTime utcNow);
// Of an event that doesn't run: pays what its points have reached, then forgets them.
void CloseEvent(const EventStatus_Basic &event);
// The tables hold only this year's events. This finds those too that ran on the same days of another; else empty.
Ref<EventStatus_Basic> FindEventOfAnyYear(const std::string &index);

// --- The flagship: one young ship, and a reward for every tenth of her levels
constexpr WriteKind kFlagshipChoiceWrite{"Event", "FlagshipShipSelect"}; // "TargetInstanceId"
constexpr WriteKind kFlagshipRewardWrite{"Event", "FlagshipReward"};     // "TargetSlot", "Time"
constexpr const char *kFlagshipEvent = "Flagship";
constexpr int kFlagshipSlots = 11, kLevelsPerFlagshipSlot = 10, kOldestFlagship = 25;

struct PossessionShip;
Ref<PossessionShip> EventFlagship(); // empty before the choice, and when she is gone
bool ChooseEventFlagship(const std::string &id);
bool CanTakeFlagshipReward(int slot);
bool TakeFlagshipReward(int slot, DateTime utcNow);

// --- The task force: three ships, rolled until the player likes them
constexpr WriteKind kTaskForceRollWrite{"Retention", "TaskForceRoll"}; // "TargetIndex"
constexpr WriteKind kTaskForceConfirmWrite{"Retention", "TaskForceConfirm"};
constexpr int kTaskForceShips = 3, kTaskForceRolls = 20;

int TaskForceRolls();                     // the confirmation counts as all of them once more
std::vector<std::string> TaskForceSet();  // of the last roll
std::vector<std::string> DrawTaskForce(); // fewer than three when the odds have no more to give
bool RollTaskForce(const std::vector<std::string> &ships);
bool CanConfirmTaskForce();
bool ConfirmTaskForce();
void MailTaskForce(DateTime utcNow); // the back end's part of a confirmation
