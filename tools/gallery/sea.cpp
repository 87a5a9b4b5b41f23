/*
 * Sails ships round their waypoints, has their turrets fire at a target, and runs torpedoes and a
 * circling camera beside them. A ship builds everything from its model at the first run: turrets,
 * volume, wakes, smoke, name and ring. At each step it sails first and aims afterwards, so that
 * the turrets work from the new position. A loaded turret that bears on its target passes its
 * shells to the one GalleryGunnery of the scene, which flies them and shows where they strike.
 */
#include "tools/gallery/sea.h"

#include "backend/manager_playfab.h"
#include "core/models/model_library.h"
#include "engine/core/layers.h"
#include "engine/draw/camera.h"
#include "engine/draw/text_mesh.h"
#include "engine/effects/ribbon.h"
#include "engine/physics/queries.h"
#include "engine/tree/tree.h"

COMPONENT(GalleryGunnery)
COMPONENT(GalleryPlayer)
COMPONENT(GalleryShip, bundle, model, title, target, way, speed, ring)
COMPONENT(GalleryTorpedo, speed, run)
COMPONENT(GalleryCamera, follow, distance, height, turn, angle)

namespace {

constexpr float kShellSpeed = 42, kGravity = 4; // scene units: a metre is a tenth
// Degrees a second, degrees to either side of the rest position, and the error in degrees at which
// a turret may fire.
constexpr float kTurretSpeed = 9, kTurretArc = 135, kAimed = 1.5f;
constexpr float kTurnRate = 4;

// 1 for a battleship's heavy gun.
float ScaleOf(float calibre) { return kModelScale * std::clamp(calibre / 406, 0.25f, 1.2f); }

} // namespace

// --- Gunnery

void GalleryGunnery::OnFirstRun()
{
	// The ships' agents look for their paths on this surface, so it is baked at the start. A scene
	// without one is left as it is.
	if(Handle<NavigationSurface> water = World::Get().FindComponent<NavigationSurface>())
		water->Bake();
}

void GalleryGunnery::Burst(const std::string &effect, Vec3 place, Quat rotation, float scale)
{
	// Each effect is built once and kept. A later burst moves the same card to the new place and
	// emits from there.
	auto found = std::find_if(m_Effects.begin(), m_Effects.end(), [&](const auto &known) { return known.first == effect; });
	if(found == m_Effects.end())
		found = m_Effects.insert(found, {effect, BuildCard("effects/" + effect, &GetObject())});
	found->second->SetPose(place, rotation);
	found->second->SetLocalScale(Vec3(scale));
	// Emits the count of the first burst only, or a single particle where none is set.
	for(Handle<ParticleSystem> &system : found->second->GetAllBelow<ParticleSystem>())
		system->Emit(system->bursts.empty() ? 1 : system->bursts[0].count);
}

void GalleryGunnery::Shoot(Object &shooter, Vec3 from, Vec3 to, float calibre)
{
	// Takes the first shell that is not in flight, and builds another only when all are.
	size_t free = 0;
	while(free < m_Shells.size() && m_Shells[free].object->IsActive())
		free++;
	if(free == m_Shells.size())
		m_Shells.emplace_back().object = BuildCard("effects/tracer", &GetObject());
	Shell &shell = m_Shells[free];
	// The object is carried over and all else starts anew. The flight lasts as long as the
	// straight way takes: 84 units at 42 are 2 seconds.
	shell = {shell.object, &shooter, from, to, 0, glm::length(to - from) / kShellSpeed, calibre};
	shell.object->SetPosition(from);
	shell.object->SetLocalScale(Vec3(ScaleOf(calibre) * 1.6f));
	shell.object->SetActive(true);
}

