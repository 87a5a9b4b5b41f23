#include "modes/fortress/framework/naive_ai_player.h"

using Hexmarch::NaiveAiPlayer;
COMPONENT(NaiveAiPlayer, PlayerNumber)

namespace Hexmarch {
namespace {

constexpr float kAttackPause = 0.5f;

} // namespace

void NaiveAiPlayer::Play(CellGrid &cellGrid)
{
	cellGrid.SetState<CellGridStateBlockInput>();
	_cellGrid = &cellGrid;
	StartRoutine(PlayUnits());
}

// Those with most room go first, and so make room for the others.
Routine NaiveAiPlayer::PlayUnits()
{
	std::vector<Handle<Unit>> myUnits = _cellGrid->Units;
	std::erase_if(myUnits, [this](const Handle<Unit> &unit) { return unit->PlayerNumber != PlayerNumber; });
	std::ranges::stable_sort(myUnits, std::greater(), [this](const Handle<Unit> &unit) {
		return std::ranges::count_if(unit->Cell->GetNeighbours(_cellGrid->Cells),
		                             [&](const Cell *cell) { return unit->IsCellTraversable(*cell); });
	});
	for(const Handle<Unit> &unit : myUnits) {
		co_await PlayUnit(unit);
		co_await NextFrame(); // two such players who can do nothing would else never let the frame end
	}
	_cellGrid->EndTurn();
}

Routine NaiveAiPlayer::PlayUnit(Handle<Unit> unit)
{
	std::vector<Unit *> targets = TargetsOf(*unit, *unit->Cell);
	if(!targets.empty())
		unit->AttackHandler(*targets[size_t(random::Range(0, int(targets.size())))]);
	else {
		co_await CloseIn(unit);
		while(unit->IsMoving)
			co_await NextFrame();
		targets = TargetsOf(*unit, *unit->Cell);
		if(targets.empty())
			co_return;
		unit->AttackHandler(*targets.front());
	}
	co_await Seconds(kAttackPause);
}

// To a firing position, or else as far as it gets along the cheapest way to one.
Routine NaiveAiPlayer::CloseIn(Handle<Unit> unit)
{
	CellList shortest;
	const CellList positions = FiringPositions(*unit);
	for(Cell *cell : positions) {
		if(TryMove(*unit, *cell))
			co_return;
		const CellList path = unit->FindPath(_cellGrid->Cells, *cell);
		if(!path.empty() && (shortest.empty() || PathCost(path) < PathCost(shortest)))
			shortest = path;
		co_await NextFrame();
	}
	const CellList inReach = unit->GetAvailableDestinations(_cellGrid->Cells);
	std::ranges::stable_sort(shortest, std::greater(), [&](const Cell *cell) { return unit->Cell->GetDistance(*cell); });
	for(Cell *cell : shortest)
		if(std::ranges::count(inReach, cell) && TryMove(*unit, *cell))
			break;
}

// Neutral units too.
std::vector<Unit *> NaiveAiPlayer::TargetsOf(const Unit &unit, const Cell &from) const
{
	std::vector<Unit *> targets;
	for(const Handle<Unit> &other : _cellGrid->Units)
		if(other->PlayerNumber != PlayerNumber && unit.IsUnitAttackable(*other, from))
			targets.push_back(other);
	return targets;
}

// The near ones in any order, a cell once for each target that it has; where there is none, one of the far ones.
CellList NaiveAiPlayer::FiringPositions(const Unit &unit) const
{
	CellList near, far;
	for(Cell *cell : _cellGrid->Cells)
		if(unit.IsCellMovableTo(*cell)) {
			CellList &list = float(unit.Cell->GetDistance(*cell)) > unit.MovementPoints ? far : near;
			list.insert(list.end(), TargetsOf(unit, *cell).size(), cell);
		}
	if(near.empty() && !far.empty())
		return {far[size_t(random::Range(0, std::max(int(far.size()) - 1, 1)))]};
	return Shuffled(near);
}

bool NaiveAiPlayer::TryMove(Unit &unit, Cell &cell) const
{
	const CellList path = unit.FindPath(_cellGrid->Cells, cell);
	const float cost = PathCost(path);
	if(cost <= 0 || cost > unit.MovementPoints)
		return false;
	unit.Move(cell, path);
	return true;
}

} // namespace Hexmarch
