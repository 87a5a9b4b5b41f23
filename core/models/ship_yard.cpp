/*
 * Builds a ship's model from her plan and looks. BuildShip lets one Yard draw the fine model and a
 * second one the coarse shape. The constructor settles the hull and the main heights, Build
 * chooses the steps by the ship's type, and the steps add their parts to m_Body. They depend on
 * each other through shared state: m_Roofs tells Ground what later parts stand on, m_Taken tells
 * IsFree where there is no room, and m_Tower tells the masts where the tower is. Their order
 * therefore matters, and Finish has to come last, as it takes the body away.
 */
#include <glm/gtc/matrix_transform.hpp>

#include "core/models/yard.h"
#include "engine/models/shade.h"

namespace {

const std::initializer_list<std::pair<std::string_view, TowerPlan::Form>> kTowers{
        {"plain", TowerPlan::Plain}, {"pagoda", TowerPlan::Pagoda}, {"column", TowerPlan::Column}, {"castle", TowerPlan::Castle},
        {"step", TowerPlan::Step},   {"tripod", TowerPlan::Tripod}, {"cage", TowerPlan::Cage}};

} // namespace

ModelNode BuildShip(const ShipPlan &plan, const Part &looks)
{
	ModelNode ship = Yard(plan, looks, true).Build();
	ship.coarse = Yard(plan, looks, false).Build().shape;
	return ship;
}

// MakeHull already reads the plan and the looks here, so both must be set before m_Hull, and it
// must not use what the constructor's body works out.
Yard::Yard(const ShipPlan &plan, const Part &looks, bool fine)
    : m_Plan(plan), m_Looks(looks, plan), m_Paint(PaintOf(m_Looks)), m_Hull(MakeHull()), m_Fine(fine)
{
	m_Ship.name = plan.Model();
	if(!plan.Main.empty())
		m_Level = 2.1f + float(plan.Main[0].Calibre) / 1000 * 7.2f;
	m_Storey = Is("DD") || Is("AT") ? 2.3f : 2.7f;
	// A battleship of 200 m gets 19 + 11 = 30. The mast is worked out from m_TowerTop, so it
	// follows a tower top that the looks set.
	float tower = Is("BB") ? 19 + plan.Length * 0.055f : Is("CL") ? 9 + plan.Length * 0.072f : 5 + plan.Length * 0.08f;
	m_TowerTop = m_Looks.Number("towertop", tower);
	m_MastTop = m_Looks.Number("masttop", m_TowerTop * 1.28f);
	m_Foremast = PlaceOf(plan.Masts.empty() ? 0.4f : plan.Masts[0]);
}

HullPlan Yard::MakeHull() const
{
	HullPlan hull;
	hull.length = m_Plan.Length;
	hull.beam = m_Plan.Beam;
	hull.draught = m_Plan.Draft;
	float freeboard = Is("BB")   ? 2.8f + hull.length * 0.021f
	                  : Is("CL") ? 2 + hull.length * 0.022f
	                  : Is("DD") ? 1.7f + hull.length * 0.028f
	                  : Is("CV") ? 3 + hull.length * 0.03f
	                             : 3 + hull.length * 0.02f;
	hull.freeboard = m_Looks.Number("freeboard", freeboard);
	hull.sheer = m_Looks.Number("sheer", 0.8f + hull.length * 0.012f);
	hull.sternSheer = m_Looks.Number("sternsheer", 0);
	hull.bow = m_Looks.Choose("bow",
	                          {{"straight", BowForm::Straight},
	                           {"raked", BowForm::Raked},
	                           {"clipper", BowForm::Clipper},
	                           {"atlantic", BowForm::Atlantic},
	                           {"spoon", BowForm::Spoon},
	                           {"ram", BowForm::Ram}},
	                          BowForm::Raked);
	hull.stern = m_Looks.Choose(
	        "stern", {{"cruiser", SternForm::Cruiser}, {"transom", SternForm::Transom}, {"counter", SternForm::Counter}},
	        SternForm::Cruiser);
	hull.rake = m_Looks.Number("rake", 0);
	hull.middle = m_Looks.Number("middle", Is("BB") || Is("TV") ? 0.34f : 0.22f);
	hull.flare = m_Looks.Number("flare", 0.5f);
	std::vector<float> steps = m_Looks.Numbers("steps"); // place and drop, in turns
	// A drop of 0 is left out, so BuildLowHouses does not cut the houses there. An odd number at
	// the end is ignored.
	for(size_t i = 0; i + 1 < steps.size(); i += 2)
		if(steps[i + 1] != 0)
			hull.steps.push_back({steps[i], steps[i + 1]});
	return hull;
}

