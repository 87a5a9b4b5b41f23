/*
 * Runs a group from its enrolment to its verdict. The constructor points the ships back to the
 * group, sets the leader, enlists the ships in play and takes the first count. After that
 * RefreshGroupInfo counts first and judges second, because the verdict reads the liveListEnd that
 * SetLiveList has just written. The leader-space lists have one entry per member, so a place in
 * m_Member also finds the entry there.
 */
#include "battle/control/legion_unit_group_info.h"

#include "battle/control/battle_info_ingame.h"
#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

constexpr Vec3 kGoalSize{80, 10, 40};

template<class T>
T EntryAt(const std::vector<T> &list, int place)
{
	// A place of -1 turns into the largest size_t, fails the test and gives zero, as does a place
	// beyond the end.
	return size_t(place) < list.size() ? list[size_t(place)] : T(0);
}

bool IsAfloat(const UnitControl_Ship *ship) { return ship->m_UnitControl->Survivability > 0; }

} // namespace

LegionUnitGroupInfo::LegionUnitGroupInfo(Ref<StageLevel_GroupInfo> groupInfo, std::vector<Handle<UnitControl_Ship>> ships)
    : m_Legion(groupInfo->Legion), m_GroupInfo(std::move(groupInfo)), m_Member(std::move(ships)), liveList(m_Member.size())
{
	// A count of 0 is taken as 1. The change goes into the record shared with the layout, not into
	// a copy.
	if(m_GroupInfo->ObjectiveCount == 0)
		m_GroupInfo->ObjectiveCount = 1;
	if(!m_Member.empty())
		Root = m_Member[0]->GetObject().GetParent();
	for(UnitControl_Ship *ship : m_Member)
		ship->m_LegionGroupInfo = this;
	// Taken once at the start and subtracted from the losses later, so that slots which never held
	// a ship do not count as destroyed.
	emptyCount = GetSlotStatusCount(ShipSlotStatus::Empty);

	const size_t leaderNum = size_t(m_GroupInfo->LeaderNum);
	// A LeaderNum of -1 becomes a huge size_t and fails the first test, which leaves the group
	// without a leader. The leader has to be set before the loop below, since Enlist picks the
	// control type by m_FleetLeaderLive.
	if(leaderNum < m_Member.size() && m_Member[leaderNum]->m_SlotStatus == ShipSlotStatus::Play) {
		const PredictionStatus &course = *m_Member[leaderNum]->m_PredictionStatus;
		// SetFleetTarget ignores paths of fewer than two points, so the first course is her
		// position and one step ahead of it.
		const Vec3 ahead[] = {course.m_Position, course.m_Position + course.m_Forward};
		SetFleetLeader(*m_Member[leaderNum], ahead);
	}
	// Counted directly, as liveListEnd is still 0 until RefreshGroupInfo runs at the end.
	const int afloat = int(std::ranges::count_if(m_Member, IsAfloat));
	for(UnitControl_Ship *ship : m_Member)
		if(ship->m_SlotStatus == ShipSlotStatus::Play)
			Enlist(*ship, afloat);
	RefreshGroupInfo();
}

void LegionUnitGroupInfo::Enlist(UnitControl_Ship &ship, int afloat)
{
	StageLevel_GroupInfo &entry = *m_GroupInfo;
	if(entry.SpownStay)
		ship.SetStayControl(false);
	if(ship.m_MainCategory == MainCategory::AT)
		ship.SetTrailTarget();
	if(entry.ObjectiveType == StageLevel_ObjectiveType::TargetPointCount) {
		// Ships lost before the battle cannot arrive: a demand for 5 with 3 afloat is lowered to
		// 3.
		entry.ObjectiveCount = std::min(entry.ObjectiveCount, afloat);
		// The first ship enlisted places the marker for the whole group; the others find it there.
		if(!GoalPoint)
			PlaceGoal();
		// A group that the player does not control heads straight for the goal and skips the
		// formation and control type below.
		if(!entry.Controlable)
			return ship.SetManualTarget_Point(entry.WayTargetPoint);
	}
	m_FleetFormationPoint.push_back(ship.GetObject().GetLocalPosition());
	ship.SetControlType(m_FleetLeaderLive ? AI_ControlType::Fleet : AI_ControlType::Auto);
}

