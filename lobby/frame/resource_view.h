#pragma once
// Counters outside the top bar that show the player's resources too: each screen that has
// some announces what draws them, and they follow every redraw of the bar.

class ResourceView {
public:
	explicit ResourceView(void (*refresh)());
	static void RefreshAll();
};
