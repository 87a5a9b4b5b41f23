// Where a ship wants to sail. On her own she asks her AI, or the player, for a goal and the sea for a path to it.
// A follower keeps her slot beside the leader while the water between them is open, and otherwise falls in on the
// leader's path until it is.
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/prediction_status.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/ship/ship_lookout.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/data/format.h"
#include "engine/physics/navigation.h"

namespace {

constexpr float kGoalLimit = kBattleAreaReach - 1;
constexpr float kShallows = 20;   // off a coast: in there her lookout may keep her from a point
constexpr float kLeadRate = 1.2f; // of her distance from the leader: how far she looks along the leader's path
// She has reached her slot within so many of her turning radii, to the side and along the course.
constexpr float kSlotWidth = 1.4f, kSlotLength = 2;

bool IsStraight(const NavigationAgent &agent) { return agent.Corners().size() == 2; }

std::string Written(Vec3 v) { return "(" + Format(v.x) + ", " + Format(v.y) + ", " + Format(v.z) + ")"; }

} // namespace

void UnitControl_Ship::Fairway()
{
	if(m_UnitType == UnitType::Ship && m_SlotStatus == ShipSlotStatus::Play && !m_Trailer)
		m_Lookout->Watch(*this);
	switch(m_FairwayStage) {
	case FairwayStage::Decision:
		m_FairwayStage = Decide();
		break;
	case FairwayStage::OwnCourse:
		m_FairwayStage = TakeOwnCourse();
		break;
	case FairwayStage::Chase:
		m_FairwayStage = Chase();
		break;
	case FairwayStage::SlotCheck:
		m_FairwayStage = CheckSlot();
		break;
	case FairwayStage::FormationCheck:
		m_FairwayStage = CheckFormation();
		break;
	case FairwayStage::PathToSlot:
		m_FairwayStage = FollowOwnPath();
		break;
	}
}

UnitControl_Ship::FairwayStage UnitControl_Ship::Decide()
{
	if(m_SlotStatus != ShipSlotStatus::Play)
		return FairwayStage::Decision;
	if(m_UnitControl->ObjectiveComplete) {
		EnableAgents(false);
		l_PathTarget.Refresh(std::array{m_ThisT->GetPosition(), m_ManualTarget_Point});
		return FairwayStage::Decision;
	}
	m_UC_AI->SetTargetSortInfo(*m_UnitControl);
	m_PlanningDue = !m_PlanningDue;
	if(m_PlanningDue)
		return FairwayStage::Decision;

	const bool sails = m_UnitType == UnitType::Ship;
	if(sails && m_ControlType == AI_ControlType::Fleet && !FleetLeaderCheck())
		return PlanChase();
	m_UC_AI->SetTarget(*m_UnitControl, GetManualTarget_UC(), m_ManualTarget_Point);
	return sails ? PlanOwnCourse() : FairwayStage::Decision;
}

// --- On her own.

UnitControl_Ship::FairwayStage UnitControl_Ship::PlanOwnCourse()
{
	const PredictionStatus &now = *m_PredictionStatus;
	if(m_UC_AI->m_Target_Point != kNoPoint) {
		l_WayPoint = NearestWater(m_ManualTarget_Point); // she gets no nearer to a point ashore
		l_WayDir = l_WayPoint - now.m_Position;
		float reach = m_SpecStatus->Hull.Beam;
		if(m_UnitControl->UnitControlable)
			reach += std::max(0.f, kShallows - OffShore(l_WayPoint));
		if(glm::dot(l_WayDir, now.m_Forward) > 0 && glm::length(l_WayDir) < reach)
			SetManualTarget_Point(kNoPoint);
	} else {
		const UnitControl *target = m_UC_AI->m_Target_UC;
		l_WayPoint = m_UC_AI->GetShipWayPoint(*this, target ? target->UC_Ship : nullptr, m_UC_AI->m_BattleRange);
	}
	l_WayPoint.x = std::clamp(l_WayPoint.x, -kGoalLimit, kGoalLimit);
	l_WayPoint.z = std::clamp(l_WayPoint.z, -kGoalLimit, kGoalLimit);
	m_Goal = l_WayPoint;
	m_PathMain->SetDestination(m_Goal);
	return FairwayStage::OwnCourse;
}

UnitControl_Ship::FairwayStage UnitControl_Ship::TakeOwnCourse()
{
	const std::array straight{m_ThisT->GetPosition(), m_Goal};
	const std::span<const Vec3> corners = m_PathMain->HasPath() ? std::span<const Vec3>(m_PathMain->Corners()) : straight;
	l_PathTarget.Refresh(corners);
	if(FleetLeaderCheck())
		m_LegionGroupInfo->SetFleetTarget(corners);
	return FairwayStage::Decision;
}

// --- As a follower. Wherever a path is missing she goes on steering as she did.

// From the leader to her slot, with the fleet heading along l_Forward.
Vec3 UnitControl_Ship::SlotOffset() const { return l_Forward * l_FormationLL_Dir.z + RightOf(l_Forward) * l_FormationLL_Dir.x; }

