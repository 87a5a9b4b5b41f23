#pragma once
// The air around a scene: sun, sky, haze and the light that comes from everywhere. One look
// for the whole game: the hour decides, and everything in the picture follows the same palette.

#include <string_view>

#include "engine/core/object.h"

namespace engine {

// What shaders see of it.
struct Environment {
	Color zenith, horizon; // the sky, straight up and at the sea line
	Color sunGlow;         // around the sun
	Color haze;            // what distance fades to
	float hazeStart = 200, hazeEnd = 1500;
	Color skyLight, groundLight; // from above and from below
	Color sunLight;              // of the sun, or of the moon at night
	Vec3 toSun{0, 1, 0};
	float stars = 0;
	float exposure = 1;
};
Environment &GetEnvironment();

// Sets the environment by the hour: night, dawn, day and dusk, mixed in between. A scene
// with a sun of its own (a Light) keeps that one's direction, colour and strength.
class Atmosphere : public Component {
public:
	float Hour = 11;           // 0..24
	float HazeDistance = 1500; // where things have faded into the horizon
	float Overcast = 0;        // 0..1

	void OnEnabled() override { Apply(); }
	void OnStep() override;
	void Apply();

private:
	float m_AppliedHour = -1, m_AppliedHaze = -1, m_AppliedOvercast = -1;
};

enum class LightKind { Sun, Point };

class Light : public Component {
public:
	LightKind Kind = LightKind::Sun;
	engine::Color Color;
	float Intensity = 1;
	float Range = 10;
	bool Shadows = true;

	void OnEnabled() override;
	void OnDisabled() override;
	~Light() override;
	static const std::vector<Light *> &All(); // the active ones
};

// What the player's options decide for all cameras.
struct DrawQuality {
	int level = 2; // 0 plain, 1 middle, 2 and more: reflections and fine shadows
	bool shadows = true;
	float detailBias = 1;     // above 1 keeps fine meshes for longer
	int targetFrameRate = 60; // frames a second that the main loop aims at
};
DrawQuality &GetDrawQuality();

} // namespace engine
