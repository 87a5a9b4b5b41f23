#pragma once
// The small steps of reading a text. What they return points into the text that they were given.

#include <charconv>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

// Without the blanks and line ends around it.
std::string_view Trim(std::string_view text);
// The parts between a separator; empty ones too.
std::vector<std::string_view> Split(std::string_view text, char separator);
// The entries of "a; b; c", trimmed. A last ';' opens no further one.
std::vector<std::string_view> SplitList(std::string_view text);

// False, with `value` as it was, unless the whole text is a number of that type.
template<class Number>
bool ParseNumber(std::string_view text, Number &value)
{
	if(text.starts_with('+'))
		text.remove_prefix(1);
	Number number{};
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if(error != std::errc() || end != text.data() + text.size())
		return false;
	value = number;
	return true;
}
// All numbers in a text, whatever stands between them.
std::vector<float> FindNumbers(std::string_view text);
// "#rgb", "#rrggbb" or "#rrggbbaa".
bool ParseColor(std::string_view text, Color &color);

} // namespace engine
