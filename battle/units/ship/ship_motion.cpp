// How a ship follows her path: the orders to engine and rudder, her motion, her heel, and a submarine's dives.
#include "battle/control/legion_unit_group_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/prediction_status.h"
#include "battle/effects/effect_control_wake.h"
#include "battle/units/ship/ship_lookout.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/input/input.h"

namespace {

constexpr float kCrawl = 0.3f; // of her top speed: below it she would not answer the helm, and never brakes
constexpr float kEmergencyTurnRate = 1.5f;
constexpr float kConvoySpeed = 1;
constexpr float kDivedSpeedRate = 0.5f;
constexpr float kTwinHullRollRate = 0.05f;

constexpr float kDiveSpeed = 0.5f, kDiveDepth = 2;
constexpr float kDiveSeconds = 60, kShortDiveSeconds = 30, kChargeSeconds = 30;

// The angle from a heading to a direction, positive to starboard.
float TurnError(Vec3 direction, Vec3 forward, Vec3 right)
{
	const float angle = Angle(direction, forward);
	return glm::dot(direction, right) > 0 ? angle : -angle;
}

} // namespace

// The spring is stiff: one long step would throw it beyond all numbers.
void AxisStatus::Swing(float target, float frameTime)
{
	constexpr float kLongestStep = 1 / 30.f;
	const int steps = std::max(CeilToInt(frameTime / kLongestStep), 1);
	const float time = frameTime / float(steps);
	for(int step = 0; step < steps; step++) {
		const float righting = Angle * std::pow(std::abs(Angle) / LimitAngle, RejectRate);
		Power += (target - righting) * time * SpeedRate;
		Power -= Power * ResistRate;
		Angle += Power * time;
	}
}

void BodyBalanceStatus::Refresh(float powerRate, float rudderAngle)
{
	Pitch.Swing(-std::clamp(Pitch.LimitAngle * powerRate, -Pitch.LimitAngle, Pitch.LimitAngle), FrameTime());
	Roll.Swing(std::clamp(rudderAngle, -Roll.LimitAngle, Roll.LimitAngle), FrameTime());
}

// --- The helm.

void UnitControl_Ship::Control()
{
	if(m_SlotStatus != ShipSlotStatus::Play) {
		m_MoveAxis = MoveAxis::Reset;
		m_TurnAxis = TurnAxis::Neutral;
		return;
	}
	if(m_UnitType != UnitType::Ship || l_PathTarget.StackEnd == 0)
		return;
	ChooseSteeringPoint();

	const PredictionStatus &now = *m_PredictionStatus;
	const float crawl = kCrawl * now.m_MaxMoveSpeed;
	bool mayBrake = false;
	float turnError;
	if(m_ControlType != AI_ControlType::Fleet || FleetLeaderCheck()) {
		const Vec3 point = m_ThisT->DirectionToLocal(l_WayPoint - m_ThisT->GetPosition());
		mayBrake = MayBrakeFor(point);
		m_MoveAxis = l_Path_U_Turn || (mayBrake && IsInsideTurn(point, m_MoveSpeed)) ? MoveAxis::Back : MoveAxis::Forward;
		// What lies within her tightest circle has to fall astern before she can turn to it.
		turnError = mayBrake && IsInsideTurn(point, crawl) ? 0 : TurnError(point, kForward, kRight);
	} else {
		if(!l_Path_U_Turn) {
			l_WayPoint = l_FormationW_Pos;
			l_WayDir = l_FormationW_Dir;
		}
		m_MoveAxis = l_Path_U_Turn ? MoveAxis::Back : EngineForStation();
		turnError = TurnError(l_WayDir, now.m_Forward, now.m_Right);
	}
	if(!mayBrake && m_LegionGroupInfo->FleetMoveSpeed > m_MoveSpeed)
		m_MoveAxis = MoveAxis::Forward;

	// She meets the swing as soon as the returning rudder will do the rest of the turn.
	const float swing = PredictionStatus::NeedStopTurnSpeed(m_RudderAngle, m_SpecStatus->Hull.RudderSpeed);
	const bool toStarboard = turnError > 0 ? turnError > swing : turnError >= swing;
	m_TurnAxis = turnError == 0 ? TurnAxis::Reset : toStarboard ? TurnAxis::Right : TurnAxis::Left;

	if(m_MoveAxis == MoveAxis::Back && m_MoveSpeed < crawl)
		m_MoveAxis = MoveAxis::Forward;
	m_Lookout->SetIntention(turnError, m_MoveAxis);
	m_Lookout->Correct(m_MoveAxis, m_TurnAxis);
}

