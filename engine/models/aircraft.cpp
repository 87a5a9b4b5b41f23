/*
 * Builds the shapes and nodes of an aircraft from a handful of measures. ReadAircraft turns a
 * part's settings into a plan, and BuildAircraft wraps that in an Airframe, whose methods append
 * the fixed parts to one ShapeBuilder. The builder's Colour and Place hold until they are changed,
 * so a piece sets its colour before it adds faces, and whoever moves Place puts it back. The nose
 * points to +z, y is up and x runs along the wings. Propellers, load and wheels become child
 * nodes; BuildEngines runs before AddNodes, which needs the places it answers.
 */
#include "engine/models/aircraft.h"

#include <span>

#include <glm/gtc/matrix_transform.hpp>

namespace engine {

namespace {

struct Ring {
	float z, y, width, height; // halves
};

// A body with rounded sections; what lies low takes the colour of the belly.
void BuildBody(ShapeBuilder &builder, std::span<const Ring> rings, Color top, Color bottom)
{
	constexpr int kSides = 12;
	for(int part = 0; part < 2; part++) {
		std::vector<Vec3> points;
		// Angle 0 is the top and a step is 30 degrees. The upper part takes 8 steps from -120 to
		// 120 degrees, the belly 4 from 120 to 240, so both have points on the two seams and no
		// gap opens.
		int from = part ? 4 : -4, count = part ? 4 : 8;
		for(const Ring &ring : rings)
			for(int i = 0; i <= count; i++) {
				float angle = kFullTurn * float(from + i) / kSides;
				points.push_back({std::sin(angle) * ring.width, ring.y + std::cos(angle) * ring.height, ring.z});
			}
		builder.Colour = part ? bottom : top;
		builder.Skin(points, count + 1);
	}
}

// Taper is the tip's chord as a share of the root's, dihedral the rise for each unit along the
// half span, sweep how far back the tip lies. Plans are filled by position, so the order of the
// fields matters.
struct WingPlan {
	float z, y, chord, span, taper, dihedral, gull, sweep, thick;
	bool round;
};

// Both halves of a wing, or of a tail plane. Points along it as shares of the half span.
void BuildWing(ShapeBuilder &builder, const WingPlan &plan, Color top, Color bottom)
{
	static constexpr float kStraight[] = {0, 0.35f, 0.97f, 1}, kRound[] = {0, 0.35f, 0.6f, 0.8f, 0.92f, 1};
	std::span<const float> places = plan.round ? std::span<const float>(kRound) : std::span<const float>(kStraight);
	for(float side : {1.f, -1.f}) {
		std::vector<Vec3> high, low;
		for(float share : places) {
			float chord = plan.chord * Lerp(1, plan.taper, share);
			// The round outline follows an ellipse and ignores taper. At the tip 1 - 0.995 leaves
			// 0.005, whose root is 0.07, so the chord ends at 7 percent of the root's instead of
			// nothing.
			if(plan.round)
				chord = plan.chord * std::sqrt(std::max(1 - share * share * 0.995f, 0.004f));
			else if(share >= 1)
				chord *= 0.55f;
			float x = side * plan.span / 2 * share;
			float y = plan.y + plan.span / 2 * share * plan.dihedral;
			// Falls by the full gull up to 0.35 of the half span, where both branches give -1,
			// then climbs to -1 + 0.65 * 1.3 = -0.155 at the tip. WingHeight repeats this and has
			// to change with it.
			if(plan.gull != 0)
				y += plan.gull * (share < 0.35f ? -share / 0.35f : -1 + (share - 0.35f) * 1.3f);
			float middle = plan.z - plan.sweep * share;
			float thick = plan.thick * (1 - share * 0.7f);
			for(float along : {0.5f, 0.3f, -0.5f}) {
				// Front edge, thickest point and rear edge: the middle one bulges by the wing's
				// thickness, the edges stay nearly flat, and the underside bulges 0.6 times as
				// much.
				float bulge = along == 0.3f ? thick : 0.01f;
				high.push_back({x, y + bulge, middle + chord * along});
				low.push_back({x, y - bulge * 0.6f, middle + chord * along});
			}
		}
		builder.Colour = top;
		// Mirroring a half turns its corners the other way round, and so does looking from below;
		// hence the opposite flags for the two sides and the two skins.
		builder.Skin(high, 3, side > 0);
		builder.Colour = bottom;
		builder.Skin(low, 3, side < 0);
	}
}

void BuildFin(ShapeBuilder &builder, float x, float z, float y, float height, float chord, Color colour)
{
	builder.Colour = colour;
	Vec3 points[] = {{x, y, z + chord * 0.65f},
	                 {x, y + height * 0.85f, z + chord * 0.1f},
	                 {x, y + height, z - chord * 0.2f},
	                 {x, y + height * 0.8f, z - chord * 0.5f},
	                 {x, y, z - chord * 0.5f}};
	// Fans out from the first point into three triangles, which works because the outline is
	// convex. Each is laid twice, 0.05 to either side with its corners reversed, so the fin shows
	// from left and right.
	for(int i = 1; i + 1 < 5; i++) {
		Vec3 out{0.05f, 0, 0};
		builder.Triangle(points[0] + out, points[i + 1] + out, points[i] + out);
		builder.Triangle(points[0] - out, points[i] - out, points[i + 1] - out);
	}
}

void BuildDisc(ShapeBuilder &builder, Vec3 middle, float radius, Color colour, bool up, int corners = 14)
{
	builder.Colour = colour;
	for(int i = 0; i < corners; i++) {
		float a = kFullTurn * float(i) / float(corners), b = kFullTurn * float(i + 1) / float(corners);
		Vec3 first = middle + Vec3(std::sin(a), 0, std::cos(a)) * radius,
		     second = middle + Vec3(std::sin(b), 0, std::cos(b)) * radius;
		builder.Triangle(middle, up ? first : second, up ? second : first);
	}
}

void BuildStar(ShapeBuilder &builder, Vec3 middle, float radius, Color colour, bool up)
{
	builder.Colour = colour;
	for(int i = 0; i < 10; i++) {
		auto corner = [&](int k) {
			// Even corners reach the full radius and odd ones 0.4 of it, which makes five points,
			// the first towards the nose. Corner 10 falls on corner 0 and closes the star.
			float angle = kFullTurn * float(k) / 10, reach = k % 2 ? radius * 0.4f : radius;
			return middle + Vec3(std::sin(angle), 0, std::cos(angle)) * reach;
		};
		builder.Triangle(middle, up ? corner(i) : corner(i + 1), up ? corner(i + 1) : corner(i));
	}
}

void BuildMark(ShapeBuilder &builder, const std::string &nation, Vec3 middle, float radius, bool up)
{
	const Color white{0.92f, 0.92f, 0.9f, 0}, red{0.72f, 0.1f, 0.1f, 0}, blue{0.1f, 0.2f, 0.45f, 0},
	        black{0.08f, 0.08f, 0.09f, 0};
	// Each layer lies 0.015 further from the wing than the one before, downwards on the underside,
	// so that they do not flicker through one another. A nation not named below gets no mark.
	float rise = up ? 0.015f : -0.015f;
	auto above = [&](int layer) { return middle + Vec3(0, rise * float(layer), 0); };
	if(nation == "jp")
		BuildDisc(builder, above(1), radius, red, up);
	else if(nation == "us") {
		BuildDisc(builder, above(1), radius, blue, up);
		BuildStar(builder, above(2), radius * 0.95f, white, up);
	} else if(nation == "ru") {
		BuildStar(builder, above(1), radius * 1.15f, white, up);
		BuildStar(builder, above(2), radius, red, up);
	} else if(nation == "uk" || nation == "fr" || nation == "kr") {
		BuildDisc(builder, above(1), radius, nation == "fr" ? red : blue, up);
		BuildDisc(builder, above(2), radius * 0.68f, white, up);
		BuildDisc(builder, above(3), radius * 0.36f, nation == "fr" ? blue : red, up);
	} else if(nation == "de")
		for(int layer = 0; layer < 2; layer++) {
			builder.Colour = layer ? black : white;
			// The white cross is laid first and the black one, narrower and shorter, over it. That
			// leaves a white edge of 0.12 of the radius along the arms and 0.08 at their ends.
			float wide = radius * (layer ? 0.2f : 0.32f), high = radius * (layer ? 0.92f : 1.f);
			for(Vec2 half : {Vec2(wide, high), Vec2(high, wide)}) {
				Vec3 a = above(layer + 1) + Vec3(-half.x, 0, half.y), b = above(layer + 1) + Vec3(half.x, 0, half.y);
				Vec3 c = above(layer + 1) + Vec3(half.x, 0, -half.y), d = above(layer + 1) + Vec3(-half.x, 0, -half.y);
				if(up)
					builder.Quad(a, b, c, d);
				else
					builder.Quad(d, c, b, a);
			}
		}
}

Ref<const Shape> MakePropeller(float radius)
{
	ShapeBuilder builder;
	builder.Colour = {0.1f, 0.1f, 0.11f, 0};
	for(int i = 0; i < 3; i++) {
		float angle = kFullTurn * float(i) / 3;
		// The blades stand round the origin, across z, so the node can turn about its own z axis.
		// The 0.4 tilts them out of that plane, and each is laid twice to show from both sides.
		Vec3 out{std::sin(angle) * radius, std::cos(angle) * radius, 0},
		        across = Vec3(std::cos(angle), -std::sin(angle), 0.4f) * (radius * 0.09f);
		builder.Quad(-across, out - across * 0.6f, out + across * 0.6f, across);
		builder.Quad(across, out + across * 0.6f, out - across * 0.6f, -across);
	}
	builder.Bar({0, 0, -0.1f}, {0, 0, radius * 0.28f}, radius * 0.14f, radius * 0.03f, 8);
	return std::make_shared<Shape>(builder.Take());
}

Ref<const Shape> MakeLoad(bool torpedo)
{
	ShapeBuilder builder;
	builder.Colour = torpedo ? Color{0.45f, 0.47f, 0.48f, 0} : Color{0.24f, 0.28f, 0.22f, 0};
	float half = torpedo ? 2.6f : 0.85f, radius = torpedo ? 0.24f : 0.22f;
	std::vector<Ring> rings{{half, 0, 0.02f, 0.02f},
	                        {half * 0.82f, 0, radius, radius},
	                        {-half * 0.5f, 0, radius, radius},
	                        {-half, 0, 0.04f, 0.04f}};
	BuildBody(builder, rings, builder.Colour, builder.Colour);
	for(Vec3 size : {Vec3(radius * 3, 0.03f, half * 0.25f), Vec3(0.03f, radius * 3, half * 0.25f)})
		builder.Box({0, -size.y / 2, -half * 0.85f}, size);
	return std::make_shared<Shape>(builder.Take());
}

Ref<const Shape> MakeLeg(float length, bool spat, Color colour)
{
	ShapeBuilder builder;
	builder.Colour = colour;
	builder.Bar({0, 0, 0}, {0, -length, 0}, 0.07f, 0.06f, 5, false);
	if(spat) {
		std::vector<Ring> rings{{0.55f, -length, 0.03f, 0.05f},
		                        {0.3f, -length, 0.18f, 0.34f},
		                        {-0.35f, -length + 0.05f, 0.14f, 0.26f},
		                        {-0.85f, -length + 0.1f, 0.02f, 0.03f}};
		BuildBody(builder, rings, colour, colour);
	}
	builder.Colour = {0.07f, 0.07f, 0.07f, 0};
	builder.Bar({-0.09f, -length, 0}, {0.09f, -length, 0}, 0.34f, 0.34f, 10);
	builder.Bar({0.09f, -length, 0}, {-0.09f, -length, 0}, 0.34f, 0.34f, 10);
	return std::make_shared<Shape>(builder.Take());
}

// The measures that all parts of one aircraft go by.
struct Airframe {
	// A reference, so the plan has to outlive the frame. The members below are set in the order of
	// their declaration and build on one another; moving one above its source would read a value
	// not yet set.
	const AircraftPlan &plan;
	const float length = plan.length, half = length / 2, thick = length * 0.068f * plan.fat;
	const float chord = plan.span * 0.19f, wingZ = half * 0.26f;
	const float low = plan.biplane ? -thick * 0.9f : -thick * 0.55f; // of the wing's root
	// An odd number puts one engine in the nose and the rest in pairs on the wings: 3 gives one
	// and a pair, 2 just a pair.
	const bool noseEngine = plan.engines % 2 == 1;
	const WingPlan wing{wingZ,     low,           chord,           plan.span, plan.taper, plan.gull != 0 ? 0 : 0.05f,
	                    plan.gull, chord * 0.12f, length * 0.016f, plan.round};

