#pragma once
// A strip that grows across the screen with a message and fades a second later. The same message
// is not repeated while it shows; another one takes its place at once.

#include "battle/hud/hud_panel.h"
#include "engine/ui/text.h"

class IngameErrorAlarmUI : public HudPanel {
public:
	void Init();
	void SetErrorAlarm(const std::string &index); // a text's key

private:
	Handle<Image> m_Background;
	Handle<Text> m_Description;
	Vec2 m_EndSize{0};
	std::string m_LastIndex;
	float m_Time = 0; // game time until which that message is not shown again
};
