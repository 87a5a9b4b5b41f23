#pragma once
// What a player may be called. The title screen and the back end ask the same rule.

#include <string_view>

// Latin letters, digits and Hangul syllables; a syllable counts as two.
int NameSize(std::string_view name);
int NameLetters(std::string_view name);

constexpr int kShortestName = 3; // letters
constexpr int kLongestName = 16; // by size

enum class NameFault { None, Space, Short, Long, Special };
NameFault CheckName(std::string_view name);
const char *WarningAbout(NameFault fault); // its text's key; null when there is none
