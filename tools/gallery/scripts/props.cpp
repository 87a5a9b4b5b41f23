/*
 * Turns props towards a target, bobs a model, sinks a target and hides or shows wreckage, each
 * from its own step. LookAtConstraint does the most: it takes one direction to the target and one
 * for up, builds three perpendicular axes from them and makes these the rotation. A zero vector
 * from its helpers means that there is no direction to use, and OnStep then changes nothing.
 */
#include "tools/gallery/scripts/props.h"

#include <numbers>

#include "battle/units/battle_space.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"

RECORD_ENUM(LookAtConstraint::lookType, Camera, Nodes)
RECORD_ENUM(LookAtConstraint::axisType, X, Y, Z)
RECORD_ENUM(LookAtConstraint::upType, Camera, Node, World)
RECORD_ENUM(LookAtConstraint::upCtrType, LootAt, AxisAlignment)
COMPONENT(LookAtConstraint, lookAtType, lookAtNodeList, lookAtAxis, lookAtFilp, upAxisType, upNode, upControl, sourceAxis,
          sourceFilp, alignedToUpnodeAxis)
COMPONENT(FloaterShip, degreesPerSecond, amplitude, frequency)
COMPONENT(WreckCollect, craneWorking)
COMPONENT(TargetShipSunk)

// --- Looking at something

Vec3 LookAtConstraint::ToCamera() const
{
	const Handle<Camera> camera = Camera::Main();
	return camera ? camera->GetObject().GetPosition() - GetObject().GetPosition() : kZero;
}

Vec3 LookAtConstraint::ToTarget() const
{
	if(lookAtType == lookType::Camera)
		return ToCamera();
	Vec3 sum = kZero; // points to their middle as well as their mean does
	for(const Obj &node : lookAtNodeList)
		if(node)
			sum += node->GetPosition() - GetObject().GetPosition();
	return sum;
}

Vec3 LookAtConstraint::UpVector() const
{
	Vec3 axis = kZero;
	axis[int(alignedToUpnodeAxis)] = 1;
	if(upAxisType == upType::World)
		return axis;
	if(upAxisType == upType::Camera)
		return ToCamera();
	if(!upNode)
		return kZero;
	return upControl == upCtrType::AxisAlignment ? upNode->DirectionToWorld(axis)
	                                             : upNode->GetPosition() - GetObject().GetPosition();
}

// Without two directions that span a frame it stays as it is.
void LookAtConstraint::OnStep()
{
	const Vec3 forward = Normalise(ToTarget());
	const Vec3 right = Normalise(glm::cross(UpVector(), forward));
	// The product is also zero when up and forward are parallel. The two axes must differ, or none
	// would be left for the up direction.
	if(right == kZero || lookAtAxis == sourceAxis)
		return;
	const Vec3 up = glm::cross(forward, right);
	// The indices add up to 3, so looking along Z (2) with Y (1) as up leaves X (0).
	const int third = 3 - int(lookAtAxis) - int(sourceAxis);
	glm::mat3 axes(0);
	axes[int(lookAtAxis)] = lookAtFilp ? -forward : forward;
	axes[int(sourceAxis)] = sourceFilp ? -up : up;
	// Taken in cyclic order from the axes as already flipped, so the frame stays right-handed, as
	// a rotation must be: X is Y cross Z.
	axes[third] = glm::cross(axes[(third + 1) % 3], axes[(third + 2) % 3]);
	GetObject().SetRotation(glm::quat_cast(axes));
}

// --- Floating and sinking

void FloaterShip::OnFirstRun() { posOffset = GetObject().GetPosition(); }

void FloaterShip::OnStep()
{
	// Counted from the fixed start, so the bobbing does not drift. A full swing takes 2 /
	// frequency seconds, about 6.7 at 0.3.
	GetObject().SetPosition(posOffset + kUp * (amplitude * std::sin(GameTime() * std::numbers::pi_v<float> * frequency)));
	GetObject().Rotate({0, FrameTime() * degreesPerSecond, 0});
}

void TargetShipSunk::OnStep()
{
	constexpr float kStep = 0.005f, kGoneAt = -10;
	// By the step and not by time: from a height of 0 it takes about 2000 steps to be gone.
	GetObject().SetPosition(GetObject().GetPosition() - kUp * kStep);
	if(GetObject().GetPosition().y <= kGoneAt)
		Destroy(&GetObject());
}

// Only the renderer goes off, so OnStep still runs and can bring the piece back.
void WreckCollect::OnTriggerExit(Component &) { Get<MeshRenderer>()->SetEnabled(false); }

void WreckCollect::OnStep()
{
	constexpr float kUnderWater = -0.9f;
	if(craneWorking && GetObject().GetPosition().y <= kUnderWater)
		Get<MeshRenderer>()->SetEnabled(true);
}
