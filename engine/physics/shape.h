#pragma once
// What a volume looks like in the world at the moment. Rays are solved exactly for each kind,
// since Bullet's general answer for a ray that starts inside a solid is left to chance;
// sweeps and contacts ask Bullet.

#include <memory>

#include "engine/draw/bounds.h"
#include "engine/draw/mesh.h"

class btCollisionShape;
class btTransform;
struct btDbvtNode;

namespace engine {
class Volume;
}

namespace engine::detail {

// The values of a volume's fields that decide its shape.
struct Measure {
	enum Kind { Box, Sphere, Capsule, Faces };
	Kind kind;
	Vec3 center;
	Vec3 size; // sphere: x is the radius; capsule: radius and height
	int axis = 0;
	const Mesh *mesh = nullptr;
	bool operator==(const Measure &) const = default;
};

struct ShapeHit {
	float fraction = 1; // of the ray's way; only nearer hits count
	Vec3 normal{0};
};

struct Pose {
	const Mat4 &matrix;
	Quat rotation;
	Vec3 scale;
};

class Shape {
public:
	static std::unique_ptr<Shape> Make(const Measure &measure);
	virtual ~Shape() = default;

	virtual void Place(const Pose &pose) = 0;
	virtual Bounds GetBounds() const = 0;
	// Whether the way enters from outside, before hit.fraction.
	virtual bool Meets(Vec3 from, Vec3 way, ShapeHit &hit) const = 0;
	virtual bool Contains(Vec3 point) const = 0;
	virtual std::unique_ptr<btCollisionShape> MakeSolid(btTransform &place) const = 0;

	Measure measure{};
	Volume *volume = nullptr;
	btDbvtNode *leaf = nullptr; // its place in the search tree
};

} // namespace engine::detail
