#pragma once
// Every unit of a battle but aircraft and minefields: warships, submarines, transports, and what stands ashore.
// Once a frame she runs her steps in a fixed order: status, path, helm, motion, flight deck, weapons. So the
// helm follows this frame's path, and the guns aim from this frame's place. Each concern has a .cpp of its own.

#include "battle/control/camera_pose.h"
#include "battle/units/ship/body_balance.h"
#include "battle/units/ship/module_status.h"
#include "battle/units/ship/way_point_data.h"
#include "battle/units/unit_control.h"
#include "battle/units/weapons/armament.h"
#include "specs/ship_spec.h"

namespace engine {
class NavigationAgent;
class Volume;
struct RayHit;
} // namespace engine

class EffectControl_Condition;
class EffectControl_Smoke;
class EffectControl_Wake;
class LegionAircraftSquadronInfo;
class LegionUnitGroupInfo;
class O_CalculateShip;
class PredictionStatus;
class ShipLookout;
class ShootAirBomb;
class ShootAirTorpedo;
class ShootDepthCharge;
class ShootMainGun;
class ShootTorpedo;
class SunkControl;
class UnitControl_AI;
class UnitControl_Aircraft;
class UnitControl_SeaMine;
struct HitResult;

class UnitControl_Ship : public Component, public Armament {
public:
	// --- Who she is.
	Legion m_Legion = Legion::Neutral;
	int m_LegionGroup = 0;
	LegionUnitGroupInfo *m_LegionGroupInfo = nullptr; // set once all members of the group exist
	int m_Number = 0;                                 // of a playing unit: her place in the battle's list of units
	ShipSlotStatus m_SlotStatus = ShipSlotStatus::Stay;
	MainCategory m_MainCategory = MainCategory::Other;
	UnitType m_UnitType = UnitType::Extra;
	Ref<O_CalculateShip> m_CalculateShip;
	Ref<O_ShipSpecStatus> m_SpecStatus; // worked out anew five times a second: keep no pointer into it
	int m_SpecVersion = 0;              // counts them, for whoever keeps values of one
	Ref<UnitControl> m_UnitControl;
	Ref<UnitControl_AI> m_UC_AI;
	bool m_IsInit = false;

	// --- What is seen of her, and what rays meet.
	Obj m_ThisT;
	Obj m_UnitBody;
	Bounds m_UnitBodyBounds; // of a ship's mesh, in scene units
	Obj m_UnitBodyDestroy;   // the wreck, where there is one
	std::vector<Handle<Volume>> m_HitVolumes;
	std::vector<PositionAndRotation> m_AutoCamPoint; // relative to the root
	// None in casual mode.
	Handle<EffectControl_Smoke> m_EC_Smoke;
	Handle<EffectControl_Wake> m_EC_Wake;
	Handle<EffectControl_Condition> m_EC_Condition;
	Handle<SunkControl> m_SunkControl;

	// --- Set-up.
	void Init(Legion legion, int legionGroup, int num, Vec3 formationPoint, Vec3 formationForward,
	          Ref<O_CalculateShip> calculateShip, Obj unitBody);
	void Init(Legion legion, int legionGroup, int num);                                     // an empty slot
	void Init(Legion legion, int legionGroup, int num, Ref<O_CalculateShip> calculateShip); // a ship lost earlier
	bool GetInit() const { return m_IsInit; }
	void SetNavMeshAgent();
	void SetUnitBodyDestroy(Obj unitBodyDestroy);
	void SetSquadron(LegionAircraftSquadronInfo *planeSquadronInfo) { m_SquadronInfo.push_back(planeSquadronInfo); }
	PositionAndRotation GetAutoCamPoint() const; // any of them

	// --- Her life.
	Handle<UnitControl_Ship> m_Trailer; // the tug that tows her

	void OnStep() override;
	void SetStayControl(bool active); // false holds her in reserve
	void SetTrailTarget();
	void SetTrailerShip(UnitControl_Ship *trailer);
	Handle<UnitControl_Ship> GetTrailerShip() const { return m_Trailer; }
	bool TrailerCheck() const { return bool(m_Trailer); }
	void SetDestroy();

