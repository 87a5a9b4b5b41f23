/*
 * Plays one turn for the acting unit by choosing actions and clicking cells through Order. Play
 * blocks input and starts PlayTurn, a routine spread over frames, which hands guns to _Play_Guns
 * and fleets to _Play_Fleet and then ends the turn. A fleet picks a random enemy nearby and draws
 * one of the tactics that fit it, and PlaySteps carries out that tactic's script. The acting unit
 * and its action points live in the shared Turn(), so orders given in one step affect what the
 * next may do.
 */
#include "modes/fortress/custom_ai_player.h"

#include "modes/fortress/manager_fortress.h"

using Hexmarch::CustomAiPlayer;
COMPONENT(CustomAiPlayer, PlayerNumber)

namespace Hexmarch {
namespace {

using Action = TurnActionType;
using Tactic = CustomAiPlayer::AI_Action;
using Step = CustomAiPlayer::Step;

constexpr int kNear = 3, kFar = 5; // cells

struct Script {
	// 0 heads for the target's own cell, as GetMovePoint_Water then finds no other; kNear settles
	// for water within three cells of it.
	int goalRange; // from the target
	std::vector<Step> steps;
};

Script ScriptOf(Tactic tactic)
{
	using enum CustomAiPlayer::Step;
	switch(tactic) {
	case Tactic::Charge:
		return {0, {Move, Move, Move}};
	case Tactic::Approach:
		return {0, {Move, MainGun}};
	case Tactic::Aggressive:
		return {0, {Move, MainGunNear}};
	case Tactic::Defence:
	case Tactic::Containment:
		return {kNear, {MainGunNear, Move}};
	case Tactic::Trcikery:
	case Tactic::Crawl:
		return {0, {Torpedo, Move}};
	case Tactic::Assassin:
		return {kNear, {Torpedo, Move}};
	case Tactic::All_In:
		return {0, {Torpedo, MainGunNear}};
	case Tactic::Preemptive:
		return {0, {AirStrike, Move}};
	case Tactic::Intercept:
		return {0, {Fighters, Move}};
	case Tactic::Total:
		return {0, {AirStrike, MainGunNear, Move}};
	// Leaves the switch for the return below, which also gives a result for a value without a
	// case.
	case Tactic::Feint:
		break;
	}
	return {0, {AirStrike, Torpedo, Move}};
}

template<class T>
T PickOne(const std::vector<T> &choices)
{
	// Needs at least one choice; the callers test for that first.
	return choices[size_t(random::Range(0, int(choices.size())))];
}

bool MayUse(Action action) { return Turn().SelectActionEnabled(action); }

void Order(Action action, Cell &cell)
{
	// The action has to be set before the click, which carries nothing but the cell.
	Fortress().SetTurnActionType(action);
	Board().State()->OnCellClicked(cell);
}

std::vector<Action> EnabledBombers()
{
	std::vector<Action> bombers{Action::TorpedoBomber, Action::DiveBomber};
	std::erase_if(bombers, std::not_fn(MayUse));
	return bombers;
}

// Seen or not.
std::vector<Fortress_Object *> EnemiesAround(const Fortress_Object &unit)
{
	std::vector<Fortress_Object *> enemies;
	for(const Handle<Unit> &other : Board().Units)
		if(MapUnit(other)->IsEnemyOf(unit) && unit.DistanceTo(*other) <= kFar)
			enemies.push_back(MapUnit(other));
	return enemies;
}

// Neutrals too.
Fortress_Object *NearestSeen(const Fortress_Object &unit)
{
	Fortress_Object *nearest = nullptr;
	// Of several equally near, the last in the list wins, because of the <= below.
	for(const Handle<Unit> &other : Board().Units)
		if(other->PlayerNumber != unit.PlayerNumber && MapUnit(other)->IsSeenBy(unit.PlayerNumber) &&
		   (!nearest || unit.DistanceTo(*other) <= unit.DistanceTo(*nearest)))
			nearest = MapUnit(other);
	return nearest;
}

std::vector<Tactic> QualifyingTactics(const Fortress_Object &unit, const Fortress_Object &target)
{
	// Without guns both isNear and isFar are false, which leaves Feint as the one tactic that can
	// still qualify.
	const bool hasGuns = MayUse(Action::MainGun), isClose = unit.DistanceTo(target) <= kNear;
	const bool isNear = hasGuns && isClose, isFar = hasGuns && !isClose;
	const bool hasTorpedo = MayUse(Action::Torpedo) && float(unit.DistanceTo(target)) <= unit.UnitSpecStatus->Torpedo.Range;
	const bool hasBombers = !EnabledBombers().empty(), hasFighters = MayUse(Action::Fighter);
	// The squadron's side is not asked for, so the unit's own aircraft count too.
	const bool isSkyBusy = std::ranges::any_of(Fortress().Aircraft, [&](const Handle<Fortress_Aircraft> &squadron) {
		return squadron->currentCell->GetDistance(*unit.currentCell) <= kFar;
	});

	// Each tactic that fits goes in once. With guns and torpedo ready, no aircraft and the target
	// 2 cells away, five are offered: Aggressive, Defence, Containment, All_In and Crawl.
	std::vector<Tactic> tactics;
	auto offer = [&](bool qualifies, std::initializer_list<Tactic> these) {
		if(qualifies)
			std::ranges::copy(these, std::back_inserter(tactics));
	};
	offer(isFar, {Tactic::Charge, Tactic::Approach});
	offer(isNear, {Tactic::Aggressive, Tactic::Defence, Tactic::Containment});
	offer(hasTorpedo && isNear, {Tactic::All_In, Tactic::Crawl});
	offer(hasTorpedo && isFar, {Tactic::Trcikery, Tactic::Assassin});
	offer(hasBombers && isFar && target.IsSeenBy(unit.PlayerNumber), {Tactic::Preemptive});
	offer(hasFighters && isFar && isSkyBusy, {Tactic::Intercept});
	offer((hasBombers || hasFighters) && isNear, {Tactic::Total});
	offer((hasBombers || hasFighters) && hasTorpedo, {Tactic::Feint});
	return tactics;
}

// One cell towards the goal. False when there is no way by water.
bool MoveStep(const Fortress_Object &unit, Cell &goal)
{
	const CellList path = unit.FindPath_Custom(Board().Cells, goal);
	// The cell clicked is the last of the path, so the path is read as running from the goal back
	// to the unit.
	if(path.empty() || Hex(*path.back()).IsLand())
		return false;
	Order(Action::Move, *path.back());
	return true;
}

// Distance and aircraft are tested again here, because an earlier step may have moved the unit,
// and because Total and Feint qualify with fighters alone. A step that does not fit does nothing,
// and the script goes on.
void AttackStep(Step step, const Fortress_Object &unit, const Fortress_Object &target)
{
	if(step == Step::MainGun || (step == Step::MainGunNear && unit.DistanceTo(target) <= kNear))
		Order(Action::MainGun, *target.Cell);
	else if(step == Step::Torpedo)
		Order(Action::Torpedo, *target.Cell);
	else if(step == Step::AirStrike && !EnabledBombers().empty())
		Order(PickOne(EnabledBombers()), *target.Cell);
	else if(step == Step::Fighters && MayUse(Action::Fighter))
		Order(Action::Fighter, *unit.Cell);
}

} // namespace

void CustomAiPlayer::Play(CellGrid &cellGrid)
{
	cellGrid.SetState<CellGridStateBlockInput>();
	// A turn still running from before is stopped, so that two routines do not give orders at
	// once.
	StopRoutine(m_Turn);
	m_Turn = StartRoutine(PlayTurn(Turn().Unit));
}

// Whatever has no behaviour passes.
Routine CustomAiPlayer::PlayTurn(Handle<Fortress_Object> unit)
{
	co_await NextFrame();
	if(unit->Type() == MapUnitType::Fleet)
		co_await _Play_Fleet(unit->CustomAI);
	else if(unit->Type() == MapUnitType::Fortress || unit->Type() == MapUnitType::CoastGun)
		co_await _Play_Guns(unit->UnitSpecStatus->CurrentStatus.ActionPoint);
	// By now the unit may be gone or the turn may have passed on; ending it regardless would take
	// the turn from another unit.
	if(unit && Turn().Unit == unit)
		Fortress().TurnEnd();
}

// Its reach is what the level, or its last choice of an action, has left in its movement points: after one shot, none.
Routine CustomAiPlayer::_Play_Guns(int actionPoints)
{
	const Handle<Fortress_Object> unit = Turn().Unit;
	for(Turn().ActionPoint = actionPoints; MayUse(Action::MainGun);) {
		// Chosen afresh for each shot, since the last one may have changed what is there to be
		// hit.
		const Fortress_Object *target = NearestSeen(*unit);
		if(!target || unit->MovementPoints < float(unit->DistanceTo(*target)))
			break;
		Order(Action::MainGun, *target->Cell);
		co_await NextFrame();
	}
}

Routine CustomAiPlayer::_Play_Fleet(AI_Type type)
{
	if(type != AI_Type::Wait && type != AI_Type::Action && type != AI_Type::Battle)
		co_return;
	Turn().ActionPoint = std::numeric_limits<int>::max(); // its tactic says how much it does
	const Handle<Fortress_Object> unit = Turn().Unit;
	const std::vector<Fortress_Object *> enemies = EnemiesAround(*unit);
	const std::vector<MyOtherHexagon *> &points = Fortress().ObjectiveStatus_Current.DefencePoint;
	// Stays empty if neither branch below fills it; the fleet then gives no orders and PlayTurn
	// ends its turn.
	Routine script;
	if(!enemies.empty()) {
		Fortress_Object *target = PickOne(enemies);
		if(const std::vector<Tactic> tactics = QualifyingTactics(*unit, *target); !tactics.empty()) {
			const Script tactic = ScriptOf(PickOne(tactics));
			script = PlaySteps(tactic.steps, target, GetMovePoint_Water(target->currentCell, tactic.goalRange));
		}
	} else if(type == AI_Type::Action && !points.empty()) {
		// Of the three types, Action alone sets out without an enemy within five cells: it makes
		// up to three moves towards the nearest defence point.
		MyOtherHexagon *nearest =
		        std::ranges::min(points, {}, [&](MyOtherHexagon *point) { return point->GetDistance(*unit->Cell); });
		script = PlaySteps(ScriptOf(Tactic::Charge).steps, nullptr, nearest);
	}
	co_await std::move(script);
}

// The steps are taken by value because the routine runs on after the caller's Script has gone out
// of scope. The goal is fixed at the start, so a target that moves is not followed.
Routine CustomAiPlayer::PlaySteps(std::vector<Step> steps, Handle<Fortress_Object> target, MyOtherHexagon *moveTarget)
{
	const Handle<Fortress_Object> unit = Turn().Unit;
	for(const Step step : steps) {
		co_await NextFrame();
		if(step != Step::Move) {
			// When the target is lost on the way its attacks are skipped, but the moves go on.
			if(target)
				AttackStep(step, *unit, *target);
			continue;
		}
		if(!MoveStep(*unit, *moveTarget) || Turn().Target) // a battle ends the tactic
			break;
		while(unit->IsUnderWay())
			co_await NextFrame();
		unit->SetPattern_Path();
	}
}

MyOtherHexagon *CustomAiPlayer::GetMovePoint_Water(MyOtherHexagon *moveTarget, int range)
{
	const Cell *own = Turn().Unit->currentCell;
	Cell *goal = nullptr;
	// The unit's own cell is left out, so that a unit already in range still gets somewhere to go.
	// The target's cell is left out too, so a range of 0 finds nothing and falls back on the
	// target. Ties go to the later cell.
	for(Cell *cell : Board().Cells)
		if(cell != own && cell != moveTarget && !Hex(*cell).IsLand() && cell->GetDistance(*moveTarget) <= range &&
		   (!goal || cell->GetDistance(*own) <= goal->GetDistance(*own)))
			goal = cell;
	return goal ? &Hex(*goal) : moveTarget;
}

} // namespace Hexmarch