HullPaint Yard::MakeHullPaint() const
{
	HullPaint paint;
	paint.side = m_Paint.side;
	paint.band = m_Paint.dark;
	paint.bottom = m_Looks.Colour("bottom", paint.bottom);
	paint.deck = m_Paint.deck;
	paint.portholes = m_Fine;
	// The band needs a colour and a ship whose year is late enough. Its top is level, 0.6 below
	// the lowest deck found between bow and stern, so it stays under the steps.
	if(m_Looks.Has("lower") && m_Plan.Year >= m_Looks.Number("lowerfrom", 0)) {
		paint.lower = m_Looks.Colour("lower", m_Paint.side);
		paint.lowerTop = LowestDeck(m_Plan.Length * 0.5f, -m_Plan.Length * 0.5f) - 0.6f;
	}
	std::vector<float> stripes = m_Looks.Numbers("stripes"); // from and to, light and dark in turns
	// i / 2 counts the pairs. From ".05 .12 .12 .17 .2 .29" the first is light, the second dark
	// and the third light, and between .17 and .2 the side shows.
	for(size_t i = 0; i + 1 < stripes.size(); i += 2)
		paint.stripes.push_back({stripes[i], stripes[i + 1], i / 2 % 2 ? m_Paint.dark : Color{0.86f, 0.87f, 0.86f, 0}});
	return paint;
}

ModelNode Yard::Build()
{
	if(Is("CV"))
		BuildCarrier();
	else if(Is("SS"))
		BuildSubmarine();
	else if(Is("TV"))
		BuildMerchant();
	else if(Is("AT"))
		BuildTug();
	else
		BuildWarship();
	Finish();
	// The ship moves out, so a Yard can build only once.
	return std::move(m_Ship);
}

void Yard::BuildWarship()
{
	// Guns are reserved before the houses, which fill the gaps between whatever is in m_Taken; if
	// the bridge took its place earlier, it would split them too. Houses come before what stands
	// on their roofs, and the bridge before the masts, which ask for m_Tower. Boats and vents come
	// near the end, so that they fit into the room that is left.
	m_Hull.Build(m_Body, MakeHullPaint());
	ReserveGuns();
	BuildHouses();
	BuildMounts(Weapon::Main);
	BuildBridge();
	BuildFunnels();
	BuildAftControl();
	BuildMasts();
	BuildMounts(Weapon::Second);
	BuildMounts(Weapon::Torpedo);
	BuildExtras();
	BuildAntiAir();
	BuildBoats();
	BuildVents();
	BuildForecastle();
}

void Yard::Finish()
{
	AddScrews();
	// The shade on the body needs the guns, which hang below the ship as nodes, but they are not
	// to become part of the body, hence two shapes. Flatten comes before m_Ship.shape is set, or
	// the body would count twice.
	Shape body = m_Body.Take(), withGuns = body;
	m_Ship.Flatten(withGuns);
	BakeShade(body, withGuns);
	m_Ship.shape = std::make_shared<Shape>(std::move(body));
	m_Ship.components.push_back("Waterline");
	m_Ship.Add("Pos_WakeF", {0, 0, m_Hull.StemAt(0)});
	m_Ship.Add("Pos_WakeB", {0, 0, m_Hull.PlaceOf(0.97f)});
	if(m_Fine)
		AddSignals(withGuns);
	AddEnsign();
	if(m_Fine)
		AddScorches();
	AddViewpoints();
}

