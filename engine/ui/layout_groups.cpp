/*
 * Sizes and places the children of rows, columns and grids, and fits elements to what they hold.
 * Enabled groups and fitters enter one list, which a system of the layout phase sorts by depth and
 * runs through again while Interface's change count still moves. Wanted sizes are read from the
 * inside out, and results are written through LayoutRect, whose changes feed that same count.
 * ArrangeNow does this at once for one branch, walking the tree instead of the list.
 */
#include "engine/ui/layout_groups.h"

#include "engine/core/world.h"
#include "engine/ui/graphic.h"
#include "engine/ui/interface.h"

namespace engine {
namespace {

std::vector<Handle<Component>> s_Active; // groups and fitters

void ArrangeOne(Component &component)
{
	if(auto *group = dynamic_cast<LayoutGroup *>(&component))
		group->Arrange();
	else if(auto *fitter = dynamic_cast<SizeFitter *>(&component))
		fitter->Arrange();
}

int Depth(const Object *object)
{
	int depth = 0;
	while((object = object->GetParent()))
		depth++;
	return depth;
}

unsigned s_SeenChanges = 0;

// Inner ones first: outer ones need their sizes. What those then give back, as the width at which
// a text is wrapped, takes another round. An unchanged group writes the values that are there already.
template<class Round>
void ArrangeUntilSettled(Round arrange)
{
	// A bound, so that two elements which keep changing each other cannot hold up the frame. A
	// round that takes the count from 10 to 12 is followed by another; one that leaves it at 12 is
	// the last.
	constexpr int kMostRounds = 4;
	unsigned before = 0;
	for(int round = 0; round < kMostRounds && (round == 0 || Interface::Get().CountChanges() != before); round++) {
		before = Interface::Get().CountChanges();
		arrange();
	}
}

void ArrangeActive()
{
	// Empty handles must go first, as the loop below dereferences each one.
	std::erase(s_Active, nullptr);
	static std::vector<std::pair<int, Component *>> order;
	order.clear();
	// Depth is negated so that an ascending sort puts the deepest first: depths 1, 3, 2 run as -3,
	// -2, -1. Equal depths keep the order in which they were enabled.
	for(const Handle<Component> &component : s_Active)
		order.push_back({-Depth(&component->GetObject()), component.get()});
	std::stable_sort(order.begin(), order.end(), [](const auto &a, const auto &b) { return a.first < b.first; });
	for(const auto &[depth, component] : order)
		ArrangeOne(*component);
}

void ArrangeAll()
{
	if(Interface::Get().CountChanges() == s_SeenChanges)
		return;
	ArrangeUntilSettled(&ArrangeActive);
	// Taken after the rounds, so that what they wrote themselves does not start another pass in
	// the next frame.
	s_SeenChanges = Interface::Get().CountChanges();
}

const System s_Arrange(Phase::Layout, 0, &ArrangeAll, nullptr, [] { s_Active.clear(); });

// What an element wants to be: by its own word, as a group, by its text or picture, else as it is.
Vec2 WantedSize(const Object &object)
{
	// Each axis falls back on the present size: a wish of (0, 40) on a 100 x 30 element gives
	// (100, 40).
	Vec2 size = object.Layout()->GetSize();
	if(Handle<LayoutElement> element = object.Get<LayoutElement>()) {
		Vec2 own = element->GetSize();
		return {own.x > 0 ? own.x : size.x, own.y > 0 ? own.y : size.y};
	}
	return size;
}

Vec2 FittedSize(const Object &object)
{
	if(Handle<LayoutGroup> group = object.Get<LayoutGroup>())
		return group->GetPreferredSize();
	if(Handle<Graphic> graphic = object.Get<Graphic>())
		return graphic->GetPreferredSize();
	return object.Layout()->GetSize();
}

// Puts a child's upper left corner at a point counted from the group's own, right and down.
void PlaceChild(LayoutRect &child, Vec2 corner, Vec2 size)
{
	// Anchors come first: with both on one point the size delta is the size itself, and the
	// position counts from the parent's upper left corner.
	child.SetAnchors({0, 1}, {0, 1});
	if(child.GetSizeDelta() != size)
		child.SetSizeDelta(size);
	// From the corner to the pivot, with y turned upwards: corner (10, 20), size (100, 40) and a
	// middle pivot give (60, -40).
	Vec2 position = Vec2(corner.x, -corner.y) + size * (child.GetPivot() - Vec2(0, 1));
	if(child.GetAnchoredPosition() != position)
		child.SetAnchoredPosition(position);
}

} // namespace

void LayoutElement::SetSize(Vec2 wanted)
{
	size = wanted;
	// Raises the count that ArrangeAll compares; without it the new wish would go unnoticed.
	Interface::Get().LookChanged();
}

void LayoutGroup::OnEnabled()
{
	s_Active.push_back(this);
	Interface::Get().StructureChanged();
}
void LayoutGroup::OnDisabled() { std::erase(s_Active, this); }

std::vector<LayoutRect *> LayoutGroup::Members() const
{
	std::vector<LayoutRect *> members;
	for(int i = 0; i < GetObject().ChildCount(); i++) {
		Object *child = GetObject().GetChild(i);
		if(!child || child->IsDestroyed() || !child->IsActiveSelf() || !child->Layout())
			continue;
		Handle<LayoutElement> element = child->Get<LayoutElement>();
		if(!element || !element->IsIgnored())
			members.push_back(child->Layout());
	}
	return members;
}

// --- Rows and columns.

Vec2 LineGroup::GetPreferredSize() const
{
	Vec2 size(0);
	std::vector<LayoutRect *> members = Members();
	for(const LayoutRect *member : members) {
		Vec2 wanted = WantedSize(member->GetObject());
		size[m_Axis] += wanted[m_Axis];
		size[1 - m_Axis] = std::max(size[1 - m_Axis], wanted[1 - m_Axis]);
	}
	// Three members have two gaps. The count is made signed before the subtraction, so an empty
	// group gets none rather than a wrapped number.
	size[m_Axis] += gap * float(std::max(int(members.size()) - 1, 0));
	return size + padding * 2.f;
}

void LineGroup::Arrange()
{
	std::vector<LayoutRect *> members = Members();
	// Also keeps the division by the member count below from meeting zero.
	if(members.empty())
		return;
	Vec2 room = GetObject().Layout()->GetSize() - padding * 2.f;
	Vec2 wanted = GetPreferredSize() - padding * 2.f;
	// Negative when the members need more than there is; stretching then shrinks them. With 300 of
	// room, 240 wanted and three members, each gains 20, or without stretching a row aligned at
	// 0.5 starts at 30.
	float spare = room[m_Axis] - wanted[m_Axis];
	float more = stretch ? spare / float(members.size()) : 0;
	Vec2 start(align.x, 1 - align.y); // counted down from the top
	float at = stretch ? 0 : spare * start[m_Axis];
	for(LayoutRect *member : members) {
		Vec2 size = stretch ? WantedSize(member->GetObject()) : member->GetSize();
		if(!stretch)
			size[m_Axis] = WantedSize(member->GetObject())[m_Axis];
		size[m_Axis] += more;
		if(fill)
			size[1 - m_Axis] = room[1 - m_Axis];
		Vec2 corner = padding;
		corner[m_Axis] += at;
		corner[1 - m_Axis] += (room[1 - m_Axis] - size[1 - m_Axis]) * start[1 - m_Axis];
		PlaceChild(*member, corner, size);
		at += size[m_Axis] + gap;
	}
}

// --- Grid.

int GridGroup::Columns(int count) const
{
	if(columns > 0)
		return columns;
	// The last column has no gap after it, so one is added to the room: width 320, cells of 100
	// and gaps of 10 give 330 / 110 = 3. The small addition keeps a rounding error from losing a
	// column, and the lower limit of 1 keeps the result fit as a divisor.
	float room = GetObject().Layout()->GetWidth() - padding.x * 2 + gap.x;
	return std::clamp(int(room / (cell.x + gap.x) + 0.001f), 1, std::max(count, 1));
}

Vec2 GridGroup::GetPreferredSize() const
{
	// Rows round up: 7 members in 3 columns take (7 + 2) / 3 = 3.
	int count = int(Members().size()), across = std::min(Columns(count), count),
	    rows = (count + Columns(count) - 1) / Columns(count);
	Vec2 cells(across, rows);
	return glm::max(cells * (cell + gap) - gap, Vec2(0)) + padding * 2.f;
}

void GridGroup::Arrange()
{
	std::vector<LayoutRect *> members = Members();
	int across = Columns(int(members.size()));
	Vec2 spare = GetObject().Layout()->GetSize() - GetPreferredSize();
	// At least one row, so that an empty group does not divide by zero.
	const Vec2 cells(across, std::max((int(members.size()) + across - 1) / across, 1));
	const Vec2 growth = stretch ? glm::max(spare, Vec2(0)) : Vec2(0), size = cell + growth / cells;
	// What the cells took as growth is no longer there to align; a shortage stays in and shifts
	// the start.
	Vec2 start = padding + (spare - growth) * Vec2(align.x, 1 - align.y);
	for(int i = 0; i < int(members.size()); i++)
		PlaceChild(*members[size_t(i)], start + Vec2(i % across, i / across) * (size + gap), size);
}

// --- Fitter.

void SizeFitter::OnEnabled()
{
	s_Active.push_back(this);
	Interface::Get().StructureChanged();
}
void SizeFitter::OnDisabled() { std::erase(s_Active, this); }

void SizeFitter::Arrange()
{
	LayoutRect &layout = *GetObject().Layout();
	// Across first: the height of a text depends on it.
	for(int axis = 0; axis < 2; axis++) {
		if(!(axis == 0 ? across : down))
			continue;
		// Read anew for each axis, since the pass across may have changed both.
		Vec2 size = layout.GetSize(), position = layout.GetAnchoredPosition();
		float grown = FittedSize(GetObject())[axis] - size[axis];
		if(grown == 0)
			continue;
		size[axis] += grown;
		// The edge that it hangs on stays, or the pivot if the layout gave it one.
		bool hangs = layout.GetPivot()[axis] == 0.5f && layout.GetAnchorMin()[axis] == layout.GetAnchorMax()[axis];
		// The pivot is in the middle, so growth spreads to both sides. Growing by 40 on the left
		// anchor (0) moves it by 20 and the left edge stays; on the right anchor (1) it moves by
		// -20.
		if(hangs)
			position[axis] += (0.5f - layout.GetAnchorMin()[axis]) * grown;
		layout.SetSize(size);
		layout.SetAnchoredPosition(position);
	}
}

namespace {

void ArrangeBranch(Object &element)
{
	// Children before the element's own components, so that a group meets sizes already settled
	// below it.
	for(int i = 0; i < element.ChildCount(); i++)
		if(Object *child = element.GetChild(i))
			ArrangeBranch(*child);
	for(Component *component : element.Components())
		if(!component->IsDestroyed() && component->IsEnabled())
			ArrangeOne(*component);
}

} // namespace

void ArrangeNow(Object &element)
{
	ArrangeUntilSettled([&] { ArrangeBranch(element); });
}

COMPONENT(LayoutElement, ignore, size)
RECORD(LayoutGroup, padding, align)
RECORD_EXTENDS(LineGroup, LayoutGroup, gap, fill, stretch)
COMPONENT_EXTENDS(HorizontalGroup, LineGroup)
COMPONENT_EXTENDS(VerticalGroup, LineGroup)
COMPONENT_EXTENDS(GridGroup, LayoutGroup, cell, gap, columns, stretch)
COMPONENT(SizeFitter, across, down)

} // namespace engine