	// At that share of the way to its tip.
	float WingHeight(float share) const
	{
		// The height at which BuildWing puts the middle of the single or lower wing. Engines,
		// marks, guns and wheels use it to stay on a wing that rises or bends.
		float y = low + plan.span / 2 * share * wing.dihedral;
		return plan.gull == 0 ? y : y + plan.gull * (share < 0.35f ? -share / 0.35f : -1 + (share - 0.35f) * 1.3f);
	}

	void BuildFuselage(ShapeBuilder &builder) const
	{
		float snout = noseEngine && plan.radial ? thick * 0.92f : thick * 0.55f;
		std::vector<Ring> body{{half * 0.93f, 0, noseEngine ? snout * 0.8f : 0.05f, noseEngine ? snout * 0.8f : 0.05f},
		                       {half * 0.86f, 0, snout, snout},
		                       {half * 0.5f, 0, thick * 0.95f, thick * 1.08f},
		                       {half * 0.1f, 0.02f, thick * 0.92f, thick * 1.12f},
		                       {-half * 0.45f, thick * 0.12f, thick * 0.55f, thick * 0.72f},
		                       {-half * 0.97f, thick * 0.35f, 0.06f, thick * 0.2f}};
		BuildBody(builder, body, plan.top, plan.bottom);
		// The cowling, and the dark face of the engine.
		if(noseEngine) {
			Ring cowl[] = {{half * 0.94f, 0, snout * 0.86f, snout * 0.86f},
			               {half * 0.88f, 0, snout * 1.06f, snout * 1.06f},
			               {half * 0.66f, 0, snout * 1.08f, snout * 1.1f}};
			BuildBody(builder, cowl, plan.radial ? plan.nose : plan.top, plan.radial ? plan.nose : plan.bottom);
			builder.Colour = {0.04f, 0.04f, 0.04f, 0};
			builder.Bar({0, 0, half * 0.8f}, {0, 0, half * 0.935f}, snout * 0.84f, snout * 0.84f, 12);
		}
		// The canopy is given as a share of the length. With a length of 10 and a canopy of 0.2,
		// glass is 1 and the rings reach from 1.4 + 1 = 2.4 back to 0.6 - 1 = -0.4.
		float glass = length * plan.canopy / 2;
		Ring canopy[] = {{half * 0.28f + glass, thick, thick * 0.3f, 0.03f},
		                 {half * 0.22f + glass * 0.5f, thick, thick * 0.55f, thick * 0.75f},
		                 {half * 0.16f - glass * 0.6f, thick, thick * 0.5f, thick * 0.66f},
		                 {half * 0.12f - glass, thick * 0.95f, thick * 0.2f, 0.03f}};
		Color pane{0.2f, 0.3f, 0.36f, 0};
		BuildBody(builder, canopy, pane, pane);
	}

