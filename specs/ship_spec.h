#pragma once
// The working copy of one ship type: who it is, how it looks, and seven blocks of numbers. The catalogue holds
// one for every released ship and never changes it; whoever needs a ship's real numbers copies the entry,
// scales the copy once to level and completeness, lets the buffs change it, and for a battle converts it
// once from the tables' kilometres and knots to the scene's units.

#include "core/records/enums.h"
#include "core/records/unit_spec.h"
#include "specs/stat.h"

struct O_HullSpec : SpecBlock<O_HullSpec> {
	float Length = 0, Beam = 0, Draft = 0;
	float Maneuverability = 0; // top speed
	float Acceleration = 0, RudderSpeed = 0;
	int Survivability = 0, SurvivabilityIncrease = 0;
	float Armor = 0;
	int BeltArmor = 0, BeltArmorIncrease = 0;
	int DeckArmor = 0, DeckArmorIncrease = 0;
	int TurretArmor = 0, TurretArmorIncrease = 0;
	float TorpedoDefense = 0, Deception = 0, FireResistance = 0, FloodResistance = 0;
	float DamageControlPerSec = 0;
	int DepthCharger = 0;
	float DetectableRange = 0;
	std::string EffectResourceIndex;

	O_HullSpec() = default;
	explicit O_HullSpec(const HullSpec &origin);
	void SetLevelCompletenessValue(float levelFactor, float completenessFactor);
	void SetCategoryLevelValue(std::string_view category, int level);
	void SetGame(float scaleFactor);
	static StatTable Stats();
};

// The lists of the gun and torpedo blocks run side by side: entry i of each belongs to the i-th kind of gun.
struct O_MainGunSpec : SpecBlock<O_MainGunSpec> {
	float Range = 0, RotationSpeed = 0;
	std::string Info;
	std::vector<float> Size;
	std::vector<int> Barrel, Turret;
	std::vector<float> TurretAngle, RoundPerMin;
	std::vector<std::string> ResourceIndex, EffectResourceIndex;
	std::vector<int> Damage, DamageIncrease, Penetration, PenetrationIncrease;
	std::vector<float> PenetrationRate, FuseRate, Precision, MaxFallAngle;
	float FireChance = 0;
	int CriticalBonus = 0, NearDamage = 0, NonPierce = 0;
	bool UseCheck = false;

	O_MainGunSpec() = default;
	explicit O_MainGunSpec(const MainGunSpec &origin);
	void SetLevelCompletenessValue(float levelFactor, float completenessFactor);
	void SetCategoryLevelValue(std::string_view category, int level);
	void SetGame(float scaleFactor);
	float GetReload(int gunType) const { return ReloadSeconds(RoundPerMin[size_t(gunType)]); }
	// How far from the aim point shells may fall, in the running battle's scale.
	float GetPrecisionRange(int gunType) const;
	static StatTable Stats();
};

struct O_SecondaryGunSpec : SpecBlock<O_SecondaryGunSpec> {
	float Range = 0;
	std::string Info;
	std::vector<float> Size;
	std::vector<int> Barrel, Turret;
	std::vector<float> RoundPerMin;
	std::vector<std::string> EffectResourceIndex;
	std::vector<int> Damage, DamageIncrease, Penetration, PenetrationIncrease;
	std::vector<float> FuseRate, Accuracy;
	bool UseCheck = false;

	O_SecondaryGunSpec() = default;
	explicit O_SecondaryGunSpec(const SecondaryGunSpec &origin);
	void SetLevelCompletenessValue(float levelFactor, float completenessFactor);
	void SetGame(float scaleFactor);
	float GetReload(int gunType) const { return ReloadSeconds(RoundPerMin[size_t(gunType)]); }
	static StatTable Stats();
};

struct O_TorpedoSpec : SpecBlock<O_TorpedoSpec> {
	std::string Info;
	std::vector<float> Size;
	std::vector<int> Barrel, Turret;
	std::vector<float> ShootAngle, RoundPerMin;
	std::vector<std::string> ResourceIndex, EffectResourceIndex;
	std::vector<int> Damage, DamageIncrease;
	std::vector<float> Range, TorpedoSpeed;
	float FloodChance = 0;
	bool UseCheck = false;

