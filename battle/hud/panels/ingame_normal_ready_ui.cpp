/*
 * Shows the scores before a battle and leads from the button to the battle's start. GameStart()
 * decides whether a dialog has to come first, then runs Start(), which may wait for a fade before
 * it calls the interface manager. Refresh() shows and hides the panel as the sequence enters and
 * leaves Ready, while Open() and Close() do so on request and judge by the touch input.
 */
#include "battle/hud/panels/ingame_normal_ready_ui.h"

#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/hud/manager_ui_ingame.h"
#include "core/kit/elements.h"
#include "engine/data/format.h"

COMPONENT(IngameNormalReadyUI, startCountDown)
HANDLERS(IngameNormalReadyUI, GameStart)

namespace {

// Some exercises have no enemy fleet to beat.
void ShowScore(const Obj &root, std::string_view path, const Ref<LegionUnitGroupInfo> &group)
{
	Show(root, path, group != nullptr);
	if(group)
		SetText(root, path, Format(group->GetTotalBattleScore(), "n0"));
}

} // namespace

void IngameNormalReadyUI::Init()
{
	InitFrame();
	const Manager_Game &game = *Manager_Game::Instance();
	ShowScore(m_Root, "BattleScore/Ally", game.m_GroupInfo_AllyMain);
	ShowScore(m_Root, "BattleScore/Enemy", game.m_GroupInfo_EnemyMain);
	m_GameStart = m_Root->Find<CanvasGroup>("GameStart");
	// This path goes straight to the start and leaves m_IsInit unset here.
	if(CurrentBattle().BattleType == BattleType::Bermuda)
		return GameStart();
	m_IsInit = true;
}

void IngameNormalReadyUI::Refresh()
{
	const bool isReady = CurrentSequence() == SequenceType::Ready;
	if(isReady == m_Shown)
		return;
	// m_Shown starts as false, so the first Refresh() in the Ready sequence fades the panel in,
	// and later ones in that sequence do nothing.
	m_Shown = isReady;
	Fade(*m_Group, isReady ? 0 : 1, isReady ? 1 : 0);
	SetInput(*m_Group, isReady);
}

void IngameNormalReadyUI::GameStart()
{
	Log("GameStart!!!");
	const BattleInfo_Ingame &battle = CurrentBattle();
	const bool awaitsDialog = battle.TutorialIndex == "Tutorial_000" && !battle.TutorialReadyStart && DialogDirector::Present();
	if(!awaitsDialog)
		StartRoutine(Start());
}

Routine IngameNormalReadyUI::Start()
{
	PlaySound();
	if(startCountDown) {
		Fade(*m_GameStart, 1, 0);
		co_await Seconds(kHudFade);
	}
	Manager_UI_Ingame::Instance()->GameStart();
}

void IngameNormalReadyUI::Open(float)
{
	if(CurrentBattle().BattleType == BattleType::Bermuda)
		GameStart();
	else if(!m_Group->ReceivesTouches())
		SetShown(*m_Group, true);
}

void IngameNormalReadyUI::Close(float delayStack)
{
	if(!m_Group->ReceivesTouches())
		return;
	SetInput(*m_Group, false);
	Fade(*m_Group, 1, 0, delayStack);
}
