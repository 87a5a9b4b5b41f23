#pragma once
// Named layers. Every object lies on one (Object::Layer); cameras choose by them what they
// draw, and rays what they can hit.

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

constexpr int kLayerCount = 32;

// The number of a layer. A name that nobody used before takes the next free number.
int LayerNumber(std::string_view name);
// A mask with a bit for each of them.
uint32_t LayerBits(std::initializer_list<std::string_view> names);
uint32_t LayerBits(const std::vector<std::string> &names);

constexpr uint32_t kAllLayers = ~0u;

} // namespace engine