	void BuildWings(ShapeBuilder &builder) const
	{
		BuildWing(builder, wing, plan.top, plan.bottom);
		if(plan.biplane) {
			// A copy of the lower wing, so it keeps the shape and dihedral and differs in being
			// higher and a quarter chord further forward. The struts lean forward with it.
			WingPlan upper = wing;
			upper.y = thick * 2.1f;
			upper.z += chord * 0.25f;
			BuildWing(builder, upper, plan.top, plan.bottom);
			builder.Colour = plan.bottom;
			for(float x : {-0.32f, -0.08f, 0.08f, 0.32f})
				for(float z : {-0.25f, 0.25f})
					builder.Bar({plan.span * x, low, wingZ + chord * z}, {plan.span * x, upper.y, upper.z + chord * z}, 0.04f,
					            0.04f, 4, false);
		}
	}

	void BuildTail(ShapeBuilder &builder) const
	{
		WingPlan tail{-half * 0.84f, thick * 0.45f, chord * 0.62f, plan.span * 0.34f, 0.6f, 0, 0, 0, length * 0.008f, plan.round};
		BuildWing(builder, tail, plan.top, plan.bottom);
		float fin = length * 0.15f;
		if(plan.twinTail)
			for(float side : {1.f, -1.f})
				BuildFin(builder, side * plan.span * 0.16f, -half * 0.86f, thick * 0.1f, fin * 0.95f, chord * 0.55f, plan.top);
		else
			BuildFin(builder, 0, -half * 0.84f, thick * 0.4f, fin, chord * 0.62f, plan.top);
	}

