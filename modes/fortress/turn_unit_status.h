#pragma once
// The state of one fortress game: its clock and points, whose turn it is, and the naval battle that a move onto an
// enemy begins. Beside it, what the level wants achieved.

#include "modes/fortress/map_objects.h"

struct TurnUnitStatus {
	static constexpr int kActionPoints = 3;

	SequenceType GameSequence = SequenceType::Ready; // while fleets are deployed
	double PlayTime = 0;                             // seconds
	int Score = 0;
	int SP = 100;
	int DetectionNumber = 0; // the side whose sight the map shows
	bool ActionWait = false; // a shot or a hire is being played out
	Handle<Hexmarch::Fortress_Object> hireUnit;
	std::vector<int> PlayFleet; // deployed, in order
	double DeployTime = 0;      // of the last one, in real time
	Hexmarch::MyOtherHexagon *SpawnPoint = nullptr;
	Handle<Hexmarch::Fortress_Object> Unit; // none between turns
	TurnActionType ActionType = TurnActionType::Cancel;
	int ActionPoint = kActionPoints;
	Handle<Hexmarch::Fortress_Object> Target; // onto which it has moved, until their battle is over
	SequenceType BattleSequence = SequenceType::Ready;

	bool IsDeploying() const { return GameSequence == SequenceType::Ready && ActionType == TurnActionType::AddUnit; }
	bool IsPlayersTurn() const { return Unit && Unit->PlayerNumber == 0; }
	bool IsActionRunning() const { return ActionWait || Target || (Unit && Unit->IsUnderWay()); }

	// --- Hiring
	static int GetHireCost(MapUnitType unitType);
	static std::string GetHire_Description(MapUnitType unitType);
	bool GetHireCheck(MapUnitType unitType) const { return SP >= GetHireCost(unitType); }
	void SetHire(MapUnitType unitType);

	// --- A turn
	void SetTurnUnit(Hexmarch::Fortress_Object *turnUnit); // null closes it
	int SelectActionCost(TurnActionType actionType) const;
	bool SelectActionEnabled(TurnActionType actionType) const;
	void SelectTurnAction(TurnActionType actionType); // a second time takes it back
	void PlayTurnAction();                            // pays for the one that has been carried out
	std::string HowToAction() const;

	// A battle that the player has abandoned has cost the enemy nothing.
	void SetBattleEnd(const UnitSpecStatus_PVE::BattleOutcome &ally, const UnitSpecStatus_PVE::BattleOutcome &enemy,
	                  bool isAbandoned = false);
	void SetReward_Destroy(const Hexmarch::Fortress_Object &target);

	std::string GetPlayTime_Text() const;
	std::string GetSP_Text() const;
};

namespace Hexmarch {

enum class ObjectiveStatus_ClearType { KillTarget, DefenceTarget, DefencePoint, Hire };

struct ObjectiveStatus {
	ObjectiveStatus_ClearType ObjectiveType = ObjectiveStatus_ClearType::KillTarget;
	std::vector<Handle<Fortress_Object>> KillTarget, DefenceTarget;
	std::vector<MyOtherHexagon *> DefencePoint; // where fleets of the type Action make for, whatever the objective
	std::vector<MapUnitType> HireType;
	int HireCount = 0; // needed, in the level's definition; made so far, in the running one
	int HireTarget = 0;
	int ObjectiveCount = 0, ObjectiveTarget = 0; // as they are shown

	void SetStatus_Current(const ObjectiveStatus &origin, const CellGrid &board);
	ObjectiveResultType ObjectiveCheck(const CellGrid &board);
	void HireCheck(const Fortress_Object &hireUnit);
	std::string GetObjectiveStatus() const;

private:
	void Count();
};

std::string UnitTypeName(MapUnitType type);

} // namespace Hexmarch
