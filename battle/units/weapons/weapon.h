#pragma once
// One mount group of a ship: the turrets of one kind of weapon that stand under one node of her
// model and share a fire arc, a target and an aim marker. A battle has some 700 mounts, so a turret
// is aimed as a number; its node is turned only when it is drawn, fires or may be hit.
#include "battle/units/battle_space.h"
#include "core/records/enums.h"

class UnitControl;
class UnitControl_Ship;
struct O_ShipSpecStatus;

class UnitControl_Weapon {
public:
	struct Turret {
		Obj m_Turret, m_Muzzle;
		int m_GunType = 0, m_Barrel = 1;
		int m_ModuleNum = -1; // anti-air mounts have none
		float m_ReloadInterval = 0;
		float m_ReloadTime = kNever; // when it is loaded, on the game's clock
		float m_Precision = 0;            // main guns: how far from the marker shells may fall
		float m_SalvoAngle = 0;           // torpedoes: the fan
		float fireTimer = 0;              // anti-air: the next flash
		bool m_AimOut = false;            // outside its firing arc
		bool m_AimNear = false;           // points at the target
		bool m_AimReady = false;

		// Its pivot as seen from the weapon root, at the world's scale.
		Vec3 m_Standard{0}, m_StandardF{0, 0, 1}, m_StandardR{1, 0, 0};
		float m_Yaw = 0, m_Sin = 0, m_Cos = 1; // from the direction in which it rests
		bool m_NodeStale = false;

		// A salvo of torpedoes leaves tube by tube.
		int salvosWaiting = 0;
		int nextTube = -1; // none: no salvo is under way
		float nextTubeTime = 0;
	};

	// The turrets are those children of the group's node that the ship's specification names.
	UnitControl_Weapon(UnitControl &requester, ShootType shootType, WeaponMount mount, Vec3 look, Object &root);
	// An anti-air sector, from mounts that stand anywhere below the weapon root.
	UnitControl_Weapon(UnitControl &requester, ShootType shootType, WeaponMount mount, Vec3 look, Object &root,
	                   const std::vector<Obj> &turrets);

	// --- One step of the firing cycle.
	void ReadyControl(); // main guns and torpedoes
	void ReadyControl_SecondaryGun();
	void ReadyControl_AAGun(Vec3 direction); // zero: back to rest
	// Goes on with the salvos of torpedoes that have begun, whatever has become of ship and target.
	void TorpedoShoot();

	// Turns the nodes to where the turrets point.
	void PoseTurrets();

	// --- For the helm and the camera.
	bool IsFirstLoaded() const;
	UnitControl *GetTarget_UC() const { return m_Target_UC; }
	// One by chance, for a camera to ride on; none in a group without turrets.
	Obj GetTurret();
	// The target's object when this group is about to fire at her.
	Obj GetAimedCheck(const UnitControl_Ship &target) const;
	// Whichever of the two groups fires first.
	UnitControl_Weapon *GetTargetCheck(UnitControl_Weapon *other, float limitTime);

	UnitControl *m_UnitControl = nullptr;
	bool m_IsReady = false; // its node had children
	ShootType m_ShootType = ShootType::None;
	WeaponMount m_WeaponMount = WeaponMount::Around;
	Obj m_Root;
	std::vector<Turret> m_Turrets;
	std::vector<std::vector<int>> m_TurretGroup; // anti-air mounts that turn as one, the leader first
	float m_RotAngle = 0, m_FireAngle = 0;       // half of the traverse and of the firing arc
	float m_RotSpeed = 0, m_ShootRange = 0;
	UnitControl *m_Target_UC = nullptr;
	Vec3 m_PredictionPoint{0}; // the aim marker
	float m_TargetRange = 0;
	std::string reloadText;

private:
	// The weapon root and the shooter, as they lie in this frame.
	struct Stance {
		Vec3 position;
		Quat rotation, inverse;
		Vec3 shootPos;
		bool playing;
	};

	// --- weapon.cpp
	bool Begin(UnitControl &requester, ShootType shootType, WeaponMount mount, Object &root);
	void AcceptTurret(Object &node, Object &muzzle);
	void Finish(Vec3 look);
	void MakePivot(Turret &turret, Vec3 look);
	void GroupTurrets();
	void RefreshStatus();
	void RefreshReload(Turret &turret, const O_ShipSpecStatus &spec) const;
	void SetReloadText();
	UnitControl_Ship &Ship() const;

	// --- aiming.cpp
	Stance GetStance() const;
	void SetPredictionPoint(const Stance &stance, bool loaded);
	void PredictionDeception(Vec3 shootPos);
	void MeasureRange(Vec3 shootPos);
	void FixTolerances();
	bool TurretReady(Turret &turret, const Stance &stance);
	void TurretReady(Vec3 direction);
	void Traverse(Turret &turret, Vec2 aim, bool hasTarget);
	bool RangeReady() const;
	static void Pose(Turret &turret);

	// --- firing.cpp
	void SetTarget();
	void SetTarget(const Turret &turret, const Stance &stance);
	bool ReadyToFire(Turret &turret, const Stance &stance);
	void MainGunShoot(Turret &turret);
	void SecondaryGunShoot(Turret &turret);
	void LaunchTube(Turret &turret);
	void TurretFireReady();

	Obj m_WeaponRoot;
	int m_SpecRevision = -1; // of the specification that the numbers above come from
	float m_ShootSpeed = 0;
	float predictionPointInterval = 0;
	float m_AimNearTarget = 0, m_AimNearDampingTarget = 0; // tangents: to come on target, and to stay there
	float m_TorpedoShootTime = 0;                          // the next salvo waits for it
	bool m_AtRest = false;                                 // an anti-air sector with nothing to do
	bool m_CarriesCamera = false;
};

// The node on a turret from which its shots leave; none on what is no turret.
Obj FindMuzzle(const Object &turret);