void LegionUnitGroupInfo::PlaceGoal()
{
	GoalPoint = Clone(Manager_Game::Instance()->m_WayPointTarget, m_GroupInfo->WayTargetPoint + kUp,
	                  LookRotation(m_GroupInfo->RootForward));
	GoalPoint->SetLocalScale(kGoalSize);
	GoalPoint->SetActive(true);
}

// --- Leader and formation

void LegionUnitGroupInfo::SetFleetLeader(UnitControl_Ship &leader, std::span<const Vec3> path)
{
	m_FleetLeader = &leader;
	m_FleetLeaderLive = true;
	FleetCenter = FleetTurnCenter = kZero;
	FleetTurnRadius = 0;
	m_FleetFormationLL_Dir.clear();
	m_FleetFormationLL_Dis.clear();
	// Empty slots are measured too, because both lists must keep the same places as m_Member.
	for(const UnitControl_Ship *ship : m_Member) {
		m_FleetFormationLL_Dir.push_back(leader.GetObject().ToLocal(ship->GetObject().GetPosition()));
		m_FleetFormationLL_Dis.push_back(glm::length(m_FleetFormationLL_Dir.back()));
	}
	// Comes last, since it reads the leader and the offsets filled above.
	SetFleetTarget(path);
}

void LegionUnitGroupInfo::SetFleetTarget(std::span<const Vec3> path)
{
	if(path.size() < 2 || !m_FleetLeader)
		return;
	m_FleetLeaderPath.Refresh(path);

	// A reference, so the loop writes straight into the member.
	Vec4 &border = m_FleetFormationBorder = Vec4(0);
	for(size_t place = 0; place < m_Member.size(); place++) {
		if(m_Member[place]->m_SlotStatus != ShipSlotStatus::Play || m_Member[place]->m_ControlType != AI_ControlType::Fleet)
			continue;
		const float x = m_FleetFormationLL_Dir[place].x, z = m_FleetFormationLL_Dir[place].z;
		// A border of zero stands for one not begun, and the ship then sets all four sides at
		// once.
		if(glm::dot(border, border) < 1e-10f)
			border = {x, x, z, z};
		else
			border = {std::max(border.x, x), std::min(border.y, x), std::max(border.z, z), std::min(border.w, z)};
	}
	// With x from -10 to 10 and z from -20 to -10, the area is 20 by 10 and the centre (0, 0, -15)
	// in the leader's space.
	m_FleetFormationArea = {border.x - border.y, border.z - border.w};
	m_FleetFormationCenter = {(border.x + border.y) / 2, 0, (border.z + border.w) / 2};
	FleetCenter = m_FleetLeader->GetObject().ToWorld(m_FleetFormationCenter);

	const O_HullSpec &hull = m_FleetLeader->m_SpecStatus->Hull;
	// The fleet as a whole takes over its leader's speeds, so a new leader brings new ones through
	// SetFleetLeader.
	FleetMoveSpeed = FleetLeaderMoveSpeed = hull.Maneuverability;
	FleetTurnSpeed = FleetLeaderTurnSpeed = hull.RudderSpeed;
}

Vec3 LegionUnitGroupInfo::SetFleetFormationDelta(Vec3 shipPos, Vec3 fleetPos, Vec3 fleetForward, Vec3 fleetRight)
{
	const Vec3 offset = shipPos - fleetPos, forward = Normalise(fleetForward);
	// Splits the offset into its part along the heading and the length of what is left. The
	// heading is normalised first; of fleetRight only the sign of the product is used, so its
	// length does not matter. Heading along +x with -z to the right, an offset of (4, 0, -3) has 4
	// ahead and 3 aside, and gives (3, 0, 4).
	const float ahead = glm::dot(offset, forward), aside = glm::length(offset - forward * ahead);
	return {glm::dot(fleetRight, offset) > 0 ? aside : -aside, 0, ahead};
}

