#pragma once
// The pointer in the interface and the world: which element or collider it is over, and the
// events that follow. A touch and a mouse do the same work.
//
// An event goes to the topmost element under the pointer, or to the nearest object above it
// that has a component for that kind of event. A press that moves further than the threshold
// becomes a drag; the release of a drag is no click. While something is dragged, enter and
// leave go to the elements beneath it, and the event names what is dragged.
//
// The second half of a double click presses nothing that the first has brought to light. Whoever answers clicks at
// places where no object takes them, such as the sea, tells of them by NoteWorldClick.
//
// Where no element lies, volumes in the world get the events.

#include <vector>

#include "engine/core/object.h"
#include "engine/core/math.h"

namespace engine {

constexpr int kMousePointer = -1; // its left button alone; touches count up from 0

struct PointerEvent {
	int pointer = kMousePointer;
	Vec2 position{0}; // pixels of the screen, y from the bottom
	Vec2 delta{0};    // since the last event of this pointer
	Vec2 pressPosition{0};
	Vec2 scroll{0};
	Obj over;           // the element or collider under the pointer
	Obj pressed;        // what took the press
	Obj dragged;        // what is being dragged
	Vec3 worldPoint{0}; // where a collider was hit
	bool dragging = false;
};

// The topmost element at a point that takes touches, colliders in the world included; none while a press there would
// only be the rest of a double click.
Obj HitTest(Vec2 position);
// Only elements of canvases, all of them, the topmost first.
std::vector<Obj> HitTestInterface(Vec2 position);

// Whether that pointer is over the interface; colliders don't count.
bool IsPointerOverInterface(int pointer = kMousePointer);

void NoteWorldClick(int pointer, Vec2 position);

// Who clicks two or three times at one place may mean one deed: whether a press there goes on with the last click, and
// whether the click that is being answered did.
bool RepeatsClick(int pointer, Vec2 position);
bool IsRepeatedClick();

// Pixels that a press may move before it is a drag.
void SetDragThreshold(int pixels);

// How a point of the screen finds what lies in the world. The nearest hit of all finders is taken.
struct WorldHit {
	Obj object;
	Vec3 point{0};
	float distance = 0;
};
using WorldFinder = bool (*)(Vec2 position, WorldHit &hit);
void AddWorldFinder(WorldFinder finder);

} // namespace engine
