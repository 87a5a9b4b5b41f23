#include "facilities/command/manager_dictionary.h"

#include "core/kit/elements.h"
#include "core/kit/fade_canvas.h"
#include "core/kit/manager_bundle_data.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "specs/ship_spec.h"
#include "engine/draw/camera.h"
#include "engine/effects/particles.h"
#include "engine/input/input.h"
#include "engine/physics/queries.h"
#include "engine/physics/volume.h"
#include "engine/sound/source.h"

COMPONENT(Manager_Dictionary, xClamp, yClamp)

// Throws up a column of water where one of the viewer's shells comes down.
class ShellSplash : public Component {
public:
	void OnParticleCollision(Object &water) override
	{
		const Obj splash = Manager_Dictionary::Instance()->GetObject().Find("Splash");
		for(const ParticleCollision &hit : Get<ParticleSystem>()->GetCollisions(water)) {
			splash->SetPosition(hit.point);
			for(const Handle<ParticleSystem> &spray : splash->GetAllBelow<ParticleSystem>())
				spray->Emit(spray->bursts.empty() ? 1 : spray->bursts.front().count);
		}
	}
};
COMPONENT(ShellSplash)

namespace {

constexpr float kFieldOfView = 60, kDamping = 0.25f, kZoomSpeed = 0.5f, kReach = 200, kReload = 2.5f, kModelScale = 0.1f;
constexpr float kAxis = 0.1f;                // of a pixel of the mouse, and of a notch of its wheel
constexpr float kElevation = 15 * kDegToRad; // of all guns
constexpr Vec2 kRestAngles{60, -20};
constexpr Vec3 kFirstAim{-100, 0, 0};

struct GunClass {
	const char *name;
	float newSpeed, knownSpeed; // radians a frame, on a model shown for the first time and on one shown before
	float spacing[3];           // of two, three and four barrels
};
constexpr GunClass kGunClasses[] = {{"BB", 0.002f, 0.004f, {2, 0.8f, 0.8f}},
                                    {"CL", 0.004f, 0.006f, {1.5f, 0.6f, 0.6f}},
                                    {"DD", 0.006f, 0.008f, {1, 0.35f, 0.4f}}};

bool Holds(const std::string &name, const char *word) { return name.find(word) != std::string::npos; }
float Smooth(float t) { return glm::smoothstep(0.f, 1.f, t); }

// "BB_us_Iowa" lies in "shipobject_us".
std::string BundleOf(const std::string &model)
{
	const size_t start = model.find('_') + 1;
	std::string nation = model.substr(start, model.find('_', start) - start);
	std::ranges::transform(nation, nation.begin(), [](char letter) { return char(std::tolower(letter)); });
	return "shipobject_" + nation;
}

int BarrelsOf(const std::string &model, const std::string &turret)
{
	const Ref<O_ShipSpecStatus> &spec = FindBy(Tables().ShipSpecStatusList, &O_ShipSpecStatus::ObjectResourceIndex, model);
	if(!spec || !spec->MainGun.UseCheck)
		return 1;
	const auto &mounts = spec->MainGun.ResourceIndex;
	const auto mount = std::ranges::find(mounts, turret);
	return mount == mounts.end() ? 1 : int(Nearest(spec->MainGun.Barrel, int(mount - mounts.begin())));
}

} // namespace

void Manager_Dictionary::FirstStart()
{
	camCenter = Find("Cam_Container");
	mainCam = camCenter->Find("Camera");
	_mainCam = mainCam->Get<Camera>();
	aimUI = Find("AimUI/Group");
	GetObject().SetActive(true);
	Find("Cover")->Get<FadeCanvas>()->opacity = 1;
	Find("Ocean_Dictionary")->Get<SoundSource>()->Play();
	mainCam->SetLocalPosition({0, 0, 20});
	m_Angles = kRestAngles;
	m_Speed = {0, 0};
	camCenter->SetEuler({m_Angles.y, m_Angles.x, 0});
	dictionarySetting = true;
	ShipChange();
}

void Manager_Dictionary::ShipChange()
{
	_mainCam->fieldOfView = kFieldOfView;
	DictionaryShipSetting();
	Find("Cover")->Get<FadeCanvas>()->FadeIn(1);
}

