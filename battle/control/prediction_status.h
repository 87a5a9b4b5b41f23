#pragma once
// A ship's manoeuvre record: her hull's box, where she is, and where she will be if she keeps her speed and her
// rate of turn. She refreshes it from her movement step; fire control, path checks, wakes and the camera ask it.
// A speed v and a turn of w degrees a second give a circle of radius 90 / |w| x v.
#include "core/game.h"
#include "core/records/enums.h"

class UnitControl_Ship;

class PredictionStatus {
public:
	Obj m_Transfrorm;     // the ship's root
	Vec3 m_BodyCenter{0}; // in her own space
	float m_Length = 0, m_Beam = 0;
	Vec3 m_Position{0}, m_Forward = kForward, m_Right = kRight, m_Up = kUp; // at the last refresh
	float m_MoveSpeed = 0;
	float m_TurnSpeed = 0; // degrees a second, to the right
	float m_TurnRadius = 0;
	Vec3 m_Center{0}; // of the turning circle, from m_Position
	float m_NeedTurnTime = 0;
	float m_MaxMoveSpeed = 0;
	float m_MaxSteeringRadius = 0; // of the tightest circle at top speed
	Vec3 m_MaxSteeringCenter{0};
	MoveAxis m_Move = MoveAxis::Neutral;
	TurnAxis m_Turn = TurnAxis::Neutral;

	PredictionStatus() = default;
	PredictionStatus(Obj transform, Vec3 bodyCenter, float length, float beam, float moveSpeed, float angleSpeed, float rud,
	                 float rudMax, float moveSpeedMax);

	void SetData(float angleSpeed, float rud, float rudMax, float moveSpeed, float moveSpeedMax, MoveAxis moveAxis,
	             TurnAxis turnAxis);

	Vec3 WorldCenter() const { return m_Position + m_Center; }
	Vec3 WorldMaxSteeringCenter() const { return m_Position + m_MaxSteeringCenter; }
	// The change of heading that is still made while the rudder returns to the middle.
	static float NeedStopTurnSpeed(float rudderAngle, float rudderSpeed);
	static float NeedMoveSpeedDeltaDistance(float speedDelta, float accel) { return speedDelta * speedDelta / (2 * accel); }

	// --- The hull
	Vec3 BodyCenterLocal() const { return m_BodyCenter; }
	Vec3 BodyCenterWorld() const
	{
		return m_Position + m_Right * m_BodyCenter.x + m_Up * m_BodyCenter.y + m_Forward * m_BodyCenter.z;
	}
	Vec3 BodyPointWorld(Vec3 rate) const; // x in beams, z in lengths, y as it is
	bool BodyVolumeCheck(Vec3 point, float volumeDelta = 0) const;
	Vec3 BodyVolume(bool forward) const; // the bow, or the stern
	Vec3 BodyTrailPointWorld(bool right) const;

	// --- Where she will be after that many seconds
	Vec3 TimePredictionLocal(float time, bool bodyCenter) const;
	Vec3 TimePredictionWorld(float time, bool bodyCenter) const;
	void TimePrediction(Object &predictionPoint, float time) const; // a marker, facing along her arc

private:
	void Follow(float turnSpeed, float rud, float rudMax, float moveSpeed, float moveSpeedMax);
};
