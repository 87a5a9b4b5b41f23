/*
 * Turns pointer events into pressed and hovered states, values and handler calls. Each control
 * shares one way of showing its state, which depends on its own flag and on the groups above it,
 * while the kinds of control add what a click or a drag means. Values are stored and shown before
 * the handlers run, so that these find the control up to date. The dropdown builds its list from
 * ordinary images, buttons and a scroll area when it opens, and destroys it when it closes.
 */
#include "engine/ui/controls.h"

#include "engine/ui/canvas.h"
#include "engine/ui/interface.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"

namespace engine {

// --- Control.

bool Control::IsInteractable() const
{
	if(!interactable)
		return false;
	// Walks up from group to group. One that ignores its parents still has its own say before the
	// walk ends, and disabled groups neither forbid nor end anything.
	for(Handle<CanvasGroup> group = GetObject().GetAbove<CanvasGroup>(); group;) {
		if(group->IsEnabled() && !group->IsInteractable())
			return false;
		if(group->IsEnabled() && group->IgnoresParents())
			break;
		Object *parent = group->GetObject().GetParent();
		group = parent ? parent->GetAbove<CanvasGroup>() : nullptr;
	}
	return true;
}

void Control::SetInteractable(bool value)
{
	interactable = value;
	// Uses the groups' last known answer; they are not walked again here.
	ShowState(m_AllowedByGroups);
}

// The element's own image shows the state, and its colour stays what the game made it.
void Control::ShowState(bool byGroups)
{
	m_AllowedByGroups = byGroups;
	constexpr Color kNormal{1, 1, 1, 1}, kPressed{0.78f, 0.78f, 0.78f, 1}, kDisabled{0.7f, 0.7f, 0.7f, 0.55f};
	bool off = !interactable || !byGroups;
	// The literal makes the whole expression a temporary string, which this reference keeps alive
	// until the method ends.
	const std::string &picture = off ? disabled : m_Pressed ? pressed : "";
	// A state with a picture of its own is not tinted as well. Disabled goes before pressed.
	Color tint = !picture.empty() ? kNormal : off ? kDisabled : m_Pressed ? kPressed : kNormal;
	Handle<Image> image = Get<Image>();
	if(image)
		image->SetStateSprite(picture.empty() ? nullptr : FindSprite(picture));
	// Plain fields are covers and margins for the finger, not things to be seen.
	const bool lit = m_Hovered && !off && !m_Pressed && image && !image->GetSprite()->IsPlain();
	Handle<Graphic> graphic = Get<Graphic>();
	// A changed state picture has already reported itself through SetStateSprite, so only tint and
	// light are compared.
	if(!graphic || (graphic->m_Tint == tint && graphic->m_Lit == lit))
		return;
	graphic->m_Tint = tint;
	graphic->m_Lit = lit;
	Interface::Get().LookChanged();
}

void Control::SetState(bool isPressed, bool isHovered)
{
	if(m_Pressed == isPressed && m_Hovered == isHovered)
		return;
	m_Pressed = isPressed;
	m_Hovered = isHovered;
	ShowState(m_AllowedByGroups);
}

// A copy of a pressed control is not pressed.
void Control::OnAttached() { m_Pressed = m_Hovered = false; }
void Control::OnDisabled() { SetState(false, false); }
// Only the mouse lights a control up, and not while it drags something. The pressed state stays as
// it was.
void Control::OnPointerEnter(PointerEvent &event) { SetState(m_Pressed, event.pointer == kMousePointer && !event.dragging); }
// Leaving ends the press too, and coming back doesn't restore it, since entering only keeps what
// is there.
void Control::OnPointerLeave(PointerEvent &) { SetState(false, false); }
void Control::OnPointerPress(PointerEvent &) { SetState(IsInteractable(), m_Hovered); }
void Control::OnPointerRelease(PointerEvent &) { SetState(false, m_Hovered); }

// --- Button.

void Button::Click() { Run(click, {}); }

void Button::OnPointerClick(PointerEvent &)
{
	if(IsInteractable())
		Click();
}

// --- Toggle.

void Toggle::OnCreated() { ShowMark(); }

void Toggle::ShowMark()
{
	if(mark)
		mark->SetActive(on);
}

void Toggle::SetOn(bool value)
{
	if(value == on)
		return;
	on = value;
	ShowMark();
	Run(change, on);
}

void Toggle::OnPointerClick(PointerEvent &)
{
	if(IsInteractable())
		SetOn(!on);
}

// --- Slider.

void Slider::OnCreated() { ShowValue(); }

void Slider::SetValue(float wanted)
{
	// While the limits are changed one after the other, max may lie below min, which clamp doesn't
	// allow. Then min wins: with min 5 and max 3 the value becomes 5.
	wanted = std::clamp(wanted, min, std::max(min, max));
	if(whole)
		wanted = float(RoundToInt(wanted));
	// Compared after clamping and rounding, so pulling on beyond an end calls no listeners.
	if(wanted == value)
		return;
	value = wanted;
	ShowValue();
	Run(change, value);
}

void Slider::SetMin(float limit)
{
	min = limit;
	// This does nothing when the value still fits. The fraction has changed all the same, so
	// ShowValue has to follow.
	SetValue(value);
	ShowValue();
}

void Slider::SetMax(float limit)
{
	max = limit;
	SetValue(value);
	ShowValue();
}

void Slider::ShowValue()
{
	float fraction = GetFraction();
	int axis = vertical ? 1 : 0;
	if(bar) {
		// An image that isn't sliced is filled in part; a sliced one, or an element without an
		// image, is stretched by its far anchor instead.
		if(Handle<Image> image = bar->Get<Image>(); image && !image->GetSprite()->IsSliced())
			image->SetFill(fraction);
		else if(LayoutRect *layout = bar->Layout()) {
			Vec2 end = layout->GetAnchorMax();
			end[axis] = fraction;
			layout->SetAnchorMax(end);
		}
	}
	if(handle && handle->Layout()) {
		// Its middle lies at the value.
		LayoutRect &layout = *handle->Layout();
		Vec2 low = layout.GetAnchorMin(), high = layout.GetAnchorMax(), position = layout.GetAnchoredPosition();
		low[axis] = high[axis] = fraction;
		// Makes up for a pivot that isn't in the middle: with pivot 0 and a length of 20 the
		// position is -10, which brings the middle onto the anchor.
		position[axis] = (layout.GetPivot()[axis] - 0.5f) * layout.GetSize()[axis];
		layout.SetAnchors(low, high);
		layout.SetAnchoredPosition(position);
	}
}

// The handle's own parent is the track when there is one: it may be shorter than the slider.
void Slider::Follow(Vec2 position)
{
	LayoutRect *track = handle && handle->GetParent() ? handle->GetParent()->Layout() : GetObject().Layout();
	if(!track || !IsInteractable())
		return;
	int axis = vertical ? 1 : 0;
	Rect area = track->GetRect();
	// A track without length would divide by zero. On one of 200 units with values from 0 to 10, a
	// finger 50 units from the low end gives 2.5.
	if(area.Size()[axis] > 0)
		SetValue(Lerp(min, max, (track->FromScreen(position)[axis] - area.Min()[axis]) / area.Size()[axis]));
}

void Slider::OnPointerPress(PointerEvent &event)
{
	Control::OnPointerPress(event);
	// Cleared first, so that a press beside the handle, and the drag after it, follow the finger
	// itself.
	m_Grip = Vec2(0);
	// Taking the handle at its edge doesn't move it.
	if(handle && handle->Layout() && handle->Layout()->ContainsScreen(event.position))
		m_Grip = event.position - handle->Layout()->GetScreenRect().Center();
	else
		Follow(event.position);
}

void Slider::OnDrag(PointerEvent &event) { Follow(event.position - m_Grip); }

// --- Dropdown.

void Dropdown::OnCreated()
{
	Close(); // a copy of an open one: the rows' listeners are not copied
	ShowChoice();
}

void Dropdown::OnDisabled()
{
	Control::OnDisabled();
	Close();
}

void Dropdown::ShowChoice()
{
	if(caption)
		caption->SetText(value >= 0 && value < int(options.size()) ? options[size_t(value)] : "");
}

void Dropdown::SetValue(int index)
{
	// Without options the upper bound would be -1; it is raised to 0, so the value is 0 and the
	// caption stays empty.
	index = std::clamp(index, 0, std::max(0, int(options.size()) - 1));
	bool changed = index != value;
	value = index;
	ShowChoice();
	if(changed)
		Run(change, value);
}

namespace {
constexpr int kListOrder = 30000; // above everything
constexpr int kListRows = 6;      // more are scrolled
} // namespace

// The list hangs on the control, on a canvas of its own, and a field behind it closes it.
void Dropdown::Open()
{
	LayoutRect *own = GetObject().Layout();
	if(m_List || options.empty() || !own)
		return;
	int count = int(options.size());
	// With rows 40 high, 3 options give a view of 120 and 10 options one of 240, which shows 6 of
	// them.
	Vec2 row = own->GetSize(), view = row * Vec2(1, std::min(count, kListRows));
	m_List = NewObject("Dropdown List", &GetObject());
	m_List->Add<Canvas>()->SetOrder(kListOrder);
	Obj outside = NewObject("Outside", m_List);
	Handle<Image> field = outside->Add<Image>();
	// Invisible, but there to be touched: it catches the taps beside the list.
	field->SetColor({0, 0, 0, 0});
	field->Layout().SetSize(Vec2(10000));
	outside->Add<Button>()->AddListener({this, [this] { Close(); }});

	// The view's height is in units, the control's lower edge in pixels, hence the scale. At a
	// scale of 1.5 a view of 240 needs more than 360 pixels below.
	bool roomBelow = own->GetScreenRect().y > view.y * GetObject().GetScale().y;
	// From middle to middle: a row of 40 and a view of 240 lie (40 + 240) / 2 = 140 apart, so that
	// their edges touch.
	Vec2 place(0, (row.y + view.y) / 2 * (roomBelow ? -1.f : 1.f));
	AddFrame(place, view);
	Obj frame = NewObject("View", m_List);
	frame->Add<Image>()->SetColor({0.03f, 0.08f, 0.13f, 1});
	frame->Layout()->SetSize(view);
	frame->Layout()->SetAnchoredPosition(place);
	frame->Add<Mask>();
	Handle<ScrollRect> scroll = frame->Add<ScrollRect>();
	Obj rows = NewObject("Content", frame);
	rows->Add<LayoutRect>()->SetSize(row * Vec2(1, count));
	// Lines up the upper edges of content and view. For 10 rows of 40 in a view of 240 this is
	// -80: the content reaches 200 above its middle, to 120, where the view ends.
	rows->Layout()->SetAnchoredPosition({0, (view.y - row.y * float(count)) / 2});
	scroll->SetContent(rows->Layout());
	// Rows are placed from the content's middle, the first on top: with 10 rows of 40 they run
	// from 180 down to -180.
	for(int i = 0; i < count; i++)
		AddRow(*rows, i, {0, row.y * (float(count - 1) / 2 - float(i))});
	// 1 is the top and 0 the bottom, so option 3 of 10 gives 1 - 3 / 9. The lower bound of 1
	// avoids dividing by zero for a single option.
	scroll->SetNormalisedPosition({0, 1 - float(value) / float(std::max(count - 1, 1))});
}

// Around the list, with the control's own picture.
void Dropdown::AddFrame(Vec2 place, Vec2 view)
{
	constexpr float kBorder = 3;
	Handle<Image> frame = NewObject("Frame", m_List)->Add<Image>(), own = Get<Image>();
	if(own) {
		frame->SetSprite(own->GetSprite());
		frame->SetColor(own->GetColor());
	}
	// The border counts on both sides, so 3 units stick out all around the view.
	frame->Layout().SetSize(view + 2 * kBorder);
	frame->Layout().SetAnchoredPosition(place);
}

void Dropdown::AddRow(Object &rows, int index, Vec2 place)
{
	Obj row = NewObject("Item " + std::to_string(index), &rows);
	Handle<Image> image = row->Add<Image>();
	image->SetColor(index == value ? Color{0.16f, 0.36f, 0.52f, 1} : Color{0, 0, 0, 0});
	image->Layout().SetSize(GetObject().Layout()->GetSize());
	image->Layout().SetAnchoredPosition(place);
	row->Add<Button>()->AddListener({this, [this, index] {
		                                 // Closing comes first, so that listeners of the change
		                                 // find the dropdown closed.
		                                 Close();
		                                 SetValue(index);
	                                 }});
	// The rows take their lettering from the caption by copying it; without a caption they stay
	// blank.
	if(caption)
		Clone(&caption->GetObject(), row)->Get<Text>()->SetText(options[size_t(index)]);
}

void Dropdown::Close()
{
	Destroy(m_List);
	m_List = nullptr;
}

void Dropdown::OnPointerClick(PointerEvent &)
{
	if(IsInteractable())
		m_List ? Close() : Open();
}

RECORD(Control, interactable, pressed, disabled)
COMPONENT_EXTENDS(Button, Control, click)
COMPONENT_EXTENDS(Toggle, Control, on, mark, change)
COMPONENT_EXTENDS(Slider, Control, value, min, max, whole, vertical, bar, handle, change)
COMPONENT_EXTENDS(Dropdown, Control, value, options, caption, change)

} // namespace engine
