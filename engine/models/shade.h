#pragma once

#include "engine/models/shape.h"

namespace engine {

// Darkens the corners of a shape by how much of the sky `cover` takes from them: what lies in nooks, beside
// walls and below platforms. It is worked out once, from a map of heights, and costs nothing when drawn.
void BakeShade(Shape &shape, const Shape &cover);

} // namespace engine
