#pragma once
// Draws what one camera sees: shadows, the world, and what is done to the finished picture.
// For cameras and the interface only.

#include "engine/draw/camera.h"

namespace engine {

void DrawView(const Camera &camera, const View &view, const std::vector<Renderer *> &visible);
// Over the picture as it is, in an even light that no weather changes: what hangs on elements of the interface.
void DrawOver(const View &view, const std::vector<Renderer *> &renderers);

} // namespace engine
