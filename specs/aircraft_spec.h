#pragma once
// The working copy of one aircraft type, with the same access to its numbers by name as a ship's. A ship's
// squadron is a copy scaled to the ship's level and grade, then buffed; each battle aircraft is a copy of
// that, converted to scene units, which also gives it its handling in the air.

#include "core/records/catalogue.h"
#include "core/records/enums.h"
#include "core/records/unit_spec.h"
#include "specs/stat.h"

struct O_FuselageSpec : SpecBlock<O_FuselageSpec> {
	float MaxSpeed = 0;
	int Survivability = 0;
	float Evasion = 0;
	// How it flies; set by the scene conversion.
	float m_Gravity = 0, m_MaxSpeed = 0, m_MinSpeed = 0, m_CruiseSpeed = 0, m_Accel = 0, m_Decel = 0;
	float m_PitchSpeed = 0, m_PitchInverseSpeed = 0, m_RollSpeed = 0, m_YawSpeed = 0, m_BalanceAccel = 0;

	O_FuselageSpec() = default;
	explicit O_FuselageSpec(const FuselageSpec &origin);
	void SetLevelValue(int level, float rate);
	void SetGame(float scaleFactor);
	void SetActionStatus(std::string_view category);
	static StatTable Stats();
};

struct O_FighterSpec : SpecBlock<O_FighterSpec> {
	int Damage = 0;
	float RoundPerMin = 0, Accuracy = 0;
	bool UseCheck = false;

	O_FighterSpec() = default;
	explicit O_FighterSpec(const FighterSpec &origin);
	void SetLevelValue(int level, float rate);
	float GetDamageInterval() const { return ReloadSeconds(RoundPerMin); }
	static StatTable Stats();
};

struct O_TorpedoBomberSpec : SpecBlock<O_TorpedoBomberSpec> {
	int Damage = 0;
	float Range = 0, TorpedoSpeed = 0, FloodChance = 0;
	bool UseCheck = false;

	O_TorpedoBomberSpec() = default;
	explicit O_TorpedoBomberSpec(const TorpedoBomberSpec &origin);
	void SetLevelValue(int level, float rate);
	void SetGame(float scaleFactor);
	static StatTable Stats();
};

// What dive bombers and level bombers have in common: their bombs.
template<class Block>
struct BombSpec : SpecBlock<Block> {
	int Damage = 0;
	float Penetration = 0, Precision = 0, FireChance = 0;
	bool UseCheck = false;

	BombSpec() = default;
	template<class Record>
	explicit BombSpec(const Record &origin)
	    : Damage(origin.Damage), Penetration(origin.Penetration), Precision(origin.Precision), FireChance(origin.FireChance),
	      UseCheck(origin.Damage > 0)
	{}
	void SetLevelValue(int level, float rate);
	float GetPrecisionRange() const { return ScatterRadius(Precision); }
	static StatTable Stats();
};
struct O_DiveBomberSpec : BombSpec<O_DiveBomberSpec> {
	using BombSpec::BombSpec;
};
struct O_BomberSpec : BombSpec<O_BomberSpec> {
	using BombSpec::BombSpec;
};

struct O_AircraftSpecStatus : StatAccess<O_AircraftSpecStatus> {
	bool Dictionary = false, Premium = false;
	std::string Category, SubCategory, Country, NameIndex, DescriptionIndex, Name, Description, Index;
	int Grade = 0;
	int SortOrder = 0; // the entry's place in the table, from 1
	std::string ResourceIndex, InfoResourceIndex, ObjectResourceIndex;
	O_FuselageSpec Fuselage;
	O_FighterSpec Fighter;
	O_TorpedoBomberSpec TorpedoBomber;
	O_DiveBomberSpec DiveBomber;
	O_BomberSpec Bomber;

	O_AircraftSpecStatus() = default;
	O_AircraftSpecStatus(const UnitSpecStatus &origin, bool localizeSet, int sortOrder);

	static StatBlocks Blocks();
	// Each changes the numbers in place: once for each copy.
	void SetLevelValue(int level, int motherShipGrade);
	void SetHullStress(float value);
	void SetGame(float scaleFactor);

	std::string GetTypeName() const;
	std::string GetTypeIcon() const;
	std::string GetTypeIngameIcon() const;
};

using O_AirCraftMountEffect = AirCraftMountEffect;

// One level-bombing run: how many bombs, when the first falls, how long between them, how fast they fall.
struct FlatBombingSpec {
	int AttackCount = 8;
	float AttackTime = 4, AttackInterval = 0.5f, FallSpeed = 10;
	float FallTime(Vec3 currentPoint) const { return currentPoint.y / FallSpeed; }
};

struct AirToGroundSpec {
	float AttackRange = 500;
};
