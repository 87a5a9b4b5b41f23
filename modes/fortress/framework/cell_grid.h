#pragma once
// The board. It collects players, cells and units from its objects, hands the turn over, and gives every click to
// its present state, which decides what the click means.

#include "modes/fortress/framework/unit.h"

namespace Hexmarch {

class CellGrid;

// By itself it only redraws the cells under the pointer.
class CellGridState {
public:
	explicit CellGridState(CellGrid &cellGrid) : _cellGrid(cellGrid) {}
	virtual ~CellGridState() = default;
	virtual void OnUnitClicked(Unit &) {}
	virtual void OnCellClicked(Cell &) {}
	virtual void OnCellClickedUp(Cell &) {}
	virtual void OnCellSelected(Cell &cell) { cell.MarkAsHighlighted(); }
	virtual void OnCellDeselected(Cell &cell) { cell.UnMark(); }
	virtual void OnStateEnter();
	virtual void OnStateExit() {}

protected:
	CellGrid &_cellGrid;
};

class CellGridStateBlockInput : public CellGridState {
public:
	using CellGridState::CellGridState;
};

// A side of the board.
class Player : public Component {
public:
	int PlayerNumber = 0;
	virtual void Play(CellGrid &cellGrid) = 0; // its turn has begun
};

class CellGrid : public Component {
public:
	Obj PlayersParent;
	std::vector<Handle<Player>> Players;
	int CurrentPlayerNumber = 0;
	CellList Cells;
	std::vector<Handle<Unit>> Units;
	bool GameFinished = false;
	std::function<bool()> TakesClicks = [] { return true; }; // of the pointer; the computer's go straight to the state
	Event<> LevelLoading, LevelLoadingDone, GameStarted, GameEnded, TurnEnded;
	Event<Unit &> UnitAdded;

	void Init();
	Handle<Player> CurrentPlayer() const;
	void EndTurn();                     // the next player who has units
	void RefreshTurn(const Unit &unit); // that unit's player, where turns belong to single units
	void AddUnit(Unit &unit, Cell &cell);
	void UnMarkCells() const;

	// A state replaces itself from inside its own methods: this reference keeps it alive through the call.
	Ref<CellGridState> State() const { return _cellGridState; }
	template<class NewState, class... Arguments>
	void SetState(Arguments... arguments)
	{
		if(_cellGridState)
			State()->OnStateExit();
		_cellGridState = std::make_shared<NewState>(*this, arguments...);
		State()->OnStateEnter();
	}

private:
	void Initialize();
	void AddCell(Cell &cell);
	void AddUnit(Unit &unit);
	void OnUnitDestroyed(Unit &unit);
	void StartTurn();
	bool HasOneSideLeft() const;

	Ref<CellGridState> _cellGridState;
};

// That component of each child. A child without one is complained of, and passed over.
template<class T>
std::vector<Handle<T>> OnChildren(const Object &parent, const char *complaint)
{
	std::vector<Handle<T>> found;
	for(const Obj &child : parent.Children())
		if(const Handle<T> component = child->Get<T>())
			found.push_back(component);
		else
			LogError(complaint);
	return found;
}

} // namespace Hexmarch