void GalleryGunnery::OnStep()
{
	float step = World::Get().Clock.Delta();
	for(Shell &shell : m_Shells) {
		if(!shell.object->IsActive())
			continue;
		Vec3 before = shell.object->GetPosition();
		shell.time += step;
		float share = shell.time / shell.flight;
		Vec3 now = shell.from + (shell.to - shell.from) * share;
		// Adds an arc to the straight line that is zero at both ends. In a flight of 2 seconds the
		// shell is highest after 1, at 2 * 1 * 1 = 2 units above the line.
		now.y += kGravity / 2 * shell.time * (shell.flight - shell.time);
		shell.object->SetPosition(now);
		// The whole way since the last step is tested, because a shell covers 0.7 units in a
		// sixtieth of a second and could pass through something thin.
		RayHit hit = RaycastSegment(before, now);
		// Hits on the shooter's own parts do not count, as the shell starts at her muzzle. Such a
		// shell is still tested against the water below.
		if(hit && !hit.object->IsBelow(shell.shooter)) {
			bool island = hit.Layer() == LayerNumber("Island");
			Burst(island ? "hit_ground" : "explosion", hit.point, Quat(1, 0, 0, 0), ScaleOf(shell.calibre) * 0.8f);
			shell.object->SetActive(false);
		} else if(now.y <= 0) {
			Burst("splash", {now.x, 0, now.z}, Quat(1, 0, 0, 0), ScaleOf(shell.calibre));
			shell.object->SetActive(false);
		}
	}
}

// --- Ships

void GalleryPlayer::OnCreated()
{
	Obj asleep = NewSleepingObject("Manager_Playfab", &GetObject()); // nobody signs in
	Handle<Manager_Playfab> player = asleep->Add<Manager_Playfab>();
	Manager_Playfab::SetInstance(player.get());
	player->OptionData.GraphicQuality = 2;
	player->m_OptionDataComplete = true;
}

void GalleryShip::OnFirstRun()
{
	// Without a model there is no body, and OnStep then leaves the ship where she is.
	Obj body = FindModel(bundle, model);
	if(!body)
		return;
	m_Body = Clone(body, &GetObject());
	for(const char *group : {"MainF", "MainM", "MainB"})
		if(Obj mounts = m_Body->TryFind(group))
			for(Obj &turret : mounts->Children()) {
				// The calibre is the number after "Gun_": "Gun_406" gives 406. A name without
				// digits there gives 0, which ScaleOf raises to its lower limit.
				float calibre = float(std::atoi(turret->GetName().c_str() + std::string_view("Gun_").size()));
				// The angle in the model becomes the rest position. The random wait keeps the
				// turrets from all opening fire together.
				m_Turrets.push_back(
				        {turret, turret->Find("Pos_Gunfire"), turret->GetLocalEuler().y, calibre, random::Range(2.f, 8.f)});
			}
	AddVolume();
	AddEffects();
	AddName();
	if(ring > 0)
		AddRing();
	m_Agent = GetObject().Add<NavigationAgent>();
}

void GalleryShip::AddVolume()
{
	// The bounds are in the mesh's own units, while the volume sits on the ship's object, so they
	// are scaled here.
	Vec3 size = m_Body->Get<MeshRenderer>()->GetMesh()->GetBounds().Size() * kModelScale;
	Handle<CapsuleVolume> hull = GetObject().Add<CapsuleVolume>();
	hull->axis = Axis::Z;
	hull->height = size.z;
	hull->radius = size.x * 0.5f;
	hull->center = {0, size.x * 0.15f, 0};
	hull->Changed();
}

void GalleryShip::AddEffects()
{
	// A mesh 33 units wide counts as 1, so one of 16.5 gets wakes of half the size.
	float beam = m_Body->Get<MeshRenderer>()->GetMesh()->GetBounds().Size().x / 33;
	for(auto [card, node] :
	    {std::pair("scenes/battle/cards/wake_front", "Pos_WakeF"), {"scenes/battle/cards/wake_back", "Pos_WakeB"}}) {
		Obj wake = BuildCard(card, &GetObject(), {{"size", std::to_string(beam)}, {"play", "true"}});
		// The wakes hang on the ship and not on the body, so they do not roll with it. The
		// position taken from the body therefore needs the model's scale. The smoke below hangs on
		// the body's own nodes and does roll.
		wake->SetLocalPosition(m_Body->Find(node)->GetLocalPosition() * kModelScale);
		wake->SetLocalScale(Vec3(beam));
	}
	for(Obj &node : m_Body->Children())
		if(node->GetName().starts_with("Pos_Smoke"))
			BuildCard("scenes/battle/cards/funnel_smoke", node)->Get<LineRenderer>()->widthScale = std::clamp(beam, 0.5f, 1.f);
}

