#pragma once
// A model before it enters a scene: named nodes with their shapes. It is plain data, so
// that one can be built, measured and compared without a world, and kept as a template.

#include <string>
#include <vector>

#include "engine/data/record.h"
#include "engine/models/shape.h"

namespace engine {

class Object;

// A body for rays and clicks on a node, in its space.
struct ModelVolume {
	enum Kind { Box, Sphere, Capsule, Faces } kind = Box; // Faces: the triangles of the node's own shape
	Vec3 center{0}, size{1};                              // size.x is a sphere's or capsule's radius
	float height = 1;                                     // of a capsule, along y
};

struct ModelNode {
	std::string name;
	Vec3 position{0};
	Quat rotation{1, 0, 0, 0};
	Vec3 scale{1};
	std::string tag;
	bool active = true;
	Ref<const Shape> shape;  // several nodes may show the same
	Ref<const Shape> coarse; // what stands in for it far away
	std::string layer;       // "" for the parent's
	std::string material;    // "" for plain lit colours
	std::vector<Vec3> line;  // a closed line through these points
	float lineWidth = 1;
	std::vector<ModelVolume> volumes;
	std::vector<std::string> components; // added by name where the game has such a class
	std::string card;                    // for components that need values: see ApplyCard
	std::vector<ModelNode> children;

	ModelNode &Add(std::string child, Vec3 place = kZero, float yaw = 0);
	const ModelNode *Find(std::string_view path) const; // "MainF/Gun_406x3"
	// All of the model that has plain colours as one shape, as it stands.
	void Flatten(Shape &into, const Mat4 &place = Mat4(1)) const;
	Mat4 GetMatrix() const;
};

} // namespace engine
