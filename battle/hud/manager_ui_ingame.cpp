#include "battle/hud/manager_ui_ingame.h"

#include "backend/manager_playfab.h"
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_input.h"
#include "battle/hud/follow/ingame_follow_control_ui.h"
#include "battle/hud/panels/ingame_error_alarm_ui.h"
#include "battle/hud/panels/ingame_fade_ui.h"
#include "battle/hud/panels/ingame_normal_play_ui.h"
#include "battle/hud/panels/ingame_normal_ready_ui.h"
#include "battle/hud/panels/ingame_option_camera_ui.h"
#include "battle/hud/panels/ingame_pause_ui.h"
#include "battle/hud/panels/ingame_progress_ui.h"
#include "battle/hud/panels/ingame_resolution_ui.h"
#include "battle/hud/results/ingame_normal_result_ui.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/kit/elements.h"
#include "core/kit/tween_ui.h"
#include "core/texts/text_components.h"
#include "engine/input/input.h"

COMPONENT(Manager_UI_Ingame, m_TweenUI, m_ResolutionUI, m_FollowControlUI, m_NormalReadyUI, m_NormalPlayUI, m_NormalResultUI,
          m_PauseUI, m_ErrorAlarmUI, m_FadeUI, m_OptionCameraUI, m_ProgressUI)
HANDLERS(Manager_UI_Ingame, HideUI, GamePause, GameResume, OpenPause, OpenAbandonMission, SelectAbandonMission)

namespace {

// The tap that hides the interface must not count as the drag that brings it back.
constexpr float kHideGrace = 0.1f;

// Sets a text at twice its size and shows it at half scale, which leaves best fit finer steps to choose from.
void DoubleText(Text &text)
{
	Object &object = text.GetObject();
	const int size = text.GetFontSize() * 2;
	text.SetFontSize(size);
	text.Layout().SetSize(text.Layout().GetSize() * 2.f);
	object.SetLocalScale(object.GetLocalScale() * 0.5f);
	for(const Obj &child : object.Children())
		child->SetLocalScale(child->GetLocalScale() * 2.f);

	if(text.OverflowsAcross() || text.OverflowsDown())
		text.SetBestFit(false);
	else if(text.HasBestFit())
		text.SetBestFit(size / 3, size);
}

const char *IconName(MainCategory category)
{
	using enum MainCategory;
	switch(category) {
	case CV:
		return "UI_Icon_ShipType_CV";
	case BB:
		return "UI_Icon_ShipType_BB";
	case CL:
		return "UI_Icon_ShipType_CL";
	case DD:
		return "UI_Icon_ShipType_DD";
	case SS:
		return "UI_Icon_ShipType_SS";
	case TV:
	case AT:
	case CG:
	case FT:
		return "UI_Icon_ShipType_Battle";
	case TA:
	case OA:
	case AF:
		return "UI_Icon_ShipType_Target";
	case F:
		return "Icon_Aircraft_Ingame_FA";
	case TB:
		return "Icon_Aircraft_Ingame_TB";
	case DB:
	case FB:
	case SC:
	case AGR:
		return "Icon_Aircraft_Ingame_DB";
	case Other:
		break;
	}
	return nullptr;
}

const char *IconName(DamageType type)
{
	switch(type) {
	case DamageType::Gun:
		return "Icon_ShipStat_Gun";
	case DamageType::Torpedo:
		return "Icon_ShipStat_Torpedo";
	case DamageType::Flood:
		return "UI_Icon_Debuff_Flooding";
	case DamageType::Fire:
		return "UI_Icon_Debuff_Fire";
	case DamageType::DepthCharge:
		return "Icon_ShipStat_DepthCharge";
	case DamageType::Aircraft:
		return "Icon_ShipStat_AA";
	}
	return nullptr;
}

Sprite FindIcon(const char *name) { return name ? FindSprite("ui_general", name) : nullptr; }

} // namespace

void Manager_UI_Ingame::OnCreated()
{
	SetInstance(this);
	Announce(this);
	StartRoutine(Init());
}

Routine Manager_UI_Ingame::Init()
{
	co_await NextFrame();
	co_await Until([] { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->m_LoginSequenceComplete; });
	Orvendale::FontChange(GetHost());
	for(const Handle<Text> &text : GetObject().GetAllBelow<Text>())
		DoubleText(*text);

	co_await NextFrame();
	co_await Until([] { return Manager_Game::Instance() && Manager_Game::Instance()->m_IsInit; });
	InitPanels();
	m_IsInit = true;
}

