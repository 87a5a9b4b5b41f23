#include "engine/effects/waves.h"

#include "engine/core/world.h"

namespace engine {

namespace {

// In most seas crests reach up to 0.13, and low decks lie at 0.2: foam that was drawn higher would cover them.
constexpr float kLevel = 0.17f, kLeast = 0.07f;
constexpr float kCrests = 1.88f; // the three waves together, by the height of the longest

// In a storm no level is both above the crests and below the decks.
bool IsRough(const View &view)
{
	constexpr float kHighWaves = 1.5f; // metres
	return view.waves.y > kHighWaves * view.waves.z;
}

float LevelOverCrests(const View &view) { return view.waves.y * kCrests + kLeast; }

// Clouds are flat too.
bool RidesWaves(Vec3 point, const View &view) { return IsRough(view) && point.y < LevelOverCrests(view); }

// The height of the waves that the sea's shader makes there, so far from the eye (see kSwell).
float SwellAt(Vec2 place, float reach, const View &view)
{
	struct Wave {
		Vec2 heading;
		float length, height; // by those of the longest
	};
	constexpr Wave kWaves[] = {{{0.94f, 0.34f}, 1, 1}, {{0.62f, -0.78f}, 0.61f, 0.55f}, {{-0.28f, 0.96f}, 0.37f, 0.33f}};
	const float time = World::Get().Clock.Time();
	float swell = 0;
	for(const Wave &wave : kWaves) {
		const float length = view.waves.x * wave.length;
		const float height = view.waves.y * wave.height * Clamp01(1.6f - reach / (length * 5));
		if(height == 0)
			continue;
		const float turns = 360 * kDegToRad / length;
		swell += height * std::sin(glm::dot(place, wave.heading) * turns + time * std::sqrt(turns * view.waves.z * 9.81f));
	}
	return swell;
}

Vec3 Raise(Vec3 point, Vec3 eye, float rise)
{
	constexpr float kNearest = 0.1f;
	const float above = eye.y - point.y;
	return above <= 0 ? point : point + (eye - point) * std::min(rise / above, kNearest);
}

} // namespace

Vec3 AboveWaves(Vec3 point, const View &view)
{
	const float level = IsRough(view) ? LevelOverCrests(view) : kLevel;
	return Raise(point, view.eye, std::max(level - point.y, kLeast));
}

Vec3 OnWaves(Vec3 point, const View &view)
{
	if(!RidesWaves(point, view))
		return AboveWaves(point, view);
	const Vec2 place{point.x, point.z};
	const float reach = glm::distance(place, Vec2(view.eye.x, view.eye.z));
	// Below the eye the sea's mesh has no corners (see kSeaVertex), and so none of these waves.
	const float foot = (view.eye.y - view.waves.w) * 0.35f, shown = Clamp01((reach / foot - 1) * 4);
	const float rise = std::max(Lerp(LevelOverCrests(view), kLevel, shown) - point.y, kLeast);
	if(shown > 0)
		point.y += SwellAt(place, reach, view) * shown;
	return Raise(point, view.eye, rise);
}

int StepsOverWaves(Vec3 middle, float size, const View &view)
{
	constexpr float kSteps = 8, kMost = 8; // over the longest wave, and in all
	return RidesWaves(middle, view) ? int(std::clamp(std::ceil(size / view.waves.x * kSteps), 1.f, kMost)) : 1;
}

} // namespace engine
