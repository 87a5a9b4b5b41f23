#pragma once
// Draws what one camera sees: shadows, the world, and what is done to the finished picture.
// For cameras only.

#include "engine/draw/camera.h"

namespace engine {

void DrawView(const Camera &camera, const View &view, const std::vector<Renderer *> &visible);

} // namespace engine
