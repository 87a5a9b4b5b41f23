#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/data/format.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"

namespace engine {

void RecyclingList::OnCreated()
{
	ScrollRect::OnCreated();
	SetCell(cell);
	if(!Get<Mask>())
		GetObject().Add<Mask>();
}

void RecyclingList::SetCell(Obj original)
{
	cell = original;
	if(cell)
		cell->SetActive(false);
}

// The filler may destroy a cell that it gives up; one that is left serves another row later.
void RecyclingList::Fill(Obj shown, int row)
{
	for(const Handle<Control> &control : shown->GetAllBelow<Control>(true))
		control->RemoveAllListeners();
	if(!fill.empty())
		CallHandlers(fill, GetObject(), CellOfRow{shown, row});
	else if(m_Filler)
		Guarded("a list's filler", [&] { m_Filler(shown, row); });
	if(row >= 0 || !shown)
		return;
	shown->SetActive(false);
	shown->SetName("Spare");
	shown->SetAsLastSibling();
	m_Spare.push_back(shown);
}

void RecyclingList::ClearCells()
{
	std::map<int, Obj> cells = std::move(m_Cells);
	m_Cells.clear();
	m_FilledSize = Vec2(0);
	for(auto &[row, shown] : cells)
		if(shown)
			Fill(shown, -1);
}

Obj RecyclingList::GetCell(int row) const
{
	auto found = m_Cells.find(row);
	return found == m_Cells.end() ? nullptr : found->second;
}

void RecyclingList::Refresh()
{
	for(auto &[row, shown] : std::map<int, Obj>(m_Cells))
		if(shown)
			Fill(shown, row);
}

// --- Where rows lie. The axis along which the list runs is "along", the other one "side".

// As it is seen: a list may show its cards smaller than others do.
Vec2 RecyclingList::CellSize() const { return cell->Layout()->GetSize() * Vec2(cell->GetLocalScale()); }

int RecyclingList::Lanes() const
{
	if(lanes > 0 || !cell)
		return std::max(lanes, 1);
	int side = down ? 0 : 1;
	float room = GetObject().Layout()->GetSize()[side] - 2 * padding[side] + gap[side];
	return std::max(1, int(room / (CellSize()[side] + gap[side])));
}

// Of the upper left corner, from the content's own.
Vec2 RecyclingList::CellPosition(int row) const
{
	Vec2 step = CellSize() + gap;
	int line = row / Lanes(), lane = row % Lanes();
	Vec2 place = down ? Vec2(lane, line) : Vec2(line, lane);
	return (padding + place * step) * Vec2(1, -1);
}

void RecyclingList::Refill(int firstRow)
{
	LayoutRect *element = GetContent();
	if(!element || !cell || !cell->Layout()) {
		LogError("the list '" + GetObject().GetPath() + "' lacks its Content or its cell");
		return;
	}
	ClearCells();
	m_FilledSize = GetObject().Layout()->GetSize();
	int along = down ? 1 : 0;
	Vec2 step = CellSize() + gap;
	float lines = std::ceil(float(count) / float(Lanes()));
	Vec2 size = m_FilledSize;
	size[along] = std::max(2 * padding[along] + lines * step[along] - gap[along], 0.f);
	element->SetAnchors({0, 1}, {0, 1});
	element->SetPivot({0, 1});
	element->SetSizeDelta(size);

	SetVelocity(Vec2(0));
	Vec2 start(0);
	if(count > 0)
		start[along] = -CellPosition(std::clamp(firstRow, 0, count - 1))[along] + padding[along] * (down ? -1.f : 1.f);
	element->SetAnchoredPosition(start);
	element->SetAnchoredPosition(start + Overshoot());
	Arrange();
}

// Another size of the view has room for other rows, and other cells if they are as wide as it.
void RecyclingList::OnLateStep()
{
	bool isFilled = m_FilledSize != Vec2(0);
	if(isFilled && GetObject().Layout()->GetSize() != m_FilledSize)
		Refill(m_Cells.empty() ? 0 : m_Cells.begin()->first);
	ScrollRect::OnLateStep();
}

void RecyclingList::Moved()
{
	Arrange();
	ScrollRect::Moved();
}

Obj RecyclingList::TakeCell()
{
	std::erase(m_Spare, nullptr);
	if(m_Spare.empty())
		return Clone(cell, &GetContent()->GetObject());
	Obj spare = m_Spare.back();
	m_Spare.pop_back();
	return spare;
}

// Gives up the rows that have left the view and fills those that came into it.
void RecyclingList::Arrange()
{
	LayoutRect *element = GetContent();
	if(!element || !cell || !cell->Layout())
		return;
	int along = down ? 1 : 0;
	float step = CellSize()[along] + gap[along];
	float from = element->GetAnchoredPosition()[along] * (down ? 1.f : -1.f) - padding[along];
	float view = GetObject().Layout()->GetSize()[along];
	int first = std::max(0, FloorToInt(from / step)) * Lanes();
	int end = std::min(count, (FloorToInt((from + view) / step) + 1) * Lanes());

	std::vector<Obj> left;
	for(auto it = m_Cells.begin(); it != m_Cells.end();) {
		bool seen = it->first >= first && it->first < end && it->second;
		if(!seen && it->second)
			left.push_back(it->second);
		it = seen ? std::next(it) : m_Cells.erase(it);
	}
	for(const Obj &shown : left)
		Fill(shown, -1);

	for(int row = first; row < end; row++) {
		if(m_Cells.contains(row))
			continue;
		Obj shown = TakeCell();
		shown->SetSiblingIndex(row - first); // the rows in their order, then the spare cells
		LayoutRect &layout = *shown->Layout();
		layout.SetAnchors({0, 1}, {0, 1});
		layout.SetSizeDelta(cell->Layout()->GetSize()); // as wide as the view, if the cell is
		layout.SetAnchoredPosition(CellPosition(row) + (layout.GetPivot() - Vec2(0, 1)) * CellSize());
		shown->SetName(Format(row, "000"));
		shown->SetActive(true);
		m_Cells[row] = shown;
		Fill(shown, row);
	}
}

COMPONENT_EXTENDS(RecyclingList, ScrollRect, cell, fill, count, lanes, gap, padding)

} // namespace engine
