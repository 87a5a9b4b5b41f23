#pragma once
// A bomb falls in a straight line from its aircraft to the point that it was aimed at.
#include "battle/units/projectiles/projectile.h"

class UnitControl_Aircraft;

class ShootAirBomb : public Projectile {
public:
	using Projectile::Init;
	void Init(int num, ShootType shootType, UnitControl_Aircraft &requester, Vec3 shootPos, Vec3 targetPos);

	Handle<UnitControl_Aircraft> m_UC_Aircraft;

private:
	void Move() override;
	void Result() override;

	float m_Time = 0, m_MoveTime = 0; // of the whole fall, and so far
};
