// Aircraft carriers: a hull, a hangar on it, a flight deck on that, and an island at its edge.

#include <glm/gtc/matrix_transform.hpp>

#include "core/models/yard.h"
#include "engine/models/aircraft.h"

// Builds a carrier from the hull up, in a frame where z grows towards the bow and PlaceOf turns a
// fraction counted from the bow into it. The hull comes first, since later steps ask it for deck
// heights. m_FlightDeck has to be set before the mounts, because BuildCarrierGun reads it. Island
// and side funnels claim their room with Take before the galleries ask IsFree. The steps draw
// through one m_Body, whose Place and Colour stay as last set, so a step must set them before it
// draws.
void Yard::BuildCarrier()
{
	HullPaint paint = MakeHullPaint();
	paint.deck = m_Paint.roof;
	m_Hull.Build(m_Body, paint);
	float deck = m_Looks.Number("deckheight", 1.5f + m_Plan.Length * 0.056f);

	BuildHangar(deck);
	m_FlightDeck = deck;
	BuildFlightDeck(deck);
	BuildIsland(deck);
	if(m_Looks.Number("sidefunnels", 0) != 0)
		BuildSideFunnels(deck);
	BuildMounts(Weapon::Second);
	BuildExtras();
	BuildGalleries(deck);
	BuildDeckPark(deck);
}

// Half the flight deck's width: a beam of 30 gives 30 * 1.08 / 2 = 16.2. Island, guns and
// galleries measure from it too.
float Yard::HalfDeck() const { return m_Plan.Beam * m_Looks.Number("deckwide", 1.08f) / 2; }

// The hangar; its openings show dark.
void Yard::BuildHangar(float deck)
{
	float front = PlaceOf(m_Looks.Number("hangarfront", 0.09f)), back = PlaceOf(m_Looks.Number("hangarback", 0.93f));
	// The hangar's roof ends 0.5 below the top of the flight deck, which is 0.9 thick, so it
	// reaches 0.4 into the slab and leaves no gap.
	float width = m_Plan.Beam * 0.86f, base = LowestDeck(front, back);
	HousePlan hangar{front - back, width, deck - base - 0.5f, width * 0.3f, width * 0.1f, false, 0, HousePlan::None, false};
	PlaceAt({0, base, (front + back) / 2});
	AddHouse(hangar);
	m_Body.Place = Mat4(1);
	m_Body.Colour = {0.06f, 0.07f, 0.08f, 0.35f};
	float low = base + (deck - base) * 0.25f, high = base + (deck - base) * 0.72f;
	int doors = int(m_Looks.Number("hangardoors", 9));
	for(int i = 0; i < doors; i++) {
		// Counted from aft; `from` is the fore edge of an opening, `to` its aft one. Of nine, the
		// first runs from 0.033 to 0.069 of the hangar's length.
		float from = Lerp(back, front, (float(i) + 0.62f) / float(doors)),
		      to = Lerp(back, front, (float(i) + 0.3f) / float(doors));
		if(from > front - width * 0.35f)
			continue;
		// Just outside the wall, or the two surfaces would flicker through each other.
		float x = width / 2 + 0.08f;
		m_Body.Quad({x, low, to}, {x, high, to}, {x, high, from}, {x, low, from});
		// The corners run the other way round than to starboard, so that this side faces outward
		// too.
		m_Body.Quad({-x, low, from}, {-x, high, from}, {-x, high, to}, {-x, low, to});
	}
}

// Light guns in galleries along the edge of the deck.
void Yard::BuildGalleries(float deck)
{
	int pairs = std::clamp(m_Plan.AntiAir / 9, 2, 9);
	float half = HalfDeck();
	for(int i = 0; i < pairs; i++) {
		float z = PlaceOf(0.13f + 0.76f * (float(i) + 0.5f) / float(pairs));
		for(float side : {1.f, -1.f}) {
			// Each side is asked for by itself, so the island or a side funnel drops only the
			// gallery beside it.
			if(!IsFree(side * half, z, 2.2f))
				continue;
			m_Body.Place = Mat4(1);
			m_Body.Colour = m_Paint.side;
			m_Body.Box({side * (half + 0.6f), deck - 2.4f, z}, {3, 0.4f, 6});
			AddAntiAir({side * (half + 0.9f), deck - 2, z}, side * 90, 2, 40);
		}
	}
}

