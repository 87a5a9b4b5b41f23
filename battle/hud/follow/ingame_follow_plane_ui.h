#pragma once
// The marker of a squadron on its mission. It follows the leader and shows how many still fly
// and whom they go for; in the level editor's trials also the leader's plan and height.

#include "battle/hud/follow/follow_widget.h"
#include "engine/ui/text.h"

class UnitControl_Aircraft;

class IngameFollowPlaneUI : public FollowWidget {
public:
	void Init(Handle<UnitControl_Aircraft> uc_Aircraft);

private:
	void Follow() override;
	void ShowTarget(Vec2 place);
	void ShowFlight(Vec2 place);
	void ShowStrength();

	Handle<UnitControl_Aircraft> m_UC_Aircraft;
	Handle<Text> m_Sequence, m_Plan, m_Squadron;
	Handle<Image> m_TargetLine, m_Lim, m_Category;
	std::vector<Handle<Image>> m_SurfaceLine;
	bool m_HasBlinked = false; // at its first attack, and never again
	int m_LiveCount = 0;       // as written
};
