#include "engine/draw/pace.h"

#include <cstdlib>

#include <SDL2/SDL.h>

#include "engine/draw/device.h"
#include "engine/draw/environment.h"

namespace engine {

namespace {

// The pictures a second that the window's screen shows, 0 where nothing waits for it.
int ScreenRate()
{
	static const bool isWaitedFor = SDL_GL_GetSwapInterval() != 0; // asked once, since the answer can take long
	const Device *device = Device::Get();
	SDL_DisplayMode mode{};
	if(!isWaitedFor || !device || SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(device->Window()), &mode) != 0)
		return 0;
	return mode.refresh_rate;
}

} // namespace

// No screen shows exactly 60 pictures a second. If one is a little faster than the game, it shows a picture twice now and
// then; so where both are about equal, the game is ready a little early and the screen leads.
double FrameLength()
{
	constexpr double kEarly = 0.995;
	const int wanted = std::max(GetDrawQuality().targetFrameRate, 1);
	return (std::abs(ScreenRate() - wanted) <= 1 ? kEarly : 1) / wanted;
}

} // namespace engine