void GalleryShip::AddName()
{
	Obj label = NewObject("Name", &GetObject());
	Handle<TextMesh> text = label->Add<TextMesh>();
	text->text = title;
	text->font = "NotoSansDisplay-Bold";
	text->shadow.a = 0.6f;
	text->sortingOrder = 5; // before the smoke
}

void GalleryShip::AddRing()
{
	Handle<LineRenderer> line = NewObject("Range", &GetObject())->Add<LineRenderer>();
	constexpr int kCorners = 96;
	for(int i = 0; i < kCorners; i++)
		line->points.push_back(Euler(0, 360.f * float(i) / kCorners, 0) * Vec3(0, 0.25f, ring));
	// The points are local, so the ring travels with the ship. Being closed, it needs no last
	// point on top of the first.
	line->worldSpace = false;
	line->closed = line->flat = true;
	line->startWidth = line->endWidth = 0.35f;
	line->startColor = line->endColor = {0.55f, 0.95f, 1, 0.7f};
	line->material = "materials/effects/Mark";
}

void GalleryShip::OnStep()
{
	if(!m_Body)
		return;
	Sail();
	if(target)
		for(Turret &turret : m_Turrets)
			Aim(turret);
}

void GalleryShip::Sail()
{
	Object &ship = GetObject();
	float step = World::Get().Clock.Delta();
	// With fewer than two waypoints no path is ever asked for, and she holds her course. Otherwise
	// the next leg begins when the corners are used up, and the last waypoint leads back to the
	// first.
	if(way.size() > 1 && (!m_Agent->HasPath() || m_Corner >= m_Agent->Corners().size())) {
		m_Leg = (m_Leg + 1) % way.size();
		m_Corner = 1;
		m_Agent->SetDestination(way[m_Leg]);
	}
	float wanted = 0;
	if(m_Agent->HasPath() && m_Corner < m_Agent->Corners().size()) {
		Vec3 to = m_Agent->Corners()[m_Corner] - ship.GetPosition();
		to.y = 0;
		// A corner counts as reached 8 seconds ahead, at a speed of 3 within 24 units, which
		// leaves a slow ship room to turn.
		if(glm::length(to) < speed * 8)
			m_Corner++;
		// The rate grows with the error: 5 degrees off asks for 2 degrees a second, and from 10
		// degrees on it stays at the limit of 4.
		wanted = std::clamp(SignedAngle(ship.Forward(), to, kUp) * 0.4f, -kTurnRate, kTurnRate);
	}
	// A ship answers her rudder slowly and leans outward in the turn.
	m_Turn = MoveTowards(m_Turn, wanted, step * 1.5f);
	ship.SetEuler({0, ship.GetEuler().y + m_Turn * step, 0});
	ship.SetPosition(ship.GetPosition() + ship.Forward() * (speed * step));
	// The number of turrets shifts the phase, so that ships with different numbers do not roll in
	// step.
	float time = World::Get().Clock.Time() + float(m_Turrets.size());
	m_Body->SetLocalEuler({std::sin(time * 0.7f) * 0.5f, 0, m_Turn * 0.9f + std::sin(time * 0.53f) * 0.7f});
	m_Body->SetLocalPosition({0, std::sin(time * 0.6f) * 0.04f, 0});
	if(Handle<Camera> eye = Camera::Main()) { // names keep their size on the screen
		Obj label = ship.Find("Name");
		// Set after the ship has turned, or her new heading would twist the name away from the
		// camera.
		label->SetRotation(eye->GetObject().GetRotation());
		// Grows with the distance: 100 units away the scale is 0.9. The gap above the hull grows
		// along with it.
		float size = glm::distance(eye->GetObject().GetPosition(), ship.GetPosition()) * 0.009f;
		label->SetLocalScale(Vec3(size));
		label->SetLocalPosition(
		        {0, m_Body->Get<MeshRenderer>()->GetMesh()->GetBounds().Max().y * kModelScale + 0.3f + size * 1.3f, 0});
	}
}

