#pragma once
// What one unit did and suffered in a battle, by weapon. Weapons, hits and aircraft feed it while
// the battle runs; the result screen and the ranked statistics read it afterwards. It is never stored.

#include "core/records/enums.h"

struct BattleLog_Counters {
	int MainGun_Fire_Count = 0; // fires started
	int MainGun_Fire_Damage = 0;
	int MainGun_DestroyCount = 0;
	int MainGun_ShootCount = 0;
	int MainGun_Damage_Origin = 0; // what all shells fired could have done
	int MainGun_HitCount = 0;      // without near misses
	int MainGun_Damage_NP = 0;     // not piercing, near misses included
	int MainGun_Damage_P = 0;
	int MainGun_Damage_OP = 0; // through and through

	int Torpedo_Flood_Count = 0;
	int Torpedo_Flood_Damage = 0;
	int Torpedo_DestroyCount = 0;
	int Torpedo_ShootCount = 0;
	int Torpedo_Damage_Origin = 0;
	int Torpedo_HitCount = 0;
	int Torpedo_Damage = 0;

	int SecondaryGun_DestroyCount = 0;
	int SecondaryGun_ShootCount = 0;
	int SecondaryGun_Damage_Origin = 0;
	int SecondaryGun_HitCount = 0;
	int SecondaryGun_Damage_NP = 0;
	int SecondaryGun_Damage_P = 0;
	int SecondaryGun_Damage_OP = 0;

	int AAGun_ShotDownCount = 0;
	int AAGun_Damage = 0;

	int Hull_Damage_Potential = 0; // of the hits taken, before armour
	int Hull_Damage = 0;
	int Hull_Damage_DebuffPotential = 0; // of fire and flooding
	int Hull_Damage_Debuff = 0;

	int Aircraft_Fighter_ShotDownCount = 0;
	int Aircraft_Fighter_Damage = 0;
	int Aircraft_TorpedoBomber_Damage = 0;
	int Aircraft_DiveBomber_Damage = 0;
	int Aircraft_Loss = 0;
	int Aircraft_Capacity = 0;
	int Aircraft_Sorty = 0;

	int DepthCharge_DestroyCount = 0;
	int DepthCharge_ShootCount = 0;
	int DepthCharge_HitCount = 0;
	int DepthCharge_Damage = 0;
};

class BattleLog : public BattleLog_Counters {
public:
	BattleLog() = default;
	// A copy works its total out anew.
	BattleLog(const BattleLog &origin) : BattleLog_Counters(origin) {}
	BattleLog &operator=(const BattleLog &origin);

	void SetMainGun_FireCount();
	void SetMainGun_FireDamage(int damage);
	void SetMainGun_Shoot(int damage);
	void SetMainGun_Hit(PierceStatus pierceStatus, int damage, bool destroy, bool nearHit);

	void SetTorpedo_FloodCount();
	void SetTorpedo_FloodDamage(int damage);
	void SetTorpedo_Shoot(int damage);
	void SetTorpedo_Hit(int damage, bool destroy);

	void SetSecondaryGun_Shoot(int damage);
	void SetSecondaryGun_Hit(PierceStatus pierceStatus, int damage, bool destroy);

	void SetAAGun_Hit(bool shotdown, int damage);

	void SetHull_Hit(int damageOrigin, int damage);
	void SetHull_Debuff(int damageOrigin, int damage);

	void SetAircraft_Fighter_Damage(bool shotdown, int damage);
	void SetAircraft_TorpedoBomber_Damage(int damage);
	void SetAircraft_DiveBomber_Damage(int damage);
	void SetAircraft_Loss();
	void SetAircraft_Capacity(int capacity) { Aircraft_Capacity = capacity; }
	void SetAircraft_Sorty();

	void SetDepthCharge_Shoot();
	void SetDepthCharge_Hit(bool destroy, int damage);

	// All damage dealt to ships. It is asked for after the battle: the first answer other than 0 stays.
	int GetTotalDamage() const;

private:
	mutable int totalDamage = 0;
};
