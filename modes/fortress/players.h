#pragma once
// The state of the board in which a unit acts, and the sides that need nothing more: the player's and the neutral one.

#include "modes/fortress/map_objects.h"

namespace Hexmarch {

// Marks what the chosen action reaches and turns the next click into that action. Without a unit, fleets are deployed.
class CellGridStateUnitSelected : public CellGridState {
public:
	CellGridStateUnitSelected(CellGrid &cellGrid, Handle<Fortress_Object> unit) : CellGridState(cellGrid), _unit(unit) {}
	void OnStateEnter() override;
	void OnStateExit() override;
	void OnUnitClicked(Unit &unit) override { OnCellClicked(*unit.Cell); }
	void OnCellClicked(Cell &cell) override;
	void OnCellSelected(Cell &) override {}
	void OnCellDeselected(Cell &) override {}

private:
	void MarkTargets(TurnActionType action);
	bool Reaches(TurnActionType action, const Fortress_Object &enemy) const;
	bool Act(Cell &cell);

	Handle<Fortress_Object> _unit;
	CellList _pathsInRange;
	std::vector<Handle<Unit>> _unitsInRange;
};

class HumanPlayer : public Player {
public:
	void Play(CellGrid &cellGrid) override;
};

// Owns what can be hired, and passes.
class NeutralPlayer : public Player {
public:
	void Play(CellGrid &cellGrid) override;
};

} // namespace Hexmarch
