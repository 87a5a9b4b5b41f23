#pragma once
// Islands grown from a seed: a height field that runs on below the water, so that the sea
// itself draws the coast, with beach, green, rock and trees by height and slope.

#include <array>

#include "engine/models/part.h"
#include "engine/models/shape.h"

namespace engine {

struct IslandPlan {
	unsigned seed = 1;
	float length = 100, width = 70, height = 16; // metres or scene units: whatever it is placed in
	float rough = 0.5f;                          // 0 a dune, 1 crags
	float cliffs = 0.3f;                         // how much of the coast falls steeply
	float trees = 0.5f;                          // density
	int cells = 56;                              // of the grid along the longer side
	bool inland = false;                         // hills on dry ground: no beach at their foot, no rocks around
};
IslandPlan ReadIsland(const Part &part);

class Island {
public:
	explicit Island(const IslandPlan &plan) : m_Plan(plan) {}
	float HeightAt(Vec2 place) const; // below 0 under water
	// The land without trees, for what stands and shots that hit; and all that is seen.
	Shape BuildGround() const;
	Shape Build() const;
	// The line on which the ground meets the water, around the largest piece of land. No two sides cross.
	Outline Coast() const;

private:
	// The ground before it is painted: corners row by row, and three of them a face.
	struct Grid {
		int rows, columns;
		float step; // from one corner to the next
		std::vector<Vec3> corners;
		std::vector<std::array<uint32_t, 3>> faces;
	};
	Grid MakeGrid() const;

	IslandPlan m_Plan;
};

// Smooth random values around 0, -1..1, with finer ones added for each octave.
float Noise(Vec2 place, unsigned seed, int octaves = 1);

void BuildTree(ShapeBuilder &builder, float height, unsigned seed);
void BuildRock(ShapeBuilder &builder, float size, unsigned seed);

} // namespace engine
