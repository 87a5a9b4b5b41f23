// The nodes that the game looks for in a ship, as ship_yard.h lists them.

#include <map>

#include "core/models/scorch.h"
#include "core/models/yard.h"
#include "engine/data/format.h"

namespace {

// Up to where a body reaches in an upright plane along the ship, between two places.
float TopAlong(const Shape &body, float x, float front, float back)
{
	float top = 0;
	for(size_t i = 0; i + 2 < body.triangles.size(); i += 3) {
		Vec3 ends[2];
		int count = 0;
		for(size_t corner = 0; corner < 3; corner++) {
			const Vec3 here = body.vertices[body.triangles[i + corner]].position,
			           next = body.vertices[body.triangles[i + (corner + 1) % 3]].position;
			if((here.x < x) != (next.x < x))
				ends[count++] = Lerp(here, next, (x - here.x) / (next.x - here.x));
		}
		if(count < 2 || std::min(ends[0].z, ends[1].z) > front || std::max(ends[0].z, ends[1].z) < back)
			continue;
		const float length = ends[1].z - ends[0].z;
		for(const Vec3 &end : ends)
			top = std::max(top, Lerp(ends[0].y, ends[1].y,
			                         length == 0 ? 0 : (std::clamp(end.z, back, front) - ends[0].z) / length));
	}
	return top;
}

} // namespace

ModelNode &Yard::Group(const std::string &name)
{
	for(ModelNode &child : m_Ship.children)
		if(child.name == name)
			return child;
	return m_Ship.Add(name);
}

void Yard::AddGun(const std::string &group, const std::string &name, const GunPlan &gun, Vec3 place, float yaw)
{
	ModelNode &turret = Group(group).Add(name, place, yaw);
	Fitting fitting = GunOf(gun, m_Plan.Nation);
	turret.shape = fitting.shape;
	turret.Add("Pos_Gunfire", fitting.muzzle);
	Take(place.x, place.z, TurretWidth(gun) * 0.62f);
}

// Ships of one navy share the drawings of their guns, and so their meshes.
Yard::Fitting Yard::GunOf(const GunPlan &plan, const std::string &key) const
{
	static std::map<std::string, Fitting> guns;
	Fitting &gun = guns[key + std::to_string(plan.calibre) + "x" + std::to_string(plan.barrels) + char('a' + plan.form) +
	                    (plan.finder ? "f" : "") + std::to_string(int(m_Paint.side.r * 255)) +
	                    std::to_string(int(m_Paint.side.b * 255))];
	if(!gun.shape) {
		ShapeBuilder builder;
		gun.muzzle = BuildGun(builder, plan, m_Paint);
		gun.shape = std::make_shared<Shape>(builder.Take());
	}
	return gun;
}

void Yard::AddAntiAir(Vec3 place, float yaw, int barrels, float calibre)
{
	ModelNode &mount = Group("Light").Add("Gun_AA_" + Format(++m_AntiAirCount, "00"), place, yaw);
	GunPlan plan{calibre, barrels, GunPlan::Open};
	plan.longBarrel = 60;
	Fitting fitting = GunOf(plan, m_Plan.Nation);
	mount.shape = fitting.shape;
	mount.Add("Pos_Gunfire", fitting.muzzle);
}

void Yard::AddSmoke(Vec3 place)
{
	m_Ship.Add(Is("BB") || Is("CV") ? "Pos_Smoke_B" : Is("CL") ? "Pos_Smoke_C" : "Pos_Smoke", place);
}

// Signals fly on either side of their mast, two hoists behind one another, and stream aft. They are as large as there
// is room above what lies beneath, and as far out as that takes.
void Yard::AddSignals(const Shape &body)
{
	constexpr float kLongest = 10.5f, kApart = 3.3f; // a hoist, and from one to the next, at full size
	constexpr float kClear = 0.7f, kSmallest = 0.3f, kWorthwhile = 0.03f;
	const float highest = HasIsland() ? m_Island.yard : Is("CV") ? m_FlightDeck : m_MastTop * 0.9f;
	const std::vector<Vec2> places = SignalPlaces();
	Vec2 place = places[0];
	float size = kSmallest, beneath = 0;
	for(const Vec2 &tried : places) {
		const float top = TopBelowSignals(body, tried), room = std::min((highest - top - kClear) / kLongest, 1.f);
		if(room < size + kWorthwhile)
			continue;
		size = room;
		beneath = top;
		place = tried;
		if(size == 1)
			break;
	}
	const float high = std::min(highest, std::max(m_MastTop * 0.72f, beneath + kClear + kLongest * size));
	ModelNode &signal = m_Ship.Add("Signal", {m_Island.x, high, place.y});
	signal.scale = Vec3(size);
	signal.active = false;
	for(int i = 0; i < 4; i++)
		signal.Add("Pos" + std::to_string(i + 1), {(i % 2 ? -place.x : place.x) / size, 0, i < 2 ? 0 : -kApart}, 180);
}

// On both sides, and wherever the cloth waves.
float Yard::TopBelowSignals(const Shape &body, Vec2 place) const
{
	constexpr float kBoth = 6.2f, kWave = 0.3f, kSpray = 1.5f;
	float top = kSpray;
	for(const float side : {1.f, -1.f})
		for(const float wave : {kWave, -kWave})
			top = std::max(top, TopAlong(body, m_Island.x + place.x * side + wave, place.y, place.y - kBoth));
	return top;
}