	void BuildMarks(ShapeBuilder &builder) const
	{
		for(float side : {1.f, -1.f}) {
			// 0.36 of the span is 0.72 of a half, the share given to WingHeight. With a length of
			// 10 the wing bulges 0.08 above its middle there, so a mark 0.16 up lies clear of it.
			float x = side * plan.span * 0.36f, radius = chord * 0.27f;
			BuildMark(
			        builder, plan.mark,
			        {x,
			         (plan.biplane ? thick * 2.1f + 0.72f * wing.dihedral * plan.span / 2 : WingHeight(0.72f)) + length * 0.016f,
			         wingZ},
			        radius, true);
			BuildMark(builder, plan.mark, {x, WingHeight(0.72f) - length * 0.012f, wingZ}, radius, false);
		}
	}

	// Answers where the propellers belong.
	std::vector<Vec3> BuildEngines(ShapeBuilder &builder) const
	{
		std::vector<Vec3> propellers;
		if(noseEngine)
			propellers.push_back({0, 0, half * 0.97f});
		// Whole division leaves out the engine in the nose. The first pair sits at 0.3 of the half
		// span and the next at 0.55.
		for(int i = 0; i < plan.engines / 2; i++)
			for(float side : {1.f, -1.f}) {
				float share = 0.3f + 0.25f * float(i), x = side * plan.span / 2 * share, size = thick * 0.72f;
				float y = WingHeight(share);
				// Lets the nacelle be described from its place on the wing. Place goes back to the
				// identity afterwards, because later parts are given from the middle of the
				// aircraft.
				builder.Place = glm::translate(Mat4(1), Vec3(x, y, wingZ));
				Ring nacelle[] = {{chord * 0.95f, 0, size * 0.8f, size * 0.8f},
				                  {chord * 0.85f, 0, size, size},
				                  {chord * 0.2f, 0, size * 0.95f, size},
				                  {-chord * 0.7f, 0, 0.05f, 0.1f}};
				BuildBody(builder, nacelle, plan.top, plan.bottom);
				builder.Colour = {0.04f, 0.04f, 0.04f, 0};
				builder.Bar({0, 0, chord * 0.8f}, {0, 0, chord * 0.955f}, size * 0.78f, size * 0.78f, 12);
				builder.Place = Mat4(1);
				propellers.push_back({x, y, wingZ + chord});
			}
		return propellers;
	}

