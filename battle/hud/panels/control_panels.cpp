// The panels by which the player starts, pauses and abandons a battle, and chooses its camera.

#include "battle/control/battle_info_ingame.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/hud/panels/ingame_normal_play_ui.h"
#include "battle/hud/panels/ingame_normal_ready_ui.h"
#include "battle/hud/panels/ingame_option_camera_ui.h"
#include "battle/hud/panels/ingame_pause_ui.h"
#include "core/kit/elements.h"
#include "core/kit/tween_ui.h"
#include "core/texts/texts.h"

COMPONENT(IngameNormalReadyUI, startCountDown)
HANDLERS(IngameNormalReadyUI, GameStart)
COMPONENT(IngameNormalPlayUI)
COMPONENT(IngamePauseUI)
COMPONENT(IngameOptionCameraUI)
HANDLERS(IngameOptionCameraUI, PanningCameraMode, CommandCameraMode, AutomationCameraMode)

namespace {

// Both are white, so lighting or dimming a mode button changes its icon's opacity and not its hue.
constexpr Color kLit{1, 1, 1, 1}, kDim{1, 1, 1, 0.25f};

// Some exercises have no enemy fleet to beat.
void ShowScore(const Obj &root, std::string_view path, const Ref<LegionUnitGroupInfo> &group)
{
	// A missing group hides the element and leaves its text untouched; the group is read only
	// behind the check below.
	Show(root, path, group != nullptr);
	if(group)
		SetText(root, path, Format(group->GetTotalBattleScore(), "n0"));
}

// Empty where the layout's own title serves.
std::string TitleOf(const BattleInfo_Ingame &battle)
{
	switch(battle.BattleType) {
	case BattleType::BattleFront: {
		// A copy is altered, so the level status keeps its own text: a stage "3_2" is shown as
		// "3-2".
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
	// A group without input steps towards hidden whatever the other does; one with input waits
	// until the other's alpha is exactly 0. As long as at most one of the two takes input, they
	// don't overlap while changing places.
	if(!group.ReceivesTouches() || other.GetAlpha() == 0)
		StepFade(group, group.ReceivesTouches());
}

} // namespace

// --- Ready

void IngameNormalReadyUI::Init()
{
	InitFrame();
	const Manager_Game &game = *Manager_Game::Instance();
	ShowScore(m_Root, "BattleScore/Ally", game.m_GroupInfo_AllyMain);
	ShowScore(m_Root, "BattleScore/Enemy", game.m_GroupInfo_EnemyMain);
	m_GameStart = m_Root->Find<CanvasGroup>("GameStart");
	// A Bermuda battle starts from within Init(), so the button's group has to be found before
	// this point: Start() may fade it.
	if(CurrentBattle().BattleType == BattleType::Bermuda)
		return GameStart();
	m_IsInit = true;
}

void IngameNormalReadyUI::Refresh()
{
	const bool isReady = CurrentSequence() == SequenceType::Ready;
	// Acts on a change of sequence alone. Without this check each call would begin the fade again
	// from its first value.
	if(isReady == m_Shown)
		return;
	m_Shown = isReady;
	Fade(*m_Group, isReady ? 0 : 1, isReady ? 1 : 0);
	SetInput(*m_Group, isReady);
}

void IngameNormalReadyUI::GameStart()
{
	Log("GameStart!!!");
	const BattleInfo_Ingame &battle = CurrentBattle();
	// The press is left to the dialog only if all three hold: it is that tutorial, its ready start
	// is not yet set, and a dialog director exists. If one fails, the battle starts from here.
	const bool awaitsDialog = battle.TutorialIndex == "Tutorial_000" && !battle.TutorialReadyStart && DialogDirector::Present();
	if(!awaitsDialog)
		StartRoutine(Start());
}

Routine IngameNormalReadyUI::Start()
{
	PlaySound();
	// With the countdown the routine gives the button time to fade before the battle is told to
	// start; without it the call follows straight away.
	if(startCountDown) {
		Fade(*m_GameStart, 1, 0);
		co_await Seconds(kHudFade);
	}
	Manager_UI_Ingame::Instance()->GameStart();
}

void IngameNormalReadyUI::Open(float)
{
	// The delay passed in is not used. A panel that already takes touches is left as it is.
	if(CurrentBattle().BattleType == BattleType::Bermuda)
		GameStart();
	else if(!m_Group->ReceivesTouches())
		SetShown(*m_Group, true);
}

void IngameNormalReadyUI::Close(float delayStack)
{
	if(!m_Group->ReceivesTouches())
		return;
	// Input goes first, so the start button can't be pressed during the delay, and a second
	// Close() returns at the check above instead of fading again.
	SetInput(*m_Group, false);
	Fade(*m_Group, 1, 0, delayStack);
}

// --- Play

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
	// Input is set from the sequence on each call, so what Play() was given from elsewhere lasts
	// only until the next Refresh().
	Play(isFought);
	StepFade(*m_Group, isFought);
}

// --- Pause

void IngamePauseUI::Init()
{
	InitFrame();
	if(std::string title = TitleOf(CurrentBattle()); !title.empty())
		SetText(m_Root, "Stage", std::move(title));
	m_Pause = m_Root->Find<CanvasGroup>("Pause");
	m_AbandonMission = m_Root->Find<CanvasGroup>("AbandonMission");
	// Both inner groups begin hidden; Pause() gives the menu its input and Refresh() then fades it
	// in.
	SetShown(*m_Pause, false);
	SetShown(*m_AbandonMission, false);
	m_IsAvailable = !IsTutorialStage();
	m_IsInit = true;
}

// Where the panel never shows it must not take touches either.
void IngamePauseUI::Pause(bool isOpen)
{
	PlaySound();
	// Only the outer group depends on m_IsAvailable. Taking input from the question brings the
	// panel back to the menu whenever it is opened again.
	SetInput(*m_Group, isOpen && m_IsAvailable);
	SetInput(*m_Pause, isOpen);
	SetInput(*m_AbandonMission, false);
}

void IngamePauseUI::AbandonMission()
{
	PlaySound();
	SetInput(*m_Pause, false);
	SetInput(*m_AbandonMission, true);
}

void IngamePauseUI::Refresh()
{
	// The manager's pause state decides, so input given by Pause() doesn't outlast the next call
	// unless the battle is paused there too.
	const bool isOpen = m_IsAvailable && CurrentSequence() == SequenceType::Play && Manager_Game::Instance()->m_GamePauseState;
	SetInput(*m_Group, isOpen);
	StepFade(*m_Group, isOpen);
	// Once closed, the inner groups keep their alpha and the panel fades out as it stands.
	if(!isOpen)
		return;
	// After AbandonMission() the first call lowers the menu's alpha and the second holds the
	// question back until that alpha is 0. On the way back to the menu, the roles are reversed.
	CrossFade(*m_Pause, *m_AbandonMission);
	CrossFade(*m_AbandonMission, *m_Pause);
}

// --- The camera's modes

void IngameOptionCameraUI::Init()
{
	InitFrame();
	for(ModeButton &button : m_Buttons) {
		// Elements are found by the mode's enumerator name, so the layout has to use the same
		// names.
		const Obj element = m_Root->Find(EnumName(button.m_Type));
		button.m_Icon = element->Find<Image>("Icon");
		const bool isChosen = BattleCamera().CamModePlayTypeCheck(button.m_Type);
		button.m_Active = !isChosen; // so that every icon takes its colour now
		Light(button, isChosen);
		if(IsTutorialStage()) {
			element->Get<Image>()->SetTouchable(false);
			element->SetActive(button.m_Type == CamModePlayType::Panning);
		}
	}
	m_IsInit = true;
}

void IngameOptionCameraUI::Refresh() { SetShown(*m_Group, CurrentSequence() == SequenceType::Play); }

void IngameOptionCameraUI::Choose(CamModePlayType type)
{
	PlaySound();
	BattleCamera().SetCamModePlayType(type, true);
	// The camera is asked what it did. If it took the mode, that button lights and the other two
	// go dark; if not, the pressed button alone is darkened.
	const bool isTaken = BattleCamera().CamModePlayTypeCheck(type);
	for(ModeButton &button : m_Buttons)
		if(isTaken || button.m_Type == type)
			Light(button, isTaken && button.m_Type == type);
}

void IngameOptionCameraUI::ExploreCameraMode()
{
	PlaySound();
	// While the camera follows a ship every button goes dark; otherwise the button of its present
	// mode lights and the others are left alone.
	const bool follows = BattleCamera().CamModePlayTypeCheck(CamModePlayType::Explore);
	for(ModeButton &button : m_Buttons)
		if(follows || BattleCamera().CamModePlayTypeCheck(button.m_Type))
			Light(button, !follows);
}

void IngameOptionCameraUI::Light(ModeButton &button, bool on)
{
	// The exchange stores the new state and returns the old one, so a button already in that state
	// starts no tween.
	if(std::exchange(button.m_Active, on) != on)
		HudTweens().SetTweenColor(button.m_Icon, true, on ? kDim : kLit, on ? kLit : kDim, 0, kHudFade);
}
