#pragma once
// A computer player for any board whose sides take turns: each of its units attacks what is in reach, or closes in.
// The fortress map gives its turns to single units and has a player of its own.

#include "modes/fortress/framework/cell_grid.h"

namespace Hexmarch {

class NaiveAiPlayer : public Player {
public:
	void Play(CellGrid &cellGrid) override;

private:
	Routine PlayUnits();
	Routine PlayUnit(Handle<Unit> unit);
	Routine CloseIn(Handle<Unit> unit);
	std::vector<Unit *> TargetsOf(const Unit &unit, const Cell &from) const;
	CellList FiringPositions(const Unit &unit) const;
	bool TryMove(Unit &unit, Cell &cell) const;

	Handle<CellGrid> _cellGrid;
};

} // namespace Hexmarch
