/*
 * Answers ray and ball casts by walking the shapes that the volume space finds along the way and
 * letting each one judge its own hit. Positions on the way are fractions from 0 to 1 until MakeHit
 * turns them into a point and a distance. Rays are solved by the shapes themselves, while a moving
 * ball goes through Bullet's sweep.
 */
#include "engine/physics/queries.h"

#include <algorithm>

#include <btBulletCollisionCommon.h>

#include "engine/physics/bullet.h"
#include "engine/physics/space.h"

namespace engine {
namespace {

RayHit MakeHit(const detail::Shape &shape, const detail::ShapeHit &hit, Vec3 from, Vec3 way)
{
	// A fraction of 0.25 on a way 200 long gives a distance of 50.
	return {shape.volume, &shape.volume->GetObject(), from + way * hit.fraction, hit.normal, glm::length(way) * hit.fraction};
}

} // namespace

RayHit RaycastSegment(Vec3 from, Vec3 to, uint32_t layers)
{
	Vec3 way = to - from;
	detail::ShapeHit nearest;
	const detail::Shape *met = nullptr;
	// A way of no length has no direction, and the shapes divide by its length.
	if(way == kZero)
		return {};
	VolumeSpace::Get().AlongWay(from, way, 0, nearest.fraction, layers, [&](detail::Shape &shape) {
		// Meets lowers nearest.fraction when it hits and accepts nothing beyond it, so the last
		// shape to answer true is the nearest.
		if(shape.Meets(from, way, nearest))
			met = &shape;
	});
	return met ? MakeHit(*met, nearest, from, way) : RayHit();
}

RayHit Raycast(Vec3 origin, Vec3 direction, float length, uint32_t layers)
{
	return RaycastSegment(origin, origin + Normalise(direction) * length, layers);
}

std::vector<RayHit> RaycastAll(Vec3 origin, Vec3 direction, float length, uint32_t layers)
{
	Vec3 way = Normalise(direction) * length;
	std::vector<RayHit> hits;
	if(way == kZero)
		return hits;
	const float wholeWay = 1;
	VolumeSpace::Get().AlongWay(origin, way, 0, wholeWay, layers, [&](detail::Shape &shape) {
		// A new hit for each shape starts at fraction 1, so a near volume doesn't hide those
		// behind it.
		detail::ShapeHit hit;
		if(shape.Meets(origin, way, hit))
			hits.push_back(MakeHit(shape, hit, origin, way));
	});
	std::stable_sort(hits.begin(), hits.end(), [](const RayHit &a, const RayHit &b) { return a.distance < b.distance; });
	return hits;
}

RayHit SphereCast(Vec3 origin, float radius, Vec3 direction, float length, uint32_t layers)
{
	Vec3 way = Normalise(direction) * length;
	if(way == kZero)
		return {};
	btSphereShape ball(radius);
	btCollisionObject start;
	start.setCollisionShape(&ball);
	start.setWorldTransform(detail::ToBullet(origin, {1, 0, 0, 0}));
	VolumeSpace &space = VolumeSpace::Get();
	btCollisionWorld::ClosestConvexResultCallback nearest(detail::ToBullet(origin), detail::ToBullet(origin + way));
	float reach = 1;
	const detail::Shape *met = nullptr;
	space.AlongWay(origin, way, radius, reach, layers, [&](detail::Shape &shape) {
		// What the ball overlaps at its start is left out before the sweep, which could otherwise
		// report it at fraction 0.
		if(space.Touch(shape, start))
			return;
		btTransform place;
		std::unique_ptr<btCollisionShape> solid = shape.MakeSolid(place);
		btCollisionObject object;
		btCollisionWorld::objectQuerySingle(&ball, detail::ToBullet(origin, {1, 0, 0, 0}),
		                                    detail::ToBullet(origin + way, {1, 0, 0, 0}), &object, solid.get(), place, nearest,
		                                    0);
		// The callback keeps its closest fraction over all the shapes, so only a shape that
		// lowered it becomes the one met.
		if(float(nearest.m_closestHitFraction) < reach) {
			reach = float(nearest.m_closestHitFraction);
			met = &shape;
		}
	});
	if(!met)
		return {};
	RayHit hit = MakeHit(*met, {reach, Normalise(detail::FromBullet(nearest.m_hitNormalWorld))}, origin, way);
	// MakeHit gave the centre of the ball at the moment of contact; the point reported is where
	// the surfaces touch, while distance stays the travel of the centre.
	hit.point = detail::FromBullet(nearest.m_hitPointWorld);
	return hit;
}

} // namespace engine
