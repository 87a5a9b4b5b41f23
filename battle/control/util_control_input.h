#pragma once
// Turns mouse and fingers into the few signals that a battle is steered by: a tap, a drag, a zoom. Each lives for
// one frame, from this component's step on. What they mean is the camera's affair.
#include "core/game.h"

namespace engine {
class Camera;
struct Touch;
} // namespace engine

class UtilControl_Input : public Component {
public:
	static constexpr Vec3 kNoTouch{0, 0, 1}; // no tap, and no sea under a point of the screen

	bool m_TouchPlatform = false; // a phone; elsewhere only while two fingers zoom in the wheel's place
	// --- The gesture
	bool m_InputUI = false;      // it began over the interface
	bool m_InputSlipped = false; // farther than a tap may
	float m_InputStartTime = 0;
	Vec3 m_InputOrigin{0};
	// --- This frame, in pixels
	Vec3 m_InputPoint{0}; // while a finger moves or the button is held
	Vec3 m_InputDelta{0};
	Vec3 m_InputTargetPoint = kNoTouch; // a tap
	bool m_InputRepeats = false;        // it goes on with the one before, at its place
	Vec3 m_InputTargetDelta{0};         // a drag that began over the sea
	float m_InputTargetZoomDelta = 0;   // pixels of a pinch, or a tenth for each notch of the wheel

	void OnStep() override;
	void SpendGesture(); // it has done something already, and is no tap any more

	static bool InputPointUI(int pointerId); // a finger is 0, the mouse -1
	Vec3 GetInputSurfacePoint(Vec3 screenPoint);
	Vec3 GetInputSurfacePoint() const { return surfaceWayPos; }
	static Vec3 ReturnScreenPoint(); // the pointer's place, in units of the battle's interface

private:
	void InputTouch();
	void InputFinger(const Touch &finger);
	void InputMouse();
	void Begin(Vec2 position, int pointerId);
	void Move(Vec2 position, Vec2 delta);
	void End(Vec2 position, int pointerId);
	void InputDeltaCheck();

	bool inputDeltaCheck = false; // the gesture can be no tap any more
	Vec2 inputDeltaPoint{0};      // where the held mouse was a frame ago
	bool inputRepeats = false;    // the gesture goes on with the last click
	bool lastUI = false;          // which was over the interface
	Vec3 surfaceWayPos{0};
};

// Where the sea lies under a point of that camera's picture; false above the horizon.
bool SeaUnder(const Camera &camera, Vec2 screenPoint, Vec3 &seaPoint);
