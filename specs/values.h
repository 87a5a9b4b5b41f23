#pragma once
// Two small rules that everything with a value shares.

#include <string_view>

namespace StaticFunction {

// What a ship's stars make of its base values.
float GetCompletenessFactor(int completeness);

// Applies an effect to a whole number. `Calculate` is two words joined by "_": "Per" or "Int", then "Plus",
// "Minus" or, for percentages, "Multiply", which rounds the percentage up.
int CalculateValue(std::string_view Calculate, float OriginValue, float EffectValue);

} // namespace StaticFunction
