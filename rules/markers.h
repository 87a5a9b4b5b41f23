#pragma once
// What a player meets only once is marked among the completed tutorials. Works on the records in force.

#include "rules/writes.h"

constexpr WriteKind kMarkerWrite{"TutorialComplete"}; // "TargetIndex"; "Time" with the store's

constexpr const char *kReviewMarker = "ReviewPopup", *kStoreMarker = "FirstStore";

bool HasMarker(std::string_view marker);
// False when it was set already.
bool SetMarker(const std::string &marker, DateTime utcNow);