	void BuildFloats(ShapeBuilder &builder) const
	{
		for(float x : {0.f, plan.span * 0.36f, -plan.span * 0.36f}) {
			// The middle float is the large one, the outer two have 0.32 of its length. Their
			// struts end at -3.1 + 2.6 = -0.5 and -2.3 + 1.9 = -0.4 times thick, up at the body
			// and the wings.
			float size = x == 0 ? 1.f : 0.32f, y = -thick * (x == 0 ? 3.1f : 2.3f);
			builder.Place = glm::translate(Mat4(1), Vec3(x, y, half * 0.2f));
			Ring hull[] = {{half * 0.95f * size, 0.15f, 0.03f, 0.03f},
			               {half * 0.6f * size, 0, thick * 0.5f * size + 0.08f, thick * 0.5f * size + 0.05f},
			               {-half * 0.2f * size, 0, thick * 0.48f * size + 0.08f, thick * 0.5f * size + 0.05f},
			               {-half * 0.9f * size, 0.1f, 0.03f, 0.03f}};
			BuildBody(builder, hull, plan.bottom, plan.bottom);
			for(float z : {-0.25f, 0.3f})
				builder.Bar({0, 0.1f, half * z * size}, {0, (x == 0 ? 2.6f : 1.9f) * thick, half * z * size}, 0.06f, 0.06f, 4,
				            false);
			builder.Place = Mat4(1);
		}
	}

