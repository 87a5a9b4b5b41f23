/*
 * Dresses the harbour for the hour of the day and shows the flagship at the quay. OnEnabled and
 * Refresh only clear m_IsSet; the next OnLateStep then does everything in one pass. SetColors goes
 * first there, because it mixes the colours that SetLights and SetSea apply. OnStep just keeps the
 * sounds of sea and train drifting. Colours are written into shared materials, so OnDisabled has
 * to put them back.
 */
#include "lobby/harbour/naval_base.h"

#include "core/kit/fade_canvas.h"
#include "core/kit/manager_bundle_data.h"
#include "core/models/model_library.h"
#include "engine/draw/environment.h"
#include "engine/draw/renderer.h"
#include "engine/effects/particles.h"
#include "engine/motion/animation.h"
#include "engine/sound/source.h"

COMPONENT(NavalBase_Controller, flagShip, useSystemTime, customTime, fadeCanvas, redTime, whiteTime, blueTime, darkTime, redOcean,
          whiteOcean, blueOcean, darkOcean, redCut, whiteCut, blueCut, darkCut)

namespace {

constexpr float kShipScale = 0.01f; // on the stage, which has its own
constexpr float kDaylight = 0.75f;  // of the intensities that the hours name

const char *const kFacilities[] = {"HQ", "Academy", "Lab", "Shipyard", "Factory", "Storagy"};
const char *const kTrains[] = {"Train/Train_Level01",       "Train/Train_Level01_Train", "Train/Train_Level02",
                               "Train/Train_Level02_Train", "Train/Train_Level03",       "Train/Train_Level03_Train"};

Ref<Material> MaterialOf(const Obj &object)
{
	// The material is shared: a tint shows on everything that uses it and outlasts this object's
	// being switched off.
	Handle<MeshRenderer> renderer = object ? object->GetBelow<MeshRenderer>(true) : nullptr; // not its lamps or flags
	return renderer ? renderer->GetSharedMaterial() : nullptr;
}

void Tint(const Obj &object, Color color)
{
	if(Ref<Material> material = MaterialOf(object))
		material->SetColor(color);
}

void SetParticles(const Obj &object, bool playing)
{
	Handle<ParticleSystem> particles = object ? object->Get<ParticleSystem>() : nullptr;
	if(!particles)
		return;
	if(playing)
		particles->Play();
	else
		particles->Stop();
}

// Morning light comes from the left, evening light from the right, and both are low: the
// buildings always have a bright and a dark side. By night it is the moon's.
Quat SunlightAt(float hour)
{
	// Between 4.5 and 19.5 the height is positive, and 1 at noon. At 9 it is 1 - 9 / 56.25 = 0.84,
	// which gives a pitch of about 49.5 degrees and a turn of 48. Noon gives 54 and -36.
	constexpr float kHalfDay = 7.5f, kLow = 26, kHigh = 54;
	float fromNoon = hour - 12, height = 1 - fromNoon * fromNoon / (kHalfDay * kHalfDay);
	if(height <= 0)
		return Euler(46, 36, 0);
	float aside = 36 + std::abs(fromNoon) * 4;
	return Euler(Lerp(kLow, kHigh, height), fromNoon < 0 ? aside : -aside, 0);
}

// Each search light sweeps at a pace of its own.
void SetSearchLight(const Obj &light, const std::string &clip, bool on)
{
	if(!light)
		return;
	// Switched on before the animation is given its speed; a light that goes off needs none.
	light->SetActive(on);
	if(Handle<Animation> sweep = on ? light->Get<Animation>() : nullptr)
		sweep->SetSpeed(clip, EffectRandom().Range(1.f, 2.f));
}

} // namespace

void NavalBase_Controller::OnStep()
{
	auto breathe = [this](const char *path, DriftingVolume &volume, DriftingVolume::Range target) {
		Obj object = GetObject().TryFind(path);
		if(Handle<SoundSource> source = object ? object->Get<SoundSource>() : nullptr)
			volume.Play(*source, target);
	};
	breathe("Audio/OceanClip", m_Ocean, {0.4f, 1});
	// The train's sound waits until SetLights has seen a train on show.
	if(isTrainArrive)
		breathe("Audio/TrainClip", m_Train, {0.1f, 0.25f});
}

