#include "modes/fortress/turn_unit_status.h"

#include "core/texts/texts.h"
#include "modes/fortress/manager_fortress.h"

using namespace Hexmarch;

RECORD_ENUM(TurnActionType, Cancel, Move, Torpedo, TorpedoBomber, DiveBomber, Fighter, MainGun, AddUnit)
RECORD_ENUM(ObjectiveStatus_ClearType, KillTarget, DefenceTarget, DefencePoint, Hire)

namespace {

struct Worth {
	MapUnitType type;
	int hireCost, destroyScore, destroySP;
};
constexpr Worth kWorth[] = {{MapUnitType::Base, 0, 30000, 25},      {MapUnitType::Fortress, 0, 25000, 20},
                            {MapUnitType::CoastGun, 30, 10000, 10}, {MapUnitType::Radar, 15, 0, 0},
                            {MapUnitType::Airport, 45, 0, 0},       {MapUnitType::Drydock, 60, 0, 0},
                            {MapUnitType::Fleet, 0, 20000, 15}};
constexpr int kMainGunCost = 2;

Worth WorthOf(MapUnitType type)
{
	const Worth *found = std::ranges::find(kWorth, type, &Worth::type);
	return found == std::end(kWorth) ? Worth{type, 0, 0, 0} : *found;
}

int CountStanding(const std::vector<Handle<Fortress_Object>> &units)
{
	return int(std::ranges::count_if(units, [](const Handle<Fortress_Object> &unit) { return bool(unit); }));
}

} // namespace

// --- Hiring

int TurnUnitStatus::GetHireCost(MapUnitType unitType) { return WorthOf(unitType).hireCost; }

std::string TurnUnitStatus::GetHire_Description(MapUnitType unitType)
{
	return GetHireCost(unitType) > 0 ? LocalizationText(std::string("Fortress_Hire_") + EnumName(unitType)) : "";
}

void TurnUnitStatus::SetHire(MapUnitType unitType)
{
	SP -= GetHireCost(unitType);
	Fortress().ObjectiveStatus_Current.HireCheck(*hireUnit);
	hireUnit->Hire(Unit->PlayerNumber);
}

// --- A turn

void TurnUnitStatus::SetTurnUnit(Fortress_Object *turnUnit)
{
	Unit = turnUnit;
	Target = nullptr;
	ActionType = TurnActionType::Cancel;
	ActionPoint = turnUnit ? kActionPoints : 0;
	if(!turnUnit)
		return;
	turnUnit->Attack_Play_AAGun();
	turnUnit->Attack_Play_SecondaryGun();
}

int TurnUnitStatus::SelectActionCost(TurnActionType actionType) const
{
	const bool isFleet = Unit->Type() == MapUnitType::Fleet;
	if(actionType == TurnActionType::MainGun)
		return isFleet || Unit->Type() == MapUnitType::Fortress ? kMainGunCost : 0;
	return isFleet && actionType != TurnActionType::Cancel && actionType != TurnActionType::AddUnit ? 1 : 0;
}

bool TurnUnitStatus::SelectActionEnabled(TurnActionType actionType) const
{
	if(ActionPoint == 0 || ActionPoint < SelectActionCost(actionType) || Unit->IsMoving || Unit->IsTorpedo)
		return false;
	const UnitSpecStatus_PVE &status = *Unit->UnitSpecStatus;
	const bool canLaunch = status.CurrentStatus.HangarCapacity > 0 && status.CurrentStatus.AirControlCapacity > 0;
	switch(actionType) {
	case TurnActionType::Move:
		return status.UnitType != MapUnitType::Fortress;
	case TurnActionType::Torpedo:
		return status.Torpedo.UseCheck && status.CurrentStatus.TorpedoCapacity > 0;
	case TurnActionType::TorpedoBomber:
		return canLaunch && !status.TorpedoBomber.Category.empty();
	case TurnActionType::DiveBomber:
		return canLaunch && !status.DiveBomber.Category.empty();
	case TurnActionType::Fighter:
		return canLaunch && !status.Fighter.Category.empty();
	case TurnActionType::MainGun:
		return status.MainGun_N.UseCheck;
	default:
		return actionType == TurnActionType::AddUnit;
	}
}

void TurnUnitStatus::SelectTurnAction(TurnActionType actionType)
{
	ActionType = actionType == ActionType || ActionPoint == 0 ? TurnActionType::Cancel : actionType;
	Unit->SetTurnActionStatus(ActionType);
}

void TurnUnitStatus::PlayTurnAction()
{
	ActionPoint -= SelectActionCost(ActionType);
	Fortress().SetTurnActionType(TurnActionType::Cancel);
}

std::string TurnUnitStatus::HowToAction() const
{
	return LocalizationText(std::string("Fortress_Hint_") +
	                        (ActionType == TurnActionType::AddUnit ? "Cancel" : EnumName(ActionType)));
}

