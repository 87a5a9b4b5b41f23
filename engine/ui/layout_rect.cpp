#include "engine/ui/layout_rect.h"

#include <charconv>

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/ui/interface.h"

namespace engine {

// --- The rectangle and its parent's.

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

// "20", "25%" or "25%+8".
struct Distance {
	float fraction = 0, units = 0;
	bool given = false;
};

Distance Read(std::string_view text)
{
	Distance distance;
	if(text.empty())
		return distance;
	distance.given = true;
	const char *at = text.data(), *end = at + text.size();
	float number = 0;
	auto next = [&] {
		if(at != end && *at == '+')
			at++;
		std::from_chars_result result = std::from_chars(at, end, number);
		bool read = result.ec == std::errc();
		at = read ? result.ptr : end;
		return read;
	};
	bool valid = next();
	if(valid && at != end && *at == '%') {
		distance.fraction = number / 100;
		at++;
		number = 0;
		valid = at == end || next();
	}
	distance.units = number;
	if(!valid || at != end)
		LogError("'" + std::string(text) + "' is no length of a layout");
	return distance;
}

struct Axis {
	float anchorMin = 0, anchorMax = 1, size = 0, position = 0;
};

// One axis: `low` and `high` are the edges, `offset` moves an element that hangs on the middle.
Axis ReadAxis(std::string_view low, std::string_view high, std::string_view length, std::string_view offset, float pivot)
{
	Distance from = Read(low), to = Read(high), size = Read(length), shift = Read(offset);
	Axis axis;
	if(!size.given || size.fraction != 0) {
		// Stretched. A size in percent leaves the rest to the side that is not named.
		axis.anchorMin = from.fraction;
		axis.anchorMax = 1 - to.fraction;
		if(size.given && from.given)
			axis.anchorMax = from.fraction + size.fraction;
		else if(size.given && to.given)
			axis.anchorMin = 1 - to.fraction - size.fraction;
		else if(size.given) {
			axis.anchorMin = 0.5f - size.fraction / 2;
			axis.anchorMax = 0.5f + size.fraction / 2;
		}
		float start = from.units, end = -to.units;
		if(size.given && from.given)
			end = start + size.units;
		else if(size.given && to.given)
			start = end - size.units;
		else if(size.given)
			end = size.units / 2, start = -end;
		axis.size = end - start;
		axis.position = start + axis.size * pivot + shift.units;
		return axis;
	}
	axis.size = size.units;
	if(from.given) {
		axis.anchorMin = axis.anchorMax = from.fraction;
		axis.position = from.units + size.units * pivot;
	} else if(to.given) {
		axis.anchorMin = axis.anchorMax = 1 - to.fraction;
		axis.position = -to.units - size.units * (1 - pivot);
	} else {
		axis.anchorMin = axis.anchorMax = 0.5f + shift.fraction;
		axis.position = shift.units + size.units * (pivot - 0.5f);
	}
	return axis;
}

} // namespace

bool LayoutEdges::Take(std::string_view name, std::string_view value)
{
	const std::pair<std::string_view, std::string_view LayoutEdges::*> names[] = {
	        {"left", &LayoutEdges::left}, {"right", &LayoutEdges::right},   {"top", &LayoutEdges::top},
	        {"w", &LayoutEdges::w},       {"bottom", &LayoutEdges::bottom}, {"h", &LayoutEdges::h},
	        {"x", &LayoutEdges::x},       {"y", &LayoutEdges::y},           {"pivot", &LayoutEdges::pivot}};
	for(const auto &[known, member] : names)
		if(name == known) {
			this->*member = value;
			return true;
		}
	return false;
}

// An element that was described before, as one that comes from a shared card, keeps what is not
// mentioned: an axis without any attribute stays, and a size holds until another one is given.
void LayoutRect::SetEdges(const LayoutEdges &edges)
{
	Vec2 anchored = GetAnchoredPosition(), pivotBefore = m_Pivot;
	if(size_t comma = edges.pivot.find_first_of(", "); comma != edges.pivot.npos)
		m_Pivot = {Read(edges.pivot.substr(0, comma)).units, Read(edges.pivot.substr(comma + 1)).units};

	auto setAxis = [&](int axis, std::string_view low, std::string_view high, std::string_view length, std::string_view offset) {
		bool silent = low.empty() && high.empty() && length.empty() && offset.empty();
		bool keepsSize = m_Described && length.empty() && (low.empty() || high.empty()) && m_AnchorMin[axis] == m_AnchorMax[axis];
		if(silent && m_Described) {
			anchored[axis] += (m_Pivot[axis] - pivotBefore[axis]) * m_SizeDelta[axis];
			return;
		}
		std::string kept = keepsSize ? std::to_string(m_SizeDelta[axis]) : "";
		Axis read = ReadAxis(low, high, keepsSize ? kept : length, offset, m_Pivot[axis]);
		m_AnchorMin[axis] = read.anchorMin;
		m_AnchorMax[axis] = read.anchorMax;
		m_SizeDelta[axis] = read.size;
		anchored[axis] = read.position;
	};
	setAxis(0, edges.left, edges.right, edges.w, edges.x);
	setAxis(1, edges.bottom, edges.top, edges.h, edges.y);
	m_Described = true;
	m_AnchorPoint = FindAnchorPoint();
	Place(anchored);
	Arrange(true);
}

COMPONENT(LayoutRect)

} // namespace engine
