#pragma once
// What shells, torpedoes, depth charges and bombs have in common. Each comes from a pool, flies by
// itself, finds its own hit and goes back. While it is free it is switched off and costs nothing;
// its object follows it only in a battle that shows projectiles.
#include "battle/units/battle_space.h"
#include "battle/units/projectiles/attack_spec.h"
#include "engine/physics/queries.h"

namespace engine {
class SoundSource;
class TrailRenderer;
} // namespace engine
class EffectControl_Global;
class UnitControl;
class UnitControl_Ship;

// How much farther than her hull a burst in the water is felt by a ship.
constexpr float kNearMissRange = 5;

// What a shot has met on one frame's way: land, a ship of the other side, or nothing that stops it.
struct Obstacle {
	RayHit hit;
	bool land = false;
	UnitControl_Ship *ship = nullptr;
};
Obstacle FindObstacle(Vec3 from, Vec3 to, Legion shooter);

// Whether a burst in the water at that point is a near miss for this unit.
bool IsNearMiss(const UnitControl &unit, Legion shooter, Vec3 point, float range = kNearMissRange);

class Projectile : public Component, public HitResult {
public:
	enum class Sequence { None, Move, Dive, Result, End }; // None: free in its pool

	// Prepares the template of a pool, before it is copied.
	virtual void Init();
	void OnStep() override;

	int m_Num = 0; // in its pool
	Sequence m_Sequence = Sequence::None;
	ShootType m_ShootType = ShootType::None;
	int m_GunType = 0;
	UnitControl *m_UnitControl = nullptr; // the ship that fired, or the aircraft's carrier
	Legion m_Legion = Legion::Neutral;
	AttackSpec m_AttackSpec;
	Vec3 m_ShootPoint{0}, m_TargetPoint{0}, m_Direction{0};
	Vec3 m_Position{0};
	float m_Speed = 10;

protected:
	static EffectControl_Global &Effects();

	void Launch(int num, ShootType shootType, UnitControl &shooter, Legion legion, Vec3 shootPos, Vec3 targetPos);
	virtual void Move() = 0;
	virtual void Dive() {}
	virtual void Result() = 0;
	void EndIn(float seconds);

	void Place(Vec3 forward);
	void ShowBody(bool shown);
	// The trail begins a moment after the launch, clear of whoever fired.
	void ShowTrailAfter(float delay);
	// The whistle of what an aircraft drops goes down with it.
	void StartFallSound();
	void StopFallSound();

	void EndOnLand();
	void EndInWater();
	// Cuts the damage to what a burst in the water does, and calls `splash` for each ship that feels it.
	template<class Splash>
	void SplashShips(Splash splash)
	{
		m_AttackSpec.m_Damage = CeilToInt(0.05f * float(m_AttackSpec.m_Damage));
		for(size_t next = 0; UnitControl_Ship *ship = NextNearMiss(next);)
			splash(*ship);
	}

	bool m_Shown = false; // not in casual mode

private:
	UnitControl_Ship *NextNearMiss(size_t &unitNum) const;
	void SetTrail(bool activeCheck);
	void Park();

	Obj m_Body; // its mesh and glow, there only in flight
	std::vector<Handle<TrailRenderer>> m_Trail;
	Handle<SoundSource> fallSE;
	bool m_TrailOn = false;
	float m_LaunchTime = 0, m_EndTime = 0;
};
