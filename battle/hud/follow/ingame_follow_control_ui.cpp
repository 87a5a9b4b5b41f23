#include "battle/hud/follow/ingame_follow_control_ui.h"

#include <algorithm>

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
#include "engine/ui/pointer.h"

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

Rect Grown(const Rect &area, float margin)
{
	return {area.x - margin, area.y - margin, area.width + 2 * margin, area.height + 2 * margin};
}

// Whether any of a line lies in an area.
bool Crosses(const std::pair<Vec2, Vec2> &line, const Rect &area)
{
	float first = 0, last = 1; // the part of the line that does, as far as is known
	const Vec2 way = line.second - line.first;
	for(int axis = 0; axis < 2; axis++) {
		float enters = area.Min()[axis] - line.first[axis], leaves = area.Max()[axis] - line.first[axis];
		if(way[axis] == 0) {
			if(enters > 0 || leaves < 0)
				return false;
			continue;
		}
		enters /= way[axis];
		leaves /= way[axis];
		first = std::max(first, std::min(enters, leaves));
		last = std::min(last, std::max(enters, leaves));
	}
	return first <= last;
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
	if(CurrentSequence() < SequenceType::End) {
		SpreadPlates();
		SpreadMarks();
	} else if(!std::exchange(m_Ended, true))
		Fade(*m_Group, 1, 0);
}

// Seen from afar, ships in formation lie closer than their plates are wide. So a health bar climbs over those before it,
// or goes below its ship where it would cover others, and a name is shown where there is room for it. The selected ship
// comes first, and keeps hers. Near the top bar a plate slides over its own ship instead of lying on the bar.
void IngameFollowControlUI::SpreadPlates()
{
	constexpr float kClearance = 4; // for a name to come back, and a bar to its ship's upper side, so that neither flickers
	m_Plates.clear();
	for(const Handle<IngameFollowUnitControlUI> &widget : m_FollowUC)
		if(widget->HasPlate()) {
			const bool isSelected = widget->GetObject().GetParent() == m_FollowUnitSelect;
			m_Plates.insert(isSelected ? m_Plates.begin() : m_Plates.end(), {widget.get(), isSelected, widget->GetHull(), {}});
		}
	for(Plate &plate : m_Plates) {
		const Rect rest = plate.Widget->GetPlateArea(plate.IsSelected);
		const float highest = TopBarEdge() - rest.height;
		plate.Area = MakeRoom(plate, rest, 1);
		if(plate.Area.y > highest)
			plate.Area = MakeRoom(plate, {rest.x, highest, rest.width, rest.height}, -1);
		const int covered = CountCovered(plate, Grown(plate.Area, plate.Widget->IsBelow() ? kClearance : 0));
		const float middle = plate.Widget->GetObject().GetLocalPosition().y;
		const Rect below = MakeRoom(plate, {rest.x, 2 * middle - rest.Max().y, rest.width, rest.height}, -1);
		plate.IsBelow = !plate.IsSelected && CountCovered(plate, below) < covered;
		if(plate.IsBelow)
			plate.Area = below;
	}
	for(Plate &plate : m_Plates) {
		Rect whole = plate.Widget->GetPlateArea(true);
		const float rest = whole.y;
		whole.y = plate.IsBelow ? plate.Area.Max().y - whole.height : plate.Area.y; // below a ship the bar makes way for the name
		const float clearance = plate.Widget->IsNamed() ? 0 : kClearance;           // not beneath, where plates in a pile touch
		const Rect needed{whole.x - clearance, whole.y, whole.width + 2 * clearance, whole.height + clearance};
		const bool isInside = needed.y >= -HalfCanvas().y && needed.Max().y <= TopBarEdge();
		const bool isNamed = plate.IsSelected || (isInside && !FindObstacle(plate, needed) &&
		                                          CountCovered(plate, needed) <= CountCovered(plate, plate.Area));
		if(isNamed)
			plate.Area = whole;
		plate.Widget->ShowName(isNamed);
		plate.Widget->MakeWay(std::round(plate.Area.y - rest), plate.IsBelow);
	}
}

// Marks of units that lie in one direction stand side by side, each as near to its place as may be.
void IngameFollowControlUI::SpreadMarks()
{
	constexpr float kGap = 36;
	m_Marks.clear();
	for(const Handle<IngameFollowUnitControlUI> &widget : m_FollowUC)
		if(widget->HasMark())
			m_Marks.push_back(widget.get());
	std::ranges::sort(m_Marks, {}, [](const IngameFollowUnitControlUI *mark) { // two that pass each other change places once
		return mark->GetMarkWay() + std::clamp(mark->GetMarkShift(), -kGap / 2, kGap / 2);
	});

	auto makeRow = [](float middle, int count) {
		const float half = kGap * float(count - 1) / 2;
		return MarkRow{std::max(half, std::min(middle, FrameLength() - half)), count};
	};
	m_MarkRows.clear();
	for(const IngameFollowUnitControlUI *mark : m_Marks) {
		MarkRow row = makeRow(mark->GetMarkWay(), 1);
		for(; !m_MarkRows.empty(); m_MarkRows.pop_back()) {
			const MarkRow &last = m_MarkRows.back();
			const int count = last.Count + row.Count;
			if(row.Middle - last.Middle >= kGap * float(count) / 2)
				break;
			row = makeRow((last.Middle * float(last.Count) + row.Middle * float(row.Count)) / float(count), count);
		}
		m_MarkRows.push_back(row);
	}

	auto mark = m_Marks.begin();
	for(const MarkRow &row : m_MarkRows)
		for(int i = 0; i < row.Count; i++, ++mark)
			(*mark)->ShiftMark(row.Middle + kGap * (float(i) - float(row.Count - 1) / 2) - (*mark)->GetMarkWay());
}

const IngameFollowControlUI::Plate *IngameFollowControlUI::FindObstacle(const Plate &plate, const Rect &area) const
{
	for(const Plate &other : m_Plates) {
		const Rect shared = other.Area.Overlap(area);
		if(&other != &plate && shared.width > 0 && shared.height > 0.5f)
			return &other;
	}
	return nullptr;
}

// Moves an area up or down until it is free of other plates, unless that takes it too far from its ship.
Rect IngameFollowControlUI::MakeRoom(const Plate &plate, Rect area, float direction) const
{
	constexpr float kFarthest = 48;
	const float start = area.y;
	while(const Plate *other = FindObstacle(plate, area)) {
		const float y = direction > 0 ? other->Area.Max().y : other->Area.y - area.height;
		if(std::abs(y - start) > kFarthest)
			break;
		area.y = y;
	}
	return area;
}

int IngameFollowControlUI::CountCovered(const Plate &plate, const Rect &area) const
{
	return int(
	        std::ranges::count_if(m_Plates, [&](const Plate &other) { return &other != &plate && Crosses(other.Hull, area); }));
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
	UnitControl *tapped = IsRepeatedClick() ? nullptr : FindTappedUnit(input::PointerPosition());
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

// The one whose plate it is, or else the nearest; of two that are equally near, the later one. The selected ship's plate
// may cover others, who are meant then.
UnitControl *IngameFollowControlUI::FindTappedUnit(Vec2 screenPoint) const
{
	constexpr float kHalfBeam = 6;
	const Vec2 point = m_FollowUnit->Layout()->FromScreen(screenPoint);
	const Rect finger = Grown({point.x, point.y, 0, 0}, kHalfBeam);
	for(const Plate &plate : m_Plates)
		if(plate.Area.Contains(point) && !(plate.IsSelected && CountCovered(plate, finger) > 0))
			return plate.Widget->m_UnitControl;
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
