/*
 * Checks how aircraft numbers grow with level and grade, turn into flight values through SetGame,
 * and take buffs only in the blocks their category uses.
 */
#include "specs/aircraft_spec.h"

#include <gtest/gtest.h>

namespace {

O_AircraftSpecStatus Make(const std::string &category)
{
	UnitSpecStatus row;
	row.Category = category;
	row.Fuselage = {300, 1000, 20};
	row.Fighter = {200, 60, 30};
	row.DiveBomber = {1000, 300, 100, 20};
	return O_AircraftSpecStatus(row, false, 1);
}

} // namespace

TEST(AircraftSpec, GrowsWithTheCarrier)
{
	auto levelled = [](int level, int grade) {
		O_AircraftSpecStatus spec = Make("F");
		spec.SetLevelValue(level, grade);
		return spec;
	};
	EXPECT_EQ(levelled(99, 1).Fuselage.Survivability, 1000);
	EXPECT_EQ(levelled(1, 1).Fuselage.Survivability, 109);
	O_AircraftSpecStatus spec = levelled(99, 4);
	EXPECT_EQ(spec.Fuselage.Survivability, 1090);
	EXPECT_EQ(spec.Fighter.Damage, 210); // 1.052 times
	EXPECT_EQ(spec.DiveBomber.Damage, 1051);
	EXPECT_EQ(spec.DiveBomber.Penetration, 300); // grade sharpens aim, not steel
}

TEST(AircraftSpec, FliesBySpeedAndKind)
{
	O_AircraftSpecStatus spec = Make("F");
	spec.SetGame(1);
	// The values hang together: against a cruise speed of 231.5, the minimum is 0.6 of it, the
	// acceleration a quarter and the deceleration 0.4.
	EXPECT_NEAR(spec.Fuselage.m_CruiseSpeed, 231.5f, 0.1f);
	EXPECT_NEAR(spec.Fuselage.m_MinSpeed, 138.9f, 0.1f);
	EXPECT_NEAR(spec.Fuselage.m_Accel, 57.9f, 0.1f);
	EXPECT_NEAR(spec.Fuselage.m_Decel, 92.6f, 0.1f);
	EXPECT_EQ(spec.Fuselage.m_BalanceAccel, 360);
	EXPECT_EQ(Make("SC").GetTypeIcon(), "Icon_Aircraft_Common");
}

TEST(AircraftSpec, BlocksNotInUseStayAtZero)
{
	O_AircraftSpecStatus spec = Make("F");
	LayerOrigin origin;
	// An F uses no torpedo block, so this buff is dropped. The next raises 200 by 10 % to 220.
	// Block names must match in case, or GetStatus gives 0.
	spec.SetBuffStatus("TorpedoBomber", "Damage", "", 50, origin);
	spec.SetBuffStatus("Fighter", "Damage", "Per_Multiply", 10, origin);
	EXPECT_EQ(spec.GetStatus("TorpedoBomber", "Damage"), 0);
	EXPECT_EQ(spec.GetStatus("Fighter", "Damage"), 220);
	EXPECT_EQ(spec.GetStatus("fighter", "Damage"), 0);
}
