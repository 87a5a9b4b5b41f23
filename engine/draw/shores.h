#pragma once
// Where the land lies, as the sea needs it: shallow water and surf follow the coasts. A map
// from above is made of what stands on the layer "Island", again whenever that changes.

#include "engine/core/math.h"

namespace engine {

// Binds the map for the sea's shader and tells where it lies: x and z of its corner, 1 / its
// size, and 1, or 0 without any land.
Vec4 GetShores();

} // namespace engine
