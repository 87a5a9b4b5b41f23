/*
 * Flies shells and depth charges along an arc that is fixed at launch. Throw builds the arc, and
 * on each step SetMovePoint adds the frame's time and reads the new position from it. A shell
 * searches every step of its way for an obstacle and goes from Move straight to Result. A depth
 * charge searches for none: it flies to its target point, waits in Dive, hurts the dived ships in
 * range and then reaches Result.
 */
#include "battle/units/projectiles/ballistic.h"

#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/ship/unit_control_ship.h"

COMPONENT(ShootMainGun)
COMPONENT(ShootDepthCharge)

namespace {

constexpr float kShellGravity = 30, kChargeGravity = 9.8f;
constexpr float kShortestFlight = 1e-4f; // a shot at the gun's own place has no arc
constexpr float kTrailDelay = 0.1f, kEndInterval = 1;
constexpr float kDiveDelay = 1;
constexpr float kBlastRange = 10, kDamageAtTheEdge = 1000;

} // namespace

// The time is worked out from m_SetDir, so the class must declare m_SetDir before m_Time. Only the
// distance over the ground counts; a difference in height does not lengthen the flight.
Arc::Arc(Vec3 start, Vec3 target, float speed, float gravity)
    : m_SetDir(Level(target - start)), m_Gravity(gravity), m_Time(glm::length(m_SetDir) / speed)
{
	const float rise = target.y - start.y;
	// Heights are shifted to bring the lower end to 0. From 10 down to 0 the arc starts at 10;
	// from 10 up to 30 it starts at 0 and ends at 20.
	m_Start = {start.x, std::max(0.f, -rise), start.z};
	// The climb is chosen so that the height gained at m_Time is exactly the rise. Over 300 on the
	// level, at a speed of 100 and a gravity of 30, the flight lasts 3 seconds, the climb is 45
	// and the top, after 1.5 seconds, is at 33.75.
	if(m_Time > kShortestFlight)
		m_Climb = rise / m_Time + gravity / 2 * m_Time;
}

Vec3 Arc::At(float time) const
{
	// A frame that ends after the flight must not carry the shell on into the sea: it would dive short of its target.
	time = std::min(time, m_Time);
	const float share = m_Time > 0 ? time / m_Time : 1;
	return m_Start + m_SetDir * share + kUp * ((m_Climb - m_Gravity / 2 * time) * time);
}

void BallisticProjectile::Throw(int num, ShootType shootType, int gunType, UnitControl_Ship &requester, Vec3 shootPos,
                                Vec3 targetPos, float gravity)
{
	m_GunType = gunType;
	m_Speed = requester.m_SpecStatus->ShootSpeed(shootType);
	m_Direction = Normalise(Level(targetPos - shootPos));
	m_Arc = Arc(shootPos, targetPos, m_Speed, gravity);
	m_MoveTime = 0;
	Launch(num, shootType, *requester.m_UnitControl, requester.m_Legion, shootPos, targetPos);
}

void BallisticProjectile::SetMovePoint()
{
	m_MoveTime += FrameTime();
	const Vec3 before = std::exchange(m_Position, m_Arc.At(m_MoveTime));
	Place(m_Position - before);
}

// --- Shells

void ShootMainGun::Init(int num, ShootType shootType, int gunType, UnitControl_Ship &requester, Vec3 shootPos, Vec3 targetPos)
{
	// Penetration and fall angle are settled here from the range aimed at, not from where the
	// shell ends up striking.
	m_AttackSpec.SetData(requester.m_SpecStatus->MainGun, gunType, shootPos, targetPos);
	Throw(num, shootType, gunType, requester, shootPos, targetPos, kShellGravity);
}

void ShootMainGun::Move()
{
	// SetMovePoint overwrites m_Position, and the search needs both ends of this step's way.
	const Vec3 before = m_Position;
	SetMovePoint();
	ShowTrailAfter(kTrailDelay);
	const Obstacle obstacle = FindObstacle(before, m_Position, m_Legion);
	if(obstacle.land)
		EndOnLand();
	else if(obstacle.ship) {
		obstacle.ship->HitCheck_MainGun(*this, obstacle.hit);
		m_Sequence = Sequence::Result;
	} else if(HasArrived())
		EndInWater();
}

void ShootMainGun::Result()
{
	if(m_HitType == HitType::Sink)
		SplashShips([this](UnitControl_Ship &ship) { ship.HitCheck_MainGun_NearMiss(*this); });
	Effects().UseHit(*this);
	EndIn(kEndInterval);
}

// --- Depth charges

void ShootDepthCharge::Init(int num, ShootType shootType, int gunType, UnitControl_Ship &requester, Vec3 shootPos, Vec3 targetPos)
{
	m_AttackSpec.m_Damage = requester.m_SpecStatus->DepthCharge.Damage;
	Throw(num, shootType, gunType, requester, shootPos, targetPos, kChargeGravity);
}

void ShootDepthCharge::Move()
{
	SetMovePoint();
	if(!HasArrived())
		return;
	m_DiveTime = GameTime() + kDiveDelay;
	// Dive measures its distances from this point, and Result shows the burst there.
	m_HitPoint = Manager_Game::Instance()->WaterEffPos(m_Position);
	m_Sequence = Sequence::Dive;
	Effects().UseHit(ShootType::DepthCharge, HitType::Sink, m_Position);
	ShowBody(false);
}

void ShootDepthCharge::Dive()
{
	if(m_DiveTime >= GameTime())
		return;
	// Kept aside because the loop overwrites m_Damage for each ship; otherwise the second would be
	// reckoned from the first one's share.
	const float fullDamage = float(m_AttackSpec.m_Damage);
	for(const Ref<UnitControl> &unit : Manager_Game::Instance()->m_StageLevelUnit) {
		if(unit->UnitType != UnitType::Ship || unit->YaxisType != YaxisStatus::Dive || unit->m_Legion == m_Legion ||
		   unit->Survivability == 0 || unit->ObjectiveComplete)
			continue;
		const float rate = glm::distance(unit->GetCurrentPos(), m_HitPoint) / kBlastRange;
		if(rate > 1)
			continue;
		// The damage runs from full at the centre to 1000 at the edge. A charge of 3000 at a
		// distance of 5 has a rate of 0.5 and does 2000.
		m_AttackSpec.m_Damage = CeilToInt(Lerp(kDamageAtTheEdge, fullDamage, 1 - rate));
		unit->UC_Ship->HitCheck_DepthCharge(*this);
	}
	m_Sequence = Sequence::Result;
}

void ShootDepthCharge::Result()
{
	Effects().UseHit(ShootType::DepthCharge, HitType::Normal, m_HitPoint);
	EndIn(kEndInterval);
}