void Yard::BuildFlightDeck(float top)
{
	constexpr float kThick = 0.9f;
	float half = HalfDeck();
	float front = PlaceOf(m_Looks.Number("deckfront", 0.015f)), back = PlaceOf(m_Looks.Number("deckback", 0.99f));
	float bow = half * m_Looks.Number("deckbow", 0.78f), shoulder = front - (front - back) * 0.17f;
	// Round from the port bow over starboard and back; the corners aft are cut off over the last
	// 14. It has to stay convex, as the fans below start from its first corner.
	Outline outline{{-bow, front},        {bow, front},          {half, shoulder},   {half, back + 14},
	                {half * 0.85f, back}, {-half * 0.85f, back}, {-half, back + 14}, {-half, shoulder}};
	m_Body.Place = Mat4(1);
	m_Body.Colour = m_Paint.side;
	m_Body.Prism(outline, top - kThick, top, {}, false, false);
	// Turned round, so that the underside faces down.
	Outline under(outline.rbegin(), outline.rend());
	for(size_t i = 1; i + 1 < under.size(); i++)
		m_Body.Triangle({under[0].x, top - kThick, under[0].y}, {under[i].x, top - kThick, under[i].y},
		                {under[i + 1].x, top - kThick, under[i + 1].y});
	m_Body.Colour = m_Paint.deck;
	for(size_t i = 1; i + 1 < outline.size(); i++)
		m_Body.Triangle({outline[0].x, top, outline[0].y}, {outline[i].x, top, outline[i].y},
		                {outline[i + 1].x, top, outline[i + 1].y});

	// This leaves m_Body with a marking's colour, so the pillars set theirs again.
	MarkFlightDeck({front, back, half, top}, bow, shoulder);
	// Pillars carry both ends.
	m_Body.Colour = m_Paint.side;
	for(float at : {0.03f, 0.065f, 0.95f, 0.975f})
		for(float side : {1.f, -1.f}) {
			// Near the stem the hull grows narrow; the least distance of 0.8 keeps the two pillars
			// of a pair apart there.
			float z = PlaceOf(at), deck = m_Hull.DeckHeight(z), x = std::max(m_Hull.HalfBreadth(z, deck) * 0.72f, 0.8f) * side;
			m_Body.Bar({x, deck, z}, {side * half * 0.6f, top - kThick, z}, 0.35f, 0.35f, 6, false);
		}
	m_Roofs.push_back({front, back, half, top});
	m_Ship.Add("Pos_TakeOff", {0, top + 1.6f, PlaceOf(0.3f)});
	m_Ship.Add("Pos_Landing", {0, top + 1.6f, PlaceOf(0.84f)});
}

// Lines, lifts and wires lie a hand's breadth above the planks. From its `shoulder` the deck narrows to `bow`.
void Yard::MarkFlightDeck(const Roof &deck, float bow, float shoulder)
{
	const auto [front, back, half, top] = deck;
	auto patch = [&](float x, float z, float width, float length, float rise) {
		m_Body.Box({x, deck.top + rise - 0.05f, z}, {width, 0.05f, length});
	};
	Color line = m_Looks.Colour("deckline", {0.86f, 0.86f, 0.82f, 0});
	m_Body.Colour = line;
	for(float z = front - 12; z > back + 10; z -= 14)
		patch(0, z, 0.7f, 8, 0.06f);
	for(float side : {1.f, -1.f})
		patch(side * bow * 0.92f, (front + shoulder) / 2, 0.35f, (front - shoulder) * 0.9f, 0.06f);
	Color lift{m_Paint.deck.r * 0.78f, m_Paint.deck.g * 0.78f, m_Paint.deck.b * 0.8f, 0};
	std::vector<float> lifts = m_Looks.Numbers("lifts");
	for(float at : lifts.empty() ? std::vector<float>{0.22f, 0.5f, 0.77f} : lifts) {
		m_Body.Colour = line;
		// The light patch is 0.5 larger each way, and shows as a rim 0.25 wide.
		patch(0, PlaceOf(at), half * 0.94f, 14.6f, 0.08f);
		m_Body.Colour = lift;
		patch(0, PlaceOf(at), half * 0.94f - 0.5f, 14.1f, 0.1f);
	}
	if(m_Fine) {
		m_Body.Colour = {0.16f, 0.16f, 0.17f, 0};
		for(int i = 0; i < 8; i++) // wires
			patch(0, PlaceOf(0.93f - 0.02f * float(i)), half * 1.75f, 0.18f, 0.14f);
		float catapults = m_Looks.Number("catapults", 0); // their length
		for(float side : {1.f, -1.f})
			if(catapults > 0)
				patch(side * half * 0.36f, front - 3 - catapults / 2, 0.8f, catapults, 0.12f);
		m_Body.Colour = {m_Paint.deck.r * 0.86f, m_Paint.deck.g * 0.86f, m_Paint.deck.b * 0.87f, 0};
		// From the shoulder aft only: further forward, seams this wide would stick out over the
		// narrower sides.
		for(float z = shoulder; z > back + 16; z -= 12) // seams between the plates
			patch(0, z, half * 1.94f, 0.35f, 0.02f);
	}
	if(m_Looks.Has("deckdisc")) { // on the fore end
		m_Body.Colour = {0.72f, 0.12f, 0.1f, 0};
		PlaceAt({0, top + 0.03f, front - half * 1.5f});
		m_Body.Prism(EllipseOutline(half * 0.9f, half * 0.9f, 20), 0, 0.06f);
		m_Body.Place = Mat4(1);
	}
}

