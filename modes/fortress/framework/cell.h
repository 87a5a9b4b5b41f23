#pragma once
// The cells of a board. A cell is known by its place in the grid, holds at most one unit and passes the pointer's
// events on to whoever listens; a hexagon adds distances and its six neighbours.

#include <functional>

#include "core/game.h"

namespace Hexmarch {

class Cell;
class Unit;
using CellList = std::vector<Cell *>; // cells live as long as their board

template<class... Arguments>
class Event {
public:
	void operator+=(std::function<void(Arguments...)> listener) { m_Listeners.push_back(std::move(listener)); }
	void operator()(Arguments... arguments) const
	{
		for(const auto &listener : m_Listeners)
			listener(arguments...);
	}

private:
	std::vector<std::function<void(Arguments...)>> m_Listeners;
};

class Cell : public Component {
public:
	glm::ivec2 OffsetCoord{0}; // column and row
	bool IsTaken = false;
	float MovementCost = 1;
	Handle<Unit> CurrentUnit;
	Event<Cell &> CellClicked, CellClickedUp, CellHighlighted, CellDehighlighted;

	void OnPointerEnter(PointerEvent &) override { CellHighlighted(*this); }
	void OnPointerLeave(PointerEvent &) override { CellDehighlighted(*this); }
	void OnPointerRelease(PointerEvent &) override { CellClickedUp(*this); }
	void OnPointerClick(PointerEvent &) override { SelectCell(); }
	void SelectCell() { CellClicked(*this); }
	Vec3 Position() const { return GetObject().GetPosition(); }

	virtual int GetDistance(const Cell &other) const = 0;
	// Searched among those cells at the first call, and the same ever after.
	virtual const CellList &GetNeighbours(const CellList &cells) = 0;
	virtual Vec3 GetCellDimensions() const = 0;
	virtual void MarkAsReachable() = 0;
	virtual void MarkAsHighlighted() = 0;
	virtual void UnMark() = 0;
	// For building boards: another cell takes this one's place in the grid, but not what it has found out.
	virtual void CopyFields(Cell &newCell) const = 0;
};

CellList Shuffled(CellList cells);

// Flat-topped hexagons in columns, whose odd ones lie half a cell towards the higher rows (even_q) or the lower
// (odd_q); or pointed ones in rows, shifted in the same way.
enum class HexGridType { even_q, odd_q, even_r, odd_r };

class Hexagon : public Cell {
public:
	Hexmarch::HexGridType HexGridType = Hexmarch::HexGridType::odd_q;

	glm::ivec3 CubeCoord() const;
	glm::ivec2 CubeToOffsetCoords(glm::ivec3 cube) const;
	int GetDistance(const Cell &other) const final; // to another hexagon
	const CellList &GetNeighbours(const CellList &cells) final;
	void CopyFields(Cell &newCell) const final; // to another hexagon

private:
	bool LiesInRows() const { return HexGridType >= Hexmarch::HexGridType::even_r; }
	int Shift(int line) const; // of a column, or of a row

	CellList neighbours;
	bool m_KnowsNeighbours = false;
};

} // namespace Hexmarch
