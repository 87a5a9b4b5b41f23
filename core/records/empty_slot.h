#pragma once

// What stands in a slot without a part, squadron, crew, ship or consumable. A module's slot holds the empty text.
constexpr const char *kEmptySlot = "0";
