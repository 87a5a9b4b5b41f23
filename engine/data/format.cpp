/*
 * Turns numbers into text by way of strings of decimal digits, so that rounding and grouping work
 * on characters. With a format, a value is spelled out as digits, then rounded and laid out by the
 * pattern read from that format. An empty format skips this and gives the general form, and NaN
 * and the infinities have fixed words.
 */
#include "engine/data/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "engine/data/group_sign.h"

namespace engine {
namespace {

// Asked again at each use, so the sign can change while the program runs.
const char *(*s_GroupSign)() = [] { return ","; };

// A number written out in decimal, so that rounding works on what a person reads: 2.675 is
// a half although its binary form lies a hair below.
struct Decimal {
	bool negative = false;
	std::string digits; // whole part, then decimals
	int whole = 1;      // how many of them stand before the point

	void Round(int decimals)
	{
		size_t keep = size_t(whole + decimals);
		if(digits.size() <= keep) {
			digits.append(keep - digits.size(), '0');
			return;
		}
		bool up = digits[keep] >= '5';
		digits.resize(keep);
		// Carries leftwards through nines. 9.96 to one decimal keeps "99", which turns into "00"
		// with a carry left over; the inserted 1 makes it 10.0 with two whole digits.
		for(size_t i = keep; up && i-- > 0;) {
			up = digits[i] == '9';
			digits[i] = up ? '0' : char(digits[i] + 1);
		}
		if(up) {
			digits.insert(digits.begin(), '1');
			++whole;
		}
		// What rounds to zero loses its minus: -0.4 without decimals is "0".
		if(digits.find_first_not_of('0') == std::string::npos)
			negative = false;
	}
};

struct Pattern {
	int wholeDigits = 1;
	int leastDecimals = 0, mostDecimals = 0;
	bool groups = false;
};

Pattern Read(std::string_view format)
{
	Pattern pattern;
	// Needs a format that is not empty, which both callers check. The bit makes letters
	// lower-case.
	char kind = format[0] | 32;
	if(kind == 'n' || kind == 'f') {
		pattern.groups = kind == 'n';
		pattern.mostDecimals = 2;
		// Without digits behind the letter the 2 stays, so "n" means "n2".
		std::from_chars(format.data() + 1, format.data() + format.size(), pattern.mostDecimals);
		pattern.leastDecimals = pattern.mostDecimals;
		return pattern;
	}
	size_t point = std::min(format.find('.'), format.size());
	std::string_view whole = format.substr(0, point), decimals = format.substr(std::min(point + 1, format.size()));
	pattern.wholeDigits = int(std::count(whole.begin(), whole.end(), '0'));
	pattern.groups = whole.find(',') != std::string_view::npos;
	pattern.leastDecimals = int(std::count(decimals.begin(), decimals.end(), '0'));
	pattern.mostDecimals = int(decimals.size());
	return pattern;
}

std::string Write(Decimal number, const Pattern &pattern)
{
	number.Round(pattern.mostDecimals);
	std::string whole = number.digits.substr(0, size_t(number.whole)), decimals = number.digits.substr(size_t(number.whole));
	// A whole part of zeros vanishes here; the pattern's least number of digits then brings back
	// what it asks for.
	whole.erase(0, whole.find_first_not_of('0'));
	if(whole.size() < size_t(pattern.wholeDigits))
		whole.insert(0, size_t(pattern.wholeDigits) - whole.size(), '0');
	// Goes from the right, so that a sign already inserted does not shift the places still to
	// come: 1234567 gets one at 4, then at 1.
	if(pattern.groups)
		for(int place = int(whole.size()) - 3; place > 0; place -= 3)
			whole.insert(size_t(place), s_GroupSign());
	while(decimals.size() > size_t(pattern.leastDecimals) && decimals.back() == '0')
		decimals.pop_back();
	return (number.negative ? "-" : "") + whole + (decimals.empty() ? "" : "." + decimals);
}

// So many significant digits, and never fewer than the whole part has.
Decimal Spell(double value, int significant)
{
	int exponent = value == 0 ? 0 : int(std::floor(std::log10(std::abs(value))));
	// 1234.5 with 7 significant digits has exponent 3 and so keeps 3 decimals.
	int decimals = std::clamp(significant - 1 - exponent, 0, 40);
	// The library would round a half to even: it writes more digits than are kept.
	const int written = decimals + 20;
	// Room for the largest double, 309 whole digits and 20 decimals.
	char text[400];
	int length = std::snprintf(text, sizeof text, "%.*f", written, std::abs(value));
	Decimal number{std::signbit(value), std::string(text, size_t(length)), length - written - 1};
	number.digits.erase(size_t(number.whole), 1);
	// This first rounding turns 2.67499999... back into 2.675, so that the pattern's own rounding
	// to two decimals gives 2.68.
	number.Round(decimals);
	return number;
}

std::string General(double value, int significant)
{
	char text[40];
	std::snprintf(text, sizeof text, "%.*G", significant, value);
	// A negative value that prints as zero is shown without its minus.
	return text[0] == '-' && std::strtod(text, nullptr) == 0 ? "0" : text;
}

std::string FormatReal(double value, std::string_view format, int significant)
{
	if(std::isnan(value))
		return "NaN";
	if(std::isinf(value))
		return value > 0 ? "Infinity" : "-Infinity";
	return format.empty() ? General(value, significant) : Write(Spell(value, significant), Read(format));
}

} // namespace

void SetGroupSign(const char *(*sign)()) { s_GroupSign = sign; }

std::string Format(float value, std::string_view format) { return FormatReal(double(value), format, 7); }

std::string Format(double value, std::string_view format) { return FormatReal(value, format, 15); }

std::string FormatWhole(int64_t value, std::string_view format)
{
	std::string text = std::to_string(value);
	if(format.empty())
		return text;
	// The minus is cut from the text instead of negating the value, which would overflow for the
	// smallest integer.
	Decimal number{value < 0, value < 0 ? text.substr(1) : text};
	number.whole = int(number.digits.size());
	return Write(std::move(number), Read(format));
}

} // namespace engine
