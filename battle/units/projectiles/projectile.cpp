/*
 * Runs the round that projectiles share, from the pool through flight and result and back. Init
 * prepares the template, Launch starts a round, and OnStep calls the handler for the current
 * m_Sequence, which the handlers themselves move on. Derived classes supply Move and Result, and
 * Result hands over to EndIn, after which the shot is parked. The flight is reckoned on
 * m_Position; the object in the scene merely follows it.
 */
#include "battle/units/projectiles/projectile.h"

#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/units/ship/unit_control_ship.h"
#include "engine/effects/ribbon.h"

// Only the nearest thing counts: a friendly hull hides whatever lies behind it on this frame's way.
Obstacle FindObstacle(Vec3 from, Vec3 to, Legion shooter)
{
	static const int island = LayerNumber("Island"), allyShip = LayerNumber("AllyShip"), enemyShip = LayerNumber("EnemyShip");
	Obstacle obstacle{RaycastSegment(from, to)};
	if(!obstacle.hit)
		return obstacle;
	const int layer = obstacle.hit.Layer();
	obstacle.land = layer == island;
	// A hull of the shooter's own side leaves both land and ship unset, so the callers let the
	// shot fly on. A neutral shooter matches neither case and never gets a ship.
	if((layer == allyShip && shooter == Legion::Enemy) || (layer == enemyShip && shooter == Legion::Ally))
		obstacle.ship = obstacle.hit.object->GetAbove<UnitControl_Ship>();
	return obstacle;
}

bool IsNearMiss(const UnitControl &unit, Legion shooter, Vec3 point, float range)
{
	const bool isFoe = unit.m_Legion != shooter && unit.m_Legion != Legion::Neutral;
	return isFoe && !unit.IsObject() && unit.YaxisType == YaxisStatus::Surface && unit.Survivability != 0 &&
	       !unit.ObjectiveComplete && unit.GetVolumeCheck(point, range);
}

EffectControl_Global &Projectile::Effects() { return *Manager_Game::Instance()->m_GlobalEffectControl; }

// --- Its round

void Projectile::Init()
{
	GetObject().SetActive(false);
	m_Shown = !Manager_Game::Instance()->m_EditControl.m_CasualMode;
	m_Body = Find("Body");
	m_Trail = GetObject().GetAllBelow<TrailRenderer>(true);
	SetTrail(false);
	if(m_Shown)
		return;
	// The list is emptied first, so that SetTrail cannot reach for trails that go with the parts.
	m_Trail.clear();
	for(const Obj &part : GetObject().Children())
		Destroy(part);
}

// Its direction is set by now.
void Projectile::Launch(int num, ShootType shootType, UnitControl &shooter, Legion legion, Vec3 shootPos, Vec3 targetPos)
{
	m_Num = num;
	m_Sequence = Sequence::Move;
	m_ShootType = shootType;
	m_UnitControl = &shooter;
	m_Legion = legion;
	m_ShootPoint = m_Position = shootPos;
	m_TargetPoint = targetPos;
	m_LaunchTime = GameTime();
	// It is posed before it is switched on, or it would appear for a moment where its last round
	// ended. The position is set above because Place reads it.
	Place(m_Direction);
	ShowBody(true);
	GetObject().SetActive(true);
}

// One handler runs per step. A new m_Sequence takes effect on the next one, so Result comes a step
// after the hit was found and relies on the position, hit and damage left in the fields.
void Projectile::OnStep()
{
	if(!Manager_Game::Instance())
		return;
	switch(m_Sequence) {
	case Sequence::Move:
		return Move();
	case Sequence::Dive:
		return Dive();
	case Sequence::Result:
		return Result();
	case Sequence::End:
		if(m_EndTime <= GameTime())
			Park();
		return;
	case Sequence::None:
		return;
	}
}

// It stays where it ended for a while, so that its trail can fade.
void Projectile::EndIn(float seconds)
{
	ShowBody(false);
	m_Sequence = Sequence::End;
	m_EndTime = GameTime() + seconds;
}

void Projectile::Park()
{
	m_Sequence = Sequence::None;
	// This also clears m_TrailOn. If it stayed set, the next launch would have its trail from the
	// start, without the delay.
	SetTrail(false);
	GetObject().SetActive(false);
}

// --- How it ends

void Projectile::EndOnLand()
{
	// The whole HitResult is replaced, so pierce status and normal fall back to their defaults and
	// nothing of an earlier round remains.
	static_cast<HitResult &>(*this) = {.m_HitType = HitType::Ground, .m_HitPoint = m_Position};
	m_Sequence = Sequence::Result;
}

void Projectile::EndInWater()
{
	static_cast<HitResult &>(*this) = {.m_HitType = HitType::Sink,
	                                   .m_HitPoint = Manager_Game::Instance()->WaterEffPos(m_Position)};
	m_Sequence = Sequence::Result;
}

// The index is moved on before the unit is tested, so the next call resumes behind the ship
// returned. With near misses at 1 and 3 of four units, the calls return those two ships, leaving
// the index at 2 and 4, and then null. Null ends the loop in SplashShips, so a unit that passes
// the test must have its UC_Ship.
UnitControl_Ship *Projectile::NextNearMiss(size_t &unitNum) const
{
	const Records<UnitControl> &units = Manager_Game::Instance()->m_StageLevelUnit;
	while(unitNum < units.size())
		if(const UnitControl &unit = *units[unitNum++]; IsNearMiss(unit, m_Legion, m_Position))
			return unit.UC_Ship;
	return nullptr;
}

// --- What is seen and heard of it

void Projectile::Place(Vec3 forward)
{
	// A zero vector gives no direction to look in, so the old rotation is kept, as when a shot has
	// not moved in a step.
	if(m_Shown)
		GetObject().SetPose(m_Position, forward == kZero ? GetObject().GetRotation() : LookRotation(forward));
}

void Projectile::ShowBody(bool shown)
{
	if(m_Body)
		m_Body->SetActive(shown);
}

void Projectile::ShowTrailAfter(float delay)
{
	if(m_Shown && !m_TrailOn && GameTime() >= m_LaunchTime + delay)
		SetTrail(true);
}

void Projectile::SetTrail(bool activeCheck)
{
	m_TrailOn = activeCheck;
	for(const Handle<TrailRenderer> &trail : m_Trail)
		trail->SetEnabled(activeCheck);
}

void Projectile::StartFallSound()
{
	fallSE = Manager_Game::Instance()->m_AudioControl->PlayAudioSE("FX_Plane_BombDrop_0", 1, m_Position);
	if(fallSE)
		fallSE->GetObject().SetParent(&GetObject(), false);
}

// May be called again at no cost: after the first call the handle is empty. Torpedoes from
// aircraft rely on this, calling it on every step in the water.
void Projectile::StopFallSound()
{
	// On a long fall the whistle ends by itself, and its source may be playing for somebody else by now.
	if(fallSE && fallSE->GetObject().GetParent() == &GetObject()) {
		fallSE->GetObject().SetParent(nullptr);
		fallSE->Stop();
	}
	fallSE = nullptr;
}