// --- Life.

void NavalBase_Controller::OnEnabled()
{
	if(!fadeCanvas)
		fadeCanvas = GetObject().GetBelow<FadeCanvas>(true);
	FadeOutCam();
	int seed = EffectRandom().Range(0, 9999); // clouds and their shadows stay together
	for(const char *path : {"Cloud/Cloud", "Cloud/Shadow"})
		if(Obj object = GetObject().TryFind(path))
			object->Get<ParticleSystem>()->seed = unsigned(seed);
	// Both sounds rise from silence. The sea first heads for this quieter range; later turns use
	// the one given in OnStep.
	m_Ocean.Begin(0, {0.2f, 0.5f}, {5, 10});
	m_Train.Begin(0, {0.1f, 0.25f}, {5, 10});
	m_IsSet = false;
}

void NavalBase_Controller::FadeOutCam()
{
	if(fadeCanvas)
		fadeCanvas->FadeIn(1);
}

void NavalBase_Controller::OnDisabled()
{
	if(fadeCanvas)
		fadeCanvas->opacity = 0;
	// Back to the default colour, so that the tint of the hour does not stay in the shared
	// materials.
	for(const char *path : {"Ground", "HQ", "DockedShip/Render_Ship", "DockedShip/Stage/Cut"})
		Tint(GetObject().TryFind(path), {});
	if(m_Ship)
		m_Ship->SetActive(false);
	for(const char *path : {"Cloud/Cloud", "Cloud/Shadow"})
		SetParticles(GetObject().TryFind(path), false);
	// The sea gets the colour that SetSea remembered. Forgetting the sea afterwards makes the next
	// SetSea remember afresh.
	if(m_Sea) {
		Tint(m_Sea, m_SeaBefore);
		m_Sea->SetActive(false);
	}
	m_Sea = nullptr;
}

// Only marks the work as due, so several calls within a frame cost one pass.
void NavalBase_Controller::Refresh() { m_IsSet = false; }

// Late enough that the lobby has switched the buildings on.
void NavalBase_Controller::OnLateStep()
{
	if(m_IsSet)
		return;
	m_IsSet = true;
	ShowFlagShip();
	// The system's time counts in whole hours, so 14:59 is still 14; customTime may lie between.
	curTime = useSystemTime ? float(World::Get().Clock.LocalNow().Hour()) : customTime;
	Hour hour = SetColors();
	SetLights(hour);
	SetLamps(hour.lamps);
	SetSea();
}

bool NavalBase_Controller::IsShown(const char *path) const
{
	Obj object = GetObject().TryFind(path);
	return object && object->IsActive();
}

// --- The hour.

