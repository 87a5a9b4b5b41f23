/*
 * Puts units on the cells of a board, either those that already lie under UnitsParent or fresh
 * copies of a template. Both generators end in SpawnUnit, which ties unit and cell together, moves
 * the object there and lets the unit take its totals.
 */
#include "modes/fortress/framework/unit_generators.h"

#include "modes/fortress/framework/cell_grid.h"

using Hexmarch::CustomUnitGenerator, Hexmarch::RandomUnitGenerator;
COMPONENT(CustomUnitGenerator, UnitsParent, CellsParent)
COMPONENT(RandomUnitGenerator, UnitsParent, UnitTemplate, NumberOfPlayers, UnitsPerPlayer)

namespace Hexmarch {

namespace {

Cell &NearestCell(const Unit &unit, const CellList &cells)
{
	// There must be at least one cell, as the minimum of an empty range is undefined.
	return *std::ranges::min(cells, {}, [&](const Cell *cell) { return glm::distance(cell->Position(), unit.Position()); });
}

} // namespace

void IUnitGenerator::SpawnUnit(Unit &unit, Cell &cell)
{
	unit.Occupy(cell);
	unit.GetObject().SetPosition(cell.Position());
	unit.Initialize();
}

std::vector<Handle<Unit>> CustomUnitGenerator::SpawnUnits(const CellList &cells)
{
	const std::vector<Handle<Unit>> units = OnChildren<Unit>(*UnitsParent, "Invalid object in Units Parent game object");
	for(const Handle<Unit> &unit : units)
		SpawnUnit(*unit, NearestCell(*unit, cells));
	return units;
}

void CustomUnitGenerator::SnapToGrid()
{
	CellList free;
	for(const Obj &child : CellsParent->Children())
		if(const Handle<Cell> cell = child->Get<Cell>(); cell && !cell->IsTaken)
			free.push_back(cell.get());
	for(const Obj &child : UnitsParent->Children())
		if(const Handle<Unit> unit = child->Get<Unit>(); unit && !free.empty()) {
			Cell &cell = NearestCell(*unit, free);
			child->SetPosition(cell.Position());
			// A cell is struck off once it is given out, so that the next unit gets another; units
			// left over stay where they are.
			std::erase(free, &cell);
		}
}

std::vector<Handle<Unit>> RandomUnitGenerator::SpawnUnits(const CellList &cells)
{
	CellList free = Shuffled(cells);
	std::erase_if(free, [](const Cell *cell) { return cell->IsTaken; });
	std::vector<Handle<Unit>> units;
	// The number of units made is also the index of the next free cell. With 2 players, 3 units
	// apiece and 4 free cells, player 0 gets 3 and player 1 gets 1.
	for(int player = 0; player < NumberOfPlayers; player++)
		for(int i = 0; i < UnitsPerPlayer && units.size() < free.size(); i++) {
			const Handle<Unit> unit = Clone(UnitTemplate, UnitsParent)->Get<Unit>();
			unit->PlayerNumber = player;
			SpawnUnit(*unit, *free[units.size()]);
			unit->GetObject().SetActive(true);
			units.push_back(unit);
		}
	return units;
}

} // namespace Hexmarch
