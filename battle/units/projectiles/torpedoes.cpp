/*
 * Runs torpedoes from ships and aircraft: they fall to the water, go on level at the depth they
 * reached, and strike what lies at the surface above them. StartRun sets the course and must come
 * before Launch, which poses the object by it. On each step SetMovePoint moves the torpedo and
 * tells whether it is in the water; only then do the Move methods look for obstacles or an end of
 * the run. Those of submarines also steer towards ships they hear. Each Result shows its own
 * effect and then calls the shared one, which stops the wake.
 */
#include "battle/units/projectiles/torpedoes.h"

#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/ai/unit_control_ai.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/ship/unit_control_ship.h"

COMPONENT(ShootTorpedo)
COMPONENT(ShootAirTorpedo)

namespace {

constexpr float kGravity = 30;
constexpr float kTrailDelay = 0.3f, kEndInterval = 3;
constexpr float kTraceRange = 100;      // how far a submarine's torpedo hears a ship
constexpr float kTraceTurnSpeed = 2.5f; // degrees a second
constexpr float kTraceRangeTime = 15;   // how long it goes on looking, or following

} // namespace

void TorpedoRun::Init()
{
	Projectile::Init();
	// In casual mode the parts have been destroyed, so the wake and arrows stay unset and may be
	// used only where m_Shown holds.
	if(!m_Shown)
		return;
	m_TorpedoWake = Find("Wake");
	m_TorpedoWakes = ParticleGroup(m_TorpedoWake);
	m_AllyArrow = m_TorpedoWake->Find("Arrow_Ally");
	m_EnemyArrow = m_TorpedoWake->Find("Arrow_Enemy");
}

void TorpedoRun::StartRun(Vec3 shootPos, Vec3 targetPos, float speed)
{
	m_Direction = Normalise(Level(targetPos - shootPos));
	m_Speed = speed;
	m_UpSpeed = 0;
}

bool TorpedoRun::SetMovePoint()
{
	const float frameTime = FrameTime();
	// Gravity acts only above 0. Dropped from 2 with frames of 0.1 seconds, it passes 1.7, 1.1 and
	// 0.2, reaches -1 and runs on at that depth.
	m_UpSpeed = m_Position.y > 0 ? m_UpSpeed - kGravity * frameTime : 0;
	m_Position += (m_Direction * m_Speed + kUp * m_UpSpeed) * frameTime;
	Place(m_Direction);
	// While it is still in the air the callers stop here, so it passes over land and hulls without
	// striking them.
	if(m_Position.y > WakePosition().y)
		return false;
	if(m_Shown)
		ShowWake();
	return true;
}

void TorpedoRun::ShowWake()
{
	// The wake hangs on the torpedo, so it is offset by the way up to the surface.
	m_TorpedoWake->SetLocalPosition(WakePosition() - m_Position);
	m_TorpedoWakes.Play();
	(m_Legion == Legion::Ally ? m_AllyArrow : m_EnemyArrow)->SetActive(true);
	// The wake may begin a little above 0, but the trail waits until the fall is over, so that no
	// ribbon is drawn through the air.
	if(m_Position.y <= 0)
		ShowTrailAfter(kTrailDelay);
}

Vec3 TorpedoRun::WakePosition() const { return Manager_Game::Instance()->WaterEffPos(m_Position); }

// However deep it runs, it strikes what floats above it.
Obstacle TorpedoRun::FindObstacleInWater() const
{
	const Vec3 here = WakePosition();
	// The way is rebuilt backwards from the present position, at the height of the surface: a
	// speed of 40 and a frame of 0.05 seconds give a stretch of 2.
	return FindObstacle(here - m_Direction * (m_Speed * FrameTime()), here, m_Legion);
}

// One without a direction has nowhere to go.
bool TorpedoRun::HasPassedTarget() const { return m_Direction == kZero || glm::dot(m_TargetPoint - m_Position, m_Direction) < 0; }

// Sets no hit point, since the Result methods here show their effect at WakePosition.
void TorpedoRun::EndRun(HitType hitType)
{
	m_HitType = hitType;
	m_Sequence = Sequence::Result;
}

void TorpedoRun::Result()
{
	if(m_Shown) {
		m_TorpedoWakes.Stop();
		m_AllyArrow->SetActive(false);
		m_EnemyArrow->SetActive(false);
	}
	EndIn(kEndInterval);
}

