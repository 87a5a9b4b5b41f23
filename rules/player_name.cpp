#include "rules/player_name.h"

#include <algorithm>
#include <cstdint>

namespace {

bool IsContinuation(char byte) { return (byte & 0xC0) == 0x80; }

// Letters, digits and the syllables from U+AC00 to U+D7A3, which are three bytes long.
bool HasOnlyLetters(std::string_view name)
{
	for(size_t i = 0; i < name.size();) {
		auto byte = [&](size_t offset) { return i + offset < name.size() ? uint8_t(name[i + offset]) : 0u; };
		unsigned first = byte(0) | 0x20u;
		if((byte(0) >= '0' && byte(0) <= '9') || (first >= 'a' && first <= 'z' && byte(0) < 0x80)) {
			i++;
			continue;
		}
		unsigned syllable = (byte(0) & 0x0Fu) << 12 | (byte(1) & 0x3Fu) << 6 | (byte(2) & 0x3Fu);
		const bool wellFormed = (byte(0) & 0xF0u) == 0xE0u && IsContinuation(char(byte(1))) && IsContinuation(char(byte(2)));
		if(!wellFormed || syllable < 0xAC00 || syllable > 0xD7A3)
			return false;
		i += 3;
	}
	return true;
}

} // namespace

int NameLetters(std::string_view name)
{
	return int(std::count_if(name.begin(), name.end(), [](char c) { return !IsContinuation(c); }));
}

int NameSize(std::string_view name)
{
	int wide = int(std::count_if(name.begin(), name.end(), [](char c) { return !IsContinuation(c) && (c & 0x80); }));
	return NameLetters(name) + wide;
}

NameFault CheckName(std::string_view name)
{
	if(name.find(' ') != std::string_view::npos)
		return NameFault::Space;
	if(NameLetters(name) < kShortestName)
		return NameFault::Short;
	if(NameSize(name) > kLongestName)
		return NameFault::Long;
	return HasOnlyLetters(name) ? NameFault::None : NameFault::Special;
}

const char *WarningAbout(NameFault fault)
{
	constexpr const char *kWarnings[] = {nullptr, "Start_Warning_Nickname_Empty", "Start_Warning_Nickname_Short",
	                                     "Start_Warning_Nickname_Long", "Start_Warning_Nickname_Special"};
	return kWarnings[int(fault)];
}
