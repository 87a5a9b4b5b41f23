#pragma once
// The baked surface itself, behind the components of navigation.h.

#include <memory>
#include <vector>

#include "engine/draw/bounds.h"

class dtNavMesh;
class dtNavMeshQuery;

namespace engine::detail {

class WaterMap {
public:
	struct Plan {
		Bounds area; // flat: its centre's height is the water's
		float cellSize;
		float clearance;
		std::vector<Vec3> obstacles; // three corners a face

		bool operator==(const Plan &other) const
		{
			return area.center == other.area.center && area.extents == other.area.extents && cellSize == other.cellSize &&
			       clearance == other.clearance && obstacles == other.obstacles;
		}
	};
	explicit WaterMap(const Plan &plan);
	~WaterMap();

	// Corners at the water's height; fewer than two when nothing can be reached.
	void FindPath(Vec3 from, Vec3 to, std::vector<Vec3> &corners) const;
	bool Nearest(Vec3 point, Vec3 &nearest) const;
	// From there to the nearest coast, to within a tenth; 0 ashore. It is only looked up.
	float OffShore(Vec3 point) const;

private:
	void MeasureOffShore(const Plan &plan);

	struct Place {
		unsigned polygon = 0; // 0: none
		Vec3 point{0};
	};
	Place Find(Vec3 point) const;
	bool IsClear(const Place &from, Vec3 to) const;
	// Leaves out corners that a straight course can skip.
	void Straighten(std::vector<Place> &corners) const;

	float m_Height;
	float m_Reach; // the map's own size
	std::unique_ptr<dtNavMesh, void (*)(dtNavMesh *)> m_Mesh;
	std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery *)> m_Query;

	Vec3 m_Corner{0}; // of the cells below
	float m_CellSize;
	int m_Columns, m_Rows;
	std::vector<float> m_OffShore; // for each cell, row by row
};

} // namespace engine::detail