void GalleryShip::Aim(Turret &turret)
{
	float step = World::Get().Clock.Delta();
	Vec3 to = m_Body->ToLocal(target->GetPosition()) - turret.object->GetLocalPosition();
	float bearing = std::atan2(to.x, to.z) * kRadToDeg;
	// A turret that rests at 0 follows a bearing of 130 but not one of 150. Out of the arc its
	// goal is the rest position.
	bool inArc = std::abs(DeltaAngle(turret.rest, bearing)) < kTurretArc;
	// Round by the bow or the stern, never through the superstructure.
	float now = DeltaAngle(turret.rest, turret.object->GetLocalEuler().y), goal = inArc ? DeltaAngle(turret.rest, bearing) : 0;
	// Both angles are counted from the rest position, so the way from -120 to 120 leads through 0
	// and not across the blocked side.
	turret.object->SetLocalEuler({0, turret.rest + MoveTowards(now, goal, kTurretSpeed * step), 0});
	// Loading goes on outside the arc too, so a turret that has waited long enough fires as soon
	// as it is aimed.
	turret.loaded -= step;
	if(!inArc || turret.loaded > 0 || std::abs(now - goal) > kAimed)
		return;
	turret.loaded = random::Range(5.f, 9.f);
	Handle<GalleryGunnery> gunnery = World::Get().FindComponent<GalleryGunnery>();
	Vec3 muzzle = turret.muzzle->GetPosition();
	gunnery->Burst("muzzle_main", muzzle, turret.muzzle->GetRotation(), ScaleOf(turret.calibre));
	// Three shells leave side by side, 0.25 apart, each for its own random point within 7 units of
	// the target.
	for(int shell = -1; shell <= 1; shell++) {
		Vec2 spread = random::InsideUnitCircle() * 7.f;
		gunnery->Shoot(GetObject(), muzzle + turret.object->Right() * (0.25f * float(shell)),
		               target->GetPosition() + Vec3(spread.x, 0, spread.y), turret.calibre);
	}
}

// --- The rest

void GalleryTorpedo::OnFirstRun()
{
	m_Start = GetObject().GetPosition();
	constexpr float kScale = kModelScale * 2; // to be seen from afar
	Obj trail = BuildCard("effects/torpedo_trail", &GetObject());
	trail->SetLocalScale(Vec3(kScale));
	trail->GetBelow<TrailRenderer>()->widthScale = kScale;
}

void GalleryTorpedo::OnStep()
{
	Object &torpedo = GetObject();
	torpedo.SetPosition(torpedo.GetPosition() + torpedo.Forward() * (speed * World::Get().Clock.Delta()));
	if(glm::length(torpedo.GetPosition() - m_Start) < run)
		return;
	torpedo.SetPosition(m_Start);
	// Without this the trail would draw a line from the end of the run back to the start.
	for(Handle<TrailRenderer> &trail : torpedo.GetAllBelow<TrailRenderer>())
		trail->Clear();
}

// Done in the late step, when the followed object has already moved in this frame; otherwise the
// camera would trail behind it.
void GalleryCamera::OnLateStep()
{
	if(!follow)
		return;
	angle += turn * World::Get().Clock.Delta();
	Vec3 middle = follow->GetPosition() + Vec3(0, 2, 0);
	// At an angle of 0 the camera stands at -distance along Z. Its height counts from the point it
	// looks at, 2 units above the followed object.
	GetObject().SetPosition(middle + Euler(0, angle, 0) * Vec3(0, 0, -distance) + Vec3(0, height, 0));
	GetObject().LookAt(middle);
}
