/*
 * Shows the result screen that fits the battle's type, then returns control to whatever started
 * the battle. Refresh() opens it once when the sequence reaches Result, and Open() can do so on
 * request; both lead to ShowScreen(). NormalEnd() hands back and covers the change with the fade
 * panel, and a Bermuda battle goes there directly.
 */
#include "battle/hud/results/ingame_normal_result_ui.h"

#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/manager_game.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/hud/panels/ingame_fade_ui.h"
#include "core/kit/elements.h"

COMPONENT(IngameNormalResultUI)
HANDLERS(IngameNormalResultUI, NormalEnd, PvpNext, SwitchInfoType, SwitchDetailInfoType)

namespace {

constexpr float kCoverTime = 1; // seconds in which whoever takes over can change the picture unseen

// The null is set before any constructor runs, so a FortressHandBack that is itself a global can't
// be overwritten by it. The last one constructed wins.
FortressHandBack::Call s_ToFortress = nullptr;

} // namespace

FortressHandBack::FortressHandBack(Call call) { s_ToFortress = call; }

void IngameNormalResultUI::Init()
{
	InitFrame();
	m_Standard.Init(m_Root->Find("Standard"));
	m_Daily.Init(m_Root->Find("Daily"));
	m_Escort.Init(m_Root->Find("Escort"));
	m_Pvp.Init(m_Root->Find("Pvp"));
	m_Pve.Init(m_Root->Find("Pve"));
	Result_StandardUI::ForgetEarlierGains();
	m_IsInit = true;
}

void IngameNormalResultUI::Refresh()
{
	// The manager is checked for null before the sequence is read, and m_Opened keeps later calls
	// from opening the panel again.
	if(m_Opened || !Manager_Game::Instance() || CurrentSequence() != SequenceType::Result)
		return;
	m_Opened = true;
	ShowScreen(0);
}

void IngameNormalResultUI::Open(float delayStack)
{
	// A placement battle skips the ranked screen and goes to the standard one.
	if(CurrentBattle().BattleType == BattleType::PVP && CurrentBattle().BattlePvp_Placement)
		viewPvp = true;
	ShowScreen(delayStack);
}

void IngameNormalResultUI::PvpNext()
{
	PlaySound();
	viewPvp = true;
	Open(0);
}

// A battle of no mode shows what the layout does. A Bermuda run goes on without a word.
void IngameNormalResultUI::ShowScreen(float delay)
{
	using enum BattleType;
	const BattleType type = CurrentBattle().BattleType;
	if(type != None) {
		m_Standard.SetData(type == BattleFront || (type == PVP && viewPvp));
		m_Daily.SetData(CurrentBattle().IsDaily());
		m_Escort.SetData(type == Escort);
		m_Pvp.SetData(type == PVP && !viewPvp);
		m_Pve.SetData(type == PVE);
	}
	if(type == Bermuda)
		return NormalEnd();
	// After PvpNext() the panel is already open, so the screens change without a new fade.
	if(m_Group->ReceivesTouches())
		return;
	SetInput(*m_Group, true);
	Fade(*m_Group, 0, 1, delay);
}

void IngameNormalResultUI::NormalEnd()
{
	HandBack();
	PlaySound();
	IngameFadeUI &cover = *Manager_UI_Ingame::Instance()->m_FadeUI;
	cover.FadeIn(0);
	// Both calls return at once: the cover starts closing now and starts clearing after one real
	// second.
	cover.FadeOut(kCoverTime);
	Fade(*m_Group, 1, 0);
	SetInput(*m_Group, false);
}

// The fortress map, a sortie and a Bermuda run decide themselves when the battle's scene is left.
void IngameNormalResultUI::HandBack()
{
	const BattleInfo_Ingame &battle = CurrentBattle();
	if(battle.BattleType == BattleType::PVE) {
		const Manager_Game &game = *Manager_Game::Instance();
		if(s_ToFortress)
			s_ToFortress(game.m_GroupInfo_AllyMain.get(), game.m_GroupInfo_EnemyMain.get());
		// A fortress battle ends here and reaches neither the sortie nor the loading manager.
		return;
	}
	if(SortieDirector *sortie = SortieDirector::Present())
		StartRoutine(sortie->BattleEnd(battle.ResultType == ObjectiveResultType::Success));
	if(battle.BattleType != BattleType::BattleFront && battle.BattleType != BattleType::Bermuda)
		Manager_UI_Loading::Instance()->SetLevelEnd(0);
}
