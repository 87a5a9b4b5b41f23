/*
 * Converts between a count of milliseconds from the first day of year 1 and calendar fields, and
 * reads and writes both as text. Dates come from arithmetic on whole days, and the time of day is
 * what is left after a division that rounds down. Parsing consumes the text piece by piece and
 * stores a result only when all of it has proved valid.
 */
#include "engine/data/datetime.h"

#include <algorithm>
#include <cstdio>

namespace engine {
namespace {

constexpr int64_t kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr int64_t kDaysPer400Years = 146097;

struct Calendar {
	int year, month, day;
};

// Both ways count years from March, so that a leap day is the last of its year.
int64_t DaysOf(int year, int month, int day)
{
	// January and February belong to the year before, as its months 10 and 11.
	int64_t y = month <= 2 ? year - 1 : year;
	// Rounds down for years below zero too: -1 falls in era -1 as its year 399.
	int64_t era = (y >= 0 ? y : y - 399) / 400;
	int64_t yearOfEra = y - era * 400;
	// The fraction yields the days before each month from March on: 0, 31, 61, 92 and so forth.
	// The closing 306 in the next line makes 0001-01-01 day 0.
	int64_t dayOfYear = (153 * (month + (month > 2 ? -3 : 9)) + 2) / 5 + day - 1;
	return era * kDaysPer400Years + yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100 + dayOfYear - 306;
}

Calendar CalendarOf(int64_t days)
{
	days += 306;
	int64_t era = (days >= 0 ? days : days - (kDaysPer400Years - 1)) / kDaysPer400Years;
	int64_t dayOfEra = days - era * kDaysPer400Years;
	// The corrections take out leap days before dividing by 365. Day 1460 is the leap day that
	// ends the fourth year: 1459 / 365 gives 3, where 1460 / 365 would already give 4.
	int64_t yearOfEra = (dayOfEra - dayOfEra / 1460 + dayOfEra / 36524 - dayOfEra / 146096) / 365;
	int64_t dayOfYear = dayOfEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
	int64_t fromMarch = (5 * dayOfYear + 2) / 153;
	int month = int(fromMarch < 10 ? fromMarch + 3 : fromMarch - 9);
	int year = int(yearOfEra + era * 400) + (month <= 2);
	return {year, month, int(dayOfYear - (153 * fromMarch + 2) / 5 + 1)};
}

// Plain division rounds towards zero, which would put -1 in day 0. Here it gives day -1, and InDay
// then gives the last millisecond of that day.
int64_t FloorDays(int64_t milliseconds) { return milliseconds >= 0 ? milliseconds / kDay : -((kDay - 1 - milliseconds) / kDay); }

int64_t InDay(const DateTime &time) { return time.milliseconds - FloorDays(time.milliseconds) * kDay; }

// The distance between the firsts of two months, so leap years need no rule of their own here.
int DaysInMonth(int year, int month) { return int(month == 12 ? 31 : DaysOf(year, month + 1, 1) - DaysOf(year, month, 1)); }

// Reads a text from left to right.
struct Scanner {
	std::string_view rest;

