/*
 * Checks that a curve passes through its keys and holds its end values outside them.
 */
#include "engine/core/curve.h"

#include <gtest/gtest.h>

using engine::Curve;

TEST(Curve, GoesThroughItsKeysAndStaysOutside)
{
	const Curve ease{{{1, 0, 0, 0}, {3, 10, 0, 0}}};
	// With flat tangents, time 1.5 is a quarter of the way: 10 * (3 * 0.25² - 2 * 0.25³) = 1.5625.
	const std::pair<float, float> points[] = {{0, 0}, {1, 0}, {1.5f, 1.5625f}, {2, 5}, {3, 10}, {9, 10}};
	for(auto [time, value] : points)
		EXPECT_FLOAT_EQ(ease.Evaluate(time), value) << time;
	EXPECT_FLOAT_EQ(Curve::Line(0, 2, 4, 10).Evaluate(1), 4);
	EXPECT_EQ(Curve().Evaluate(1), 0);
}