NavalBase_Controller::Hour NavalBase_Controller::SetColors()
{
	// Leaves its results in members, which SetLights and SetSea read afterwards.
	auto blend = [this](float t, Color time, Color nextTime, Color ocean, Color nextOcean, Color cut, Color nextCut) {
		timeColor = Lerp(time, nextTime, t);
		oceanColor = Lerp(ocean, nextOcean, t);
		renderCutColor = Lerp(cut, nextCut, t);
	};
	Hour hour;
	if(curTime >= 0 && curTime < 6) {
		// Counted one hour ahead, so whole hours run from 1/6 to 1: hour 0 gives 1/6, and hour 5
		// has fully reached the next colours. The other three parts of the day do the same from
		// their own start.
		float t = (curTime + 1) / 6;
		blend(t, darkTime, redTime, darkOcean, redOcean, darkCut, redCut);
		// At hour 2, t is 0.5 and the base light 0.5 * 1.3 * 0.75 = 0.4875; the ship's light is
		// then twice that plus 1.25, or 2.225.
		hour = {t * 1.3f * kDaylight, 0, true, true, true, Lerp(darkOcean, redTime, t * 0.5f)};
		hour.shipLight = hour.baseLight * 2 + 1.25f;
	} else if(curTime >= 6 && curTime < 12) {
		float t = (curTime - 5) / 6;
		blend(t, redTime, whiteTime, redOcean, whiteOcean, redCut, whiteCut);
		hour = {(0.65f + t * 0.65f) * kDaylight, 0, true, true, false, Lerp(blueOcean, timeColor, t * 1.25f)};
		hour.shipLight = hour.baseLight + 0.4f;
	} else if(curTime >= 12 && curTime < 18) {
		float t = (curTime - 11) / 6;
		blend(t, whiteTime, blueTime, whiteOcean, blueOcean, whiteCut, blueCut);
		// The light falls through the afternoon: about 1.09 at hour 12, and 0.75 * 0.75 = 0.5625
		// at 17.
		hour = {(1.6f - t * 0.85f) * kDaylight, 0, true, true, false, Lerp(whiteTime, timeColor, t * 1.5f)};
		hour.shipLight = hour.baseLight + 0.4f;
	} else {
		// Also takes a customTime outside 0 to 24.
		float t = (curTime - 17) / 6;
		blend(t, blueTime, darkTime, blueOcean, darkOcean, blueCut, darkCut);
		hour = {(1.8f - t) * kDaylight, 0, false, false, true, Lerp(timeColor, blueOcean, t)};
		hour.shipLight = hour.baseLight * 0.75f + 0.25f;
	}
	return hour;
}

void NavalBase_Controller::SetLights(const Hour &hour)
{
	auto light = [this](const char *path, float intensity, bool colored) {
		Obj object = GetObject().TryFind(path);
		Handle<Light> light = object ? object->Get<Light>() : nullptr;
		if(!light)
			return;
		// The intensity is always set, the colour only where the hour asks for it; otherwise the
		// light keeps the colour it had.
		light->intensity = intensity;
		if(colored)
			light->color = timeColor;
	};
	light("NavalBase_Light", hour.baseLight, hour.baseColor);
	// Turned by the same curTime as the colours, so direction and tint agree.
	if(Obj sun = GetObject().TryFind("NavalBase_Light"))
		sun->SetLocalRotation(SunlightAt(curTime));
	light("DockedShip/Directional Light", hour.shipLight, hour.shipColor);

	Tint(GetObject().TryFind("Ground"), timeColor);
	Tint(GetObject().TryFind("HQ"), timeColor);
	Tint(GetObject().TryFind("DockedShip/Render_Ship"), timeColor);
	Tint(GetObject().TryFind("DockedShip/Stage/Cut"), renderCutColor);

	auto drift = [this](const char *path, Color color, bool changes = true) {
		Obj object = GetObject().TryFind(path);
		if(!object)
			return;
		if(changes)
			object->Get<ParticleSystem>()->color = color;
		SetParticles(object, true);
	};
	// For a customTime outside the day the clouds still play, but keep the colour they had.
	drift("Cloud/Cloud", hour.clouds, curTime >= 0 && curTime < 24);
	drift("Cloud/Shadow", timeColor);
	for(const char *level : {"Academy/Academy_Level01", "Academy/Academy_Level02", "Academy/Academy_Level03"})
		if(IsShown(level)) {
			// The flag's particles are expected on the first child of the level. Only the first
			// level on show is handled.
			Handle<ParticleSystem> flag = GetObject().Find(level)->GetChild(0)->Get<ParticleSystem>();
			if(flag) {
				flag->color = timeColor;
				flag->Play();
			}
			break;
		}
	// The |= only ever turns it on: once a train has been seen, a later pass without one leaves
	// the sound running.
	for(const char *train : {"Train/Train_Level01_Train", "Train/Train_Level02_Train", "Train/Train_Level03_Train"})
		isTrainArrive |= IsShown(train);

	// The sky follows the same clock.
	if(Handle<Atmosphere> air = World::Get().FindComponent<Atmosphere>()) {
		air->hour = curTime;
		air->Apply();
	}
}

