#include "facilities/command/manager_dictionary.h"

#include "core/kit/fade_canvas.h"
#include "core/models/model_library.h"
#include "engine/core/layers.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/physics/queries.h"
#include "engine/physics/volume.h"
#include "engine/sound/source.h"
#include "lobby/ships/shown_models.h"

COMPONENT(Manager_Dictionary, camCenter, mainCam, aimUI, coolDown, xClamp, yClamp)

namespace {

constexpr float kTransition = 0.5f;                        // seconds
constexpr float kFieldOfView = 60, kZoomSpeed = 0.5f;      // zooming narrows the view
constexpr Vec2 kWheelLimits{15, 65}, kPinchLimits{20, 60}; // of the field of view
constexpr float kDamping = 0.25f;                          // a physics step
constexpr float kReach = 200;                              // of the camera's rays
constexpr float kAxis = 0.1f;                              // of a pixel of the mouse, and of a notch of its wheel
constexpr Vec2 kRestAngles{60, -20}, kAimAngles{90, -10};  // yaw and pitch of the centre
constexpr Vec2 kPitchLimits{-89, -10};
constexpr float kAbeam = 270;            // the camera's yaw when it looks to port
constexpr float kUsualAspect = 16.f / 9; // on a narrower screen the camera keeps further off
constexpr Vec3 kFirstAim{-100, 0, 0};

float Smooth(float t) { return glm::smoothstep(0.f, 1.f, t); }
Quat Turned(Vec2 angles) { return Euler(angles.y, angles.x, 0); }

void RaiseSteam(const Obj &ship, float length, const Obj &smoke)
{
	constexpr float kUsualLength = 20;
	for(const Obj &anchor : ship->Children())
		if(anchor->GetName().starts_with("Pos_Smoke"))
			Clone(smoke, anchor->GetPosition(), ship->GetRotation(), ship)->SetLocalScale(Vec3(length / kUsualLength));
}

} // namespace

void Manager_Dictionary::FirstStart()
{
	GetObject().SetActive(true);
	Find<FadeCanvas>("Cover")->opacity = 1;
	Find<SoundSource>("Ocean_Dictionary")->Play();
	_mainCam = mainCam->Get<Camera>();
	m_Angles = kRestAngles;
	m_Speed = {0, 0};
	camCenter->SetPose(kZero, Turned(m_Angles));
	mainCam->SetLocalPosition({0, 0, 20});
	ShipChange();
}

void Manager_Dictionary::ShipChange()
{
	_mainCam->fieldOfView = kFieldOfView;
	DictionaryShipSetting();
	Find<FadeCanvas>("Cover")->FadeIn(1);
}

void Manager_Dictionary::DictionaryShipSetting()
{
	HideShip();
	isAimMode = true; // holds the aim button back while she comes in
	const Obj container = Find("Ship_Container");
	const bool wasShownBefore = bool(container->TryFind(shipName));
	shipObject = FetchShip(*container, shipName);
	if(!shipObject)
		return;
	shipObject->SetLocalScale(Vec3(kModelScale));
	shipObject->SetActive(true);
	FitRigToShip();
	if(!wasShownBefore)
		RaiseSteam(shipObject, shipSize.z, Find("Effects/Smoke"));
	FlagSetting();
	ChooseGuns(wasShownBefore);
}

void Manager_Dictionary::HideShip()
{
	if(!shipObject)
		return;
	ClearTurrets();
	FlagEnd();
	std::exchange(shipObject, nullptr)->SetActive(false);
}

// The camera steps back from a new ship, and closes in again.
void Manager_Dictionary::FitRigToShip()
{
	shipSize = shipObject->GetBelow<MeshRenderer>()->GetBounds().Size();
	shipSize.x = std::max(shipSize.x, 0.18f * shipSize.z); // else the bow of a slim hull leaves the picture
	CapsuleVolume &hull = *Find<CapsuleVolume>("Ship_Volume");
	hull.radius = 0.6f * shipSize.x;
	hull.height = 0.75f * shipSize.z;
	hull.Changed();
	camDistanceMinMax = Vec2(0.25f, 1) * (shipSize.z + shipSize.x) * std::max(kUsualAspect / _mainCam->GetAspect(), 1.f);
	_camDist = std::min(mainCam->GetLocalPosition().z + 10, camDistanceMinMax.y);
	mainCam->SetLocalPosition({0, 0, _camDist});
}