	void AddNodes(ModelNode &plane, const std::vector<Vec3> &propellers) const
	{
		Ref<const Shape> propeller = MakePropeller(length * (plan.engines > 1 ? 0.13f : 0.165f));
		for(const Vec3 &place : propellers) {
			ModelNode &node = plane.Add("Prop_Turn", place);
			node.shape = propeller;
			node.components = {"RotateProp"};
		}
		for(float side : {1.f, -1.f}) {
			plane.Add("Pos_Gunfire", {side * plan.span * 0.15f, WingHeight(0.3f), wingZ + chord * 0.55f});
			plane.Add("Prop_Trail", {side * plan.span * 0.5f, WingHeight(1), wingZ - chord * 0.1f});
		}
		plane.Add("Pos_Bomb", {0, -thick * 1.5f, half * 0.15f});
		if(plan.load != "none") {
			bool torpedo = plan.load == "torpedo";
			// Both are made for the first aircraft that has a load and shared by later ones. A
			// load that is neither "none" nor "torpedo" hangs a bomb.
			static const Ref<const Shape> kBomb = MakeLoad(false), kTorpedo = MakeLoad(true);
			plane.Add(torpedo ? "Torpedo_Load" : "Bomb_Load", {0, -thick * 1.45f, half * 0.15f}).shape =
			        torpedo ? kTorpedo : kBomb;
		}
		// Floats take the place of wheels. Fixed gear also gets the body round the wheel, since
		// fixedGear is passed on as spat.
		if(!plan.floats) {
			float leg = length * 0.14f;
			Ref<const Shape> shape = MakeLeg(leg, plan.fixedGear, plan.bottom);
			for(float side : {1.f, -1.f})
				plane.Add(plan.fixedGear ? "GearF" : "Gear", {side * plan.span * 0.14f, WingHeight(0.28f), wingZ + chord * 0.2f})
				        .shape = shape;
		}
	}
};

} // namespace

AircraftPlan ReadAircraft(const Part &part)
{
	AircraftPlan plan;
	// Where the plan's own value is passed along, it stands in for a setting the part leaves out;
	// fat falls back to 1 and nose to "round".
	plan.length = part.Number("long", plan.length);
	plan.span = part.Number("span", plan.span);
	plan.engines = part.Whole("engines", plan.engines);
	plan.radial = part.Text("nose", "round") == "round";
	plan.biplane = part.Has("biplane");
	plan.twinTail = part.Has("twintail");
	plan.fixedGear = part.Has("fixedgear");
	plan.floats = part.Has("floats");
	plan.round = part.Has("roundwing");
	plan.gull = part.Number("gull");
	plan.taper = part.Number("taper", plan.taper);
	plan.canopy = part.Number("canopy", plan.canopy);
	plan.fat = part.Number("fat", 1);
	plan.top = part.Colour("top", plan.top);
	plan.bottom = part.Colour("bottom", plan.bottom);
	plan.nose = part.Colour("nosecolour", plan.nose);
	plan.mark = part.Text("mark");
	plan.load = part.Text("load", plan.load);
	return plan;
}

ModelNode BuildAircraft(const AircraftPlan &plan)
{
	const Airframe frame{plan};
	ShapeBuilder builder;
	frame.BuildFuselage(builder);
	frame.BuildWings(builder);
	frame.BuildTail(builder);
	frame.BuildMarks(builder);
	const std::vector<Vec3> propellers = frame.BuildEngines(builder);
	if(plan.floats)
		frame.BuildFloats(builder);
	ModelNode plane;
	// The fixed parts share this one shape, so all of them have to be in the builder before Take.
	plane.shape = std::make_shared<Shape>(builder.Take());
	frame.AddNodes(plane, propellers);
	return plane;
}

} // namespace engine
