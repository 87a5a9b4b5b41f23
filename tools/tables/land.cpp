/*
 * Builds the ground of a battle map from short text lines and answers questions about its height.
 * For each line the constructor keeps a Piece for every land part of the model, and one entry in
 * m_Info that gives the same placement to the stage record. FindGround samples HeightAt over a
 * grid to choose where a thing can stand.
 */
#include "tools/tables/land.h"

#include <cmath>
#include <sstream>

#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "engine/models/part.h"

namespace {

const float kNoLand = -1000;

} // namespace

Land::Land(const std::vector<std::string> &pieces)
{
	for(const std::string &text : pieces) {
		std::istringstream words(text);
		std::string model;
		float x = 0, z = 0, turn = 0, size = 1;
		if(!(words >> model >> x >> z >> turn))
			throw DataError("land is written as model, x, z and turn: \"" + text + "\"");
		// A failed read can leave 0 in size, and HeightAt divides by it.
		if(!(words >> size))
			size = 1;
		std::string file = "models/object_environment/" + model + ".xml";
		Part root;
		if(!ReadParts(ReadResource(file), file, root))
			throw DataError(file + " can't be read");
		for(const Part &part : root.parts)
			if(part.kind == "land") {
				IslandPlan plan = ReadIsland(part);
				float reach = std::max(plan.length, plan.width) / 2 * size;
				// The turn is negated because HeightAt goes from the map into the island; m_Info
				// keeps it as written.
				m_Pieces.push_back({Island(plan), {x, 0, z}, AngleAxis(-turn, kUp), size, reach});
			}
		m_Info.Index.push_back(model);
		m_Info.Position.push_back({x, 0, z});
		m_Info.Rotation.push_back(AngleAxis(turn, kUp));
		m_Info.Scale.push_back(Vec3(size));
	}
}

// Where pieces overlap the highest wins; outside them all the result is kNoLand.
float Land::HeightAt(float x, float z) const
{
	float height = kNoLand;
	for(const Piece &piece : m_Pieces) {
		Vec3 away = Vec3(x, 0, z) - piece.place;
		if(std::abs(away.x) > piece.reach || std::abs(away.z) > piece.reach)
			continue;
		Vec3 local = piece.back * away / piece.size;
		height = std::max(height, piece.island.HeightAt({local.x, local.z}) * piece.size);
	}
	return height;
}

Vec3 Land::FindGround(Vec3 place, const std::vector<Vec3> &taken, float foot) const
{
	constexpr float kStep = 4, kReach = 200, kApart = 14;
	constexpr float kLowest = 0.4f, kHighest = 9; // dry, and not up in the hills
	Vec3 best{0};
	float bestCost = 1e9f;
	for(float x = place.x - kReach; x <= place.x + kReach; x += kStep)
		for(float z = place.z - kReach; z <= place.z + kReach; z += kStep) {
			float height = HeightAt(x, z);
			if(height < kLowest || height > kHighest)
				continue;
			Vec3 spot{x, height, z};
			auto tooNear = [&](const Vec3 &other) { return glm::distance(Vec3(other.x, height, other.z), spot) < kApart; };
			if(std::any_of(taken.begin(), taken.end(), tooNear))
				continue;
			float slope = 0;
			for(Vec3 side : {kRight, -kRight, kForward, -kForward})
				slope = std::max(slope, std::abs(HeightAt(x + side.x * foot, z + side.z * foot) - height));
			// A slope of 1 costs 3, as much as 100 units of distance. A side with no land under it
			// counts as a drop of over 1000, so such an edge wins only when nothing better is
			// left.
			float cost = glm::distance(Vec3(place.x, height, place.z), spot) * 0.03f + slope * 3;
			if(cost < bestCost) {
				bestCost = cost;
				best = spot;
			}
		}
	// A real spot is at least kLowest high, so the zero vector can only mean that none was found.
	if(best == Vec3(0))
		throw DataError("there is no ground to stand on near " + std::to_string(int(place.x)) + ", " +
		                std::to_string(int(place.z)));
	return best;
}
