// The window's events as the engine's own.

#include <map>
#include <string>

#include <SDL.h>

#include "engine/core/world.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"

namespace engine {
namespace {

// Drains SDL's event queue into the engine's input and gives keys and fingers the engine's own
// names and numbers. TakeWindowEvents offers an event to input::InjectFromWindow first; what that
// declines by returning false is then checked for quitting, focus and minimizing. Points come in
// window units with y counted downwards and leave in screen units with y counted upwards.
// StartText converts the opposite way, to tell the system where the caret stands.
void TakeWindowEvents()
{
	const Device *device = Device::Get();
	if(!device)
		return;
	int width = 1, height = 1;
	SDL_GetWindowSize(device->Window(), &width, &height);
	Vec2 screen(GetScreen().width, GetScreen().height);
	World &world = World::Get();
	SDL_Event event;
	while(SDL_PollEvent(&event)) {
		// InjectFromWindow divides by the window's size, so a side of 0 is raised to 1 here.
		if(input::InjectFromWindow(event, Vec2(std::max(width, 1), std::max(height, 1)), screen))
			continue;
		if(event.type == SDL_QUIT)
			world.Quit();
		if(event.type != SDL_WINDOWEVENT)
			continue;
		switch(event.window.event) {
		case SDL_WINDOWEVENT_FOCUS_GAINED:
			world.SendFocus(true);
			break;
		case SDL_WINDOWEVENT_FOCUS_LOST:
			world.SendFocus(false);
			break;
		case SDL_WINDOWEVENT_MINIMIZED:
			world.SendPause(true);
			break;
		case SDL_WINDOWEVENT_RESTORED:
			world.SendPause(false);
			break;
		default:
			break;
		}
	}
}

// Nothing here calls TakeWindowEvents by name; this object hands it over for the Input phase.
const System s_TakeWindowEvents(Phase::Input, -400, &TakeWindowEvents);

// FindKey searches this table before it asks SDL, so these names win. SDL itself knows a left and
// a right Shift, but no plain one.
const std::pair<const char *, Key> kKeyNames[] = {
        {"Escape", Key::Escape},
        {"Enter", Key::Enter},
        {"Space", Key::Space},
        {"Tab", Key::Tab},
        {"Backspace", Key::Backspace},
        {"Delete", Key::Delete},
        {"Left", Key::Left},
        {"Right", Key::Right},
        {"Up", Key::Up},
        {"Down", Key::Down},
        {"Home", Key::Home},
        {"End", Key::End},
        {"PageUp", Key::PageUp},
        {"PageDown", Key::PageDown},
        {"Shift", Key::Shift},
        {"Control", Key::Control},
        {"Alt", Key::Alt},
};

Key FromSdl(SDL_Keycode code)
{
	// The arithmetic needs Key to list A to Z, Num0 to Num9 and F1 to F12 in order and without
	// gaps: SDLK_c is SDLK_a + 2 and so becomes Key::A + 2.
	if(code >= SDLK_a && code <= SDLK_z)
		return Key(int(Key::A) + code - SDLK_a);
	if(code >= SDLK_0 && code <= SDLK_9)
		return Key(int(Key::Num0) + code - SDLK_0);
	if(code >= SDLK_F1 && code <= SDLK_F12)
		return Key(int(Key::F1) + code - SDLK_F1);
	switch(code) {
	case SDLK_ESCAPE:
	case SDLK_AC_BACK:
		return Key::Escape; // a phone's back key is the same wish
	case SDLK_RETURN:
	case SDLK_KP_ENTER:
		return Key::Enter;
	case SDLK_SPACE:
		return Key::Space;
	case SDLK_TAB:
		return Key::Tab;
	case SDLK_BACKSPACE:
		return Key::Backspace;
	case SDLK_DELETE:
		return Key::Delete;
	case SDLK_LEFT:
		return Key::Left;
	case SDLK_RIGHT:
		return Key::Right;
	case SDLK_UP:
		return Key::Up;
	case SDLK_DOWN:
		return Key::Down;
	case SDLK_HOME:
		return Key::Home;
	case SDLK_END:
		return Key::End;
	case SDLK_PAGEUP:
		return Key::PageUp;
	case SDLK_PAGEDOWN:
		return Key::PageDown;
	case SDLK_LSHIFT:
	case SDLK_RSHIFT:
		return Key::Shift;
	case SDLK_LCTRL:
	case SDLK_RCTRL:
		return Key::Control;
	case SDLK_LALT:
	case SDLK_RALT:
		return Key::Alt;
	default:
		return Key::None;
	}
}

// A letter key counts for the Latin letter of its place if no other key types that, as on a Russian keyboard.
Key KeyOf(const SDL_Keysym &pressed)
{
	const Key key = FromSdl(pressed.sym);
	if(key != Key::None || pressed.scancode < SDL_SCANCODE_A || pressed.scancode > SDL_SCANCODE_Z)
		return key;
	// On a Russian layout the key in the place of A types no Latin letter and no other key types
	// "a", so it counts as Key::A. On a French one the key in the place of M types a comma, but
	// another key types "m", so this one stays Key::None.
	const SDL_Keycode letter = SDLK_a + (pressed.scancode - SDL_SCANCODE_A);
	const SDL_Scancode typedAt = SDL_GetScancodeFromKey(letter);
	return typedAt == SDL_SCANCODE_UNKNOWN || typedAt == pressed.scancode ? FromSdl(letter) : Key::None;
}

// The window library numbers fingers as it likes; the game counts them from 0.
int FingerNumber(SDL_FingerID finger, bool ends)
{
	static std::map<SDL_FingerID, int> numbers;
	auto known = numbers.find(finger);
	if(known == numbers.end()) {
		// Finds the lowest number that no finger holds: with 0 and 2 in use, 0 is taken, 1 is not,
		// and the loop ends with free at 1.
		int free = 0;
		for(bool taken = true; taken; free += taken) {
			taken = false;
			for(const auto &[id, number] : numbers)
				taken |= number == free;
		}
		known = numbers.emplace(finger, free).first;
	}
	int number = known->second;
	// The number was copied before this, since erasing invalidates the iterator. The next new
	// finger may then get it again.
	if(ends)
		numbers.erase(known);
	return number;
}

} // namespace

Key FindKey(std::string_view name)
{
	// The view need not end in a zero byte, so a string is made of it for SDL. Case does not
	// matter in this table.
	for(const auto &[known, key] : kKeyNames)
		if(SDL_strcasecmp(std::string(name).c_str(), known) == 0)
			return key;
	// A name that SDL does not know either ends as Key::None.
	return FromSdl(SDL_GetKeyFromName(std::string(name).c_str()));
}

void input::StartText(Vec2 caret, float height)
{
	const Device *device = Device::Get();
	if(!device)
		return;
	int width = 1, windowHeight = 1;
	SDL_GetWindowSize(device->Window(), &width, &windowHeight);
	Vec2 scale = Vec2(width, windowHeight) / Vec2(GetScreen().width, GetScreen().height);
	// SDL wants the top edge, counted from above. With a window 600 high, a screen 1200 high,
	// caret.y 100 and height 40, the scale is 0.5, so the top is 600 - 70 = 530 and the height 20.
	SDL_Rect place{int(caret.x * scale.x), windowHeight - int((caret.y + height) * scale.y), 1, int(height * scale.y)};
	static SDL_Rect last{};
	// After StopText the input is no longer active, so even an unchanged place is sent again.
	if(SDL_IsTextInputActive() && SDL_RectEquals(&place, &last))
		return; // an input method is told of changes only
	last = place;
	SDL_SetTextInputRect(&place);
	if(!SDL_IsTextInputActive())
		SDL_StartTextInput();
}

void input::StopText()
{
	if(Device::Get())
		SDL_StopTextInput();
}

bool input::InjectFromWindow(const SDL_Event &event, Vec2 windowSize, Vec2 screenSize)
{
	// Flips y, then scales. In a window of 800x600 for a screen of 1600x1200, (200, 150) becomes
	// (200, 450) and then (400, 900).
	auto place = [&](float x, float y) { return Vec2(x, windowSize.y - y) * screenSize / windowSize; };
	switch(event.type) {
	case SDL_KEYDOWN:
	case SDL_KEYUP:
		if(event.key.repeat)
			Inject({Event::KeyRepeat, int(KeyOf(event.key.keysym)), Vec2(0), {}});
		else
			InjectKey(KeyOf(event.key.keysym), event.type == SDL_KEYDOWN);
		return true;
	case SDL_TEXTINPUT:
		InjectText(event.text.text);
		return true;
	case SDL_TEXTEDITING:
		Inject({Event::Composition, 0, Vec2(0), event.edit.text});
		return true;
	case SDL_TEXTEDITING_EXT: // a long word
		Inject({Event::Composition, 0, Vec2(0), event.editExt.text});
		// SDL leaves this longer text to the receiver to free, unlike the array inside
		// SDL_TEXTEDITING; it must be read before that.
		SDL_free(event.editExt.text);
		return true;
	case SDL_MOUSEMOTION:
		// SDL also makes mouse events out of touches. They are swallowed here and below, or a
		// touch would count twice.
		if(event.motion.which != SDL_TOUCH_MOUSEID)
			InjectMouseMove(place(float(event.motion.x), float(event.motion.y)));
		return true;
	case SDL_MOUSEBUTTONDOWN:
	case SDL_MOUSEBUTTONUP: {
		int button = event.button.button == SDL_BUTTON_LEFT ? 0 : event.button.button == SDL_BUTTON_RIGHT ? 1 : 2;
		if(event.button.which != SDL_TOUCH_MOUSEID)
			InjectMouse(place(float(event.button.x), float(event.button.y)), event.type == SDL_MOUSEBUTTONDOWN, button);
		return true;
	}
	case SDL_MOUSEWHEEL:
		InjectWheel({event.wheel.preciseX, event.wheel.preciseY});
		return true;
	case SDL_FINGERDOWN:
	case SDL_FINGERMOTION:
	case SDL_FINGERUP: {
		TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
		                   : event.type == SDL_FINGERUP ? TouchPhase::Ended
		                                                : TouchPhase::Moved;
		int finger = FingerNumber(event.tfinger.fingerId, phase == TouchPhase::Ended);
		// SDL gives a finger's place as a fraction of the window, so it is brought to window units
		// first, as place expects.
		InjectTouch(finger, place(event.tfinger.x * windowSize.x, event.tfinger.y * windowSize.y), phase);
		return true;
	}
	case SDL_WINDOWEVENT:
		// Keys are reported as released, but not the mouse's buttons.
		if(event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
			Inject({Event::MouseLost, 0, Vec2(0), {}});
		// False for a lost focus too, so that TakeWindowEvents still passes it on to the world.
		return false;
	default:
		return false;
	}
}

} // namespace engine
