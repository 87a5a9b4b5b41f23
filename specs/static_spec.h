#pragma once
// Specifications of things that stay where they are: gun emplacements with a base, and sea mines. No table
// delivers any; stages place shore targets as ships of the classes CG to AF.

#include "specs/ship_spec.h"

struct BaseSpec {
	int Survivability = 0, SurvivabilityIncrease = 0, Armor = 0, ArmorIncrease = 0;
	float Angle = 0;
};
using O_BaseSpec = BaseSpec;

struct StaticObjectSpecStatus {
	std::string Index;
	BaseSpec Base;
	MainGunSpec MainGun;
};

struct O_StaticObjectSpecStatus {
	std::string Index;
	O_BaseSpec Base;
	O_MainGunSpec MainGun;

	O_StaticObjectSpecStatus() = default;
	explicit O_StaticObjectSpecStatus(const StaticObjectSpecStatus &origin);
	// A copy always counts as armed; a gun without barrels then reads 0 throughout.
	O_StaticObjectSpecStatus(const O_StaticObjectSpecStatus &origin);
	O_StaticObjectSpecStatus &operator=(const O_StaticObjectSpecStatus &) = default;

	void SetGame(float scaleFactor) { MainGun.SetGame(scaleFactor); }
	static float ShootRotRange(WeaponMount mount) { return O_ShipSpecStatus::ShootRotRange(mount); }
	static float ShootAimRange(WeaponMount mount) { return O_ShipSpecStatus::ShootAimRange(mount); }
	float ShootSpeed(ShootType type) const { return type == ShootType::MainGun ? 90 : 1; }
	float ShootRange(ShootType type) const { return Armed(type) ? MainGun.Range : 0; }
	float ShootRotSpeed(ShootType type) const { return Armed(type) ? MainGun.RotationSpeed : 0; }

private:
	bool Armed(ShootType type) const { return type == ShootType::MainGun && MainGun.UseCheck; }
};

struct SeaMineSpecStatus {
	std::string Index;
	float Range = 0; // kilometres
	int Damage = 0;
};

struct O_SeaMineSpecStatus : SeaMineSpecStatus {
	O_SeaMineSpecStatus() = default;
	explicit O_SeaMineSpecStatus(const SeaMineSpecStatus &origin) : SeaMineSpecStatus(origin) {}
	void SetGame(float scaleFactor) { Range = Range * 1000 * scaleFactor; }
};

struct PartsEffect {
	std::string Index, Name;
	float BaseValue = 0, IncreaseValue = 0;
};

struct O_PartsEffect : PartsEffect {
	explicit O_PartsEffect(const PartsEffect &origin) : PartsEffect(origin) {}
	float GetValue(float appraisefactor) const { return BaseValue * appraisefactor; }
};

struct BattleDefensive_HullSpec : HullSpec {
	using HullSpec::HullSpec;
};
struct BattleDefensive_FleetSpec {};
