#pragma once
// Torpedoes drop into the water and run along its surface until they strike or have passed their
// aim. A submarine's turn slowly towards the nearest enemy.
#include "battle/effects/particle_group.h"
#include "battle/units/projectiles/projectile.h"

class UnitControl_Aircraft;

class TorpedoRun : public Projectile {
public:
	void Init() override;

protected:
	void StartRun(Vec3 shootPos, Vec3 targetPos, float speed);
	// One frame's way; true when it is in the water.
	bool SetMovePoint();
	// What it has run into on that way.
	Obstacle FindObstacleInWater() const;
	bool HasPassedTarget() const;
	void EndRun(HitType hitType);
	Vec3 WakePosition() const;
	void Result() override;

private:
	void ShowWake();

	float m_UpSpeed = 0;
	Obj m_TorpedoWake;
	ParticleGroup m_TorpedoWakes;
	Obj m_AllyArrow, m_EnemyArrow; // tell from afar whose it is and where it is going
};

class ShootTorpedo : public TorpedoRun {
public:
	using TorpedoRun::Init;
	void Init(int num, ShootType shootType, int gunType, UnitControl_Ship &requester, Vec3 shootPos, Vec3 targetPos);

private:
	void Move() override;
	void Result() override;
	void Home();

	bool m_TraceType = false;  // it homes
	bool m_TraceStart = false; // it has found a ship
	float m_TraceTime = 0;     // the end of its run
	float m_TraceLiveTime = 0; // from its first launch, and kept for all later ones
};

class ShootAirTorpedo : public TorpedoRun {
public:
	using TorpedoRun::Init;
	void Init(int num, ShootType shootType, UnitControl_Aircraft &requester, Vec3 shootPos, Vec3 targetPos);

	Handle<UnitControl_Aircraft> m_UC_Aircraft;

private:
	void Move() override;
	void Result() override;
};
