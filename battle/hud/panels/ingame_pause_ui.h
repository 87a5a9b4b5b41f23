#pragma once
// The paused battle: its title over either the menu or the question whether to abandon it. The
// one that is left fades out before the other fades in.

#include "battle/hud/hud_panel.h"

class IngamePauseUI : public HudPanel {
public:
	void Init();
	void Pause(bool isOpen);
	void AbandonMission();

private:
	void Refresh() override;

	Handle<CanvasGroup> m_Pause, m_AbandonMission;
	bool m_IsAvailable = true;
};
