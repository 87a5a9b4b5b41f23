#pragma once
// How a board comes by its units. It asks the generator on its own object once, when it is set up.

#include "modes/fortress/framework/unit.h"

namespace Hexmarch {

class IUnitGenerator : public Component {
public:
	Obj UnitsParent;

	virtual std::vector<Handle<Unit>> SpawnUnits(const CellList &cells) = 0;
	static void SpawnUnit(Unit &unit, Cell &cell);
};

// Takes the units that the map has, each to the cell nearest to it.
class CustomUnitGenerator : public IUnitGenerator {
public:
	Obj CellsParent;

	// For building maps: puts each unit on the nearest cell that is still free.
	void SnapToGrid();
	std::vector<Handle<Unit>> SpawnUnits(const CellList &cells) override;
};

// Gives each player copies of one unit, on free cells drawn by lot, for as long as there are any.
class RandomUnitGenerator : public IUnitGenerator {
public:
	Obj UnitTemplate;
	int NumberOfPlayers = 0, UnitsPerPlayer = 0;

	std::vector<Handle<Unit>> SpawnUnits(const CellList &cells) override;
};

} // namespace Hexmarch
