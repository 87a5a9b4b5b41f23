// What happens when something strikes a ship. Shells, bombs and rockets meet her armour: belt or
// deck, and the first module on their way through. Everything else does its damage by simpler rules.
#include "battle/control/manager_game.h"
#include "battle/control/result_info.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/battle_log.h"
#include "battle/units/hits/sea_mine.h"
#include "battle/units/projectiles/air_bomb.h"
#include "battle/units/projectiles/ballistic.h"
#include "battle/units/projectiles/torpedoes.h"
#include "battle/units/ship/unit_control_ship.h"

namespace {

// The share of its damage that a shot does, by PierceStatus: stopped, burst inside, gone right through.
using DamageRates = std::array<float, 3>;
// From a potential of 1000, a shot that meets no module does 100 when stopped, 1000 when it bursts
// inside and 300 when it goes right through.
constexpr DamageRates kHullRates{0.1f, 1, 0.3f};
// The row is picked by the value of ModuleType and the column by that of PierceStatus, so both
// orders must match the enums, and a new module type needs its own row.
constexpr DamageRates kModuleRates[] = {
        {0.2f, 2, 1},       // MainGun
        {0.2f, 0.2f, 0.2f}, // SecondaryGun
        {0.2f, 3, 2},       // Torpedo
        {0.2f, 4, 3},       // Engine
};

// One hit as the ship takes it. Unless told otherwise it shows as a plain piercing one.
struct Blow {
	int potential = 0; // before armour and fuse had their say
	int damage = 0;
	// A plain blow is dealt by damage alone; belt, nearMiss, pierce and moduleHit then do not
	// reach the ship's SetDamage.
	bool plain = true;
	bool belt = false, nearMiss = false;
	PierceStatus pierce = PierceStatus::Pierce;
	bool moduleHit = false;
};

// Both the game and the ship's slot must be in play, so a ship whose slot has changed to Destroy
// takes no more counted hits.
bool IsInPlay(const UnitControl_Ship &ship)
{
	return Manager_Game::Instance()->m_GameSequence == SequenceType::Play && ship.m_SlotStatus == ShipSlotStatus::Play;
}

bool CanBeHit(const UnitControl_Ship &ship) { return ship.m_Legion != Legion::Neutral && IsInPlay(ship); }

// Without armour the rate is 1, the least that pierces, which also avoids dividing by zero. A
// penetration of 200 against 250 gives 0.8.
float PierceRate(float penetration, float armor) { return armor > 0 ? penetration / armor : 1; }

Blow NearMiss(int damage)
{
	// No armour is weighed: potential and damage are the same. NonPierce makes the attacker's log
	// file it with the stopped shots.
	return {.potential = damage,
	        .damage = damage,
	        .plain = false,
	        .belt = true,
	        .nearMiss = true,
	        .pierce = PierceStatus::NonPierce};
}

Blow ThroughArmour(const UnitControl_Ship &ship, int potential, PierceStatus pierce, float rate)
{
	// Objects have no armour to speak of: they take the full potential, and the blow keeps its
	// default of Pierce whatever was worked out for the shot.
	if(ship.m_UnitControl->IsObject())
		return {.potential = potential, .damage = potential, .plain = false};
	return {.potential = potential, .damage = RoundToInt(rate * float(potential)), .plain = false, .pierce = pierce};
}

// Deals the blow, and tells the kill feed and her own log. True when it has sunk her.
bool Take(UnitControl_Ship &ship, const Blow &blow, ShootType shootType, UnitControl *attacker)
{
	BattleLog *log = ship.m_UnitControl->GetCommandedLog(); // a fatal hit ends the player's command
	if(blow.plain)
		ship.SetDamage(blow.damage);
	else
		ship.SetDamage(blow.damage, blow.belt, blow.nearMiss, blow.pierce, blow.moduleHit);
	// The slot is read only after the damage has been dealt, since it is SetDamage that can sink
	// her.
	const bool destroyed = ship.m_SlotStatus == ShipSlotStatus::Destroy;
	// Without an attacker, as with a mine, there is no entry for the kill.
	if(destroyed && attacker)
		Manager_Game::Instance()->m_ResultInfo.push_back(
		        std::make_shared<ResultInfo>(shootType, attacker, ship.m_UnitControl.get()));
	if(log)
		log->SetHull_Hit(blow.potential, blow.damage);
	return destroyed;
}

// Where a shot has struck, and whether that counts.
bool Strikes(const UnitControl_Ship &ship, const RayHit &hit, HitResult &result)
{
	// The point and normal are filled in even when the hit does not count; the hit type is set
	// only if it does. When the result is a shell or bomb, this assignment resets only its
	// HitResult part, so its direction and attack data stay.
	result = {.m_HitPoint = hit.point, .m_HitNormal = hit.normal};
	if(!CanBeHit(ship))
		return false;
	// Land bases are ships too, and are told apart only by this text somewhere in their resource
	// index.
	const bool isLand = ship.m_SpecStatus->ObjectResourceIndex.find("LandBase") != std::string::npos;
	result.m_HitType = isLand ? HitType::Ground : HitType::Normal;
	return true;
}

// Compares penetration with the armour in the way: 1 or more gets through. Belt armour of 200 with
// a m_BeltArmorRate of 0.5 counts as 100, so a penetration of 150 gives 1.5. A negative moduleNum
// means that no module was met.
float PierceRateAt(UnitControl_Ship &ship, int moduleNum, const AttackSpec &attack, bool belt)
{
	const O_HullSpec &hull = ship.m_SpecStatus->Hull;
	int armor = belt ? hull.BeltArmor : hull.DeckArmor;
	if(moduleNum >= 0) {
		const ModuleType type = ship.GetModule(moduleNum).Type;
		if(type == ModuleType::Torpedo || type == ModuleType::SecondaryGun)
			return 1; // they stand in the open
		// An engine has no armour of its own and keeps that of the belt or deck in front of it.
		if(type == ModuleType::MainGun)
			armor = hull.TurretArmor;
	}
	// The side that was struck picks the penetration and the armour rate, even when the armour is
	// a turret's.
	return belt ? PierceRate(attack.m_BeltPenetration, float(armor) * attack.m_BeltArmorRate)
	            : PierceRate(attack.m_DeckPenetration, float(armor) * attack.m_DeckArmorRate);
}

// Follows a shot from where it struck into the ship.
Blow Penetrate(UnitControl_Ship &ship, const AttackSpec &attack, bool belt, Vec3 direction, ShootType shootType,
               UnitControl &attacker, HitResult &result)
{
	ship.PoseTurrets();
	const ModuleHit module = ship.FindHitModule(result.m_HitPoint, direction);
	// With a module in the way, the hit is moved from the hull to the module, so the caller's
	// result shows where the shot ended up.
	if(module) {
		result.m_HitPoint = module.point;
		result.m_HitNormal = module.normal;
	}
	const PierceStatus pierce =
	        UnitControl_Ship::GetPierce(PierceRateAt(ship, module.moduleNum, attack, belt), attack.m_FuseRate);
	result.m_HitPierceStatus = pierce;
	// GetDamageRate does more than look up a rate: it can break the module and flood the ship, so
	// it must be called just once for a hit. It runs for objects too, although ThroughArmour then
	// ignores the rate.
	Blow blow = ThroughArmour(ship, attack.m_Damage, pierce, ship.GetDamageRate(&attacker, shootType, module.moduleNum, pierce));
	blow.belt = belt;
	// A shot that the armour stopped is not a module hit, and so earns no critical bonus.
	blow.moduleHit = module && pierce != PierceStatus::NonPierce;
	// The extras are added after the rate and are not scaled by it. With a damage of 1000, a shot
	// stopped by the hull does 100 plus m_NonPierce, and one that bursts in the engine 4000 plus
	// m_CriticalBonus. The blow's own status is asked here because an object's is Pierce, which
	// keeps m_NonPierce from being added to its full damage.
	if(blow.pierce == PierceStatus::NonPierce)
		blow.damage += attack.m_NonPierce;
	else if(blow.moduleHit)
		blow.damage += attack.m_CriticalBonus;
	return blow;
}

// Armour and modules play no part, only TorpedoDefense in percent: 25 turns 8000 into 6000.
Blow BelowTheWaterline(const UnitControl_Ship &ship, const AttackSpec &attack)
{
	const float rate = 1 - ship.m_SpecStatus->Hull.TorpedoDefense * 0.01f;
	return {.potential = attack.m_Damage, .damage = RoundToInt(rate * float(attack.m_Damage))};
}

void TakeShell(UnitControl_Ship &ship, const Blow &blow, UnitControl &attacker)
{
	// Take has to come first, as the attacker's log needs to know whether this blow sank her.
	const bool destroyed = Take(ship, blow, ShootType::MainGun, &attacker);
	if(BattleLog *log = attacker.GetCommandedLog())
		log->SetMainGun_Hit(blow.pierce, blow.damage, destroyed, blow.nearMiss);
}

// What aircraft do counts for their carrier.
void TakeBomb(UnitControl_Ship &ship, const Blow &blow, const UnitControl_Aircraft &aircraft)
{
	UnitControl &carrier = *aircraft.m_MotherShip->m_UnitControl;
	Take(ship, blow, ShootType::AirBomb, &carrier);
	if(BattleLog *log = carrier.GetCommandedLog())
		log->SetAircraft_DiveBomber_Damage(blow.damage);
}

// Bombs and rockets always strike the deck.
void StrikeFromTheAir(UnitControl_Ship &ship, const UnitControl_Aircraft &aircraft, const AttackSpec &attack, Vec3 direction,
                      const RayHit &hit, HitResult &result)
{
	if(!Strikes(ship, hit, result))
		return;
	// Fire is rolled for before the armour is weighed, so a bomb that the deck stops can still set
	// her alight.
	ship.SetDebuff_Aircraft(DebuffType::Fire, aircraft);
	UnitControl &carrier = *aircraft.m_MotherShip->m_UnitControl;
	TakeBomb(ship, Penetrate(ship, attack, false, direction, ShootType::AirBomb, carrier, result), aircraft);
}

} // namespace

