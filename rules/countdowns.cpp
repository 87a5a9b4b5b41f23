/*
 * Turns stored start and end times into the figures a countdown shows, and changes no record.
 */
#include "rules/countdowns.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/war_effort.h"

double RecruitSecondsLeft(DateTime utcNow)
{
	const AcademyData &academy = Player().BuildingData.AcademyData;
	const int wait =
	        Nearest(Tables().BuildingStatus.AcademyStatus.RecruitTime, academy.Level) + int(WarEffortValue(kRecruitingPosters));
	return wait - utcNow.SecondsSince(academy.RecruitTime);
}

int DockQuickPrice(const DockyardSlotData &dock, DateTime utcNow)
{
	// Rounded up, so a started diamond is charged in full: 1000 seconds cost 2 for an overhaul and
	// 3 for another job.
	const double secondsADiamond = dock.Type == "Overhaul" ? 768 : 384;
	return int(std::ceil(std::max(dock.EndTime.SecondsSince(utcNow), 0.0) / secondsADiamond));
}

EscortProgress ProgressOfEscort(const EscortData &escort, const EscortStatus &stage, float timeBonus, DateTime utcNow)
{
	const int cycle = std::max(RoundToInt(timeBonus * float(stage.Time) * 0.01f + float(stage.Time)), 1);
	// With a cycle of 90 seconds and 200 elapsed, two cycles are done and 3 * 90 - 200 = 70
	// seconds are left.
	const double elapsed = std::max(utcNow.SecondsSince(escort.StartTime), 0.0), cycles = std::floor(elapsed / cycle);
	return {int(std::clamp<double>(escort.Risk + cycles * stage.Risk, 0, kFullRisk)), cycle * (cycles + 1) - elapsed};
}
