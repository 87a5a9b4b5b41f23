#pragma once
// A moment in UTC, to the millisecond. The default is a recognisable zero: the first day of year 1.

#include <cmath>
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

struct DateTime {
	int64_t milliseconds = 0; // since 0001-01-01T00:00:00

	static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
	// "2026-05-01", "2026-05-01T22:00", with seconds, with a fraction, with a closing "Z"; zero when it is none of them.
	static DateTime Parse(std::string_view text);
	static bool TryParse(std::string_view text, DateTime &result);

	bool IsZero() const { return milliseconds == 0; }
	int Year() const;
	int Month() const;
	int Day() const;
	int Hour() const;
	int Minute() const;
	int Second() const;
	DateTime Date() const; // its midnight

	DateTime AddSeconds(double seconds) const { return {milliseconds + std::llround(seconds * 1000)}; }
	DateTime AddMinutes(double minutes) const { return AddSeconds(minutes * 60); }
	DateTime AddHours(double hours) const { return AddSeconds(hours * 3600); }
	DateTime AddDays(double days) const { return AddSeconds(days * 86400); }
	double SecondsSince(DateTime earlier) const { return double(milliseconds - earlier.milliseconds) / 1000; }

	// "yyyy-MM-ddTHH:mm:ss", the form in which times are stored and sent.
	std::string ToString() const;
	// With a pattern of yyyy, yy, MM, dd, HH, mm and ss; other characters stand for themselves.
	std::string Format(std::string_view pattern) const;

	auto operator<=>(const DateTime &) const = default;
};

} // namespace engine
