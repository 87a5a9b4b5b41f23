#pragma once
// The table of every ship and aircraft type, one entry a type. The game never works on these
// entries but on copies of them that can be scaled and buffed.
//
// Within a block of guns every list has an entry for each entry of Size: one a gun type.
// Ranges are kilometres, speeds knots.

#include "core/records/common.h"

struct HullSpec {
	float Length = 0;
	float Beam = 0;
	float Draft = 0;
	float Maneuverability = 0; // top speed; 0 for what does not move
	float Acceleration = 0;
	float RudderSpeed = 0;
	int Survivability = 0;         // at level 1
	int SurvivabilityIncrease = 0; // over levels 1 to 100
	float Armor = 0;
	int BeltArmor = 0;
	int BeltArmorIncrease = 0;
	int DeckArmor = 0;
	int DeckArmorIncrease = 0;
	int TurretArmor = 0;
	int TurretArmorIncrease = 0;
	float TorpedoDefense = 0;
	float Deception = 0;
	float FireResistance = 0;
	float FloodResistance = 0;
	float DamageControlPerSec = 0;
	int DepthCharger = 0;
	int DetectableRange = 0;
	std::string EffectResourceIndex;

	HullSpec() = default;
	HullSpec(const HullSpec &origin); // every copy starts with an Armor of 1
	HullSpec &operator=(const HullSpec &) = default;
};

struct MainGunSpec {
	float Range = 0;
	float TurnSpeed = 0;
	std::string Info; // the armament's label in the lobby
	std::vector<float> Size;
	std::vector<int> Barrel;
	std::vector<int> Turret;
	std::vector<float> TurretAngle;
	std::vector<float> RoundPerMin;
	std::vector<std::string> ResourceIndex; // names this type's turrets in the ship's model
	std::vector<std::string> EffectResourceIndex;
	std::vector<int> Damage;
	std::vector<int> DamageIncrease;
	std::vector<int> Penetration;
	std::vector<int> PenetrationIncrease;
	std::vector<float> PenetrationRate;
	std::vector<float> FuseRate;
	std::vector<int> Precision;
	std::vector<int> MaxFallAngle;
	float FireChance = 0;
};

struct SecondaryGunSpec {
	float Range = 0;
	std::string Info;
	std::vector<float> Size;
	std::vector<int> Barrel;
	std::vector<int> Turret;
	std::vector<float> RoundPerMin;
	std::vector<std::string> EffectResourceIndex;
	std::vector<int> Damage;
	std::vector<int> DamageIncrease;
	std::vector<int> Penetration;
	std::vector<int> PenetrationIncrease;
	std::vector<float> FuseRate;
	std::vector<int> Accuracy;
};

struct TorpedoSpec {
	std::string Info;
	std::vector<float> Size;
	std::vector<int> Barrel;
	std::vector<int> Turret;
	std::vector<float> ShootAngle; // the spread of one salvo
	std::vector<float> RoundPerMin;
	std::vector<std::string> ResourceIndex;
	std::vector<std::string> EffectResourceIndex;
	std::vector<int> Damage;
	std::vector<int> DamageIncrease;
	std::vector<float> Range;
	std::vector<float> TorpedoSpeed;
	float FloodChance = 0;

	TorpedoSpec() = default;
	TorpedoSpec(const TorpedoSpec &origin); // a single tube has no spread
	TorpedoSpec &operator=(const TorpedoSpec &) = default;
};

struct AAGunSpec {
	float Range = 0;
	float RoundPerMin = 0;
	int Damage = 0;
	float Accuracy = 0;
	std::string EffectResourceIndex;
};

struct DepthChargeSpec {
	float Range = 0;
	float RoundPerMin = 0;
	int Damage = 0;
	std::string EffectResourceIndex;
};

struct FlightDeckSpec {
	int HangarCapacity = 0;
	int AirControlCapacity = 0;
	int FighterSquadron = 0;
	int TorpedoBomberSquadron = 0;
	int DiveBomberSquadron = 0;
	float LaunchPerMin = 0;
	float RearmamentPerMin = 0;
	float Range = 0;
	std::vector<std::string> Aircraft;
};

