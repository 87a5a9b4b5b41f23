#pragma once
// Red dots that the lobby home shows for a screen: each screen that has some announces what
// sets them, and they follow whenever the home sets its own.

class LobbyDots {
public:
	explicit LobbyDots(void (*refresh)());
	static void RefreshAll();
};

// The mailbox's alone, after mail has come or gone.
void ShowMailDot();
