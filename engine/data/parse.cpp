/*
 * Cuts text into views and reads numbers and colours out of it, with SplitList built from Split
 * and Trim, and std::from_chars reading digits without a terminating zero or a locale.
 */
#include "engine/data/parse.h"

#include <algorithm>

namespace engine {

std::string_view Trim(std::string_view text)
{
	constexpr std::string_view kBlanks = " \t\n\r";
	const size_t first = text.find_first_not_of(kBlanks);
	return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(kBlanks) + 1 - first);
}

std::vector<std::string_view> Split(std::string_view text, char separator)
{
	std::vector<std::string_view> parts;
	size_t start = 0;
	for(size_t end; (end = text.find(separator, start)) != text.npos; start = end + 1)
		parts.push_back(text.substr(start, end - start));
	// What follows the last separator is always a part, so even an empty text gives one;
	// SplitList's back() needs that.
	parts.push_back(text.substr(start));
	return parts;
}

std::vector<std::string_view> SplitList(std::string_view text)
{
	std::vector<std::string_view> entries = Split(text, ';');
	std::ranges::transform(entries, entries.begin(), Trim);
	if(entries.back().empty())
		entries.pop_back();
	return entries;
}

std::vector<float> FindNumbers(std::string_view text)
{
	std::vector<float> numbers;
	for(const char *at = text.data(), *end = at + text.size(); at < end;) {
		float number = 0;
		const auto [next, error] = std::from_chars(at, end, number);
		if(error == std::errc())
			numbers.push_back(number);
		// On a mismatch next stays at the same place, so the step is at least one character:
		// "x12y" skips x, reads 12 and skips y.
		at = std::max(next, at + 1);
	}
	return numbers;
}

bool ParseColor(std::string_view text, Color &color)
{
	if(!text.starts_with('#'))
		return false;
	text.remove_prefix(1);
	bool brief = text.size() == 3;
	if(!brief && text.size() != 6 && text.size() != 8)
		return false;
	unsigned bits = 0;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
	if(error != std::errc() || end != text.data() + text.size())
		return false;
	auto part = [bits](int shift) { return float(bits >> shift & 0xff) / 255; };
	// A single digit spreads over the full range as if it were doubled: 8 / 15 equals 0x88 / 255.
	auto digit = [bits](int shift) { return float(bits >> shift & 0xf) / 15; };
	if(brief)
		color = {digit(8), digit(4), digit(0), 1};
	else if(text.size() == 6)
		color = {part(16), part(8), part(0), 1};
	else
		color = {part(24), part(16), part(8), part(0)};
	return true;
}

} // namespace engine