void Manager_Dictionary::FlagSetting() const
{
	if(shipFlagName != "None")
		HangFlags(*Find("Flag_Container"), *shipObject->Find("Signal"), shipFlagName);
}

void Manager_Dictionary::FlagEnd() const { HangFlags(*Find("Flag_Container"), *shipObject->Find("Signal"), ""); }

void Manager_Dictionary::AimMode()
{
	if(IsInTransition())
		return;
	aimMode = !aimMode;
	isAimMode = aimMode;
	isCamMode = !aimMode;
	if(isCamMode)
		m_Angles = kRestAngles;
	Reload();
}

// The whole stage goes with its object: sea, islands, sun and camera.
void Manager_Dictionary::ModelingEnd()
{
	HideShip();
	aimMode = isAimMode = isCamMode = isMove = false;
	modeTimer = modeHeightAdjust = 0;
	shipName.clear();
	shipFlagName.clear();
	ShowAimCanvas();
	GetObject().SetActive(false);
}

void Manager_Dictionary::OnStep()
{
	if(!IsInTransition())
		return;
	modeTimer += World::Get().Clock.Delta() / kTransition;
	modeHeightAdjust = 0.5f * shipSize.y * Clamp01(isAimMode ? modeTimer : 1 - modeTimer);
	if(modeTimer <= 1)
		return;
	modeTimer = 0;
	isAimMode = isCamMode = false;
	Reload();
}

void Manager_Dictionary::OnPhysicsStep()
{
	if(!shipObject)
		return;
	if(aimMode) {
		CamRotation_Aim();
		CamDistance();
		CamDistanceAdjust_Aim();
		if(!turretReady)
			CollectTurrets();
	} else {
		CamRotation();
		CamDistance();
		CamDistanceAdjust();
		ReturnTurrets();
	}
	ShowAimCanvas();
}

// A drag is forgotten only here, after its release was seen: it must not fire.
void Manager_Dictionary::OnLateStep()
{
	if(aimMode)
		ServeGuns();
	if(!input::PointerHeld()) {
		touchorigin = {0, 0};
		isMove = false;
	}
}

// --- The camera

// The way that the mouse came before it was pressed is no drag.
void Manager_Dictionary::ReadInput()
{
	const std::vector<Touch> &touches = input::Touches();
	float &view = _mainCam->fieldOfView;
	Vec2 movement{0};
	if(touches.empty() && input::Wheel().y != 0)
		view = std::clamp(view - input::Wheel().y * kAxis * kZoomSpeed * 50, kWheelLimits.x, kWheelLimits.y);
	if(touches.size() == 2 && !aimMode) {
		const Vec2 apart = touches[0].position - touches[1].position, before = apart - touches[0].delta + touches[1].delta;
		view = std::clamp(view + (glm::length(before) - glm::length(apart)) * kZoomSpeed * 0.1f, kPinchLimits.x, kPinchLimits.y);
	} else if(touches.size() == 1 || (touches.empty() && input::MouseHeld() && !input::MouseDown())) {
		movement = touches.empty() ? input::MouseDelta() * kAxis * 0.4f : touches[0].delta * 0.025f;
		if(touchorigin == Vec2(0))
			touchorigin = movement;
		else if(glm::distance(touchorigin, movement) >= 0.1f)
			isMove = true;
	}
	m_Speed = (m_Speed + movement) * (1 - kDamping);
}

void Manager_Dictionary::CamRotation()
{
	if(isUIDrag)
		return;
	ReadInput();
	if(isCamMode)
		return;
	m_Angles = {m_Angles.x + m_Speed.x, std::clamp(m_Angles.y + m_Speed.y, kPitchLimits.x, kPitchLimits.y)};
	camCenter->SetRotation(Turned(m_Angles));
}

