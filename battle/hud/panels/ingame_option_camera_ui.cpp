/*
 * Passes a chosen mode to the battle camera and lights buttons by what the camera then reports.
 * Choose() changes the mode, while ExploreCameraMode() only reads it; both go through Light(),
 * which skips a button already in the wanted state. ShowMode() picks between the two.
 */
#include "battle/hud/panels/ingame_option_camera_ui.h"

#include "battle/control/util_control_camera.h"
#include "core/kit/elements.h"
#include "core/kit/tween_ui.h"
#include "engine/ui/controls.h"

COMPONENT(IngameOptionCameraUI)
HANDLERS(IngameOptionCameraUI, PanningCameraMode, CommandCameraMode, AutomationCameraMode)

namespace {

constexpr Color kLit{1, 1, 1, 1}, kDim{1, 1, 1, 0.25f};

} // namespace

void IngameOptionCameraUI::Init()
{
	InitFrame();
	for(ModeButton &button : m_Buttons) {
		const Obj element = m_Root->Find(EnumName(button.m_Type));
		button.m_Icon = element->Find<Image>("Icon");
		const bool isChosen = BattleCamera().CamModePlayTypeCheck(button.m_Type);
		button.m_Active = !isChosen; // so that every icon takes its colour now
		Light(button, isChosen);
		if(IsTutorialStage()) {
			element->Get<Button>()->SetEnabled(false); // its plate still keeps taps from the sea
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
	// Asking after the change matters because the camera may not have taken the mode; then the
	// other buttons keep their state.
	const bool isTaken = BattleCamera().CamModePlayTypeCheck(type);
	for(ModeButton &button : m_Buttons)
		if(isTaken || button.m_Type == type)
			Light(button, isTaken && button.m_Type == type);
}

void IngameOptionCameraUI::ExploreCameraMode()
{
	PlaySound();
	const bool follows = BattleCamera().CamModePlayTypeCheck(CamModePlayType::Explore);
	for(ModeButton &button : m_Buttons)
		if(follows || BattleCamera().CamModePlayTypeCheck(button.m_Type))
			Light(button, !follows);
}

void IngameOptionCameraUI::ShowMode(CamModePlayType type)
{
	// Explore has no button of its own, so it goes to the method that darkens all three while the
	// camera follows.
	if(type == CamModePlayType::Explore)
		ExploreCameraMode();
	else
		Choose(type);
}

void IngameOptionCameraUI::Light(ModeButton &button, bool on)
{
	if(std::exchange(button.m_Active, on) != on)
		HudTweens().SetTweenColor(button.m_Icon, true, on ? kDim : kLit, on ? kLit : kDim, 0, kHudFade);
}