// The highest of the deck and the roofs that cover the point, edges included. Roofs lie about the
// centreline, so x counts the same on either side.
float Yard::Ground(float x, float z) const
{
	float ground = m_Hull.DeckHeight(z);
	for(const Roof &roof : m_Roofs)
		if(z <= roof.front && z >= roof.back && std::abs(x) <= roof.half)
			ground = std::max(ground, roof.top);
	return ground;
}

// The lower of the two ends, so that a part that straddles a step reaches down far enough and does
// not hang in the air at one end.
float Yard::GroundBelow(float z, float length) const { return std::min(Ground(0, z + length / 2), Ground(0, z - length / 2)); }

float Yard::LowestGround(float front, float back) const
{
	// Looks at nine points along the centreline, roofs included; LowestDeck does the same for the
	// bare deck.
	float lowest = Ground(0, front);
	for(int i = 1; i <= 8; i++)
		lowest = std::min(lowest, Ground(0, Lerp(front, back, float(i) / 8)));
	return lowest;
}

float Yard::LowestDeck(float front, float back) const
{
	float lowest = m_Hull.DeckHeight(front);
	for(int i = 0; i <= 8; i++)
		lowest = std::min(lowest, m_Hull.DeckHeight(Lerp(front, back, float(i) / 8)));
	return lowest;
}

bool Yard::IsFree(float x, float z, float radius) const
{
	for(const Taken &taken : m_Taken)
		if(glm::length(Vec2(x - taken.x, z - taken.z)) < radius + taken.radius)
			return false;
	return true;
}

// Turns a part about its own foot and then moves it there. The place holds for whatever is added
// until it is set again.
void Yard::PlaceAt(Vec3 place, float yaw) { m_Body.Place = glm::rotate(glm::translate(Mat4(1), place), yaw * kDegToRad, kUp); }

void Yard::AddHouse(HousePlan house)
{
	if(!m_Fine)
		house.windows = HousePlan::None;
	BuildHouse(m_Body, house, m_Paint);
}

Yard::Roof Yard::BuildDeckhouse(float front, float back, float width, float top, const HousePlan &look)
{
	// top is a height in the ship, not of the house. The base is the lowest ground on the
	// centreline, so over a deck between 6 and 7 a top of 10 gives a height of 4. Where a roof is
	// already entered all along, the house stands on that.
	float base = LowestGround(front, back);
	HousePlan house = look;
	house.length = front - back;
	house.width = width;
	house.height = top - base;
	PlaceAt({0, base, (front + back) / 2});
	AddHouse(house);
	Roof roof{front, back, width / 2, top};
	m_Roofs.push_back(roof);
	return roof;
}

// A house is narrower where something stands on the beams beside it.
void Yard::BuildRecessed(float front, float back, float width, float top, const HousePlan &look)
{
	// From 30 back to 0 at a width of 10, with a niche from 20 to 12 that leaves 3 on either side,
	// the ends become 30, 20, 12 and 0, and the houses are 10, 6 and 10 wide.
	constexpr float kShortest = 4;
	std::vector<float> cuts;
	for(const Niche &niche : m_Niches)
		if(niche.half < width / 2)
			cuts.insert(cuts.end(), {niche.front, niche.back});
	std::sort(cuts.rbegin(), cuts.rend());
	std::vector<float> ends{front};
	// A cut too near to the one before or to the back is dropped. The section then takes the width
	// of its narrowest niche all along, so nothing runs into the niche.
	for(float cut : cuts)
		if(cut < ends.back() - kShortest && cut > back + kShortest)
			ends.push_back(cut);
	ends.push_back(back);
	auto widthOf = [&](size_t i) {
		float half = width / 2;
		for(const Niche &niche : m_Niches)
			if(niche.front > ends[i + 1] && niche.back < ends[i])
				half = std::min(half, niche.half);
		return half * 2;
	};
	for(size_t first = 0, last = 0; first + 1 < ends.size(); first = last) {
		const float wide = widthOf(first);
		for(last = first + 1; last + 1 < ends.size() && widthOf(last) == wide;)
			last++;
		const float longest = (ends[first] - ends[last]) * 0.3f;
		HousePlan part = look;
		// Only the two outer ends are shaped; inner ones stay flat so that the sections meet
		// without a gap.
		part.front = first == 0 ? std::min(look.front, longest) : 0;
		part.back = last + 1 == ends.size() ? std::min(look.back, longest) : 0;
		BuildDeckhouse(ends[first], ends[last], wide, top, part);
	}
}

