#pragma once
// Runs through a sheet of pictures, row by row from the top. It writes to the shared material, so
// all that show this sheet show the same frame.
#include "core/game.h"

namespace engine {
class Renderer;
}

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
