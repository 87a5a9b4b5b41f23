/*
 * Lists the fields of the unit records and holds the few copies and conversions that do more than
 * hand members over. Constructing a HullSpec or TorpedoSpec from another adjusts the new object,
 * while assignment carries the values over unchanged. UnitSpecStatus declares no copy operations
 * of its own, so constructing a copy of a whole entry applies both adjustments. A Catalog is built
 * from such an entry: index and text keys go in directly, the rest of what it takes over travels
 * as JSON made from a CustomDataShip.
 */
#include "core/records/unit_spec.h"

#include "engine/data/json.h"

RECORD(HullSpec, Length, Beam, Draft, Maneuverability, Acceleration, RudderSpeed, Survivability, SurvivabilityIncrease, Armor,
       BeltArmor, BeltArmorIncrease, DeckArmor, DeckArmorIncrease, TurretArmor, TurretArmorIncrease, TorpedoDefense, Deception,
       FireResistance, FloodResistance, DamageControlPerSec, DepthCharger, DetectableRange, EffectResourceIndex)
RECORD(MainGunSpec, Range, TurnSpeed, Info, Size, Barrel, Turret, TurretAngle, RoundPerMin, ResourceIndex, EffectResourceIndex,
       Damage, DamageIncrease, Penetration, PenetrationIncrease, PenetrationRate, FuseRate, Precision, MaxFallAngle, FireChance)
RECORD(SecondaryGunSpec, Range, Info, Size, Barrel, Turret, RoundPerMin, EffectResourceIndex, Damage, DamageIncrease, Penetration,
       PenetrationIncrease, FuseRate, Accuracy)
RECORD(TorpedoSpec, Info, Size, Barrel, Turret, ShootAngle, RoundPerMin, ResourceIndex, EffectResourceIndex, Damage,
       DamageIncrease, Range, TorpedoSpeed, FloodChance)
RECORD(AAGunSpec, Range, RoundPerMin, Damage, Accuracy, EffectResourceIndex)
RECORD(DepthChargeSpec, Range, RoundPerMin, Damage, EffectResourceIndex)
RECORD(FlightDeckSpec, HangarCapacity, AirControlCapacity, FighterSquadron, TorpedoBomberSquadron, DiveBomberSquadron,
       LaunchPerMin, RearmamentPerMin, Range, Aircraft)
RECORD(FuselageSpec, MaxSpeed, Survivability, Evasion)
RECORD(FighterSpec, Damage, RoundPerMin, Accuracy)
RECORD(TorpedoBomberSpec, Damage, Range, TorpedoSpeed, FloodChance)
RECORD(DiveBomberSpec, Damage, Penetration, Precision, FireChance)
RECORD(FlatBomberSpec, Damage, Penetration, Precision, FireChance)
RECORD(UnitSpecStatus, Release, Dictionary, Premium, ShipName, Category, SubCategory, Country, NameIndex, DescriptionIndex, Index,
       Grade, SortOrder, ResourceIndex, InfoResourceIndex, ObjectResourceIndex, SkinIndex, SynergyIndex, Hull, MainGun,
       SecondaryGun, Torpedo, AAGun, DepthCharge, FlightDeck, Fuselage, Fighter, TorpedoBomber, DiveBomber, FlatBomber)
RECORD(SpecialCargoSpec, AttackCount, AttackTime, AttackInterval, FallSpeed)
RECORD(UnitEffect, Index, ResourceType, EffectResourceIndex, SfxResourceIndex, SfxResourceCount)
RECORD(Catalog::CustomDataShip, Index, Grade, SortOrder, ResourceIndex, InfoResourceIndex, ShipResourceIndex)
RECORD(Catalog, ItemId, ItemClass, CatalogVersion, DisplayName, Description, VirtualCurrencyPrices, RealCurrencyPrices, Tags,
       CustomData, Consumable, Container, Bundle, CanBecomeCharacter, IsStackable, IsTradable, ItemImageUrl, IsLimitedEdition,
       InitialLimitedEditionCount, ActivatedMembership)

HullSpec::HullSpec(const HullSpec &origin)
{
	*this = origin;
	// Must follow the assignment, which has just brought the origin's Armor. HullSpec has no move
	// constructor, so constructing one from a temporary comes through here as well.
	Armor = 1;
}

TorpedoSpec::TorpedoSpec(const TorpedoSpec &origin)
{
	*this = origin;
	// Stops at the shorter list, so an angle without a barrel count stays as it was. Barrel {1, 5}
	// with ShootAngle {6, 10} gives {0, 10}.
	for(size_t i = 0; i < ShootAngle.size() && i < Barrel.size(); ++i)
		if(Barrel[i] < 2)
			ShootAngle[i] = 0;
}

// The two types are unrelated, so the values are named one by one: a field added to both arrives
// only if it is named here too.
FlatBomberSpec::FlatBomberSpec(const DiveBomberSpec &origin)
    : Damage(origin.Damage), Penetration(origin.Penetration), Precision(origin.Precision), FireChance(origin.FireChance)
{}

// ShipResourceIndex is the one field that is filled from a member of another name,
// ObjectResourceIndex.
Catalog::CustomDataShip::CustomDataShip(const UnitSpecStatus &data)
    : Index(data.Index), Grade(data.Grade), SortOrder(data.SortOrder), ResourceIndex(data.ResourceIndex),
      InfoResourceIndex(data.InfoResourceIndex), ShipResourceIndex(data.ObjectResourceIndex)
{}

// Members not named here keep the defaults of the declaration, such as the item class "Ship" and
// the empty price lists.
Catalog::Catalog(const UnitSpecStatus &data)
    : ItemId(data.Index), DisplayName(data.NameIndex), Description(data.DescriptionIndex),
      CustomData(ToJson(CustomDataShip(data)))
{
	// Any other Category matches nothing and leaves Tags as the five empty strings it starts with.
	const struct {
		const char *category, *name, *icon;
	} known[] = {{"BB", "Battleship", "Icon_Ship_Category_01"},
	             {"CL", "Cruiser", "Icon_Ship_Category_02"},
	             {"DD", "Destroyer", "Icon_Ship_Category_03"},
	             {"CV", "Carrier", "Icon_Ship_Category_04"}};
	// A match replaces the whole list: "BB" gives "Battleship", "Icon_Ship_Category_01" and three
	// times "None".
	for(auto &[category, name, icon] : known)
		if(data.Category == category)
			Tags = {name, icon, "None", "None", "None"};
}