void Yard::BuildHouses()
{
	// A copy, since the sorting and the extra end block must not reach m_Taken. From bow to stern,
	// each pair of neighbours then bounds one gap for houses.
	std::vector<Taken> blocks = m_Taken;
	std::sort(blocks.begin(), blocks.end(), [](const Taken &a, const Taken &b) { return a.z > b.z; });
	// Behind the aftermost gun the quarterdeck is clear; a ship with all her guns forward has houses as far as this.
	if(!blocks.empty() && blocks.back().z > 0)
		blocks.push_back({0, PlaceOf(m_Looks.Number("houseend", 0.82f)), 0});
	float bridge = PlaceOf(m_Plan.Bridge);
	float width = m_Plan.Beam * m_Looks.Number("housewide", Is("DD") ? 0.46f : 0.6f);
	HousePlan look;
	look.windows = HousePlan::Rows;
	look.round = true;
	for(size_t i = 0; i + 1 < blocks.size(); i++) {
		float front = blocks[i].z - blocks[i].radius, back = blocks[i + 1].z + blocks[i + 1].radius;
		float length = front - back;
		if(length < (Is("DD") ? 3.5f : 7))
			continue;
		bool main = bridge < front + 4 && bridge > back - 4;
		float deck = m_Hull.DeckHeight(main ? bridge : (front + back) / 2);
		BuildLowHouses(front, back, main || !Is("DD") ? width : width * 0.8f, look);
		if(!main || length < 20)
			continue;
		// A second storey under the bridge and the funnels.
		float last = m_Plan.Funnels.empty() ? back : PlaceOf(m_Plan.Funnels.back()) - m_Plan.Length * 0.035f;
		// The upper storey starts at least 1.5 behind the front of the lower one and ends at least
		// 2 before its back. BuildDeckhouse finds the roof below as its ground, so a top of two
		// storeys gives a house of one.
		float upperFront = std::min(front - 1.5f, bridge + m_Plan.Length * 0.04f);
		float upperBack = std::max(back + 2, last);
		look.front = look.back = width * 0.25f;
		if(!Is("DD") && upperFront - upperBack > 12)
			BuildDeckhouse(upperFront, upperBack, width * 0.7f, deck + m_Storey * 2, look);
	}
}

// The lowest storey steps down with the deck. On destroyers the crew can cross between its parts.
void Yard::BuildLowHouses(float front, float back, float width, HousePlan look)
{
	constexpr float kShortest = 5;
	float gap = Is("DD") ? 3 : 0, bridge = PlaceOf(m_Plan.Bridge);
	std::vector<float> cuts;
	// With a step at 10 and a gap of 3 the cut is at 11.5: the forward house ends at 13 and the
	// next begins at 10, right at the step.
	for(const HullPlan::Step &step : m_Hull.Plan().steps)
		cuts.push_back(PlaceOf(step.from) + gap / 2);
	if(Is("DD"))
		for(float funnel : m_Plan.Funnels)
			cuts.push_back(PlaceOf(funnel) - m_Plan.Length * 0.05f);
	std::sort(cuts.rbegin(), cuts.rend());
	cuts.push_back(back - gap / 2);
	for(float cut : cuts) {
		bool last = cut < back + kShortest;
		float end = last ? back : cut + gap / 2, length = front - end;
		// front stays where it is, so a piece that is too short is joined to the next one.
		if(length < kShortest && !last)
			continue;
		bool underBridge = bridge <= front + 4 && bridge > end;
		look.front = std::min(length * 0.3f, width * 0.35f);
		look.back = std::min(length * 0.2f, width * 0.25f);
		BuildRecessed(front, end, width, m_Hull.DeckHeight(underBridge ? bridge : (front + end) / 2) + m_Storey, look);
		if(last)
			return;
		front = cut - gap / 2;
	}
}

