#pragma once
// Days, weeks and months turn on the back end, at midnight UTC. What begins anew with them
// registers itself:
//
//     const PeriodStep tickets([](PeriodTurn &turn) { if(turn.Day) turn.Player.PlayerData.DailyMissionCount = 3; });

#include "core/records/player_records.h"

struct PeriodTurn {
	PlayerRecords &Player;
	DateTime Now;
	bool Day = false, ThreeDays = false, Week = false, Month = false;
	bool First = false; // nothing has turned for this account before
};

// Periods count from the first Monday of the calendar, so that weeks begin on Mondays.
DateTime StartOfPeriod(DateTime now, int days);
DateTime StartOfMonth(DateTime now);

class PeriodStep {
public:
	using Turn = void (*)(PeriodTurn &turn);
	explicit PeriodStep(Turn turn);
	static const std::vector<Turn> &All();
};
