#include "engine/ui/scroll.h"

#include "engine/core/world.h"

namespace engine {
namespace {

constexpr float kDeceleration = 0.135f; // what is left of the speed after a second of drifting
constexpr float kSlowest = 1;           // units a second: below this it rests
constexpr float kSpringTime = 0.1f;     // for most of the way back from beyond an end
constexpr float kWheelStep = 80;        // units a notch
constexpr float kWheelTime = 0.07f;     // for most of that way

// The further it is pulled past its end, the less it gives.
float RubberBand(float past, float view)
{
	return (1 - 1 / (std::abs(past) * 0.55f / std::max(view, 1.f) + 1)) * view * Sign(past);
}

} // namespace

LayoutRect *ScrollRect::GetContent() const
{
	if(!content)
		content = GetObject().TryFind("Content");
	return content ? content->Layout() : nullptr;
}

void ScrollRect::SetContent(LayoutRect *element) { content = element ? &element->GetObject() : nullptr; }

void ScrollRect::SetDirections(bool sideways, bool upright)
{
	across = sideways;
	down = upright;
}

void ScrollRect::OnCreated()
{
	// Drags need something to land on where the content leaves gaps.
	if(!Get<Graphic>())
		GetObject().Add<Image>()->SetColor({1, 1, 1, 0});
	if(const LayoutRect *element = GetContent())
		m_Told = element->GetAnchoredPosition();
}

Rect ScrollRect::ContentArea() const
{
	const LayoutRect &element = *GetContent();
	Vec2 scale = element.GetObject().GetLocalScale(), place = GetObject().ToLocal(element.GetObject().GetPosition());
	return {place.x + element.GetRect().x * scale.x, place.y + element.GetRect().y * scale.y, element.GetWidth() * scale.x,
	        element.GetHeight() * scale.y};
}

// Zero while the content covers the view, or rests at its beginning when it is smaller.
Vec2 ScrollRect::Overshoot(Vec2 shift) const
{
	if(!GetContent())
		return Vec2(0);
	Rect view = GetObject().Layout()->GetRect(), area = ContentArea();
	Vec2 low = area.Min() + shift, high = area.Max() + shift, back(0);
	// From the left.
	if(low.x > view.x || area.width < view.width)
		back.x = view.x - low.x;
	else if(high.x < view.Max().x)
		back.x = view.Max().x - high.x;
	// From the top.
	if(high.y < view.Max().y || area.height < view.height)
		back.y = view.Max().y - high.y;
	else if(low.y > view.y)
		back.y = view.y - low.y;
	return back * Directions();
}

ScrollRect &ScrollRect::FindMover(Vec2 way)
{
	int axis = std::abs(way.x) > std::abs(way.y) ? 0 : 1;
	for(Handle<ScrollRect> view = this; view;) {
		bool moves = view->IsActive() && view->Directions()[axis] > 0 && view->GetContent();
		if(moves && view->ContentArea().Size()[axis] > view->GetObject().Layout()->GetSize()[axis])
			return *view;
		Object *parent = view->GetObject().GetParent();
		view = parent ? parent->GetAbove<ScrollRect>() : nullptr;
	}
	return *this;
}

void ScrollRect::SetVelocity(Vec2 velocity)
{
	m_Velocity = velocity;
	m_Rolling = Vec2(0);
}

void ScrollRect::MoveContent(Vec2 position)
{
	LayoutRect *element = GetContent();
	if(!element || position == element->GetAnchoredPosition())
		return;
	element->SetAnchoredPosition(position);
	Moved();
}

void ScrollRect::Moved()
{
	if(const LayoutRect *element = GetContent())
		m_Told = element->GetAnchoredPosition();
	m_Listeners.Run(change, *this, {});
}

Vec2 ScrollRect::GetNormalisedPosition() const
{
	if(!GetContent())
		return Vec2(0);
	Rect view = GetObject().Layout()->GetRect(), area = ContentArea();
	Vec2 hidden = area.Size() - view.Size(), position = (view.Min() - area.Min()) / glm::max(hidden, Vec2(0.001f));
	// With nothing to scroll it shows its beginning.
	return {hidden.x > 0 ? position.x : 0, hidden.y > 0 ? position.y : 1};
}

void ScrollRect::SetNormalisedPosition(Vec2 position)
{
	LayoutRect *element = GetContent();
	if(!element)
		return;
	Vec2 hidden = glm::max(element->GetSize() - GetObject().Layout()->GetSize(), Vec2(0));
	SetVelocity(Vec2(0));
	MoveContent(element->GetAnchoredPosition() + (GetNormalisedPosition() - position) * hidden * Directions());
}

// --- With a finger on it.

void ScrollRect::OnPointerPress(PointerEvent &) { SetVelocity(Vec2(0)); }

void ScrollRect::OnBeginDrag(PointerEvent &event)
{
	LayoutRect *element = GetContent();
	if(!element || m_Dragged)
		return;
	m_Dragged = true;
	m_Finger = event.pointer;
	m_DragStart = GetObject().Layout()->FromScreen(event.pressPosition);
	m_ContentStart = m_Last = element->GetAnchoredPosition();
}

void ScrollRect::OnDrag(PointerEvent &event)
{
	LayoutRect *element = GetContent();
	if(!IsDraggedBy(event) || !element)
		return;
	Vec2 way = (GetObject().Layout()->FromScreen(event.position) - m_DragStart) * Directions();
	Vec2 target = m_ContentStart + way;
	Vec2 past = Overshoot(target - element->GetAnchoredPosition());
	Vec2 view = GetObject().Layout()->GetSize();
	target += past;
	if(elastic)
		target -= Vec2(past.x != 0 ? RubberBand(past.x, view.x) : 0, past.y != 0 ? RubberBand(past.y, view.y) : 0);
	MoveContent(target);
}

void ScrollRect::OnEndDrag(PointerEvent &event)
{
	if(!IsDraggedBy(event))
		return;
	m_Dragged = false;
	Released();
}

void ScrollRect::OnScroll(PointerEvent &event)
{
	if(!GetContent())
		return;
	// Most wheels turn one way only: up is to the left in a view that runs sideways.
	Vec2 way = down ? -event.scroll : Vec2(event.scroll.y - event.scroll.x, 0);
	m_Velocity = Vec2(0);
	m_Rolling += way * kWheelStep * Directions();
}

// What the wheel has asked for comes in a few frames, so that the eye can follow.
void ScrollRect::Roll(float seconds)
{
	Vec2 way = glm::length(m_Rolling) < 1 ? m_Rolling : m_Rolling * (1 - std::exp(-seconds / kWheelTime));
	Vec2 back = Overshoot(way);
	m_Rolling = back == Vec2(0) ? m_Rolling - way : Vec2(0);
	MoveContent(GetContent()->GetAnchoredPosition() + way + back);
}

// --- On its own.

void ScrollRect::OnDisabled()
{
	m_Dragged = false;
	SetVelocity(Vec2(0));
}

void ScrollRect::OnLateStep()
{
	LayoutRect *element = GetContent();
	float seconds = World::Get().Clock.RealDelta();
	if(!element || seconds <= 0)
		return;
	if(element->GetAnchoredPosition() != m_Told)
		Moved();
	if(!m_Dragged) {
		m_Rolling != Vec2(0) ? Roll(seconds) : Settle(seconds);
		return;
	}
	Vec2 speed = (element->GetAnchoredPosition() - m_Last) / seconds;
	m_Velocity = Lerp(m_Velocity, speed, seconds * 10);
	m_Last = element->GetAnchoredPosition();
}

void ScrollRect::Settle(float seconds)
{
	LayoutRect *element = GetContent();
	Vec2 back = Overshoot(), position = element->GetAnchoredPosition();
	for(int axis = 0; axis < 2; axis++) {
		if(back[axis] != 0) {
			m_Velocity[axis] = 0;
			// The last bit at once, so that it comes to rest exactly at its end.
			bool near = std::abs(back[axis]) < 0.5f || !elastic;
			position[axis] += near ? back[axis] : back[axis] * (1 - std::exp(-seconds / kSpringTime * 2));
		} else if(m_Velocity[axis] != 0) {
			m_Velocity[axis] *= inertia ? std::pow(kDeceleration, seconds) : 0;
			if(std::abs(m_Velocity[axis]) < kSlowest)
				m_Velocity[axis] = 0;
			position[axis] += m_Velocity[axis] * seconds;
		}
	}
	MoveContent(position);
}

// --- Pages.

// Those that are not hidden.
std::vector<Obj> ScrollSnap::Pages() const
{
	LayoutRect *element = GetContent();
	std::vector<Obj> pages = element ? element->GetObject().Children() : std::vector<Obj>();
	std::erase_if(pages, [](const Obj &page) { return !page->IsActiveSelf(); });
	return pages;
}

// The content's place at which a page lies in the middle of the view.
Vec2 ScrollSnap::PagePosition(int page) const
{
	LayoutRect *element = GetContent();
	std::vector<Obj> pages = Pages();
	if(pages.empty())
		return element->GetAnchoredPosition();
	const LayoutRect &shown = *pages[size_t(std::clamp(page, 0, int(pages.size()) - 1))]->Layout();
	Vec2 middle = GetObject().ToLocal(shown.GetObject().ToWorld({shown.GetRect().Center(), 0}));
	return element->GetAnchoredPosition() + (GetObject().Layout()->GetRect().Center() - middle) * Directions();
}

void ScrollSnap::SetPage(int page, bool atOnce)
{
	page = std::clamp(page, 0, std::max(0, PageCount() - 1));
	bool changed = page != m_Page;
	m_Page = page;
	if(atOnce && GetContent())
		MoveContent(PagePosition(page));
	if(changed)
		Moved();
}

// A flick turns one page; a slow drag goes to the nearest.
void ScrollSnap::Released()
{
	constexpr float kFlick = 400; // units a second
	if(!GetContent())
		return;
	Vec2 moved = m_Velocity * Directions() * Vec2(1, -1);
	float speed = std::abs(moved.x) > std::abs(moved.y) ? moved.x : moved.y;
	int target = m_Page;
	if(std::abs(speed) > kFlick) {
		target -= int(Sign(speed));
	} else {
		float nearest = 1e30f;
		for(int page = 0; page < PageCount(); page++) {
			float distance = glm::length(PagePosition(page) - GetContent()->GetAnchoredPosition());
			if(distance < nearest) {
				nearest = distance;
				target = page;
			}
		}
	}
	m_Velocity = Vec2(0);
	SetPage(target);
}

// A notch turns a page.
void ScrollSnap::OnScroll(PointerEvent &event)
{
	float notches = event.scroll.y != 0 ? event.scroll.y : -event.scroll.x;
	SetPage(m_Page - int(Sign(notches)));
}

void ScrollSnap::Settle(float seconds)
{
	if(PageCount() == 0)
		return;
	Vec2 position = GetContent()->GetAnchoredPosition(), target = PagePosition(m_Page);
	bool near = glm::length(target - position) < 0.5f;
	MoveContent(near ? target : position + (target - position) * (1 - std::exp(-seconds / kSpringTime)));
}

COMPONENT(ScrollRect, content, across, down, elastic, inertia, change)
COMPONENT_EXTENDS(ScrollSnap, ScrollRect)

} // namespace engine
