#pragma once
// The three buttons for the camera's modes. The lit one is the mode that the camera reports, so
// none is lit while it follows a ship. The camera calls back here when that ship changes, also
// from inside a button's own handler.

#include <array>

#include "battle/hud/hud_panel.h"
#include "engine/ui/graphic.h"

class IngameOptionCameraUI : public HudPanel {
public:
	void Init();

	void PanningCameraMode() { Choose(CamModePlayType::Panning); }
	void CommandCameraMode() { Choose(CamModePlayType::Command); }
	void AutomationCameraMode() { Choose(CamModePlayType::Automation); }
	void ExploreCameraMode(); // only shows how the camera stands
	void ShowMode(CamModePlayType type);

private:
	struct ModeButton {
		CamModePlayType m_Type;
		Handle<Image> m_Icon = {};
		bool m_Active = false;
	};

	void Refresh() override;
	void Choose(CamModePlayType type);
	void Light(ModeButton &button, bool on);

	std::array<ModeButton, 3> m_Buttons{{{CamModePlayType::Panning}, {CamModePlayType::Command}, {CamModePlayType::Automation}}};
};