void Yard::BuildBridge()
{
	float scale = Is("BB") ? 1.f : Is("CL") ? 0.78f : 0.55f;
	TowerPlan tower;
	tower.form = m_Looks.Choose("tower", kTowers, Is("BB") ? TowerPlan::Column : Is("CL") ? TowerPlan::Step : TowerPlan::Plain);
	tower.width = m_Looks.Number("towerwide", 13.5f * scale);
	tower.length = m_Looks.Number("towerlong", 14 * scale);
	tower.tiers = int(m_Looks.Number("tiers", 7));
	tower.gallery = m_Looks.Number("gallery", Is("BB") ? 1 : 0.3f);
	float z = PlaceOf(m_Plan.Bridge);
	tower.width = std::min(tower.width, m_Hull.HalfBreadth(z, m_Hull.DeckHeight(z)) * 1.6f);
	float ground = GroundBelow(z, tower.length * 0.6f);
	tower.height = (m_TowerTop - ground) * 0.9f;
	PlaceAt({0, ground, z});
	// BuildTower returns how far from the tower's middle a mast stands; BuildMasts moves a mast
	// there if it falls within the tower's length.
	const float mast = z + BuildTower(m_Body, tower, m_Paint);
	m_Tower = {z + tower.length / 2, z - tower.length / 2, mast, ground, ground + tower.height};
	m_Roofs.push_back({z + tower.length * 0.3f, z - tower.length * 0.3f, tower.width * 0.25f, ground + tower.height});
	Take(0, z, tower.length * 0.55f);
}

void Yard::BuildFunnels()
{
	size_t count = m_Plan.Funnels.size();
	if(count == 0)
		return;
	float base = (Is("BB") ? 13.f : Is("CL") ? 10.f : 6.6f) / std::sqrt(float(count));
	FunnelPlan funnel;
	funnel.cap = m_Looks.Number("funnelcap", 0) > 0;
	funnel.flat = m_Looks.Number("funnelflat", 0) > 0;
	float top = m_Looks.Number("funneltop", m_TowerTop * (Is("BB") ? 0.74f : 0.84f));
	// One number serves all funnels, or each has its own.
	auto each = [&](std::string_view name, size_t i, float fallback) {
		std::vector<float> numbers = m_Looks.Numbers(name);
		return numbers.empty() ? fallback : numbers[std::min(i, numbers.size() - 1)];
	};
	for(size_t i = 0; i < count; i++) {
		float z = PlaceOf(m_Plan.Funnels[i]);
		funnel.length = each("funnellong", i, base);
		// All funnels end at the same height, whatever they stand on. Default width and rake are
		// worked out from length and height and so come after them.
		float ground = GroundBelow(z, funnel.length);
		funnel.height = top - ground;
		funnel.width = each("funnelwide", i, funnel.length * 0.45f + (Is("BB") ? 1.6f : 0.7f));
		funnel.rake = each("funnelrake", i, funnel.height * 0.08f);
		PlaceAt({0, ground, z});
		BuildFunnel(m_Body, funnel, m_Paint);
		AddSmoke({0, top + 0.4f, z - funnel.rake});
		Take(0, z, funnel.length * 0.55f);
	}
}

// The second director and the aft superstructure, where there is room behind the funnels.
void Yard::BuildAftControl()
{
	if(Is("DD") || m_Plan.Funnels.empty())
		return;
	// By default a little behind the last of several masts. 0 stands for no control at all, and
	// the looks can say so too.
	float at = m_Looks.Number("aftcontrol", m_Plan.Masts.size() > 1 ? m_Plan.Masts.back() + 0.025f : 0);
	if(at <= 0)
		return;
	float z = PlaceOf(at), size = m_Plan.Beam * 0.3f;
	if(!IsFree(0, z, size * 0.5f))
		return;
	float ground = Ground(0, z);
	HousePlan house{size * 1.15f, size, m_Storey, size * 0.4f, size * 0.3f, true, 0, HousePlan::Rows, true};
	PlaceAt({0, ground, z});
	AddHouse(house);
	PlaceAt({0, ground + m_Storey, z});
	house.length *= 0.7f;
	house.width *= 0.7f;
	AddHouse(house);
	PlaceAt({0, ground + m_Storey * 2, z}, 180);
	BuildDirector(m_Body, size * 0.85f, m_Paint);
	Take(0, z, size * 0.6f);
}