void TurnUnitStatus::SetBattleEnd(const UnitSpecStatus_PVE::BattleOutcome &ally, const UnitSpecStatus_PVE::BattleOutcome &enemy,
                                  bool isAbandoned)
{
	UnitSpecStatus_PVE &own = *(IsPlayersTurn() ? Unit : Target)->UnitSpecStatus;
	UnitSpecStatus_PVE &other = *(IsPlayersTurn() ? Target : Unit)->UnitSpecStatus;
	own.CurrentStatus.SetResult(ally, own);
	if(!isAbandoned)
		other.CurrentStatus.SetResult(enemy, other);
	BattleSequence = SequenceType::End;
}

void TurnUnitStatus::SetReward_Destroy(const Fortress_Object &target)
{
	// A fleet that the player loses in his own attack is no prize.
	if(!IsPlayersTurn() || target.PlayerNumber == 0)
		return;
	Score += WorthOf(target.Type()).destroyScore;
	SP += WorthOf(target.Type()).destroySP;
}

std::string TurnUnitStatus::GetPlayTime_Text() const
{
	const int64_t milliseconds = std::llround(PlayTime * 1000);
	const int hundredths = std::min(RoundToInt(float(milliseconds % 1000) * 0.1f), 99);
	return Format(milliseconds / 60000 % 60, "00") + ":" + Format(milliseconds / 1000 % 60, "00") + ":" +
	       Format(hundredths, "00");
}

std::string TurnUnitStatus::GetSP_Text() const { return Format(SP, "n0"); }

// --- The objective

namespace Hexmarch {

std::string UnitTypeName(MapUnitType type) { return LocalizationText(std::string("Fortress_Unit_") + EnumName(type)); }

void ObjectiveStatus::SetStatus_Current(const ObjectiveStatus &origin, const CellGrid &board)
{
	*this = origin;
	HireTarget = std::exchange(HireCount, 0);
	for(const Handle<Unit> &unit : board.Units)
		if(ObjectiveType == ObjectiveStatus_ClearType::DefencePoint && unit->PlayerNumber > 0)
			MapUnit(unit)->CustomAI = AI_Type::Action;
}

void ObjectiveStatus::Count()
{
	auto isHeld = [](const MyOtherHexagon *cell) { return !cell->CurrentUnit || cell->CurrentUnit->PlayerNumber < 1; };
	switch(ObjectiveType) {
	case ObjectiveStatus_ClearType::KillTarget:
		ObjectiveTarget = int(KillTarget.size());
		ObjectiveCount = ObjectiveTarget - CountStanding(KillTarget);
		break;
	case ObjectiveStatus_ClearType::DefenceTarget:
		ObjectiveTarget = int(DefenceTarget.size());
		ObjectiveCount = CountStanding(DefenceTarget);
		break;
	case ObjectiveStatus_ClearType::DefencePoint:
		ObjectiveTarget = int(DefencePoint.size());
		ObjectiveCount = int(std::ranges::count_if(DefencePoint, isHeld));
		break;
	case ObjectiveStatus_ClearType::Hire:
		ObjectiveTarget = HireTarget;
		ObjectiveCount = HireCount;
		break;
	}
}

// Whatever the objective, the game is lost with the player's last fleet and won with the last enemy.
ObjectiveResultType ObjectiveStatus::ObjectiveCheck(const CellGrid &board)
{
	Count();
	auto isOwnFleet = [](const Handle<Unit> &unit) {
		return unit->PlayerNumber == 0 && MapUnit(unit)->Type() == MapUnitType::Fleet;
	};
	if(std::ranges::none_of(board.Units, isOwnFleet))
		return ObjectiveResultType::Fail;
	if(std::ranges::none_of(board.Units, [](const Handle<Unit> &unit) { return unit->PlayerNumber > 0; }))
		return ObjectiveResultType::Success;
	const bool isComplete = ObjectiveCount >= ObjectiveTarget;
	if(ObjectiveType == ObjectiveStatus_ClearType::KillTarget || ObjectiveType == ObjectiveStatus_ClearType::Hire)
		return isComplete ? ObjectiveResultType::Success : ObjectiveResultType::Checking;
	return isComplete ? ObjectiveResultType::Checking : ObjectiveResultType::Fail;
}

void ObjectiveStatus::HireCheck(const Fortress_Object &hireUnit)
{
	if(ObjectiveType == ObjectiveStatus_ClearType::Hire)
		HireCount += int(std::ranges::count(HireType, hireUnit.Type()));
}

std::string ObjectiveStatus::GetObjectiveStatus() const
{
	std::string text = "(" + Format(ObjectiveCount, "n0") + "/" + Format(ObjectiveTarget) + ") " +
	                   LocalizationText(std::string("Fortress_Objective_") + EnumName(ObjectiveType));
	for(size_t i = 0; ObjectiveType == ObjectiveStatus_ClearType::Hire && i < HireType.size(); i++)
		text += (i == 0 ? ": " : ", ") + UnitTypeName(HireType[i]);
	return text;
}

} // namespace Hexmarch
