/*
 * Reads the object models, keeps those with an outline, and compares the coast polygon of each
 * island with the height field built from the same plan. The polygon has to run along the zero
 * height, must not cross itself, and must triangulate to about the area of land that the height
 * field gives. The tolerances come from the plan's own cell size.
 */
#include "engine/models/island.h"

#include <gtest/gtest.h>

#include "engine/data/resources.h"

using namespace engine;

namespace {

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// Both ends of one segment must lie strictly on the same side of the line through the other.
// Segments that touch or share a corner give products of 0 or less, so they do not count as apart.
bool AreApart(Vec2 a, Vec2 b, Vec2 from, Vec2 to)
{
	return Cross(b - a, from - a) * Cross(b - a, to - a) > 0 || Cross(to - from, a - from) * Cross(to - from, b - from) > 0;
}

// Land and water lie within that distance.
bool IsShore(const Island &island, Vec2 place, float reach)
{
	bool land = false, water = false;
	for(int i = 0; i < 16; i++) {
		const float angle = kFullTurn * float(i) / 16;
		(island.HeightAt(place + Vec2(std::sin(angle), std::cos(angle)) * reach) >= 0 ? land : water) = true;
	}
	return land && water;
}

} // namespace

// It is filled, and seen from high above.
TEST(Island, ItsCoastKeepsToTheShoreAndDoesNotCrossItself)
{
	int islands = 0;
	for(const std::string &file : ListResources("models/object_environment", ".xml")) {
		SCOPED_TRACE(file);
		Part model;
		ASSERT_TRUE(ReadParts(ReadResource(file), file, model));
		if(!model.Has("outline"))
			continue;
		islands++;
		const IslandPlan plan = ReadIsland(model.parts.at(0));
		const Island island(plan);
		const Outline coast = island.Coast();
		const float cell = std::max(plan.length, plan.width) / float(plan.cells);
		float area = 0, filled = 0, land = 0;
		for(size_t i = 0; i < coast.size(); i++) {
			const Vec2 a = coast[i], b = coast[(i + 1) % coast.size()];
			EXPECT_TRUE(IsShore(island, a, cell)) << a.x << " " << a.y;
			EXPECT_TRUE(IsShore(island, (a + b) / 2.f, cell)) << "on the way from " << a.x << " " << a.y;
			// Neighbouring edges share a corner, which AreApart refuses, so the search begins two
			// edges on. For edge 0 it also stops before the last edge, which closes the loop at
			// corner 0.
			for(size_t other = i + 2; other < coast.size() - (i == 0); other++)
				EXPECT_TRUE(AreApart(a, b, coast[other], coast[(other + 1) % coast.size()])) << i << " crosses " << other;
			area += Cross(a, b) / 2;
		}
		const std::vector<uint32_t> corners = Triangulate(coast);
		for(size_t i = 0; i < corners.size(); i += 3)
			filled += std::abs(Cross(coast[corners[i + 1]] - coast[corners[i]], coast[corners[i + 2]] - coast[corners[i]])) / 2;
		// Triangle areas are summed without their sign, so overlapping triangles push the sum
		// above the outline's area and gaps pull it below.
		EXPECT_NEAR(filled, std::abs(area), std::abs(area) * 0.001f);
		// It is the island, not a rock beside her.
		for(float x = -plan.width; x < plan.width; x += cell)
			for(float z = -plan.length; z < plan.length; z += cell)
				land += island.HeightAt({x, z}) >= 0 ? cell * cell : 0;
		EXPECT_GT(filled, land * 0.85f);
		EXPECT_LT(filled, land * 1.02f);
	}
	EXPECT_GE(islands, 8);
}