struct FuselageSpec {
	float MaxSpeed = 0;
	int Survivability = 0;
	float Evasion = 0;
};

struct FighterSpec {
	int Damage = 0;
	float RoundPerMin = 0;
	float Accuracy = 0;
};

struct TorpedoBomberSpec {
	int Damage = 0;
	float Range = 0;
	float TorpedoSpeed = 0;
	float FloodChance = 0;
};

struct DiveBomberSpec {
	int Damage = 0;
	float Penetration = 0;
	float Precision = 0;
	float FireChance = 0;
};

struct FlatBomberSpec {
	int Damage = 0;
	float Penetration = 0;
	float Precision = 0;
	float FireChance = 0;

	FlatBomberSpec() = default;
	explicit FlatBomberSpec(const DiveBomberSpec &origin);
};

struct UnitSpecStatus {
	bool Release = false;    // only released types are in the game
	bool Dictionary = false; // shown in the collection
	bool Premium = false;
	std::string ShipName;
	std::string Category; // ships "CV" to "AF", aircraft "F", "T", "D", "FB", "SC" and "AGR"
	std::string SubCategory;
	std::string Country;
	std::string NameIndex;
	std::string DescriptionIndex;
	std::string Index;
	int Grade = 0;
	int SortOrder = 0;
	std::string ResourceIndex;
	std::string InfoResourceIndex;
	std::string ObjectResourceIndex;
	std::vector<std::string> SkinIndex; // "None" marks an empty slot
	std::string SynergyIndex;
	HullSpec Hull;
	MainGunSpec MainGun;
	SecondaryGunSpec SecondaryGun;
	TorpedoSpec Torpedo;
	AAGunSpec AAGun;
	DepthChargeSpec DepthCharge;
	FlightDeckSpec FlightDeck;
	FuselageSpec Fuselage;
	FighterSpec Fighter;
	TorpedoBomberSpec TorpedoBomber;
	DiveBomberSpec DiveBomber;
	FlatBomberSpec FlatBomber;
};

// An aircraft's drop of special cargo.
struct SpecialCargoSpec {
	int AttackCount = 1;
	float AttackTime = 8;
	float AttackInterval = 8;
	float FallSpeed = 10;

	float FallTime(Vec3 currentPoint) const { return currentPoint.y / FallSpeed; }
};

// One set of effects and sounds. The lists run in parallel, an entry for each kind of effect.
struct UnitEffect {
	std::string Index = "None";
	std::vector<std::string> ResourceType;
	std::vector<std::string> EffectResourceIndex;
	std::vector<std::string> SfxResourceIndex;
	std::vector<int> SfxResourceCount;
};

// A ship as an entry of the hosted item catalogue. Made when the ship table is published.
struct Catalog {
	struct CustomDataShip {
		std::string Index;
		int Grade = 0;
		int SortOrder = 0;
		std::string ResourceIndex;
		std::string InfoResourceIndex;
		std::string ShipResourceIndex;

		CustomDataShip() = default;
		explicit CustomDataShip(const UnitSpecStatus &data);
	};

	std::string ItemId;
	std::string ItemClass = "Ship";
	std::string CatalogVersion = "Item";
	std::string DisplayName;
	std::string Description;
	OrderedMap<int> VirtualCurrencyPrices;
	OrderedMap<int> RealCurrencyPrices;
	std::vector<std::string> Tags = std::vector<std::string>(5); // category name, its icon, three more
	std::string CustomData;
	OrderedMap<std::string> Consumable;
	OrderedMap<std::string> Container;
	OrderedMap<std::string> Bundle;
	bool CanBecomeCharacter = false;
	bool IsStackable = false;
	bool IsTradable = false;
	OrderedMap<std::string> ItemImageUrl;
	bool IsLimitedEdition = false;
	int InitialLimitedEditionCount = 0;
	OrderedMap<std::string> ActivatedMembership;

	Catalog() = default;
	explicit Catalog(const UnitSpecStatus &data);
};