void Yard::BuildMasts()
{
	enum Form { Pole, Tripod, Lattice };
	const Form form =
	        m_Looks.Choose("mast", {{"pole", Pole}, {"tripod", Tripod}, {"lattice", Lattice}}, Is("DD") ? Pole : Tripod);
	float bridge = PlaceOf(m_Plan.Bridge);
	for(size_t i = 0; i < m_Plan.Masts.size(); i++) {
		float z = PlaceOf(m_Plan.Masts[i]);
		bool byTower = std::abs(z - bridge) < m_Plan.Length * 0.03f;
		// Moved before the ground is asked for, so that the height is measured from where the mast
		// really stands.
		if(z < m_Tower.front && z > m_Tower.back)
			z = m_Tower.mast;
		float ground = Ground(0, z);
		MastPlan mast;
		mast.height = (i == 0 ? m_MastTop : m_Looks.Number("aftmasttop", m_MastTop * 0.88f)) - ground;
		if(mast.height < 3)
			continue;
		mast.lattice = form == Lattice && !byTower;
		mast.rake = mast.height * m_Looks.Number("mastrake", 0.04f);
		mast.yards = byTower ? 1 : 2;
		mast.legs = byTower || form == Pole || !HasRoomForLegs(mast, {0, ground, z}) ? 1 : 3;
		// An exact match works, since BuildBridge put the same sum into m_Tower.top and into the
		// tower's roof. The foot is then as long as the tower is high.
		if(ground == m_Tower.top)
			mast.foot = m_Tower.top - m_Tower.foot;
		AddMast(mast, {0, ground, z}, m_Plan.Year < m_Looks.Number("radarfrom", 1940) ? 0 : Is("DD") ? 2.2f : 3.4f);
		if(i == 0)
			m_Foremast = z;
	}
}

// A tripod's hind legs stand as high as its pole does.
bool Yard::HasRoomForLegs(const MastPlan &mast, Vec3 foot) const
{
	// Where the ground under the leg differs from that under the pole, the leg would hang or sink,
	// so the mast gets a single pole.
	const Vec3 leg = mast.HindLeg();
	return std::abs(Ground(leg.x, foot.z + leg.z) - foot.y) < 0.1f;
}

// With a radar of that width, or none, hung on its fore side.
void Yard::AddMast(const MastPlan &mast, Vec3 foot, float radar)
{
	constexpr float kHigh = 0.8f;
	PlaceAt(foot);
	BuildMast(m_Body, mast, m_Paint);
	if(radar == 0 || !m_Fine)
		return;
	PlaceAt(foot + Vec3(0, mast.height, -mast.rake) * kHigh + Vec3(0, 0, 0.25f));
	BuildRadar(m_Body, radar, m_Paint);
}

void Yard::BuildBoats()
{
	if(!m_Fine)
		return;
	int pairs = int(m_Looks.Number("boats", Is("DD") ? 1 : 3));
	float length = Is("DD") ? 7.f : 10.f;
	for(const Roof &roof : std::vector<Roof>(m_Roofs)) {
		float x = roof.half - length * 0.2f;
		// Goes aft in steps of 1 until a place fits. A boat of 10 takes 6 around it and the next
		// asks for 4.2, so their middles must be 10.2 apart, which the steps make 11.
		for(float z = roof.front - length * 0.6f; z > roof.back + length * 0.55f && pairs > 0; z -= 1) {
			if(!HasRoomForBoats(roof, x, z, length))
				continue;
			for(float side : {1.f, -1.f}) {
				PlaceAt({side * x, roof.top, z});
				BuildBoat(m_Body, length, m_Paint);
				Take(side * x, z, length * 0.6f);
			}
			pairs--;
		}
	}
}

// One on either side: at both ends, and between the two.
bool Yard::HasRoomForBoats(const Roof &roof, float x, float z, float length) const
{
	if(x < length * 0.16f || !IsFree(x, z, length * 0.42f) || !IsFree(-x, z, length * 0.42f))
		return false;
	// One side is enough, as Ground does not tell the two apart. A higher roof or an edge under
	// the boat rules the place out.
	for(const float end : {-0.5f, 0.f, 0.5f})
		if(std::abs(Ground(x, z + end * length) - roof.top) > 0.1f)
			return false;
	return true;
}

