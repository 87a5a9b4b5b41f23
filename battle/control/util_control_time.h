#pragma once
// The countdown of one battle. The battle's controller steps it and ends the battle at 0; it
// runs on game time, and only while the battle is fought.

#include <string>

namespace engine {
class Text;
}

class UtilControl_Time {
public:
	explicit UtilControl_Time(float gameTime = 0) : m_Time(gameTime), m_FullTime(gameTime) {}

	void TimeRefresh();                                     // one frame
	float TimeCheck() const { return m_FullTime - m_Time; } // seconds that have passed

	// The time left, from its minutes down: 100 minutes read "100:00".
	void TimerText(engine::Text &text, bool getMin, bool getSec, bool getMilSec) const;
	// Any number of seconds, as the parts asked for, joined by ":".
	static std::string TimerText(float time, bool getHour, bool getMin, bool getSec, bool getMilSec);

	float m_Time; // seconds left, never below 0
	float m_FullTime;
};
