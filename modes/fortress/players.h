#pragma once
// The sides of the fortress map, and the state of the board in which a unit acts. Player and computer act alike:
// they choose an action and click a cell.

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

// Plays one unit's turn from the map as it stands; it keeps no plan.
class CustomAiPlayer : public Player {
public:
	enum class AI_Action {
		Charge,
		Approach,
		Aggressive,
		Defence,
		Containment,
		Trcikery,
		Assassin,
		All_In,
		Crawl,
		Preemptive,
		Intercept,
		Total,
		Feint
	};
	enum class Step { Move, MainGun, MainGunNear, Torpedo, AirStrike, Fighters };

	void Play(CellGrid &cellGrid) override;
	// The water nearest to the acting unit that lies within that range of the target.
	static MyOtherHexagon *GetMovePoint_Water(MyOtherHexagon *moveTarget, int range);

private:
	Routine PlayTurn(Handle<Fortress_Object> unit);
	Routine _Play_Guns(int actionPoints);
	Routine _Play_Fleet(AI_Type type);
	Routine PlaySteps(std::vector<Step> steps, Handle<Fortress_Object> target, MyOtherHexagon *moveTarget);

	RoutineHandle m_Turn;
};

} // namespace Hexmarch
