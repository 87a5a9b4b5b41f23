#pragma once
// The way of the world's picture to the screen: edges are smoothed where there is time for
// it, and cameras may ask for glow, richer light and darker corners. For the renderer only.

#include "engine/draw/device.h"

namespace engine {

// What cameras without a target draw into. After the last of them it reaches the screen's
// picture. A camera that covers all of it saves clearing it first.
const Framebuffer &WorldPicture(bool covered);

// The interface tells when it covers the whole screen with something opaque: no camera draws beneath that.
void SetWorldHidden(bool isHidden);
bool IsWorldHidden();

} // namespace engine
