/*
 * Takes game time off the countdown while the battle is played, and spells out times in two-digit
 * parts.
 */
#include "battle/control/util_control_time.h"

#include "battle/control/manager_game.h"
#include "engine/data/format.h"
#include "engine/ui/text.h"

void UtilControl_Time::TimeRefresh()
{
	const Manager_Game &game = *Manager_Game::Instance();
	if(game.m_EditControl.m_IsPlayTime && game.m_GameSequence == SequenceType::Play)
		m_Time = std::max(m_Time - World::Get().Clock.Delta(), 0.f);
}

void UtilControl_Time::TimerText(Text &text, bool getMin, bool getSec, bool getMilSec) const
{
	text.SetText(TimerText(m_Time, false, getMin, getSec, getMilSec));
}

std::string UtilControl_Time::TimerText(float time, bool getHour, bool getMin, bool getSec, bool getMilSec)
{
	std::string text;
	auto append = [&](int part) { text += (text.empty() ? "" : ":") + Format(part, "00"); };
	// Rounded down, so 65.5 with minutes, seconds and hundredths reads "01:05:50".
	const int seconds = FloorToInt(time);
	if(getHour)
		append(seconds / 3600);
	// Minutes wrap only beside hours: 3725 seconds read "01:02:05" with them and "62:05" without.
	if(getMin)
		append(getHour ? seconds / 60 % 60 : seconds / 60);
	if(getSec)
		append(seconds % 60);
	if(getMilSec)
		append(FloorToInt((time - float(seconds)) * 100));
	return text;
}
