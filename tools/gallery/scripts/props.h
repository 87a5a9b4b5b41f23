#pragma once
// Scripts that move props: what turns to look at something, what floats and what sinks.
#include "core/game.h"

// Keeps one axis of its object pointed at the camera or at nodes, and another as near as it can to an up direction.
class LookAtConstraint : public Component {
public:
	enum class lookType { Camera, Nodes };
	enum class axisType { X, Y, Z };
	enum class upType { Camera, Node, World };
	enum class upCtrType { LootAt, AxisAlignment }; // towards the up node, or along one of its axes

	void OnStep() override;

	lookType lookAtType = lookType::Camera;
	std::vector<Obj> lookAtNodeList; // it looks at their middle
	axisType lookAtAxis = axisType::Z;
	bool lookAtFilp = false; // that axis points away
	upType upAxisType = upType::World;
	Obj upNode;
	upCtrType upControl = upCtrType::AxisAlignment;
	axisType sourceAxis = axisType::Y; // its own, that leans towards up
	bool sourceFilp = false;
	axisType alignedToUpnodeAxis = axisType::Y; // of the world or the up node

private:
	// Each is zero when there is nothing to go by.
	Vec3 ToTarget() const;
	Vec3 UpVector() const;
	Vec3 ToCamera() const;
};

// A model on show bobs, and turns slowly.
class FloaterShip : public Component {
public:
	void OnFirstRun() override;
	void OnStep() override;

	float degreesPerSecond = 0;
	float amplitude = 0.2f, frequency = 0.3f;

private:
	Vec3 posOffset{0};
};

// A piece of wreckage on a crane's hook: gone once it has been lifted out of something, there again under water.
class WreckCollect : public Component {
public:
	void OnStep() override;
	void OnTriggerExit(Component &volume) override;

	bool craneWorking = true;
};

// A target that has been hit goes slowly down, and is gone.
class TargetShipSunk : public Component {
public:
	void OnStep() override;
};
