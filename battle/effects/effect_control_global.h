#pragma once
// The battle's one owner of projectiles and of the bursts that show weapons firing and hitting.
// All that a battle needs is made at its start; a pool that runs dry grows by one.
#include <array>

#include "core/game.h"
#include "core/records/enums.h"

class ShootAirBomb;
class ShootAirTorpedo;
class ShootDepthCharge;
class ShootMainGun;
class ShootTorpedo;
class UnitControl;
class UnitControl_Aircraft;
class WeaponEmitControl;
struct UnitEffect;

// Flashes, splashes and hits of main guns come in three sizes.
enum class CalibreClass { DD, CA, BB };
CalibreClass CalibreClassOf(float millimetres);

class EffectControl_Global {
public:
	template<class Shot>
	struct Pool {
		Handle<Shot> m_Origin;
		std::vector<Handle<Shot>> m_Shots;
	};

	// The root's children are the templates: the card "gunnery_effects".
	void Init(Object &root);

	// A muzzle flash, and its sound when asked for. Aircraft guns have no requester.
	void UseFire(const UnitControl *requester, ShootType shootType, int gunType, Vec3 shootPos, Quat shootRot, bool audioPlay);

	// Launches a ship's shell, torpedo or depth charge.
	void UseShoot(UnitControl &requester, ShootType shootType, int gunType, Vec3 shootPos, Vec3 targetPos);
	// Launches an air torpedo or a bomb; its damage is in the aircraft's specification.
	void UseShoot(ShootType shootType, UnitControl_Aircraft &requester, Vec3 shootPos, Vec3 targetPos);

	void UseHit(const ShootMainGun &shootMainGun);
	void UseHit(const UnitEffect *gameEffect, Vec3 hitPos);                                       // secondary guns
	void UseHit(const UnitEffect *gameEffect, ShootType shootType, HitType hitType, Vec3 hitPos); // ships' torpedoes
	void UseHit(ShootType shootType, HitType hitType, Vec3 hitPos); // depth charges, mines, and what aircraft drop
	void UseCrash(Vec3 point, bool inWater);                        // of an aircraft's wreck, which sounds by itself

	Obj m_Root;
	Pool<ShootMainGun> m_ShootMainGunA, m_ShootMainGunE;
	Pool<ShootTorpedo> m_ShootTorpedoA, m_ShootTorpedoE;
	Pool<ShootDepthCharge> m_ShootDepthCharge;
	Pool<ShootAirBomb> m_ShootAirBomb;
	Pool<ShootAirTorpedo> m_ShootAirTorpedoA, m_ShootAirTorpedoE;

private:
	using Emitter = Handle<WeaponEmitControl>;
	struct MainGunEmitters {
		Emitter fire, water, ground;
		std::array<Emitter, 3> hit; // by PierceStatus
	};

	Emitter SetEmitter(const std::string &name) const;
	const MainGunEmitters &EmittersOf(const UnitControl &unit, int gunType) const;

	std::array<MainGunEmitters, 3> m_MainGun; // by CalibreClass
	Emitter m_SecondaryGun_Fire, m_Torpedo_Fire, m_DepthCharge_Fire, m_AAGun_Fire, m_AirGun_Fire;
	Emitter SecondaryGun_Hit, m_Torpedo_Hit, m_DepthCharge_Hit, m_DepthCharge_Hit_Water, m_AirBomb_Hit, m_AirBomb_Water,
	        m_AirTorpedo_Hit, m_SeaMine_Hit;
};