void NavalBase_Controller::SetLamps(bool on)
{
	// Lamps of a level that is not on show are left alone, whether they are to go on or off.
	auto set = [&](const std::string &level) {
		if(IsShown(level.c_str()))
			SetParticles(GetObject().TryFind(level + "/Light"), on);
	};
	for(std::string facility : kFacilities)
		for(const char *level : {"_Level01", "_Level02", "_Level03"})
			set(facility + "/" + facility + level);
	for(std::string train : kTrains) {
		set(train);
		// Switching off reaches hidden trains too, while switching on needs the train on show.
		if(train.find("Level03") != train.npos && (IsShown(train.c_str()) || !on))
			SetSearchLight(GetObject().TryFind(train + "/SearchLight"), "SearchLight_01", on);
	}
	SetParticles(GetObject().TryFind("Town/Light"), on);
	// The name of each light is also that of its animation clip.
	for(std::string light : {"SearchLight_02", "SearchLight_03", "SearchLight_04", "SearchLight_05", "SearchLight_06"})
		SetSearchLight(GetObject().TryFind("Town/" + light), light, on);
}

// Large docks reach into the water: each of the two has a sea that leaves room for it.
void NavalBase_Controller::SetSea()
{
	bool dock = IsShown("Shipyard/Shipyard_Level03"), storage = IsShown("Storagy/Storagy_Level03");
	// With both at the third level the shared sea is used; with one, its own; otherwise the normal
	// one.
	const char *sea = dock && storage ? "Both" : dock ? "Shipyard_03" : storage ? "Storagy_03" : "Normal";
	Obj next = GetObject().TryFind("Ocean/" + std::string(sea));
	if(!next)
		return; // the scene's own stays
	if(m_Sea && m_Sea != next)
		m_Sea->SetActive(false);
	// Read before the first tint since the harbour was switched on. Later the material would give
	// back the colour of the hour instead of its own.
	if(!m_Sea)
		if(Ref<Material> material = MaterialOf(next))
			m_SeaBefore = material->GetColor();
	m_Sea = next;
	m_Sea->SetActive(true);
	Tint(m_Sea, oceanColor);
}

// --- The ship at the quay.

void NavalBase_Controller::FlagShipChange(const std::string &flagshipname)
{
	// Has to come first: m_Ship still means the old model, and ShowFlagShip replaces it without
	// switching it off.
	if(m_Ship)
		m_Ship->SetActive(false);
	flagShip = flagshipname;
	ShowFlagShip();
}

void NavalBase_Controller::ShowFlagShip()
{
	m_Ship = flagShip.empty() ? nullptr : FindShipModel();
	if(m_Ship)
		m_Ship->SetActive(true);
	// The surface that shows the ship goes off when there is no model, whether the name was empty
	// or nothing was found.
	GetObject().Find("DockedShip/Render_Ship")->SetActive(bool(m_Ship));
}

// Models that were shown before wait on the stage. A new one comes from the bundle of its
// nation, the second part of its name; a name without one has no ship.
Obj NavalBase_Controller::FindShipModel()
{
	Obj stage = GetObject().Find("DockedShip/Stage/Cut");
	// Finds earlier clones because each is given the ship's name below; without that, every change
	// back would add another copy.
	if(Obj known = stage->TryFind(flagShip))
		return known;
	if(flagShip.find('_') == flagShip.npos)
		return {};
	Obj model = Manager_BundleData::Instance()->GetGameObject(ShipBundleOf(flagShip), flagShip);
	if(!model)
		return {};
	Obj ship = Clone(model.get(), stage.get());
	ship->SetName(flagShip);
	ship->SetLocalPosition(kZero);
	// No rotation: the first number is w.
	ship->SetLocalRotation({1, 0, 0, 0});
	ship->SetLocalScale(Vec3(kShipScale));
	// Only parts that came without a material get the harbour's; the others keep their own.
	for(Handle<MeshRenderer> &renderer : ship->GetAllBelow<MeshRenderer>(true))
		if(!renderer->GetSharedMaterial())
			renderer->SetSharedMaterial(Material::Find("materials/harbour/Ship")); // takes the colour of the hour
	return ship;
}
