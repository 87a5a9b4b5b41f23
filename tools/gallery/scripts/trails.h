#pragma once
// Small scripts on wakes and smoke lines. Nobody calls them: a
// card puts them on an object, and they work by themselves.
#include <array>

#include "core/game.h"

namespace engine {
class LineRenderer;
}

// Lays new flat particles along the heading of its parent, looked up once a second.
class WakeRotator : public Component {
public:
	void OnFirstRun() override;

private:
	Routine FollowHeading();
};

// Scrolls the picture on its own trail.
class WakeUV : public Component {
public:
	void OnStep() override;

	float scrollSpdX = 0, scrollSpdY = 0; // pictures a second

private:
	Vec2 m_Offset{0};
};

// A smoke line of four points, whose upper three lag behind the funnel and lean with the ship.
class TrailFollow : public Component {
public:
	void OnFirstRun() override;
	void OnStep() override;
	// After a jump: the plume starts afresh at the funnel.
	void Refresh() { refresh = true; }

	float smoothTime = 0.3f;
	float smokeScale = 1;
	std::vector<float> trailDampSpeed; // for each of the three

private:
	void Lag(Vec3 funnel);

	Handle<LineRenderer> trail;
	std::array<Vec3, 3> hinge{}, m_Velocity{};
	bool refresh = false;
};
