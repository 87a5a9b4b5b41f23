/*
 * Fits a scroll bar's handle to its view on each late step, and turns presses and drags into a
 * scroll position. Both directions use the same clamped handle length, so that handle and pointer
 * agree. A press sets the grip that the following drags subtract.
 */
#include <algorithm>

#include "engine/ui/scroll.h"

namespace engine {
namespace {
constexpr float kShortest = 0.08f; // of the track: a handle that can still be taken
} // namespace

float ScrollBar::Shown() const
{
	const LayoutRect *content = view ? view->GetContent() : nullptr;
	float length = content ? content->GetSize()[Axis()] : 0;
	// Without content nothing is hidden: the answer 1 switches the handle off.
	return length > 0 ? std::min(view->GetObject().Layout()->GetSize()[Axis()] / length, 1.f) : 1;
}

void ScrollBar::OnLateStep()
{
	if(!handle || !handle->Layout())
		return;
	float shown = Shown();
	bool scrolls = shown < 0.999f;
	handle->SetActive(scrolls);
	if(Handle<Graphic> track = Get<Graphic>(); track && track->IsEnabled() != scrolls)
		track->SetEnabled(scrolls);
	if(!scrolls)
		return;
	float length = std::max(shown, kShortest);
	// The handle travels only over what its length leaves free: length 0.25 at position 0.5 gives
	// 0.375 to 0.625.
	float from = Clamp01(view->GetNormalisedPosition()[Axis()]) * (1 - length);
	Vec2 low(0), high(1);
	low[Axis()] = from;
	high[Axis()] = from + length;
	handle->Layout()->SetAnchors(low, high);
}

void ScrollBar::Follow(Vec2 position)
{
	const LayoutRect &track = *GetObject().Layout();
	float length = std::max(Shown(), kShortest), room = track.GetSize()[Axis()] * (1 - length);
	if(!view || room <= 0)
		return;
	float from = track.FromScreen(position)[Axis()] - track.GetRect().Min()[Axis()] - track.GetSize()[Axis()] * length / 2;
	Vec2 place = view->GetNormalisedPosition();
	place[Axis()] = Clamp01(from / room);
	view->SetNormalisedPosition(place);
}

void ScrollBar::OnPointerPress(PointerEvent &event)
{
	// Pressing the handle keeps the distance to its centre, so it doesn't jump.
	m_Grip = Vec2(0);
	if(handle && handle->Layout()->ContainsScreen(event.position))
		m_Grip = event.position - handle->Layout()->GetScreenRect().Center();
	else
		Follow(event.position);
}

void ScrollBar::OnDrag(PointerEvent &event) { Follow(event.position - m_Grip); }

COMPONENT(ScrollBar, view, handle)

} // namespace engine
