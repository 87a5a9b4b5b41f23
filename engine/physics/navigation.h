#pragma once
// Where ships can sail. A surface is baked at run time from the volumes that stand in the
// water; agents plan paths over it and never move anything themselves.

#include <memory>
#include <vector>

#include "engine/core/layers.h"
#include "engine/core/object.h"

namespace engine {

// The water around this object. One surface is in force: the one that was baked last.
class NavigationSurface : public Component {
public:
	Vec2 Size{1000, 1000};                // along x and z
	float CellSize = 2;                   // the finest detail of a coast
	float Clearance = 4;                  // how far from a coast the surface ends
	std::string ObstacleLayer = "Island"; // active volumes on it block the way

	void Bake();
	bool IsBaked() const;

	~NavigationSurface() override;
};

class NavigationAgent : public Component {
public:
	// Kept for whoever tunes a ship's template: planning needs none of them.
	float Speed = 0, Radius = 1, Height = 1;
	bool Stopped = false;

	// Plans at once, from where the object is now. False when no surface is near either end.
	bool SetDestination(Vec3 point);
	void ResetPath() { m_Corners.clear(); }
	// First the start, last the destination as the surface can reach it. Fewer than two: no path.
	const std::vector<Vec3> &Corners() const { return m_Corners; }
	bool HasPath() const { return m_Corners.size() > 1; }
	float PathLength() const;

private:
	std::vector<Vec3> m_Corners;
};

// The same for whoever has no agent.
std::vector<Vec3> PlanPath(Vec3 from, Vec3 to);
// The nearest point of the surface; the point itself when there is none.
Vec3 NearestOnSurface(Vec3 point);

} // namespace engine
