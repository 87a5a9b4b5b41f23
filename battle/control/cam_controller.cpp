/*
 * Each frame moves and turns the viewer by the keys, then by the mouse drag, and takes out the
 * roll last, since any turn before it may have added some.
 */
#include "battle/control/cam_controller.h"

#include "engine/input/input.h"

COMPONENT(CamController, linSpeed, rotSpeed, simForwardInput)

namespace {

constexpr float kTurnAPixel = 0.1f;

float Axis(Key less, Key more) { return float(input::KeyHeld(more)) - float(input::KeyHeld(less)); }

} // namespace

void CamController::OnStep()
{
	const float frameTime = World::Get().Clock.Delta();
	// W and the up arrow together still give 1, so two keys fly no faster than one.
	const float ahead = simForwardInput ? 1 : std::clamp(Axis(Key::S, Key::W) + Axis(Key::Down, Key::Up), -1.f, 1.f);
	GetObject().Translate(Vec3(Axis(Key::A, Key::D), Axis(Key::Q, Key::E), ahead) * linSpeed * frameTime);
	GetObject().Rotate({0, Axis(Key::Left, Key::Right) * rotSpeed * frameTime, 0});
	UpdateDragging(frameTime);
	UpdateKillRoll();
}

void CamController::UpdateDragging(float frameTime)
{
	const Vec2 mouse = input::MousePosition();
	// Starting from the point of the press makes the first turn zero, so the view doesn't jump.
	if(!_dragging && input::MouseDown())
		_lastMousePos = mouse;
	_dragging = (_dragging || input::MouseDown()) && input::MouseHeld();
	if(!_dragging)
		return;
	const Vec2 turn = (mouse - std::exchange(_lastMousePos, mouse)) * frameTime * rotSpeed * kTurnAPixel;
	GetObject().SetEuler(GetObject().GetEuler() + Vec3(-turn.y, turn.x, 0));
}

void CamController::UpdateKillRoll() { GetObject().SetEuler(GetObject().GetEuler() * Vec3(1, 1, 0)); }
