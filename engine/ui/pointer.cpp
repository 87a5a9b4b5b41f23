#include "engine/ui/pointer.h"

#include <map>
#include <optional>

#include "engine/core/type.h"
#include "engine/core/world.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "engine/ui/scroll.h"

namespace engine {
namespace {

constexpr double kDoubleClick = 0.35; // seconds
constexpr float kFingerSlip = 0.3f;   // inches between two taps at one place
// Likewise where things lie close together, in pixels and inches.
constexpr float kSteadyMouse = 10, kSteadyFinger = 0.15f;

int s_DragThreshold = 10;

// They are added before `main`.
std::vector<WorldFinder> &Finders()
{
	static std::vector<WorldFinder> finders;
	return finders;
}

struct Pointer {
	PointerEvent event;
	Obj hovered; // what got the last enter
	bool held = false;
	bool overInterface = false;
	bool lifted = false;  // a finger that has left the screen in this frame
	bool ignored = false; // its press counts for nothing, unless it becomes a drag
};
std::map<int, Pointer> s_Pointers;

struct LastClick {
	Obj object;       // what took it; none at the sea and the like
	std::string path; // its own, since lists make their rows anew
	Vec2 position{0};
	float slip = 0; // pixels
	double age = kDoubleClick;
	double rest = kDoubleClick; // since the player has clicked on there, be it in vain
};
LastClick s_LastClick;
bool s_IsRepeated = false; // the last press went on with it

// --- Who gets an event.

bool Takes(const Object &object, PointerKind kind)
{
	for(const Component *component : object.Components())
		if(!component->IsDestroyed() && component->IsActive() && component->GetType().pointerEvents >> int(kind) & 1)
			return true;
	return false;
}

// The nearest one at or above that has something for such an event.
Obj FindTaker(Object *object, PointerKind kind)
{
	while(object && !Takes(*object, kind))
		object = object->GetParent();
	return object;
}

// A scrolled view leaves to the one around it what it cannot do itself.
Obj FindMoved(Object *object, PointerKind kind, Vec2 way)
{
	Obj taker = FindTaker(object, kind);
	Handle<ScrollRect> view = taker ? taker->Get<ScrollRect>() : nullptr;
	return view ? view->FindMover(way).GetHost() : taker;
}

Obj FindPressed(Object *object)
{
	while(object && !Takes(*object, PointerKind::Press) && !Takes(*object, PointerKind::Click))
		object = object->GetParent();
	return object;
}

using Callback = void (Component::*)(PointerEvent &);
constexpr Callback kCallbacks[] = {&Component::OnPointerEnter,   &Component::OnPointerLeave, &Component::OnPointerPress,
                                   &Component::OnPointerRelease, &Component::OnPointerClick, &Component::OnBeginDrag,
                                   &Component::OnDrag,           &Component::OnEndDrag,      &Component::OnDrop,
                                   &Component::OnScroll};

void Send(Obj object, PointerKind kind, PointerEvent &event)
{
	if(!object)
		return;
	std::vector<Handle<Component>> components;
	for(Component *component : object->Components())
		if(!component->IsDestroyed() && component->IsActive() && component->GetType().pointerEvents >> int(kind) & 1)
			components.push_back(component);
	Callback callback = kCallbacks[int(kind)];
	for(const Handle<Component> &handle : components)
		if(Component *component = handle)
			Guarded(component->GetType().name.c_str(), [&] { (component->*callback)(event); });
}

// --- What lies under the pointer.

WorldHit FindInWorld(Vec2 position)
{
	WorldHit nearest;
	for(WorldFinder finder : Finders()) {
		WorldHit hit;
		if(finder(position, hit) && (!nearest.object || hit.distance < nearest.distance))
			nearest = hit;
	}
	return nearest;
}

Obj FindOver(Vec2 position, PointerEvent &event, bool &overInterface)
{
	std::vector<Obj> elements = HitTestInterface(position);
	overInterface = !elements.empty();
	// What is dragged follows the pointer: the elements beneath it are meant.
	if(event.dragging && event.dragged)
		std::erase_if(elements, [&](const Obj &element) { return element->IsBelow(event.dragged); });
	if(!elements.empty())
		return elements.front();
	if(overInterface)
		return nullptr;
	const WorldHit hit = FindInWorld(position);
	event.worldPoint = hit.point;
	return hit.object;
}

// What a press there would be for, and what it would be for if that were gone, and so on.
std::vector<Obj> FindAllPressed(Vec2 position)
{
	std::vector<Obj> all = HitTestInterface(position);
	all.push_back(FindInWorld(position).object);
	for(Obj &object : all)
		object = FindPressed(object);
	return all;
}

void RememberClick(const Obj &object, int pointer, Vec2 position)
{
	const float slip = pointer == kMousePointer ? float(s_DragThreshold) : GetScreen().dpi * kFingerSlip;
	s_LastClick = {object, object ? object->GetPath() : "", position, slip, 0, 0};
}

bool WasClicked(const Obj &object) { return object && (object == s_LastClick.object || object->GetPath() == s_LastClick.path); }

// It is meant for what lay there at first, not for what the first click has brought to light.
bool IsRestOfDoubleClick(Vec2 position)
{
	if(s_LastClick.age >= kDoubleClick || glm::distance(position, s_LastClick.position) > s_LastClick.slip)
		return false;
	const std::vector<Obj> here = FindAllPressed(position), there = FindAllPressed(s_LastClick.position);
	const Obj pressed = here.front();
	if(!pressed || pressed->GetPath() == s_LastClick.path)
		return false;
	if(s_LastClick.path.empty()) // only what covers that very place is new
		return pressed == there.front();
	// Neighbours of what was clicked are meant, but not what has taken its place or come over it.
	return !WasClicked(there.front()) || std::ranges::any_of(here, WasClicked);
}

// From an element up to, and without, the nearest one that holds the other too.
std::vector<Obj> WayUp(Obj from, Obj other)
{
	std::vector<Obj> way;
	for(Obj object = from; object && !(other && other->IsBelow(object)); object = object->GetParent())
		way.push_back(object);
	return way;
}

// Both ways are known before anybody is told, who might destroy what lies on them.
void Hover(Pointer &pointer, Obj over)
{
	if(over == pointer.hovered)
		return;
	const std::vector<Obj> left = WayUp(pointer.hovered, over), entered = WayUp(over, pointer.hovered);
	pointer.hovered = over;
	for(const Obj &object : left)
		Send(object, PointerKind::Leave, pointer.event);
	for(const Obj &object : entered)
		Send(object, PointerKind::Enter, pointer.event);
}

void Look(Pointer &pointer)
{
	pointer.event.over = FindOver(pointer.event.position, pointer.event, pointer.overInterface);
	Hover(pointer, pointer.event.over);
}

void Press(Pointer &pointer)
{
	PointerEvent &event = pointer.event;
	pointer.held = true;
	event.pressPosition = event.position;
	event.dragging = false;
	event.dragged = nullptr;
	event.pressed = event.over;
	// A finger stops lists that drift, whatever in them is touched.
	for(Obj object = event.over; object; object = object->GetParent())
		if(Handle<ScrollRect> view = object->Get<ScrollRect>())
			view->SetVelocity(Vec2(0));
	s_IsRepeated = RepeatsClick(event.pointer, event.position);
	pointer.ignored = IsRestOfDoubleClick(event.position);
	if(!pointer.ignored)
		Send(FindTaker(event.over, PointerKind::Press), PointerKind::Press, event);
}

// A drag begins before anything at the new place is entered: however far the first move
// goes, whoever is entered there learns what is being dragged.
void BeginDrag(Pointer &pointer)
{
	PointerEvent &event = pointer.event;
	if(!pointer.held || event.dragging || glm::length(event.position - event.pressPosition) < float(s_DragThreshold))
		return;
	event.dragged = FindMoved(event.pressed, PointerKind::Drag, event.position - event.pressPosition);
	if(!event.dragged)
		return;
	event.dragging = true;
	// What one finger drags no other can take; what that one does is no tap either.
	for(const auto &[id, other] : s_Pointers)
		if(&other != &pointer && other.event.dragged == event.dragged)
			event.dragged = nullptr;
	if(std::exchange(pointer.ignored, false))
		Send(FindTaker(event.pressed, PointerKind::Press), PointerKind::Press, event);
	// The button on which a list is dragged comes up again.
	if(Obj pressed = FindTaker(event.pressed, PointerKind::Release); pressed != event.dragged) {
		Send(pressed, PointerKind::Release, event);
		event.pressed = nullptr;
	}
	Send(event.dragged, PointerKind::BeginDrag, event);
}

void Move(Pointer &pointer, Vec2 position)
{
	PointerEvent &event = pointer.event;
	event.delta = position - event.position;
	event.position = position;
	BeginDrag(pointer);
	Look(pointer);
	if(event.dragging && event.delta != Vec2(0))
		Send(event.dragged, PointerKind::Drag, event);
}

void Release(Pointer &pointer)
{
	PointerEvent &event = pointer.event;
	if(!pointer.held)
		return;
	pointer.held = false;
	if(s_IsRepeated)
		s_LastClick.rest = 0;
	Obj pressed = std::exchange(pointer.ignored, false) ? nullptr : event.pressed;
	Send(FindTaker(pressed, PointerKind::Release), PointerKind::Release, event);
	Obj clicked = FindTaker(pressed, PointerKind::Click);
	if(!event.dragging && clicked && FindTaker(event.over, PointerKind::Click) == clicked) {
		RememberClick(FindPressed(pressed), event.pointer, event.position);
		Send(clicked, PointerKind::Click, event);
	}
	if(event.dragged) {
		Send(FindTaker(event.over, PointerKind::Drop), PointerKind::Drop, event);
		Send(event.dragged, PointerKind::EndDrag, event);
	}
	event.dragging = false;
	event.dragged = event.pressed = nullptr;
}

// Nobody has let it go over anything: that was no tap.
void Lose(Pointer &pointer)
{
	pointer.event.over = nullptr;
	Release(pointer);
}

// --- The frame's events, in the order in which they came.

// Which pointer an event moves; none for keys and for the mouse's other buttons.
std::optional<int> PointerOf(const input::Event &event)
{
	switch(event.kind) {
	case input::Event::TouchPress:
	case input::Event::TouchMove:
	case input::Event::TouchRelease:
		return event.code;
	case input::Event::MousePress:
	case input::Event::MouseRelease:
		return event.code == 0 ? std::optional(kMousePointer) : std::nullopt;
	case input::Event::MouseMove:
	case input::Event::MouseWheel:
	case input::Event::MouseLost:
		return kMousePointer;
	default:
		return std::nullopt;
	}
}

void Handle(const input::Event &event)
{
	using Event = input::Event;
	std::optional<int> id = PointerOf(event);
	if(!id)
		return;
	Pointer &pointer = s_Pointers[*id];
	pointer.event.pointer = *id;
	if(event.kind == Event::MouseLost)
		return Lose(pointer);
	if(event.kind == Event::MouseWheel) {
		s_LastClick = {}; // what the wheel brings is meant
		pointer.event.scroll = event.position;
		Look(pointer);
		Send(FindMoved(pointer.event.over, PointerKind::Scroll, event.position), PointerKind::Scroll, pointer.event);
		pointer.event.scroll = Vec2(0);
		return;
	}
	if(event.kind == Event::TouchPress) {
		pointer.event.position = event.position;
		pointer.lifted = false; // back within the frame in which it left
	}
	const bool isPress = event.kind == Event::MousePress || event.kind == Event::TouchPress;
	if(isPress)
		Lose(pointer); // the window has missed that it was let go
	Move(pointer, event.position);
	if(isPress)
		Press(pointer);
	if(event.kind == Event::MouseRelease || event.kind == Event::TouchRelease)
		Release(pointer);
	if(event.kind == Event::TouchRelease) {
		Hover(pointer, nullptr);
		pointer.lifted = true;
	}
}

void DispatchPointers()
{
	// What is clicked while the picture stands still was aimed at the old one.
	const double passed = std::min(double(World::Get().Clock.RealDelta()), Clock::kLongestFrame);
	s_LastClick.age += passed;
	s_LastClick.rest += passed;
	// Until the end of its last frame a finger counts as over the interface that it tapped.
	std::erase_if(s_Pointers, [](const auto &entry) { return entry.second.lifted; });
	for(const input::Event &event : std::vector<input::Event>(input::EventsOfFrame()))
		Handle(event);
	// Elements come and go beneath a resting pointer.
	for(auto &[id, pointer] : s_Pointers)
		if(id == kMousePointer && !pointer.held)
			Look(pointer);
}

void ForgetPointers()
{
	s_Pointers.clear();
	s_LastClick = {};
	s_IsRepeated = false;
}

const System s_Dispatch(Phase::Input, -80, &DispatchPointers, nullptr, &ForgetPointers);

} // namespace

std::vector<Obj> HitTestInterface(Vec2 position)
{
	Interface &interface = Interface::Get();
	const std::vector<Interface::Element> &elements = interface.Elements();
	std::vector<Obj> hits;
	for(size_t i = elements.size(); i-- > 0;) {
		const Interface::Element &element = elements[i];
		Graphic &graphic = *element.graphic;
		if(element.touches && graphic.IsTouchable() && !graphic.IsDestroyed() &&
		   graphic.IsHit(graphic.Layout().FromScreen(position)) && interface.IsUnmasked(element, position))
			hits.push_back(&graphic.GetObject());
	}
	return hits;
}

Obj HitTest(Vec2 position)
{
	PointerEvent event;
	bool overInterface;
	return IsRestOfDoubleClick(position) ? nullptr : FindOver(position, event, overInterface);
}

bool IsPointerOverInterface(int pointer)
{
	auto found = s_Pointers.find(pointer);
	return found != s_Pointers.end() && found->second.overInterface;
}

void NoteWorldClick(int pointer, Vec2 position) { RememberClick(nullptr, pointer, position); }

bool RepeatsClick(int pointer, Vec2 position)
{
	const float slip = pointer == kMousePointer ? kSteadyMouse : GetScreen().dpi * kSteadyFinger;
	return s_LastClick.rest < kDoubleClick && glm::distance(position, s_LastClick.position) <= slip;
}

bool IsRepeatedClick() { return s_IsRepeated; }

void SetDragThreshold(int pixels) { s_DragThreshold = pixels; }
void AddWorldFinder(WorldFinder finder) { Finders().push_back(finder); }

} // namespace engine
