/*
 * Checks the sea geometry and drag formulas against results that can be worked out by hand. The
 * geometry calls leave their answer in the MathGeometry object, and each call is checked before
 * the next one replaces it. Positions lie in the x-z plane.
 */
#include "core/helpers/sea_maths.h"

#include <gtest/gtest.h>

using namespace Orvendale;

namespace {

// The order of the points matters, and slots beyond the count must be back at zero, so nothing
// stays from an earlier call.
void ExpectPoints(const MathGeometry &geometry, const std::vector<Vec3> &points)
{
	ASSERT_EQ(size_t(geometry.m_IntersectionCount), points.size());
	for(size_t i = 0; i < 2; i++)
		EXPECT_LT(glm::distance(geometry.m_IntersectionPoint[i], i < points.size() ? points[i] : Vec3(0)), 1e-4f) << i;
}

TEST(SeaMaths, AnglesAreWholeDegreesAndTheTangentKeepsItsBands)
{
	const Trigonometric table;
	// -690.4 becomes -690, which is 30 degrees after two full turns, and its sine is 0.5.
	EXPECT_NEAR(table.Sin(-690.4f), 0.5f, 1e-6);
	EXPECT_EQ(table.Cos(60.5f), table.Cos(60));
	EXPECT_EQ(table.Tan(179), table.Tan(89));
	EXPECT_EQ(table.Tan(180), table.Tan(271));
	EXPECT_NEAR(table.Tan(-45), -1, 1e-5);
}

TEST(SeaMaths, CirclesMeetLinesAndEachOther)
{
	MathGeometry geometry;
	// At z = 3 the half chord is 4, so x is 1 - 4 and 1 + 4. The centre's height of 7 plays no
	// part.
	geometry.IntersectionCircle2Line({1, 7, 0}, 5, {20, 0, 3}, {10, 0, 3});
	ExpectPoints(geometry, {{-3, 0, 3}, {5, 0, 3}});
	geometry.IntersectionCircle2Line({0, 0, 0}, 5, {3, 0, 0}, {3, 0, 1});
	ExpectPoints(geometry, {{3, 0, 4}, {3, 0, -4}});
	geometry.IntersectionCircle2Line({0, 0, 0}, 5, {5, 0, 0}, {5, 0, 1});
	ExpectPoints(geometry, {{5, 0, 0}});
	geometry.IntersectionCircle2SegmentLine({0, 0, 0}, 5, {0, 0, 3}, {10, 0, 3});
	ExpectPoints(geometry, {{4, 0, 3}});
	geometry.IntersectionCircle2Circle({0, 0, 0}, 5, {8, 0, 0}, 5);
	ExpectPoints(geometry, {{4, 0, -3}, {4, 0, 3}});
	geometry.IntersectionCircle2Circle({0, 0, 0}, 5, {1, 0, 0}, 1);
	ExpectPoints(geometry, {});
}

TEST(SeaMaths, ShipsThatTurnTowardsEachOtherCrashAheadAndNotAstern)
{
	struct Course {
		Vec3 m_Position, m_Forward;
		float m_TurnSpeed, m_TurnRadius = 5;
		Vec3 WorldCenter() const { return m_Position + Vec3(m_TurnSpeed > 0 ? 5 : -5, 0, 0); }
	};
	MathGeometry geometry;
	// The turning circles have their centres at x = 0 and x = 8 and meet at z = -3 and 3. At equal
	// turn speeds both ships reach the point ahead together.
	geometry.CrashPoint(Course{{-5, 0, 0}, {0, 0, 1}, 10}, Course{{13, 0, 0}, {0, 0, 1}, -10}, 1);
	EXPECT_EQ(geometry.m_UseCheck, (std::array{false, true}));
	// At half the turn speed the second ship comes too late.
	geometry.CrashPoint(Course{{-5, 0, 0}, {0, 0, 1}, 10}, Course{{13, 0, 0}, {0, 0, 1}, -5}, 1);
	EXPECT_EQ(geometry.m_UseCheck, (std::array{false, false}));
}

TEST(SeaMaths, DragAndSpeedAreInverse)
{
	// Speed enters squared, so -2 gives 4, and the area is 3 * 4.
	EXPECT_FLOAT_EQ(MathPhysics::DragForce(-2, 3, 4), 0.65f * 4 * 500 * 12);
	EXPECT_FLOAT_EQ(MathPhysics::TurnDragForce(2, 3, 4), 4 * 500 * 12 * 1.2f * 0.5f);
	EXPECT_FLOAT_EQ(MathPhysics::DragForce2Speed(MathPhysics::DragForce(7, 3, 4), 3, 4), 7);
}

} // namespace
