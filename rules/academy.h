#pragma once
// Crews come to the academy one at a time, for nothing, and leave it for books. Works on the records in force.

#include "core/records/owned.h"
#include "rules/writes.h"

constexpr WriteKind kRecruitWrite{"Academy", "Recruit"}; // "TargetIndex", "TargetInstanceId", "Time"
constexpr WriteKind kRetireWrite{"Academy", "Retire"};   // "RetireList"

bool HasRoomForCrew();
// None, and no change, before the interval has passed, without room, or for an id that is taken.
Ref<PossessionCrew> Recruit(const std::string &index, const std::string &id, DateTime utcNow);

int RetirementReward(const std::vector<std::string> &crewIds);
// False, and no change, unless each is named once, owned and unlocked. One that still serves is taken from there.
bool Retire(const std::vector<std::string> &crewIds, DateTime utcNow);