// With a fuse rate of 3, a pierce rate of 0.9 is stopped, 1 to 3 bursts inside and 3.1 goes right
// through.
PierceStatus UnitControl_Ship::GetPierce(float pierceRate, float fuseRate)
{
	if(pierceRate < 1)
		return PierceStatus::NonPierce;
	return pierceRate <= fuseRate ? PierceStatus::Pierce : PierceStatus::OverPierce;
}

// Gives the share of damage for a hit and carries out what it does to the module on the way, so it
// is not a mere query. Without a module the hull's rates apply and nothing breaks.
float UnitControl_Ship::GetDamageRate(UnitControl *requester, ShootType shootType, int moduleNum, PierceStatus pierceStatus)
{
	if(moduleNum < 0)
		return kHullRates[size_t(pierceStatus)];
	ModuleStatus &module = GetModule(moduleNum);
	// Only main guns and torpedo mounts are put out of action; secondary guns and engines just
	// change the damage.
	const bool isMount = module.Type == ModuleType::MainGun || module.Type == ModuleType::Torpedo;
	if(isMount && pierceStatus != PierceStatus::NonPierce) {
		// The module is broken first, so that the notice below reads the count and the repair as
		// they stand after this hit.
		module.SetModuleBreak(m_SpecStatus->Hull.DamageControlPerSec);
		DebuffStatus &notice = module.Type == ModuleType::MainGun ? m_DS_MainGun : m_DS_Torpedo;
		notice.SetData(requester, GetModuleCount(module.Type), module.GetRepair(), 0, 0, 0);
	}
	// A shell that goes right through the engine room leaves by the ship's bottom.
	if(module.Type == ModuleType::Engine && pierceStatus == PierceStatus::OverPierce && shootType == ShootType::MainGun)
		SetDebuff_Citadel(requester);
	return kModuleRates[size_t(module.Type)][size_t(pierceStatus)];
}

