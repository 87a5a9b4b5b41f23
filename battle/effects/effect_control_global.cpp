/*
 * Firing and hits are turned into bursts from shared emitters and sounds from the audio control,
 * while UseShoot sends projectiles out of pools that are filled in advance. Init must run before
 * all else, since it finds the emitters and the projectile templates by name below the root. Which
 * gun emitter is used follows from the calibre, through CalibreClassOf. In casual mode UseFire and
 * UseHit return at once, but UseShoot still launches, so the battle itself goes on.
 */
#include "battle/effects/effect_control_global.h"

#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/effects/weapon_emit_control.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/projectiles/air_bomb.h"
#include "battle/units/projectiles/ballistic.h"
#include "battle/units/projectiles/torpedoes.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

template<class Shot>
using Pool = EffectControl_Global::Pool<Shot>;

Manager_Game &Game() { return *Manager_Game::Instance(); }
EffectControl_Audio &Audio() { return *Game().m_AudioControl; }
bool IsCasual() { return Game().m_EditControl.m_CasualMode; }

template<class Shot>
void Grow(Pool<Shot> &pool)
{
	pool.m_Shots.push_back(Clone(&pool.m_Origin->GetObject())->template Get<Shot>());
}

template<class Shot>
void Fill(Pool<Shot> &pool, const Object &root, std::string_view name, int count)
{
	// The template is set up before the first copy is taken. The count is only a starting size, as
	// Launch adds more when needed.
	pool.m_Origin = root.Find<Shot>(name);
	pool.m_Origin->Init();
	while(int(pool.m_Shots.size()) < count)
		Grow(pool);
}

// The first free one goes.
template<class Shot, class... Arguments>
void Launch(Pool<Shot> &pool, Arguments &&...arguments)
{
	// A shot is free while its sequence is None. If all 200 of a pool are under way, the search
	// ends at 200, one more is cloned, and it is launched as number 200.
	size_t num = 0;
	while(num < pool.m_Shots.size() && pool.m_Shots[num]->m_Sequence != Projectile::Sequence::None)
		num++;
	if(num == pool.m_Shots.size())
		Grow(pool);
	pool.m_Shots[num]->Init(int(num), arguments...);
}

// Neutrals have no pool.
template<class Shot, class... Arguments>
void LaunchFor(Legion legion, Pool<Shot> &ally, Pool<Shot> &enemy, Arguments &&...arguments)
{
	// Any legion other than Ally and Neutral draws from the enemy pool.
	if(legion != Legion::Neutral)
		Launch(legion == Legion::Ally ? ally : enemy, arguments...);
}

const UnitEffect *MainGunEffect(const UnitControl &unit, int gunType)
{
	// The cast turns a negative gun type into a huge number, so -1 fails the test as well. With no
	// effect the audio control plays nothing.
	return size_t(gunType) < unit.MainGunEffect.size() ? unit.MainGunEffect[size_t(gunType)].get() : nullptr;
}

} // namespace

CalibreClass CalibreClassOf(float millimetres)
{
	// The limits belong to the larger class: 202 is DD, 203 is CA, 304 is still CA and 305 is BB.
	return millimetres < 203 ? CalibreClass::DD : millimetres < 305 ? CalibreClass::CA : CalibreClass::BB;
}

void EffectControl_Global::Init(Object &root)
{
	m_Root = &root;
	// The order must match CalibreClass, because EmittersOf uses that value as the index.
	const char *const classes[] = {"MainGun_DD_", "MainGun_CA_", "MainGun_BB_"};
	for(size_t calibre = 0; calibre < m_MainGun.size(); calibre++) {
		const std::string gun = classes[calibre];
		// The three hit emitters stand in the order of PierceStatus, which UseHit casts to an
		// index. Swapping them would show the wrong burst without any error.
		m_MainGun[calibre] = {SetEmitter(gun + "Fire"),
		                      SetEmitter(gun + "Hit_Water"),
		                      SetEmitter(gun + "Hit_Ground"),
		                      {SetEmitter(gun + "Hit_NP"), SetEmitter(gun + "Hit_P"), SetEmitter(gun + "Hit_OP")}};
	}
	m_SecondaryGun_Fire = SetEmitter("SecondaryGun_Fire");
	m_Torpedo_Fire = SetEmitter("Torpedo_Fire");
	m_DepthCharge_Fire = SetEmitter("DepthCharge_Fire");
	m_AAGun_Fire = SetEmitter("AAGun_Fire");
	m_AirGun_Fire = SetEmitter("AirGun_Fire");
	SecondaryGun_Hit = SetEmitter("SecondaryGun_Hit");
	m_Torpedo_Hit = SetEmitter("Torpedo_Hit");
	m_DepthCharge_Hit = SetEmitter("DepthCharge_Hit");
	m_DepthCharge_Hit_Water = SetEmitter("DepthCharge_Hit_Water");
	m_AirBomb_Hit = SetEmitter("AirBomb_Hit");
	m_AirBomb_Water = SetEmitter("AirBomb_Water");
	m_AirTorpedo_Hit = SetEmitter("AirTorpedo_Hit");
	m_SeaMine_Hit = SetEmitter("SeaMine_Hit");

	Fill(m_ShootMainGunA, root, "ShootMainGunA", 200);
	Fill(m_ShootMainGunE, root, "ShootMainGunE", 200);
	Fill(m_ShootTorpedoA, root, "ShootTorpedoA", 50);
	Fill(m_ShootTorpedoE, root, "ShootTorpedoE", 50);
	Fill(m_ShootDepthCharge, root, "ShootDepthCharge", 50);
	Fill(m_ShootAirBomb, root, "ShootAirBomb", 30);
	Fill(m_ShootAirTorpedoA, root, "ShootAirTorpedoA", 30);
	Fill(m_ShootAirTorpedoE, root, "ShootAirTorpedoE", 30);
}

