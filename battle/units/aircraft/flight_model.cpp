// How an aircraft flies: a speed along its nose, and three rates of turn. Each rate is driven towards the way
// point, and braked as soon as it would otherwise swing past it.
#include "battle/control/prediction_status.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

constexpr float kDiameterOfHalfLoop = 0.63661975f; // 2 / pi
constexpr float kEmergencyRate = 5;                // of all accelerations
constexpr float kSlotLookAhead = 10;

// The angle between an axis and a direction that has these parts along it and across it.
float AngleOff(float across, float along) { return std::abs(std::atan2(across, along)) * kRadToDeg; }

// The way that a turn takes to stop, and a tenth more.
float NeedStopAngle(float angleSpeed, float angleAccel)
{
	return std::abs(angleSpeed) * std::abs(angleSpeed / angleAccel) * 0.55f;
}

} // namespace

// What the aircraft can do and wants to do in one frame.
struct UnitControl_Aircraft::Handling {
	Vec2 limit_Pitch, limit_Yaw, limit_Roll; // the highest rates in the negative and in the positive sense
	float maneuberAccel, maneuberDecel, balanceAccel;
	float speedTarget;
	bool tailUpCheck = false; // it levels its wings instead of banking towards the way point
	bool onCourse = false;    // less than about a second of turning is left
	bool pitchLags = false;   // pitching alone will take longer than that

	void Strain(float rate)
	{
		maneuberAccel *= rate;
		maneuberDecel *= rate;
		balanceAccel *= rate;
	}

	// One axis, which has that angle left to turn in that sense.
	void Turn(float &rate, float sense, float angle, Vec2 limit) const
	{
		const bool brakes = rate * sense > 0 && angle <= NeedStopAngle(rate, balanceAccel);
		rate = std::clamp(rate + (brakes ? -sense : sense) * balanceAccel * FrameTime(), -limit.x, limit.y);
	}
};

// --- Its frame of reference.

void UnitControl_Aircraft::SetMoveStatus()
{
	speed = m_SpecStatus->Fuselage.m_CruiseSpeed;
	ReadAxes();
}

void UnitControl_Aircraft::SetData()
{
	forwardSquard = Leader().forwardTD;
	currentPoint = m_ThisT->GetPosition();
	ReadAxes();
}

void UnitControl_Aircraft::ReadAxes()
{
	const glm::mat3 axes = glm::mat3_cast(m_ThisT->GetRotation());
	right = axes[0];
	up = axes[1];
	forward = axes[2];
	forwardTD = Normalise(Level(forward));
	rightTD = RightOf(forwardTD);
	turnDiameter = PitchDiameter(speed);
	turnRadius = turnDiameter / 2;
}

float UnitControl_Aircraft::PitchDiameter(float spd) const
{
	return kDiameterOfHalfLoop * (180 / m_SpecStatus->Fuselage.m_PitchSpeed * spd);
}

float UnitControl_Aircraft::DiveAltitude(float spd) const { return 360 / m_SpecStatus->Fuselage.m_RollSpeed * spd; }

bool UnitControl_Aircraft::IsInsideLoop(Vec3 point) const
{
	return glm::distance(currentPoint + up * turnRadius, point) < turnRadius;
}

// --- The manoeuvres.

// Along the deck, without turning.
void UnitControl_Aircraft::ManeuverLaunch()
{
	const O_FuselageSpec &fuselage = m_SpecStatus->Fuselage;
	ChangeSpeed(HandlingFor(fuselage.m_MinSpeed), fuselage.m_CruiseSpeed);
	currentPoint += Normalise(wayPoint - currentPoint) * (speed * FrameTime());
	m_ThisT->SetPosition(currentPoint);
}

void UnitControl_Aircraft::ManeuverFree(float limitSpeed, bool safetyCheck)
{
	const O_FuselageSpec &fuselage = m_SpecStatus->Fuselage;
	const bool behind = glm::dot(wayPoint - currentPoint, forward) < 0;
	Handling handling = HandlingFor(behind ? fuselage.m_MinSpeed : std::min(fuselage.m_MaxSpeed, limitSpeed));
	if(safetyCheck && RecoverFromDive(handling, turnRadius / 2))
		handling.Strain(kEmergencyRate);
	Steer(wayPoint, handling);
	if(handling.pitchLags && IsInsideLoop(wayPoint))
		handling.speedTarget = fuselage.m_MinSpeed; // a slower loop is a tighter one
	ChangeSpeed(handling, fuselage.m_MaxSpeed);
	Fly(safetyCheck);
}