void Manager_Dictionary::DictionaryShipSetting()
{
	ClearTurrets();
	isAimMode = true; // holds the aim button back while she comes in
	if(shipObject)
		shipObject->SetActive(false);
	const Obj container = Find("Ship_Container"), known = shipName.empty() ? nullptr : container->TryFind(shipName);
	shipObject = known;
	if(!known && !shipName.empty())
		if(const Obj original = Manager_BundleData::Instance()->GetGameObject(BundleOf(shipName), shipName))
			shipObject = Clone(original, container);
	if(!shipObject)
		return;
	shipObject->SetName(shipName);
	shipObject->SetLocalPosition(kZero);
	shipObject->SetLocalScale(Vec3(kModelScale));
	shipObject->SetActive(true);

	shipSize = shipObject->GetBelow<MeshRenderer>()->GetBounds().Size();
	const Handle<CapsuleVolume> hull = Find("Ship_Volume")->Get<CapsuleVolume>();
	hull->radius = 0.6f * shipSize.x;
	hull->height = 0.75f * shipSize.z;
	hull->Changed();
	camDistanceMinMax = Vec2(0.25f, 1) * (shipSize.z + shipSize.x);
	_camDist = std::min(mainCam->GetLocalPosition().z + 10, camDistanceMinMax.y);
	mainCam->SetLocalPosition({0, 0, _camDist});

	const auto guns = std::ranges::find_if(kGunClasses, [this](const GunClass &each) { return Holds(shipName, each.name); });
	m_GunClass = guns == std::end(kGunClasses) ? -1 : int(guns - kGunClasses);
	if(m_GunClass >= 0)
		turretSpeed = known ? guns->knownSpeed : guns->newSpeed;
}

void Manager_Dictionary::AimMode()
{
	if(IsInTransition())
		return;
	aimMode = !aimMode;
	(aimMode ? isAimMode : isCamMode) = true;
	Reload();
}

// The whole stage goes with its object: sea, island, sun and camera.
void Manager_Dictionary::ModelingEnd()
{
	ClearTurrets();
	dictionarySetting = aimMode = isAimMode = isCamMode = isMove = false;
	modeTimer = modeHeightAdjust = 0;
	shipName.clear();
	GetObject().SetActive(false);
}

void Manager_Dictionary::OnStep()
{
	if(!dictionarySetting || !IsInTransition())
		return;
	modeTimer += 2 * World::Get().Clock.Delta();
	modeHeightAdjust = 0.5f * shipSize.y * Clamp01(isAimMode ? modeTimer : 1 - modeTimer);
	if(modeTimer <= 1)
		return;
	modeTimer = 0;
	isAimMode = isCamMode = false;
	Reload();
}

void Manager_Dictionary::OnPhysicsStep()
{
	if(!dictionarySetting || !shipObject)
		return;
	ShowAimCanvas();
	if(aimMode) {
		CamRotation_Aim();
		CamDistance();
		CamDistanceAdjust_Aim();
		if(!turretReady)
			CollectTurrets();
		return;
	}
	CamRotation();
	CamDistance();
	CamDistanceAdjust();
	for(const Turret &turret : aimShipTurrets)
		turret.object->SetRotation(
		        Slerp(turret.object->GetRotation(), turret.rest, turretSpeed * World::Get().Clock.PhysicsDelta() * 100));
}

