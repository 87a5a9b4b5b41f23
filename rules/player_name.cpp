/*
 * Decides whether a name can be used, reading it one code point at a time, and finds the warning
 * that goes with the verdict.
 */
#include "rules/player_name.h"

#include "engine/text/utf8.h"

namespace {

bool IsPlain(char32_t letter)
{
	return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z');
}

bool IsSyllable(char32_t letter) { return letter >= 0xac00 && letter <= 0xd7a3; }

bool HasOnlyLetters(std::string_view name)
{
	while(!name.empty())
		if(const char32_t letter = engine::TakeCodePoint(name); !IsPlain(letter) && !IsSyllable(letter))
			return false;
	return true;
}

} // namespace

int NameLetters(std::string_view name) { return engine::CountLetters(name); }

int NameSize(std::string_view name)
{
	int size = 0;
	// TakeCodePoint shortens the view as it reads, which ends the loop. "ab" and one syllable make
	// 4.
	while(!name.empty())
		size += engine::TakeCodePoint(name) < 0x80 ? 1 : 2;
	return size;
}

NameFault CheckName(std::string_view name)
{
	// The first fault found is the answer, so the order decides the warning: "a " is Space, not
	// Short.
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
	// In the order of NameFault, whose value is the index.
	constexpr const char *kWarnings[] = {nullptr, "Start_Warning_Nickname_Empty", "Start_Warning_Nickname_Short",
	                                     "Start_Warning_Nickname_Long", "Start_Warning_Nickname_Special"};
	return kWarnings[int(fault)];
}
