// Submarines, merchantmen and tugs.

#include <glm/gtc/matrix_transform.hpp>

#include "core/models/yard.h"

// Builds the bodies of submarines, merchantmen and tugs. Hull, houses, funnels and masts all go
// into the one m_Body; PlaceAt moves its origin, so Place is set back to the identity before
// anything is drawn in ship coordinates. Each house records its roof in m_Roofs, which lets later
// parts stand on it, and Take marks the spots in use. At the end each builder leaves m_TowerTop
// and m_MastTop, from which AddViewpoints and AddSignals take their heights.
void Yard::BuildSubmarine()
{
	HullPaint paint = MakeHullPaint();
	paint.bottom = m_Paint.dark;
	paint.portholes = false;
	m_Hull.Build(m_Body, paint);
	float length = m_Plan.Length, beam = m_Plan.Beam;
	// Saddle tanks bulge at the waterline.
	m_Body.Place = Mat4(1);
	m_Body.Colour = m_Paint.side;
	for(float side : {1.f, -1.f}) {
		std::vector<Vec3> points;
		constexpr int kRings = 12, kSides = 6;
		for(int i = 0; i <= kRings; i++) {
			// Size runs from 0 through 1 back to 0, so both ends of a tank close to a point. This
			// pi is slightly short, which keeps the last sine from going negative under the square
			// root.
			float along = float(i) / kRings, size = std::sin(along * 3.14159f);
			for(int k = 0; k <= kSides; k++) {
				float angle = 3.14159f * float(k) / kSides;
				points.push_back({side * (beam * 0.3f + std::sin(angle) * beam * 0.26f * std::sqrt(size)),
				                  -0.5f + std::cos(angle) * 1.3f * size, length * (0.27f - 0.54f * along)});
			}
		}
		// Each ring has seven points, one more than its sides. Mirroring x reverses the winding,
		// so the other side is turned over.
		m_Body.Skin(points, kSides + 1, side < 0);
	}
	float z = PlaceOf(m_Plan.Bridge), deck = m_Hull.DeckHeight(z);
	float sail = m_Looks.Number("saillong", length * 0.1f), wide = beam * 0.36f, high = m_Looks.Number("sailhigh", 3.6f);
	PlaceAt({0, deck, z});
	HousePlan tower{sail, wide, high, wide * 0.8f, wide * 0.6f, true, 0.08f, HousePlan::None, true};
	AddHouse(tower);
	// The lower step reaches from 0.45 to 1.05 sail lengths behind z. The sail ends at 0.5, so the
	// two overlap without a gap.
	PlaceAt({0, deck, z - sail * 0.75f});
	AddHouse({sail * 0.6f, wide * 0.9f, high * 0.55f, 0, wide * 0.45f, true, 0, HousePlan::None, true});
	m_Body.Place = Mat4(1);
	m_Body.Colour = m_Paint.dark;
	m_Body.Bar({0, deck + high, z + sail * 0.1f}, {0, deck + high + 3.4f, z + sail * 0.1f}, 0.16f, 0.13f, 6);
	m_Body.Bar({0, deck + high, z - sail * 0.12f}, {0, deck + high + 2.4f, z - sail * 0.12f}, 0.12f, 0.1f, 6);
	// Jumping wires from the sail to both ends.
	for(float at : {0.02f, 0.97f})
		m_Body.Bar({0, deck + high + 0.4f, z}, {0, m_Hull.DeckHeight(PlaceOf(at)) + 0.2f, PlaceOf(at)}, 0.05f, 0.05f, 3, false);
	for(float side : {1.f, -1.f})
		m_Body.Box({side * beam * 0.35f, -1.6f, PlaceOf(0.08f)}, {beam * 0.45f, 0.15f, 1.6f});
	m_Roofs.push_back({z + sail / 2, z - sail / 2, wide / 2, deck + high});
	Take(0, z, sail * 0.5f);
	BuildMounts(Weapon::Main);
	BuildMounts(Weapon::Torpedo);
	// Stands on the lower step, whose roof is not in m_Roofs, so the height is given outright.
	AddAntiAir({0, deck + high * 0.55f, z - sail * 0.8f}, 180, 1, 20);
	m_TowerTop = deck + high;
	m_MastTop = deck + high + 3.4f;
}