EffectControl_Global::Emitter EffectControl_Global::SetEmitter(const std::string &name) const
{
	Emitter emitter = m_Root->Find<WeaponEmitControl>(name);
	// In casual mode the emitter is switched off and not initialised, but the handle is still
	// kept.
	if(IsCasual())
		emitter->GetObject().SetActive(false);
	else
		emitter->Init(Game().m_EditControl.m_WeaponEffect_Type);
	return emitter;
}

const EffectControl_Global::MainGunEmitters &EffectControl_Global::EmittersOf(const UnitControl &unit, int gunType) const
{
	// The gun type has to be a valid position in the ship's list of calibres; unlike
	// MainGunEffect, this has no fallback.
	return m_MainGun[size_t(CalibreClassOf(unit.UC_Ship->m_SpecStatus->MainGun.Size[size_t(gunType)]))];
}

// --- Firing

void EffectControl_Global::UseFire(const UnitControl *requester, ShootType shootType, int gunType, Vec3 shootPos, Quat shootRot,
                                   bool audioPlay)
{
	if(IsCasual())
		return;
	// The shared end of all cases: the sound depends on audioPlay, the flash does not. Passing no
	// effect gives a flash without a sound.
	auto fire = [&](const Emitter &flash, const UnitEffect *sound) {
		if(audioPlay)
			Audio().PlayAudioSE(sound, "Fire", shootPos);
		flash->Emit(shootPos, shootRot);
	};
	switch(shootType) {
	case ShootType::MainGun:
		return fire(EmittersOf(*requester, gunType).fire, MainGunEffect(*requester, gunType));
	case ShootType::SecondaryGun:
		return fire(m_SecondaryGun_Fire, requester->SecondaryGunEffect.get());
	case ShootType::Torpedo:
		return fire(m_Torpedo_Fire, requester->TorpedoEffect.get());
	case ShootType::AAGun:
		return fire(m_AAGun_Fire, nullptr);
	case ShootType::AirGun:
		return fire(m_AirGun_Fire, nullptr);
	case ShootType::DepthCharge:
		// This sound goes by a fixed name and not by the unit's own effect data, so it is played
		// here and none is passed on.
		if(audioPlay)
			Audio().PlayAudioSE("FX_DepthCharge_Fire_0", 1, shootPos);
		return fire(m_DepthCharge_Fire, nullptr);
	default:
		return;
	}
}

void EffectControl_Global::UseShoot(UnitControl &requester, ShootType shootType, int gunType, Vec3 shootPos, Vec3 targetPos)
{
	UnitControl_Ship &ship = *requester.UC_Ship;
	// Guns and torpedoes have one pool for each side and send nothing for neutrals. Depth charges
	// share a single pool, so the legion does not matter for them. Other types launch nothing.
	if(shootType == ShootType::MainGun)
		LaunchFor(requester.m_Legion, m_ShootMainGunA, m_ShootMainGunE, shootType, gunType, ship, shootPos, targetPos);
	else if(shootType == ShootType::Torpedo)
		LaunchFor(requester.m_Legion, m_ShootTorpedoA, m_ShootTorpedoE, shootType, gunType, ship, shootPos, targetPos);
	else if(shootType == ShootType::DepthCharge)
		Launch(m_ShootDepthCharge, shootType, gunType, ship, shootPos, targetPos);
}

void EffectControl_Global::UseShoot(ShootType shootType, UnitControl_Aircraft &requester, Vec3 shootPos, Vec3 targetPos)
{
	// As with ships, torpedoes are split by side, while bombs come from one pool for everyone.
	if(shootType == ShootType::AirTorpedo)
		LaunchFor(requester.m_Legion, m_ShootAirTorpedoA, m_ShootAirTorpedoE, shootType, requester, shootPos, targetPos);
	else if(shootType == ShootType::AirBomb)
		Launch(m_ShootAirBomb, shootType, requester, shootPos, targetPos);
}

