// What lies over the whole battle: the canvas itself, the error strip and the cover.

#include "battle/hud/panels/ingame_error_alarm_ui.h"
#include "battle/hud/panels/ingame_fade_ui.h"
#include "battle/hud/panels/ingame_resolution_ui.h"
#include "battle/units/battle_space.h"
#include "core/kit/tween_ui.h"
#include "core/texts/texts.h"

// Marks the elements that are drawn as lines from one thing to another.
class UILine : public Component {};

COMPONENT(UILine)
COMPONENT(IngameResolutionUI)
COMPONENT(IngameErrorAlarmUI)
HANDLERS(IngameErrorAlarmUI, SetErrorAlarm)
COMPONENT(IngameFadeUI)

Vec3 IngameResolutionUI::GetScale() const { return GetObject().GetLocalScale(); }
// The size is in the canvas's own units; GetScreenCenterWorldPos() halves it and multiplies by the
// scale to get pixels.
Vec2 IngameResolutionUI::GetResolution() const { return GetObject().Layout()->GetSize(); }

// --- The error strip

void IngameErrorAlarmUI::Init()
{
	InitFrame(1);
	const Obj bar = m_Root->Find("ErrorAlarm");
	m_Background = bar->Get<Image>();
	m_Description = bar->GetChild(0)->Get<Text>();
	// Only the alpha is replaced, so the colours of the layout remain for the tweens to bring up.
	m_Background->SetColor(m_Background->GetColor().WithAlpha(0));
	m_Description->SetColor(m_Description->GetColor().WithAlpha(0));
	// The full size has to be kept before the first message, because each message starts the strip
	// again from zero width.
	m_EndSize = bar->Layout()->GetSize();
	m_IsInit = true;
}

void IngameErrorAlarmUI::SetErrorAlarm(const std::string &index)
{
	constexpr float kShown = 1; // seconds until it begins to fade
	// Both the key and the time must match for a call to be dropped. After a second message the
	// first may show again at once, since only the latest key is remembered.
	if(index == m_LastIndex && m_Time >= GameTime())
		return;
	m_LastIndex = index;
	m_Time = GameTime() + kShown + kHudFade;
	m_Description->SetText(LocalizationText(index));

	TweenUI &tweens = HudTweens();
	tweens.SetTweenSize(m_Background->GetHost(), true, Vec2(0, m_EndSize.y), m_EndSize, 0, kHudFade);
	tweens.SetTweenAlpha(m_Background, true, 0, 1, 0, kHudFade);
	// The text waits until the strip has had its time to grow, then appears in half that time.
	tweens.SetTweenAlpha(m_Description, true, 0, 1, kHudFade, kHudFade / 2);
	tweens.SetTweenAlpha(m_Background, false, 1, 0, kShown, kHudFade);
	tweens.SetTweenAlpha(m_Description, false, 1, 0, kShown, kHudFade);
}

// --- The cover

void IngameFadeUI::Init()
{
	InitFrame();
	m_IsInit = true;
}

void IngameFadeUI::FadeIn(float delay) { StartRoutine(Cover(true, delay)); }
void IngameFadeUI::FadeOut(float delay) { StartRoutine(Cover(false, delay)); }

Routine IngameFadeUI::Cover(bool covers, float delay)
{
	// The wait counts real seconds, so it doesn't hang on game time. Until it is over neither
	// alpha nor input changes, and two calls with different delays can run side by side.
	co_await RealSeconds(delay);
	Fade(*m_Group, covers ? 0 : 1, covers ? 1 : 0);
	SetInput(*m_Group, covers);
}
