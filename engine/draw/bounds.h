#pragma once
// A box along the axes that holds something.

#include "engine/core/math.h"

namespace engine {

struct Bounds {
	Vec3 center{0};
	Vec3 extents{0}; // half the size

	static Bounds Between(Vec3 min, Vec3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }
	Vec3 Min() const { return center - extents; }
	Vec3 Max() const { return center + extents; }
	Vec3 Size() const { return extents * 2.f; }
	float Radius() const { return glm::length(extents); }
	bool Contains(Vec3 point) const { return glm::all(glm::lessThanEqual(glm::abs(point - center), extents)); }
	Bounds With(Vec3 point) const { return Between(glm::min(Min(), point), glm::max(Max(), point)); }
	Bounds With(const Bounds &other) const { return Between(glm::min(Min(), other.Min()), glm::max(Max(), other.Max())); }
	// The box along the axes around this one after it was moved, turned and scaled.
	Bounds Transformed(const Mat4 &matrix) const
	{
		Vec3 reach = glm::abs(Vec3(matrix[0])) * extents.x + glm::abs(Vec3(matrix[1])) * extents.y +
		             glm::abs(Vec3(matrix[2])) * extents.z;
		return {Vec3(matrix * Vec4(center, 1)), reach};
	}
};

} // namespace engine