// A drag is forgotten only here, after its release was seen: it must not fire.
void Manager_Dictionary::OnLateStep()
{
	const std::vector<Touch> &touches = input::Touches();
	if(aimMode && turretReady) {
		if(!isAimMode)
			coolTime -= World::Get().Clock.Delta();
		SetFill(aimUI, "Gauge/Image_FG", 1 - coolTime / kReload);
		for(const Turret &turret : aimShipTurrets)
			TrainTurret(turret);
		const bool isReleased = input::MouseUp() || (touches.size() == 1 && touches[0].phase == TouchPhase::Ended);
		if(coolTime < 0 && isReleased && !isMove && !aimShipTurrets.empty())
			Fire();
	}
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
		view = std::clamp(view - input::Wheel().y * kAxis * kZoomSpeed * 50, 15.f, 65.f);
	if(touches.size() == 2 && !aimMode) {
		const Vec2 apart = touches[0].position - touches[1].position, before = apart - touches[0].delta + touches[1].delta;
		view = std::clamp(view + (glm::length(before) - glm::length(apart)) * kZoomSpeed * 0.1f, 20.f, 60.f);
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
	m_Angles = isCamMode ? kRestAngles : Vec2(m_Angles.x + m_Speed.x, std::clamp(m_Angles.y + m_Speed.y, -89.f, -10.f));
	camCenter->SetEuler({m_Angles.y, m_Angles.x, 0});
}

void Manager_Dictionary::CamRotation_Aim()
{
	ReadInput();
	if(isAimMode) {
		m_Angles = {mainCam->GetEuler().y, mainCam->GetEuler().x};
		return;
	}
	m_Angles = {std::clamp(m_Angles.x + m_Speed.x, xClamp.x, xClamp.y), std::clamp(m_Angles.y - m_Speed.y, yClamp.x, yClamp.y)};
	mainCam->SetEuler({m_Angles.y, 2 * m_Angles.x - 270, 0});
}

// Keeps about a quarter of her size off the hull, from whichever side.
void Manager_Dictionary::CamDistance()
{
	const float least = camDistanceMinMax.x, step = 8 * World::Get().Clock.SmoothDelta();
	const Vec3 eye = mainCam->GetPosition();
	const RayHit hit = SphereCast(eye, 0.5f * least, shipObject->GetPosition() - eye, kReach, 1u << Find("Ship_Volume")->Layer);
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
		camCenter->SetRotation(Slerp(aimModeCenterRot, Euler(kRestAngles.y, kRestAngles.x, 0), t));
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
	if(isAimMode) {
		const float t = Clamp01(modeTimer);
		aimPoint = Lerp(camCenter->GetPosition(), kFirstAim, Smooth(t));
		camCenter->SetRotation(Slerp(camModeCenterRot, Euler(-10, 90, 0), t));
		_mainCam->fieldOfView = Lerp(_mainCam->fieldOfView, kFieldOfView, t);
		mainCam->LookAt(aimPoint);
	} else {
		camCenter->SetPosition(camCenter->GetPosition() + kForward * (mainCam->GetEuler().y - 270) * -0.075f);
		// A view that meets no water keeps the last point.
		if(const RayHit hit = Raycast(mainCam->GetPosition(), mainCam->Forward(), kReach, 1u << Find("Water")->Layer))
			aimPoint = hit.point;
	}
	PlaceRig(RigCenter());
	aimModeCenterRot = camCenter->GetRotation();
	camCenterlastPos = camCenter->GetPosition();
}

void Manager_Dictionary::ShowAimCanvas() const
{
	const float t = Clamp01(2 * modeTimer - 0.5f), shown = aimMode ? (isAimMode ? t : 1) : (isCamMode ? 1 - t : 0);
	aimUI->Get<CanvasGroup>()->SetAlpha(shown);
	aimUI->SetLocalScale(Vec3(std::max(shown, 0.01f)));
}

// --- The guns

// Starboard turrets ("MainR") can't bear on the target and stay as they are.
void Manager_Dictionary::CollectTurrets()
{
	for(const Obj &group : shipObject->Children())
		if(group->IsActiveSelf() && Holds(group->GetName(), "Main") && !Holds(group->GetName(), "R"))
			for(const Obj &turret : group->Children()) {
				aimShipTurrets.push_back({turret, Clone(aimUI->Find("Dot"), aimUI), turret->GetRotation()});
				aimShipTurrets.back().dot->SetActive(true);
				Arm(turret);
			}
	turretReady = true;
}

void Manager_Dictionary::Arm(const Obj &turret)
{
	const Obj muzzle = turret->TryFind("Pos_Gunfire") ? turret->Find("Pos_Gunfire") : turret->TryFind("Pos_GunFire");
	if(!muzzle || m_GunClass < 0)
		return;
	const GunClass &guns = kGunClasses[m_GunClass];
	const int barrels = BarrelsOf(shipName, turret->GetName());
	const float spacing = barrels >= 2 && barrels <= 4 ? guns.spacing[barrels - 2] : 0;
	for(int i = 0; i < barrels; i++) {
		const Obj effect = Clone(Find("Effects")->Find(guns.name), muzzle);
		effect->SetLocalPosition({spacing * (0.5f * float(barrels - 1) - float(i)), 0, 0});
		effect->SetLocalScale(kOne / muzzle->GetScale());
		effect->SetRotation(turret->GetRotation() * Euler(-kElevation * kRadToDeg, 0, 0));
		particles.push_back(effect->Get<ParticleSystem>());
	}
}

void Manager_Dictionary::ClearTurrets()
{
	for(const Turret &turret : std::exchange(aimShipTurrets, {})) {
		turret.object->SetRotation(turret.rest);
		Destroy(turret.dot);
	}
	for(const Handle<ParticleSystem> &effect : std::exchange(particles, {}))
		Destroy(&effect->GetObject());
	turretReady = false;
}

void Manager_Dictionary::TrainTurret(const Turret &turret) const
{
	const Vec3 place = turret.object->GetPosition(), toward = (aimPoint - place) * Vec3(1, 0, 1);
	turret.object->SetRotation(RotateTowards(turret.object->GetRotation(), LookRotation(toward), turretSpeed * kRadToDeg));

	const Vec3 seen = _mainCam->WorldToViewport(turret.object->Forward() * glm::length(toward) + kForward * place.z);
	const float width = aimUI->Layout()->GetRect().width;
	LayoutRect &dot = *turret.dot->Layout();
	dot.SetAnchoredPosition({Lerp(dot.GetAnchoredPosition().x, (Clamp01(seen.x) - 0.5f) * width, 0.25f), 0});
}

// All shells get the speed that carries the first turret's to the target.
void Manager_Dictionary::Fire()
{
	const float range = glm::distance(aimPoint, aimShipTurrets.front().object->GetPosition());
	const float speed = std::sqrt(2.5f * range * range / (range * std::tan(kElevation) + 1)) / std::cos(kElevation);
	for(const Handle<ParticleSystem> &effect : particles) {
		effect->speed = Vec2(2.5f * speed);
		effect->Play();
	}
	if(m_GunClass >= 0) {
		SoundSource &sound = *Find("Audio")->Find<SoundSource>(kGunClasses[m_GunClass].name);
		sound.pitch = EffectRandom().Range(0.75f, 1.f);
		sound.Play();
	}
	Reload();
}

void Manager_Dictionary::Reload() { coolTime = kReload; }