// --- From a ship

void ShootTorpedo::Init(int num, ShootType shootType, int gunType, UnitControl_Ship &requester, Vec3 shootPos, Vec3 targetPos)
{
	const O_TorpedoSpec &spec = requester.m_SpecStatus->Torpedo;
	m_GunType = gunType;
	m_AttackSpec.m_Damage = spec.Damage[size_t(gunType)];
	StartRun(shootPos, targetPos, spec.TorpedoSpeed[size_t(gunType)]);
	m_TraceType = requester.m_UnitType == UnitType::Ship && requester.m_MainCategory == MainCategory::SS;
	if(m_TraceType) {
		if(m_TraceLiveTime == 0 && m_Speed > 0)
			m_TraceLiveTime = glm::distance(shootPos, targetPos) / m_Speed;
		m_TraceStart = false;
		// The deadline while no ship has been heard: the time of the run and 15 seconds more. A
		// run of 600 at a speed of 30 takes 20 seconds, which allows 35.
		m_TraceTime = GameTime() + m_TraceLiveTime + kTraceRangeTime;
	}
	Launch(num, shootType, *requester.m_UnitControl, requester.m_Legion, shootPos, targetPos);
}

void ShootTorpedo::Home()
{
	const UnitControl *target = UnitControl_AI::GetTorpedoTraceTarget(m_Legion, m_Position, kTraceRange);
	if(!target)
		return;
	// The first contact replaces the deadline with 15 seconds from now. Later contacts do not
	// extend it, so a torpedo cannot follow a ship for ever.
	if(!std::exchange(m_TraceStart, true))
		m_TraceTime = GameTime() + kTraceRangeTime;
	const Vec3 right = RightOf(m_Direction);
	const float turn = Sign(glm::dot(target->GetCurrentPos() - m_Position, right)) * kTraceTurnSpeed * FrameTime();
	// Adding the tangent of the angle sideways to a direction of length 1 turns it by just that
	// angle. At 2.5 degrees a second, the 15 seconds of following allow 37.5 degrees at most.
	m_Direction = Normalise(m_Direction + right * std::tan(turn * kDegToRad));
}

// Steering comes before moving, so the new course counts in this step. A homing torpedo runs past
// its target point until its deadline; the others end once that point lies behind them.
void ShootTorpedo::Move()
{
	if(m_TraceType)
		Home();
	if(!SetMovePoint())
		return;
	const Obstacle obstacle = FindObstacleInWater();
	if(obstacle.land)
		EndRun(HitType::Ground);
	else if(obstacle.ship) {
		obstacle.ship->HitCheck_Torpedo(*this);
		m_Sequence = Sequence::Result;
	} else if(m_TraceType ? m_TraceTime < GameTime() : HasPassedTarget())
		EndRun(HitType::Out);
}

void ShootTorpedo::Result()
{
	// The effect is taken from the unit that fired, which must therefore still exist when its
	// torpedo ends.
	Effects().UseHit(m_UnitControl->TorpedoEffect.get(), m_ShootType, m_HitType, WakePosition());
	TorpedoRun::Result();
}

// --- From an aircraft

void ShootAirTorpedo::Init(int num, ShootType shootType, UnitControl_Aircraft &requester, Vec3 shootPos, Vec3 targetPos)
{
	const O_TorpedoBomberSpec &spec = requester.m_SpecStatus->TorpedoBomber;
	m_UC_Aircraft = &requester;
	m_AttackSpec.m_Damage = spec.Damage;
	StartRun(shootPos, targetPos, spec.TorpedoSpeed);
	Launch(num, shootType, *requester.m_MotherShip->m_UnitControl, requester.m_Legion, shootPos, targetPos);
	StartFallSound();
}

void ShootAirTorpedo::Move()
{
	if(!SetMovePoint())
		return;
	// The whistle belongs to the fall and ends on the first step in the water.
	StopFallSound();
	const Obstacle obstacle = FindObstacleInWater();
	if(obstacle.land)
		EndRun(HitType::Ground);
	else if(obstacle.ship) {
		obstacle.ship->HitCheck_AirTorpedo(*this);
		m_Sequence = Sequence::Result;
	} else if(HasPassedTarget())
		EndRun(HitType::Out);
}

void ShootAirTorpedo::Result()
{
	Effects().UseHit(m_ShootType, m_HitType, WakePosition());
	TorpedoRun::Result();
}
