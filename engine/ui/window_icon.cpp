/*
 * Draws an SVG at 128 pixels square as the current GL window's icon.
 */
#include "engine/ui/window_icon.h"

#include <SDL.h>

#include "engine/ui/svg.h"

namespace engine {

void SetWindowIcon(const std::string &file)
{
	constexpr int kSize = 128;
	std::vector<uint8_t> pixels = DrawSvg(file, kSize, kSize);
	// The surface only borrows the pixels, which must outlive it.
	SDL_Surface *icon = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), kSize, kSize, 32, 4 * kSize, SDL_PIXELFORMAT_RGBA32);
	SDL_SetWindowIcon(SDL_GL_GetCurrentWindow(), icon);
	SDL_FreeSurface(icon);
}

} // namespace engine
