#pragma once
// Red dots that the lobby home shows for a screen: each screen that has some announces what
// sets them, and they follow whenever the home sets its own. Those that light by themselves once a time is up are also
// set in each frame that the home is open.

class LobbyDots {
public:
	enum Change { WithRecords, WithTime };
	explicit LobbyDots(void (*refresh)(), Change change = WithRecords);
	static void RefreshAll();
	static void RefreshTimed();
};

// The mailbox's alone, after mail has come or gone.
void ShowMailDot();
