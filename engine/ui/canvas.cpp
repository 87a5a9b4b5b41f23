/*
 * Scales an outermost canvas to the screen and tells the interface when something changes that
 * bears on what it collects. Attaching gives a canvas the components it works with, enabling joins
 * it to the interface and fits it, and disabling takes it out again. A nested canvas leaves its
 * size and scale alone. Groups, masks and receivers do no work of their own here: they hold
 * settings and report changes.
 */
#include "engine/ui/canvas.h"

#include <utility>

#include "engine/draw/device.h"
#include "engine/ui/interface.h"

namespace engine {

LayoutRect &Canvas::Layout() const { return *GetObject().Layout(); }

void Canvas::SetOrder(int value)
{
	if(value != std::exchange(order, value))
		Interface::Get().StructureChanged();
}

bool Canvas::IsNested() const
{
	// The search starts at the parent, so that a canvas isn't taken for its own outer one.
	const Object *parent = GetObject().GetParent();
	return parent && parent->GetAbove<Canvas>();
}

// A screen wider than 16:9 shows more to the sides, a narrower one more above and below.
float Canvas::GetMatch() const
{
	constexpr float kWideScreen = 1.7777778f;
	return GetScreen().Aspect() > kWideScreen ? 1 : 0;
}

void Canvas::Fit()
{
	if(IsNested())
		return;
	Vec2 screen(GetScreen().width, GetScreen().height);
	Vec2 scales = screen / reference;
	// The match is 0 or 1, so one of the two powers is 1 and the other is the plain scale. With
	// the reference 1280 x 720, a screen of 2560 x 1080 is wide: the scale is 1080 / 720 = 1.5 and
	// the canvas becomes about 1707 x 720 units.
	float scale = std::pow(scales.x, 1 - GetMatch()) * std::pow(scales.y, GetMatch());
	LayoutRect &layout = Layout();
	GetObject().SetLocalScale(Vec3(scale));
	// The pivot goes to its own share of the screen, so that the rectangle covers it from corner
	// to corner whatever the pivot is.
	GetObject().SetPosition({screen * layout.GetPivot(), 0});
	layout.SetSizeDelta(screen / scale);
}

void Canvas::OnAttached()
{
	if(!GetObject().Get<LayoutRect>())
		GetObject().Add<LayoutRect>();
	if(!GetObject().Get<TouchReceiver>())
		GetObject().Add<TouchReceiver>();
	if(GetObject().Layout())
		Fit();
}

void Canvas::OnEnabled()
{
	Interface::Get().Join(*this);
	Fit();
}

void Canvas::OnDisabled() { Interface::Get().Leave(*this); }

// --- Groups, masks and receivers only change what the interface collects.

void CanvasGroup::SetAlpha(float value)
{
	if(value != std::exchange(alpha, value))
		Interface::Get().StructureChanged();
}

void CanvasGroup::SetInteractable(bool value)
{
	if(value != std::exchange(interactable, value))
		Interface::Get().StructureChanged();
}

void CanvasGroup::SetReceivesTouches(bool value)
{
	if(value != std::exchange(touches, value))
		Interface::Get().StructureChanged();
}

void CanvasGroup::SetIgnoresParents(bool value)
{
	if(value != std::exchange(ignoreParents, value))
		Interface::Get().StructureChanged();
}

// Which field was written isn't known here, so this reports a change without comparing.
void CanvasGroup::OnFieldWritten() { Interface::Get().StructureChanged(); }
void CanvasGroup::OnEnabled() { Interface::Get().StructureChanged(); }
void CanvasGroup::OnDisabled() { Interface::Get().StructureChanged(); }
void Mask::OnEnabled() { Interface::Get().StructureChanged(); }
void Mask::OnDisabled() { Interface::Get().StructureChanged(); }
void TouchReceiver::OnEnabled() { Interface::Get().StructureChanged(); }
void TouchReceiver::OnDisabled() { Interface::Get().StructureChanged(); }

COMPONENT(Canvas, order, reference)
COMPONENT(CanvasGroup, alpha, interactable, touches, ignoreParents)
COMPONENT(Mask)
COMPONENT(TouchReceiver)

} // namespace engine
