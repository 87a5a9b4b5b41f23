/*
 * Keeps the running tallies of one unit's battle: a setter adds one event to the counters it
 * concerns, and the sum is worked out only when asked for. Damage whose effect depends on armour
 * goes through AddByPierce, which files it under one of three counters. Flags such as destroy are
 * handed to Add as amounts, so true counts 1 and false 0. GetTotalDamage adds up the damage
 * counters and keeps the answer in totalDamage, so the setters have to be done before it is first
 * called.
 */
#include "battle/units/battle_log.h"

namespace {

// A counter that runs over wraps around.
void Add(int &counter, int amount = 1) { counter = int(unsigned(counter) + unsigned(amount)); }

// One blow lands in a single counter, so the three can be added up without counting damage twice.
// Any other status adds nothing.
void AddByPierce(PierceStatus status, int damage, int &stopped, int &pierced, int &passedThrough)
{
	if(status == PierceStatus::NonPierce)
		Add(stopped, damage);
	else if(status == PierceStatus::Pierce)
		Add(pierced, damage);
	else if(status == PierceStatus::OverPierce)
		Add(passedThrough, damage);
}

} // namespace

BattleLog &BattleLog::operator=(const BattleLog &origin)
{
	BattleLog_Counters::operator=(origin);
	// The base assignment copies counters only. A sum kept from the old counters would otherwise
	// outlive them and be returned for the new ones.
	totalDamage = 0;
	return *this;
}

void BattleLog::SetMainGun_FireCount() { Add(MainGun_Fire_Count); }

void BattleLog::SetMainGun_FireDamage(int damage) { Add(MainGun_Fire_Damage, damage); }

void BattleLog::SetMainGun_Shoot(int damage)
{
	Add(MainGun_ShootCount);
	Add(MainGun_Damage_Origin, damage);
}

void BattleLog::SetMainGun_Hit(PierceStatus pierceStatus, int damage, bool destroy, bool nearHit)
{
	// A near miss adds 0 here, yet its damage is still filed below. One of 40 that arrives as
	// NonPierce leaves the hit count alone and adds 40 to MainGun_Damage_NP.
	Add(MainGun_HitCount, !nearHit);
	AddByPierce(pierceStatus, damage, MainGun_Damage_NP, MainGun_Damage_P, MainGun_Damage_OP);
	Add(MainGun_DestroyCount, destroy);
}

void BattleLog::SetTorpedo_FloodCount() { Add(Torpedo_Flood_Count); }

void BattleLog::SetTorpedo_FloodDamage(int damage) { Add(Torpedo_Flood_Damage, damage); }

void BattleLog::SetTorpedo_Shoot(int damage)
{
	Add(Torpedo_ShootCount);
	Add(Torpedo_Damage_Origin, damage);
}

void BattleLog::SetTorpedo_Hit(int damage, bool destroy)
{
	Add(Torpedo_HitCount);
	Add(Torpedo_Damage, damage);
	Add(Torpedo_DestroyCount, destroy);
}

void BattleLog::SetSecondaryGun_Shoot(int damage)
{
	Add(SecondaryGun_ShootCount);
	Add(SecondaryGun_Damage_Origin, damage);
}

void BattleLog::SetSecondaryGun_Hit(PierceStatus pierceStatus, int damage, bool destroy)
{
	Add(SecondaryGun_HitCount);
	AddByPierce(pierceStatus, damage, SecondaryGun_Damage_NP, SecondaryGun_Damage_P, SecondaryGun_Damage_OP);
	Add(SecondaryGun_DestroyCount, destroy);
}

void BattleLog::SetAAGun_Hit(bool shotdown, int damage)
{
	Add(AAGun_ShotDownCount, shotdown);
	Add(AAGun_Damage, damage);
}

void BattleLog::SetHull_Hit(int damageOrigin, int damage)
{
	Add(Hull_Damage_Potential, damageOrigin);
	Add(Hull_Damage, damage);
}

void BattleLog::SetHull_Debuff(int damageOrigin, int damage)
{
	Add(Hull_Damage_DebuffPotential, damageOrigin);
	Add(Hull_Damage_Debuff, damage);
}

void BattleLog::SetAircraft_Fighter_Damage(bool shotdown, int damage)
{
	Add(Aircraft_Fighter_ShotDownCount, shotdown);
	Add(Aircraft_Fighter_Damage, damage);
}

void BattleLog::SetAircraft_TorpedoBomber_Damage(int damage) { Add(Aircraft_TorpedoBomber_Damage, damage); }

void BattleLog::SetAircraft_DiveBomber_Damage(int damage) { Add(Aircraft_DiveBomber_Damage, damage); }

void BattleLog::SetAircraft_Loss() { Add(Aircraft_Loss); }

void BattleLog::SetAircraft_Sorty() { Add(Aircraft_Sorty); }

void BattleLog::SetDepthCharge_Shoot() { Add(DepthCharge_ShootCount); }

void BattleLog::SetDepthCharge_Hit(bool destroy, int damage)
{
	Add(DepthCharge_HitCount);
	Add(DepthCharge_Damage, damage);
	Add(DepthCharge_DestroyCount, destroy);
}

int BattleLog::GetTotalDamage() const
{
	// 0 also stands for "not summed yet", so a log without damage is summed again at each call,
	// with the same result.
	if(totalDamage != 0)
		return totalDamage;
	// The sum starts from the 0 just tested. Damage to aircraft and damage suffered by the unit's
	// own hull are left out: 300 from piercing shells, 50 from fire and 80 by fighters make 350.
	for(int damage : {MainGun_Fire_Damage, MainGun_Damage_NP, MainGun_Damage_P, MainGun_Damage_OP, Torpedo_Flood_Damage,
	                  Torpedo_Damage, SecondaryGun_Damage_NP, SecondaryGun_Damage_P, SecondaryGun_Damage_OP,
	                  Aircraft_TorpedoBomber_Damage, Aircraft_DiveBomber_Damage, DepthCharge_Damage})
		Add(totalDamage, damage);
	return totalDamage;
}
