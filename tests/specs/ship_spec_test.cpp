/*
 * Builds ship specs from one made-up cruiser row and follows their numbers through levels, named
 * buffs and the entry into the battle scene, then covers class codes and static objects. The
 * constructor drops gun slots without a size; SetLevelCompletenessValue, SetBuffStatus and SetGame
 * then change the spec in place, so tests that need two outcomes copy the spec or build a new one
 * first.
 */
#include "specs/ship_spec.h"

#include <gtest/gtest.h>

#include "specs/static_spec.h"

namespace {

// The second gun slot has a size of 0 but a 9 in the other columns, so a column that isn't
// filtered along shows up as a 9 in the results. The third slot fires 0 rounds a minute to reach
// the division by zero.
UnitSpecStatus Cruiser()
{
	UnitSpecStatus row;
	row.Index = "CL_1";
	row.Category = "CL";
	row.Hull.Maneuverability = 30;
	row.Hull.Survivability = 10000;
	row.Hull.SurvivabilityIncrease = 5000;
	row.Hull.BeltArmor = 100;
	row.Hull.DeckArmor = 50;
	row.Hull.TurretArmor = 200;
	row.Hull.TorpedoDefense = 20;
	row.Hull.DetectableRange = 12;
	row.MainGun.Range = 15;
	row.MainGun.Size = {20.3f, 0, 12.7f};
	row.MainGun.Barrel = {3, 9, 2};
	row.MainGun.Turret = {3, 9, 4};
	row.MainGun.RoundPerMin = {2, 9, 0};
	row.MainGun.Damage = {300, 9, 33};
	row.MainGun.DamageIncrease = {100, 9, 0};
	row.MainGun.Penetration = row.MainGun.PenetrationIncrease = {10, 9, 10};
	row.MainGun.Precision = {100, 9, 400};
	row.Torpedo.Size = {0, 0};
	row.AAGun.Damage = 100;
	return row;
}

} // namespace

TEST(ShipSpec, GrowsWithLevelAndStars)
{
	O_ShipSpecStatus spec(Cruiser(), false, 1);
	O_ShipSpecStatus top = spec;
	spec.SetLevelCompletenessValue(1, 1.5f);
	EXPECT_EQ(spec.Hull.Survivability, 15000);
	// Torpedo defense gains 0.25 at level 1 and takes no part in the factor of 1.5.
	EXPECT_FLOAT_EQ(spec.Hull.TorpedoDefense, 20.25f);
	top.SetLevelCompletenessValue(100, 2);
	// 2 * 10000 + 5000; the damage follows alike with 2 * 300 + 100 = 700.
	EXPECT_EQ(top.Hull.Survivability, 25000);
	EXPECT_EQ(top.MainGun.Damage, (std::vector<int>{700, 66}));
	EXPECT_FLOAT_EQ(top.MainGun.Precision[0], 105);
}

TEST(ShipSpec, EmptyGunSlotsAreLeftOut)
{
	O_ShipSpecStatus spec(Cruiser(), false, 1);
	EXPECT_EQ(spec.MainGun.Barrel, (std::vector<int>{3, 2}));
	// A reload is 60 seconds over the rounds per minute: 60 / 2 = 30, and 0 rounds give infinity.
	EXPECT_EQ(spec.MainGun.GetReload(0), 30);
	EXPECT_TRUE(std::isinf(spec.MainGun.GetReload(1)));
	EXPECT_FLOAT_EQ(spec.MainGun.GetPrecisionRange(0), 100);
	EXPECT_FLOAT_EQ(spec.MainGun.GetPrecisionRange(1), 50);
	EXPECT_EQ(spec.ShootRange(ShootType::Torpedo), 0);
	EXPECT_EQ(spec.ShootSpeed(ShootType::Torpedo), 1);
	EXPECT_EQ(spec.GetStatus("AAGun", "Damage"), 0); // a range of 0 is no gun
}

TEST(ShipSpec, BuffsByName)
{
	O_ShipSpecStatus spec(Cruiser(), false, 1);
	LayerOrigin origin;
	auto buff = [&](const char *block, const char *key, const char *type, float value) {
		spec.SetBuffStatus(block, key, type, value, origin);
	};
	buff("MainGun", "Damage", "Per_Multiply", 15);
	EXPECT_EQ(spec.MainGun.Damage, (std::vector<int>{345, 37})); // 37.95 drops its fraction
	buff("MainGun", "Damage", "Per_Multiply", 10);
	EXPECT_EQ(spec.MainGun.Damage[0], 375); // a tenth of 300 within the same layer
	origin.NextLayer();
	buff("MainGun", "Damage", "", 5.5f);
	EXPECT_EQ(spec.GetStatus("MainGun", "Damage"), 380);
	buff("Hull", "Armor", "Per_Multiply", 10);
	EXPECT_EQ(spec.Hull.BeltArmor, 110);
	EXPECT_EQ(spec.Hull.DeckArmor, 55);
	EXPECT_EQ(spec.Hull.TurretArmor, 220);
	EXPECT_EQ(spec.GetStatus("Hull", "Armor"), spec.Hull.Armor);

	O_ShipSpecStatus before = spec;
	// None of these three names is taken: the block's case must match, and the other two keys
	// leave their fields alone.
	buff("hull", "Survivability", "", 5);
	buff("Hull", "Length", "", 5);
	buff("Torpedo", "FloodChance", "", 5);
	EXPECT_EQ(spec.Hull.Survivability, before.Hull.Survivability);
	EXPECT_EQ(spec.Hull.Length, before.Hull.Length);
	EXPECT_EQ(spec.Torpedo.FloodChance, before.Torpedo.FloodChance);
}

