/*
 * Keeps the play buttons in step with the battle's sequence: input switches at once, while the
 * alpha follows in steps. Tutorial stages hide both elements.
 */
#include "battle/hud/panels/ingame_normal_play_ui.h"

#include "core/kit/elements.h"

COMPONENT(IngameNormalPlayUI)

void IngameNormalPlayUI::Init()
{
	InitFrame();
	Show(m_Root, "HideUI", !IsTutorialStage());
	Show(m_Root, "Pause", !IsTutorialStage());
	m_IsInit = true;
}

void IngameNormalPlayUI::Play(bool isOpen) { SetInput(*m_Group, isOpen); }

void IngameNormalPlayUI::Refresh()
{
	const bool isFought = CurrentSequence() == SequenceType::Play;
	Play(isFought);
	StepFade(*m_Group, isFought);
}
