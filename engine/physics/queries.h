#pragma once
// Questions to the volumes in the world. Lengths are metres of the battle; directions need
// not be normalised. A volume in which a ray starts is not reported: a shell leaves its own
// ship without hitting it.

#include <vector>

#include "engine/physics/volume.h"

namespace engine {

struct RayHit {
	Handle<Volume> volume;
	Obj object; // that carries it
	Vec3 point{0};
	Vec3 normal{0, 1, 0};
	float distance = 0;
	explicit operator bool() const { return bool(object); }
	int Layer() const { return object->Layer; }
};

constexpr float kFarAway = 1e5f;
// What a ray meets unless it is told otherwise: everything but the layer "Ignore Raycast".
constexpr uint32_t kRayLayers = ~(1u << 2);

// The nearest hit, or one that reads false.
RayHit Raycast(Vec3 origin, Vec3 direction, float length = kFarAway, uint32_t layers = kRayLayers);
RayHit RaycastSegment(Vec3 from, Vec3 to, uint32_t layers = kRayLayers);
// All of them, the nearest first; each volume once.
std::vector<RayHit> RaycastAll(Vec3 origin, Vec3 direction, float length = kFarAway, uint32_t layers = kRayLayers);
// The first thing that a moving ball touches; what it overlaps at the start is not reported.
RayHit SphereCast(Vec3 origin, float radius, Vec3 direction, float length = kFarAway, uint32_t layers = kRayLayers);

} // namespace engine
