/*
 * Queues injected events and turns them, once a frame, into the state that the readers below
 * report. BeginFrame clears what lasts one frame, applies waiting events in order and adds the
 * frame's movement to s_Unread. BeginStep and EndStep enclose a physics step and lend it that sum
 * in place of the frame's own movement, so MouseDelta answers differently inside a step. The
 * pointer functions choose between mouse and finger through FirstTouch.
 */
#include "engine/input/input.h"

#include <algorithm>
#include <map>

#include "engine/core/world.h"

namespace engine::input {
namespace {

constexpr int kButtons = 3;

struct Signals {
	bool down = false, held = false, up = false;
	void Press()
	{
		// A second press while held doesn't count as down again, and a release counts as up only
		// if the press is still known.
		down |= !held;
		held = true;
	}
	void Release()
	{
		up |= held;
		held = false;
	}
	void NextFrame() { down = up = false; }
};

struct State {
	Signals keys[int(Key::Count)];
	Signals buttons[kButtons];
	Vec2 mouse{0}, mouseDelta{0}, wheel{0};
	std::vector<Touch> touches;
	std::vector<Event> events; // of this frame
};

State s_Now;
std::vector<Event> s_Waiting;

// What has moved since the last physics step. Steps and frames don't keep pace: the first step reads all of it and
// the next one in the same frame nothing, so that whoever steers by it there turns equally far at any frame rate.
struct Movement {
	Vec2 mouse{0}, wheel{0};
	std::map<int, Vec2> touches;
};
Movement s_Unread;
double s_LastStep = 0;
constexpr double kForgotten = 0.5; // seconds: after a pause nothing jumps

void KeepMovement()
{
	// Only the older rest is dropped; this frame's movement is still added below.
	if(World::Get().Clock.RealTime() - s_LastStep > kForgotten)
		s_Unread = {};
	s_Unread.mouse += s_Now.mouseDelta;
	s_Unread.wheel += s_Now.wheel;
	for(const Touch &touch : s_Now.touches) {
		Vec2 &unread = s_Unread.touches[touch.id];
		// A new finger may bear the id of an earlier one, whose unread rest must not move it.
		unread = touch.phase == TouchPhase::Began ? touch.delta : unread + touch.delta;
	}
}

void SwapMovement()
{
	// Swapping keeps the frame's own movement in s_Unread during the step, so a second call
	// restores it. If the mouse moved 3 and then 4 in two frames without a step, the next step
	// reads 7, and after it the frame has its 4 back.
	std::swap(s_Now.mouseDelta, s_Unread.mouse);
	std::swap(s_Now.wheel, s_Unread.wheel);
	for(Touch &touch : s_Now.touches)
		std::swap(touch.delta, s_Unread.touches[touch.id]);
}

void BeginStep() { SwapMovement(); }

void EndStep()
{
	SwapMovement();
	// What the step has read is gone, so another step in this frame gets zero.
	s_Unread = {};
	s_LastStep = World::Get().Clock.RealTime();
}

Touch *FindTouch(int finger)
{
	// An ended touch stays listed until the next frame. Skipping it lets the same finger begin
	// anew meanwhile.
	for(Touch &touch : s_Now.touches)
		if(touch.id == finger && touch.phase != TouchPhase::Ended)
			return &touch;
	return nullptr;
}

// A finger that began and moved within one frame is still seen to begin.
void MoveTouch(int finger, Vec2 position, bool ended)
{
	Touch *touch = FindTouch(finger);
	if(!touch)
		return;
	touch->delta += position - touch->position;
	touch->position = position;
	if(ended)
		touch->phase = TouchPhase::Ended;
	else if(touch->phase != TouchPhase::Began)
		touch->phase = TouchPhase::Moved;
}

void MoveMouse(Vec2 position)
{
	// The way is taken before the position is overwritten, and several moves add up: from 10 to 13
	// to 18 gives 8.
	s_Now.mouseDelta += position - s_Now.mouse;
	s_Now.mouse = position;
}

void Apply(const Event &event)
{
	// Used as an index without a check here: Inject has already turned away keys and buttons out
	// of range.
	int code = event.code;
	switch(event.kind) {
	case Event::KeyPress:
		s_Now.keys[code].Press();
		break;
	case Event::KeyRelease:
		s_Now.keys[code].Release();
		break;
	case Event::MouseMove:
		MoveMouse(event.position);
		break;
	case Event::MousePress:
	case Event::MouseRelease:
		// A click brings its own position, so the pointer is already there when the press or
		// release is seen.
		MoveMouse(event.position);
		event.kind == Event::MousePress ? s_Now.buttons[code].Press() : s_Now.buttons[code].Release();
		break;
	case Event::MouseLost:
		for(Signals &button : s_Now.buttons)
			button.held = false;
		break;
	case Event::MouseWheel:
		s_Now.wheel += event.position;
		break;
	case Event::TouchPress:
		if(!FindTouch(code))
			s_Now.touches.push_back({code, event.position, Vec2(0), TouchPhase::Began});
		break;
	case Event::TouchMove:
		MoveTouch(code, event.position, false);
		break;
	case Event::TouchRelease:
		MoveTouch(code, event.position, true);
		break;
	case Event::KeyRepeat:
	case Event::Text:
	case Event::Composition:
		break; // taken from the frame's events
	}
}

// Whether this event lets go what was pressed in this very frame.
bool EndsWhatBegan(const Event &event)
{
	switch(event.kind) {
	case Event::KeyRelease:
		return s_Now.keys[event.code].down;
	case Event::MouseRelease:
		return s_Now.buttons[event.code].down;
	case Event::MouseLost:
		return std::ranges::any_of(s_Now.buttons, &Signals::down);
	case Event::TouchRelease: {
		const Touch *touch = FindTouch(event.code);
		return touch && touch->phase == TouchPhase::Began;
	}
	default:
		return false;
	}
}

void BeginFrame()
{
	for(Signals &key : s_Now.keys)
		key.NextFrame();
	for(Signals &button : s_Now.buttons)
		button.NextFrame();
	s_Now.mouseDelta = s_Now.wheel = Vec2(0);
	std::erase_if(s_Now.touches, [](const Touch &touch) { return touch.phase == TouchPhase::Ended; });
	for(Touch &touch : s_Now.touches) {
		touch.delta = Vec2(0);
		touch.phase = TouchPhase::Stationary;
	}

	// A tap that came whole within one frame is spread over two: otherwise nothing would ever read it as held.
	s_Now.events.clear();
	// Stops at the first event that would end a press of this frame; it and all behind it wait,
	// which keeps their order. Press, release, press of one key gives down in this frame, then up
	// and down in the next. The first waiting event is always taken, since nothing counts as just
	// begun after the clearing above, so the queue can't get stuck.
	size_t taken = 0;
	for(; taken < s_Waiting.size(); taken++) {
		const Event &event = s_Waiting[taken];
		if(EndsWhatBegan(event))
			break;
		Apply(event);
		s_Now.events.push_back(event);
	}
	s_Waiting.erase(s_Waiting.begin(), s_Waiting.begin() + std::ptrdiff_t(taken));
	KeepMovement();
}

void Forget()
{
	s_Now = {};
	s_Waiting.clear();
	s_Unread = {};
	s_LastStep = 0;
}

const System s_BeginFrame(Phase::Input, -300, &BeginFrame, nullptr, &Forget);
// Physics systems ordered between these two see the swapped movement.
const System s_BeginStep(Phase::Physics, -1000, &BeginStep);
const System s_EndStep(Phase::Physics, 1000, &EndStep);

const Touch *FirstTouch() { return s_Now.touches.empty() || IsMouseInUse() ? nullptr : &s_Now.touches.front(); }

} // namespace

bool KeyDown(Key key) { return s_Now.keys[int(key)].down; }
bool KeyHeld(Key key) { return s_Now.keys[int(key)].held; }

Vec2 MousePosition() { return s_Now.mouse; }
Vec2 MouseDelta() { return s_Now.mouseDelta; }
bool MouseDown(int button) { return button >= 0 && button < kButtons && s_Now.buttons[button].down; }
bool MouseHeld(int button) { return button >= 0 && button < kButtons && s_Now.buttons[button].held; }
bool MouseUp(int button) { return button >= 0 && button < kButtons && s_Now.buttons[button].up; }
Vec2 Wheel() { return s_Now.wheel; }
const std::vector<Touch> &Touches() { return s_Now.touches; }

// The frame of the release counts too: otherwise a resting finger would take over at once and
// PointerUp would miss the button.
bool IsMouseInUse() { return MouseHeld() || MouseUp(); }

bool PointerDown()
{
	const Touch *touch = FirstTouch();
	return touch ? touch->phase == TouchPhase::Began : MouseDown();
}

bool PointerHeld()
{
	const Touch *touch = FirstTouch();
	return touch ? touch->phase != TouchPhase::Ended : MouseHeld();
}

bool PointerUp()
{
	const Touch *touch = FirstTouch();
	return touch ? touch->phase == TouchPhase::Ended : MouseUp();
}

Vec2 PointerPosition()
{
	const Touch *touch = FirstTouch();
	return touch ? touch->position : s_Now.mouse;
}

void ClaimKeys()
{
	// This clears held as well, so a key that stays down is not seen again until it is pressed
	// anew, and its release gives no up. The frame's events remain for whoever reads the typing.
	for(Signals &key : s_Now.keys)
		key = {};
}

// --- Where it comes from.

void Inject(Event event)
{
	// Key 0 is None and is dropped too. Finger ids have no range to keep, as touches are searched
	// by id.
	bool isKey = event.kind == Event::KeyPress || event.kind == Event::KeyRepeat || event.kind == Event::KeyRelease;
	bool isButton = event.kind == Event::MousePress || event.kind == Event::MouseRelease;
	if((isKey && (event.code <= 0 || event.code >= int(Key::Count))) || (isButton && (event.code < 0 || event.code >= kButtons)))
		return;
	s_Waiting.push_back(std::move(event));
}
const std::vector<Event> &EventsOfFrame() { return s_Now.events; }

void InjectKey(Key key, bool down) { Inject({down ? Event::KeyPress : Event::KeyRelease, int(key), Vec2(0), {}}); }
void InjectMouseMove(Vec2 position) { Inject({Event::MouseMove, 0, position, {}}); }
void InjectMouse(Vec2 position, bool down, int button)
{
	Inject({down ? Event::MousePress : Event::MouseRelease, button, position, {}});
}

void InjectTouch(int finger, Vec2 position, TouchPhase phase)
{
	// Moved and Stationary both become a move; one to the same place adds no delta.
	Event::Kind kind = phase == TouchPhase::Began   ? Event::TouchPress
	                   : phase == TouchPhase::Ended ? Event::TouchRelease
	                                                : Event::TouchMove;
	Inject({kind, finger, position, {}});
}

void InjectWheel(Vec2 notches) { Inject({Event::MouseWheel, 0, notches, {}}); }
void InjectText(std::string text) { Inject({Event::Text, 0, Vec2(0), std::move(text)}); }

} // namespace engine::input
