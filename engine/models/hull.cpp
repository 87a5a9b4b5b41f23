/*
 * Turns a plan of a few numbers into the coloured faces of a ship. The surface is a function of a
 * share along the ship, a height over the waterline and a side of 1 or -1, which PointAt joins
 * into a point. Build makes one sorted list of stations and hands it to the sides and the deck, so
 * that their edges meet. Portholes come last and find the skin through DeckHeight and HalfBreadth.
 */
#include "engine/models/hull.h"

namespace engine {

namespace {

float Smooth(float t)
{
	t = Clamp01(t);
	return t * t * (3 - 2 * t);
}

} // namespace

// Takes what is left of the lean off length / 2. A rake of 0 or less gives way to one from the
// form: with the default plan the top is at 6 and the lean is 2.7, so z is 60 at the top, 57.3 at
// the water and 53.7 at the keel.
float Hull::StemAt(float height) const
{
	const HullPlan &plan = m_Plan;
	float top = plan.freeboard + plan.sheer;
	float above = Clamp01(height / top);
	float below = Clamp01(-height / plan.draught);
	float lean = plan.rake;
	float share = 1; // of the lean that is left at the waterline
	switch(plan.bow) {
	case BowForm::Straight:
		lean = lean > 0 ? lean : top * 0.08f;
		share = 1 - above;
		break;
	case BowForm::Raked:
		lean = lean > 0 ? lean : top * 0.45f;
		share = 1 - above;
		break;
	case BowForm::Clipper:
		lean = lean > 0 ? lean : top * 0.95f;
		share = 1 - above * above;
		break;
	case BowForm::Atlantic:
		lean = lean > 0 ? lean : top * 0.75f;
		share = 1 - (0.45f * above + 0.55f * above * above);
		break;
	case BowForm::Spoon:
		lean = lean > 0 ? lean : top * 0.7f;
		share = std::pow(1 - above, 1.6f);
		break;
	// Here the stem falls back as it rises, so the formula at the end does not fit. Both branches
	// give 0.25 at the waterline, which keeps the curve unbroken there.
	case BowForm::Ram:
		lean = lean > 0 ? lean : plan.draught * 0.35f;
		return plan.length / 2 - lean * (height > 0 ? 0.25f + 0.75f * above : 0.25f * (1 - below)) -
		       plan.draught * 0.4f * below * below;
	}
	return plan.length / 2 - lean * share - plan.draught * 0.9f * below * below;
}

// The lean is used up at the height of the freeboard. Default plan: z is -60 there, -58.6 at the
// water and -47.8 at the keel.
float Hull::SternAt(float height) const
{
	const HullPlan &plan = m_Plan;
	float above = Clamp01(height / plan.freeboard);
	float below = Clamp01(-height / plan.draught);
	float lean = plan.stern == SternForm::Cruiser   ? plan.freeboard * 0.35f
	             : plan.stern == SternForm::Counter ? plan.freeboard * 1.3f
	                                                : plan.freeboard * 0.1f;
	return -plan.length / 2 + lean * (1 - above) * (1 - above) + plan.length * 0.09f * below;
}

// The form of the ship seen from above, wider at the deck than at the waterline.
float Hull::BreadthAlong(float along, float height) const
{
	const HullPlan &plan = m_Plan;
	float above = Clamp01(height / (plan.freeboard + plan.sheer));
	float depth = Clamp01(-height / plan.draught);
	// With middle 0.3 the bow tapers over 0.406 and the stern over 0.294, so full beam runs from
	// 0.294 to 0.594.
	float ends = 1 - plan.middle;
	float bowShare = ends * 0.58f, sternShare = ends * 0.42f;

	float width = 1;
	if(float toBow = 1 - along; toBow < bowShare) {
		float t = toBow / bowShare;
		// A smaller exponent gives a fuller form. Halfway into the bow, full is 0.75: with a flare
		// of 0.5 the width is 0.78 at the deck, 0.69 at the water and 0.58 at the keel.
		float full = 1 - (1 - t) * (1 - t);
		width = std::pow(full, Lerp(1.3f, 1.25f - plan.flare * 0.75f, above) + depth * 0.6f);
	} else if(along < sternShare) {
		float t = along / sternShare;
		if(plan.stern == SternForm::Transom)
			width = Lerp(Lerp(0.5f, 0.72f, above), 1, std::sin(t * 1.5708f));
		else
			width = std::pow(1 - std::pow(1 - t, 2.6f), Lerp(0.9f, 0.6f, above) + depth * 0.8f);
	}
	// Below the water the sides round off into the keel, more sharply towards the ends.
	float round = Lerp(1.6f, 5, width);
	// Halfway down this leaves 0.99 of the breadth amidships, but 0.78 where width nears 0; at the
	// keel it is 0. The max keeps a rounding error from giving pow a negative base.
	float section = depth <= 0 ? 1 : std::pow(std::max(1 - std::pow(depth, round), 0.f), 1 / round);
	return plan.beam / 2 * width * section;
}

Vec3 Hull::PointAt(float along, float height, float side) const
{
	float stern = SternAt(height);
	return {side * BreadthAlong(along, height), height, stern + (StemAt(height) - stern) * along};
}

float Hull::DeckAlong(float along, bool beforeStep) const
{
	const HullPlan &plan = m_Plan;
	float fromMiddle = along * 2 - 1;
	float deck = plan.freeboard;
	deck += fromMiddle > 0 ? plan.sheer * std::pow(fromMiddle, 1.8f) : plan.sternSheer * fromMiddle * fromMiddle;
	// Drops add up aft of several steps. At a step itself the flag picks the deck: true the one
	// ahead of it, false the lowered one. The exact comparison works because Stations computes the
	// place by the same expression.
	for(const HullPlan::Step &step : plan.steps)
		if(float at = 1 - step.from; along < at || (along == at && !beforeStep))
			deck -= step.drop;
	return deck;
}

std::vector<Hull::Station> Hull::Stations(const HullPaint &paint) const
{
	constexpr int kCount = 30;
	std::vector<float> places;
	for(int i = 0; i <= kCount; i++) {
		// Closer together where the form changes: at the ends.
		float t = float(i) / kCount;
		places.push_back(Lerp(t, Smooth(t), 0.75f));
	}
	for(const HullPlan::Step &step : m_Plan.steps)
		places.push_back(1 - step.from);
	for(const HullPaint::Stripe &stripe : paint.stripes)
		places.insert(places.end(), {1 - stripe.from, 1 - stripe.to});
	std::sort(places.begin(), places.end());
	// A stripe from 0.1 to 0.2 covers 0.8 up to, but not including, 0.9. Where stripes overlap,
	// the first in the list wins.
	auto stripeAt = [&](float along) {
		for(size_t i = 0; i < paint.stripes.size(); i++)
			if(along >= 1 - paint.stripes[i].to && along < 1 - paint.stripes[i].from)
				return int(i);
		return -1;
	};

	std::vector<Station> stations;
	for(float along : places) {
		// Two stations stand at one place where the deck or the paint changes.
		float after = DeckAlong(along, false), before = DeckAlong(along, true);
		int stripe = stripeAt(along);
		// The first of a pair ends the stretch aft with its deck and paint, the second begins the
		// one ahead. The very first station compares its paint with itself.
		int last = stations.empty() ? stripe : stations.back().stripe;
		if(before != after || stripe != last)
			stations.push_back({along, after, last});
		stations.push_back({along, before, stripe});
	}
	return stations;
}

float Hull::DeckHeight(float z) const
{
	float stern = SternAt(m_Plan.freeboard), stem = StemAt(m_Plan.freeboard + m_Plan.sheer);
	return DeckAlong(Clamp01((z - stern) / (stem - stern)), true);
}

float Hull::HalfBreadth(float z, float height) const
{
	float stern = SternAt(height), stem = StemAt(height);
	float along = (z - stern) / (stem - stern);
	return along < 0 || along > 1 ? 0 : BreadthAlong(along, height);
}

void Hull::BuildSides(ShapeBuilder &builder, const HullPaint &paint, const std::vector<Station> &stations, float side) const
{
	float band = std::clamp(m_Plan.draught * 0.12f, 0.3f, 1.f);
	const float bandFoot = -std::min(1.8f, m_Plan.draught * 0.55f); // below the troughs of the waves
	auto strip = [&](const Color &colour, int rows, auto heightOf) {
		std::vector<Vec3> points;
		for(int row = 0; row < rows; row++)
			for(const Station &station : stations)
				points.push_back(PointAt(station.along, heightOf(station, float(row) / float(rows - 1)), side));
		builder.Colour = colour;
		size_t first = builder.Mark();
		builder.Skin(points, int(stations.size()), side < 0);
		// Compares addresses, not colours: stripes go on the strip painted with paint.side itself,
		// even if another has an equal colour.
		if(&colour != &paint.side || paint.stripes.empty())
			return;
		// Points lie row by row, so the remainder gives the station. This counts on Skin adding
		// one vertex per point in the same order.
		for(size_t i = 0; i < points.size(); i++)
			if(int stripe = stations[i % stations.size()].stripe; stripe >= 0)
				builder.Repaint(first + i, paint.stripes[size_t(stripe)].colour);
	};
	if(paint.lowerTop > band) {
		strip(paint.side, 4, [&](const Station &station, float down) { return Lerp(station.deck, paint.lowerTop, down); });
		strip(paint.lower, 3, [&](const Station &, float down) { return Lerp(paint.lowerTop, band, down); });
	} else
		strip(paint.side, 5, [&](const Station &station, float down) { return Lerp(station.deck, band, down); });
	strip(paint.band, 2, [&](const Station &, float down) { return Lerp(band, bandFoot, down); });
	// Rows crowd towards the keel, where the section rounds off: with draught 4 they lie at -1.8,
	// -2.76, -3.45, -3.86 and -4.
	strip(paint.bottom, 5,
	      [&](const Station &, float down) { return Lerp(bandFoot, -m_Plan.draught, 1 - (1 - down) * (1 - down)); });
}

void Hull::BuildDeck(ShapeBuilder &builder, const HullPaint &paint, const std::vector<Station> &stations) const
{
	constexpr float kEdge = 0.94f; // what lies outside is the steel waterway along the side
	for(size_t i = 0; i + 1 < stations.size(); i++) {
		const Station &aft = stations[i], &fore = stations[i + 1];
		Vec3 a = PointAt(aft.along, aft.deck, 1), b = PointAt(fore.along, fore.deck, 1);
		auto port = [](Vec3 point, float share) { return Vec3(-point.x * share, point.y, point.z); };
		auto board = [](Vec3 point, float share) { return Vec3(point.x * share, point.y, point.z); };
		if(aft.along == fore.along) { // the wall of a step
			if(aft.deck == fore.deck)
				continue;
			builder.Colour = paint.side;
			// The order of the corners turns the wall towards the lower deck.
			if(fore.deck > aft.deck)
				builder.Quad(port(a, 1), port(b, 1), board(b, 1), board(a, 1));
			else
				builder.Quad(board(b, 1), board(a, 1), port(a, 1), port(b, 1));
			continue;
		}
		// Planks show as faint bands along the deck.
		int bands = paint.portholes ? 9 : 1;
		// The portholes flag also decides on the planks. Nine bands make both outer ones dark.
		for(int band = 0; band < bands; band++) {
			float shade = bands == 1 ? 0.97f : band % 2 ? 1.f : 0.94f;
			float left = kEdge * (float(band) / float(bands) * 2 - 1), right = kEdge * (float(band + 1) / float(bands) * 2 - 1);
			builder.Colour = {paint.deck.r * shade, paint.deck.g * shade, paint.deck.b * shade, 0};
			builder.Quad(board(a, left), board(b, left), board(b, right), board(a, right));
		}
		builder.Colour = paint.side;
		builder.Quad(port(a, 1), port(b, 1), port(b, kEdge), port(a, kEdge));
		builder.Quad(board(a, kEdge), board(b, kEdge), board(b, 1), board(a, 1));
	}
	// The other forms narrow to nothing at the stern and need no end wall.
	if(m_Plan.stern != SternForm::Transom)
		return;
	builder.Colour = paint.side;
	constexpr int kRows = 4;
	for(int row = 0; row < kRows; row++) {
		float high = Lerp(stations[0].deck, -m_Plan.draught * 0.5f, float(row) / kRows);
		float low = Lerp(stations[0].deck, -m_Plan.draught * 0.5f, float(row + 1) / kRows);
		builder.Quad(PointAt(0, high, 1), PointAt(0, low, 1), PointAt(0, low, -1), PointAt(0, high, -1));
	}
}

void Hull::BuildPortholes(ShapeBuilder &builder, const HullPaint &paint) const
{
	// size is half a pane. Rows lie 1.3 and 3.9 below the deck and stay more than 1.6 above the
	// water, so a deck at 4 gets one row and a second needs more than 5.5.
	float size = 0.22f, spacing = std::max(m_Plan.length / 45, 3.2f);
	Color glass{paint.side.r * 0.25f, paint.side.g * 0.25f, paint.side.b * 0.28f, 0.8f};
	builder.Colour = glass;
	for(float z = -m_Plan.length * 0.4f; z < m_Plan.length * 0.42f; z += spacing)
		for(float below = 1.3f; below < DeckHeight(z) - 1.6f && below < 5; below += 2.6f)
			for(float side : {-1.f, 1.f}) {
				float height = DeckHeight(z) - below;
				// Each corner asks for its own breadth, so the pane follows the curve; 0.04 keeps
				// it clear of the skin.
				auto at = [&](float up, float along) {
					return Vec3(side * (HalfBreadth(z + along, height + up) + 0.04f), height + up, z + along);
				};
				if(side < 0)
					builder.Quad(at(size, size), at(size, -size), at(-size, -size), at(-size, size));
				else
					builder.Quad(at(size, -size), at(size, size), at(-size, size), at(-size, -size));
			}
}

void Hull::Build(ShapeBuilder &builder, const HullPaint &paint) const
{
	std::vector<Station> stations = Stations(paint);
	BuildSides(builder, paint, stations, 1);
	BuildSides(builder, paint, stations, -1);
	BuildDeck(builder, paint, stations);
	if(paint.portholes)
		BuildPortholes(builder, paint);
}

} // namespace engine
