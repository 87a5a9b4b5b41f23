#pragma once
// What runs every frame while a window is open: countdowns, mostly. The window is meant by a
// text that the window path contains.

#include "core/game.h"

class WindowClock {
public:
	WindowClock(const char *window, void (*refresh)());
	static void RefreshAll(std::string_view path);
};

// --- How times left are written. Nothing is shown below zero.
std::string LongClock(double seconds);    // 26:05:09
std::string CounterClock(double seconds); // 1,026:05:09
std::string PlainClock(double seconds);   // 6:05:09
std::string DayClock(double seconds);     // the hours without whole days