int LegionUnitGroupInfo::GetFleetGroupNum(const UnitControl_Ship *requester) const
{
	const auto found = std::find(m_Member.begin(), m_Member.end(), requester);
	return found == m_Member.end() ? -1 : int(found - m_Member.begin());
}

Vec3 LegionUnitGroupInfo::GetFleetFormationPoint(const UnitControl_Ship *requester) const
{
	return EntryAt(m_FleetFormationPoint, GetFleetGroupNum(requester));
}

Vec3 LegionUnitGroupInfo::GetFleetFormationLLDir(const UnitControl_Ship *requester) const
{
	return EntryAt(m_FleetFormationLL_Dir, GetFleetGroupNum(requester));
}

float LegionUnitGroupInfo::GetFleetFormationLLDis(const UnitControl_Ship *requester) const
{
	return EntryAt(m_FleetFormationLL_Dis, GetFleetGroupNum(requester));
}

void LegionUnitGroupInfo::FleetGroupModeChange()
{
	if(!m_FleetLeader)
		return;
	// The leader's own mode decides for the group: if she is in Fleet the formation is dissolved,
	// otherwise each member is called into it.
	if(m_FleetLeader->m_ControlType == AI_ControlType::Fleet)
		return ReleaseFromFleet();
	for(UnitControl_Ship *ship : m_Member)
		ship->SetControlType(AI_ControlType::Fleet);
}

void LegionUnitGroupInfo::SetSinkFleetLeader()
{
	m_FleetLeaderLive = false;
	ReleaseFromFleet();
}

void LegionUnitGroupInfo::ReleaseFromFleet()
{
	// Ships under another control type keep it.
	for(UnitControl_Ship *ship : m_Member)
		if(ship->m_ControlType == AI_ControlType::Fleet)
			ship->SetControlType(AI_ControlType::Auto);
}

// --- Who is afloat

void LegionUnitGroupInfo::RefreshGroupInfo()
{
	SetLiveList();
	SetGroupObjectiveResult();
}

void LegionUnitGroupInfo::SetLiveList()
{
	liveListTarget = liveListEnd = SurvivabilityCurrent = SurvivabilityMax = 0;
	for(size_t place = 0; place < m_Member.size(); place++) {
		const UnitControl_Ship &ship = *m_Member[place];
		if(ship.m_Legion != m_Legion)
			continue;
		liveListTarget++;
		SurvivabilityMax += ship.m_UnitControl->SurvivabilityMax;
		SurvivabilityCurrent += ship.m_UnitControl->Survivability;
		// liveList was sized to m_Member, so this cannot run past its end. Entries from
		// liveListEnd on are left over from earlier counts and must not be read.
		if(IsAfloat(&ship))
			liveList[size_t(liveListEnd++)] = int(place);
	}
}

int LegionUnitGroupInfo::GetTotalBattleScore() const
{
	int total = 0;
	// Members without a calculation, such as empty slots, add nothing.
	for(const UnitControl_Ship *ship : m_Member)
		total += ship->m_CalculateShip ? ship->m_CalculateShip->m_BattleScore : 0;
	return total;
}

int LegionUnitGroupInfo::GetSlotStatusCount(ShipSlotStatus shipSlotStatus) const
{
	return int(
	        std::ranges::count_if(m_Member, [=](const UnitControl_Ship *ship) { return ship->m_SlotStatus == shipSlotStatus; }));
}

void LegionUnitGroupInfo::SetGroupResult() const
{
	// The place in m_Member is handed over as the fleet's slot, which is why empty slots keep
	// their place in the list.
	for(size_t slot = 0; slot < m_Member.size(); slot++)
		if(m_Member[slot]->m_SlotStatus != ShipSlotStatus::Empty)
			Manager_Game::Instance()->BattleInfo().SetFleetResultHP(int(slot), *m_Member[slot]->m_UnitControl);
}