// --- Guns

void UnitControl_Ship::HitCheck_MainGun(ShootMainGun &shell, const RayHit &hit)
{
	if(!Strikes(*this, hit, shell))
		return;
	const AttackSpec &attack = shell.m_AttackSpec;
	UnitControl &attacker = *shell.m_UnitControl;
	// Any shell that counts may start a fire, whether or not it pierces.
	SetDebuff_Normal(DebuffType::Fire, attacker);
	// The steeper it falls, the likelier it finds the deck.
	const bool belt =
	        hit.point.y < m_SpecStatus->Hull.Draft || random::Range(0.f, 100.f) * 0.01f < (90 - attack.m_FallAngle) / 90;
	// The fall angle tilts the shell's heading downwards: from a level heading of length 1, 45
	// degrees gives one down for each one forward. The search for modules follows this line into
	// the ship.
	const Vec3 direction = Normalise(shell.m_Direction - kUp * std::tan(attack.m_FallAngle * kDegToRad));
	TakeShell(*this, Penetrate(*this, attack, belt, direction, ShootType::MainGun, attacker, shell), attacker);
}

void UnitControl_Ship::HitCheck_MainGun_NearMiss(const ShootMainGun &shell)
{
	// m_NearDamage is added in full, and no fire is rolled for.
	TakeShell(*this, NearMiss(shell.m_AttackSpec.m_Damage + shell.m_AttackSpec.m_NearDamage), *shell.m_UnitControl);
}

