// The numbers of the map's units, and the tickets and badges of the stages.

#include <gtest/gtest.h>

#include "modes/fortress/pve_info.h"
#include "modes/fortress/unit_status.h"
#include "specs/ship_spec.h"

TEST(FortressRules, WeaponsAreCondensedFromTheShips)
{
	O_ShipSpecStatus ship;
	ship.MainGun.UseCheck = ship.Torpedo.UseCheck = true;
	ship.MainGun.Damage = {400}, ship.MainGun.Penetration = {500}, ship.MainGun.RoundPerMin = {2};
	ship.MainGun.Barrel = ship.MainGun.Turret = {3};
	ship.Torpedo.Barrel = {4}, ship.Torpedo.Turret = {2}, ship.Torpedo.Damage = {300}, ship.Torpedo.RoundPerMin = {1};
	ship.Torpedo.TorpedoSpeed = {50}, ship.Torpedo.Range = {8};
	UnitSpecStatus_PVE unit;
	unit.MainGun.SetData_MainGun({&ship});
	unit.Torpedo.SetData_Torpedo({&ship});
	// Capacity is 4 barrels times 2 turrets. Range 8 becomes 12 and speed 50 becomes 0.15, so a
	// unit's numbers are on another scale than its ships'.
	EXPECT_EQ(std::tuple(unit.MainGun.Damage, unit.MainGun.Penetration), std::tuple(7, 530));
	EXPECT_EQ(std::tuple(unit.Torpedo.Capacity, unit.Torpedo.Damage), std::tuple(8, 900));
	EXPECT_FLOAT_EQ(unit.Torpedo.Speed, 0.15f);
	EXPECT_FLOAT_EQ(unit.Torpedo.Range, 12);
}

TEST(FortressRules, ShellsWearArmourDownBeforeTheyHurt)
{
	struct Case {
		float deception, distance;
		int armor, lost, armorLeft;
	};
	UnitSpecStatus_PVE shooter;
	shooter.MainGun = {.Damage = 100, .Penetration = 50, .Precision = 1, .UseCheck = true};
	// The figures agree with a quarter of the shot lost for each point of Deception, Penetration
	// counting against armour and Damage against a bare hull. At Deception 2, 50 becomes 25, of
	// which 10 armour lets 15 through; at Deception 1, 37.5 takes armour from 100 to 62.
	for(const Case &hit : {Case{2, 1, 10, 15, 0}, {1, 2, 100, 0, 62}, {1, 3, 0, 75, 0}, {0, 1, 10, 40, 0}}) {
		UnitSpecStatus_PVE target;
		target.Hull = {.Survivability = 200, .Armor = 100, .Deception = hit.deception};
		target.CurrentStatus.Survivability = 200;
		target.CurrentStatus.Armor = hit.armor;
		target.MainGunHit(shooter, hit.distance);
		EXPECT_EQ(std::tuple(200 - target.GetSurvivability(), target.GetArmor()), std::tuple(hit.lost, hit.armorLeft))
		        << hit.distance;
	}
}

TEST(FortressRules, TorpedoesHitHarderTheFartherTheyRun)
{
	UnitSpecStatus_PVE shooter;
	shooter.Torpedo = {.Damage = 100, .UseCheck = true};
	// TorpedoDefense acts as a percentage: 50 halves 120 to 60, and 120 brings the loss to 0
	// without adding strength.
	for(const auto &[defence, distance, lost] : {std::tuple(0.f, 0.f, 0), {0, 2, 120}, {50, 2, 60}, {-50, 1, 60}, {120, 2, 0}}) {
		UnitSpecStatus_PVE target;
		target.Hull = {.Survivability = 200, .TorpedoDefense = defence, .DamageControlPerSec = 2};
		target.CurrentStatus.Survivability = 200;
		target.TorpedoHit(shooter, 2, distance);
		EXPECT_EQ(200 - target.GetSurvivability(), lost) << defence << ", " << distance;
	}
}

TEST(FortressRules, ALaunchedGroupKeepsItsSquadronsWhileItHasStrength)
{
	UnitSpecStatus_PVE ship;
	ship.AAGun = {.Damage = 30, .UseCheck = true};
	UnitSpecStatus_PVE::UnitSpecStatus_Aircraft group;
	group.Survivability = 38;
	group.SetLunch(2);
	// Squadrons aren't lost in step with strength: both remain at 30, and both go when the volley
	// from distance 1 uses that up.
	group.AAGunHit(ship, 3);
	EXPECT_EQ(std::tuple(group.Survivability, group.SquadronCount), std::tuple(30, 2));
	group.AAGunHit(ship, 1);
	EXPECT_EQ(std::tuple(group.Survivability, group.SquadronCount), std::tuple(0, 0));
}

TEST(FortressRules, AUnitWithoutShipsHasNumbersAllTheSame)
{
	UnitSpecStatus_PVE unit;
	unit.Hull.SetData({});
	unit.Torpedo.SetData_Torpedo({});
	unit.MainGun.SetData_MainGun({});
	// NaN equals nothing, so a rate that divided 0 by 0 would fail here too.
	for(const float value : {unit.Hull.Maneuverability, unit.Hull.DamageControlPerSec, unit.Torpedo.Speed, unit.MainGun.Range,
	                         unit.GetSurvivabilityRate(true), unit.GetArmorRate(false)})
		EXPECT_EQ(value, 0);
}

TEST(FortressRules, TicketsComeBackDailyAndBadgesKeepTheirLimit)
{
	World world;
	world.Clock.SetUtc(DateTime::Of(2026, 5, 1));
	BattlePve row;
	row.Schedule = "20000101/29990101";
	row.BadgeChangeWin = {0.5f, "Gold"};
	row.BadgeChangeLose = {0.25f, "Gold"};
	row.Reward = {.Type = "", .Index = "", .LimitFree = 2, .CostType = "Gold", .CostValue = 30};
	SetSchedule(row);
	PveInfo info;
	info.GetReward(row);
	info.GetReward(row, ObjectiveResultType::Fail, 100);
	EXPECT_EQ(std::tuple(info.Badges["Gold"], info.Exchanges(row)), std::tuple(9995, 1));
	// The numbers work out from a full 10000: 30 paid and a quarter of 100 gained made 9995. This
	// win pays 30 and gains 50, and the 10015 is cut to 10000. Cutting before paying would leave
	// 9970.
	info.GetReward(row, ObjectiveResultType::Success, 100);
	info.GetReward(row); // sold out
	EXPECT_EQ(std::tuple(info.Badges["Gold"], info.Exchanges(row)), std::tuple(10000, 2));

	info.NextChargeTime = world.Clock.UtcNow().AddDays(-3);
	info.Refresh();
	info.Refresh();
	EXPECT_EQ(info.Ticket, 2);
	info.Ticket = PveInfo::kTickets;
	info.NextChargeTime = {};
	info.BattleStart();
	info.Refresh();
	EXPECT_EQ(info.Ticket, 2);
	world.Clock.SetUtc(world.Clock.UtcNow().AddHours(20));
	info.BattleStart(); // which doesn't put off the ticket that is on its way
	// The first start is now 25 hours back and the second only 5, so the ticket arrives only if
	// the wait still counts from the first.
	world.Clock.SetUtc(world.Clock.UtcNow().AddHours(5));
	info.Refresh();
	EXPECT_EQ(info.Ticket, 2);
}
