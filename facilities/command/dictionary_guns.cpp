// The guns of the ship viewer. Shells are particles: each barrel has a system that throws one.

#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/draw/camera.h"
#include "engine/effects/particles.h"
#include "engine/input/input.h"
#include "engine/sound/source.h"
#include "engine/ui/graphic.h"
#include "facilities/command/manager_dictionary.h"
#include "specs/ship_spec.h"

struct Manager_Dictionary::GunClass {
	const char *name;           // in the model's name; its shell and its sound bear it too
	float newSpeed, knownSpeed; // of the turrets, on a model shown for the first time and on one shown before
	float spacing[3];           // of two, three and four barrels
};

// Throws up a column of water where a shell comes down.
class ShellSplash : public Component {
public:
	Obj splash; // one for all shells of a calibre

	void OnParticleCollision(Object &water) override
	{
		for(const ParticleCollision &hit : Get<ParticleSystem>()->GetCollisions(water)) {
			splash->SetPosition(hit.point);
			for(const Handle<ParticleSystem> &spray : splash->GetAllBelow<ParticleSystem>())
				spray->Emit(spray->bursts.front().count);
		}
	}
};
COMPONENT(ShellSplash, splash)

namespace {

constexpr float kReload = 2.5f;  // seconds
constexpr float kElevation = 15; // of all guns
constexpr float kHaste = 2.5f;   // shells fly this much faster than the arc asks, and fall by its square

bool Holds(const std::string &name, const char *word) { return name.find(word) != std::string::npos; }

// A camouflaged model has no row of its own.
Ref<O_ShipSpecStatus> SpecOfModel(const std::string &model)
{
	const Records<O_ShipSpecStatus> &ships = Tables().ShipSpecStatusList;
	if(const Ref<O_ShipSpecStatus> &plain = FindBy(ships, &O_ShipSpecStatus::ObjectResourceIndex, model))
		return plain;
	const Ref<CamouflageStatus> &paint = FindBy(Tables().CamouflageStatusList, &CamouflageStatus::ShipResourceIndex, model);
	return paint ? FindIndex(ships, paint->ShipIndex) : nullptr;
}

int BarrelsOf(const std::string &model, const std::string &turret)
{
	const Ref<O_ShipSpecStatus> spec = SpecOfModel(model);
	if(!spec || !spec->MainGun.UseCheck)
		return 1;
	const auto &mounts = spec->MainGun.ResourceIndex;
	const auto mount = std::ranges::find(mounts, turret);
	return mount == mounts.end() ? 1 : int(Nearest(spec->MainGun.Barrel, int(mount - mounts.begin())));
}

// Of a shell that comes down at that range one unit below the muzzle, under a gravity of 5.
float LaunchSpeed(float range)
{
	const float elevation = kElevation * kDegToRad;
	return std::sqrt(2.5f * range * range / (range * std::tan(elevation) + 1)) / std::cos(elevation);
}

bool IsTriggerReleased()
{
	const std::vector<Touch> &touches = input::Touches();
	return input::MouseUp() || (touches.size() == 1 && touches[0].phase == TouchPhase::Ended);
}

} // namespace

void Manager_Dictionary::ChooseGuns(bool wasShownBefore)
{
	static constexpr GunClass kClasses[] = {{"BB", 0.002f, 0.004f, {2, 0.8f, 0.8f}},
	                                        {"CL", 0.004f, 0.006f, {1.5f, 0.6f, 0.6f}},
	                                        {"DD", 0.006f, 0.008f, {1, 0.35f, 0.4f}}};
	const auto guns = std::ranges::find_if(kClasses, [this](const GunClass &each) { return Holds(shipName, each.name); });
	m_Guns = guns == std::end(kClasses) ? nullptr : guns;
	if(m_Guns)
		turretSpeed = wasShownBefore ? m_Guns->knownSpeed : m_Guns->newSpeed;
}

// Starboard turrets ("MainR") can't bear on the target and stay as they are.
void Manager_Dictionary::CollectTurrets()
{
	for(const Obj &group : shipObject->Children())
		if(group->IsActiveSelf() && Holds(group->GetName(), "Main") && !Holds(group->GetName(), "R"))
			for(const Obj &turret : group->Children()) {
				const Obj dot = Clone(aimUI->Find("Dot"), aimUI);
				dot->SetActive(true);
				aimShipTurrets.push_back({turret, dot, turret->GetLocalRotation()});
				Arm(turret);
			}
	Show(aimUI, "Group_Armed", !particles.empty());
	Show(aimUI, "Group_Unarmed", particles.empty());
	turretReady = true;
}