// A wingman closes up the faster the farther behind it is. Near its slot it steers past it, along the squadron's
// course: aiming at the slot itself, it would circle it.
void UnitControl_Aircraft::ManeuverCruise(bool safetyCheck)
{
	const O_FuselageSpec &fuselage = m_SpecStatus->Fuselage;
	const Vec3 toSlot = wayPoint - currentPoint;
	const bool nearFormation = !IsLeader() && glm::length(toSlot) < turnDiameter;
	Handling handling = HandlingFor(fuselage.m_CruiseSpeed);
	if(!IsLeader()) {
		const float closing = std::sqrt(2 * fuselage.m_Accel * glm::length(toSlot)) + fuselage.m_CruiseSpeed;
		handling.speedTarget = glm::dot(toSlot, forward) < 0 ? fuselage.m_MinSpeed : std::min(closing, 2 * fuselage.m_MaxSpeed);
	}
	if(safetyCheck && (RecoverFromDive(handling, turnRadius / 2) || !nearFormation))
		handling.Strain(kEmergencyRate);
	Steer(nearFormation ? wayPoint + forwardSquard * kSlotLookAhead : wayPoint, handling);
	if(!IsLeader() && (!handling.onCourse || IsInsideLoop(wayPoint)))
		handling.speedTarget = fuselage.m_MinSpeed;
	ChangeSpeed(handling, fuselage.m_MaxSpeed);
	Fly(safetyCheck);
}

void UnitControl_Aircraft::ManeuverApproach(float landingDistance, bool safetyCheck)
{
	const float cruiseSpeed = m_SpecStatus->Fuselage.m_CruiseSpeed;
	Handling handling = HandlingFor(cruiseSpeed);
	if(safetyCheck && RecoverFromDive(handling, turnRadius / 2))
		handling.balanceAccel *= kEmergencyRate;
	if(up.y < 0)
		handling.tailUpCheck = true;
	Steer(wayPoint, handling);
	speed = Lerp(handling.speedTarget, std::max(speed, cruiseSpeed),
	             InverseLerp(0, landingDistance, glm::distance(wayPoint, currentPoint)));
	Fly(safetyCheck);
}

void UnitControl_Aircraft::ManeuverLanding(float motherShipSpeed, float touchDownDistance)
{
	const float minSpeed = m_SpecStatus->Fuselage.m_MinSpeed;
	Handling handling = HandlingFor(std::max(minSpeed, 3 * motherShipSpeed));
	handling.tailUpCheck = true;
	RecoverFromDive(handling, safeAltitude); // as late as can be: the deck lies low, too
	Steer(wayPoint, handling);
	speed = Lerp(handling.speedTarget, std::max(speed, minSpeed),
	             InverseLerp(0, touchDownDistance, glm::distance(wayPoint, currentPoint)));
	Fly(true);
}

// --- What they are made of.

UnitControl_Aircraft::Handling UnitControl_Aircraft::HandlingFor(float speedTarget) const
{
	const O_FuselageSpec &fuselage = m_SpecStatus->Fuselage;
	// On a mission it would rather roll over and pull than push its nose down.
	const float noseDown = m_FlightSequence == FlightSequence::Mission ? fuselage.m_PitchInverseSpeed : fuselage.m_PitchSpeed;
	return {.limit_Pitch = {fuselage.m_PitchSpeed, noseDown},
	        .limit_Yaw = Vec2(fuselage.m_YawSpeed),
	        .limit_Roll = Vec2(fuselage.m_RollSpeed),
	        .maneuberAccel = fuselage.m_Accel,
	        .maneuberDecel = fuselage.m_Decel,
	        .balanceAccel = fuselage.m_BalanceAccel,
	        .speedTarget = speedTarget};
}

