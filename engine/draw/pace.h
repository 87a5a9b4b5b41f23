#pragma once

namespace engine {

// Seconds from one frame of a game in a window to the next, as the player has chosen.
double FrameLength();

} // namespace engine
