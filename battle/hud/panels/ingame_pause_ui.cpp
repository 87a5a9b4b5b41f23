/*
 * Runs the pause panel as an outer group holding two inner ones, the menu and the question about
 * abandoning. Pause() and AbandonMission() only move touch input between them, and Refresh() turns
 * that input into fading. The outer group follows the manager's pause state during play and stays
 * closed in tutorial stages.
 */
#include "battle/hud/panels/ingame_pause_ui.h"

#include "battle/control/battle_info_ingame.h"
#include "battle/control/manager_game.h"
#include "core/kit/elements.h"
#include "core/texts/texts.h"

COMPONENT(IngamePauseUI)

namespace {

// Empty where the layout's own title serves.
std::string TitleOf(const BattleInfo_Ingame &battle)
{
	switch(battle.BattleType) {
	case BattleType::BattleFront: {
		std::string stage = battle.LevelStatus->Stage;
		std::ranges::replace(stage, '_', '-');
		return LocalizationText("UI_Menu_Departure_Frontline_Title", stage);
	}
	case BattleType::Daily01:
		return LocalizationText("Tutorial_PopUp_Category_05");
	case BattleType::Daily02:
		return LocalizationText("Tutorial_PopUp_Category_07");
	case BattleType::Daily03:
		return LocalizationText("WarEffort_Strategy_Name_106");
	case BattleType::Bermuda:
		return LocalizationText("UI_Menu_Departure_BermudaTriangle");
	case BattleType::Escort:
		return LocalizationText("UI_Menu_Port_04_Convoys");
	case BattleType::PVP:
		return LocalizationText("PvP");
	default:
		return "";
	}
}

// Fades towards being shown while it takes input, but only once the other has gone.
void CrossFade(CanvasGroup &group, const CanvasGroup &other)
{
	if(!group.ReceivesTouches() || other.GetAlpha() == 0)
		StepFade(group, group.ReceivesTouches());
}

} // namespace

void IngamePauseUI::Init()
{
	InitFrame();
	// An empty title leaves the layout's text in place, which is what battle types without a case
	// get.
	if(std::string title = TitleOf(CurrentBattle()); !title.empty())
		SetText(m_Root, "Stage", std::move(title));
	m_Pause = m_Root->Find<CanvasGroup>("Pause");
	m_AbandonMission = m_Root->Find<CanvasGroup>("AbandonMission");
	SetShown(*m_Pause, false);
	SetShown(*m_AbandonMission, false);
	m_IsAvailable = !IsTutorialStage();
	m_IsInit = true;
}

// Where the panel never shows it must not take touches either.
void IngamePauseUI::Pause(bool isOpen)
{
	PlaySound();
	SetInput(*m_Group, isOpen && m_IsAvailable);
	SetInput(*m_Pause, isOpen);
	SetInput(*m_AbandonMission, false);
}

void IngamePauseUI::AbandonMission()
{
	PlaySound();
	// Input moves from the menu to the question in one go, so the two don't both take touches
	// while they change places.
	SetInput(*m_Pause, false);
	SetInput(*m_AbandonMission, true);
}

void IngamePauseUI::Refresh()
{
	const bool isOpen = m_IsAvailable && CurrentSequence() == SequenceType::Play && Manager_Game::Instance()->m_GamePauseState;
	SetInput(*m_Group, isOpen);
	StepFade(*m_Group, isOpen);
	if(!isOpen)
		return;
	// If the question was still visible when the panel closed, the menu waits on reopening until
	// it has faded out.
	CrossFade(*m_Pause, *m_AbandonMission);
	CrossFade(*m_AbandonMission, *m_Pause);
}
