/*
 * Checks effects on whole numbers, where 10 raised by 15% gives 12, and completeness factors,
 * where 6 gives 1.
 */
#include "specs/values.h"

#include <gtest/gtest.h>

using namespace StaticFunction;

TEST(Values, EffectsOnWholeNumbers)
{
	EXPECT_EQ(CalculateValue("Per_Multiply", 100, 15), 115);
	EXPECT_EQ(CalculateValue("Per_Multiply", 10, 15), 12);
	EXPECT_EQ(CalculateValue("Int_Minus", 10, 2.9f), 8);
	EXPECT_EQ(CalculateValue("Per", 10, 5), 10);
	EXPECT_EQ(GetCompletenessFactor(3), 2);
	EXPECT_EQ(GetCompletenessFactor(6), 1);
}
