#pragma once
// How far the facilities' jobs are. Works on the records in force.

#include "core/records/facilities.h"
#include "rules/escort.h"

// Until the academy's next recruit; 0 or below when one waits.
double RecruitSecondsLeft(DateTime utcNow);

// Diamonds that finish a dock's job now; 0 when it is done.
int DockQuickPrice(const DockyardSlotData &dock, DateTime utcNow);

// --- An escort as its countdown shows it. The settlement counts a cycle up to a second longer.
struct EscortProgress {
	int Risk = 0;
	double SecondsLeft = 0; // of this cycle
};
EscortProgress ProgressOfEscort(const EscortData &escort, const EscortStatus &stage, float timeBonus, DateTime utcNow);
