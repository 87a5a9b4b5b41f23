#pragma once
// What is thrown in an arc: the shells of main guns, and depth charges.
#include "battle/units/projectiles/projectile.h"

// A parabola from one point to another, flown at an even speed over the ground. Its lower end lies at sea level.
class Arc {
public:
	Arc() = default;
	Arc(Vec3 start, Vec3 target, float speed, float gravity);

	Vec3 At(float time) const;
	float Duration() const { return m_Time; }

private:
	Vec3 m_Start{0}, m_SetDir{0};
	float m_Gravity = 0, m_Time = 0;
	float m_Climb = 0; // its upward speed at the start
};

class BallisticProjectile : public Projectile {
protected:
	void Throw(int num, ShootType shootType, int gunType, UnitControl_Ship &requester, Vec3 shootPos, Vec3 targetPos,
	           float gravity);
	void SetMovePoint();
	bool HasArrived() const { return m_MoveTime >= m_Arc.Duration(); }

private:
	Arc m_Arc;
	float m_MoveTime = 0;
};

class ShootMainGun : public BallisticProjectile {
public:
	using Projectile::Init;
	void Init(int num, ShootType shootType, int gunType, UnitControl_Ship &requester, Vec3 shootPos, Vec3 targetPos);

private:
	void Move() override;
	void Result() override;
};

// Sinks for a second where it fell, then hurts every dived enemy around.
class ShootDepthCharge : public BallisticProjectile {
public:
	using Projectile::Init;
	void Init(int num, ShootType shootType, int gunType, UnitControl_Ship &requester, Vec3 shootPos, Vec3 targetPos);

private:
	void Move() override;
	void Dive() override;
	void Result() override;

	float m_DiveTime = 0;
};