// How far out from the mast they may fly, and z; the first is the best where there is room.
std::vector<Vec2> Yard::SignalPlaces() const
{
	constexpr float kBeside = 0.8f;
	std::vector<Vec2> places;
	if(Is("CV") && !HasIsland()) { // over the sides, between the guns, where the deck has its full width
		const float front = std::min(m_Foremast, PlaceOf(0.3f));
		for(float back = 0; back < 25; back++)
			places.emplace_back(HalfDeck() + kBeside, front - back);
		return places;
	}
	const float nearest = HasIsland() ? m_Island.half + kBeside : m_Plan.Beam * 0.2f;
	for(float aside = nearest; places.empty() || aside < m_Plan.Beam * 0.46f; aside += 0.5f)
		places.emplace_back(aside, m_Foremast - 1);
	return places;
}

// The ensign streams aft from its staff.
void Yard::AddEnsign()
{
	constexpr float kFullStaff = 6.6f; // an ensign of full size hangs clear of the deck there
	float stern = PlaceOf(0.985f), scale = std::clamp(m_Plan.Length / 200, 0.45f, 1.3f), staff = 5.6f * scale + 1;
	ModelNode &flag = m_Ship.Add("Flag", {0, m_Hull.DeckHeight(stern) + staff, stern - scale}, 180);
	flag.scale = Vec3(std::min(staff / kFullStaff, 1.f));
	flag.active = false;
	flag.Add("Pos1");
}

// How far ahead of a place under the stern the hull begins.
float Yard::ToHull(Vec3 place) const
{
	constexpr float kStep = 0.25f, kWithin = 0.4f;
	float ahead = 0;
	while(place.z + ahead < 0 && m_Hull.HalfBreadth(place.z + ahead, place.y) < std::abs(place.x) + kWithin)
		ahead += kStep;
	return ahead;
}

void Yard::AddScrews()
{
	static const Ref<const Shape> screw = [] {
		ShapeBuilder builder;
		builder.Colour = {0.62f, 0.48f, 0.22f, 0};
		builder.Bar({0, 0, -0.6f}, {0, 0, 0.6f}, 0.35f, 0.45f, 6);
		for(int i = 0; i < 3; i++) {
			float angle = float(i) * 2.0944f;
			Vec3 out{std::sin(angle), std::cos(angle), 0}, across{out.y, -out.x, 0.5f};
			for(float side : {1.f, -1.f})
				builder.Quad(out * 0.3f - across * (0.3f * side), out * 2.f - across * (0.8f * side),
				             out * 2.f + across * (0.8f * side), out * 0.3f + across * (0.3f * side));
		}
		return std::make_shared<Shape>(builder.Take());
	}();
	m_Body.Place = Mat4(1);
	m_Body.Colour = m_Paint.dark;
	// Some look for the shafts by this name, others take the first child: it is both.
	ModelNode shafts;
	shafts.name = "Shafts";
	int pairs = m_Plan.Length > 170 && !Is("TV") ? 2 : 1;
	for(int i = 0; i < pairs * 2; i++) {
		float side = i % 2 ? -1.f : 1.f;
		ModelNode &shaft = shafts.Add("Shafts_" + std::to_string(i + 1), {side * m_Plan.Beam * (i < 2 ? 0.12f : 0.27f),
		                                                                  -m_Plan.Draft * 0.7f, PlaceOf(i < 2 ? 0.955f : 0.92f)});
		shaft.scale = Vec3(m_Plan.Draft * 0.11f);
		shaft.shape = screw;
		if(!m_Fine)
			continue;
		const float radius = m_Plan.Draft * 0.03f;
		m_Body.Bar(shaft.position, shaft.position + Vec3(0, 0, ToHull(shaft.position)), radius, radius, 6, false);
	}
	m_Ship.children.insert(m_Ship.children.begin(), std::move(shafts));
}

// They show in this order from the last to the first, which stays hidden: her ends are burnt first.
void Yard::AddScorches()
{
	ModelNode &decals = m_Ship.Add("Decal");
	decals.active = false;
	// From the bow, from the middle to the side, and of her beam.
	constexpr float kPlaces[][3] = {{0.5f, 0, 0.1f},      {0.44f, 0.9f, 0.4f},  {0.57f, -0.9f, 0.42f}, {0.36f, -0.5f, 0.36f},
	                                {0.8f, 0.4f, 0.36f},  {0.22f, 0.5f, 0.34f}, {0.66f, 0.9f, 0.42f},  {0.28f, -0.9f, 0.38f},
	                                {0.5f, -0.4f, 0.42f}, {0.9f, -0.3f, 0.3f},  {0.4f, 0.4f, 0.38f},   {0.74f, -0.9f, 0.4f},
	                                {0.14f, 0, 0.28f},    {0.6f, 0.5f, 0.4f}};
	for(size_t i = 0; i < std::size(kPlaces); i++) {
		const auto [at, aside, size] = kPlaces[i];
		const float z = PlaceOf(at), x = aside * m_Hull.HalfBreadth(z, m_Hull.DeckHeight(z));
		ModelNode &decal = decals.Add(std::to_string(i));
		decal.shape = std::make_shared<Shape>(BuildScorch(*m_Ship.shape, {.middle = {x, Ground(x, z), z},
		                                                                  .from = {aside, 0.75f, 0.2f},
		                                                                  .radius = m_Plan.Beam * size,
		                                                                  .seed = unsigned(i)}));
	}
}

void Yard::AddViewpoints()
{
	float length = m_Plan.Length;
	const Vec3 places[] = {{length * 0.16f, length * 0.09f, length * 0.42f},
	                       {-length * 0.2f, length * 0.07f, -length * 0.36f},
	                       {length * 0.34f, length * 0.16f, 0}};
	for(const Vec3 &place : places) {
		ModelNode &view = m_Ship.Add("View", place);
		view.rotation = LookRotation(Vec3(0, m_TowerTop * 0.4f, 0) - place);
		view.tag = "MainCamera";
	}
}
