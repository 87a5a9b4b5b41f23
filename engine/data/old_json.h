#pragma once
// Reading what another version has written.

#include "engine/data/json.h"

namespace engine {

// Takes over what fits. Where a value doesn't, the field keeps the one it has, and a sentence about it is noted.
void ReadWhatFits(const ValueType &type, void *value, std::string_view text, std::string_view source,
                  std::vector<std::string> &misfits);

} // namespace engine
