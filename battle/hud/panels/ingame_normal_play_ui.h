#pragma once
// The buttons that pause the battle and hide its interface, shown while it is fought.

#include "battle/hud/hud_panel.h"

class IngameNormalPlayUI : public HudPanel {
public:
	void Init();
	void Play(bool isOpen);

private:
	void Refresh() override;
};
