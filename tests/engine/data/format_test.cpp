/*
 * Lists numbers with the text expected for each format. Halves round away from zero, and a value
 * that rounds to zero loses its minus sign.
 */
#include "engine/data/format.h"

#include <gtest/gtest.h>

using engine::Format;

TEST(Format, WritesNumbersAsPlayersReadThem)
{
	// 2.675f is really slightly below 2.675, yet 2.68 is expected, so rounding must start from the
	// short decimal form. Without a format seven digits are kept: 1234.5678 gives 1234.568.
	const struct {
		float value;
		const char *format, *text;
	} cases[] = {
	        {12.5f, "n0", "13"},
	        {-12.5f, "0", "-13"},
	        {2.675f, "0.##", "2.68"},
	        {1234567.8f, "n0", "1,234,568"},
	        {16777216.f, "n0", "16,777,216"},
	        {12345.125f, "f2", "12345.13"},
	        {1234566.5f, "n0", "1,234,567"},
	        {0.04f, "0.#", "0"},
	        {-0.04f, "0.#", "0"},
	        {3.f, "0.###", "3"},
	        {999.95f, "n1", "1,000.0"},
	        {0.5f, "f0", "1"},
	        {7.f, "f2", "7.00"},
	        {7.f, "000", "007"},
	        {0.1f + 0.2f, "", "0.3"},
	        {1234.5678f, "", "1234.568"},
	        {1e8f, "", "1E+08"},
	        {0.f, "", "0"},
	        {0.f, "n0", "0"},
	        {0.0449f, "0.##", "0.04"},
	        {1e-20f, "0.##", "0"},
	};
	for(auto &[value, format, text] : cases)
		EXPECT_EQ(Format(value, format), text) << value << " as " << format;
	EXPECT_EQ(Format(-1234567, "n0"), "-1,234,567");
	EXPECT_EQ(Format(5, "00"), "05");
	// Zeros in the format set a least width and never cut digits.
	EXPECT_EQ(Format(123, "00"), "123");
	EXPECT_EQ(Format(size_t(3)), "3");
}
