// The nodes that the game looks for in a ship, as ship_yard.h lists them.

#include <map>

#include "core/models/scorch.h"
#include "core/models/yard.h"
#include "engine/data/format.h"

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

void Yard::AddHalyards()
{
	// Signals fly under the foremast's yard, outward and downward; flags stream aft from their anchors.
	float high = m_MastTop * 0.72f, reach = m_Plan.Beam * 0.2f;
	ModelNode &signal = m_Ship.Add("Signal");
	signal.active = false;
	for(int i = 0; i < 4; i++)
		signal.Add("Pos" + std::to_string(i + 1), {(i % 2 ? -1.f : 1.f) * reach * (i < 2 ? 1.f : 0.6f), high, m_Foremast - 1},
		           180);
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