	// --- Orders.
	AI_ControlType m_ControlType = AI_ControlType::Auto;
	UnitControl *m_ManualTarget_UC = nullptr;
	Vec3 m_ManualTarget_Point = kNoPoint;
	Handle<UnitControl_Ship> AI_Target_Unit; // the AI's choice at the start of her step
	Vec3 AI_Target_Point{0};

	AI_ControlType GetControlType() const { return m_ControlType; }
	void SetControlType(AI_ControlType controlType);
	bool FleetLeaderCheck() const;
	void SetManualTarget_UC(UnitControl *ucTarget);
	UnitControl *GetManualTarget_UC(); // drops one that has sunk, dived or vanished
	void SetManualTarget_Point(Vec3 wayPoint);
	Vec3 GetManualTarget_Point() const { return m_ManualTarget_Point; }
	UnitControl *GetWayTarget() const;
	Vec3 GetWayPoint(bool onlyManual) const;

	// --- Her path.
	Handle<NavigationAgent> m_PathMain, m_PathSub;
	bool Target_HoldForwardType = false; // she fights bow-on
	WayPointData l_PathTarget;           // the one she steers
	Vec3 l_WayPoint{0}, l_WayDir{0};
	// A follower's station: the point she steers by, her offset from it (x right, z ahead), and the heading to take.
	Vec3 l_FormationW_Pos{0}, l_FormationW_Delta{0}, l_FormationW_Dir{0};
	bool l_FormationReady = false;
	bool m_ViewLog = false; // from the template: she writes her station into the developers' log

	// --- Motion.
	MoveAxis m_MoveAxis = MoveAxis::Neutral;
	TurnAxis m_TurnAxis = TurnAxis::Neutral;
	bool m_EmergencyTurn = false; // from the template
	float m_PowerRate = 0;        // -1 to 1
	float m_RudderAngle = 0;      // to starboard
	float m_MoveSpeed = 0, m_TurnSpeed = 0;
	Ref<PredictionStatus> m_PredictionStatus;
	Ref<ShipLookout> m_Lookout;
	BodyBalanceStatus m_BodyBalanceStatus;

	bool DiveCheck() const;
	// For steering by hand, while she has no path: the arrow keys and the space bar, or a control from -1 to 1.
	void InputControl();
	void InputControlTurn(float value);

	// --- Modules and debuffs.
	std::vector<ModuleStatus> m_ModuleStatus; // complete once she is set up
	DebuffStatus m_DS_Flood{DebuffType::Flood}, m_DS_Fire{DebuffType::Fire};
	DebuffStatus m_DS_Torpedo{DebuffType::Torpedo}, m_DS_MainGun{DebuffType::MainGun};

	int SetModule(ModuleType moduleType, Obj module); // gives its number
	std::vector<ModuleStatus> &GetModuleList() { return m_ModuleStatus; }
	ModuleStatus &GetModule(int moduleNum) { return m_ModuleStatus[size_t(moduleNum)]; }
	int GetModuleCount(ModuleType moduleType) const;
	// The nearest module that a ray enters, as the nodes stand now.
	ModuleHit FindHitModule(Vec3 origin, Vec3 direction) const;

	// --- The flight deck.
	std::vector<LegionAircraftSquadronInfo *> m_SquadronInfo;
	int readyStack = 0;  // armed aircraft in the hangar
	int reloadStack = 0; // landed ones that wait to be armed
	float runwayReady = 0, lunchInterval = 0;
	float reloadTime = 0, reloadInterval = 0;

	void FlightDeck_Landing() { reloadStack++; }

	// --- Weapons.
	void SetWeapon_Ship(Obj findRoot);
	void SetWeapon_Extra(Obj findRoot);
	// Guns, torpedoes, anti-air fire and depth charges: from her second step on, unless she is neutral.
	void StepWeapons();

