#pragma once
// Keys, mouse, touches and typed text, as they stand in this frame.
//
// Everything arrives as an Event through Inject, from the window as well as from a journey
// that plays the game, and takes effect at the start of the next frame. "Down" and "up" last
// exactly one frame. The state is kept here: the window library's own doesn't follow events
// that a program makes.
//
// Physics steps are handed movement (of mouse, wheel and fingers) once: the first step of a
// frame reads all since the step before, the others none.

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

union SDL_Event;

namespace engine {

enum class Key {
	None,
	Escape,
	Enter,
	Space,
	Tab,
	Backspace,
	Delete,
	Left,
	Right,
	Up,
	Down,
	Home,
	End,
	PageUp,
	PageDown,
	Shift,
	Control,
	Alt,
	A,
	B,
	C,
	D,
	E,
	F,
	G,
	H,
	I,
	J,
	K,
	L,
	M,
	N,
	O,
	P,
	Q,
	R,
	S,
	T,
	U,
	V,
	W,
	X,
	Y,
	Z,
	Num0,
	Num1,
	Num2,
	Num3,
	Num4,
	Num5,
	Num6,
	Num7,
	Num8,
	Num9,
	F1,
	F2,
	F3,
	F4,
	F5,
	F6,
	F7,
	F8,
	F9,
	F10,
	F11,
	F12,
	Count
};
// By its name above, also in lower case; None when there is none.
Key FindKey(std::string_view name);

enum class TouchPhase { Began, Moved, Stationary, Ended };

struct Touch {
	int id = 0; // 0 for the first finger
	Vec2 position{0};
	Vec2 delta{0}; // in this frame
	TouchPhase phase = TouchPhase::Began;
};

namespace input {

// --- This frame. Positions are pixels of the screen, y from the bottom.
bool KeyDown(Key key);
bool KeyHeld(Key key);

Vec2 MousePosition();
Vec2 MouseDelta();
bool MouseDown(int button = 0); // 0 left, 1 right, 2 middle
bool MouseHeld(int button = 0);
bool MouseUp(int button = 0);
Vec2 Wheel(); // notches, up and right positive

const std::vector<Touch> &Touches();

// The left button or the first finger, whichever is in use. The button goes first: a finger may rest on the screen.
bool IsMouseInUse();
bool PointerDown();
bool PointerHeld();
bool PointerUp();
Vec2 PointerPosition();

// For what the player types into: nobody else hears of this frame's keys.
void ClaimKeys();
// While text is entered, the system's input method or screen keyboard is up. It shows its own
// things beside the caret, whose lower end lies there.
void StartText(Vec2 caret, float height);
void StopText();

// --- Where it comes from.
struct Event {
	enum Kind {
		KeyPress,
		KeyRepeat, // goes on being held; only what types listens to it
		KeyRelease,
		MouseMove,
		MousePress,
		MouseRelease,
		MouseLost, // to another window: no button is held any more, and none was let go over anything
		MouseWheel,
		TouchPress,
		TouchMove,
		TouchRelease,
		Text,
		Composition // letters that an input method is still putting together
	};
	Kind kind;
	int code = 0;     // a Key, a button or a finger
	Vec2 position{0}; // or the notches of the wheel
	std::string text;
};
void Inject(Event event);
const std::vector<Event> &EventsOfFrame();

void InjectKey(Key key, bool down);
void InjectMouseMove(Vec2 position);
void InjectMouse(Vec2 position, bool down, int button = 0);
void InjectTouch(int finger, Vec2 position, TouchPhase phase);
void InjectWheel(Vec2 notches);
void InjectText(std::string text);

// An event of the window; false when it is not about input, or others have to hear of it, too.
// The window may be larger or smaller than the picture that it shows.
bool InjectFromWindow(const SDL_Event &event, Vec2 windowSize, Vec2 screenSize);

} // namespace input
} // namespace engine
