#include "modes/fortress/framework/unit_generators.h"

#include "modes/fortress/framework/cell_grid.h"

using Hexmarch::CustomUnitGenerator, Hexmarch::RandomUnitGenerator;
COMPONENT(CustomUnitGenerator, UnitsParent)
COMPONENT(RandomUnitGenerator, UnitsParent, UnitTemplate, NumberOfPlayers, UnitsPerPlayer)

namespace Hexmarch {

void IUnitGenerator::SpawnUnit(Unit &unit, Cell &cell)
{
	unit.Occupy(cell);
	unit.GetObject().SetPosition(cell.Position());
	unit.Initialize();
}

std::vector<Handle<Unit>> CustomUnitGenerator::SpawnUnits(const CellList &cells)
{
	const std::vector<Handle<Unit>> units = OnChildren<Unit>(*UnitsParent, "Invalid object in Units Parent game object");
	for(const Handle<Unit> &unit : units) {
		auto distance = [&](const Cell *cell) { return glm::distance(cell->Position(), unit->Position()); };
		SpawnUnit(*unit, *std::ranges::min(cells, {}, distance));
	}
	return units;
}

std::vector<Handle<Unit>> RandomUnitGenerator::SpawnUnits(const CellList &cells)
{
	CellList free = Shuffled(cells);
	std::erase_if(free, [](const Cell *cell) { return cell->IsTaken; });
	std::vector<Handle<Unit>> units;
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