void Yard::BuildMerchant()
{
	HullPaint paint = MakeHullPaint();
	paint.side = m_Looks.Colour("hull", m_Paint.side);
	m_Hull.Build(m_Body, paint);
	// Without a funnel in the plan one stands amidships; of several only the first counts.
	float beam = m_Plan.Beam, funnel = PlaceOf(m_Plan.Funnels.empty() ? 0.5f : m_Plan.Funnels[0]);
	auto house = [&](float z, float length, float wide, int storeys, float back) {
		// Read once, before this house adds roofs of its own.
		float top = Ground(0, z);
		for(int i = 0; i < storeys; i++) {
			PlaceAt({0, top, z});
			AddHouse({length, wide, 2.6f, 0, back, false, 0, i == storeys - 1 ? HousePlan::Bridge : HousePlan::Rows, true});
			top += 2.6f;
			m_Roofs.push_back({z + length / 2, z - length / 2, wide / 2, top});
			length *= 0.82f;
			wide *= 0.9f;
		}
		// Length has shrunk with each storey by now: 15 over three storeys leaves about 8.3, a
		// radius of 6.6.
		Take(0, z, length * 0.8f);
	};
	float bridge = PlaceOf(m_Plan.Bridge);
	house(bridge, 15, beam * 0.72f, 3, 0);
	// The houses reach 7.5 and 9 from their middles, so beyond 20 they stay clear of each other.
	// Any nearer, and the funnel gets no house of its own.
	if(std::abs(funnel - bridge) > 20)
		house(funnel, 18, beam * 0.7f, 2, 6); // where the stern narrows
	FunnelPlan stack{4.6f, 3.8f, 9, 0.5f, false, false};
	float ground = GroundBelow(funnel - 2, stack.length);
	// Over a roof's edge the funnel starts from the lower level and grows by the difference. With
	// roofs at 10 and 7 it is 12 high and still ends at 19.
	stack.height += Ground(0, funnel - 2) - ground;
	PlaceAt({0, ground, funnel - 2});
	BuildFunnel(m_Body, stack, m_Paint);
	AddSmoke({0, ground + stack.height, funnel - 2.5f});

	bool tanker = m_Looks.Has("tanker");
	BuildCargoMasts(!tanker);
	// The masts left the body at the last hatch, while the pipes are laid in ship coordinates.
	m_Body.Place = Mat4(1);
	if(tanker)
		BuildPipes();
	BuildMounts(Weapon::Second);
	BuildExtras();
	BuildBoats();
	BuildForecastle();
	m_TowerTop = 18;
	m_MastTop = 22;
}

// With holds, each has its derricks and a hatch before and behind it.
void Yard::BuildCargoMasts(bool holds)
{
	for(float at : m_Plan.Masts) {
		float z = PlaceOf(at), deck = m_Hull.DeckHeight(z);
		PlaceAt({0, deck, z});
		MastPlan mast{17, 1, 0, 1, false};
		BuildMast(m_Body, mast, m_Paint);
		m_Body.Colour = m_Paint.light;
		for(float side : {1.f, -1.f})
			for(float end : {1.f, -1.f})
				if(holds)
					m_Body.Bar({side * 1.2f, 1.5f, end * 0.8f}, {side * 2.4f, 9.5f, end * 9}, 0.2f, 0.14f, 5);
		Take(0, z, 2);
		if(holds)
			for(float end : {1.f, -1.f}) {
				// Nine from the mast, right under the derrick's head; the hatch covers 3.5 to
				// 14.5.
				PlaceAt({0, deck, z + end * 9});
				m_Body.Colour = m_Paint.side;
				m_Body.Box({0, 0, 0}, {m_Plan.Beam * 0.42f, 1.2f, 11});
				m_Body.Colour = {0.36f, 0.37f, 0.32f, 0};
				m_Body.Box({0, 1.2f, 0}, {m_Plan.Beam * 0.44f, 0.15f, 11.4f});
			}
	}
}

