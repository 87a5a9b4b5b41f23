#pragma once
// While the camera follows a ship, a small timer stands on each of her turrets and torpedo
// mounts: how far its reload or its repair is, and the seconds left.

#include "battle/hud/follow/follow_widget.h"
#include "engine/ui/text.h"

struct ModuleStatus;

class IngameFollowConditionUI : public FollowWidget {
public:
	Color m_Color_Live, m_Color_Broken;
	std::string m_Icon_MainGun, m_Icon_Torpedo; // "bundle/name"

	void Init();

private:
	struct ModuleUI {
		Handle<CanvasGroup> m_Group;
		Handle<Image> m_Lim, m_Icon;
		Handle<Text> m_Timer;
		int time = -1; // as written
	};

	void Follow() override;
	void ShowModule(ModuleUI &timer, const ModuleStatus &module) const;

	std::vector<ModuleUI> m_Module;
	Sprite m_GunIcon = nullptr, m_TorpedoIcon = nullptr;
};
