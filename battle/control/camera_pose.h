#pragma once

#include "core/game.h"

// Start and end of every camera move.
struct PositionAndRotation {
	Vec3 Position{0};
	Quat Rotation{1, 0, 0, 0};
};