// A tanker's, and a catwalk above the wet deck.
void Yard::BuildPipes()
{
	m_Body.Colour = m_Paint.light;
	// One height from amidships serves the whole run, which keeps pipes and catwalk level.
	float front = PlaceOf(0.12f), back = PlaceOf(0.8f), deck = m_Hull.DeckHeight(0);
	m_Body.Box({1.5f, deck + 2.4f, (front + back) / 2}, {1.4f, 0.2f, front - back});
	m_Body.Colour = {0.5f, 0.28f, 0.2f, 0};
	for(float x : {-1.6f, -2.4f, -3.2f})
		m_Body.Bar({x, deck + 0.7f, back}, {x, deck + 0.7f, front}, 0.25f, 0.25f, 6, false);
	for(float z = back; z < front; z += 10) {
		m_Body.Colour = m_Paint.side;
		m_Body.Bar({1.5f, deck, z}, {1.5f, deck + 2.4f, z}, 0.15f, 0.15f, 4, false);
		m_Body.Cylinder({-m_Plan.Beam * 0.3f, deck, z + 4}, 0.9f, 0.9f, 8);
		m_Body.Cylinder({m_Plan.Beam * 0.3f, deck, z + 4}, 0.9f, 0.9f, 8);
	}
}

void Yard::BuildTug()
{
	m_Hull.Build(m_Body, MakeHullPaint());
	float beam = m_Plan.Beam, bridge = PlaceOf(m_Plan.Bridge);
	float back = PlaceOf(0.62f);
	HousePlan house{bridge + 8 - back, beam * 0.62f, 2.5f, beam * 0.2f, 0, true, 0, HousePlan::Rows, true};
	float deck = m_Hull.DeckHeight(bridge);
	PlaceAt({0, LowestDeck(bridge + 8, back), (bridge + 8 + back) / 2});
	// Stands on the lowest deck along its length, yet its roof stays 2.5 above the deck at the
	// bridge.
	house.height += deck - LowestDeck(bridge + 8, back);
	AddHouse(house);
	// Must come before the funnels and masts, which ask Ground for their footing.
	m_Roofs.push_back({bridge + 8, back, beam * 0.31f, deck + 2.5f});
	PlaceAt({0, deck + 2.5f, bridge});
	BuildTower(m_Body, {TowerPlan::Plain, 8.5f, beam * 0.55f, 7, 3, 1}, m_Paint);
	Take(0, bridge, 4);
	for(float at : m_Plan.Funnels) {
		float z = PlaceOf(at);
		PlaceAt({0, Ground(0, z), z});
		BuildFunnel(m_Body, {3.6f, 3, 7, 0.5f, false, false}, m_Paint);
		AddSmoke({0, Ground(0, z) + 7, z - 0.5f});
		Take(0, z, 2);
	}
	for(float at : m_Plan.Masts) {
		float z = PlaceOf(at);
		MastPlan mast{13, 3, 0.4f, 1, false};
		AddMast(mast, {0, Ground(0, z), z}, 0);
	}
	// The towing gear on the open afterdeck.
	float tow = PlaceOf(0.7f);
	PlaceAt({0, m_Hull.DeckHeight(tow), tow});
	BuildWinch(m_Body, 3.2f, m_Paint);
	m_Body.Place = Mat4(1);
	m_Body.Colour = m_Paint.dark;
	// Measured 2 above the waterline and drawn in by a tenth, to keep the arch's feet inboard.
	float arch = PlaceOf(0.84f), half = m_Hull.HalfBreadth(arch, 2) * 0.9f, height = m_Hull.DeckHeight(arch);
	m_Body.Bar({-half, height, arch}, {0, height + 1.8f, arch}, 0.16f, 0.16f, 5, false);
	m_Body.Bar({half, height, arch}, {0, height + 1.8f, arch}, 0.16f, 0.16f, 5, false);
	BuildMounts(Weapon::Second);
	BuildExtras();
	BuildForecastle();
	m_TowerTop = deck + 11;
	m_MastTop = deck + 15;
}
