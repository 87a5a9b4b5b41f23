#pragma once
// The way of the world's picture to the screen: edges are smoothed where there is time for
// it, and cameras may ask for glow, richer light and darker corners. For the renderer only.

#include "engine/draw/device.h"

namespace engine {

// What cameras without a target draw into.
const Framebuffer &WorldPicture();
// The last camera to draw decides about post-processing.
void FinishWorldWith(bool postProcessing);

} // namespace engine