void Manager_Dictionary::Arm(const Obj &turret)
{
	Obj muzzle = turret->TryFind("Pos_Gunfire");
	if(!muzzle)
		muzzle = turret->TryFind("Pos_GunFire");
	if(!muzzle || !m_Guns)
		return;
	const int barrels = BarrelsOf(shipName, turret->GetName());
	const float spacing = barrels >= 2 && barrels <= 4 ? m_Guns->spacing[barrels - 2] : 0;
	for(int i = 0; i < barrels; i++) {
		const Obj shell = Clone(Find("Effects")->Find(m_Guns->name), muzzle);
		shell->SetLocalPosition({spacing * (0.5f * float(barrels - 1) - float(i)), 0, 0});
		shell->SetLocalScale(kOne / muzzle->GetScale());
		shell->SetRotation(turret->GetRotation() * Euler(-kElevation, 0, 0));
		particles.push_back(shell->Get<ParticleSystem>());
	}
}

void Manager_Dictionary::ClearTurrets()
{
	for(const Turret &turret : std::exchange(aimShipTurrets, {})) {
		turret.object->SetLocalRotation(turret.rest);
		Destroy(turret.dot);
	}
	for(const Handle<ParticleSystem> &shell : std::exchange(particles, {}))
		Destroy(&shell->GetObject());
	turretReady = false;
}

void Manager_Dictionary::ReturnTurrets() const
{
	const float share = turretSpeed * World::Get().Clock.PhysicsDelta() * 100;
	for(const Turret &turret : aimShipTurrets)
		turret.object->SetLocalRotation(Slerp(turret.object->GetLocalRotation(), turret.rest, share));
}

void Manager_Dictionary::ServeGuns()
{
	if(!isAimMode)
		coolTime -= World::Get().Clock.Delta();
	for(const Turret &turret : aimShipTurrets)
		TrainTurret(turret);
	if(coolTime < 0 && IsTriggerReleased() && !isMove && !particles.empty())
		Fire();
}

// Its dot shows across the screen where it points.
void Manager_Dictionary::TrainTurret(const Turret &turret) const
{
	Object &mount = *turret.object;
	const Vec3 toward = (aimPoint - mount.GetPosition()) * Vec3(1, 0, 1);
	mount.SetRotation(RotateTowards(mount.GetRotation(), LookRotation(toward), turretSpeed * kRadToDeg));

	const Vec3 seen = _mainCam->WorldToViewport(mount.Forward() * glm::length(toward) + kForward * mount.GetPosition().z);
	const float across = (Clamp01(seen.x) - 0.5f) * aimUI->Layout()->GetRect().width;
	LayoutRect &dot = *turret.dot->Layout();
	dot.SetAnchoredPosition({Lerp(dot.GetAnchoredPosition().x, across, 0.25f), 0});
}

// All shells get the speed that carries the first turret's to the target.
void Manager_Dictionary::Fire()
{
	const float speed = kHaste * LaunchSpeed(glm::distance(aimPoint, aimShipTurrets.front().object->GetPosition()));
	for(const Handle<ParticleSystem> &shell : particles) {
		shell->speed = Vec2(speed);
		shell->Play();
	}
	SoundSource &sound = *Find("Audio")->Find<SoundSource>(m_Guns->name);
	sound.pitch = EffectRandom().Range(0.75f, 1.f);
	sound.Play();
	Reload();
}

void Manager_Dictionary::Reload() { coolTime = kReload; }

// It grows and fades in during the middle half of a transition.
void Manager_Dictionary::ShowAimCanvas() const
{
	const float t = Clamp01(2 * modeTimer - 0.5f), shown = aimMode ? (isAimMode ? t : 1) : (isCamMode ? 1 - t : 0);
	aimUI->Get<CanvasGroup>()->SetAlpha(shown);
	aimUI->SetLocalScale(Vec3(std::max(shown, 0.01f)));
	coolDown->SetFill(1 - coolTime / kReload);
	Show(aimUI, "Group_Armed/Text_Ready", coolTime < 0);
	Show(aimUI, "Group_Armed/Text_Reloading", coolTime >= 0);
}