// Air for the engine rooms, lockers for everything else, along the edges of the lower roofs.
void Yard::BuildVents()
{
	if(!m_Fine)
		return;
	float size = Is("DD") ? 0.8f : 1.2f;
	int number = 0;
	for(const Roof &roof : m_Roofs) {
		float x = roof.half - size * 1.6f;
		if(x < size || roof.top > m_TowerTop * 0.7f)
			continue;
		for(float z = roof.front - size * 2; z > roof.back + size * 2; z -= size * 2.6f)
			for(float side : {1.f, -1.f}) {
				if(!IsFree(side * x, z, size) || std::abs(Ground(x, z) - roof.top) > 0.1f)
					continue;
				PlaceAt({side * x, roof.top, z});
				// Of five free places the first two get a vent, the third a locker, and the last
				// two stay empty. number has already grown at the second test, so 3 there means
				// the third place.
				if(number++ % 5 < 2)
					BuildVent(m_Body, size, m_Paint);
				else if(number % 5 == 3) {
					m_Body.Colour = m_Paint.light;
					m_Body.Box({0, 0, 0}, {size, size * 0.7f, size * 1.8f});
				}
			}
	}
}

void Yard::BuildForecastle()
{
	float scale = std::clamp(m_Plan.Length / 200, 0.45f, 1.3f);
	if(m_Fine)
		for(float side : {1.f, -1.f}) {
			// Outside of the barrels that reach as far.
			float z = PlaceOf(0.08f), deck = m_Hull.DeckHeight(z), x = side * (m_Hull.HalfBreadth(z, deck) - 1.5f * scale);
			PlaceAt({x, deck, z});
			BuildWinch(m_Body, 2.2f * scale, m_Paint);
			// Anchor and chain.
			m_Body.Colour = m_Paint.dark;
			m_Body.Place = Mat4(1);
			float bow = PlaceOf(0.045f), height = m_Hull.DeckHeight(bow) - 2.2f * scale;
			m_Body.Box({side * (m_Hull.HalfBreadth(bow, height) + 0.1f), height - scale, bow},
			           {0.4f * scale, 1.3f * scale, 1 * scale});
			m_Body.Bar({x, deck + 0.15f, z}, {side * 0.6f, m_Hull.DeckHeight(bow) + 0.15f, bow}, 0.16f * scale, 0.16f * scale, 4,
			           false);
		}
	// The breakwater keeps green seas from the first turret.
	float z = PlaceOf(0.115f), deck = m_Hull.DeckHeight(z), half = m_Hull.HalfBreadth(z, deck) * 0.86f;
	m_Body.Place = Mat4(1);
	m_Body.Colour = m_Paint.side;
	float high = 1.1f * scale;
	for(float side : {1.f, -1.f}) {
		// A V with its point towards the bow. Each half is drawn again with its corners in
		// reverse, so that it has a face on both sides.
		Vec3 middle{0, deck, z + half * 0.5f}, end{side * half, deck, z - half * 0.35f}, up{0, high, 0};
		m_Body.Quad(middle, middle + up, end + up, end);
		m_Body.Quad(end, end + up, middle + up, middle);
	}
	// Staffs for jack and ensign.
	m_Body.Colour = m_Paint.light;
	float stern = PlaceOf(0.985f), bow = PlaceOf(0.012f);
	m_Body.Bar({0, m_Hull.DeckHeight(stern), stern}, {0, m_Hull.DeckHeight(stern) + 6 * scale + 1, stern - scale}, 0.09f, 0.06f,
	           4);
	m_Body.Bar({0, m_Hull.DeckHeight(bow), bow}, {0, m_Hull.DeckHeight(bow) + 4 * scale, bow + 0.3f * scale}, 0.07f, 0.05f, 4);
}

void Yard::BuildExtras()
{
	for(const Part *part : m_Looks.Extras()) {
		BuildExtra(*part, 1);
		if(part->Has("both"))
			BuildExtra(*part, -1);
	}
}

