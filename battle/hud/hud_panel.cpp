/*
 * Gives the battle's panels their common frame, the ways to fade a group or switch its input, and
 * short paths to the running battle. InitFrame leaves m_IsInit alone: a panel sets it when its own
 * Init is done, and until then OnStep does not call Refresh.
 */
#include "battle/hud/hud_panel.h"

#include "battle/control/battle_info_ingame.h"
#include "battle/control/manager_game.h"
#include "battle/hud/manager_ui_ingame.h"
#include "core/kit/tween_ui.h"

void HudPanel::HideUI(bool isHide) { Get<Canvas>()->SetEnabled(!isHide); }

void HudPanel::OnStep()
{
	if(m_IsInit)
		Refresh();
}

void HudPanel::InitFrame(float alpha)
{
	m_Root = GetObject().GetChild(0);
	m_Group = m_Root->Get<CanvasGroup>();
	m_Group->SetAlpha(alpha);
	SetInput(*m_Group, false);
}

void SetInput(CanvasGroup &group, bool takes) { group.SetReceivesTouches(takes); }

void SetShown(CanvasGroup &group, bool shown)
{
	group.SetAlpha(shown ? 1 : 0);
	SetInput(group, shown);
}

// A fade that has to wait leaves the alpha alone meanwhile: another one may be under way.
void Fade(CanvasGroup &group, float from, float to, float delay)
{
	HudTweens().SetTweenAlpha(Handle<CanvasGroup>(&group), delay == 0, from, to, delay, kHudFade);
}

void StepFade(CanvasGroup &group, bool shown)
{
	// In a frame of 0.03 s the alpha moves by 0.2, so a full fade takes five frames. Turned round
	// halfway, it goes on from where it is.
	group.SetAlpha(MoveTowards(group.GetAlpha(), shown ? 1 : 0, World::Get().Clock.RealDelta() / kHudFade));
}

SequenceType CurrentSequence()
{
	const Manager_Game *game = Manager_Game::Instance();
	return game ? game->m_GameSequence : SequenceType::Result;
}

// CurrentSequence copes with a missing game, but this one and the next two need Manager_Game to be
// there.
const BattleInfo_Ingame &CurrentBattle() { return Manager_Game::Instance()->BattleInfo(); }
UtilControl_Camera &BattleCamera() { return *Manager_Game::Instance()->m_CamControl; }
bool IsTutorialStage() { return CurrentBattle().IsFirstTutorialFront(); }
TweenUI &HudTweens() { return *Manager_UI_Ingame::Instance()->m_TweenUI; }

void LogButton(const char *handler)
{
	if(Manager_Game::Instance()->m_EditControl.m_IsButtonDebug)
		Log(handler);
}
