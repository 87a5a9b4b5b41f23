#pragma once
// Directs one fortress game, from the deployment to the verdict. There are no rounds: each unit's delay runs down
// with the clock, and the clock stands while one has its turn. A move onto an enemy is fought as a naval battle;
// the level outlives that scene, hidden, and takes the outcome back.
//
// Written in one file a concern: manager_fortress (life, view, camera, deployment) and turn_loop.

#include <optional>

#include "core/kit/singleton.h"
#include "modes/fortress/turn_unit_status.h"

namespace engine {
class SoundSource;
}
struct FortressEncounter;

namespace Hexmarch {

class FortressHud;
class Popup_FleetSelect;
class Popup_Hire;
class UnitInfoPanel;

class Manager_Fortress : public Orvendale::Singleton<Manager_Fortress> {
public:
	enum class TurnStatus { Flow, Start, End };

	// --- Set in its card
	Handle<Hexmarch::CellGrid> CellGrid;
	Handle<Camera> GameCamera;
	Obj Map, UnitRoot, m_CanvasRoot, Popup_Surrender;
	Handle<UnitInfoPanel> UnitInfo;
	Handle<Hexmarch::Popup_FleetSelect> Popup_FleetSelect;
	Handle<Hexmarch::Popup_Hire> Popup_Hire;

	bool isInit = false; // until the game is decided
	::TurnUnitStatus TurnUnitStatus;
	ObjectiveStatus ObjectiveStatus_Target, ObjectiveStatus_Current;
	ObjectiveResultType ObjectiveResult = ObjectiveResultType::Checking;
	std::vector<Handle<Fortress_Torpedo>> Torpedos;
	std::vector<Handle<Fortress_Aircraft>> Aircraft;
	std::vector<Handle<Fortress_Object>> _TimeLine_Sort; // who is next comes first
	int torpedoCount = 1;
	// Has two units fight; whoever does calls SetBattleEnd in time. False when the battle can't be had.
	std::function<bool(const FortressEncounter &)> StartBattle;

	void OnCreated() override;
	void OnStep() override;
	void OnLateStep() override;
	void BackKey(); // closes what is open, or asks whether the game is given up
	void AskSurrender(bool isAsked);
	void Surrender();
	void Leave(); // gives the view back and ends the level

	// --- Deployment
	void PlaceCamera();
	void SetUnitSpawnPoint(Cell &cell);
	void SelectUnit(int number);
	void GameStart();

	// --- Turns. The player's buttons wait for the action that is running; the computer doesn't.
	void SetTurnActionType(TurnActionType actionType);
	void TurnEnd() { _TurnStatus = TurnStatus::End; }
	void ActionClick(std::string actionType);
	void TurnEndClick();
	void SetTorpedoAim();
	void SetTorpedoCount(int count);
	void SetUnitHireOpen(Fortress_Object &hireUnit);
	void SelectActingUnit(); // marks anew what its action reaches

	void AddTorpedo(Fortress_Object &uc_Fleet, int shootCount, Vec3 target);
	void AddAircraft(Fortress_Object &uc_Fleet, const std::string &category, int squadronCount, Fortress_Object &target);
	void SetDetection();
	MyOtherHexagon *CellAt(Vec3 point) const; // null beside the board
	Vec3 Get_S2W_Point() const;               // of the map, under the pointer

private:
	Routine Init();
	void SetUnit();
	bool MayPlayerAct() const;
	bool IsMapPressed() const;
	void Decide(ObjectiveResultType result);
	void ShowMap();
	void HideSurroundings();
	void FitCamera();
	void DragCamera();
	Vec3 PointUnder(Vec2 screenPoint) const;

	// --- turn_loop.cpp
	void Control_TimeLineSort();
	Routine Control_UnitTurnAction();
	void RunFlights(float clock);
	Routine PlayTurn(Handle<Fortress_Object> unit);
	Routine FightBattle();
	void SettleBattle();
	void ClearMarks();
	Routine _SetTorpedoAim();

	Ref<FortressHud> m_Hud;
	Routine _Control_UnitTurnAction;
	RoutineHandle m_Aim;
	TurnStatus _TurnStatus = TurnStatus::Flow;
	std::vector<Handle<Component>> m_Hidden; // of the lobby, while the map is on view
	std::vector<Handle<SoundSource>> m_Muted;
	std::vector<MyOtherHexagon::Sight> m_Sights;
	Vec3 posDelta{0}; // from the point that the camera looks at
	Vec2 worldSizeMin{0}, worldSizeMax{0};
	std::optional<Vec2> inputLastPos; // of the pointer that holds the map
	bool m_IsDragging = false;        // until it lets go
};

inline Manager_Fortress &Fortress() { return *Manager_Fortress::Instance(); }
inline ::TurnUnitStatus &Turn() { return Fortress().TurnUnitStatus; }
inline Hexmarch::CellGrid &Board() { return *Fortress().CellGrid; }

} // namespace Hexmarch