void Yard::BuildExtra(const Part &part, float side)
{
	// x is a share of half the beam: 0.5 on a ship 30 wide is 7.5. The part stands on the highest
	// roof there, unless it asks for the deck.
	float x = part.Number("x") * side * m_Plan.Beam / 2, z = PlaceOf(part.Number("at", 0.5f));
	float ground = (part.Text("on") == "deck" ? m_Hull.DeckHeight(z) : Ground(x, z)) + part.Number("up");
	float yaw = part.Number("yaw") * side;
	PlaceAt({x, ground, z}, yaw);
	if(part.kind == "house") {
		HousePlan house;
		house.length = part.Number("long", 8);
		house.width = part.Number("wide", 8);
		house.height = part.Number("high", m_Storey);
		house.front = part.Number("front", house.width * 0.3f);
		house.back = part.Number("back", 0);
		house.round = part.Has("round");
		house.slope = part.Number("slope");
		house.windows =
		        part.Choose("windows", {{"rows", HousePlan::Rows}, {"bridge", HousePlan::Bridge}, {"none", HousePlan::None}},
		                    HousePlan::Rows);
		AddHouse(house);
		// Ground measures roofs from the centreline, so a house that stands off it is not entered
		// as one.
		if(x == 0)
			m_Roofs.push_back({z + house.length / 2, z - house.length / 2, house.width / 2, ground + house.height});
	} else if(part.kind == "tower") {
		TowerPlan tower{part.Choose("form", kTowers, TowerPlan::Column), part.Number("high", 15), part.Number("wide", 8),
		                part.Number("long", 8), part.Whole("tiers", 5)};
		BuildTower(m_Body, tower, m_Paint);
		Take(x, z, tower.length * 0.5f);
	} else if(part.kind == "director") {
		m_Body.Colour = m_Paint.side;
		if(part.Has("high"))
			m_Body.Cylinder({0, 0, 0}, part.Number("wide", 4) * 0.22f, part.Number("high"), 10);
		PlaceAt({x, ground + part.Number("high"), z}, yaw);
		BuildDirector(m_Body, part.Number("wide", 4), m_Paint);
		Take(x, z, part.Number("wide", 4) * 0.4f);
	} else if(part.kind == "crane") {
		BuildCrane(m_Body, part.Number("reach", 14), m_Paint);
		Take(x, z, 1.5f);
	} else if(part.kind == "catapult") {
		BuildCatapult(m_Body, part.Number("long", 20), m_Paint);
		// Of a mirrored pair only the first catapult carries a plane.
		if(side > 0 && m_Fine) {
			constexpr float kRails = 1.7f;
			Ref<const Shape> plane = Parked(9.5f, 11, true);
			Vec3 low, high;
			plane->GetBounds(low, high);
			// Taking off low.y puts the plane's lowest point on the rails, wherever its model has
			// its origin.
			PlaceAt({x, ground + kRails - low.y, z}, yaw + 180);
			m_Body.Add(*plane);
		}
		Take(x, z, part.Number("long", 20) * 0.4f);
	} else if(part.kind == "hangar") {
		HousePlan house{
		        part.Number("long", 18), part.Number("wide", 14), part.Number("high", 6), 0, 0, false, 0, HousePlan::None, true};
		AddHouse(house);
		m_Roofs.push_back({z + house.length / 2, z - house.length / 2, house.width / 2, ground + house.height});
	} else if(part.kind == "searchlight")
		BuildSearchlight(m_Body, m_Paint);
	else if(part.kind == "radar")
		BuildRadar(m_Body, part.Number("wide", 4), m_Paint);
	else if(part.kind == "mast") {
		MastPlan mast{part.Number("high", 15), part.Whole("legs", 1), part.Number("rake"), part.Whole("yards", 1),
		              part.Has("lattice")};
		BuildMast(m_Body, mast, m_Paint);
	} else if(part.kind == "aa")
		AddAntiAir({x, ground, z}, yaw, part.Whole("barrels", 2), part.Number("calibre", 40));
	else
		part.isUnknown = true;
}
