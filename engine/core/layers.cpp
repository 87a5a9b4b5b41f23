/*
 * Gives layer names their numbers in one shared table, filled as names are first asked for, and
 * builds masks from those numbers. A mask can therefore claim places for new names.
 */
#include "engine/core/layers.h"

#include <algorithm>
#include <array>

#include "engine/core/log.h"

namespace engine {
namespace {

using Names = std::array<std::string, kLayerCount>;

Names &LayerNames()
{
	static Names names = {"Default", "TransparentFX", "Ignore Raycast", "", "Water", "UI"};
	return names;
}

} // namespace

int LayerNumber(std::string_view name)
{
	Names &names = LayerNames();
	auto found = std::find(names.begin(), names.end(), name);
	if(found == names.end()) {
		found = std::find(names.begin(), names.end(), "");
		if(found == names.end()) {
			// With all places taken, the name shares layer 0.
			LogError("no layer is left for '" + std::string(name) + "'");
			return 0;
		}
		*found = name;
	}
	return int(found - names.begin());
}

uint32_t LayerBits(std::initializer_list<std::string_view> names)
{
	uint32_t bits = 0;
	// "Default" and "UI" are numbers 0 and 5, so together they give 1 + 32 = 33.
	for(std::string_view name : names)
		bits |= 1u << LayerNumber(name);
	return bits;
}

uint32_t LayerBits(const std::vector<std::string> &names)
{
	uint32_t bits = 0;
	for(const std::string &name : names)
		bits |= 1u << LayerNumber(name);
	return bits;
}

} // namespace engine
