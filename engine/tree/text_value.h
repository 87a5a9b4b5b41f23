#pragma once
// One value of a record from its text, as layouts write it: "3", "true", "Ally", "1 2.5 0",
// "#ff8800", "a; b; c" for lists. Links are for the caller to resolve.

#include <string_view>

#include "engine/data/record.h"

namespace engine {

// False when the text is no value of that type.
bool SetFromText(const ValueType &type, void *value, std::string_view text);
// Numbers parted by spaces or commas; how many there were, at most `count`.
int ParseNumbers(std::string_view text, float *numbers, int count);

} // namespace engine
