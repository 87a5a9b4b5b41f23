#include "battle/control/util_control_input.h"

#include "battle/control/battle_partners.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"
#include "engine/platform/platform.h"
#include "engine/ui/pointer.h"

COMPONENT(UtilControl_Input)

namespace {

constexpr float kDeadZone = 0.3f;  // inches that a tap may slip
constexpr float kDeadTime = 0.15f; // seconds, after which it may not move
constexpr float kTremble = 0.04f;  // inches, by which a hand on the mouse always does
constexpr float kZoomANotch = 0.1f;

float RealTime() { return float(World::Get().Clock.RealTime()); }

} // namespace

bool SeaUnder(const Camera &camera, Vec2 screenPoint, Vec3 &seaPoint)
{
	const Ray ray = camera.ScreenRay(screenPoint);
	if(ray.direction.y >= 0)
		return false;
	seaPoint = ray.At(ray.origin.y / -ray.direction.y);
	seaPoint.y = 0;
	return true;
}

void UtilControl_Input::OnStep()
{
	m_InputPoint = m_InputDelta = m_InputTargetDelta = kZero;
	m_InputTargetPoint = kNoTouch;
	m_InputTargetZoomDelta = input::Wheel().y * kZoomANotch;
	m_TouchPlatform = IsPhone();
	if(input::IsMouseInUse())
		InputMouse();
	else
		InputTouch();
}

void UtilControl_Input::InputTouch()
{
	const std::vector<Touch> &touches = input::Touches();
	if(touches.empty()) {
		inputDeltaCheck = m_InputUI = false; // also after two fingers that left together
		return;
	}
	if(touches.size() == 1 || touches[0].id == touches[1].id) { // in a long frame a finger may leave and be back
		for(const Touch &finger : touches)
			InputFinger(finger);
		return;
	}
	const Vec2 apart = touches[0].position - touches[1].position;
	m_TouchPlatform = true;
	m_InputTargetZoomDelta = glm::length(apart) - glm::length(apart - touches[0].delta + touches[1].delta);
	inputDeltaCheck = true;
	m_InputSlipped = m_InputUI = false;
	m_InputOrigin = kNoTouch; // the finger that stays longer begins anew
}

void UtilControl_Input::InputFinger(const Touch &finger)
{
	if(finger.phase == TouchPhase::Began)
		Begin(finger.position, finger.id);
	else if(finger.phase == TouchPhase::Moved)
		Move(finger.position, finger.delta);
	else if(finger.phase == TouchPhase::Ended)
		End(finger.position, finger.id);
}

void UtilControl_Input::InputMouse()
{
	const Vec2 position = input::MousePosition();
	if(input::MouseUp()) { // first, since in a long frame the button may be down again
		End(position, kMousePointer);
		m_InputUI = !input::Touches().empty(); // a finger that rests meanwhile steers nothing
	}
	if(input::MouseDown()) {
		Begin(position, kMousePointer);
		inputDeltaPoint = position;
	}
	if(input::MouseHeld())
		Move(position, position - std::exchange(inputDeltaPoint, position));
}

void UtilControl_Input::Begin(Vec2 position, int pointerId)
{
	inputRepeats = RepeatsClick(pointerId, position);
	m_InputUI = InputPointUI(pointerId) || (inputRepeats && lastUI); // a click on what closes, and one more, are no order
	m_InputStartTime = RealTime();
	m_InputOrigin = Vec3(position, 0);
	inputDeltaCheck = m_InputSlipped = false;
}

void UtilControl_Input::Move(Vec2 position, Vec2 delta)
{
	m_InputPoint = Vec3(position, 0);
	m_InputDelta = Vec3(delta, 0);
	if(m_InputOrigin == kNoTouch)
		m_InputOrigin = m_InputPoint;
	InputDeltaCheck();
	if(!m_InputUI)
		m_InputTargetDelta = m_InputDelta;
}

void UtilControl_Input::End(Vec2 position, int pointerId)
{
	lastUI = m_InputUI;
	if(!m_InputUI && !inputDeltaCheck) {
		m_InputTargetPoint = Vec3(position, 0);
		m_InputRepeats = inputRepeats;
		NoteWorldClick(pointerId, position);
	}
	m_InputUI = false;
	m_InputStartTime = 0;
	m_InputOrigin = kZero;
}

void UtilControl_Input::InputDeltaCheck()
{
	const float way = glm::distance(m_InputOrigin, m_InputPoint) / GetScreen().dpi;
	const float tremble = input::IsMouseInUse() ? kTremble : 0;
	const bool isLate = m_InputStartTime > 0 && RealTime() > m_InputStartTime + kDeadTime;
	m_InputSlipped |= way > kDeadZone;
	inputDeltaCheck |= m_InputSlipped || (isLate && way > tremble);
}

void UtilControl_Input::SpendGesture()
{
	inputDeltaCheck = true;
	NoteWorldClick(input::IsMouseInUse() ? kMousePointer : 0, Vec2(m_InputPoint)); // nor is the rest of a double click
}

bool UtilControl_Input::InputPointUI(int pointerId) { return IsPointerOverInterface(pointerId); }

Vec3 UtilControl_Input::GetInputSurfacePoint(Vec3 screenPoint)
{
	if(!SeaUnder(*Camera::Main(), Vec2(screenPoint), surfaceWayPos))
		surfaceWayPos = kNoTouch;
	return surfaceWayPos;
}

Vec3 UtilControl_Input::ReturnScreenPoint()
{
	return BattleInterface::Present()->GetScreenInputLocalPos(Vec3(input::PointerPosition(), 0));
}
