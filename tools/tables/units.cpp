// Ships, aircraft and shore targets: their battle values grow from their plans.
//
// A table value is what a ship has at level 1 and completeness 1. Completeness multiplies it by up to 3, and
// level 100 adds the increase once. Armour and penetration start at a quarter and gain as much again, so that a fully
// grown ship has her real thickness. Hit points and damage start at a tenth and gain far more: the level is what stages
// are measured by, and from the first ones on a fleet of half the level has only two thirds of the strength.

#include <cmath>

#include "core/records/unit_spec.h"
#include "tools/tables/plans.h"
#include "tools/tables/workbench.h"

namespace {

// What level 100 adds to hit points and damage, in first values. The defence against torpedoes grows with the level too.
constexpr int kLevelGain = 12, kTorpedoLevelGain = 16;

int Quarter(float full) { return int(std::lround(full / 4)); }

int Tenth(float full) { return int(std::lround(full / 10)); }

// Pulls a value that follows a power law through a known point.
float Law(float at, float knownAt, float known, float power) { return known * std::pow(at / knownAt, power); }

float Rounded(float value, float step) { return std::round(value / step) * step; }

// Every grade fights a little better than the one before, whatever the ships were like.
float Refined(float value, int grade) { return value * (0.88f + 0.04f * float(grade)); }

std::string CountryOf(const std::string &nation)
{
	std::string country;
	for(char letter : nation)
		country += char(std::toupper(letter));
	return country;
}

// What sets the classes apart besides their plans. Small ships are tougher and hit harder than their size would have
// it, so that each class is worth its place in a fleet: cruisers beat destroyers, and those the battleships that
// beat cruisers.
struct ClassTraits {
	const char *type;
	float acceleration, rudder; // how she handles
	float deception;            // how far a distant enemy misses her
	float torpedoDefense;       // percent, before her level adds to it
	float fireResistance, floodResistance;
	float damageControl;                  // a fire or a repair lasts 100 / this seconds
	float precision;                      // of her fire control at grade 1
	float toughness, gunDamage, tubeRate; // factors
	int detectableRange;                  // a dived submarine is heard this near, which is nearer than her torpedoes reach
};
const ClassTraits kTraits[] = {
        {"CV", 1.4f, 1.8f, 50, 12, 25, 22, 5, 25, 1, 1, 1, 6},       {"BB", 1.3f, 1.9f, 45, 8, 38, 34, 5, 32, 1, 1, 1, 6},
        {"CL", 2.0f, 2.6f, 80, 12, 22, 18, 6, 42, 1.3f, 1.6f, 1, 5}, {"DD", 2.9f, 3.8f, 115, 3, 15, 12, 8, 42, 1.3f, 1, 1.4f, 4},
        {"SS", 1.6f, 2.4f, 120, 0, 10, 10, 6, 30, 0.7f, 1, 1, 2},    {"TV", 0.9f, 1.6f, 20, 0, 10, 10, 4, 20, 1, 1, 1, 4},
        {"AT", 1.6f, 2.8f, 40, 0, 10, 10, 4, 20, 1.3f, 1, 1, 3},
};

const ClassTraits &TraitsOf(const std::string &type)
{
	for(const ClassTraits &traits : kTraits)
		if(type == traits.type)
			return traits;
	throw DataError("no such class: " + type);
}

// Some cruisers have no torpedoes. Their weight went into guns and hull, and no warheads lie on deck for a fire to reach.
struct WithoutTubes {
	float survivability = 1, gunDamage = 1, resistance = 0;
};
WithoutTubes GainOf(const ShipPlan &ship)
{
	return ship.Type == "CL" && ship.Torpedo.empty() ? WithoutTubes{1.15f, 1.25f, 12} : WithoutTubes();
}

// --- Guns by their calibre: a 406 mm gun is the yardstick
//
// Two equal battleships sink each other in about two minutes: a salvo every half minute, of which four shells in
// ten hit, and a shell in the engine room does four times its damage. It takes three or four salvos, so that no
// lucky one decides, and torpedoes are weighed against the same hulls.

float ShellDamage(int calibre) { return Law(float(calibre), 406, 3000, 1.6f); }

float ShellPenetration(int calibre) { return Law(float(calibre), 406, 500, 1.15f); }

float GunRate(int calibre) { return Rounded(std::min(15.0f, Law(float(calibre), 406, 2, -1.4f)), 0.1f); }

// A thin plate lets a heavy shell through before its fuse burns; light shells burst on it.
float FuseRate(int calibre) { return calibre >= 280 ? 6.0f : calibre >= 150 ? 10.0f : 14.0f; }

// The loudest sound that the gun has earned.
std::string GunEffect(int calibre)
{
	int sound = 127;
	for(int size : {152, 203, 305, 380, 460})
		if(calibre >= size - 10)
			sound = size;
	return "Effect_Gun_" + std::to_string(sound);
}

std::string Battery(const std::vector<MountPlan> &mounts)
{
	std::string label;
	for(const MountPlan &mount : mounts)
		label += (label.empty() ? "" : " + ") + std::to_string(mount.Count() * mount.Barrels) + " x " +
		         std::to_string(mount.Calibre) + " mm";
	return label;
}

MainGunSpec MainGuns(const ShipPlan &ship)
{
	MainGunSpec guns;
	if(ship.Main.empty())
		return guns;
	const int calibre = ship.Main[0].Calibre;
	const float damageFactor = TraitsOf(ship.Type).gunDamage * GainOf(ship).gunDamage;
	guns.Range = Rounded(2.2f + 0.007f * calibre, 0.1f);
	guns.TurnSpeed = Rounded(3000.0f / (calibre + 20), 0.5f);
	guns.Info = Battery(ship.Main);
	guns.FireChance = Rounded(5 + calibre / 22.0f, 0.5f);
	for(const MountPlan &mount : ship.Main) {
		guns.Size.push_back(float(mount.Calibre));
		guns.Barrel.push_back(mount.Barrels);
		guns.Turret.push_back(mount.Count());
		guns.TurretAngle.push_back(130);
		guns.RoundPerMin.push_back(GunRate(mount.Calibre));
		guns.ResourceIndex.push_back(MainMountName(mount));
		guns.EffectResourceIndex.push_back(GunEffect(mount.Calibre));
		guns.Damage.push_back(Tenth(damageFactor * Refined(ShellDamage(mount.Calibre), ship.Grade)));
		guns.DamageIncrease.push_back(kLevelGain * guns.Damage.back());
		guns.Penetration.push_back(Quarter(ShellPenetration(mount.Calibre)));
		guns.PenetrationIncrease.push_back(guns.Penetration.back());
		guns.PenetrationRate.push_back(0.8f); // enough for an equal's belt up to three quarters of the range
		guns.FuseRate.push_back(FuseRate(mount.Calibre));
		guns.Precision.push_back(int(TraitsOf(ship.Type).precision) + 2 * ship.Grade);
		guns.MaxFallAngle.push_back(15 + mount.Calibre / 20);
	}
	return guns;
}

// Secondary guns hit without a shell in flight, so each does a fraction of a main gun's work.
SecondaryGunSpec SecondaryGuns(const ShipPlan &ship)
{
	constexpr float kShare = 0.7f;
	SecondaryGunSpec guns;
	if(ship.Second.empty())
		return guns;
	guns.Range = Rounded(1.6f + 0.006f * ship.Second[0].Calibre, 0.1f);
	guns.Info = Battery(ship.Second);
	for(const MountPlan &mount : ship.Second) {
		guns.Size.push_back(float(mount.Calibre));
		guns.Barrel.push_back(mount.Barrels);
		guns.Turret.push_back(mount.Count());
		guns.RoundPerMin.push_back(Rounded(GunRate(mount.Calibre) * 0.6f, 0.1f));
		guns.EffectResourceIndex.push_back("Effect_SecondaryGun");
		guns.Damage.push_back(Tenth(Refined(kShare * ShellDamage(mount.Calibre), ship.Grade)));
		guns.DamageIncrease.push_back(kLevelGain * guns.Damage.back());
		guns.Penetration.push_back(Quarter(ShellPenetration(mount.Calibre)));
		guns.PenetrationIncrease.push_back(guns.Penetration.back());
		guns.FuseRate.push_back(FuseRate(mount.Calibre));
		guns.Accuracy.push_back(24 + 3 * ship.Grade);
	}
	return guns;
}

// Ships sail half as fast again as their tables say, so torpedoes are quickened too: a
// salvo must overtake a destroyer that runs from it.
TorpedoSpec Torpedoes(const ShipPlan &ship)
{
	TorpedoSpec tubes;
	if(ship.Torpedo.empty())
		return tubes;
	tubes.Info = Battery(ship.Torpedo);
	tubes.FloodChance = 14.0f + 2 * ship.Grade;
	for(const MountPlan &mount : ship.Torpedo) {
		bool heavy = mount.Calibre >= 600;
		tubes.Size.push_back(float(mount.Calibre));
		tubes.Barrel.push_back(mount.Barrels);
		tubes.Turret.push_back(mount.Count());
		tubes.ShootAngle.push_back(2.0f * (mount.Barrels - 1));
		tubes.RoundPerMin.push_back(Rounded(TraitsOf(ship.Type).tubeRate * (heavy ? 0.6f : 0.9f), 0.05f));
		tubes.ResourceIndex.push_back(TorpedoMountName(mount));
		tubes.EffectResourceIndex.push_back("Effect_Torpedo");
		tubes.Damage.push_back(Tenth(Refined(Law(float(mount.Calibre), 533, 12000, 1.5f), ship.Grade)));
		tubes.DamageIncrease.push_back(kTorpedoLevelGain * tubes.Damage.back());
		tubes.Range.push_back(Rounded((heavy ? 2.8f : 2.4f) + 0.1f * ship.Grade, 0.1f));
		tubes.TorpedoSpeed.push_back((heavy ? 195.0f : 200.0f) + 7 * ship.Grade);
	}
	return tubes;
}

AAGunSpec AntiAir(const ShipPlan &ship)
{
	AAGunSpec guns;
	float strength = float(ship.AntiAir);
	guns.Range = Rounded(1.4f + 0.013f * strength, 0.1f);
	guns.RoundPerMin = std::round(18 + 0.3f * strength);
	guns.Damage = int(std::lround(60 + 3.4f * strength));
	guns.Accuracy = std::round(14 + 0.3f * strength);
	guns.EffectResourceIndex = "Effect_AAGun";
	return guns;
}

DepthChargeSpec DepthCharges(const ShipPlan &ship)
{
	DepthChargeSpec charges;
	if(ship.Type != "DD")
		return charges;
	charges.Range = 0.1f;
	charges.RoundPerMin = 2.0f + 0.2f * ship.Grade;
	charges.Damage = 2000 + 1500 * ship.Grade;
	charges.EffectResourceIndex = "Effect_DepthCharge";
	return charges;
}

std::string AircraftIndex(const std::string &country, const std::string &category, int grade)
{
	return "Aircraft_" + country + "_" + category + "_" + std::to_string(grade);
}

FlightDeckSpec FlightDeck(const ShipPlan &ship)
{
	FlightDeckSpec deck;
	if(ship.Hangar == 0)
		return deck;
	deck.HangarCapacity = ship.Hangar;
	deck.AirControlCapacity = ship.Squadrons;
	deck.FighterSquadron = ship.Wing.at(0);
	deck.TorpedoBomberSquadron = ship.Wing.at(1);
	deck.DiveBomberSquadron = ship.Wing.at(2);
	deck.LaunchPerMin = 8.0f + 2 * ship.Grade;
	deck.RearmamentPerMin = 1.5f + 0.4f * ship.Grade;
	deck.Range = 420;
	for(const char *category : {"F", "T", "D"})
		deck.Aircraft.push_back(AircraftIndex(CountryOf(ship.Nation), category, ship.Grade));
	return deck;
}

HullSpec Hull(const ShipPlan &ship)
{
	const ClassTraits &traits = TraitsOf(ship.Type);
	HullSpec hull;
	hull.Length = ship.Length;
	hull.Beam = ship.Beam;
	hull.Draft = ship.Draft;
	hull.Maneuverability = ship.Knots;
	hull.Acceleration = traits.acceleration;
	hull.RudderSpeed = Rounded(traits.rudder * std::pow(200 / std::max(100.0f, ship.Length), 0.5f), 0.1f);
	const WithoutTubes gain = GainOf(ship);
	const float hitPoints = Refined(Law(float(ship.Tons), 40000, 85000, 0.46f), ship.Grade);
	hull.Survivability = Tenth(traits.toughness * gain.survivability * hitPoints);
	hull.SurvivabilityIncrease = kLevelGain * hull.Survivability;
	hull.Armor = 1;
	hull.BeltArmor = Quarter(float(ship.Belt));
	hull.BeltArmorIncrease = hull.BeltArmor;
	hull.DeckArmor = Quarter(float(ship.Deck));
	hull.DeckArmorIncrease = hull.DeckArmor;
	hull.TurretArmor = Quarter(float(ship.Face));
	hull.TurretArmorIncrease = hull.TurretArmor;
	hull.TorpedoDefense = traits.torpedoDefense + gain.resistance + ship.Grade;
	hull.Deception = traits.deception + std::max(0.0f, ship.Knots - 28) * 2;
	hull.FireResistance = traits.fireResistance + gain.resistance + 2 * ship.Grade;
	hull.FloodResistance = traits.floodResistance + gain.resistance + 2 * ship.Grade;
	hull.DamageControlPerSec = traits.damageControl + 0.2f * ship.Grade;
	hull.DepthCharger = ship.Type == "DD" ? 1 : 0;
	hull.DetectableRange = traits.detectableRange;
	hull.EffectResourceIndex =
	        ship.Type == "CV" || ship.Type == "BB" || ship.Type == "CL" ? "Effect_Hull_Large" : "Effect_Hull_Small";
	return hull;
}

// Ships of a kind strengthen each other in one fleet; most go with their own flag.
std::string SynergyOf(const ShipPlan &ship)
{
	int tubes = 0;
	for(const MountPlan &mount : ship.Torpedo)
		tubes += mount.Barrels * mount.Count();
	if(ship.Type != "CV" && ship.Year < 1920)
		return "Synergy_Veteran";
	if(ship.Type != "CV" && ship.AntiAir >= 80)
		return "Synergy_AirDefence";
	if(tubes >= 12)
		return "Synergy_Torpedo";
	return "Synergy_" + ship.Nation;
}

UnitSpecStatus Ship(const ShipPlan &ship)
{
	UnitSpecStatus unit;
	std::string model = ship.Model();
	unit.Release = true;
	unit.Dictionary = !ship.Npc;
	unit.Premium = ship.Premium;
	unit.ShipName = ship.Name;
	unit.Category = ship.Type;
	unit.Country = CountryOf(ship.Nation);
	unit.NameIndex = "Ship_Name_" + model;
	unit.DescriptionIndex = ship.Npc ? unit.NameIndex : "Ship_Description_" + model;
	unit.Index = ship.Index();
	unit.Grade = ship.Grade;
	unit.ResourceIndex = model;
	unit.InfoResourceIndex = model;
	unit.ObjectResourceIndex = model;
	unit.SkinIndex = {"None"};
	unit.SynergyIndex = SynergyOf(ship);
	unit.Hull = Hull(ship);
	unit.MainGun = MainGuns(ship);
	unit.SecondaryGun = SecondaryGuns(ship);
	unit.Torpedo = Torpedoes(ship);
	unit.AAGun = AntiAir(ship);
	unit.DepthCharge = DepthCharges(ship);
	unit.FlightDeck = FlightDeck(ship);
	return unit;
}

// --- Ghosts: the drowned fleets of the Bermuda waters, in the shape of ships that sail

void AddGhosts(Workbench &bench, std::vector<UnitSpecStatus> &units)
{
	for(const GhostPlan &plan : bench.Read<std::vector<GhostPlan>>("ghosts.json"))
		for(size_t i = 0; i < plan.Models.size(); ++i) {
			UnitSpecStatus ghost = Ship(bench.ShipByModel(plan.Models[i]));
			ghost.Dictionary = false;
			ghost.Premium = false;
			ghost.Index = plan.Type + "_Ghost_00" + std::to_string(i + 1);
			ghost.Grade = int(i + 1);
			ghost.ShipName = ghost.Index;
			ghost.NameIndex = ghost.DescriptionIndex = "Ship_Name_Ghost_" + plan.Type;
			ghost.ObjectResourceIndex = plan.Models[i] + "_Ghost"; // she needs the turrets that her guns stand in
			units.push_back(ghost);
		}
}

// --- What stands on the shore or lies at anchor

UnitSpecStatus Installation(const Workbench &bench, const InstallationPlan &plan)
{
	UnitSpecStatus unit;
	unit.Release = true;
	unit.ShipName = plan.Index;
	unit.Category = plan.Category;
	unit.NameIndex = unit.DescriptionIndex = "Ship_Name_" + plan.Index;
	unit.Index = plan.Index;
	unit.Grade = 1;
	unit.ResourceIndex = unit.InfoResourceIndex = unit.ObjectResourceIndex = plan.Index;
	unit.SkinIndex = {"None"};
	unit.Hull.Length = unit.Hull.Beam = plan.Size;
	unit.Hull.Draft = 1;
	unit.Hull.Armor = 1;
	unit.Hull.Survivability = unit.Hull.SurvivabilityIncrease = plan.Survivability;
	unit.Hull.BeltArmor = unit.Hull.DeckArmor = unit.Hull.TurretArmor = plan.Armor;
	unit.Hull.BeltArmorIncrease = unit.Hull.DeckArmorIncrease = unit.Hull.TurretArmorIncrease = plan.Armor;
	unit.Hull.DamageControlPerSec = 4;
	unit.Hull.DetectableRange = 6;
	unit.Hull.EffectResourceIndex = "Effect_Hull_Large";
	if(plan.Calibre > 0) {
		ShipPlan battery;
		battery.Type = "BB"; // directed like a battleship's guns
		battery.Main.push_back({plan.Calibre, plan.Barrels, std::vector(size_t(plan.Turrets), 0.5f), {}, {}, {}});
		unit.MainGun = MainGuns(battery);
	}
	if(plan.AntiAir > 0) {
		ShipPlan battery;
		battery.AntiAir = plan.AntiAir;
		unit.AAGun = AntiAir(battery);
	}
	if(!plan.Ship.empty()) {
		const ShipPlan &ship = bench.ShipByModel(plan.Ship);
		unit.MainGun = MainGuns(ship);
		unit.SecondaryGun = SecondaryGuns(ship);
		unit.AAGun = AntiAir(ship);
	}
	if(!plan.Aircraft.empty()) {
		unit.FlightDeck.HangarCapacity = 30;
		unit.FlightDeck.AirControlCapacity = int(plan.Aircraft.size());
		unit.FlightDeck.FighterSquadron = unit.FlightDeck.TorpedoBomberSquadron = unit.FlightDeck.DiveBomberSquadron = 2;
		unit.FlightDeck.LaunchPerMin = 8;
		unit.FlightDeck.RearmamentPerMin = 2;
		unit.FlightDeck.Range = 450;
		unit.FlightDeck.Aircraft = plan.Aircraft;
	}
	return unit;
}

// --- Aircraft

// Aircraft are levelled twice on their way into a squadron, each time by no less than 0.109:
// below 92 nothing would be left of a value at level 1. So the first tiers, which young carriers fly, hit hardly less
// than the last, and most hits start a fire or a flooding: those take a share of the ship whoever caused them. What a
// tier gains is speed, aim and a better chance of coming home.
UnitSpecStatus Aircraft(Workbench &bench, const AircraftPlan &plan)
{
	UnitSpecStatus unit;
	float grade = float(plan.Grade);
	unit.Release = true;
	unit.Dictionary = !plan.Npc;
	unit.ShipName = plan.Name;
	unit.Category = plan.Type;
	unit.Country = plan.Country;
	unit.Index = AircraftIndex(plan.Country, plan.Type, plan.Grade);
	unit.Grade = plan.Grade;
	unit.ResourceIndex = unit.InfoResourceIndex = unit.ObjectResourceIndex = unit.Index;
	unit.SkinIndex = {"None"};
	unit.NameIndex = "Aircraft_Name_" + unit.Index.substr(9);
	unit.DescriptionIndex = "Aircraft_Description_" + plan.Type;
	bench.ComposeText(unit.NameIndex, {"=" + plan.Name});
	unit.Fuselage.MaxSpeed = std::max(plan.Knots, 210 + 10 * grade); // most battles are over before a slower one arrives
	// A bomber drops once and goes home. A fighter stays among flak and enemies until nothing is left to chase.
	const bool staysOn = plan.Type == "F";
	unit.Fuselage.Survivability = (staysOn ? 3000 : 1500) + 10 * plan.Grade;
	unit.Fuselage.Evasion = (staysOn ? 75.0f : 12.0f) + 3 * grade;
	if(plan.Type == "F") {
		unit.Fighter.Damage = int(240 + 30 * grade);
		unit.Fighter.RoundPerMin = 50 + 5 * grade;
		unit.Fighter.Accuracy = 30 + 4 * grade;
	} else if(plan.Type == "T") {
		unit.TorpedoBomber.Damage = int(8250 + 50 * grade);
		unit.TorpedoBomber.Range = 0.7f; // from farther off a ship has turned away before it arrives
		unit.TorpedoBomber.TorpedoSpeed = 150 + 5 * grade;
		unit.TorpedoBomber.FloodChance = 80 + 3 * grade;
	} else {
		bool level = plan.Type == "FB"; // drops many bombs from high up
		unit.DiveBomber.Damage = int((5500 + 40 * grade) * (level ? 0.5f : 1));
		unit.DiveBomber.Penetration = 600 + 40 * grade;
		unit.DiveBomber.Precision = level ? 40.0f : 450 + 30 * grade;
		unit.DiveBomber.FireChance = 70 + 3 * grade;
	}
	return unit;
}

std::string Units(Workbench &bench)
{
	std::vector<UnitSpecStatus> units;
	for(const ShipPlan &ship : bench.Ships())
		units.push_back(Ship(ship));
	AddGhosts(bench, units);
	for(const InstallationPlan &plan : bench.Read<std::vector<InstallationPlan>>("installations.json"))
		units.push_back(Installation(bench, plan));
	for(const AircraftPlan &plan : bench.Read<std::vector<AircraftPlan>>("aircraft.json"))
		units.push_back(Aircraft(bench, plan));
	for(size_t i = 0; i < units.size(); ++i)
		units[i].SortOrder = int(i + 1);
	return ToJson(units);
}

const TableMaker units("UnitSpecStatus", Units);

} // namespace
