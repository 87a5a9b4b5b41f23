#include "battle/hud/follow/ingame_follow_control_ui.h"

#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "battle/hud/follow/ingame_follow_condition_ui.h"
#include "battle/hud/follow/ingame_follow_info_ui.h"
#include "battle/hud/follow/ingame_follow_manual_ui.h"
#include "battle/hud/follow/ingame_follow_plane_ui.h"
#include "battle/hud/follow/ingame_follow_unit_control_ui.h"
#include "battle/hud/follow/ingame_follow_unit_damage_ui.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/kit/elements.h"
#include "engine/input/input.h"

COMPONENT(IngameFollowControlUI, m_FollowUnit, m_FollowUnitSelect, m_FollowUnitControlUI, m_FollowPlaneUI, m_FollowManual,
          m_FollowUnitDamage, m_FollowCondition, m_FollowInfo, onlySelectShip)
HANDLERS(IngameFollowControlUI, GetSelectUnit)

namespace {

template<class Widget>
Handle<Widget> AddCopy(const Obj &original, const Obj &parent, const std::string &name, size_t number)
{
	const Obj copy = Clone(original, parent);
	copy->SetName(name + Numbered(int(number)));
	return copy->Get<Widget>();
}

} // namespace

void IngameFollowControlUI::Init()
{
	InitFrame(1);
	SetInput(*m_Group, true);
	AddUnitWidgets();
	AddSquadronMarkers();
	// Woken after the widgets, it also steps after them: its lines end where they are in this frame.
	m_FollowManual->Init();
	m_FollowUnitDamage->Init();
	m_FollowCondition->Init();
	m_FollowInfo->Init();
	m_IsInit = true;
}

void IngameFollowControlUI::AddUnitWidgets()
{
	const Records<UnitControl> &units = Manager_Game::Instance()->m_StageLevelUnit;
	for(size_t i = 0; i < units.size(); i++) {
		if(units[i]->UnitType != UnitType::Ship && units[i]->UnitType != UnitType::Extra)
			continue;
		m_FollowUC.push_back(AddCopy<IngameFollowUnitControlUI>(m_FollowUnitControlUI, m_FollowUnit, "Unit_", i));
		m_FollowUC.back()->Init(units[i].get());
	}
}

// The rockets that cargo aircraft carry are squadrons too, but get no marker.
void IngameFollowControlUI::AddSquadronMarkers()
{
	const Records<LegionAircraftSquadronInfo> &squadrons = Manager_Game::Instance()->m_GroupSquadron;
	for(size_t i = 0; i < squadrons.size(); i++) {
		const auto &members = squadrons[i]->Member;
		if(members.empty() || members[0]->m_SpecStatus->Category == "AGR")
			continue;
		m_FollowPlane.push_back(AddCopy<IngameFollowPlaneUI>(m_FollowPlaneUI, m_FollowUnit, "Squadron_", i));
		m_FollowPlane.back()->Init(members[0]);
	}
}

void IngameFollowControlUI::Refresh()
{
	if(m_Ended || CurrentSequence() < SequenceType::End)
		return;
	m_Ended = true;
	Fade(*m_Group, 1, 0);
}

Handle<IngameFollowUnitControlUI> IngameFollowControlUI::GetFollowUC(const UnitControl *target) const
{
	for(const Handle<IngameFollowUnitControlUI> &widget : m_FollowUC)
		if(widget->m_UnitControl == target)
			return widget;
	return nullptr;
}

void IngameFollowControlUI::SetDamage(const UnitControl *requester, int damage, bool, bool nearMiss, PierceStatus pierceStatus,
                                      bool moduleHit)
{
	m_FollowUnitDamage->SetDamage(damage, nearMiss, pierceStatus, moduleHit, requester->DetectPoint);
}

void IngameFollowControlUI::SetDamage(const UnitControl *requester, int damage)
{
	SetDamage(requester, damage, false, false, PierceStatus::Pierce, false);
}

void IngameFollowControlUI::GetSelectUnit()
{
	LogButton("GetSelectUnit");
	PlaySound();
	UnitControl *tapped = FindNearestUnit(input::PointerPosition());
	if(!tapped)
		return;

	UtilControl_Camera &camera = BattleCamera();
	if(const Ref<UnitControl> selected = onlySelectShip ? nullptr : camera.GetSelectUnit_Main()) {
		if(selected.get() == tapped)
			return camera.SetDeselectUnit_Main();
		if(selected->UnitControlable && selected->m_Legion == Legion::Ally && tapped->m_Legion == Legion::Enemy)
			return selected->UC_Ship->SetManualTarget_UC(tapped);
	}
	camera.SetSelectUnit_Main(tapped->UC_Ship->m_UnitControl);
}

// Of two that are equally near, the later one.
UnitControl *IngameFollowControlUI::FindNearestUnit(Vec2 screenPoint) const
{
	const Vec2 point = m_FollowUnit->Layout()->FromScreen(screenPoint);
	UnitControl *nearest = nullptr;
	float least = std::numeric_limits<float>::max();
	for(const Handle<IngameFollowUnitControlUI> &widget : m_FollowUC) {
		if(!widget->IsShown() || widget->GetScreenOut())
			continue;
		const float distance = glm::distance(point, Vec2(widget->GetObject().GetLocalPosition()));
		if(distance <= least) {
			least = distance;
			nearest = widget->m_UnitControl;
		}
	}
	return nearest;
}
