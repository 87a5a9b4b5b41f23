#pragma once
// A cover over the whole battle, for leaving it. While it is up it takes every touch.

#include "battle/hud/hud_panel.h"

class IngameFadeUI : public HudPanel {
public:
	void Init();
	// To opaque and to clear, after that many real seconds.
	void FadeIn(float delay);
	void FadeOut(float delay);

private:
	Routine Cover(bool covers, float delay);
};