void Manager_Dictionary::CamRotation_Aim()
{
	ReadInput();
	if(isAimMode) {
		m_Angles = {mainCam->GetEuler().y, mainCam->GetEuler().x};
		return;
	}
	m_Angles = {std::clamp(m_Angles.x + m_Speed.x, xClamp.x, xClamp.y), std::clamp(m_Angles.y - m_Speed.y, yClamp.x, yClamp.y)};
	mainCam->SetRotation(Turned({kAbeam + 2 * (m_Angles.x - kAbeam), m_Angles.y}));
}

// Keeps about a quarter of her size off the hull, from whichever side.
void Manager_Dictionary::CamDistance()
{
	static const uint32_t s_Hull = LayerBits({"ShipBody"});
	// Longer frames would carry it past the distance, to and fro.
	const auto &clock = World::Get().Clock;
	const float least = camDistanceMinMax.x, step = 8 * std::min(clock.SmoothDelta(), clock.PhysicsDelta());
	const Vec3 eye = mainCam->GetPosition();
	const RayHit hit = SphereCast(eye, 0.5f * least, shipObject->GetPosition() - eye, kReach, s_Hull);
	if(hit && hit.distance > 1.3f * least)
		_camDist = mainCam->GetLocalPosition().z * (1 - step);
	else if(hit && hit.distance < 0.7f * least)
		_camDist = mainCam->GetLocalPosition().z * (1 + step);
}

// The centre follows the camera along her, so that bow and stern can be seen from close by.
Vec3 Manager_Dictionary::RigCenter() const { return mainCam->GetPosition() * Vec3(0, kDamping, 2 * kDamping); }

void Manager_Dictionary::PlaceRig(Vec3 center)
{
	camCenter->SetPosition(
	        {0, Clamp01(center.y) + modeHeightAdjust, std::clamp(center.z, -0.5f * shipSize.z, 0.5f * shipSize.z)});
	const float distance = Lerp(mainCam->GetLocalPosition().z, _camDist, kDamping * 0.25f);
	mainCam->SetLocalPosition({0, 0, std::clamp(distance, camDistanceMinMax.x, camDistanceMinMax.y)});
}

void Manager_Dictionary::CamDistanceAdjust()
{
	if(isCamMode) {
		const float t = Clamp01(modeTimer);
		camCenter->SetRotation(Slerp(aimModeCenterRot, Turned(kRestAngles), t));
		PlaceRig(Lerp(camCenterlastPos, RigCenter(), t));
		_mainCam->fieldOfView = Lerp(_mainCam->fieldOfView, kFieldOfView, t);
		mainCam->LookAt(Lerp(aimPoint, camCenter->GetPosition(), Smooth(t)));
	} else {
		modeHeightAdjust = 0;
		PlaceRig(RigCenter());
		mainCam->LookAt(camCenter->GetPosition());
	}
	camModeCenterRot = camCenter->GetRotation();
}

void Manager_Dictionary::CamDistanceAdjust_Aim()
{
	static const uint32_t s_Water = LayerBits({"Water"});
	if(isAimMode) {
		const float t = Clamp01(modeTimer);
		aimPoint = Lerp(camCenter->GetPosition(), kFirstAim, Smooth(t));
		camCenter->SetRotation(Slerp(camModeCenterRot, Turned(kAimAngles), t));
		_mainCam->fieldOfView = Lerp(_mainCam->fieldOfView, kFieldOfView, t);
		mainCam->LookAt(aimPoint);
	} else {
		// Looking ahead moves the camera aft, so that she stays in the picture.
		camCenter->SetPosition(camCenter->GetPosition() - kForward * (mainCam->GetEuler().y - kAbeam) * 0.075f);
		// A view that meets no water keeps the last point.
		if(const RayHit hit = Raycast(mainCam->GetPosition(), mainCam->Forward(), kReach, s_Water))
			aimPoint = hit.point;
	}
	PlaceRig(RigCenter());
	aimModeCenterRot = camCenter->GetRotation();
	camCenterlastPos = camCenter->GetPosition();
}
