// The sortie window's clocks: when the daily missions begin anew, and when the ranked season ends.

#include "backend/manager_playfab.h"
#include "core/texts/texts.h"
#include "engine/data/format.h"
#include "engine/ui/text.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/window_clock.h"

namespace {

constexpr double kDay = 86400;

std::string SeasonTime(double left)
{
	// At zero or below the season is over. Under a day a clock runs; from a day on, whole days are
	// shown, rounded down: 86400 s gives 1 and 200000 s gives 2.
	if(left <= 0)
		return LocalizationText("UI_Menu_PvP_SeasonEnd");
	return left < kDay ? CounterClock(left) : LocalizationText("UI_Menu_HQ_01_02_RankingDaysLeft", int(left / kDay));
}

void ShowSortieTimes()
{
	Obj modes = FacilityScreen::FindPart("Battle", "Group_Main");
	if(!modes)
		return;
	const Manager_Playfab &player = *Manager_Playfab::Instance();
	// The daily clock runs to one day after the last check, so it moves on when that time is
	// renewed.
	DateTime now = World::Get().Clock.UtcNow(), nextDay = player.LimitData.DailyLimit.LastCheckTime.AddDays(1);
	modes->Find<Text>("Group_Daily/Text_Time")->SetText(CounterClock(nextDay.SecondsSince(now)));
	// During a pause the text keeps whatever it showed before.
	if(!player.BattlePvp.Pause)
		modes->Find<Text>("Group_PvP/Text_ResetTime")->SetText(SeasonTime(player.BattlePvp.End.SecondsSince(now)));
}

const WindowClock sortieTimes("Battle", &ShowSortieTimes);

} // namespace