UnitControl_Ship::FairwayStage UnitControl_Ship::PlanChase()
{
	const UnitControl_AI &leader = *m_LegionGroupInfo->m_FleetLeader->m_UC_AI;
	m_UC_AI->SetTarget_Force(leader.m_Target_UC, leader.m_Target_Point);
	l_PathLeader.Copy(m_LegionGroupInfo->m_FleetLeaderPath);
	if(l_PathLeader.StackEnd == 0)
		return FairwayStage::Decision;
	l_FormationLL_Dir = m_LegionGroupInfo->GetFleetFormationLLDir(this);
	l_FormationReady = true;
	m_PathMain->SetDestination(l_PathLeader.Point[0]);
	return FairwayStage::Chase;
}

UnitControl_Ship::FairwayStage UnitControl_Ship::Chase()
{
	const WayPointData &leader = l_PathLeader;
	m_LeaderProgress = leader.TotalLength;
	if(leader.StackEnd == 1 && IsStraight(*m_PathMain)) {
		l_Forward = Normalise(leader.WayDir[0]);
		m_PathMain->SetDestination(leader.Point[0] + leader.WayDir[0] + SlotOffset());
		return FairwayStage::SlotCheck;
	}

	const float lead = kLeadRate * (leader.StackEnd == 1 ? glm::length(l_FormationLL_Dir) : std::abs(l_FormationLL_Dir.z));
	if(l_FormationLL_Dir.z < 0) { // her place is astern: she makes for the leader herself
		m_LeaderProgress = lead;
		return FollowOwnPath();
	}

	// Her place is ahead: she makes for the leg of the leader's path that lies that far on.
	size_t leg = 0;
	float walked = leader.WayDis[0];
	while(walked <= lead && int(leg) + 1 < leader.StackEnd)
		walked += leader.WayDis[++leg];
	l_Forward = Normalise(leader.WayDir[leg]);
	if(walked > lead) {
		m_LeaderProgress = walked - lead;
		m_PathMain->SetDestination(leader.Point[leg] + l_Forward * (leader.WayDis[leg] - lead));
	} else {
		m_PathMain->SetDestination(leader.Point[leg] + SlotOffset());
	}
	return FairwayStage::PathToSlot;
}

// Can she sail straight to her slot at the leader's goal? Then: is there open water from the leader to her slot?
UnitControl_Ship::FairwayStage UnitControl_Ship::CheckSlot()
{
	if(!IsStraight(*m_PathMain))
		return FollowOwnPath();
	l_PathTarget.Refresh(m_PathMain->Corners());
	m_PathSub->GetObject().SetPosition(m_LegionGroupInfo->m_FleetLeader->m_UnitControl->GetCurrentPos());
	m_PathSub->SetDestination(l_PathLeader.Point[0] + SlotOffset());
	return FairwayStage::FormationCheck;
}

UnitControl_Ship::FairwayStage UnitControl_Ship::CheckFormation()
{
	constexpr float kLeeway = 1.2f; // a path that is shorter by more has ended on a coast
	l_PathFormation.Refresh(m_PathSub->Corners());
	// Measured from where the path starts: the leader's middle is nearer to a slot astern than her pivot is.
	auto straight = [&] { return glm::length(Level(l_PathLeader.Point[0] + SlotOffset() - l_PathFormation.Point[0])); };
	if(l_PathFormation.StackEnd == 1 && l_PathFormation.TotalLength + kLeeway > straight()) {
		KeepStation();
	} else {
		l_FormationW_Pos = l_PathTarget.Point[0];
		CompareProgress();
	}
	LogStation();
	return FairwayStage::Decision;
}

UnitControl_Ship::FairwayStage UnitControl_Ship::FollowOwnPath()
{
	if(m_PathMain->HasPath()) {
		l_PathTarget.Refresh(m_PathMain->Corners());
		l_FormationW_Pos = l_PathTarget.Point[0] + l_PathTarget.WayDir[0];
		CompareProgress();
		LogStation();
	}
	return FairwayStage::Decision;
}

void UnitControl_Ship::KeepStation()
{
	const Vec3 position = l_PathTarget.Point[0];
	const float radius = m_PredictionStatus->m_MaxSteeringRadius;
	l_FormationW_Pos = l_PathLeader.Point[0] + SlotOffset();
	l_FormationW_Delta = LegionUnitGroupInfo::SetFleetFormationDelta(position, l_FormationW_Pos, l_Forward, RightOf(l_Forward));
	const Vec3 off = glm::abs(l_FormationW_Delta);
	l_FormationReady = off.x < kSlotWidth * radius && off.z < kSlotLength * radius;

	// The nearer she is to her slot's line, the farther ahead on it she aims: so she eases onto the fleet's course.
	Vec3 aim = l_FormationW_Pos;
	if(l_FormationReady)
		aim += l_Forward * (radius * Clamp01(1 - off.x / radius) + std::max(0.f, l_FormationW_Delta.z));
	l_FormationW_Dir = aim - position;
}

// Away from her slot she only knows whether she is ahead or behind: by who has farther to go.
void UnitControl_Ship::CompareProgress()
{
	l_FormationW_Delta = m_LeaderProgress < l_PathTarget.TotalLength ? -kForward : kForward;
	l_FormationW_Dir = l_PathTarget.WayDir[0];
}

void UnitControl_Ship::LogStation() const
{
	if(m_ViewLog && m_Legion == Legion::Ally)
		Log("Ally_" + std::to_string(m_Number) + (l_FormationReady ? " on station // " : " off station // ") +
		    Written(l_FormationW_Pos) + " // " + Written(l_FormationW_Delta) + " // " + Written(l_FormationW_Dir));
}
