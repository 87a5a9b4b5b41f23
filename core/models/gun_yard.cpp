// Guns and torpedo tubes: the room that they need on deck, and the mounts themselves.

#include "core/models/yard.h"

namespace {

// Of the length: what stands aft of this faces aft.
constexpr float kMiddle = 0.5f;

bool IsSmall(const MountPlan &gun) { return gun.Calibre <= 152 && gun.Barrels == 1; }

// Half the width of a torpedo mount, and a hand's breadth.
float HalfTubes(const MountPlan &mount) { return float(mount.Barrels) * 0.43f + 0.4f; }

} // namespace

// Guns and torpedoes were there first: the houses fill the room that they and their barrels leave.
void Yard::ReserveGuns()
{
	for(const MountPlan &mount : m_Plan.Main)
		for(size_t i = 0; i < mount.At.size(); i++)
			ReserveTurret(mount, i);
	for(const MountPlan &mount : m_Plan.Torpedo)
		for(float at : mount.At)
			Take(0, PlaceOf(at), 5.2f);
	ReserveBeams();
}

// The circle in which a turret turns and, unless it fires over the roofs, the deck under its barrels.
void Yard::ReserveTurret(const MountPlan &mount, size_t place)
{
	const GunPlan gun = GunFor(Weapon::Main, mount, mount.UpOf(place), 0);
	const float width = TurretWidth(gun), circle = width * 0.74f, room = width * 0.36f, z = PlaceOf(mount.At[place]);
	Take(0, z, circle);
	if(mount.UpOf(place) > 0)
		return;
	const float forwards = FacesAft(Weapon::Main, mount.At[place]) ? -1 : 1;
	const float last = GunOf(gun, m_Plan.Nation).muzzle.z + 1 - room;
	for(float ahead = circle; ahead < last + room; ahead += room)
		Take(0, z + std::min(ahead, last) * forwards, room);
}

void Yard::ReserveBeams()
{
	for(Weapon weapon : {Weapon::Main, Weapon::Second})
		for(const MountPlan &mount : MountsOf(weapon))
			for(size_t i = 0; i < mount.Sides.size(); i++) {
				const int up = mount.SidesUpOf(i);
				if(up > 0 || IsCasemate(weapon, mount, up, 1))
					continue;
				const GunPlan gun = GunFor(weapon, mount, up, 1);
				const float width = TurretWidth(gun), z = PlaceOf(mount.Sides[i]);
				float fore = GunOf(gun, m_Plan.Nation).muzzle.z, aft = width * 0.7f;
				if(FacesAft(weapon, mount.Sides[i]))
					std::swap(fore, aft);
				m_Niches.push_back({z + fore, z - aft, m_Hull.HalfBreadth(z, m_Hull.DeckHeight(z)) - width * 1.12f});
			}
	for(const MountPlan &mount : m_Plan.Torpedo)
		for(float at : mount.Sides)
			m_Niches.push_back({PlaceOf(at) + 5, PlaceOf(at) - 5, BesideOf(mount, PlaceOf(at)) - HalfTubes(mount)});
}

void Yard::BuildMounts(Weapon weapon)
{
	const std::vector<MountPlan> &kinds = MountsOf(weapon);
	for(size_t kind = 0; kind < kinds.size(); kind++) {
		const MountPlan &mount = kinds[kind];
		auto build = [&](float at, int up, float side) {
			weapon == Weapon::Torpedo ? BuildTubes(mount, at, side) : BuildGunMount(weapon, kind, at, up, side);
		};
		for(size_t i = 0; i < mount.At.size(); i++)
			build(mount.At[i], mount.UpOf(i), 0);
		for(size_t i = 0; i < mount.Sides.size(); i++)
			for(float side : {1.f, -1.f})
				build(mount.Sides[i], mount.SidesUpOf(i), side);
	}
}

const std::vector<MountPlan> &Yard::MountsOf(Weapon weapon) const
{
	return weapon == Weapon::Main ? m_Plan.Main : weapon == Weapon::Second ? m_Plan.Second : m_Plan.Torpedo;
}

// How far from the centreline tubes on the beams stand.
float Yard::BesideOf(const MountPlan &tubes, float z) const
{
	return m_Hull.HalfBreadth(z, m_Hull.DeckHeight(z)) - HalfTubes(tubes);
}

GunPlan Yard::GunFor(Weapon weapon, const MountPlan &mount, int up, float side) const
{
	GunPlan gun{float(mount.Calibre), mount.Barrels};
	const bool small = IsSmall(mount), housed = !small || m_Looks.Has("gunhouses");
	gun.form = IsCasemate(weapon, mount, up, side) ? GunPlan::Dome
	           : mount.Calibre < 90                ? GunPlan::Open
	           : housed                            ? GunPlan::Turret
	                                               : GunPlan::Shield;
	if(weapon == Weapon::Main && !small && m_Looks.Number("roundturrets", 0) > 0)
		gun.form = GunPlan::Dome;
	gun.finder = weapon == Weapon::Main && mount.Calibre >= 180 && (up > 0 || m_Looks.Number("finders", 0) > 0);
	return gun;
}

// In the sides of old battleships.
bool Yard::IsCasemate(Weapon weapon, const MountPlan &mount, int up, float side) const
{
	return weapon == Weapon::Second && Is("BB") && m_Plan.Year < 1926 && side != 0 && up == 0 && mount.Calibre >= 127 &&
	       IsSmall(mount);
}

bool Yard::FacesAft(Weapon weapon, float at) const
{
	return at > (weapon == Weapon::Main ? std::max(m_Plan.Bridge, kMiddle) : kMiddle);
}