TEST(ShipSpec, EntersTheSceneOnce)
{
	UnitSpecStatus row = Cruiser();
	row.Index = "CL_Boss";
	row.Hull.Length = 200;
	row.Torpedo.Size = {53};
	row.Torpedo.Range = {8};
	row.Torpedo.TorpedoSpeed = {60};
	row.FlightDeck.HangarCapacity = 1;
	row.FlightDeck.Range = 400;
	O_ShipSpecStatus spec(row, false, 1);
	// The scene's scale isn't applied yet, so the flight deck's 400 outdoes the guns' 15: 0.8 *
	// 400 = 320.
	EXPECT_FLOAT_EQ(spec.GetBattleRange(), 320);
	spec.SetGame(0.5f);
	// Speeds turn from knots into metres per second and shrink with the scale of 0.5; distances
	// turn from kilometres into metres, 12 * 1000 * 0.5 = 6000. Length and the flight deck's range
	// keep their values.
	EXPECT_FLOAT_EQ(spec.Hull.Maneuverability, 30 * 1.5f * 0.514444f * 0.5f);
	EXPECT_EQ(spec.Hull.DetectableRange, 6000);
	EXPECT_EQ(spec.Hull.Length, 200);
	EXPECT_FLOAT_EQ(spec.Torpedo.TorpedoSpeed[0], 60 * 0.514444f * 0.5f);
	EXPECT_EQ(spec.Torpedo.Range[0], 4000);
	EXPECT_EQ(spec.FlightDeck.Range, 400);
	EXPECT_EQ(spec.GetBattleRange(), 6000); // 0.8 of the main guns' 7500
}

TEST(ShipSpec, ClassesAndMounts)
{
	O_ShipSpecStatus spec;
	auto is = [&](const char *code, MainCategory category, UnitType type, bool warship) {
		spec.Category = code;
		EXPECT_EQ(spec.GetCategory(), category) << code;
		EXPECT_EQ(spec.GetUnitType(), type) << code;
		EXPECT_EQ(spec.CheckCategory_Warship(), warship) << code;
	};
	is("CV", MainCategory::CV, UnitType::Ship, true);
	is("SS", MainCategory::SS, UnitType::Ship, false);
	is("AF", MainCategory::AF, UnitType::Extra, false);
	is("TB", MainCategory::Other, UnitType::Aircraft, true);
	is("T", MainCategory::Other, UnitType::None, true);
	EXPECT_EQ(O_ShipSpecStatus::GetUnitType(MainCategory::CG), UnitType::Extra);
	EXPECT_EQ(O_ShipSpecStatus::ShootRotRange(WeaponMount::Around), 180);
	EXPECT_EQ(O_ShipSpecStatus::ShootAimRange(WeaponMount::Center), 60);
	EXPECT_EQ(spec.ShootLoadInterval(ShootType::MainGun), 10);
	EXPECT_FLOAT_EQ(O_ShipSpecStatus::SetFloorValue(1.239f), 1.23f);
	EXPECT_FLOAT_EQ(O_ShipSpecStatus::SetFloorValue(-1.231f), -1.24f);
}

TEST(ShipSpec, AntiAirGrowsFromATenth)
{
	UnitSpecStatus row = Cruiser();
	row.AAGun.Range = 1;
	// The growth is linear over 98 levels: at 50 it is 10 + 90 * 49 / 98 = 55.
	for(auto [level, damage] : {std::pair(1, 10), std::pair(50, 55), std::pair(99, 100)}) {
		O_ShipSpecStatus spec(row, false, 1);
		spec.SetLevelCompletenessValue(level, 1);
		EXPECT_EQ(spec.AAGun.Damage, damage) << level;
	}
}

TEST(StaticSpec, ACopyIsArmedEvenWithoutGuns)
{
	O_StaticObjectSpecStatus unarmed{StaticObjectSpecStatus()};
	// Copying turns UseCheck on, so it doesn't tell whether guns exist; range and damage must
	// still answer 0 without them.
	O_StaticObjectSpecStatus copy = unarmed;
	EXPECT_FALSE(unarmed.MainGun.UseCheck);
	EXPECT_TRUE(copy.MainGun.UseCheck);
	EXPECT_EQ(copy.ShootRange(ShootType::MainGun), 0);
	EXPECT_EQ(copy.MainGun.GetStatus("Damage"), 0);
}
