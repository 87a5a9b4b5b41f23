#pragma once
// Small scripts on wakes, smoke lines and whatever shows a moving picture. Nobody calls them: a
// card puts them on an object, and they work by themselves.
#include <array>

#include "core/game.h"

namespace engine {
class LineRenderer;
class ParticleSystem;
class Renderer;
class TrailRenderer;
} // namespace engine

// A wake that fades in and out: its strength scales the width and length of its trail, and its spray.
class CustomWake_v2 : public Component {
public:
	void OnFirstRun() override;
	void OnStep() override;

	float wakeOnOffSpeed = 0.25f; // a second
	bool wakeEnabled = true;
	bool DebuffEnabled = false; // the strength settles at one half, whether it is enabled or not
	float timer = 0;            // the strength

private:
	Handle<TrailRenderer> wakeTrail;
	Handle<ParticleSystem> wakeParticle;
	float startWakeWidth = 0, startWakeLength = 0, emissionCount = 0;
};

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

// Runs through a sheet of pictures, row by row from the top. It writes to the shared material, so
// all that show this sheet show the same frame.
class FlipBook : public Component {
public:
	void OnFirstRun() override;
	void OnStep() override;

	int columns = 8, rows = 8;
	float framesPerSecond = 30;

protected:
	Handle<Renderer> trail;

private:
	Vec2 FrameSize() const { return 1.f / Vec2(columns, rows); }

	int _lastIndex = -1;
};

// On a mesh, which shows its first picture again when it is switched off.
class TrailUV : public FlipBook {
public:
	void OnDisabled() override;
};

// On the flames of an aircraft that falls.
class FX_Plane_Fall : public FlipBook {};
