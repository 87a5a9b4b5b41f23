/*
 * Runs the turns, fights and moves of a piece on the board. A turn's start refills the points from
 * the totals that Initialize took; its end drops the cached paths and the buffs that have run out.
 * An attack goes from AttackHandler to the target's DefendHandler and then costs the attacker its
 * action points, with damage, defence and marks open to derived classes. Move pays for a path and
 * takes the cell at once, whether the object jumps or is still on its way.
 */
#include "modes/fortress/framework/unit.h"

#include "engine/physics/volume.h"

namespace Hexmarch {

void Unit::Initialize()
{
	// The current points become the totals, so they must be set before this call.
	Buffs.clear();
	UnitState = Hexmarch::UnitState::Normal;
	TotalHitPoints = HitPoints;
	TotalMovementPoints = MovementPoints;
	TotalActionPoints = ActionPoints;
}

void Unit::SetState(Hexmarch::UnitState state)
{
	if(UnitState == Hexmarch::UnitState::MarkedAsFinished && state != Hexmarch::UnitState::Normal)
		return;
	MarkAs(state);
	UnitState = state;
}

void Unit::OnTurnStart()
{
	MovementPoints = TotalMovementPoints;
	ActionPoints = TotalActionPoints;
	// A unit that is still finished ignores this mark; it has to be set to Normal first.
	SetState(Hexmarch::UnitState::MarkedAsFriendly);
}

void Unit::OnTurnEnd()
{
	cachedPaths.clear();
	// The list is emptied and refilled with the buffs that go on. One with a Duration of 1 is kept
	// at the first end of turn, falling to 0, and undone at the second.
	for(const Ref<Buff> &buff : std::exchange(Buffs, {}))
		if(buff->Duration-- == 0)
			buff->Undo(*this);
		else
			Buffs.push_back(buff);
}

void Unit::OnUnitSelected()
{
	SetState(Hexmarch::UnitState::MarkedAsSelected);
	UnitSelected(*this);
}

void Unit::OnUnitDeselected()
{
	SetState(Hexmarch::UnitState::MarkedAsFriendly);
	UnitDeselected(*this);
}

// --- Fighting

bool Unit::IsUnitAttackable(const Unit &other, const Hexmarch::Cell &sourceCell) const
{
	return sourceCell.GetDistance(*other.Cell) <= AttackRange && other.PlayerNumber != PlayerNumber && ActionPoints >= 1;
}

void Unit::AttackHandler(Unit &unitToAttack)
{
	if(!IsUnitAttackable(unitToAttack, *Cell))
		return;
	const AttackAction action = DealDamage(unitToAttack);
	MarkAsAttacking(unitToAttack);
	unitToAttack.DefendHandler(*this, action.Damage);
	AttackActionPerformed(action.ActionCost);
}

void Unit::AttackActionPerformed(float actionCost)
{
	ActionPoints -= actionCost;
	if(ActionPoints != 0)
		return;
	MovementPoints = 0;
	SetState(Hexmarch::UnitState::MarkedAsFinished);
}

// Damage 10 against a defence of 3 gives 7, and 2 against 5 still gives 1. A negative defence adds
// nothing: 10 against -3 stays 10.
int Unit::Defend(Unit &, int damage) { return damage - DefenceFactor < 1 ? 1 : std::min(damage - DefenceFactor, damage); }

void Unit::DefendHandler(Unit &aggressor, int damage)
{
	MarkAsDefending(aggressor);
	HitPoints -= Defend(aggressor, damage);
	DefenceActionPerformed();
	// A fatal blow raises both events. The cell is given up after the second, so that listeners
	// can still find the unit on it.
	const AttackEventArgs attack{&aggressor, this, damage};
	UnitAttacked(attack);
	if(HitPoints >= 1)
		return;
	UnitDestroyed(attack);
	Vacate();
	MarkAsDestroyed();
	Destroy(&GetObject());
}

// --- Moving

// An attacker may have moved in meanwhile; the cell is his then.
void Unit::Vacate()
{
	if(!Cell || Cell->CurrentUnit.get() != this)
		return;
	Cell->IsTaken = false;
	Cell->CurrentUnit = nullptr;
}

void Unit::Occupy(Hexmarch::Cell &cell)
{
	Vacate();
	Cell = &cell;
	cell.IsTaken = true;
	cell.CurrentUnit = this;
}

void Unit::Move(Hexmarch::Cell &destinationCell, CellList path)
{
	// Taken before Occupy changes Cell and before the path is handed to the animation.
	const MovementEventArgs move{Cell, &destinationCell, path};
	MovementPoints -= PathCost(path);
	Occupy(destinationCell);
	if(MovementAnimationSpeed > 0)
		StartRoutine(MovementAnimation(std::move(path)));
	else
		GetObject().SetPosition(destinationCell.Position());
	UnitMoved(move);
}

Routine Unit::MovementAnimation(CellList path)
{
	SetColider(false);
	IsMoving = true;
	std::ranges::reverse(path);
	for(const Hexmarch::Cell *cell : path) {
		const Vec3 target(Vec2(cell->GetObject().GetLocalPosition()), GetObject().GetLocalPosition().z);
		// Having been there counts: a recoil may push the unit on before the next frame.
		for(bool arrived = false; !arrived;) {
			const float step = MovementAnimationSpeed * World::Get().Clock.Delta();
			GetObject().SetLocalPosition(MoveTowards(GetObject().GetLocalPosition(), target, step));
			arrived = GetObject().GetLocalPosition() == target;
			co_await NextFrame();
		}
	}
	IsMoving = false;
	OnMoveFinished();
	SetColider(true);
}

void Unit::SetColider(bool isActive)
{
	if(const Handle<Volume> volume = Get<Volume>())
		volume->SetEnabled(isActive);
}

Edges Unit::GetGraphEdges(const CellList &cells) const
{
	Edges edges;
	for(Hexmarch::Cell *cell : cells) {
		// The unit itself takes its own cell, which would fail the test, yet the search has to
		// start there.
		if(cell != Cell && !IsCellTraversable(*cell))
			continue;
		auto &exits = edges[cell];
		for(Hexmarch::Cell *next : cell->GetNeighbours(cells))
			if(IsCellTraversable(*next))
				exits.emplace_back(next, next->MovementCost);
	}
	return edges;
}

CellList Unit::KeepPaths(const CellList &cells, const std::function<bool(Hexmarch::Cell &, const CellList &path)> &test)
{
	cachedPaths = CachePaths(cells);
	std::erase_if(cachedPaths, [&](const auto &entry) { return !test(*entry.first, entry.second); });
	CellList kept;
	// The result keeps the order of the cells given, not that of the hash map.
	std::ranges::copy_if(cells, std::back_inserter(kept), [&](Hexmarch::Cell *cell) { return cachedPaths.contains(cell); });
	return kept;
}

CellList Unit::GetAvailableDestinations(const CellList &cells)
{
	return KeepPaths(cells, [&](Hexmarch::Cell &cell, const CellList &path) {
		return IsCellMovableTo(cell) && PathCost(path) <= MovementPoints;
	});
}

CellList Unit::FindPath(const CellList &cells, Hexmarch::Cell &destination) const
{
	const auto cached = cachedPaths.find(&destination);
	// A cell that failed the last test has no kept path and is searched for anew, whatever the
	// movement points.
	return cached != cachedPaths.end() ? cached->second : AStarPathfinding::FindPath(GetGraphEdges(cells), Cell, &destination);
}

} // namespace Hexmarch