// --- Hits

void EffectControl_Global::UseHit(const ShootMainGun &shell)
{
	if(IsCasual() || shell.m_HitType == HitType::Out)
		return;
	const MainGunEmitters &emitters = EmittersOf(*shell.m_UnitControl, shell.m_GunType);
	// Only a shell that sinks counts as a miss for the ear; one that strikes ground sounds like a
	// hit but gets the ground burst.
	const bool inWater = shell.m_HitType == HitType::Sink;
	Audio().PlayAudioSE(MainGunEffect(*shell.m_UnitControl, shell.m_GunType), inWater ? "Miss" : "Hit", shell.m_HitPoint);
	if(inWater)
		emitters.water->Emit(Game().WaterEffPos(shell.m_HitPoint));
	else if(shell.m_HitType == HitType::Ground)
		emitters.ground->Emit(shell.m_HitPoint);
	else
		emitters.hit[size_t(shell.m_HitPierceStatus)]->Emit(shell.m_HitPoint);
}

void EffectControl_Global::UseHit(const UnitEffect *gameEffect, Vec3 hitPos)
{
	if(IsCasual())
		return;
	Audio().PlayAudioSE(gameEffect, "Hit", hitPos);
	SecondaryGun_Hit->Emit(hitPos);
}

void EffectControl_Global::UseHit(const UnitEffect *gameEffect, ShootType shootType, HitType hitType, Vec3 hitPos)
{
	// Only torpedoes that struck something pass; one that ends in any other way leaves no burst
	// and no sound.
	if(IsCasual() || shootType != ShootType::Torpedo || (hitType != HitType::Normal && hitType != HitType::Ground))
		return;
	Audio().PlayAudioSE(gameEffect, "Hit", hitPos);
	m_Torpedo_Hit->Emit(Game().WaterEffPos(hitPos));
}

void EffectControl_Global::UseHit(ShootType shootType, HitType hitType, Vec3 hitPos)
{
	struct Impact {
		ShootType shootType;
		HitType hitType;
		const char *sound;
		int variants;
		// A pointer to a member lets the constant table name an emitter before Init has set it.
		// The emitter is looked up on this object at the moment of the hit.
		Emitter EffectControl_Global::*burst;
		bool onWater;
	};
	using Self = EffectControl_Global;
	// Each pair of shot and hit type stands here once, so a call sets off at most one burst. A
	// pair that is not listed, such as a depth charge on ground, shows and sounds nothing. Rows
	// that share a sound must give the same number of variants, because the audio set keeps the
	// count of the first request: both torpedo rows say 3.
	static constexpr Impact kImpacts[] = {
	        {ShootType::DepthCharge, HitType::Sink, "FX_DepthCharge_Hit_Water_0", 1, &Self::m_DepthCharge_Hit_Water, true},
	        {ShootType::DepthCharge, HitType::Normal, "FX_DepthCharge_Hit_0", 1, &Self::m_DepthCharge_Hit, true},
	        {ShootType::AirTorpedo, HitType::Normal, "Effect_Ingame_Torpedo_Hit_0", 3, &Self::m_AirTorpedo_Hit, true},
	        {ShootType::SeaMine, HitType::Normal, "Effect_Ingame_Torpedo_Hit_0", 3, &Self::m_AirTorpedo_Hit, true},
	        {ShootType::AirBomb, HitType::Normal, "FX_Plane_BombExp_0", 1, &Self::m_AirBomb_Hit, false},
	        {ShootType::AirBomb, HitType::Ground, "FX_Plane_BombExp_0", 1, &Self::m_AirBomb_Hit, false},
	        {ShootType::AirBomb, HitType::Sink, "Effect_Ingame_Hit_Warter_0", 2, &Self::m_AirBomb_Water, true},
	};
	if(IsCasual())
		return;
	for(const Impact &impact : kImpacts)
		if(impact.shootType == shootType && impact.hitType == hitType) {
			Audio().PlayAudioSE(impact.sound, impact.variants, hitPos);
			(this->*impact.burst)->Emit(impact.onWater ? Game().WaterEffPos(hitPos) : hitPos);
		}
}

void EffectControl_Global::UseCrash(Vec3 point, bool inWater)
{
	// A crash has no calibre of its own, so it borrows the CA bursts: the water one, or that of a
	// piercing hit. It plays no sound itself.
	const MainGunEmitters &middling = m_MainGun[size_t(CalibreClass::CA)];
	if(inWater)
		middling.water->Emit(Game().WaterEffPos(point));
	else
		middling.hit[size_t(PierceStatus::Pierce)]->Emit(point);
}
