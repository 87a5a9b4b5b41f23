#pragma once
// A piece on the board: it stands on one cell, belongs to a player by number, moves along paths, attacks and
// defends. What it may enter and how its marks look is left to the classes that derive from it.

#include "modes/fortress/framework/pathfinding.h"

namespace Hexmarch {

enum class UnitState { Normal, MarkedAsFriendly, MarkedAsSelected, MarkedAsReachableEnemy, MarkedAsFinished };

struct AttackEventArgs {
	Unit *Attacker, *Defender;
	int Damage; // before the defence
};

class Unit : public Component {
public:
	Hexmarch::Cell *Cell = nullptr;
	int HitPoints = 0, TotalHitPoints = 0;
	int AttackRange = 0, AttackFactor = 0, DefenceFactor = 0;
	float MovementPoints = 0, TotalMovementPoints = 0;
	float ActionPoints = 1, TotalActionPoints = 0;
	float MovementAnimationSpeed = 0; // a second; without any it jumps
	int PlayerNumber = 0;
	bool IsMoving = false;
	Hexmarch::UnitState UnitState = Hexmarch::UnitState::Normal;

	Event<Unit &> UnitClicked;
	Event<const AttackEventArgs &> UnitAttacked, UnitDestroyed;

	void OnPointerPress(PointerEvent &) override { UnitClicked(*this); }
	Vec3 Position() const { return GetObject().GetPosition(); }
	int DistanceTo(const Unit &other) const { return Cell->GetDistance(*other.Cell); }

	// --- Turns and marks
	void Initialize();
	void SetState(Hexmarch::UnitState state); // a finished unit takes only the normal one
	void OnTurnStart();
	void OnTurnEnd() { cachedPaths.clear(); }
	void OnUnitSelected() { SetState(Hexmarch::UnitState::MarkedAsSelected); }
	virtual void OnUnitDeselected() { SetState(Hexmarch::UnitState::MarkedAsFriendly); }

	// --- Fighting
	bool IsUnitAttackable(const Unit &other, const Hexmarch::Cell &sourceCell) const;
	void AttackHandler(Unit &unitToAttack);
	void DefendHandler(Unit &aggressor, int damage);

	// --- Moving
	void Occupy(Hexmarch::Cell &cell); // leaves its own; its object stays where it is
	virtual void Move(Hexmarch::Cell &destinationCell, CellList path);
	virtual bool IsCellMovableTo(const Hexmarch::Cell &cell) const { return !cell.IsTaken; }
	virtual bool IsCellTraversable(const Hexmarch::Cell &cell) const { return !cell.IsTaken; }
	Edges GetGraphEdges(const CellList &cells) const;
	Paths CachePaths(const CellList &cells) const { return DijkstraPathfinding::findAllPaths(GetGraphEdges(cells), Cell); }
	CellList GetAvailableDestinations(const CellList &cells);
	CellList FindPath(const CellList &cells, Hexmarch::Cell &destination) const;

protected:
	virtual void MarkAsDefending(Unit &) {}
	virtual void MarkAsAttacking(Unit &) {}
	// Those of the cells that pass the test with their path. The paths are kept for FindPath.
	CellList KeepPaths(const CellList &cells, const std::function<bool(Hexmarch::Cell &, const CellList &path)> &test);

private:
	void Vacate();
	void SetColider(bool isActive);
	Routine MovementAnimation(CellList path);

	Paths cachedPaths;
};

} // namespace Hexmarch
