#pragma once
// The land of a battle map, as the islands' models have it: where ships can sail, and where things can stand.

#include <string>
#include <vector>

#include "core/records/stage_level.h"
#include "engine/models/island.h"

class Land {
public:
	// Each piece is written as its model, x, z, turn in degrees and, when it isn't 1, its size.
	explicit Land(const std::vector<std::string> &pieces);

	const StageLevel_EnvironmentInfo &GetInfo() const { return m_Info; }
	// Above the sea; below 0 there is water.
	float HeightAt(float x, float z) const;
	// Level ground as near to the place as possible, away from what stands there already. `foot` is how far it must reach.
	Vec3 FindGround(Vec3 place, const std::vector<Vec3> &taken, float foot) const;

private:
	struct Piece {
		Island island;
		Vec3 place;
		Quat back; // into the island's own directions
		float size;
		float reach; // no land beyond
	};
	std::vector<Piece> m_Pieces;
	StageLevel_EnvironmentInfo m_Info;
};
