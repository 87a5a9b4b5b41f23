/*
 * Bakes a water map from the volumes on the obstacle layer and answers path, nearest-water and
 * distance-to-land questions from it. Bake gathers the shapes near the surface, turns them into a
 * flat list of triangle corners and gets a map for that plan, new or kept. The free functions and
 * the agents reach the map through one weak pointer, set by the latest Bake, so each of them has
 * an answer ready for when no map is in force.
 */
#include "engine/physics/navigation.h"

#include <BulletCollision/CollisionShapes/btConcaveShape.h>
#include <BulletCollision/CollisionShapes/btShapeHull.h>

#include "engine/core/layers.h"
#include "engine/core/world.h"
#include "engine/physics/bullet.h"
#include "engine/physics/space.h"
#include "engine/physics/water_map.h"

namespace engine {
namespace {

constexpr float kMaxObstacleHeight = 1000;

std::weak_ptr<detail::WaterMap> s_InForce;

struct FaceCollector : btTriangleCallback {
	btTransform place;
	std::vector<Vec3> &corners;
	explicit FaceCollector(std::vector<Vec3> &corners) : corners(corners) {}
	void processTriangle(btVector3 *face, int, int) override
	{
		for(int i = 0; i < 3; i++)
			corners.push_back(detail::FromBullet(place * face[i]));
	}
};

// The faces of a volume in the world; round ones as many-sided solids.
void AppendFaces(const detail::Shape &shape, std::vector<Vec3> &corners)
{
	FaceCollector collector(corners);
	// MakeSolid also fills collector.place, which has to be set before a corner is put into the
	// world.
	std::unique_ptr<btCollisionShape> solid = shape.MakeSolid(collector.place);
	if(solid->isConcave()) {
		btVector3 min, max;
		// Bounds taken without a pose are in the solid's own space, as processAllTriangles
		// expects, and enclose all its faces.
		solid->getAabb(btTransform::getIdentity(), min, max);
		static_cast<btConcaveShape &>(*solid).processAllTriangles(&collector, min, max);
		return;
	}
	btShapeHull hull(static_cast<btConvexShape *>(solid.get()));
	hull.buildHull(0);
	for(int i = 0; i < hull.numIndices(); i++)
		corners.push_back(detail::FromBullet(collector.place * hull.getVertexPointer()[hull.getIndexPointer()[i]]));
}

// The battles of a sortie are fought in the same waters, so the last map is kept.
std::shared_ptr<detail::WaterMap> MapOf(detail::WaterMap::Plan plan)
{
	static detail::WaterMap::Plan lastPlan;
	static std::shared_ptr<detail::WaterMap> lastMap;
	if(!lastMap || plan != lastPlan) {
		// The map is built before the plan is moved away into lastPlan.
		lastMap = std::make_shared<detail::WaterMap>(plan);
		lastPlan = std::move(plan);
	}
	return lastMap;
}

} // namespace

NavigationSurface::NavigationSurface() = default;
NavigationSurface::~NavigationSurface() = default;
NavigationSurface::NavigationSurface(const NavigationSurface &other)
    : Component(other), size(other.size), cellSize(other.cellSize), clearance(other.clearance), obstacleLayer(other.obstacleLayer)
{}

void NavigationSurface::Bake()
{
	detail::WaterMap::Plan plan;
	// Extents are half sizes: a size of 1000 by 1000 reaches 500 to each side, and with a
	// clearance of 4 the search below reaches 504.
	plan.area = {GetObject().GetPosition(), Vec3(size.x, 0, size.y) * 0.5f};
	plan.cellSize = cellSize;
	plan.clearance = clearance;
	Bounds sought = plan.area;
	sought.extents += Vec3(clearance, kMaxObstacleHeight, clearance);
	// In the order of their places, so that the same waters make the same plan.
	std::multimap<std::pair<float, float>, const detail::Shape *> shapes;
	VolumeSpace::Get().Near(sought, LayerBits({obstacleLayer}), [&](const detail::Shape &shape) {
		const Vec3 place = shape.GetBounds().center;
		shapes.emplace(std::pair(place.x, place.z), &shape);
	});
	for(const auto &[place, shape] : shapes)
		AppendFaces(*shape, plan.obstacles);
	// With a count of its own: a map that is only kept is no longer in force.
	const auto hold = std::make_shared<std::shared_ptr<detail::WaterMap>>(MapOf(std::move(plan)));
	// This pointer shares the count of hold, not of lastMap, so s_InForce expires once the surface
	// lets go of m_Map, even while MapOf still keeps the map.
	s_InForce = m_Map = std::shared_ptr<detail::WaterMap>(hold, hold->get());
}

std::vector<Vec3> PlanPath(Vec3 from, Vec3 to)
{
	std::vector<Vec3> corners;
	if(std::shared_ptr<detail::WaterMap> map = s_InForce.lock())
		map->FindPath(from, to, corners);
	return corners;
}

Vec3 NearestWater(Vec3 point)
{
	Vec3 nearest;
	std::shared_ptr<detail::WaterMap> map = s_InForce.lock();
	return map && map->Nearest(point, nearest) ? nearest : point;
}

float OffShore(Vec3 point)
{
	const std::shared_ptr<detail::WaterMap> map = s_InForce.lock();
	// Without a map there is no land to be near, so the distance is the greatest a float holds.
	return map ? map->OffShore(point) : std::numeric_limits<float>::max();
}

bool NavigationAgent::SetDestination(Vec3 point)
{
	// Cleared first, so a refused request leaves no old path behind. True only means that planning
	// ran; HasPath tells whether it found a way.
	m_Corners.clear();
	std::shared_ptr<detail::WaterMap> map = s_InForce.lock();
	if(!map || !IsActive())
		return false;
	map->FindPath(GetObject().GetPosition(), point, m_Corners);
	return true;
}

} // namespace engine

using namespace engine;
COMPONENT(NavigationSurface, size, cellSize, clearance, obstacleLayer)
COMPONENT(NavigationAgent, speed, radius, height, stopped)