bool UnitControl_Ship::HitCheck_SecondaryGun(UnitControl_Ship &shooter, int gunType, float rangeRate)
{
	const O_SecondaryGunSpec &guns = shooter.m_SpecStatus->SecondaryGun;
	const size_t kind = size_t(gunType);
	// Accuracy falls from 100 percent at a rangeRate of 0 to the gun's own at 1: with an Accuracy
	// of 20, halfway out it is 60. False means a miss, or a ship that cannot be hit.
	if(!CanBeHit(*this) || Lerp(100, guns.Accuracy[kind], rangeRate) < random::Range(0.f, 100.f))
		return false;
	// These guns are weighed against the belt alone; no module is looked for, so the hull's rates
	// hold.
	const PierceStatus pierce =
	        GetPierce(PierceRate(float(guns.Penetration[kind]), float(m_SpecStatus->Hull.BeltArmor)), guns.FuseRate[kind]);
	// One roll settles the fire of all barrels together: 2 barrels of 50 do 100 if they pierce and
	// 10 if they are stopped.
	Blow blow = ThroughArmour(*this, guns.Damage[kind] * guns.Barrel[kind], pierce, kHullRates[size_t(pierce)]);
	blow.belt = true;
	const bool destroyed = Take(*this, blow, ShootType::SecondaryGun, shooter.m_UnitControl.get());
	if(BattleLog *log = shooter.m_UnitControl->GetCommandedLog())
		log->SetSecondaryGun_Hit(blow.pierce, blow.damage, destroyed);
	return true;
}

// --- Under water

void UnitControl_Ship::HitCheck_Torpedo(ShootTorpedo &torpedo)
{
	// Out marks a torpedo whose hit does not count; it then does neither damage nor flooding.
	torpedo.m_HitType = CanBeHit(*this) ? HitType::Normal : HitType::Out;
	if(torpedo.m_HitType == HitType::Out)
		return;
	SetDebuff_Normal(DebuffType::Flood, *torpedo.m_UnitControl);
	const Blow blow = BelowTheWaterline(*this, torpedo.m_AttackSpec);
	const bool destroyed = Take(*this, blow, ShootType::Torpedo, torpedo.m_UnitControl);
	if(BattleLog *log = torpedo.m_UnitControl->GetCommandedLog())
		log->SetTorpedo_Hit(blow.damage, destroyed);
}

