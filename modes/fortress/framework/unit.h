#pragma once
// A piece on the board: it stands on one cell, belongs to a player by number, moves along paths, attacks and
// defends. What it may enter and how its marks look is left to the classes that derive from it.

#include "modes/fortress/framework/pathfinding.h"

namespace Hexmarch {

enum class UnitState { Normal, MarkedAsFriendly, MarkedAsSelected, MarkedAsReachableEnemy, MarkedAsFinished };

struct AttackAction {
	int Damage;
	float ActionCost;
};

struct AttackEventArgs {
	Unit *Attacker, *Defender;
	int Damage; // before the defence
};

struct MovementEventArgs {
	Cell *OriginCell, *DestinationCell;
	CellList Path;
};

// An effect that lasts for some turns. Whoever gives it to a unit applies it; the unit undoes it.
class Buff {
public:
	int Duration = 0; // ends of turn that it still outlasts

	virtual ~Buff() = default;
	virtual void Apply(Unit &unit) = 0;
	virtual void Undo(Unit &unit) = 0;
	virtual Ref<Buff> Clone() const = 0;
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
	std::vector<Ref<Buff>> Buffs;

	Event<Unit &> UnitClicked, UnitSelected, UnitDeselected, UnitHighlighted, UnitDehighlighted;
	Event<const AttackEventArgs &> UnitAttacked, UnitDestroyed;
	Event<const MovementEventArgs &> UnitMoved;

	void OnPointerClick(PointerEvent &) override { UnitClicked(*this); }
	void OnPointerEnter(PointerEvent &) override { UnitHighlighted(*this); }
	void OnPointerLeave(PointerEvent &) override { UnitDehighlighted(*this); }
	Vec3 Position() const { return GetObject().GetPosition(); }
	int DistanceTo(const Unit &other) const { return Cell->GetDistance(*other.Cell); }

	// --- Turns and marks
	void Initialize();
	void SetState(Hexmarch::UnitState state); // a finished unit takes only the normal one
	void OnTurnStart();
	void OnTurnEnd();
	void OnUnitSelected();
	virtual void OnUnitDeselected();

	// --- Fighting
	virtual bool IsUnitAttackable(const Unit &other, const Hexmarch::Cell &sourceCell) const;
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
	// --- For units with rules of their own
	virtual AttackAction DealDamage(Unit &) { return {AttackFactor, 1}; }
	virtual int Defend(Unit &aggressor, int damage); // what gets through
	virtual void AttackActionPerformed(float actionCost);
	virtual void DefenceActionPerformed() {}
	virtual void OnMoveFinished() {} // not after a jump
	// Those of the cells that pass the test with their path. The paths are kept for FindPath.
	CellList KeepPaths(const CellList &cells, const std::function<bool(Hexmarch::Cell &, const CellList &path)> &test);

	// --- For units with a look of their own
	virtual void MarkAs(Hexmarch::UnitState) {}
	virtual void MarkAsDefending(Unit &) {}
	virtual void MarkAsAttacking(Unit &) {}
	virtual void MarkAsDestroyed() {}

private:
	void Vacate();
	void SetColider(bool isActive);
	Routine MovementAnimation(CellList path);

	Paths cachedPaths;
};

} // namespace Hexmarch