// Ships sail on past their way points: a flagship that brakes at every corner loses her fleet. Only for the very place
// where she was ordered to does she lose speed.
bool UnitControl_Ship::MayBrakeFor(Vec3 localPoint) const
{
	const bool isOrder = l_PathTarget.StackEnd == 1 && m_ManualTarget_Point != kNoPoint;
	return (isOrder && glm::length(localPoint) < 2 * m_PredictionStatus->m_MaxSteeringRadius) ||
	       !Manager_Game::Instance()->m_EditControl.m_IsNoneStop;
}

// At that speed she would only circle the point, on whichever side it lies.
bool UnitControl_Ship::IsInsideTurn(Vec3 localPoint, float speed) const
{
	constexpr float kLeeway = 1.1f; // the rudder takes a while to come over
	const float radius = kLeeway * speed / std::max(m_SpecStatus->Hull.RudderSpeed * kDegToRad, 1e-3f);
	return glm::distance(Level(localPoint), kRight * (Sign(localPoint.x) * radius)) < radius;
}

void UnitControl_Ship::ChooseSteeringPoint()
{
	const WayPointData &path = l_PathTarget;
	const Vec3 forward = m_PredictionStatus->m_Forward;
	l_Path_U_Turn = path.StackEnd > 1 && glm::dot(forward, l_WayDir) < 0;
	if(!l_Path_U_Turn) {
		l_WayPoint = path.Point[0] + path.WayDir[0];
		l_WayDir = path.WayDir[0];
		return;
	}
	// She goes about away from the side to which the path bends: the land lies there.
	l_WayDir = Normalise(glm::cross(path.WayDir[0], kUp));
	if(glm::dot(l_WayDir, path.WayDir[1]) > 0)
		l_WayDir = -l_WayDir;
	l_WayPoint = glm::dot(forward, l_WayDir) < 0 ? path.Point[0] + l_WayDir : path.Point[1];
}

MoveAxis UnitControl_Ship::EngineForStation() const
{
	const PredictionStatus &now = *m_PredictionStatus;
	if(!l_FormationReady)
		return glm::dot(l_FormationW_Pos - now.m_Position, now.m_Forward) < 0 ? MoveAxis::Back : MoveAxis::Forward;
	if(l_FormationW_Delta.z > 0)
		return MoveAxis::Back;
	const float stoppingWay = PredictionStatus::NeedMoveSpeedDeltaDistance(m_MoveSpeed - m_LegionGroupInfo->FleetMoveSpeed,
	                                                                       kBrakingPower * m_SpecStatus->Hull.Acceleration);
	return std::abs(l_FormationW_Delta.z) < stoppingWay ? MoveAxis::Back : MoveAxis::Forward;
}

void UnitControl_Ship::InputControl()
{
	if(input::KeyHeld(Key::Space)) {
		m_MoveAxis = MoveAxis::Neutral;
		m_TurnAxis = TurnAxis::Neutral;
		return;
	}
	if(input::KeyHeld(Key::Up))
		m_MoveAxis = MoveAxis::Forward;
	if(input::KeyHeld(Key::Down))
		m_MoveAxis = MoveAxis::Back;
	if(input::KeyHeld(Key::Right))
		m_TurnAxis = TurnAxis::Right;
	if(input::KeyHeld(Key::Left))
		m_TurnAxis = TurnAxis::Left;
}

void UnitControl_Ship::InputControlTurn(float value)
{
	m_TurnAxis = value < 0 ? TurnAxis::Left : value > 0 ? TurnAxis::Right : TurnAxis::Reset;
}

// --- Her motion.

