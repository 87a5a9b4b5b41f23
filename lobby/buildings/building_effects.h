#pragma once
// What a building gives at a level, as the rows of its two popups show it.

#include <string>
#include <string_view>
#include <vector>

struct BuildingEffect {
	std::string Label; // a key
	std::string Value;
};
std::vector<BuildingEffect> BuildingEffects(std::string_view type, int level); // none for what is no building