	bool Take(char wanted)
	{
		if(rest.empty() || rest[0] != wanted)
			return false;
		rest.remove_prefix(1);
		return true;
	}
	// Takes exactly that many digits. On failure the text stays where it was, but the value may
	// have changed.
	bool Number(int digits, int &value)
	{
		if(rest.size() < size_t(digits))
			return false;
		value = 0;
		for(char c : rest.substr(0, size_t(digits))) {
			if(c < '0' || c > '9')
				return false;
			value = value * 10 + (c - '0');
		}
		rest.remove_prefix(size_t(digits));
		return true;
	}
	// The digits behind a point, as milliseconds.
	bool Fraction(int &milliseconds)
	{
		size_t digits = 0;
		milliseconds = 0;
		// Digits after the third are consumed but dropped, so "1239" is 123; the loop below pads
		// short ones, so "5" is 500.
		for(; digits < rest.size() && rest[digits] >= '0' && rest[digits] <= '9'; ++digits)
			if(digits < 3)
				milliseconds = milliseconds * 10 + (rest[digits] - '0');
		for(size_t i = digits; i < 3; ++i)
			milliseconds *= 10;
		rest.remove_prefix(digits);
		return digits > 0;
	}
};

bool Scan(std::string_view text, DateTime &result)
{
	Scanner in{text};
	int year, month, day, hour = 0, minute = 0, second = 0, milliseconds = 0;
	if(!in.Number(4, year) || !in.Take('-') || !in.Number(2, month) || !in.Take('-') || !in.Number(2, day))
		return false;
	// A date alone is complete; once a separator follows, hours and minutes are required.
	if(in.Take('T') || in.Take(' ')) {
		if(!in.Number(2, hour) || !in.Take(':') || !in.Number(2, minute))
			return false;
		if(in.Take(':') && !in.Number(2, second))
			return false;
		if(in.Take('.') && !in.Fraction(milliseconds))
			return false;
		in.Take('Z');
	}
	// The month is checked before DaysInMonth uses it. Text left over at the end rejects the
	// whole.
	if(!in.rest.empty() || year < 1 || month < 1 || month > 12 || day < 1 || day > DaysInMonth(year, month))
		return false;
	if(hour > 23 || minute > 59 || second > 59)
		return false;
	// Written only after every check, so a failed scan leaves the result as it was.
	result = DateTime::Of(year, month, day, hour, minute, second);
	result.milliseconds += milliseconds;
	return true;
}

} // namespace

// Checks no ranges: hour 25 simply becomes 01:00 of the next day.
DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second)
{
	return {DaysOf(year, month, day) * kDay + hour * kHour + minute * kMinute + second * kSecond};
}

DateTime DateTime::Parse(std::string_view text)
{
	DateTime result;
	TryParse(text, result);
	return result;
}

bool DateTime::TryParse(std::string_view text, DateTime &result)
{
	// Cleared first, so that a failure hands back the zero moment, which Parse relies on.
	result = {};
	return Scan(text, result);
}

int DateTime::Year() const { return CalendarOf(FloorDays(milliseconds)).year; }
int DateTime::Month() const { return CalendarOf(FloorDays(milliseconds)).month; }
int DateTime::Day() const { return CalendarOf(FloorDays(milliseconds)).day; }
int DateTime::Hour() const { return int(InDay(*this) / kHour); }
int DateTime::Minute() const { return int(InDay(*this) / kMinute % 60); }
int DateTime::Second() const { return int(InDay(*this) / kSecond % 60); }

DateTime DateTime::Date() const { return {FloorDays(milliseconds) * kDay}; }

// A moment before the first day has no text that could be read again.
std::string DateTime::ToString() const { return DateTime{std::max<int64_t>(milliseconds, 0)}.Format("yyyy-MM-ddTHH:mm:ss"); }

std::string DateTime::Format(std::string_view pattern) const
{
	Calendar date = CalendarOf(FloorDays(milliseconds));
	const struct {
		std::string_view mark;
		int digits, value;
	} parts[] = {{"yyyy", 4, date.year}, {"yy", 2, date.year % 100}, {"MM", 2, date.month}, {"dd", 2, date.day},
	             {"HH", 2, Hour()},      {"mm", 2, Minute()},        {"ss", 2, Second()}};

	std::string text;
	while(!pattern.empty()) {
		// The first match wins, so "yyyy" must stand before "yy" in the table, or a four-digit
		// year would come out as two short ones.
		auto part = std::find_if(std::begin(parts), std::end(parts), [&](auto &p) { return pattern.starts_with(p.mark); });
		if(part == std::end(parts)) {
			text += pattern[0];
			pattern.remove_prefix(1);
			continue;
		}
		char digits[16];
		std::snprintf(digits, sizeof digits, "%0*d", part->digits, part->value);
		text += digits;
		pattern.remove_prefix(part->mark.size());
	}
	return text;
}

} // namespace engine
