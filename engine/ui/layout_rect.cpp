#include "engine/ui/layout_rect.h"

#include <charconv>
#include <optional>

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/ui/interface.h"

namespace engine {

// --- The rectangle and its parent's.

Rect Rect::Overlap(const Rect &other) const
{
	Vec2 low = glm::max(Min(), other.Min()), high = glm::max(low, glm::min(Max(), other.Max()));
	return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// In the parent's own space. An element that hangs on no other one counts from its parent's origin.
Vec2 LayoutRect::FindAnchorPoint() const
{
	const Object *parent = GetObject().GetParent();
	const LayoutRect *layout = parent ? parent->Layout() : nullptr;
	if(!layout)
		return Vec2(0);
	Rect area = layout->GetRect();
	return area.Min() + area.Size() * (m_AnchorMin + (m_AnchorMax - m_AnchorMin) * m_Pivot);
}

Vec2 LayoutRect::GetAnchoredPosition() const
{
	Vec2 place = GetObject().GetLocalPosition();
	return place == m_Placed ? m_Anchored : place - m_AnchorPoint;
}

void LayoutRect::Place(Vec2 anchored)
{
	m_Anchored = anchored;
	m_Placed = m_AnchorPoint + anchored;
	GetObject().SetLocalPosition({m_Placed, GetObject().GetLocalPosition().z});
}

void LayoutRect::Arrange(bool reshaped)
{
	Vec2 anchored = GetAnchoredPosition();
	m_AnchorPoint = FindAnchorPoint();
	Place(anchored);

	const Object *parent = GetObject().GetParent();
	const LayoutRect *above = parent ? parent->Layout() : nullptr;
	Vec2 size = above ? above->m_Size * (m_AnchorMax - m_AnchorMin) + m_SizeDelta : m_SizeDelta;
	if(size == m_Size && !reshaped)
		return;
	m_Size = size;
	Interface::Get().LookChanged();
	for(int i = 0; i < GetObject().ChildCount(); i++)
		if(const Object *child = GetObject().GetChild(i))
			if(LayoutRect *layout = child->Layout())
				layout->Arrange();
}

bool LayoutRect::Holds(const Object *object)
{
	while(object && !object->Layout())
		object = object->GetParent();
	return object != nullptr;
}

unsigned LayoutRect::CountMoves() { return Object::s_LayoutMoves; }

void LayoutRect::OnAttached()
{
	GetObject().m_Layout = this;
	m_Parent = GetObject().GetParent();
	Arrange(true);
}

// A group above it may close the gap or make room.
void LayoutRect::OnEnabled() { Interface::Get().StructureChanged(); }
void LayoutRect::OnDisabled() { Interface::Get().StructureChanged(); }

// The object stays where it was put below its new parent; the anchored position follows.
void LayoutRect::OnParentChanged()
{
	Interface::Get().StructureChanged();
	Object *parent = GetObject().GetParent();
	if(parent == m_Parent)
		return;
	m_Parent = parent;
	m_AnchorPoint = FindAnchorPoint();
	m_Placed = GetObject().GetLocalPosition();
	m_Anchored = m_Placed - m_AnchorPoint;
	Arrange();
}

// --- Setting it.

void LayoutRect::SetAnchors(Vec2 min, Vec2 max)
{
	m_AnchorMin = min;
	m_AnchorMax = max;
	Arrange();
}

void LayoutRect::SetPivot(Vec2 pivot)
{
	if(pivot == m_Pivot)
		return;
	Vec2 anchored = GetAnchoredPosition();
	m_Pivot = pivot;
	m_AnchorPoint = FindAnchorPoint();
	Place(anchored);
	Arrange(true);
}

void LayoutRect::SetSizeDelta(Vec2 size)
{
	m_SizeDelta = size;
	Arrange();
}

void LayoutRect::SetAnchoredPosition(Vec2 position) { Place(position); }

void LayoutRect::SetOffsetMin(Vec2 offset)
{
	Vec2 change = offset - GetOffsetMin();
	Place(GetAnchoredPosition() + change * (Vec2(1) - m_Pivot));
	SetSizeDelta(m_SizeDelta - change);
}

void LayoutRect::SetOffsetMax(Vec2 offset)
{
	Vec2 change = offset - GetOffsetMax();
	Place(GetAnchoredPosition() + change * m_Pivot);
	SetSizeDelta(m_SizeDelta + change);
}

void LayoutRect::SetSize(Vec2 size) { SetSizeDelta(m_SizeDelta + size - m_Size); }

// --- On the screen.

Rect LayoutRect::GetScreenRect() const
{
	Rect own = GetRect();
	Vec2 low(1e30f), high(-1e30f);
	for(Vec2 corner : {own.Min(), Vec2(own.x, own.Max().y), own.Max(), Vec2(own.Max().x, own.y)}) {
		Vec2 point = GetObject().ToWorld({corner, 0});
		low = glm::min(low, point);
		high = glm::max(high, point);
	}
	return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Flat and without the general inverse: every pointer event asks this of every visible element.
Vec2 LayoutRect::FromScreen(Vec2 point) const
{
	const Mat4 &matrix = GetObject().GetMatrix();
	Vec2 x(matrix[0]), y(matrix[1]), way = point - Vec2(matrix[3]);
	float area = x.x * y.y - x.y * y.x;
	if(std::abs(area) < 1e-12f)
		return Vec2(1e30f); // scaled to nothing: no point lies inside
	return Vec2(way.x * y.y - way.y * y.x, way.y * x.x - way.x * x.y) / area;
}

// --- What a layout says.

namespace {

// A place or a length along one axis: a part of the parent's size, and units.
struct Length {
	float part = 0, units = 0;
	Length operator+(Length other) const { return {part + other.part, units + other.units}; }
	Length operator-(Length other) const { return {part - other.part, units - other.units}; }
	Length operator/(float number) const { return {part / number, units / number}; }
};

// "20", "25%" or "25%+8".
std::optional<Length> Read(std::string_view text)
{
	if(text.empty())
		return {};
	const char *at = text.data(), *end = at + text.size();
	auto next = [&](float &number) {
		at += at != end && *at == '+';
		int whole = 0; // most are, and those read faster
		auto [digits, fault] = std::from_chars(at, end, whole);
		if(fault == std::errc() && (digits == end || *digits == '%' || *digits == '+')) {
			number = float(whole);
			at = digits;
			return true;
		}
		auto [rest, error] = std::from_chars(at, end, number);
		bool isNumber = error == std::errc();
		at = isNumber ? rest : at;
		return isNumber;
	};
	Length length;
	bool valid = next(length.units);
	if(valid && at != end && *at == '%') {
		at++;
		length = {length.units / 100, 0};
		valid = at == end || next(length.units);
	}
	if(!valid || at != end)
		LogError("'" + std::string(text) + "' is no length of a layout");
	return length;
}

// Where an element begins and ends: an axis with a size hangs on the edge that is named, or on the middle.
std::pair<Length, Length> FindEnds(std::optional<Length> low, std::optional<Length> high, std::optional<Length> size)
{
	Length from = low.value_or(Length()), to = Length{1, 0} - high.value_or(Length());
	if(!size)
		return {from, to};
	if(low)
		return {from, from + *size};
	if(high)
		return {to - *size, to};
	Length middle{0.5f, 0};
	return {middle - *size / 2, middle + *size / 2};
}

} // namespace

// An element that was described before, as one that comes from a shared card, keeps what is not
// mentioned: an axis without any attribute stays, and a size holds until another one is given.
void LayoutRect::SetEdges(const LayoutEdges &edges)
{
	Vec2 anchored = GetAnchoredPosition(), pivotBefore = m_Pivot;
	if(size_t gap = edges.pivot.find_first_of(", "); gap != edges.pivot.npos)
		m_Pivot = {Read(edges.pivot.substr(0, gap)).value_or(Length()).units,
		           Read(edges.pivot.substr(gap + 1)).value_or(Length()).units};

	const std::string_view written[2][4] = {{edges.left, edges.right, edges.w, edges.x},
	                                        {edges.bottom, edges.top, edges.h, edges.y}};
	for(int axis = 0; axis < 2; axis++) {
		std::optional<Length> low = Read(written[axis][0]), high = Read(written[axis][1]), size = Read(written[axis][2]),
		                      shift = Read(written[axis][3]);
		if(m_Described && !low && !high && !size && !shift) {
			anchored[axis] += (m_Pivot[axis] - pivotBefore[axis]) * m_SizeDelta[axis];
			continue;
		}
		if(m_Described && !size && !(low && high) && m_AnchorMin[axis] == m_AnchorMax[axis])
			size = Length{0, m_SizeDelta[axis]};
		auto [from, to] = FindEnds(low, high, size);
		from = from + shift.value_or(Length());
		to = to + shift.value_or(Length());
		m_AnchorMin[axis] = from.part;
		m_AnchorMax[axis] = to.part;
		m_SizeDelta[axis] = to.units - from.units;
		anchored[axis] = from.units + m_SizeDelta[axis] * m_Pivot[axis];
	}
	m_Described = true;
	m_Anchored = anchored;
	m_Placed = GetObject().GetLocalPosition(); // counts as placed there: Arrange moves it
	Arrange(true);
}

COMPONENT(LayoutRect)

} // namespace engine
