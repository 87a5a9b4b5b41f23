#pragma once
// Where a shell has burnt a ship: the mark lies on whatever her body has there, over the edges of decks and round the
// corners of her houses, and ends where she ends.

#include "core/game.h"
#include "engine/models/shape.h"

struct ScorchPlan {
	Vec3 middle{0};
	Vec3 from{0, 1, 0}; // where the shell came from: sides that look away from there stay clean
	float radius = 1;
	unsigned seed = 1; // of its ragged edge
};
Shape BuildScorch(const Shape &body, const ScorchPlan &plan);