// --- The objective

int LegionUnitGroupInfo::ObjectiveProgress()
{
	const StageLevel_ObjectiveType type = GetGroupObjective();
	if(type == StageLevel_ObjectiveType::None)
		return 0;
	if(type == StageLevel_ObjectiveType::LiveCount)
		return liveListEnd;
	// Six members with one empty slot and three afloat give 3 lost, less 1 empty, so 2 destroyed.
	if(type == StageLevel_ObjectiveType::DestroyCount)
		return GetLostCount() - emptyCount;

	int complete = 0;
	// A ship that is no longer afloat gets no new check against the goal, so this loop does not
	// take back an arrival she has already made.
	for(const UnitControl_Ship *ship : m_Member) {
		UnitControl &unit = *ship->m_UnitControl;
		if(type == StageLevel_ObjectiveType::EnduceValue)
			unit.SetEnduceCheck(false);
		else if(GoalPoint && IsAfloat(ship))
			unit.SetTargetPointCheck(GoalPoint->ToLocal(unit.GetCurrentPos()), GoalBound);
		complete += unit.ObjectiveComplete;
	}
	return complete;
}

void LegionUnitGroupInfo::SetGroupObjectiveResult()
{
	using enum ObjectiveResultType;
	// Such a group never gets a verdict, and its progress is not worked out either.
	if(!m_GroupInfo->Controlable && !m_GroupInfo->ObjectiveAlarm) {
		ObjectiveResult = Checking;
		return;
	}
	const StageLevel_ObjectiveType type = GetGroupObjective();
	const int progress = ObjectiveProgress();
	if(type == StageLevel_ObjectiveType::TargetPointCount)
		return JudgeArrivals(progress);

	const bool isAlly = m_Legion == Legion::Ally;
	ObjectiveValue = progress;
	// For EnduceValue the whole group has to comply, so the layout's own count is replaced by the
	// number of members.
	ObjectiveCount = type == StageLevel_ObjectiveType::EnduceValue ? int(m_Member.size()) : m_GroupInfo->ObjectiveCount;
	// With a LiveCount of 3 the group is beaten when 2 are left; with a DestroyCount of 3, at the
	// third loss. LiveCount has no success here: it stays at Checking until it fails.
	const bool isBeaten = (type == StageLevel_ObjectiveType::LiveCount && ObjectiveValue < ObjectiveCount) ||
	                      (type == StageLevel_ObjectiveType::DestroyCount && ObjectiveValue >= ObjectiveCount);
	// The same event reads differently by side: a beaten ally is a Fail, a beaten enemy a Success.
	if(isBeaten)
		ObjectiveResult = isAlly ? Fail : Success;
	else if(type == StageLevel_ObjectiveType::EnduceValue && ObjectiveValue == ObjectiveCount)
		ObjectiveResult = isAlly ? Success : Fail;
	else
		ObjectiveResult = Checking;
}

// An enemy convoy counts what the player has to sink, so that too few are left to arrive.
void LegionUnitGroupInfo::JudgeArrivals(int arrived)
{
	using enum ObjectiveResultType;
	const int needed = m_GroupInfo->ObjectiveCount;
	if(m_Legion == Legion::Ally) {
		ObjectiveValue = arrived;
		ObjectiveCount = needed;
		// Fails as soon as fewer ships are afloat than have to arrive, unless enough have arrived
		// already.
		ObjectiveResult = arrived >= needed ? Success : liveListEnd >= needed ? Checking : Fail;
	} else if(m_Legion == Legion::Enemy && arrived >= needed)
		ObjectiveResult = Fail;
	else if(m_Legion == Legion::Enemy) {
		ObjectiveValue = liveListTarget - liveListEnd;
		// Of 5 ships with 3 needed, 5 + 1 - 3 = 3 must be sunk, which leaves 2 and so one too few.
		ObjectiveCount = liveListTarget + 1 - needed;
		ObjectiveResult = ObjectiveValue >= ObjectiveCount ? Success : Checking;
	}
}