// A submarine's are fixed in the hull, and not seen.
void Yard::BuildTubes(const MountPlan &mount, float at, float side)
{
	const bool aft = at > kMiddle, fixed = Is("SS");
	const float z = PlaceOf(at), deck = m_Hull.DeckHeight(z);
	const Vec3 place{side * BesideOf(mount, z), fixed ? -1.2f : side == 0 ? deck + 0.4f : deck, z};
	const char *group = fixed ? (aft ? "TorHB" : "TorHF") : side > 0 ? "TorR" : side < 0 ? "TorL" : "TorM";
	ModelNode &tubes = Group(group).Add(TorpedoMountName(mount), place, aft ? 180 : 0);
	ShapeBuilder builder;
	tubes.Add("Pos_Gunfire", BuildTorpedoTubes(builder, mount.Barrels, m_Paint));
	if(!fixed) {
		tubes.shape = std::make_shared<Shape>(builder.Take());
		AddRing({place.x, deck, z}, HalfTubes(mount) * 0.8f);
	}
	Take(place.x, z, 4);
}

void Yard::BuildGunMount(Weapon weapon, size_t kind, float at, int up, float side)
{
	const MountPlan &mount = MountsOf(weapon)[kind];
	float z = PlaceOf(at);
	const bool aft = FacesAft(weapon, at), small = IsSmall(mount), casemate = IsCasemate(weapon, mount, up, side);
	const GunPlan gun = GunFor(weapon, mount, up, side);
	float width = TurretWidth(gun);

	if(Is("CV")) {
		BuildCarrierGun(kind, gun, at, side);
		return;
	}
	// Height: main turrets rise by whole turrets, the others by decks.
	float deck = m_Hull.DeckHeight(z);
	float lift = weapon == Weapon::Main || up > 1 ? m_Level * float(up) : m_Storey * float(up);
	Vec3 place{0, deck + lift, z};
	if(side != 0) {
		float edge = m_Hull.HalfBreadth(z, deck);
		place.x = side * (casemate ? edge - width * 0.36f
		                  : up > 0 ? std::min(edge * 0.62f, edge - width * 0.6f)
		                           : edge - width * 0.56f);
		if(casemate)
			place.y = deck - 2.6f;
	} else if(weapon == Weapon::Second)
		place.y = std::max(place.y, Ground(0, z));

	// What it stands on.
	m_Body.Colour = m_Paint.side;
	if(lift > 0.5f) {
		if(weapon == Weapon::Main && !small) {
			PlaceAt({place.x, deck, z});
			m_Body.Cylinder({0, 0, 0}, width * 0.49f, lift + 0.2f, 16);
		} else if(side == 0) {
			HousePlan house{width * 1.7f,    width * 1.15f, place.y - deck, width * 0.4f, width * 0.3f, true, 0,
			                HousePlan::None, true};
			PlaceAt({0, deck, z - (aft ? -width : width) * 0.12f});
			AddHouse(house);
		} else {
			PlaceAt({place.x, deck, z});
			m_Body.Cylinder({0, 0, 0}, width * 0.5f, lift, 12);
		}
	}

	if(!casemate && gun.form != GunPlan::Open)
		AddRing(place, width * 0.4f);

	std::string group = weapon == Weapon::Main ? "Main" : "Sub";
	if(side != 0)
		group += side > 0 ? "R" : "L";
	else if(aft)
		group += "B";
	else
		group += at < m_Plan.Bridge || m_Plan.Bridge <= 0 ? "F" : "M";
	float yaw = casemate ? side * (aft ? 115.f : 65.f) : aft ? 180 : 0;
	AddGun(group, weapon == Weapon::Main ? MainMountName(mount) : SecondMountName(kind), gun, place, yaw);
}

// On which a mount turns: without it daylight would show below.
void Yard::AddRing(Vec3 place, float radius)
{
	constexpr float kAbove = 0.45f, kBelow = 0.3f; // decks slope
	if(!m_Fine)
		return;
	m_Body.Colour = m_Paint.side;
	PlaceAt(place);
	m_Body.Bar({0, -kBelow, 0}, {0, kAbove, 0}, radius, radius, 9, false);
}

// Light guns along the edges of the superstructure, as many as the plan's weight of fire asks for.
void Yard::BuildAntiAir()
{
	int pairs = std::clamp(m_Plan.AntiAir / (Is("DD") ? 14 : 10), 1, 9);
	float calibre = m_Looks.Number("aacalibre", 40);
	int barrels = int(m_Looks.Number("aabarrels", 2));
	int placed = 0;
	for(size_t i = m_Roofs.size(); i-- > 0 && placed < pairs;) {
		Roof roof = m_Roofs[i];
		if(roof.half < 2 || roof.top > m_TowerTop * 0.7f)
			continue;
		float x = roof.half - 1.2f;
		for(float z = roof.front - 2; z > roof.back + 2 && placed < pairs; z -= 1.5f)
			if(IsFree(x, z, 1.5f) && IsFree(-x, z, 1.5f) && std::abs(Ground(x, z) - roof.top) < 0.1f) {
				for(float side : {1.f, -1.f}) {
					AddAntiAir({side * x, roof.top, z}, side * 90, barrels, calibre);
					Take(side * x, z, 1.6f);
				}
				placed++;
			}
	}
	// The rest stands on the quarterdeck, which is too narrow there for barrels that point abeam.
	for(float at = 0.9f; at < 0.97f && placed < pairs; at += 0.03f) {
		float z = PlaceOf(at), x = m_Hull.HalfBreadth(z, m_Hull.DeckHeight(z)) * 0.5f;
		if(!IsFree(x, z, 1.5f))
			continue;
		for(float side : {1.f, -1.f})
			AddAntiAir({side * x, m_Hull.DeckHeight(z), z}, 180, barrels, calibre);
		placed++;
	}
}
