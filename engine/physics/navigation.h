#pragma once
// Where ships can sail. A surface is baked at run time from the volumes that stand in the
// water; agents plan paths over it and never move anything themselves.

#include <memory>
#include <vector>

#include "engine/core/object.h"

namespace engine {

namespace detail {
class WaterMap;
}

// The water around this object, at its height. The surface that was baked last is in force.
class NavigationSurface : public Component {
public:
	Vec2 size{1000, 1000};                // along x and z
	float cellSize = 2;                   // the finest detail of a coast
	float clearance = 4;                  // how far from a coast the surface ends
	std::string obstacleLayer = "Island"; // the volumes on it that are on block the way

	void Bake();

	NavigationSurface();
	NavigationSurface(const NavigationSurface &other); // a copy is not baked
	~NavigationSurface() override;

private:
	std::shared_ptr<detail::WaterMap> m_Map;
};

class NavigationAgent : public Component {
public:
	// Kept for whoever tunes a ship's template: planning needs none of them.
	float speed = 0, radius = 1, height = 1;
	bool stopped = false;

	// Plans at once, from where the object is now. False when there is no surface.
	bool SetDestination(Vec3 point);
	// First the start, last the destination as the surface can reach it. Fewer than two: no path.
	const std::vector<Vec3> &Corners() const { return m_Corners; }
	bool HasPath() const { return m_Corners.size() > 1; }

private:
	std::vector<Vec3> m_Corners;
};

// The same for whoever has no agent.
std::vector<Vec3> PlanPath(Vec3 from, Vec3 to);
// The nearest point where a ship can be; the point itself when there is no surface.
Vec3 NearestWater(Vec3 point);
// How far it is from there to land, 0 ashore. Far cheaper than a path: it may be asked all the time.
float OffShore(Vec3 point);

} // namespace engine
