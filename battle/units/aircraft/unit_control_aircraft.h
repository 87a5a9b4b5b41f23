#pragma once
// One place in a squadron, for the whole battle: between sorties it is parked out of sight and not alive. In
// flight, whichever step is in charge (take-off, mission or landing) reads its frame with SetData, sets a way point
// and calls one manoeuvre, which turns and moves it. Its status step then fires and drops what was ordered.

#include "battle/effects/particle_group.h"
#include "battle/units/unit_control.h"
#include "engine/draw/bounds.h"
#include "specs/aircraft_spec.h"

namespace engine {
class SoundSource;
class TrailRenderer;
} // namespace engine

class LegionAircraftSquadronInfo;
class UnitControl_Ship;

class UnitControl_Aircraft : public Component {
public:
	using FlightSequence = ::FlightSequence;

	// --- Who it is.
	Legion m_Legion = Legion::Enemy;
	int m_LegionGroup = 0;
	int m_Number = 0;
	LegionAircraftSquadronInfo *m_SquadronInfo = nullptr; // set by the squadron
	int m_SquadronGroup = 0;
	int m_SquardronNumber = 0; // 0 leads
	Obj m_ThisT;
	Ref<O_AircraftSpecStatus> m_SpecStatus;
	MainCategory m_MainCategory = MainCategory::Other;
	FlatBombingSpec m_FlatBomberSpec;
	SpecialCargoSpec m_SpecialCargoSpec;
	AirToGroundSpec m_AirToGroundSpec;
	Handle<UnitControl_Ship> m_MotherShip;
	Handle<UnitControl_Aircraft> m_CargoAircraft; // the rocket that a cargo aircraft carries
	Obj m_TakeOffPoint, m_LandingPoint;
	bool m_Init = false;

	void Init(Legion legion, int legionGroup, int unitNum, int squadronGroup, int squadronNum,
	          const O_AircraftSpecStatus &aircraftSpecStatus, Vec3 spawnCenter, Quat spawnRot, Obj body,
	          UnitControl_Ship *motherShip);
	void OnStep() override;
	bool IsLeader() const { return m_SquardronNumber == 0; }
	UnitControl_Aircraft &Leader() const;
	Handle<UnitControl_Ship> GetMotherShip() const { return m_MotherShip; }

	// --- Its model.
	Obj m_WayGuide; // a marker of the way point, for the level editor
	Obj UnitBody;
	Bounds UnitBodyBound;
	std::vector<Obj> GunPoint, BombPoint;

	void ShowWeapons(bool shown);          // what hangs under it
	void SetDackUnit(bool isActive) const; // a leader's likeness that is parked on the carrier's deck

	// --- This sortie.
	bool m_Live = true;
	bool m_GiveUp = false; // crippled: it only glides on
	int m_Surviverity = 100;
	int m_AttackCount = 0;
	float m_IsAAGunHit = 0; // until when flak that has hit it bursts around it
	FlightSequence m_FlightSequence = FlightSequence::None;
	FlightPlan m_FlightPlan = FlightPlan::Ready;
	bool attackCheck = false; // a mission's order to drop; a fighter has lined up
	Vec3 attackPoint{0};

	void Scramble();
	// For this aircraft alone; the new plan chooses its own way point.
	void SetPlan(FlightPlan plan)
	{
		m_FlightPlan = plan;
		wayPoint = kZero;
	}
	void HitCheck_AAGun(UnitControl &requester, float accuracy, int damage, float effTime);
	void HitCheck_Air(UnitControl_Aircraft &requester, bool lastHit);
	// The end of a rocket's flight.
	void Result(HitType hitType, Vec3 hitPoint, float nearMissRange);
	void SetEnd();

	// --- Targets.
	Obj TargetOBJ; // the target's body
	LegionAircraftSquadronInfo *squadronTarget = nullptr;
	Handle<UnitControl_Aircraft> aircraftTarget;
	UnitControl *targetUC = nullptr; // only a leader's
	Handle<UnitControl_Ship> shipTarget;

	void SetAircraftTarget();
	void SetShipTarget();
	void SetShipTarget(UnitControl *uc_Target);
	LegionAircraftSquadronInfo *GetSquadronTarget() const { return squadronTarget; }
	Handle<UnitControl_Aircraft> GetAircraftTarget() const { return aircraftTarget; }
	Handle<UnitControl_Ship> GetShipTarget() const { return shipTarget; }

