#pragma once
// Volumes are what rays, sweeps and clicks meet in the world. They push nothing and fall
// nowhere: they ride on objects that the game moves itself, and are switched on and off
// like any component. Queries see them where they are at that moment.
//
// A component that overrides OnTriggerEnter, OnTriggerStay or OnTriggerExit hears of volumes
// that touch those of its own object, after each physics step.

#include <memory>

#include "engine/core/layers.h"
#include "engine/core/object.h"
#include "engine/draw/bounds.h"
#include "engine/draw/mesh.h"

namespace engine {

namespace detail {
class Shape;
struct Measure;
} // namespace detail

class Volume : public Component {
public:
	Vec3 center{0}; // in the object's space, as all sizes

	// In the world. A volume that is off has no size and contains nothing.
	Bounds GetBounds() const;
	bool Contains(Vec3 worldPoint) const;
	// Values written to a volume count from the next frame, in the frame of its creation at
	// once. Where that is too late, this applies them.
	void Changed();

	void OnEnabled() override;
	void OnDisabled() override;
	~Volume() override;

protected:
	Volume();
	Volume(const Volume &other);

private:
	friend class VolumeSpace;
	virtual detail::Measure GetMeasure() const = 0;
	const detail::Shape *ShapeNow() const;
	std::unique_ptr<detail::Shape> m_Shape; // while it is on
	bool m_InSpace = false;
};

class BoxVolume : public Volume {
public:
	Vec3 size{1};

private:
	detail::Measure GetMeasure() const override;
};

class SphereVolume : public Volume {
public:
	float radius = 0.5f;

private:
	detail::Measure GetMeasure() const override;
};

enum class Axis { X, Y, Z };

// A cylinder with round ends.
class CapsuleVolume : public Volume {
public:
	float radius = 0.5f;
	float height = 2; // from end to end
	Axis axis = Axis::Y;

private:
	detail::Measure GetMeasure() const override;
};

// The faces of a mesh; rays meet them from the front only. Copies share one search tree.
class MeshVolume : public Volume {
public:
	// Without one, the mesh that the same object shows.
	Ref<Mesh> shape;

private:
	detail::Measure GetMeasure() const override;
};

} // namespace engine