void Manager_UI_Ingame::InitPanels()
{
	m_FadeUI->Init();
	m_FollowControlUI->Init();
	m_NormalReadyUI->Init(); // a Bermuda battle is under way from here on
	m_NormalPlayUI->Init();
	m_NormalResultUI->Init();
	m_OptionCameraUI->Init();
	m_ProgressUI->Init();
	m_PauseUI->Init();
	m_ErrorAlarmUI->Init();
}

void Manager_UI_Ingame::OnStep()
{
	const Manager_Game *game = Manager_Game::Instance();
	if(!m_IsInit || !game)
		return;
	// A hidden interface comes back at a drag, and by itself when the battle stands still and waits for an answer.
	const bool isCalled = hideDelay < GameTime() && game->m_InputControl->m_InputPoint != kZero;
	const bool waits = game->m_GamePauseState || game->m_GameSequence == SequenceType::Result;
	if(game->m_EditControl.m_IsHidePlayUI && (isCalled || waits)) {
		game->m_InputControl->SpendGesture(); // the click that calls it back sends no ship anywhere
		HideUI(false);
	}
	if(!input::KeyDown(Key::Escape) || game->m_GameSequence != SequenceType::Play)
		return;
	if(!game->m_GamePauseState)
		GamePause();
	else if(!Manager_Playfab::Instance()->CoversScreen()) // or the battle would go on unseen
		GameResume();
}

void Manager_UI_Ingame::HideUI(bool isHide)
{
	PlaySound();
	if(isHide)
		hideDelay = GameTime() + kHideGrace;
	Manager_Game::Instance()->m_EditControl.m_IsHidePlayUI = isHide;
	for(const Handle<HudPanel> &panel : GetObject().GetAllBelow<HudPanel>())
		panel->HideUI(isHide);
}

void Manager_UI_Ingame::Darken() { m_FadeUI->FadeIn(0); }
void Manager_UI_Ingame::ShowCameraMode(CamModePlayType type) { m_OptionCameraUI->ShowMode(type); }

void Manager_UI_Ingame::ShowDamage(const UnitControl &hurt, int damage, bool hitBelt, bool nearMiss, PierceStatus pierceStatus,
                                   bool moduleHit)
{
	m_FollowControlUI->SetDamage(&hurt, damage, hitBelt, nearMiss, pierceStatus, moduleHit);
}

Vec3 Manager_UI_Ingame::GetScreenInputLocalPos(Vec3 pixels) const { return m_ResolutionUI->GetScreenInputLocalPos(pixels); }

// Only from Ready: a second press during the start button's fade would end the battle without a result.
void Manager_UI_Ingame::GameStart()
{
	if(CurrentSequence() != SequenceType::Ready)
		return;
	Manager_Game::Instance()->GamePauseControl(false);
	Manager_Game::Instance()->PlaySequence();
}

void Manager_UI_Ingame::GamePause()
{
	Manager_Game::Instance()->GamePauseControl(true);
	OpenPause();
}

void Manager_UI_Ingame::GameResume()
{
	Manager_Game::Instance()->GamePauseControl(false);
	ClosePause();
}

void Manager_UI_Ingame::OpenPause() { m_PauseUI->Pause(true); }
void Manager_UI_Ingame::ClosePause() { m_PauseUI->Pause(false); }
void Manager_UI_Ingame::OpenAbandonMission() { m_PauseUI->AbandonMission(); }
void Manager_UI_Ingame::OpenResult() { m_NormalResultUI->Open(0); }

// The controller's next look at the objective ends the battle.
void Manager_UI_Ingame::SelectAbandonMission()
{
	Manager_Game &game = *Manager_Game::Instance();
	game.SetAbandonCheck(true);
	if(game.m_GamePauseState)
		GameResume();
}

// Whom the level sends somewhere is a convoy. The player's own keep their icons, also when they have sunk.
Sprite Manager_UI_Ingame::GetShipCategoryIcon(const UnitControl &unit)
{
	const bool isConvoy = unit.UnitType == UnitType::Ship && !unit.UC_Ship->m_LegionGroupInfo->m_GroupInfo->Controlable &&
	                      unit.GetObjectiveType() == StageLevel_ObjectiveType::TargetPointCount;
	return GetShipCategoryIcon(isConvoy ? MainCategory::TV : unit.m_MainCategory);
}

Sprite Manager_UI_Ingame::GetShipCategoryIcon(MainCategory category) { return FindIcon(IconName(category)); }
Sprite Manager_UI_Ingame::GetDamageTypeIcon(DamageType type) { return FindIcon(IconName(type)); }
