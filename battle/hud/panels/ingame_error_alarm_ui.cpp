/*
 * Shows one message at a time on a strip, driven wholly by tweens that SetErrorAlarm() starts.
 * Init() must run first, since it finds the image and the text, makes both transparent and keeps
 * the strip's full size as the target for growing. The last key and a time limit decide whether a
 * call is a repeat.
 */
#include "battle/hud/panels/ingame_error_alarm_ui.h"

#include "battle/units/battle_space.h"
#include "core/kit/tween_ui.h"
#include "core/texts/texts.h"

COMPONENT(IngameErrorAlarmUI)
HANDLERS(IngameErrorAlarmUI, SetErrorAlarm)

void IngameErrorAlarmUI::Init()
{
	InitFrame(1);
	const Obj bar = m_Root->Find("ErrorAlarm");
	m_Background = bar->Get<Image>();
	m_Description = bar->GetChild(0)->Get<Text>();
	m_Background->SetColor(m_Background->GetColor().WithAlpha(0));
	m_Description->SetColor(m_Description->GetColor().WithAlpha(0));
	m_EndSize = bar->Layout()->GetSize();
	m_IsInit = true;
}

void IngameErrorAlarmUI::SetErrorAlarm(const std::string &index)
{
	constexpr float kShown = 1; // seconds until it begins to fade
	// A message set at game time 10 blocks its own key up to and including 11 + kHudFade; a
	// different key passes at once.
	if(index == m_LastIndex && m_Time >= GameTime())
		return;
	m_LastIndex = index;
	m_Time = GameTime() + kShown + kHudFade;
	m_Description->SetText(LocalizationText(index));

	TweenUI &tweens = HudTweens();
	tweens.SetTweenSize(m_Background->GetHost(), true, Vec2(0, m_EndSize.y), m_EndSize, 0, kHudFade);
	tweens.SetTweenAlpha(m_Background, true, 0, 1, 0, kHudFade);
	tweens.SetTweenAlpha(m_Description, true, 0, 1, kHudFade, kHudFade / 2);
	tweens.SetTweenAlpha(m_Background, false, 1, 0, kShown, kHudFade);
	tweens.SetTweenAlpha(m_Description, false, 1, 0, kShown, kHudFade);
}