	O_TorpedoSpec() = default;
	explicit O_TorpedoSpec(const TorpedoSpec &origin);
	void SetLevelCompletenessValue(float levelFactor, float completenessFactor);
	void SetGame(float scaleFactor);
	float GetReload(int gunType) const { return ReloadSeconds(RoundPerMin[size_t(gunType)]); }
	static StatTable Stats();
};

struct O_AAGunSpec : SpecBlock<O_AAGunSpec> {
	float Range = 0, RoundPerMin = 0;
	int Damage = 0;
	float Accuracy = 0;
	std::string EffectResourceIndex;
	bool UseCheck = false;

	O_AAGunSpec() = default;
	explicit O_AAGunSpec(const AAGunSpec &origin);
	void SetLevelValue(int level);
	void SetGame(float scaleFactor);
	float GetReload() const { return ReloadSeconds(RoundPerMin); }
	static StatTable Stats();
};

struct O_DepthChargeSpec : SpecBlock<O_DepthChargeSpec> {
	float Range = 0, RoundPerMin = 0;
	int Damage = 0;
	std::string EffectResourceIndex;
	bool UseCheck = false;

	O_DepthChargeSpec() = default;
	explicit O_DepthChargeSpec(const DepthChargeSpec &origin);
	void SetGame(float scaleFactor);
	float GetReload() const { return ReloadSeconds(RoundPerMin); }
	// How near a submarine must be before charges are readied; the same in every scene.
	float GetReadyRange() const { return 10; }
	static StatTable Stats();
};

// Neither level nor scene scale a flight deck: its range stays in the table's units in battle too.
struct O_FlightDeckSpec : SpecBlock<O_FlightDeckSpec> {
	int HangarCapacity = 0, AirControlCapacity = 0;
	int FighterSquadron = 0, TorpedoBomberSquadron = 0, DiveBomberSquadron = 0;
	float LaunchPerMin = 0, RearmamentPerMin = 0, Range = 0;
	std::vector<std::string> Aircraft;
	bool UseCheck = false;

	O_FlightDeckSpec() = default;
	explicit O_FlightDeckSpec(const FlightDeckSpec &origin);
	static StatTable Stats();
};

struct O_ShipSpecStatus : StatAccess<O_ShipSpecStatus> {
	bool Dictionary = false, Premium = false;
	std::string ShipName, Category, SubCategory, Country, NameIndex, DescriptionIndex, Name, Description, Index;
	int Grade = 0;
	int SortOrder = 0; // the entry's place in the table, from 1
	std::string ResourceIndex, InfoResourceIndex, ObjectResourceIndex;
	std::vector<std::string> SkinIndex;
	O_HullSpec Hull;
	O_MainGunSpec MainGun;
	O_SecondaryGunSpec SecondaryGun;
	O_TorpedoSpec Torpedo;
	O_AAGunSpec AAGun;
	O_DepthChargeSpec DepthCharge;
	O_FlightDeckSpec FlightDeck;
	std::string SynergyIndex;

	O_ShipSpecStatus() = default;
	O_ShipSpecStatus(const UnitSpecStatus &origin, bool localizeSet, int sortOrder);

	static StatBlocks Blocks();
	// Both change the numbers in place: once for each copy.
	void SetLevelCompletenessValue(int level, float completenessFactor);
	void SetGame(float scaleFactor);

	static float SetFloorValue(float value) { return std::floor(value * 100) * 0.01f; }
	bool GetArmsCheck() const;
	float GetBattleRange() const;

	static float ShootRotRange(WeaponMount mount);
	static float ShootAimRange(WeaponMount mount);
	float ShootSpeed(ShootType type) const;
	float ShootRange(ShootType type) const;
	float ShootRotSpeed(ShootType type) const;
	float ShootLoadInterval(ShootType type) const;

	const std::string &GetIndex() const { return Index; }
	MainCategory GetCategory() const;
	UnitType GetUnitType() const;
	static UnitType GetUnitType(MainCategory category);
	bool CheckCategory_Warship() const;
	std::string GetCategoryIcon() const;
};
