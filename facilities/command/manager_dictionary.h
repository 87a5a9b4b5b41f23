#pragma once
// The collection's ship viewer: one model on a small sea. The camera circles her, or looks across her to the open
// water, where her main turrets follow the view and a tap fires a salvo.

#include "core/kit/singleton.h"

namespace engine {
class Camera;
class ParticleSystem;
} // namespace engine

class Manager_Dictionary : public Orvendale::Singleton<Manager_Dictionary> {
public:
	std::string shipName;                 // of the model; set before FirstStart and ShipChange
	bool isMove = false;                  // the pointer that is down has been dragged
	bool isUIDrag = false;                // drags belong to a list in front
	Vec2 xClamp{240, 300}, yClamp{2, 20}; // of the view while aiming

	void FirstStart();
	void ShipChange();
	void AimMode(); // there or back; ignored during a transition
	void ModelingEnd();
	bool IsInTransition() const { return isCamMode || isAimMode; }

	void OnStep() override;
	void OnPhysicsStep() override;
	void OnLateStep() override;

private:
	struct Turret {
		Obj object, dot;
		Quat rest;
	};

	void DictionaryShipSetting();
	void ReadInput();
	void CamRotation();
	void CamRotation_Aim();
	void CamDistance();
	void CamDistanceAdjust();
	void CamDistanceAdjust_Aim();
	void PlaceRig(Vec3 center);
	Vec3 RigCenter() const;
	void ShowAimCanvas() const;

	void CollectTurrets();
	void Arm(const Obj &turret);
	void ClearTurrets();
	void TrainTurret(const Turret &turret) const;
	void Fire();
	void Reload();

	Obj camCenter, mainCam, shipObject, aimUI;
	Handle<Camera> _mainCam;
	Vec3 shipSize{0}, aimPoint{0}, camCenterlastPos{0};
	bool dictionarySetting = false, aimMode = false;
	bool isCamMode = false, isAimMode = false; // a transition into that mode runs
	float modeTimer = 0, modeHeightAdjust = 0;
	Vec2 touchorigin{0}, m_Speed{0}, m_Angles{0}; // x is yaw, y pitch
	Vec2 camDistanceMinMax{0};
	float _camDist = 0;
	Quat camModeCenterRot{1, 0, 0, 0}, aimModeCenterRot{1, 0, 0, 0};

	std::vector<Turret> aimShipTurrets;
	std::vector<Handle<ParticleSystem>> particles;
	int m_GunClass = -1; // -1: she has no guns that fire here
	float turretSpeed = 0, coolTime = 0;
	bool turretReady = false;
};
