#pragma once
// What all automatic views of a battle are made of: the pose that shows a set of points, and the glide to it.
#include <span>

#include "battle/control/camera_pose.h"
#include "core/records/edit_control.h"

// The nearest pose with that rotation whose picture holds all points, with the paddings of the switches around them.
// `fovTan` has the tangents of half the field of view, across and up. Needs at least one point.
PositionAndRotation TargetPositionAndRotation(std::span<const Vec3> points, Quat rotation, Vec2 fovTan,
                                              const EditControl &paddings);

// From the end of a move (0) to its start (1).
PositionAndRotation Between(const PositionAndRotation &end, const PositionAndRotation &start, float factor);

// A move in real time that starts and ends at rest. Its target may go on moving.
class EasedMove {
public:
	void Start(const PositionAndRotation &origin, float seconds);
	PositionAndRotation Advance(const PositionAndRotation &target); // by this frame
	bool IsOver() const { return m_Left == 0; }

private:
	PositionAndRotation m_Origin;
	float m_Length = 1, m_Left = 0;
};

inline PositionAndRotation PoseOf(const Object &object) { return {object.GetPosition(), object.GetRotation()}; }
inline void Place(Object &object, const PositionAndRotation &pose) { object.SetPose(pose.Position, pose.Rotation); }
inline PositionAndRotation LocalPoseOf(const Object &object) { return {object.GetLocalPosition(), object.GetLocalRotation()}; }
inline void PlaceLocally(Object &object, const PositionAndRotation &pose)
{
	object.SetLocalPosition(pose.Position);
	object.SetLocalRotation(pose.Rotation);
}
