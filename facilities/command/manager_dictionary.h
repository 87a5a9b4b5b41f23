#pragma once
// The collection's ship viewer: one model on a small sea, lying along z. In camera mode the view circles her. In aim
// mode it looks across her to port, where her main turrets follow it and a tap fires a salvo.
// The stage and the camera are in manager_dictionary.cpp, the guns in dictionary_guns.cpp.

#include "core/kit/singleton.h"

namespace engine {
class Camera;
class Image;
class ParticleSystem;
} // namespace engine

class Manager_Dictionary : public Orvendale::Singleton<Manager_Dictionary> {
public:
	// --- Set in the scene
	Obj camCenter, mainCam; // the camera hangs on this centre
	Obj aimUI;
	Handle<Image> coolDown;               // the reload gauge
	Vec2 xClamp{240, 300}, yClamp{2, 20}; // of the view while aiming

	// --- Set before FirstStart and ShipChange
	std::string shipName;     // of the model
	std::string shipFlagName; // of a set of signal flags; none if empty or "None"

	bool isMove = false;   // the pointer that is down has been dragged
	bool isUIDrag = false; // drags belong to a list in front

	void FirstStart();
	void ShipChange();
	void AimMode(); // there or back; ignored during a transition
	void ModelingEnd();
	bool IsInTransition() const { return isCamMode || isAimMode; }

	void OnCreated() override { Register(Lives::WithScene); }
	void OnStep() override;
	void OnPhysicsStep() override;
	void OnLateStep() override;

private:
	struct GunClass;
	struct Turret {
		Obj object, dot;
		Quat rest; // on the ship
	};

	void DictionaryShipSetting();
	void HideShip();
	void FitRigToShip();
	void FlagSetting() const;
	void FlagEnd() const;

	void ReadInput();
	void CamRotation();
	void CamRotation_Aim();
	void CamDistance();
	void CamDistanceAdjust();
	void CamDistanceAdjust_Aim();
	void PlaceRig(Vec3 center);
	Vec3 RigCenter() const;

	void ChooseGuns(bool wasShownBefore);
	void CollectTurrets();
	void Arm(const Obj &turret);
	void ClearTurrets();
	void ReturnTurrets() const;
	void ServeGuns();
	void TrainTurret(const Turret &turret) const;
	void Fire();
	void Reload();
	void ShowAimCanvas() const;

	Obj shipObject;
	Vec3 shipSize{0};
	bool aimMode = false;
	bool isCamMode = false, isAimMode = false; // a transition into that mode runs
	float modeTimer = 0;                       // how far, 0 to 1

	Handle<Camera> _mainCam;
	Vec2 touchorigin{0};          // the first movement of the drag under way
	Vec2 m_Speed{0}, m_Angles{0}; // x is yaw, y pitch
	Vec2 camDistanceMinMax{0};    // from the centre
	float _camDist = 0;           // the distance that the camera heads for
	float modeHeightAdjust = 0;   // raises the centre while aiming
	Vec3 aimPoint{0};             // where the view meets the water
	Vec3 camCenterlastPos{0};     // this and the two rotations: where a transition sets out from
	Quat camModeCenterRot{1, 0, 0, 0}, aimModeCenterRot{1, 0, 0, 0};

	const GunClass *m_Guns = nullptr; // none: her turrets train, but are silent
	std::vector<Turret> aimShipTurrets;
	std::vector<Handle<ParticleSystem>> particles; // a shell for each barrel
	float turretSpeed = 0;                         // radians a frame
	float coolTime = 0;                            // seconds until she may fire
	bool turretReady = false;
};