void UnitControl_Ship::Move()
{
	if(m_UnitType != UnitType::Ship || !IsUnderWay())
		return;
	const float frameTime = FrameTime();
	const float topSpeed = TopSpeed();
	const O_HullSpec &hull = m_SpecStatus->Hull;

	if(m_MoveSpeed > topSpeed)
		m_PowerRate = -1;
	else if(m_MoveAxis == MoveAxis::Forward || m_MoveSpeed < 0) // she never sails astern
		m_PowerRate = 1;
	else if(m_MoveAxis != MoveAxis::Neutral)
		m_PowerRate = -kBrakingPower;
	m_MoveSpeed += hull.Acceleration * m_PowerRate * frameTime;
	TurnRudder(frameTime);
	m_TurnSpeed = m_RudderAngle * (m_EmergencyTurn ? kEmergencyTurnRate : 1);

	if(m_Trailer && m_Trailer->m_SlotStatus == ShipSlotStatus::Destroy)
		m_MoveSpeed = m_TurnSpeed = 0;
	const Vec3 position = m_ThisT->GetPosition() + m_PredictionStatus->m_Forward * (m_MoveSpeed * frameTime);
	m_ThisT->SetPose(position, glm::normalize(m_ThisT->GetRotation() * AngleAxis(m_TurnSpeed * frameTime, kUp)));
	m_PredictionStatus->SetData(m_TurnSpeed, m_RudderAngle, hull.RudderSpeed, m_MoveSpeed, topSpeed, m_MoveAxis, m_TurnAxis);
}

float UnitControl_Ship::TopSpeed()
{
	const bool inConvoy =
	        !m_UnitControl->UnitControlable && m_UnitControl->GetObjectiveType() == StageLevel_ObjectiveType::TargetPointCount;
	float speed = inConvoy ? kConvoySpeed : m_SpecStatus->Hull.Maneuverability;
	if(!m_DS_Flood.GetEndCheck())
		speed *= m_DS_Flood.Effect * 0.01f;
	return DiveCheck() ? speed * kDivedSpeedRate : speed;
}

// The rudder's limit is also its speed: it is hard over after a second.
void UnitControl_Ship::TurnRudder(float frameTime)
{
	if(m_TurnAxis == TurnAxis::Neutral)
		return;
	const float limit = m_SpecStatus->Hull.RudderSpeed;
	if(m_TurnAxis == TurnAxis::Reset)
		m_RudderAngle = MoveTowards(m_RudderAngle, 0, limit * frameTime);
	else
		m_RudderAngle = std::clamp(m_RudderAngle + float(int(m_TurnAxis)) * limit * frameTime, -limit, limit);
}

void UnitControl_Ship::BodyBalance()
{
	if(m_UnitType != UnitType::Ship || m_SlotStatus != ShipSlotStatus::Play)
		return;
	const bool twinHull = m_EC_Wake && (m_EC_Wake->m_FrontWake.size() > 1 || m_EC_Wake->m_BackWake.size() > 1);
	m_BodyBalanceStatus.Refresh(m_PowerRate, twinHull ? m_RudderAngle * kTwinHullRollRate : m_RudderAngle);
	m_UnitBody->SetLocalEuler({m_BodyBalanceStatus.Pitch.Angle, 0, m_BodyBalanceStatus.Roll.Angle});
}

// --- Diving.

bool UnitControl_Ship::DiveCheck() const { return m_UnitBody && m_UnitBody->GetLocalPosition().y < -m_SpecStatus->Hull.Draft; }

// A submarine dives, and comes up again to charge. One that burns or floods stays up until that is over.
void UnitControl_Ship::Dive()
{
	if(m_MainCategory != MainCategory::SS || !IsUnderWay())
		return;
	const float now = GameTime();
	if(m_Diving) {
		if(m_DiveChangeTime < now) {
			m_Diving = false;
			m_DiveChangeTime = now + kChargeSeconds;
		}
	} else if(!m_DS_Flood.GetEndCheck() || !m_DS_Fire.GetEndCheck()) {
		m_DiveChangeTime += FrameTime();
	} else if(m_DiveChangeTime < now) {
		m_Diving = true;
		m_DiveChangeTime = now + (m_SpecStatus->Index == "Submarine_002" ? kShortDiveSeconds : kDiveSeconds);
	}
	m_DiveDepth = MoveTowards(m_DiveDepth, m_Diving ? -kDiveDepth : 0, kDiveSpeed * FrameTime());
	m_UnitBody->SetLocalPosition({0, m_DiveDepth, m_UnitBody->GetLocalPosition().z});
	EnableVolumes(!DiveCheck());
}
