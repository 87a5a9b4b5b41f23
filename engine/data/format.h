#pragma once
// Numbers as players read them, with "." whatever the locale. Halves round away from zero:
// 12.5 shows as 13.
//
//     "n0" "n2"      thousands in groups, so many decimals:  1,234,568
//     "f0" "f2"      so many decimals:                       1234567.80
//     "0" "00" "000" at least so many digits:                007
//     "0.#" "0.##"   up to so many decimals ("0.0#": at least one)
//     ""             the general form, 7 digits at most for a float

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

std::string Format(float value, std::string_view format = "");
std::string Format(double value, std::string_view format = "");
std::string FormatWhole(int64_t value, std::string_view format);
template<std::integral T>
std::string Format(T value, std::string_view format = "")
{
	return FormatWhole(int64_t(value), format);
}

} // namespace engine
