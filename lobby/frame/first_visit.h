#pragma once
// A screen's own tutorial, for the player who comes to it for the first time. The screen only names it; whoever
// plays tutorials announces how one is started. Without anybody, nothing happens.

#include <string>

class FirstVisit {
public:
	explicit FirstVisit(void (*start)(const std::string &tutorial));

	// Unless it was completed, or the lobby's tutorials are switched off.
	static void Tutorial(const std::string &index);
};
