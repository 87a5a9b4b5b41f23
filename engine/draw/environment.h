#pragma once
// The air around a scene: sun, sky, haze and the light that comes from everywhere. One look
// for the whole game: the hour decides, and everything in the picture follows the same palette.

#include <vector>

#include "engine/core/object.h"

namespace engine {

// What shaders see of it. Colours are those of the finished picture.
struct Environment {
	Color zenith, horizon; // the sky, straight up and at the sea line
	Color sunGlow;         // the sun's disc, its surroundings and its path on the water
	Color haze;            // what distance fades to
	Color skyLight;        // from above
	Color groundLight;     // from below: what the sea throws back
	Color sunLight;        // of the sun, or of the moon at night
	Vec3 toSun{0.4f, 0.6f, -0.6f};
	float sunStrength = 1;
	float lamps = 0;     // 0..1: windows and lanterns
	float clouds = 0.4f; // 0..1: how much of the sky they cover
	float hazeStart = 100, hazeEnd = 1500;
};
Environment &GetEnvironment();
// How it looks at an hour, 0..24, from night over dawn, day and dusk to night.
Environment EnvironmentAt(float hour);

// Sets the environment of its scene by the hour. A sun of the scene's own (a Light) still
// decides its direction, colour and strength.
class Atmosphere : public Component {
public:
	float hour = 11;
	float hazeDistance = 1500; // where things have faded into the horizon
	float clouds = -1;         // 0..1; below 0: as the hour brings them
	float overcast = 0;        // 0..1: how much of the sun and of all colours they take away

	void OnEnabled() override { Apply(); }
	void OnDisabled() override; // the next scene starts from an ordinary day
	void Apply();               // after a change
};

enum class LightKind { Sun, Point };

class Light : public Component {
public:
	LightKind kind = LightKind::Sun;
	Color color;
	float intensity = 1;
	float range = 10;
	bool shadows = true;
	uint32_t layerMask = ~0u;      // a sun shines for the cameras that draw one of these object layers
	std::vector<std::string> only; // the same by names, for scene files
	float hour = -1;               // a sun may bring its cameras the air of another hour than the scene's

	void OnCreated() override;
	void OnEnabled() override;
	void OnDisabled() override;
	~Light() override;
	static const std::vector<Light *> &All(); // the active ones

private:
	void Leave();
};

// What the player's options decide for all cameras.
struct DrawQuality {
	int level = 2; // 0 leaves out shadows and smooth edges; whoever draws reflections looks at it too
	bool shadows = true;
	float detailBias = 1;     // above 1 keeps fine meshes for longer
	int targetFrameRate = 60; // frames a second that the main loop aims at
};
DrawQuality &GetDrawQuality();

} // namespace engine
