/*
 * Keeps a ship's motion as a snapshot and works out where she will be after a given time. The
 * constructor and SetData both go through Follow, which stores her pose, speeds and turning
 * circles; the predictions then run along the circle, or straight ahead where the turn speed is 0.
 * The stored axes are as old as the last Follow, while conversions between local and world ask the
 * transform itself, so SetData has to be called as she moves.
 */
#include "battle/control/prediction_status.h"

namespace {

constexpr float kSlowestTurn = 0.001f, kSlowestFirstTurn = 0.01f; // degrees a second

// Half as wide again as the circle that she sails, so whoever aims by it leads too far. Torpedoes would hit twice as
// often by the true one: their damage, and with it the campaign, is balanced for this.
// A hull without a rudder turns as slowly as anything can.
float TurnRadius(float turnSpeed, float moveSpeed) { return 90 / std::max(std::abs(turnSpeed), kSlowestTurn) * moveSpeed; }

} // namespace

PredictionStatus::PredictionStatus(Obj transform, Vec3 bodyCenter, float length, float beam, float moveSpeed, float angleSpeed,
                                   float rud, float rudMax, float moveSpeedMax)
    : m_Transfrorm(transform), m_BodyCenter(bodyCenter), m_Length(length), m_Beam(beam)
{
	// The sign of angleSpeed is dropped: the first side is drawn at random, and SetData brings the
	// real one.
	const float side = random::Range(0, 2) == 0 ? -1 : 1;
	Follow(std::max(std::abs(angleSpeed), kSlowestFirstTurn) * side, rud, rudMax, moveSpeed, moveSpeedMax);
}

void PredictionStatus::SetData(float angleSpeed, float rud, float rudMax, float moveSpeed, float moveSpeedMax, MoveAxis moveAxis,
                               TurnAxis turnAxis)
{
	Follow(std::max(std::abs(angleSpeed), kSlowestTurn) * Sign(angleSpeed), rud, rudMax, moveSpeed, moveSpeedMax);
	// Follow lays this centre along m_Right without regard to the rudder, so its side has to be
	// applied afterwards.
	m_MaxSteeringCenter *= Sign(rud);
	m_Move = moveAxis;
	m_Turn = turnAxis;
}

void PredictionStatus::Follow(float turnSpeed, float rud, float rudMax, float moveSpeed, float moveSpeedMax)
{
	const Object &ship = *m_Transfrorm;
	const Quat rotation = ship.GetRotation();
	m_Position = ship.GetPosition();
	m_Forward = rotation * kForward;
	m_Right = rotation * kRight;
	m_Up = rotation * kUp;

	m_MoveSpeed = moveSpeed;
	m_TurnSpeed = turnSpeed;
	m_TurnRadius = TurnRadius(turnSpeed, moveSpeed);
	m_Center = m_Right * m_TurnRadius * Sign(turnSpeed);

	m_MaxMoveSpeed = moveSpeedMax;
	m_MaxSteeringRadius = TurnRadius(rudMax, moveSpeedMax);
	m_MaxSteeringCenter = m_Right * m_MaxSteeringRadius;
	// Runs from 1 with the rudder amidships to 2 with it hard over: 15 of 30 gives 1.5. The case
	// of 0 avoids a division by 0.
	m_NeedTurnTime = rudMax == 0 ? 1 : (std::abs(rud) + rudMax) / rudMax;
}

float PredictionStatus::NeedStopTurnSpeed(float rudderAngle, float rudderSpeed)
{
	// An angle of 30 at a speed of 10 takes 3 to undo; half of 30 * 3 is 45, and a tenth more
	// makes 49.5. The result has the angle's sign.
	return rudderSpeed == 0 ? 0 : rudderAngle * std::abs(rudderAngle / rudderSpeed) * 0.5f * 1.1f;
}

// --- The hull

Vec3 PredictionStatus::BodyPointWorld(Vec3 rate) const
{
	// x and z are shares of beam and length, y is a plain distance: z = 0.5 at a length of 200
	// lies 100 ahead.
	return BodyCenterWorld() + m_Right * rate.x * m_Beam + m_Up * rate.y + m_Forward * rate.z * m_Length;
}

bool PredictionStatus::BodyVolumeCheck(Vec3 point, float volumeDelta) const
{
	const Vec3 local = m_Transfrorm->ToLocal(point) - m_BodyCenter;
	return std::abs(local.x) < m_Beam + volumeDelta && std::abs(local.z) < m_Length + volumeDelta;
}

Vec3 PredictionStatus::BodyVolume(bool forward) const { return BodyPointWorld({0, 0, forward ? 0.5f : -0.5f}); }

Vec3 PredictionStatus::BodyTrailPointWorld(bool right) const { return BodyPointWorld({right ? 0.3f : -0.3f, 0, -0.3f}); }

// --- Where she will be

Vec3 PredictionStatus::TimePredictionLocal(float time, bool bodyCenter) const
{
	const Vec3 start = bodyCenter ? m_BodyCenter : kZero;
	if(m_TurnSpeed == 0)
		return start + Vec3(0, 0, m_MoveSpeed * time);
	// At 3 degrees and 12 units a second the radius is 90 / 3 * 12 = 360. After 30 seconds the
	// angle is 90 degrees, which puts her 360 ahead and 360 to the side.
	const float angle = std::abs(m_TurnSpeed) * kDegToRad * time;
	return start + Vec3((1 - std::cos(angle)) * Sign(m_TurnSpeed), 0, std::sin(angle)) * m_TurnRadius;
}

Vec3 PredictionStatus::TimePredictionWorld(float time, bool bodyCenter) const
{
	return m_Transfrorm->ToWorld(TimePredictionLocal(time, bodyCenter));
}

void PredictionStatus::TimePrediction(Object &predictionPoint, float time) const
{
	const Vec3 place = TimePredictionWorld(time, true);
	if(time == 0 || m_MoveSpeed == 0 || m_TurnSpeed == 0)
		return predictionPoint.SetPose(place, m_Transfrorm->GetRotation());
	// In a right turn the centre lies to her right, so for someone looking at it her course runs
	// to the left; hence the minus.
	const Vec3 alongArc = LookRotation(WorldCenter() - place) * kRight * -Sign(m_TurnSpeed);
	predictionPoint.SetPose(place, LookRotation(alongArc));
}
