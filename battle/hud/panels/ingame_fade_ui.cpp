/*
 * Fades a cover in or out through one delayed routine, which switches touch input as the fade
 * begins, not when it ends.
 */
#include "battle/hud/panels/ingame_fade_ui.h"

COMPONENT(IngameFadeUI)

void IngameFadeUI::Init()
{
	InitFrame();
	m_IsInit = true;
}

void IngameFadeUI::FadeIn(float delay) { StartRoutine(Cover(true, delay)); }
void IngameFadeUI::FadeOut(float delay) { StartRoutine(Cover(false, delay)); }

Routine IngameFadeUI::Cover(bool covers, float delay)
{
	co_await RealSeconds(delay);
	Fade(*m_Group, covers ? 0 : 1, covers ? 1 : 0);
	SetInput(*m_Group, covers);
}