	// --- Hits. Each check is asked of the ship that was struck, and writes into the shot how it ended.
	void HitCheck_MainGun(ShootMainGun &shell, const RayHit &hit);
	void HitCheck_MainGun_NearMiss(const ShootMainGun &shell);
	bool HitCheck_SecondaryGun(UnitControl_Ship &shooter, int gunType, float rangeRate); // true for a hit
	void HitCheck_Torpedo(ShootTorpedo &torpedo);
	void HitCheck_DepthCharge(const ShootDepthCharge &charge);
	void HitCheck_AirBomb(ShootAirBomb &bomb, const RayHit &hit);
	void HitCheck_AirBomb_NearMiss(const ShootAirBomb &bomb);
	void HitCheck_AirTorpedo(ShootAirTorpedo &torpedo);
	HitResult HitCheck_AirToGroundRocket(UnitControl_Aircraft &aircraft, const RayHit &hit);
	void HitCheck_AirToGroundRocket_NearMiss(UnitControl_Aircraft &aircraft);
	bool HitCheck_SeaMine(const UnitControl_SeaMine &field); // true when it did damage
	static PierceStatus GetPierce(float pierceRate, float fuseRate);
	// What a shot's damage is multiplied by in that module (-1: none). It breaks the module where it should.
	float GetDamageRate(UnitControl *requester, ShootType shootType, int moduleNum, PierceStatus pierceStatus);

	// --- Damage, and the chance of a fire or a flooding.
	void SetDamage(int damage, bool hitBelt, bool nearMiss, PierceStatus pierceStatus, bool moduleHit);
	void SetDamage(int damage);
	void SetDebuff_Normal(DebuffType type, UnitControl &requester);
	void SetDebuff_Aircraft(DebuffType type, const UnitControl_Aircraft &requester);
	void SetDebuff_SeaMine(DebuffType type, const UnitControl_SeaMine &requester);
	void SetDebuff_Citadel(UnitControl *requester); // floods her for certain

private:
	// --- Set-up.
	void TakeSlot(Legion legion, int legionGroup, int num, ShipSlotStatus slotStatus);
	void SetStatus(Ref<O_CalculateShip> calculateShip);
	void SetUnitBody(Obj unitBody);
	void SetExtraBody();
	void SetShipBody();
	void SetFlag(const char *type, const std::string &model);
	void SetAutoCamPoint();
	void SetWeapon();
	void SetEffect();

	// --- Her life.
	void Prepare();
	void Status();
	void RefreshSpec();
	void Suffer(DebuffStatus &debuff);
	void EnableVolumes(bool enabled);
	void EnableAgents(bool enabled);
	void FollowOrders();
	bool IsUnderWay() const; // afloat, and the battle has begun

	bool m_Prepared = false;
	Ref<O_ShipSpecStatus> m_OriginSpec; // the catalogue's entry
	float m_SpecRefreshTime = 0;

	// --- Her path. A plan takes several stages, one a frame: how often she thinks follows from that.
	enum class FairwayStage { Decision, OwnCourse, Chase, SlotCheck, FormationCheck, PathToSlot };
	void Fairway();
	FairwayStage Decide();
	FairwayStage PlanOwnCourse();
	FairwayStage TakeOwnCourse();
	FairwayStage PlanChase();
	FairwayStage Chase();
	FairwayStage CheckSlot();
	FairwayStage CheckFormation();
	FairwayStage FollowOwnPath();
	void KeepStation();
	void CompareProgress();
	void LogStation() const;
	Vec3 SlotOffset() const;

	FairwayStage m_FairwayStage = FairwayStage::Decision;
	bool m_PlanningDue = false;
	Vec3 m_Goal{0}; // of her own course
	WayPointData l_PathLeader, l_PathFormation;
	Vec3 l_FormationLL_Dir{0};  // her slot as the leader sees it
	Vec3 l_Forward{0};          // the fleet's heading at that slot
	float m_LeaderProgress = 0; // the way that her own path is compared with

	// --- Motion.
	void Control();
	void ChooseSteeringPoint();
	bool MayBrakeFor(Vec3 localPoint) const;
	bool IsInsideTurn(Vec3 localPoint, float speed) const;
	MoveAxis EngineForStation() const;
	void Move();
	float TopSpeed();
	void TurnRudder(float frameTime);
	void BodyBalance();
	void Dive();

	bool l_Path_U_Turn = false;
	bool m_Diving = false;
	float m_DiveDepth = 0;
	float m_DiveChangeTime = 0; // when she surfaces, or may dive again

	// --- The flight deck.
	void PrepareFlightDeck();
	void FlightDeck();
	void TryLaunch(LegionAircraftSquadronInfo &squadron);
	void Rearm();

	bool m_HasFlightDeck = false;
};
