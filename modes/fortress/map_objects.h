#pragma once
// What lies, stands and flies on the fortress map. Player 0 is the human, higher numbers are the computer, and -1
// owns what can be hired. The map lies in the plane z = 0.

#include "modes/fortress/framework/cell_grid.h"
#include "modes/fortress/unit_status.h"

namespace engine {
class LineRenderer;
class SpriteRenderer;
} // namespace engine

enum class TurnActionType { Cancel, Move, Torpedo, TorpedoBomber, DiveBomber, Fighter, MainGun, AddUnit };
struct TurnUnitStatus;

namespace Hexmarch {

constexpr int kNeutral = -1;
constexpr Color kFog{24 / 255.f, 24 / 255.f, 32 / 255.f, 1};
constexpr float kFogExplored = 0.4f, kFogUnknown = 0.7f; // how dense it lies

class Fortress_Aircraft;
class Fortress_Object;
class Fortress_Torpedo;
class MapModel;

enum class HexType { Land, Coast, Sea };
enum class AI_Type { Wait, Move, Action, Patrol, Roaming, Battle };

// A cell of the map, with its fog: who sees it now, and who has ever seen it.
class MyOtherHexagon : public Hexagon {
public:
	struct Sight {
		const Cell *from;
		int range, playerNumber;
	};
	static constexpr Vec3 dimensions{5.3f, 4.6f, 0};

	HexType GroundType = HexType::Sea;
	bool SpownPoint = false;
	Obj SpawnUI, MoveUI;
	Handle<SpriteRenderer> ViewUI;
	std::vector<Handle<Fortress_Object>> OnUnits; // what is over it now
	std::vector<Handle<Fortress_Torpedo>> OnTorpedos;
	std::vector<Handle<Fortress_Aircraft>> OnAircrafts;

	Vec3 GetCellDimensions() const override { return dimensions; }
	void MarkAsReachable() override;
	void MarkAsHighlighted() override;
	void UnMark() override;

	bool IsLand() const { return GroundType == HexType::Land; }
	bool Holds(Vec3 point) const;
	bool Detection(int playerNumber); // draws the fog for that side; true when there is none
	bool CheckDetection(int detectionNumber) const { return IsDetection & Bit(detectionNumber); }
	void CheckDetection(const std::vector<Sight> &sights);
	bool IsExplored(int playerNumber) const { return IsView & Bit(playerNumber); }
	void Explore(int playerNumber) { IsView |= Bit(playerNumber); }

private:
	static uint32_t Bit(int playerNumber) { return 1u << (playerNumber - kNeutral); }

	uint32_t IsDetection = 0, IsView = 0;
	bool m_HasDetection = false;
};

// Every unit of the map: fleets, and the installations on its shores.
class Fortress_Object : public Unit {
public:
	// --- Of a unit that the level places
	MapUnitType CustomUnitType = MapUnitType::Fleet;
	std::vector<std::string> CustomUnit; // its ships
	int CustomUnitLevel = 1;
	AI_Type CustomAI = AI_Type::Wait;
	std::vector<MyOtherHexagon *> Pattern_Path;
	MyOtherHexagon *Pattern_Path_Current = nullptr;

	// --- Set in its card
	Handle<SpriteRenderer> Icon; // the ring in its side's colour; all that is seen of it hangs on that
	Handle<MapModel> Model;
	Obj Target_Hire, Target_Ally, Target_Enemy;
	Obj OBJ_Player, OBJ_Enemy, OBJ_Newtral;

	Ref<UnitSpecStatus_PVE> UnitSpecStatus; // shared with its salvos and squadrons, which may outlive it
	MyOtherHexagon *currentCell = nullptr;  // under it, also on the way; Cell is its destination then
	bool HireCheck = false;                 // the acting unit may hire it
	bool IsTorpedo = false;                 // a salvo is aimed
	std::vector<Handle<Fortress_Aircraft>> Fighter;

	void Init(int unitNumber);
	void Init(int playerNumber, int unitNumber, int fleetNum, MapUnitType unitType);
	void Init(const UnitSpecStatus_PVE &fleetSpecStatus); // of which it takes a copy
	void OnStep() override;
	MapUnitType Type() const { return UnitSpecStatus->UnitType; }
	bool IsEnemyOf(const Unit &other) const { return PlayerNumber >= 0 && PlayerNumber != other.PlayerNumber; }
	bool IsSeenBy(int playerNumber) const { return currentCell->CheckDetection(playerNumber); }

	// --- Choosing an action
	void SetTurnActionStatus(TurnActionType actionType);
	void SetTargetUI(std::string_view targetType);                 // "Hire", "Ally", "Enemy", or none
	bool IsTarget() const { return Target_Enemy->IsActiveSelf(); } // of the attack that the player has chosen
	void OnUnitDeselected() override {}

