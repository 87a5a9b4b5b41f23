/*
 * Checks DateTime in both directions, from text and through calendar arithmetic. Parsing does not
 * throw on bad text but gives the zero date, which is also 0001-01-01.
 */
#include "engine/data/datetime.h"

#include <gtest/gtest.h>

using engine::DateTime;

TEST(DateTime, ReadsItsStoredForms)
{
	// Missing time parts become zero; fractions of a second and the Z are dropped.
	const std::pair<const char *, const char *> forms[] = {
	        {"2026-05-01", "2026-05-01T00:00:00"},
	        {"2026-05-01T22:07", "2026-05-01T22:07:00"},
	        {"2024-02-29T23:59:59.9876543Z", "2024-02-29T23:59:59"},
	        {"0001-01-01T00:00:00", "0001-01-01T00:00:00"},
	        {"9999-12-31 01:02:03", "9999-12-31T01:02:03"},
	};
	for(auto [text, stored] : forms)
		EXPECT_EQ(DateTime::Parse(text).ToString(), stored) << text;
	for(const char *text :
	    {"", "2026-13-01", "2023-02-29", "2026-05-01T24:00", "2026-05-01x", "2026-05-01T22:07:00.", "1/2/2026"})
		EXPECT_TRUE(DateTime::Parse(text).IsZero()) << text;
}

TEST(DateTime, CountsThroughTheCalendar)
{
	DateTime day = DateTime::Of(1, 1, 1);
	EXPECT_TRUE(day.IsZero());
	// Milliseconds count from 0001-01-01: 719162 days * 86400000.
	EXPECT_EQ(DateTime::Of(1970, 1, 1).milliseconds, 62135596800000);
	EXPECT_EQ(DateTime::Of(2026, 12, 31, 23, 59, 59).AddSeconds(1).Format("yy/MM/dd HH-mm"), "27/01/01 00-00");
	EXPECT_EQ(DateTime::Of(2026, 3, 1).AddDays(-1).Day(), 28);
	// February 2026 has 28 days, so this is one day and nine hours.
	EXPECT_EQ(DateTime::Of(2026, 3, 1, 9).SecondsSince(DateTime::Of(2026, 2, 28)), 33 * 3600);
}
