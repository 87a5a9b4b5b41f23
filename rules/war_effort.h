#pragma once
// Lasting advantages that the naval command buys. Works on the records in force.

#include <string_view>

// What one is worth, such as kSupplyLine (core/records/goods.h); 0 while the player doesn't have it.
float WarEffortValue(std::string_view index);