	// --- Moving
	bool IsCellMovableTo(const Hexmarch::Cell &cell) const override;
	bool IsCellTraversable(const Hexmarch::Cell &cell) const override { return IsCellMovableTo(cell); }
	CellList GetAvailableDestinations_Move(const CellList &cells);
	CellList GetAvailableDestinations_MainGun(const CellList &cells);
	// These two go by the computer's reckoning: over land and through units, if they must.
	CellList FindPath_Custom(const CellList &cells, Hexmarch::Cell &destination) const;
	CellList GetAvailableDestinations_Custom(const CellList &cells) const; // of a move
	void Move(Hexmarch::Cell &destinationCell, CellList path) override;
	bool IsUnderWay() const { return IsMoving || m_Move; } // until the move is paid
	void FallBack();                                       // to where its last move began
	void SetPattern_Path();

	// --- Attacks
	void Attack_Play_MainGun(Fortress_Object &target);
	void Attack_Ready_Torpedo(); // towards the pointer, at full range
	void Attack_Ready_Torpedo(Vec3 pos);
	void Attack_Ready_TorpedoShoot(int count);
	void Attack_Ready_Aircraft(TurnActionType actionType, Fortress_Object &target);
	void Attack_Play_AAGun();
	void Attack_Play_SecondaryGun();
	void HitCheck(); // it leaves the map if it has nothing left

	void Hire(int playerNumber);

private:
	static Edges GetGraphEdges_Custom(const CellList &cells);
	void ObjectSetting();
	void Refresh_Cell();
	void Pattern_PathInit();
	void MarkAsDefending(Unit &) override { StartRoutine(Glow({1, 0.5f, 0.5f, 1}, 1)); }
	void MarkAsAttacking(Unit &other) override { StartRoutine(Jerk(other.Position(), 0.25f)); }
	Routine _Move(Hexmarch::Cell *destination, CellList path);
	Routine _MainGun(Handle<Fortress_Object> target);
	Routine Jerk(Vec3 towards, float movementTime);
	Routine Glow(Color color, float cooloutTime);
	Routine Hire_Radar();
	Routine Hire_Airport();
	Routine Hire_Drydock(Ref<UnitSpecStatus_PVE> hirer);

	Vec3 lastPos{0}, torpedoPos{0};
	Hexmarch::Cell *m_CameFrom = nullptr;
	RoutineHandle m_Move;
};

// What a unit has launched. It moves only while the map's clock runs, between turns.
class Fortress_Flight : public Component {
public:
	Handle<SpriteRenderer> Icon; // set in its card, as the next
	Handle<LineRenderer> Way;

	MyOtherHexagon *startCell = nullptr, *currentCell = nullptr;
	Handle<Fortress_Object> Shooter;
	Ref<const UnitSpecStatus_PVE> ShooterStatus;
	Vec3 ShootPoint{0}, TargetPoint{0};

	int PlayerNumber() const { return ShooterStatus->PlayerNumber; }
	Vec3 Position() const { return GetObject().GetPosition(); }

protected:
	void Launch(Fortress_Object &shooter, const std::string &name, Vec3 target);
	void Place(Vec3 point);
};

// Bombers strike their target and fly home. Fighters stay where they were launched.
class Fortress_Aircraft : public Fortress_Flight {
public:
	float HitDistance = 0; // of fighters, in the world
	UnitSpecStatus_PVE::UnitSpecStatus_Aircraft CurrentSpec;

	void Init(Fortress_Object &shooter, const std::string &category, int squadronCount, Fortress_Object &target);
	bool Play(float clock); // true when it is done

private:
	bool Intercept(float clock);
	bool FlyTo(const Fortress_Object &unit, float clock);

	Handle<Fortress_Object> Target_Unit; // none on the way home
	float HitDelay = 1;
};

// A salvo runs straight, and always for the same time.
class Fortress_Torpedo : public Fortress_Flight {
public:
	void Init(Fortress_Object &shooter, int shootCount, Vec3 target);
	bool Move(float clock); // true when its run is over
	bool Attack();          // true when it has hit

private:
	int ShootCount = 0;
	float CurrentTime = 0, RangeTime = 0;
};

// Every cell and every unit of the fortress board is one of these.
inline MyOtherHexagon &Hex(Cell &cell) { return static_cast<MyOtherHexagon &>(cell); }
inline const MyOtherHexagon &Hex(const Cell &cell) { return static_cast<const MyOtherHexagon &>(cell); }
inline Fortress_Object *MapUnit(const Handle<Unit> &unit) { return static_cast<Fortress_Object *>(unit.get()); }

} // namespace Hexmarch