// Stacks a lower house, a bridge and a director in shares of `high`: 0.42, then 0.25, with the
// director at their sum, 0.67. Change one share and the heights above it must follow. For 13 they
// lie at 5.46 and 8.71.
void Yard::BuildIsland(float deck)
{
	float side = m_Looks.Number("island", 1); // -1 to port, 0 none
	if(side == 0)
		return;
	float length = m_Looks.Number("islandlong", m_Plan.Length * 0.1f), width = m_Looks.Number("islandwide", m_Plan.Beam * 0.2f);
	// The centre lies 0.42 of the width inside the deck's edge, so the outer wall hangs over it by
	// 0.08.
	float x = side * (HalfDeck() - width * 0.42f), z = PlaceOf(m_Plan.Bridge);
	float high = m_Looks.Number("islandhigh", 13);
	PlaceAt({x, deck, z});
	HousePlan house{length, width, high * 0.42f, width * 0.4f, width * 0.3f, true, 0, HousePlan::Rows, true};
	AddHouse(house);
	PlaceAt({x, deck + high * 0.42f, z + length * 0.16f});
	house = {length * 0.55f, width * 0.92f, high * 0.25f, width * 0.4f, width * 0.3f, true, 0, HousePlan::Bridge, true};
	AddHouse(house);
	PlaceAt({x, deck + high * 0.67f, z + length * 0.24f});
	BuildDirector(m_Body, width * 0.9f, m_Paint);
	// The foot stands at 0.4 of the height, just inside the lower house, whose roof is at 0.42.
	MastPlan mast{std::max(m_MastTop - deck - high * 0.4f, 12.f), 3, 0.5f, 2, false};
	AddMast(mast, {x, deck + high * 0.4f, z + length * 0.06f}, m_Plan.Year < 1940 ? 0 : 4);
	m_Foremast = z + length * 0.06f;
	m_Island = {x, width / 2, deck + high * 0.4f + mast.height * 0.74f};
	if(m_Looks.Number("islandfunnel", 0) > 0) {
		FunnelPlan funnel;
		funnel.length = m_Looks.Number("funnellong", length * 0.42f);
		funnel.width = width * 0.8f;
		funnel.height = m_Looks.Number("funneltop", high * 1.15f);
		funnel.rake = m_Looks.Number("funnelrake", 0.8f);
		funnel.flat = true;
		float funnelZ = PlaceOf(m_Plan.Funnels.empty() ? m_Plan.Bridge + 0.04f : m_Plan.Funnels[0]);
		PlaceAt({x, deck, funnelZ});
		BuildFunnel(m_Body, funnel, m_Paint);
		AddSmoke({x, deck + funnel.height, funnelZ - funnel.rake});
	}
	Take(x, z, length * 0.5f);
}

// In line with the island on the flight deck, or on platforms below its edge.
void Yard::BuildCarrierGun(size_t kind, const GunPlan &gun, float at, float side)
{
	float half = HalfDeck(), z = PlaceOf(at), width = TurretWidth(gun);
	bool aft = at > 0.5f;
	std::string place = side > 0 ? "SubR" : side < 0 ? "SubL" : aft ? "SubB" : "SubF";
	if(side == 0) {
		float x = m_Looks.Number("island", 1) * (half - width * 0.75f);
		// The one next to the island fires over the other.
		float toIsland = std::abs(at - (aft && !m_Plan.Funnels.empty() ? m_Plan.Funnels.back() : m_Plan.Bridge));
		// With the bridge at 0.45, a gun at 0.38 is raised and one at 0.34 stays low. Guns aft
		// measure from the last funnel, if there is one.
		float lift = toIsland < 0.085f ? 2.6f : 0;
		PlaceAt({x, m_FlightDeck, z});
		m_Body.Colour = m_Paint.side;
		// Rises 0.3 past the gun's foot, so no daylight shows below it.
		m_Body.Cylinder({0, 0, 0}, width * 0.5f, lift + 0.3f, 12);
		AddGun(place, SecondMountName(kind), gun, {x, m_FlightDeck + lift, z}, aft ? 180 : 0);
		return;
	}
	float height = m_FlightDeck - 1.8f, x = side * (half + width * 0.3f);
	m_Body.Place = Mat4(1);
	m_Body.Colour = m_Paint.side;
	// Centred on the deck's edge: the gun stands 0.3 of its width outside, and the box is moved
	// back by as much.
	m_Body.Box({x - side * width * 0.3f, height - 0.6f, z}, {width * 1.5f, 0.6f, width * 1.7f});
	AddGun(place, SecondMountName(kind), gun, {x, height, z}, side * (aft ? 110.f : 70.f));
}

