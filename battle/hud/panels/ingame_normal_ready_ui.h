#pragma once
// Before the battle: both sides' battle scores and the button that starts it. A Bermuda battle
// doesn't wait, and the first tutorial battle starts only through its dialog.

#include "battle/hud/hud_panel.h"

class IngameNormalReadyUI : public HudPanel {
public:
	bool startCountDown = false; // the button fades before the battle starts

	void Init();
	void GameStart();
	void Open(float delayStack);
	void Close(float delayStack);

private:
	void Refresh() override;
	Routine Start();

	Handle<CanvasGroup> m_GameStart;
	bool m_Shown = false;
};