	// --- Flight.
	Vec3 currentPoint{0};
	Vec3 wayPoint{0}; // zero: the plan has not chosen one yet
	Vec3 forward{0}, right{0}, up{0};
	Vec3 forwardTD{0}, rightTD{0}; // level
	Vec3 forwardSquard{0};         // the leader's level heading
	float speed = 0;
	float turnDiameter = 0, turnRadius = 0; // of a loop at this speed
	static constexpr float safeAltitude = 0.5f;

	void SetData();
	void ManeuverFree(float limitSpeed, bool safetyCheck);
	void ManeuverCruise(bool safetyCheck);
	float PitchDiameter(float spd) const;
	float DiveAltitude(float spd) const; // the way flown in one full roll
	Vec3 GetPredictionPoint(float time) const { return currentPoint + forward * speed * time; }
	static Vec3 PredictionDeception(Vec3 shootPos, Vec3 deceptionPoint, const UnitControl_Ship &target, float targetRange,
	                                float shootRange);

	// --- Formation.
	void SetSquadronPointInterval(float width, float height, float length) { squadronPointInterval = {width, height, length}; }
	Vec3 GetSquadronPoint(int squadronNum) const; // asked of the leader
	bool GetSquadronCruiseReady() const;
	bool GetSquadronGatheringReady() const; // within a loop of where the leader is bound
	bool GetSquadronAttackChance() const { return Leader().m_AttackCount > 0; }

	// --- The chase camera, for every frame in which it follows this aircraft.
	void CamTargetView(Object &camera);

private:
	// --- Missions. Each is advanced once a frame while the aircraft is alive, and once before that to prepare.
	Routine Mission();
	Routine FlatBomber_Attack();
	Routine SpecialCargo_Attack();

	Routine m_Mission, m_Attack;

	// --- Set-up.
	void SetMotherShip(UnitControl_Ship *motherShip);
	void SetResourceStatus(Obj body);
	void SetEffects();
	void TakeModelPart(Obj part);
	void SetTrail(bool active);
	void Prepare();
	void JoinCargoAircraft();
	void Park();
	bool HasHome() const; // its carrier is afloat

	struct Gear {
		Obj part;
		bool fixed;
	};
	struct Contrail {
		Handle<TrailRenderer> renderer;
		float time;
	};
	Obj m_DackUnit;
	bool m_Prepared = false;
	bool m_TrailsOn = true;
	std::vector<Obj> PropOBJ, WeaponDeco;
	std::vector<Gear> LandingGearOBJ;
	std::vector<ParticleGroup> TrailEff;
	std::vector<Contrail> TrailR;
	ParticleGroup aaHitCloseEff, aaHitEff, fallEff; // empty in casual mode
	Obj m_FallPlace, tipEff;
	Handle<SoundSource> diveSE, engineSE;
	Vec2 diveVolume{0};

	// --- Flight.
	struct Handling;
	void SetMoveStatus();
	void ReadAxes();
	void ManeuverLaunch();
	void ManeuverApproach(float landingDistance, bool safetyCheck);
	void ManeuverLanding(float motherShipSpeed, float touchDownDistance);
	Handling HandlingFor(float speedTarget) const;
	bool RecoverFromDive(Handling &handling, float lowest) const;
	void Steer(Vec3 point, Handling &handling);
	bool IsInsideLoop(Vec3 point) const;
	void ChangeSpeed(const Handling &handling, float upper);
	void Fly(bool safetyCheck);

	Vec3 turnVecSpeed{0}; // pitch, yaw and roll in degrees a second
	Vec3 squadronPointInterval{0};

	// --- From and to the deck.
	void TakeOff();
	void WaitForRunway();
	void RunAlongDeck();
	void ClimbOut();
	void Landing();
	void Approach();
	void TouchDown();
	bool HasDeck() const;
	bool IsComingUp(float within) const;

	float takeOffTime = 0;

	// --- Status and damage.
	void Status();
	void TurnPropellers();
	void MoveGear();
	void ShowFlak();
	void FireGuns();
	void ShowGunfire();
	void SoundDive();
	void Release(ShootType shootType);
	bool Evades(float accuracy) const;
	void SetDamage(int damage, bool lastHit);
	void SetDestroy();

	float aaHitCloseTime = 0, assultTime = 0, bulletEffectTime = 0;
	float propAngle = 0;
	float landingGearValue = 1; // 0 drawn in, 1 out

	// --- The chase camera.
	Vec3 CamDirection();

	Vec3 camVelocity{0};
	float camDistance = 30;
	Handle<UnitControl_Aircraft> camTarget_Aircraft;
	Handle<UnitControl_Ship> camTarget_Ship;
	float camTargetChangeDelay = 0;
};
