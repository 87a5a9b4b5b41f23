// Where a group's shots should fall, and how its turrets come to point there.
#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/ship/unit_control_ship.h"
#include "battle/units/weapons/weapon.h"

namespace {

// Neither a paused frame nor a stalled one may set the tolerances for good.
constexpr float kShortestAimFrame = 1.f / 60, kLongestAimFrame = 1.f / 20;
constexpr float kTorpedoReach = 0.95f; // of their range
constexpr float kResting = 0.05f;      // degrees from the pivot's direction
constexpr Vec2 kAhead{0, 1};

// A direction in the weapon root's frame, as the turret's pivot sees it: x to the right, y ahead.
Vec2 FromPivot(const UnitControl_Weapon::Turret &turret, Vec3 direction)
{
	return {glm::dot(direction, turret.m_StandardR), glm::dot(direction, turret.m_StandardF)};
}

} // namespace

UnitControl_Weapon::Stance UnitControl_Weapon::GetStance() const
{
	const Object &root = *m_WeaponRoot;
	const Quat rotation = root.GetRotation();
	return {root.GetPosition(), rotation, glm::conjugate(rotation), m_UnitControl->GetCurrentPos(),
	        Manager_Game::Instance()->m_GameSequence == SequenceType::Play};
}

// --- The aim marker

// Worked out anew every one to three frames, and in every frame for a turret that is loaded.
void UnitControl_Weapon::SetPredictionPoint(const Stance &stance, bool loaded)
{
	if(!m_Target_UC)
		return;
	const float frameTime = FrameTime();
	predictionPointInterval = loaded ? 0 : predictionPointInterval - frameTime;
	if(predictionPointInterval > 0)
		return;
	predictionPointInterval = frameTime * random::Range(1.f, 3.f);

	if(m_Target_UC->UnitType == UnitType::Ship) {
		m_PredictionPoint = Ship().m_Leads.Get(stance.shootPos, m_ShootSpeed, *m_Target_UC->UC_Ship);
		MeasureRange(stance.shootPos);
		PredictionDeception(stance.shootPos);
	} else if(m_Target_UC->UnitType == UnitType::Extra && m_UnitControl->UnitType == UnitType::Ship) {
		m_PredictionPoint = m_Target_UC->GetCurrentPos();
		MeasureRange(stance.shootPos);
	}
}

// A fast ship far away is misjudged, to one side for as long as she stays the target.
void UnitControl_Weapon::PredictionDeception(Vec3 shootPos)
{
	const UnitControl_Ship &target = *m_Target_UC->UC_Ship;
	const PredictionStatus &course = *target.m_PredictionStatus;
	const float deception = target.m_SpecStatus->Hull.Deception;
	if(deception <= 0 || course.m_MaxMoveSpeed == 0 || m_ShootRange <= 0)
		return;
	const float rate = (course.m_MoveSpeed / course.m_MaxMoveSpeed) * (m_TargetRange / m_ShootRange);
	m_PredictionPoint += Ship().m_UC_AI->m_TaretDeceptionPointRate * deception * rate;
	MeasureRange(shootPos);
}

void UnitControl_Weapon::MeasureRange(Vec3 shootPos) { m_TargetRange = glm::length(Level(m_PredictionPoint - shootPos)); }

bool UnitControl_Weapon::RangeReady() const
{
	return m_TargetRange < (m_ShootType == ShootType::Torpedo ? kTorpedoReach * m_ShootRange : m_ShootRange);
}

// --- Turning

// A turret is on target within two frames' turn, and stays so within six.
void UnitControl_Weapon::FixTolerances()
{
	if(m_AimNearTarget != 0)
		return;
	const float frameTurn = m_RotSpeed * kDegToRad * std::clamp(FrameTime(), kShortestAimFrame, kLongestAimFrame);
	m_AimNearTarget = std::tan(2 * frameTurn);
	m_AimNearDampingTarget = std::tan(6 * frameTurn);
}

// The turret points at the target herself, not at the marker.
bool UnitControl_Weapon::TurretReady(Turret &turret, const Stance &stance)
{
	FixTolerances();
	if(m_Target_UC && stance.playing) {
		const Vec3 target = stance.inverse * (m_Target_UC->GetCurrentPos() - stance.position);
		Traverse(turret, FromPivot(turret, target - turret.m_Standard), true);
	} else
		Traverse(turret, kAhead, false);
	return turret.m_AimReady;
}

void UnitControl_Weapon::TurretReady(Vec3 direction)
{
	FixTolerances();
	const bool hasTarget = direction != kZero;
	const Vec3 local = m_WeaponRoot->DirectionToLocal(direction);
	m_AtRest = !hasTarget;
	for(const std::vector<int> &group : m_TurretGroup) {
		Turret &leader = m_Turrets[size_t(group[0])];
		Traverse(leader, hasTarget ? FromPivot(leader, local) : kAhead, hasTarget);
		m_AtRest &= std::abs(leader.m_Yaw) < kResting;
		for(size_t member = 1; member < group.size(); member++) {
			Turret &turret = m_Turrets[size_t(group[member])];
			turret.m_NodeStale |= turret.m_Yaw != leader.m_Yaw;
			turret.m_Yaw = leader.m_Yaw;
			turret.m_AimNear = leader.m_AimNear;
			turret.m_AimOut = leader.m_AimOut;
			turret.m_AimReady = leader.m_AimReady;
		}
	}
}

void UnitControl_Weapon::Traverse(Turret &turret, Vec2 aim, bool hasTarget)
{
	const float across = aim.x * turret.m_Cos - aim.y * turret.m_Sin;
	const float along = aim.x * turret.m_Sin + aim.y * turret.m_Cos;
	// To a target on its other side a turret swings through its rest direction, never through the dead arc behind it.
	const bool changesSides = m_RotAngle < 180 && (aim.x > 0) != (turret.m_Sin > 0);
	const bool toTheRight = changesSides ? aim.x > 0 : across > 0;

	const float error = along == 0 ? 0 : std::abs(across / along);
	turret.m_AimNear = along > 0 && error < (turret.m_AimNear ? m_AimNearDampingTarget : m_AimNearTarget);

	// Inside the tolerance it slows down, and so settles without swinging past.
	const float speed = m_AimNearTarget > 0 ? Lerp(0, m_RotSpeed, error / m_AimNearTarget) : 0;
	const float yaw = std::clamp(turret.m_Yaw + (toTheRight ? speed : -speed) * FrameTime(), -m_RotAngle, m_RotAngle);
	if(yaw != turret.m_Yaw) {
		turret.m_Yaw = yaw;
		turret.m_Sin = std::sin(yaw * kDegToRad);
		turret.m_Cos = std::cos(yaw * kDegToRad);
		turret.m_NodeStale = true;
	}
	if(m_CarriesCamera)
		Pose(turret);

	// A mount on the centre line fires only to the beams.
	const float offArc = m_WeaponMount == WeaponMount::Center ? std::abs(std::abs(yaw) - 90) : std::abs(yaw);
	turret.m_AimOut = offArc > m_FireAngle;
	turret.m_AimReady = hasTarget && turret.m_AimNear && !turret.m_AimOut;
}

void UnitControl_Weapon::Pose(Turret &turret)
{
	if(std::exchange(turret.m_NodeStale, false))
		turret.m_Turret->SetLocalRotation(AngleAxis(turret.m_Yaw, kUp));
}

void UnitControl_Weapon::PoseTurrets()
{
	for(Turret &turret : m_Turrets)
		Pose(turret);
}
