/*
 * Keeps a list of window texts, each with a function to run, and writes seconds as clock texts.
 * Constructing a WindowClock adds an entry that stays for good; RefreshAll then calls each one
 * whose text occurs anywhere in the given path. The four clock functions differ only in how
 * WriteClock treats the hours.
 */
#include "lobby/frame/window_clock.h"

#include "engine/data/format.h"

namespace {

struct Countdown {
	std::string window;
	void (*refresh)();
};

std::vector<Countdown> &Countdowns()
{
	// Created on first use, so that clocks constructed as globals in other files find it whatever
	// their order.
	static std::vector<Countdown> countdowns;
	return countdowns;
}

std::string WriteClock(double seconds, bool withDays, const char *hourFormat)
{
	// Fractions are cut off, so 59.9 seconds shows 59.
	int64_t total = int64_t(std::max(seconds, 0.0));
	int64_t hours = total / 3600;
	// 93,909 seconds are 26 hours, 5 minutes and 9 seconds; without days the hours become 2.
	return Format(withDays ? hours : hours % 24, hourFormat) + ":" + Format(total / 60 % 60, "00") + ":" +
	       Format(total % 60, "00");
}

} // namespace

WindowClock::WindowClock(const char *window, void (*refresh)()) { Countdowns().push_back({window, refresh}); }

void WindowClock::RefreshAll(std::string_view path)
{
	for(const Countdown &countdown : Countdowns())
		if(path.find(countdown.window) != path.npos)
			countdown.refresh();
}

std::string LongClock(double seconds) { return WriteClock(seconds, true, "00"); }

std::string CounterClock(double seconds) { return WriteClock(seconds, true, "n0"); }

std::string PlainClock(double seconds) { return WriteClock(seconds, true, "0"); }

std::string DayClock(double seconds) { return WriteClock(seconds, false, "00"); }
