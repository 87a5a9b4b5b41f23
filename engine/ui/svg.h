#pragma once
// Pictures as pixels. Inside engine/ui only.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/ui/picture.h"

namespace engine {

// Four bytes a pixel, premultiplied, the top row first. May run on any thread.
std::vector<uint8_t> DrawSvg(const std::string &file, int width, int height);
// By its file or its maker.
DrawPixels PreparePicture(const Picture &picture);

} // namespace engine
