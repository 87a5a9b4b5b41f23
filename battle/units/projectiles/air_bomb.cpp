/*
 * Drops a bomb from an aircraft and follows it down to land, a ship of the other side or the
 * water. Init takes speed and damage from the aircraft and launches; Move runs once a step until
 * something ends the fall, and Result then shows the burst and lets the bomb go back after a
 * delay.
 */
#include "battle/units/projectiles/air_bomb.h"

#include "battle/effects/effect_control_global.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/ship/unit_control_ship.h"

COMPONENT(ShootAirBomb)

namespace {

constexpr float kTrailDelay = 0.1f, kEndInterval = 3;

} // namespace

void ShootAirBomb::Init(int num, ShootType shootType, UnitControl_Aircraft &requester, Vec3 shootPos, Vec3 targetPos)
{
	m_UC_Aircraft = &requester;
	m_AttackSpec.SetData(requester.m_SpecStatus->DiveBomber);
	m_Direction = Normalise(targetPos - shootPos);
	// A dive bomber's keeps the speed of the dive.
	m_Speed = requester.m_MainCategory == MainCategory::DB ? requester.speed : requester.m_FlatBomberSpec.FallSpeed;
	// Without speed there is no fall time, and the bomb arrives on its first step.
	m_Time = m_Speed > 0 ? glm::distance(shootPos, targetPos) / m_Speed : 0;
	m_MoveTime = 0;
	Launch(num, shootType, *requester.m_MotherShip->m_UnitControl, requester.m_Legion, shootPos, targetPos);
	StartFallSound();
}

void ShootAirBomb::Move()
{
	m_MoveTime += FrameTime();
	// This test also keeps a fall time of zero from being divided by. A fall of 300 at a speed of
	// 100 takes 3 seconds, so after 1.5 the bomb is half way.
	const bool hasArrived = m_Time <= m_MoveTime;
	const Vec3 before = std::exchange(m_Position, Lerp(m_ShootPoint, m_TargetPoint, hasArrived ? 1 : m_MoveTime / m_Time));
	Place(m_Direction);
	ShowTrailAfter(kTrailDelay);
	const Obstacle obstacle = FindObstacle(before, m_Position, m_Legion);
	if(obstacle.land)
		EndOnLand();
	else if(obstacle.ship) {
		obstacle.ship->HitCheck_AirBomb(*this, obstacle.hit);
		m_Sequence = Sequence::Result;
	} else if(hasArrived)
		EndInWater();
}

void ShootAirBomb::Result()
{
	// Only a burst in the water splashes; a direct hit leaves the neighbours alone.
	if(m_HitType == HitType::Sink)
		SplashShips([this](UnitControl_Ship &ship) { ship.HitCheck_AirBomb_NearMiss(*this); });
	Effects().UseHit(m_ShootType, m_HitType, m_HitPoint);
	StopFallSound();
	EndIn(kEndInterval);
}
