#pragma once
// A ship's hull from the few numbers that a naval handbook gives. It is one smooth body
// described by its half breadth at any place and height, so that decks, steps in the deck
// and paint lines all follow the same form.

#include <vector>

#include "engine/models/shape.h"

namespace engine {

enum class BowForm { Straight, Raked, Clipper, Atlantic, Spoon, Ram };
enum class SternForm { Cruiser, Transom, Counter };

struct HullPlan {
	float length = 120, beam = 12, draught = 4; // metres, over all
	float freeboard = 4;                        // deck above the water amidships
	BowForm bow = BowForm::Raked;
	SternForm stern = SternForm::Cruiser;
	float sheer = 2;      // how much higher the deck is at the bow
	float sternSheer = 0; // and at the stern
	float rake = 0;       // metres by which the bow leans out over the water; 0: as its form has it
	float middle = 0.3f;  // share of the length with full beam
	float flare = 0.5f;   // how much fuller the deck is than the waterline towards the bow
	struct Step {
		float from; // the deck is lower from here aft, as a share of the length from the bow
		float drop; // metres
	};
	std::vector<Step> steps;
};

struct HullPaint {
	Color side{0.5f, 0.52f, 0.54f, 0};
	Color band{0.07f, 0.07f, 0.08f, 0};
	Color bottom{0.36f, 0.1f, 0.08f, 0};
	Color deck{0.55f, 0.45f, 0.32f, 0};
	bool portholes = true;
	Color lower{0}; // a darker lower half of the sides, up to a height
	float lowerTop = 0;
	struct Stripe {
		float from, to; // shares of the length from the bow
		Color colour;
	};
	std::vector<Stripe> stripes;
};

class Hull {
public:
	explicit Hull(HullPlan plan) : m_Plan(std::move(plan)) {}
	const HullPlan &Plan() const { return m_Plan; }

	// From a share of the length, counted from the bow, to z: the bow lies at +length / 2.
	float PlaceOf(float fromBow) const { return m_Plan.length * (0.5f - fromBow); }
	float StemAt(float height) const; // z where the bow ends at this height
	float DeckHeight(float z) const;
	// At the side of the ship, 0 outside the hull.
	float HalfBreadth(float z, float height) const;
	void Build(ShapeBuilder &builder, const HullPaint &paint) const;

private:
	struct Station {
		float along; // 0 stern .. 1 bow
		float deck;  // height of its deck
		int stripe;  // whose paint begins here, or -1
	};
	std::vector<Station> Stations(const HullPaint &paint) const;
	float SternAt(float height) const;
	float BreadthAlong(float along, float height) const;
	Vec3 PointAt(float along, float height, float side) const;
	float DeckAlong(float along, bool beforeStep) const;
	void BuildSides(ShapeBuilder &builder, const HullPaint &paint, const std::vector<Station> &stations, float side) const;
	void BuildDeck(ShapeBuilder &builder, const HullPaint &paint, const std::vector<Station> &stations) const;
	void BuildPortholes(ShapeBuilder &builder, const HullPaint &paint) const;

	HullPlan m_Plan;
};

} // namespace engine