void UnitControl_Ship::HitCheck_AirTorpedo(ShootAirTorpedo &torpedo)
{
	torpedo.m_HitType = CanBeHit(*this) ? HitType::Normal : HitType::Out;
	if(torpedo.m_HitType == HitType::Out)
		return;
	// The chance of flooding comes from the aircraft's data, while the kill and the damage below
	// are credited to the unit that the torpedo itself names.
	SetDebuff_Aircraft(DebuffType::Flood, *torpedo.m_UC_Aircraft);
	const Blow blow = BelowTheWaterline(*this, torpedo.m_AttackSpec);
	Take(*this, blow, ShootType::Torpedo, torpedo.m_UnitControl);
	if(BattleLog *log = torpedo.m_UnitControl->GetCommandedLog())
		log->SetAircraft_TorpedoBomber_Damage(blow.damage);
}

void UnitControl_Ship::HitCheck_DepthCharge(const ShootDepthCharge &charge)
{
	if(!CanBeHit(*this))
		return;
	// Neither armour nor TorpedoDefense lessens a depth charge, and it causes no flooding.
	const int damage = charge.m_AttackSpec.m_Damage;
	const bool destroyed = Take(*this, {.potential = damage, .damage = damage}, ShootType::DepthCharge, charge.m_UnitControl);
	if(BattleLog *log = charge.m_UnitControl->GetCommandedLog())
		log->SetDepthCharge_Hit(destroyed, damage);
}

// Mines are nobody's, and spare no neutral.
bool UnitControl_Ship::HitCheck_SeaMine(const UnitControl_SeaMine &field)
{
	if(!IsInPlay(*this))
		return false;
	SetDebuff_SeaMine(DebuffType::Flood, field);
	// The missing attacker keeps the kill feed silent, but the damage still enters the ship's own
	// log.
	Take(*this, {.potential = field.GetDamage(), .damage = field.GetDamage()}, ShootType::SeaMine, nullptr);
	return true;
}

// --- From the air

void UnitControl_Ship::HitCheck_AirBomb(ShootAirBomb &bomb, const RayHit &hit)
{
	// The bomb is passed twice: it supplies the attack and also receives the result, which may be
	// moved to a module.
	StrikeFromTheAir(*this, *bomb.m_UC_Aircraft, bomb.m_AttackSpec, bomb.m_Direction, hit, bomb);
}

void UnitControl_Ship::HitCheck_AirBomb_NearMiss(const ShootAirBomb &bomb)
{
	TakeBomb(*this, NearMiss(bomb.m_AttackSpec.m_Damage), *bomb.m_UC_Aircraft);
}

HitResult UnitControl_Ship::HitCheck_AirToGroundRocket(UnitControl_Aircraft &aircraft, const RayHit &hit)
{
	// A rocket is itself an aircraft and has no projectile to carry its attack, so the data is
	// built here from its DiveBomber values, and its heading serves as the direction of the shot.
	AttackSpec attack;
	attack.SetData(aircraft.m_SpecStatus->DiveBomber);
	HitResult result;
	StrikeFromTheAir(*this, aircraft, attack, aircraft.forward, hit, result);
	return result;
}

// Unlike a bomb, a rocket loses nothing of its force in the water.
void UnitControl_Ship::HitCheck_AirToGroundRocket_NearMiss(UnitControl_Aircraft &aircraft)
{
	// The plain Damage value is used, without armour, module or fire.
	TakeBomb(*this, NearMiss(aircraft.m_SpecStatus->DiveBomber.Damage), aircraft);
}