// True when it is going down and, pulling out as usual, would come lower than that.
bool UnitControl_Aircraft::RecoverFromDive(Handling &handling, float lowest) const
{
	if(forward.y >= 0 || currentPoint.y + up.y * turnRadius >= turnRadius + lowest)
		return false;
	handling.tailUpCheck = true;
	handling.speedTarget = m_SpecStatus->Fuselage.m_MinSpeed;
	handling.limit_Pitch.x += handling.limit_Pitch.y;
	handling.limit_Yaw *= 2;
	handling.limit_Roll *= 2;
	return true;
}

void UnitControl_Aircraft::Steer(Vec3 point, Handling &handling)
{
	const O_FuselageSpec &fuselage = m_SpecStatus->Fuselage;
	const Quat toOwnAxes = glm::conjugate(m_ThisT->GetRotation());
	const Vec3 way = toOwnAxes * (point - currentPoint);

	const float pitch = AngleOff(way.y, way.z), yaw = AngleOff(way.x, way.z);
	const float pitchStop = NeedStopAngle(turnVecSpeed.x, handling.balanceAccel);
	handling.Turn(turnVecSpeed.x, way.y < 0 ? 1 : -1, pitch, handling.limit_Pitch);
	handling.Turn(turnVecSpeed.y, way.x < 0 ? -1 : 1, yaw, handling.limit_Yaw);
	handling.pitchLags = pitch > std::max(std::abs(turnVecSpeed.x), pitchStop);
	handling.onCourse = pitch < std::min(fuselage.m_PitchSpeed, fuselage.m_PitchInverseSpeed) && yaw < fuselage.m_YawSpeed;

	const Vec3 lift = handling.tailUpCheck || handling.onCourse ? toOwnAxes * kUp : way;
	handling.Turn(turnVecSpeed.z, lift.x < 0 ? 1 : -1, AngleOff(lift.x, lift.y), handling.limit_Roll);
}

void UnitControl_Aircraft::ChangeSpeed(const Handling &handling, float upper)
{
	const float change = std::clamp(handling.speedTarget - speed, -handling.maneuberDecel, handling.maneuberAccel);
	speed = std::clamp(speed + change * FrameTime(), m_SpecStatus->Fuselage.m_MinSpeed, upper);
}

void UnitControl_Aircraft::Fly(bool safetyCheck)
{
	currentPoint += forward * (speed * FrameTime());
	if(safetyCheck)
		currentPoint.y = std::max(currentPoint.y, safeAltitude);
	m_ThisT->SetPose(currentPoint, glm::normalize(m_ThisT->GetRotation() * Euler(turnVecSpeed * FrameTime())));
}

// --- Aim and formation.

// The farther and the faster the target, the more her looks mislead.
Vec3 UnitControl_Aircraft::PredictionDeception(Vec3 shootPos, Vec3 deceptionPoint, const UnitControl_Ship &target,
                                               float targetRange, float shootRange)
{
	const float deception = target.m_SpecStatus->Hull.Deception;
	const PredictionStatus &course = *target.m_PredictionStatus;
	if(deception <= 0 || shootRange <= 0 || course.m_MaxMoveSpeed <= 0)
		return shootPos;
	return shootPos + deceptionPoint * deception * (targetRange / shootRange * (course.m_MoveSpeed / course.m_MaxMoveSpeed));
}

// Odd places to the left, even ones to the right, each farther back.
Vec3 UnitControl_Aircraft::GetSquadronPoint(int squadronNum) const
{
	const int sideways = (squadronNum % 2 == 1 ? -1 : 1) * ((squadronNum + 1) / 2);
	return currentPoint + rightTD * (squadronPointInterval.x * float(sideways)) -
	       forwardTD * (squadronPointInterval.z * float(squadronNum));
}

bool UnitControl_Aircraft::GetSquadronCruiseReady() const
{
	return IsLeader() || (glm::dot(forward, forwardSquard) >= 0 && glm::distance(wayPoint, currentPoint) < turnRadius);
}

bool UnitControl_Aircraft::GetSquadronGatheringReady() const
{
	return IsLeader() || glm::distance(Leader().wayPoint, currentPoint) < turnDiameter;
}
