/*
 * Runs the match: Init wires cells and units to the present state, then StartTurn and EndTurn pass
 * play round the players. Listeners fetch the state at the time of the event, so SetState changes
 * what a click means without wiring anew. The destruction of a unit can end the game at once,
 * outside that round.
 */
#include "modes/fortress/framework/cell_grid.h"

#include "modes/fortress/framework/unit_generators.h"

using Hexmarch::CellGrid;
COMPONENT(CellGrid, PlayersParent)

namespace Hexmarch {

void CellGridState::OnStateEnter() { _cellGrid.UnMarkCells(); }

// --- Setting up

void CellGrid::Init()
{
	LevelLoading();
	Initialize();
	LevelLoadingDone();
	GameStarted();
	StartTurn();
}

void CellGrid::Initialize()
{
	GameFinished = false;
	// Set before the cells and units are wired, since their listeners call State() without asking
	// whether there is one.
	SetState<CellGridStateBlockInput>();
	Players = OnChildren<Player>(*PlayersParent, "Invalid object in Players Parent game object");
	CurrentPlayerNumber = std::numeric_limits<int>::max();
	for(const Handle<Player> &player : Players)
		CurrentPlayerNumber = std::min(CurrentPlayerNumber, player->PlayerNumber);
	for(const Handle<Cell> &cell : OnChildren<Cell>(GetObject(), "Invalid object in cells parent game object"))
		AddCell(*cell);
	// Only now is the list complete; a cell keeps what its first search finds.
	for(Cell *cell : Cells)
		cell->GetNeighbours(Cells);

	const Handle<IUnitGenerator> generator = Get<IUnitGenerator>();
	if(!generator)
		return LogError("No IUnitGenerator script attached to cell grid");
	for(const Handle<Unit> &unit : generator->SpawnUnits(Cells))
		AddUnit(*unit);
}

void CellGrid::AddCell(Cell &cell)
{
	Cells.push_back(&cell);
	cell.CellHighlighted += [this](Cell &sender) { State()->OnCellSelected(sender); };
	cell.CellDehighlighted += [this](Cell &sender) { State()->OnCellDeselected(sender); };
	cell.CellClickedUp += [this](Cell &sender) { State()->OnCellClickedUp(sender); };
	cell.CellClicked += [this](Cell &sender) {
		// Clicks alone pass this gate; highlighting and release reach the state regardless.
		if(TakesClicks())
			State()->OnCellClicked(sender);
	};
}

void CellGrid::AddUnit(Unit &unit, Cell &cell)
{
	IUnitGenerator::SpawnUnit(unit, cell);
	AddUnit(unit);
}

void CellGrid::AddUnit(Unit &unit)
{
	Units.push_back(&unit);
	unit.UnitDestroyed += [this](const AttackEventArgs &attack) { OnUnitDestroyed(*attack.Defender); };
	unit.UnitClicked += [this](Unit &sender) {
		if(TakesClicks())
			State()->OnUnitClicked(sender);
	};
	UnitAdded(unit);
}

void CellGrid::UnMarkCells() const
{
	for(Cell *cell : Cells)
		cell->UnMark();
}

// --- Turns

Handle<Player> CellGrid::CurrentPlayer() const
{
	for(const Handle<Player> &player : Players)
		if(player->PlayerNumber == CurrentPlayerNumber)
			return player;
	return nullptr;
}

void CellGrid::StartTurn()
{
	for(const Handle<Unit> &unit : Units)
		if(unit->PlayerNumber == CurrentPlayerNumber)
			unit->OnTurnStart();
	CurrentPlayer()->Play(*this);
}

void CellGrid::EndTurn()
{
	SetState<CellGridStateBlockInput>();
	if(HasOneSideLeft())
		return;
	auto isCurrent = [this](const Handle<Unit> &unit) { return unit->PlayerNumber == CurrentPlayerNumber; };
	for(const Handle<Unit> &unit : Units)
		if(isCurrent(unit))
			unit->OnTurnEnd();
	// Player numbers must run from 0 without gaps: of three, 2 is followed by (2 + 1) % 3 = 0.
	// isCurrent reads the changed number each time, and the last one asked is the player whose
	// turn is ending.
	for(size_t asked = 0; asked < Players.size(); asked++) {
		CurrentPlayerNumber = (CurrentPlayerNumber + 1) % int(Players.size());
		if(std::ranges::any_of(Units, isCurrent)) {
			TurnEnded();
			return StartTurn();
		}
	}
}

// Neither OnTurnStart, OnTurnEnd nor TurnEnded is called here.
void CellGrid::RefreshTurn(const Unit &unit)
{
	CurrentPlayerNumber = unit.PlayerNumber;
	CurrentPlayer()->Play(*this);
}

bool CellGrid::HasOneSideLeft() const
{
	auto isWithFirst = [this](const Handle<Unit> &unit) { return unit->PlayerNumber == Units.front()->PlayerNumber; };
	// An empty board has no side left, so it does not count as won.
	return !Units.empty() && std::ranges::all_of(Units, isWithFirst);
}

void CellGrid::OnUnitDestroyed(Unit &unit)
{
	// Taken out first, or the fallen unit would still count as a side.
	std::erase_if(Units, [&](const Handle<Unit> &listed) { return listed.get() == &unit; });
	if(!HasOneSideLeft())
		return;
	SetState<CellGridStateBlockInput>();
	GameFinished = true;
	GameEnded();
}

} // namespace Hexmarch
