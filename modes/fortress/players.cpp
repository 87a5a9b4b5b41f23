/*
 * Turns clicks on the board into a unit's actions, and plays the turns of the human and neutral
 * sides. The human's turn starts in a waiting state, where a click on an own unit selects it.
 * Entering the selected state marks the cells and units that the turn's action reaches, and a
 * click is then checked against those marks. Act carries it out and says whether the state must be
 * entered again to refresh them.
 */
#include "modes/fortress/players.h"

#include "modes/fortress/manager_fortress.h"

using Hexmarch::HumanPlayer, Hexmarch::NeutralPlayer;
COMPONENT(HumanPlayer, PlayerNumber)
COMPONENT(NeutralPlayer, PlayerNumber)

namespace Hexmarch {
namespace {

using Action = TurnActionType;

class CellGridStateWaitingForInput : public CellGridState {
public:
	using CellGridState::CellGridState;
	void OnUnitClicked(Unit &unit) override
	{
		if(unit.PlayerNumber == _cellGrid.CurrentPlayerNumber)
			_cellGrid.SetState<CellGridStateUnitSelected>(MapUnit(&unit));
	}
};

} // namespace

// --- A unit acts

void CellGridStateUnitSelected::OnStateEnter()
{
	// Without a unit, as in deployment, there is nothing to mark.
	if(!_unit)
		return;
	CellGridState::OnStateEnter();
	_unit->OnUnitSelected();
	const Action action = Turn().ActionType;
	if(action == Action::Move)
		_pathsInRange = _unit->GetAvailableDestinations_Move(_cellGrid.Cells);
	else if(action == Action::MainGun)
		_pathsInRange = _unit->GetAvailableDestinations_MainGun(_cellGrid.Cells);
	for(Cell *cell : _pathsInRange)
		cell->MarkAsReachable();
	MarkTargets(action);
	// With no target marked and every neighbouring cell dearer than the points left, the unit is
	// shown as finished.
	auto isAffordable = [this](const Cell *cell) { return cell->MovementCost <= _unit->MovementPoints; };
	if(_unitsInRange.empty() && std::ranges::none_of(_unit->Cell->GetNeighbours(_cellGrid.Cells), isAffordable))
		_unit->SetState(UnitState::MarkedAsFinished);
}

void CellGridStateUnitSelected::MarkTargets(Action action)
{
	// Every unit is visited, not just the targets, so that markers and HireCheck from an earlier
	// action are cleared. A neutral unit in sight is shown as hireable at any distance, but can be
	// clicked only from the same or a neighbouring cell.
	for(const Handle<Unit> &listed : _cellGrid.Units) {
		Fortress_Object &other = *MapUnit(listed);
		const bool isSeen = other.IsSeenBy(_unit->PlayerNumber);
		const bool isOffered = action == Action::Cancel && other.PlayerNumber == kNeutral && isSeen;
		const bool isCovered = action == Action::Fighter && &other == _unit.get();
		const bool isTarget = isSeen && other.IsEnemyOf(*_unit) && Reaches(action, other);
		other.HireCheck = isOffered && Turn().IsPlayersTurn() && other.DistanceTo(*_unit) <= 1;
		other.SetTargetUI(isOffered ? "Hire" : isCovered ? "Ally" : isTarget ? "Enemy" : "");
		if(other.HireCheck || isCovered || isTarget)
			_unitsInRange.push_back(listed);
	}
}

bool CellGridStateUnitSelected::Reaches(Action action, const Fortress_Object &enemy) const
{
	const int distance = _unit->DistanceTo(enemy);
	// Distance matters only to moves and the main gun. Torpedo bombers need a target that is not
	// on land, dive bombers take any, and the remaining actions mark no enemy here.
	const bool isInRange = float(distance) <= _unit->MovementPoints || distance <= _unit->AttackRange;
	const bool isAfloat = !Hex(*enemy.Cell).IsLand();
	switch(action) {
	case Action::Move:
		return isInRange && isAfloat;
	case Action::MainGun:
		return isInRange && (enemy.Type() == MapUnitType::Fortress || enemy.Type() == MapUnitType::Fleet);
	case Action::TorpedoBomber:
		return isAfloat;
	default:
		return action == Action::DiveBomber;
	}
}

void CellGridStateUnitSelected::OnStateExit()
{
	if(_unit)
		_unit->OnUnitDeselected();
	// A target may have been destroyed since it was marked, leaving its handle empty.
	for(const Handle<Unit> &target : _unitsInRange)
		if(target)
			target->SetState(UnitState::Normal);
	_cellGrid.UnMarkCells();
}

void CellGridStateUnitSelected::OnCellClicked(Cell &cell)
{
	if(Turn().IsDeploying())
		Fortress().SetUnitSpawnPoint(cell);
	else if(_unit && Act(cell) && !_cellGrid.GameFinished)
		_cellGrid.SetState<CellGridStateUnitSelected>(_unit);
}

// True when the marks have to be drawn anew.
bool CellGridStateUnitSelected::Act(Cell &cell)
{
	const Action action = Turn().ActionType;
	// A unit counts as a target only if it was marked, so clicks on others do nothing, except in a
	// move to a reachable cell.
	Fortress_Object *target =
	        cell.CurrentUnit && std::ranges::count(_unitsInRange, cell.CurrentUnit) ? MapUnit(cell.CurrentUnit) : nullptr;
	if(action == Action::Move) {
		// A second click is ignored until the running move is finished and paid for.
		if(_unit->IsUnderWay() || (!target && !std::ranges::count(_pathsInRange, &cell)))
			return false;
		_unit->Move(cell, _unit->FindPath(_cellGrid.Cells, cell));
		return true;
	}
	if(action == Action::Torpedo) {
		if(_unit->PlayerNumber != 0) { // the player aims with the pointer held
			_unit->Attack_Ready_Torpedo(cell.Position());
			_unit->Attack_Ready_TorpedoShoot(1);
		}
		return false;
	}
	if(!target)
		return false;
	if(action == Action::Cancel)
		Fortress().SetUnitHireOpen(*target);
	else if(action == Action::MainGun)
		_unit->Attack_Play_MainGun(*target);
	else
		_unit->Attack_Ready_Aircraft(action, *target);
	return true;
}

// --- The sides

void HumanPlayer::Play(CellGrid &cellGrid) { cellGrid.SetState<CellGridStateWaitingForInput>(); }

void NeutralPlayer::Play(CellGrid &)
{
	// The neutral side ends its turn at once, provided a unit is up.
	if(Turn().Unit)
		Fortress().TurnEnd();
}

} // namespace Hexmarch
