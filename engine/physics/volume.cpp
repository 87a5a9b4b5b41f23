/*
 * Ties a volume's place in the shared VolumeSpace to whether it is enabled, and answers bounds and
 * containment from m_Shape. ShapeNow brings the space up to date before either answer, while the
 * concrete kinds only describe themselves through GetMeasure.
 */
#include "engine/physics/volume.h"

#include "engine/draw/renderer.h"
#include "engine/physics/space.h"

namespace engine {

Volume::Volume() = default;
// m_Shape and m_InSpace are left out, so a copy begins outside the space and joins it through its
// own OnEnabled.
Volume::Volume(const Volume &other) : Component(other), center(other.center) {}
Volume::~Volume() = default;

void Volume::OnEnabled()
{
	m_InSpace = true;
	VolumeSpace::Get().Add(*this);
}

void Volume::OnDisabled()
{
	m_InSpace = false;
	VolumeSpace::Get().Remove(*this);
}

void Volume::Changed()
{
	if(!m_InSpace)
		return;
	VolumeSpace::Get().Remove(*this);
	VolumeSpace::Get().Add(*this);
}

const detail::Shape *Volume::ShapeNow() const
{
	if(m_InSpace)
		VolumeSpace::Get().Sync();
	return m_Shape.get();
}

Bounds Volume::GetBounds() const
{
	const detail::Shape *shape = ShapeNow();
	return shape ? shape->GetBounds() : Bounds{GetObject().GetPosition(), kZero};
}

bool Volume::Contains(Vec3 worldPoint) const
{
	const detail::Shape *shape = ShapeNow();
	return shape && shape->Contains(worldPoint);
}

detail::Measure BoxVolume::GetMeasure() const { return {detail::Measure::Box, center, size}; }
detail::Measure SphereVolume::GetMeasure() const { return {detail::Measure::Sphere, center, Vec3(radius, 0, 0)}; }
detail::Measure CapsuleVolume::GetMeasure() const
{
	return {detail::Measure::Capsule, center, Vec3(radius, height, 0), int(axis)};
}

detail::Measure MeshVolume::GetMeasure() const
{
	const Mesh *mesh = shape.get();
	// The fallback is looked up at each call, so it follows whatever mesh the object shows then;
	// with neither, the measure carries a null mesh.
	if(!mesh)
		if(Handle<MeshRenderer> shown = Get<MeshRenderer>())
			mesh = shown->GetMesh().get();
	return {detail::Measure::Faces, center, kOne, 0, mesh};
}

} // namespace engine

using namespace engine;
RECORD_ENUM(Axis, X, Y, Z)
COMPONENT(BoxVolume, center, size)
COMPONENT(SphereVolume, center, radius)
COMPONENT(CapsuleVolume, center, radius, height, axis)
COMPONENT(MeshVolume, center)
