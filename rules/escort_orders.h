#pragma once
// What the port orders of its escorts; the rest is in escort.h.

#include "rules/escort.h"

constexpr WriteKind kEscortStartWrite{"Port", "EscortStart"}; // "Chapter", "Stage", "Fleet", "StartTime"

// Takes the supplies and sends the fleet out. False, and no change, unless the stage is open and idle and the fleet
// free, supplied and of the stage's level.
bool StartEscort(int chapter, int stage, int fleet, DateTime utcNow);
// Ends it without a battle: the cycles also count for the account.
void CeaseEscort(EscortData &ed, const EscortPay &pay, DateTime utcNow);