// Funnels that bend outward and down, to keep the smoke off the deck.
void Yard::BuildSideFunnels(float deck)
{
	float side = m_Looks.Number("sidefunnels", 1);
	float half = HalfDeck(), radius = m_Looks.Number("funnelwide", m_Plan.Beam * 0.075f);
	for(float at : m_Plan.Funnels) {
		float z = PlaceOf(at);
		// The knee's centre lies 1.4 radii outside the edge and the pipe is at most 1.1 radii
		// thick there, so it clears the deck.
		Vec3 root{side * m_Plan.Beam * 0.38f, deck - radius * 2.2f, z},
		        bend{side * (half + radius * 1.4f), deck - radius * 1.5f, z};
		Vec3 mouth = bend + Vec3(side * radius * 1.6f, -radius * 1.5f, -radius);
		m_Body.Place = Mat4(1);
		m_Body.Colour = m_Paint.side;
		m_Body.Bar(root, bend, radius * 1.1f, radius * 1.08f, 12);
		m_Body.Dome(bend - Vec3(0, radius * 0.1f, 0), radius * 1.06f, radius * 1.05f, 12);
		m_Body.Bar(bend, mouth, radius * 1.05f, radius, 12);
		m_Body.Colour = {0.03f, 0.03f, 0.03f, 0};
		m_Body.Bar(mouth - (mouth - bend) * 0.12f, mouth + (mouth - bend) * 0.02f, radius * 0.9f, radius * 0.9f, 12);
		AddSmoke(mouth);
		Take(side * half, z, radius * 2.5f);
	}
}

// Melts one aircraft into a single shape, which BuildDeckPark hangs on many nodes instead of
// building each anew.
Ref<const Shape> Yard::Parked(float length, float span, bool floats) const
{
	AircraftPlan plan;
	plan.mark = m_Plan.Nation;
	plan.top = m_Plan.Nation == "jp" ? Color{0.26f, 0.36f, 0.25f, 0} : Color{0.2f, 0.29f, 0.4f, 0};
	plan.load = "none";
	plan.length = length;
	plan.span = span;
	plan.floats = floats;
	Shape whole;
	BuildAircraft(plan).Flatten(whole);
	return std::make_shared<Shape>(std::move(whole));
}

// Aircraft on deck: one of each kind that the battle may show or hide, and a few that stay. Those
// to port stand half a length ahead of those to starboard, so that their wings pass each other.
void Yard::BuildDeckPark(float deck)
{
	// Sides alternate, so neighbours on one side stand 12.4 apart, more than the bomber's length
	// of 10.2.
	constexpr float kApart = 6.2f, kAft = 9;
	Ref<const Shape> fighter = Parked(8.8f, 11, false), bomber = Parked(10.2f, 13.5f, false);
	const float half = m_Plan.Beam * 0.5f, height = deck + 1.9f, back = PlaceOf(m_Looks.Number("deckback", 0.99f)) + kAft;
	const int more = std::clamp(m_Plan.Hangar / 14, 0, 6);
	int count = 0;
	// `count` runs on over both groups, so the planes of DeckPlanes stand ahead of those that
	// stay. Noses turn 12 degrees towards the centreline.
	auto park = [&](ModelNode &onto, const char *name, bool small) {
		const float side = count % 2 ? 1.f : -1.f;
		onto.Add(name, {half * 0.44f * side, height, back + kApart * float(count)}, side * -12).shape = small ? fighter : bomber;
		count++;
	};
	for(int i = 0; i < more; i++)
		park(m_Ship, "Parked", i % 3 == 0);
	ModelNode planes;
	planes.name = "DeckPlanes";
	park(planes, "Pos_F", true);
	for(const char *kind : {"Pos_D", "Pos_T", "Pos_FB", "Pos_SC", "Pos_AGR"})
		park(planes, kind, false);
	m_Ship.children.push_back(std::move(planes));
}
