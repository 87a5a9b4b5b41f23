/*
 * Draws deck fittings out of simple solids, adding them to the ShapeBuilder that the caller passes
 * in. A builder function sizes its parts from a plan or a single measure, sets the builder's
 * Colour before the parts that need it, and draws around the builder's current Place. Colour and
 * Place are shared state: Colour stays at whatever was set last, while Place is moved for a part
 * and put back when that part is done. Towers are stacked from the same houses, platforms and
 * directors, with a table choosing the form. Some functions return a point or an offset measured
 * from the fitting's own origin, which the caller has to carry over into its own space.
 */
#include "engine/models/fittings.h"

#include <glm/gtc/matrix_transform.hpp>

namespace engine {

namespace {

// Draws at another place for as long as it lives.
class At {
public:
	// The new place is relative to the one in force, so these nest: a Director drawn inside
	// another At adds its offset to the outer one. The turn comes after the move, so the part
	// spins about its own foot. Give the object a name, or it ends at once and moves nothing.
	At(ShapeBuilder &builder, Vec3 place, float yaw = 0) : m_Builder(builder), m_Before(builder.Place)
	{
		builder.Place = glm::rotate(glm::translate(m_Before, place), yaw * kDegToRad, kUp);
	}
	// Puts back the saved matrix rather than undoing the move, so nested objects must end in
	// reverse order, as scopes make them do.
	~At() { m_Builder.Place = m_Before; }

private:
	ShapeBuilder &m_Builder;
	Mat4 m_Before;
};

// Share 0 gives a and share 1 gives b. The fourth component is taken from a alone, so mixing never
// changes it.
Color Mix(Color a, Color b, float share)
{
	return {a.r + (b.r - a.r) * share, a.g + (b.g - a.g) * share, a.b + (b.b - a.b) * share, a.a};
}

// A thin slab: platforms, roofs, bulwarks seen from afar.
void BuildPlate(ShapeBuilder &builder, const Outline &outline, float height, float thickness)
{
	builder.Prism(outline, height, height + thickness);
	// The underside needs the corners in reverse order to face down. It is a fan from the first
	// corner, so the outline has to be convex, or the triangles would spill outside it.
	Outline below(outline.rbegin(), outline.rend());
	for(size_t i = 1; i + 1 < below.size(); i++)
		builder.Triangle({below[0].x, height, below[0].y}, {below[i].x, height, below[i].y},
		                 {below[i + 1].x, height, below[i + 1].y});
}

// Panes along the walls of an outline, a little outside of it.
void BuildPanes(ShapeBuilder &builder, const Outline &outline, float low, float high, float width, float gap, Vec2 inset,
                bool frontOnly)
{
	constexpr float kOut = 0.06f;
	// Walks the walls one by one, the last running back to the first corner.
	for(size_t i = 0; i < outline.size(); i++) {
		Vec2 from = outline[i] * inset, to = outline[(i + 1) % outline.size()] * inset;
		float length = glm::length(to - from);
		// Skips the short edges that rounded or cut corners leave. With a positive width this also
		// keeps the division below away from zero.
		if(length < width * 0.6f)
			continue;
		Vec2 along = (to - from) / length;
		// Points away from the house only when the corners run as in TurretOutline: from front
		// left to front right, then aft along the +x side. The other order would sink the panes
		// into the wall.
		Vec2 out = Vec2(-along.y, along.x);
		// Drops walls that face aft by more than about 17 degrees past the beam; walls facing
		// squarely to the side keep their panes.
		if(frontOnly && out.y < -0.3f)
			continue;
		// A row of n panes has n - 1 gaps, hence the gap added to the length. A 10 m wall with
		// 0.55 m panes and 2.4 m gaps gives 12.4 / 2.95, so 4 panes, centred 2.5 m apart from 1.25
		// m on.
		int count = std::max(1, int((length + gap) / (width + gap)));
		// With a narrow gap, as on a bridge, a lone pane fills the wall but for 0.1 m. Otherwise
		// it keeps its width, unless the wall is too short for it.
		float pane = count == 1 && gap < 0.2f ? length - 0.1f : std::min(width, length - 0.1f);
		float step = length / float(count);
		for(int k = 0; k < count; k++) {
			Vec2 middle = from + along * (step * (float(k) + 0.5f)) + out * kOut;
			Vec2 a = middle - along * (pane / 2), b = middle + along * (pane / 2);
			builder.Quad({b.x, low, b.y}, {b.x, high, b.y}, {a.x, high, a.y}, {a.x, low, a.y});
		}
	}
}

Outline TurretOutline(float width, float length)
{
	float w = width / 2, l = length / 2;
	return {{-w * 0.62f, l}, {w * 0.62f, l},   {w, l * 0.45f},   {w, -l * 0.55f},
	        {w * 0.72f, -l}, {-w * 0.72f, -l}, {-w, -l * 0.55f}, {-w, l * 0.45f}};
}

void BuildRails(ShapeBuilder &builder, const Outline &outline, float height, const Paint &paint)
{
	// Leaves Colour at this lighter mix, so whoever draws next has to set its own.
	builder.Colour = Mix(paint.side, paint.light, 0.35f);
	builder.Prism(outline, height, height + 0.9f, {}, false, false);
}

} // namespace

// The house grows with the bore and with the number of barrels. One barrel of 127 mm gives 1.5 +
// 0.127 * 22, about 4.3 m; three of 406 mm give 1.5 + 0.406 * 28, about 12.9 m.
float TurretWidth(const GunPlan &plan) { return 1.5f + plan.calibre / 1000 * float(19 + 3 * plan.barrels); }

// Builds the house by its form, then lays the barrels from front, the z where they leave it. The
// result is the middle of the muzzles, whatever the number of barrels, and doesn't include the
// builder's Place.
Vec3 BuildGun(ShapeBuilder &builder, const GunPlan &plan, const Paint &paint)
{
	float calibre = plan.calibre / 1000;
	float width = TurretWidth(plan), length = width * 1.32f;
	float height = 1.5f + calibre * 6.5f;
	float spacing = calibre * 6.2f + 0.15f;
	// This is the turret's front face: half its length less the 0.08 by which its outline is moved
	// aft below. Shield and Open set their own value, and the muzzle follows from it.
	float front = length * 0.42f;
	size_t mark = builder.Mark();
	builder.Colour = paint.side;
	switch(plan.form) {
	case GunPlan::Turret: {
		Outline outline = TurretOutline(width, length);
		for(Vec2 &corner : outline)
			corner.y -= length * 0.08f;
		builder.Prism(outline, 0.25f, height * 0.62f, {{0.98f, 0.99f}, {0, 0}});
		// The upper part starts from the outline that the lower part's taper ends in. Change the
		// two factors in both places, or a step shows at the seam.
		Outline upper = outline;
		for(Vec2 &corner : upper)
			corner *= Vec2(0.98f, 0.99f);
		builder.Prism(upper, height * 0.62f, height, {{0.86f, 0.84f}, {0, -length * 0.055f}});
		if(plan.finder) {
			builder.Box({0, height * 0.62f, -length * 0.36f}, {width * 1.14f, height * 0.26f, length * 0.09f});
			builder.Colour = Mix(paint.side, paint.dark, 0.5f);
			builder.Box({width * 0.22f, height, length * 0.02f}, {width * 0.1f, 0.35f, width * 0.1f});
			builder.Box({-width * 0.22f, height, length * 0.02f}, {width * 0.1f, 0.35f, width * 0.1f});
		}
		break;
	}
	case GunPlan::Dome:
		builder.Prism(EllipseOutline(width, length * 0.95f, 14), 0.1f, height * 0.7f, {{0.97f, 0.97f}, {0, 0}}, true);
		// Begins at 0.97 of the lower part's width and 0.92 of the length, which is where that
		// part's taper ends (0.95 * 0.97).
		builder.Prism(EllipseOutline(width * 0.97f, length * 0.92f, 14), height * 0.7f, height,
		              {{0.7f, 0.72f}, {0, -length * 0.04f}}, true);
		break;
	case GunPlan::Shield: {
		Outline outline = HouseOutline(width * 0.92f, length * 0.72f, length * 0.22f, 0, false);
		builder.Prism(outline, 0.35f, height, {{0.88f, 0.9f}, {0, -length * 0.03f}});
		// Lies well inside the shield, whose outline reaches to 0.36 of the length, so the barrels
		// come out through its face.
		front = length * 0.26f;
		break;
	}
	case GunPlan::Open:
		builder.Cylinder({0, 0, 0}, width * 0.2f, height * 0.5f, 8, width * 0.14f);
		// The cradle widens with the row of barrels but is never narrower than 0.5 m, so that
		// small guns keep a visible body.
		builder.Box({0, height * 0.42f, -width * 0.1f},
		            {std::max(spacing * float(plan.barrels), 0.5f), height * 0.25f, width * 0.4f});
		front = width * 0.08f;
		break;
	}
	// Has to come before the barrels are added, so that they keep their own colours.
	builder.Shade(mark, 0, height, 0.58f);

	// Stouter and darker than life: a barrel has to show against the deck from a mile away.
	const float stout = calibre * 1.35f + 0.06f;
	// Calibre in metres times length in calibres: 127 mm at 47 gives about 5.97 m, of which 0.86,
	// some 5.1 m, shows ahead of front.
	float barrel = calibre * plan.longBarrel;
	float bore = height * 0.5f;
	float muzzle = front + barrel * 0.86f;
	for(int i = 0; i < plan.barrels; i++) {
		// Centres the row on x = 0: two barrels lie half a spacing to either side, three at minus
		// one, zero and plus one.
		float x = (float(i) - float(plan.barrels - 1) / 2) * spacing;
		int sides = plan.calibre > 100 ? 8 : 5;
		builder.Colour = paint.dark;
		if(plan.form == GunPlan::Turret && plan.calibre > 100)
			builder.Bar({x, bore, front - 0.6f}, {x, bore, front + barrel * 0.06f}, stout * 1.4f, stout * 1.25f, sides);
		builder.Colour = Mix(paint.side, paint.dark, 0.55f);
		// Two pieces, the outer one thinner, meet at half the muzzle's distance. The height there
		// must be the same in both, as the barrel rises a little towards its tip.
		builder.Bar({x, bore, front - 0.3f}, {x, bore + barrel * 0.012f, muzzle * 0.5f}, stout * 1.08f, stout * 0.9f, sides,
		            false);
		builder.Bar({x, bore + barrel * 0.012f, muzzle * 0.5f}, {x, bore + barrel * 0.025f, muzzle}, stout * 0.85f, stout * 0.72f,
		            sides);
	}
	return {0, bore + barrel * 0.025f, muzzle};
}

Vec3 BuildTorpedoTubes(ShapeBuilder &builder, int tubes, const Paint &paint)
{
	constexpr float kLength = 8.6f, kRadius = 0.36f, kSpacing = 0.86f;
	float width = kSpacing * float(tubes);
	builder.Colour = paint.side;
	builder.Cylinder({0, 0, 0}, width * 0.45f, 0.6f, 10);
	builder.Box({0, 0.5f, -0.4f}, {width, 0.45f, kLength * 0.55f});
	builder.Box({0, 0.9f, -kLength * 0.12f}, {width * 0.7f, 1.3f, 1.8f});
	for(int i = 0; i < tubes; i++) {
		float x = (float(i) - float(tubes - 1) / 2) * kSpacing;
		builder.Colour = Mix(paint.side, paint.dark, 0.25f);
		builder.Bar({x, 1.15f, -kLength * 0.5f}, {x, 1.15f, kLength * 0.5f}, kRadius, kRadius, 7);
	}
	// The middle of the front ends, at the height of the tubes, measured from the mount's own
	// foot.
	return {0, 1.15f, kLength * 0.5f};
}

void BuildHouse(ShapeBuilder &builder, const HousePlan &plan, const Paint &paint)
{
	Outline outline = HouseOutline(plan.width, plan.length, plan.front, plan.back, plan.round);
	size_t mark = builder.Mark();
	builder.Colour = paint.side;
	// The same factor shapes the walls' taper and the roof's corners, so the roof meets the top of
	// the walls at any slope.
	Vec2 top{1 - plan.slope, 1 - plan.slope};
	builder.Prism(outline, 0, plan.height, {top, {0, 0}}, false, false);
	builder.Shade(mark, 0, plan.height, 0.74f);
	Outline roof = outline;
	for(Vec2 &corner : roof)
		corner *= top;
	builder.Colour = paint.roof;
	if(plan.rim) {
		Outline rim = roof;
		// Dividing by the size turns a fixed margin into a factor: at a width of 8 it is 1.0625,
		// so the rim is 8.5 wide, a quarter metre more on each side. Width and length must not be
		// zero.
		for(Vec2 &corner : rim)
			corner *= Vec2(1 + 0.5f / plan.width, 1 + 0.5f / plan.length);
		BuildPlate(builder, rim, plan.height, 0.22f);
		builder.Colour = paint.side;
		builder.Prism(rim, plan.height - 0.02f, plan.height + 0.2f, {}, false, false);
	} else {
		// A fan from the first corner, sound only for a convex outline, and in the outline's own
		// order so that it faces up.
		for(uint32_t i = 1; i + 1 < roof.size(); i++)
			builder.Triangle({roof[0].x, plan.height, roof[0].y}, {roof[i].x, plan.height, roof[i].y},
			                 {roof[i + 1].x, plan.height, roof[i + 1].y});
	}
	if(plan.windows == HousePlan::None)
		return;
	builder.Colour = paint.glass;
	// The panes stand upright while the walls may lean, so one factor serves their whole height:
	// that of the wall at 0.6 of the way up.
	float mean = 1 - plan.slope * 0.6f;
	if(plan.windows == HousePlan::Bridge) {
		// The band begins 1.75 m under the roof, or at 0.4 of the height in a low house. At 3 m it
		// runs from 1.25 to 2.25.
		float low = plan.height - std::min(1.75f, plan.height * 0.6f);
		// One row a storey, 2.6 m apart, as long as there is room above it: a house of 8 m gets
		// rows at 1.1, 3.7 and 6.3, and one of 1.8 m or less gets none.
		BuildPanes(builder, outline, low, low + 1, 1.1f, 0.16f, {mean, mean}, true);
	} else
		for(float low = 1.1f; low + 0.7f < plan.height; low += 2.6f)
			BuildPanes(builder, outline, low, low + 0.55f, 0.55f, 2.4f, {mean, mean}, false);
}

// Draws the body to 0.82 of the height, then a dark band, the mouth, an optional cowl, pipes and a
// platform. The rake is split in the same ratio, 0.82 and 0.18, so the sides keep one slant: a
// rake of 2 moves the body's top aft by 1.64 and the band's by another 0.36.
void BuildFunnel(ShapeBuilder &builder, const FunnelPlan &plan, const Paint &paint)
{
	Outline outline = plan.flat ? HouseOutline(plan.width, plan.length, plan.width / 2, plan.width / 2, true)
	                            : EllipseOutline(plan.width, plan.length, 16);
	size_t mark = builder.Mark();
	float body = plan.height * 0.82f;
	float shift = -plan.rake * 0.82f;
	builder.Colour = paint.side;
	builder.Prism(outline, 0, body, {{0.93f, 0.95f}, {0, shift}}, true, false);
	builder.Shade(mark, 0, body, 0.78f);
	// Repeats the body's taper by hand, since the parts above must start from its upper edge.
	Outline top = outline;
	for(Vec2 &corner : top)
		corner = corner * Vec2(0.93f, 0.95f) + Vec2(0, shift);
	// Scales about the funnel's axis at the top of the body, not about the origin, and then moves
	// the result aft. Scaling a raked outline directly would also push it further aft.
	auto grow = [&](float factor, float aft) {
		Outline grown = top;
		for(Vec2 &corner : grown)
			corner = (corner - Vec2(0, shift)) * factor + Vec2(0, shift - aft);
		return grown;
	};
	builder.Colour = paint.dark;
	builder.Prism(grow(1.035f, 0), body, plan.height, {{1, 1}, {0, -plan.rake * 0.18f}}, true, false);
	// The mouth is dark. Any deeper below its rim, daylight would show between the two.
	builder.Colour = {0.02f, 0.02f, 0.025f, 0};
	float aft = plan.rake * 0.18f;
	// Slightly smaller than the band's 1.035, so the dark surface stays within its walls, and
	// moved aft by the band's share of the rake.
	const Outline mouth = grow(1.03f, aft);
	const std::vector<uint32_t> corners = Triangulate(mouth);
	auto point = [&](size_t i) { return Vec3(mouth[corners[i]].x, plan.height - 0.05f, mouth[corners[i]].y); };
	for(size_t i = 0; i + 2 < corners.size(); i += 3)
		builder.Triangle(point(i), point(i + 1), point(i + 2));
	if(plan.cap) {
		Outline cowl = grow(1.06f, aft);
		const ShapeBuilder::Taper slant{{0.96f, 0.6f}, {0, shift * 0.35f - plan.length * 0.12f}};
		const float foot = plan.height - 0.1f, rim = plan.height + plan.length * 0.16f;
		builder.Colour = paint.dark;
		builder.Prism(cowl, foot, rim, slant, true, false);
		// From ahead one sees its far side from within.
		std::ranges::reverse(cowl);
		builder.Colour = {0.02f, 0.02f, 0.025f, 0};
		builder.Prism(cowl, foot, rim, slant, true, false);
	}
	// Steam pipes up the front.
	builder.Colour = Mix(paint.side, paint.dark, 0.3f);
	for(float x : {-0.18f, 0.18f})
		builder.Bar({plan.width * x, plan.height * 0.1f, plan.length * 0.5f},
		            {plan.width * x, plan.height * 0.98f, plan.length * 0.47f - plan.rake}, 0.22f, 0.2f, 5);
	builder.Colour = Mix(paint.side, paint.light, 0.4f);
	BuildPlate(
	        builder,
	        [&] {
		        // At 0.7 of the body the axis has moved by 0.7 of its shift, so the platform stays
		        // centred on it. The factor 1.1 makes it stand out all round.
		        Outline ring = outline;
		        for(Vec2 &corner : ring)
			        corner = corner * 1.1f + Vec2(0, shift * 0.7f);
		        return ring;
	        }(),
	        body * 0.7f, 0.2f);
}

void BuildDirector(ShapeBuilder &builder, float width, const Paint &paint)
{
	// Below a width of 3.75 m the body stops shrinking and only the arm across it gets shorter.
	float size = std::max(width * 0.32f, 1.2f);
	builder.Colour = paint.side;
	builder.Cylinder({0, 0, 0}, size * 0.55f, size * 0.5f, 10, size * 0.5f);
	builder.Prism(HouseOutline(size * 1.25f, size * 1.35f, size * 0.4f, 0, false), size * 0.5f, size * 1.4f,
	              {{0.9f, 0.9f}, {0, 0}});
	builder.Colour = Mix(paint.side, paint.light, 0.2f);
	builder.Bar({-width / 2, size, 0}, {width / 2, size, 0}, size * 0.2f, size * 0.2f, 7);
	builder.Colour = paint.dark;
	builder.Box({-width / 2, size * 0.78f, size * 0.1f}, {size * 0.3f, size * 0.44f, size * 0.4f});
	builder.Box({width / 2, size * 0.78f, size * 0.1f}, {size * 0.3f, size * 0.44f, size * 0.4f});
}

void BuildRadar(ShapeBuilder &builder, float width, const Paint &paint)
{
	builder.Colour = paint.dark;
	builder.Bar({0, 0, 0}, {0, width * 0.45f, 0}, 0.12f, 0.1f, 5);
	float low = width * 0.3f, high = width * 0.85f, w = width / 2;
	constexpr int kBars = 5;
	// Five spaces need six bars each way, hence the loop up to and including kBars. The lying bars
	// run from low to high and the standing ones from side to side, so the outermost form the
	// frame.
	for(int i = 0; i <= kBars; i++) {
		float share = float(i) / kBars;
		builder.Box({0, Lerp(low, high, share), 0.1f}, {w * 2, 0.09f, 0.12f});
		builder.Box({Lerp(-w, w, share), low, 0.1f}, {0.09f, high - low, 0.12f});
	}
}

namespace {

// The forms of a tower, and the three things that all are made of.
struct Tower {
	// The references come first because the sizes below are read from plan, and members are
	// initialised in the order they are declared. They also mean that a Tower must not outlive
	// what it was made from.
	ShapeBuilder &builder;
	const TowerPlan &plan;
	const Paint &paint;
	const float width = plan.width, length = plan.length, height = plan.height;

	void Tier(float at, float z, float w, float l, float h, HousePlan::Windows windows, bool round)
	{
		// The house is drawn from its own origin, so At lifts it to its storey. Note that the plan
		// takes length before width, the reverse of the arguments here.
		At place(builder, {0, at, z});
		BuildHouse(builder, {l, w, h, l * 0.35f, round ? l * 0.3f : 0, round, 0, windows, true}, paint);
	}

	void Platform(float at, float z, float w, float l)
	{
		builder.Colour = paint.roof;
		Outline outline = HouseOutline(w, l, l * 0.4f, l * 0.25f, true);
		// Moves the outline itself instead of using At; at is passed on as a height. Heights
		// therefore still count from whatever Place is in force.
		for(Vec2 &corner : outline)
			corner.y += z;
		BuildPlate(builder, outline, at, 0.25f);
		BuildRails(builder, outline, at, paint);
	}

	void Director(float at, float z, float w)
	{
		At place(builder, {0, at, z});
		BuildDirector(builder, w, paint);
	}

	// Storey on storey, each with a gallery of another size: the Japanese way.
	void BuildPagoda()
	{
		static constexpr float kWidths[] = {1.05f, 0.92f, 1.0f, 0.8f, 0.9f, 0.7f, 0.78f, 0.6f, 0.66f, 0.5f};
		static constexpr float kShifts[] = {0, 0.02f, 0.08f, 0.05f, 0.12f, 0.06f, 0.1f, 0.08f, 0.14f, 0.1f};
		// With a height of 25 and 5 tiers a storey is 5 m. Above ten storeys the two tables start
		// again.
		float each = height / float(plan.tiers);
		for(int i = 0; i < plan.tiers; i++) {
			float share = kWidths[i % 10], z = length * kShifts[i % 10], at = each * float(i);
			float wall = Lerp(0.94f, 0.74f, plan.gallery);
			Tier(at, z, width * share * wall, length * share * (wall + 0.04f), each, i % 2 ? HousePlan::Bridge : HousePlan::None,
			     true);
			// Works out at 1.06 for any gallery, because the wall draws in by just what is added
			// here: 0.94 + 0.12 at 0, and 0.74 + 0.32 at 1. So the gallery setting moves the walls
			// and leaves the platforms as they are.
			float reach = wall + 0.12f + 0.2f * plan.gallery;
			Platform(at + each * 0.96f, z + length * 0.03f, width * share * reach, length * share * (reach - 0.04f));
		}
		builder.Colour = paint.dark;
		for(float x : {-1.f, 1.f})
			builder.Bar({x * width * 0.36f, 0, -length * 0.42f}, {x * width * 0.14f, height * 0.98f, -length * 0.14f}, 0.45f,
			            0.32f, 6);
		Director(height + 0.3f, length * 0.08f, width * 0.95f);
		builder.Colour = paint.dark;
		builder.Bar({0, height * 0.62f, -length * 0.14f}, {0, height * 1.32f, -length * 0.28f}, 0.2f, 0.08f, 5);
	}

	// One smooth armoured tower with a few galleries and the great rangefinder on top.
	void BuildColumn()
	{
		size_t mark = builder.Mark();
		builder.Colour = paint.side;
		builder.Prism(HouseOutline(width * 0.8f, length * 0.85f, length * 0.4f, length * 0.3f, true), 0, height,
		              {{0.62f, 0.6f}, {0, -length * 0.02f}}, true);
		builder.Shade(mark, 0, height, 0.75f);
		// The houses are wider than the shaft at their heights and wrap round it, so they read as
		// galleries and the shaft shows between them.
		Tier(height * 0.2f, length * 0.1f, width * 0.95f, length * 0.8f, height * 0.13f, HousePlan::None, true);
		Tier(height * 0.48f, length * 0.1f, width * 0.86f, length * 0.72f, height * 0.12f, HousePlan::Bridge, true);
		Platform(height * 0.72f, 0, width * 0.84f, length * 0.66f);
		Tier(height * 0.82f, length * 0.03f, width * 0.66f, length * 0.55f, height * 0.11f, HousePlan::Bridge, true);
		Director(height, 0, width * 1.15f);
		builder.Colour = paint.dark;
		builder.Bar({0, height, -length * 0.22f}, {0, height * 1.3f, -length * 0.3f}, 0.2f, 0.08f, 5);
	}

	// A flat-fronted block like a house, its bridge at the top of the wall.
	void BuildCastle()
	{
		Tier(0, 0, width, length, height * 0.42f, HousePlan::Rows, false);
		Tier(height * 0.42f, length * 0.06f, width * 0.92f, length * 0.78f, height * 0.24f, HousePlan::Rows, false);
		Tier(height * 0.66f, length * 0.1f, width * 0.8f, length * 0.55f, height * 0.17f, HousePlan::Bridge, false);
		Platform(height * 0.66f, -length * 0.02f, width * 1.05f, length * 0.9f);
		Director(height * 0.84f, length * 0.12f, width * 0.6f);
		// Stays in force to the end of the function, so it must come last. The second director
		// stands on the roof of the middle block, just behind the upper one.
		At place(builder, {0, height * 0.66f, -length * 0.28f});
		BuildDirector(builder, width * 0.45f, paint);
	}

	// Steps up to a slim fire control tower.
	void BuildStep()
	{
		Tier(0, 0, width, length, height * 0.26f, HousePlan::Rows, true);
		Tier(height * 0.26f, length * 0.04f, width * 0.82f, length * 0.72f, height * 0.16f, HousePlan::Bridge, true);
		Platform(height * 0.42f, 0, width * 0.95f, length * 0.8f);
		builder.Colour = paint.side;
		// From here on heights count from the top of the second step: the director at 0.5 ends up
		// at 0.92 of the tower's height, on top of the cylinder.
		At place(builder, {0, height * 0.42f, -length * 0.08f});
		builder.Cylinder({0, 0, 0}, width * 0.23f, height * 0.5f, 12, width * 0.17f);
		Platform(height * 0.2f, 0, width * 0.62f, length * 0.42f);
		Platform(height * 0.36f, 0, width * 0.54f, length * 0.36f);
		Director(height * 0.5f, 0, width * 0.62f);
	}

	void BuildTripod()
	{
		Tier(0, length * 0.05f, width, length * 0.8f, height * 0.2f, HousePlan::Rows, true);
		Tier(height * 0.2f, length * 0.12f, width * 0.85f, length * 0.6f, height * 0.13f, HousePlan::Bridge, true);
		Platform(height * 0.33f, length * 0.05f, width * 0.9f, length * 0.62f);
		builder.Colour = paint.side;
		// The three legs meet near this height, and the upper house has its floor here to hide
		// their ends. The smaller house further down surrounds them.
		float top = height * 0.8f;
		builder.Bar({0, height * 0.2f, 0}, {0, top, -length * 0.04f}, 0.75f, 0.55f, 8);
		for(float x : {-1.f, 1.f})
			builder.Bar({x * width * 0.34f, 0, -length * 0.5f}, {x * width * 0.05f, top, -length * 0.08f}, 0.6f, 0.42f, 7);
		Tier(top, 0, width * 0.56f, length * 0.4f, height * 0.1f, HousePlan::Bridge, true);
		Tier(height * 0.58f, 0, width * 0.46f, length * 0.32f, height * 0.08f, HousePlan::Bridge, true);
		Director(height * 0.91f, 0, width * 0.42f);
	}

	void BuildCage()
	{
		Tier(0, length * 0.05f, width, length * 0.8f, height * 0.16f, HousePlan::Bridge, true);
		builder.Colour = paint.side;
		constexpr int kWires = 14;
		// Wires start evenly round the foot and each start sends one either way, turning about 109
		// degrees, so they cross into a net. Being straight, they pass nearer the axis than either
		// end: at a width of 10 the radius goes from 3.4 to about 1.3 and out again to 1.7.
		for(int i = 0; i < kWires; i++)
			for(float twist : {-1.f, 1.f}) {
				float from = kFullTurn * float(i) / kWires, to = from + twist * 1.9f;
				float low = width * 0.34f, high = width * 0.17f;
				builder.Bar({std::sin(from) * low, height * 0.1f, std::cos(from) * low},
				            {std::sin(to) * high, height * 0.85f, std::cos(to) * high}, 0.09f, 0.07f, 3, false);
			}
		Tier(height * 0.85f, 0, width * 0.5f, length * 0.36f, height * 0.1f, HousePlan::Bridge, true);
	}

	// A bridge for small ships.
	void BuildPlain()
	{
		Tier(0, 0, width, length, height * 0.45f, HousePlan::Rows, true);
		Tier(height * 0.45f, length * 0.04f, width * 0.84f, length * 0.7f, height * 0.35f, HousePlan::Bridge, true);
		Platform(height * 0.78f, 0, width * 0.95f, length * 0.85f);
		Director(height * 0.82f, 0, width * 0.55f);
	}
};

} // namespace

// Picks the drawing function and the mast's place from one table row, indexed by the form without
// a check, so a new form needs its row at the same position.
float BuildTower(ShapeBuilder &builder, const TowerPlan &plan, const Paint &paint)
{
	struct Form {
		void (Tower::*build)();
		float mast; // in lengths
	};
	// In the order of TowerPlan::Form.
	static constexpr Form kForms[]{{&Tower::BuildPlain, -0.25f},  {&Tower::BuildPagoda, -0.2f}, {&Tower::BuildColumn, -0.27f},
	                               {&Tower::BuildCastle, -0.53f}, {&Tower::BuildStep, -0.29f},  {&Tower::BuildTripod, -0.13f},
	                               {&Tower::BuildCage, 0}};
	Tower tower{builder, plan, paint};
	(tower.*kForms[plan.form].build)();
	// Negative means aft. A Castle 12 m long gives -6.36, just behind its rear wall at -6; a Cage
	// gives 0, its middle.
	return kForms[plan.form].mast * plan.length;
}

void BuildMast(ShapeBuilder &builder, const MastPlan &plan, const Paint &paint)
{
	// A 20 m mast is 0.28 thick; the limits keep short ones visible and tall ones slender.
	float thick = std::clamp(plan.height * 0.014f, 0.12f, 0.5f);
	Vec3 top{0, plan.height, -plan.rake};
	builder.Colour = Mix(paint.side, paint.dark, 0.25f);
	if(plan.lattice) {
		float half = plan.height * 0.07f;
		constexpr int kSteps = 6;
		// Bit 0 of leg chooses the side and bit 1 fore or aft. The half width falls to a fifth at
		// the top, so at 20 m it goes from 1.4 to 0.28, and the rake grows with the height to stay
		// in line with the pole above.
		auto corner = [&](int i, int leg) {
			float share = float(i) / kSteps, width = half * (1 - share * 0.8f);
			return Vec3(leg & 1 ? width : -width, plan.height * 0.9f * share,
			            (leg & 2 ? width : -width) - plan.rake * share * 0.9f);
		};
		for(int leg = 0; leg < 4; leg++)
			builder.Bar(corner(0, leg), corner(kSteps, leg), thick * 0.6f, thick * 0.45f, 4, false);
		for(int i = 0; i < kSteps; i++)
			for(int side = 0; side < 2; side++) {
				// The two bars for each side put one diagonal on each of the four faces per step:
				// side 0 covers the port and fore faces, side 1 the starboard and aft ones.
				builder.Bar(corner(i, side ? 1 : 0), corner(i + 1, side ? 3 : 2), 0.06f, 0.06f, 3, false);
				builder.Bar(corner(i, side ? 0 : 2), corner(i + 1, side ? 1 : 3), 0.06f, 0.06f, 3, false);
			}
		builder.Bar({0, plan.height * 0.85f, -plan.rake * 0.85f}, top, thick * 0.5f, thick * 0.3f, 5);
	} else {
		builder.Bar({0, 0, 0}, top, thick, thick * 0.4f, 6);
		if(plan.foot > 0)
			builder.Bar({0, -plan.foot, 0}, {0, 0, 0}, thick, thick, 6, false);
		// Two legs are drawn as a single pole. The hind legs mirror HindLeg across the middle and
		// join the pole at 0.68 of its height, a point on its raked line.
		if(plan.legs >= 3)
			for(float x : {-1.f, 1.f})
				builder.Bar(plan.HindLeg() * Vec3(x, 1, 1), top * 0.68f, thick * 0.85f, thick * 0.6f, 6, false);
	}
	for(int i = 0; i < plan.yards; i++) {
		// Each yard is lower and shorter than the last: at 20 m the first is at 14.8 with 3.4 to a
		// side, the second at 11.4 with 2.8. A sixth would fall below the foot.
		float share = 0.74f - 0.17f * float(i), half = plan.height * (0.17f - 0.03f * float(i));
		Vec3 middle = top * share;
		builder.Bar(middle - Vec3(half, 0, 0), middle + Vec3(half, 0, 0), thick * 0.35f, thick * 0.35f, 4);
	}
}

void BuildBoat(ShapeBuilder &builder, float length, const Paint &paint)
{
	float width = length * 0.27f, height = length * 0.13f;
	builder.Colour = paint.light;
	Outline outline = HouseOutline(width * 0.72f, length * 0.86f, length * 0.4f, length * 0.12f, true);
	// Flares upward: the outline is drawn small and widened to about 0.98 of the full width and
	// length at the gunwale.
	builder.Prism(outline, 0.35f, 0.35f + height, {{1.36f, 1.14f}, {0, length * 0.02f}}, true);
	builder.Colour = paint.wood;
	Outline inside = HouseOutline(width * 0.8f, length * 0.82f, length * 0.36f, length * 0.1f, true);
	BuildPlate(builder, inside, 0.35f + height, 0.06f);
	builder.Colour = paint.side;
	if(length > 9)
		builder.Box({0, 0.4f + height, length * 0.05f}, {width * 0.6f, height * 0.8f, length * 0.3f});
	builder.Colour = paint.dark;
	// The chocks reach 0.4 up while the hull starts at 0.35, so they overlap and no gap shows.
	for(float z : {-0.25f, 0.25f})
		builder.Box({0, 0, length * z}, {width * 0.7f, 0.4f, 0.3f});
}

void BuildCrane(ShapeBuilder &builder, float reach, const Paint &paint)
{
	builder.Colour = Mix(paint.side, paint.dark, 0.2f);
	builder.Cylinder({0, 0, 0}, reach * 0.05f, reach * 0.28f, 8);
	Vec3 foot{0, reach * 0.2f, 0}, tip{0, reach * 0.72f, reach * 0.75f};
	for(float x : {-1.f, 1.f})
		builder.Bar(foot + Vec3(x * reach * 0.05f, 0, 0), tip, 0.16f, 0.1f, 4, false);
	for(int i = 1; i < 6; i++) {
		Vec3 middle = foot + (tip - foot) * (float(i) / 6);
		// The rungs shorten along with the two beams, which start 0.05 of the reach to either side
		// and meet at the tip, so their ends stay on the beams.
		float half = reach * 0.05f * (1 - float(i) / 6);
		builder.Bar(middle - Vec3(half, 0, 0), middle + Vec3(half, 0, 0), 0.08f, 0.08f, 3, false);
	}
	builder.Bar({0, reach * 0.28f, 0}, tip, 0.05f, 0.05f, 3, false);
	builder.Bar(tip, tip - Vec3(0, reach * 0.3f, 0), 0.05f, 0.05f, 3, false);
}

void BuildCatapult(ShapeBuilder &builder, float length, const Paint &paint)
{
	builder.Colour = paint.side;
	builder.Cylinder({0, 0, 0}, 1.1f, 0.8f, 10);
	builder.Colour = paint.dark;
	for(float x : {-0.7f, 0.7f}) {
		builder.Box({x, 0.8f, 0}, {0.22f, 0.25f, length});
		builder.Box({x, 1.5f, 0}, {0.22f, 0.2f, length});
	}
	// Thirteen braces, from -0.48 to 0.48 of the length. The limit lies a quarter step past the
	// last one, so rounding in the sum can't add or lose one.
	for(float z = -length * 0.48f; z < length * 0.5f; z += length * 0.08f)
		builder.Box({0, 0.9f, z}, {1.5f, 0.6f, 0.12f});
}

void BuildSearchlight(ShapeBuilder &builder, const Paint &paint)
{
	builder.Colour = paint.side;
	builder.Cylinder({0, 0, 0}, 0.35f, 0.6f, 7);
	builder.Bar({0, 1.15f, -0.45f}, {0, 1.15f, 0.45f}, 0.62f, 0.68f, 10);
	// The fourth value is 1, as for the glass in Paint that is lit at night. The lens is narrower
	// than the drum and stands a little out of its front, so it isn't hidden by it.
	builder.Colour = {0.75f, 0.8f, 0.8f, 1};
	builder.Bar({0, 1.15f, 0.44f}, {0, 1.15f, 0.5f}, 0.58f, 0.58f, 10);
}

void BuildVent(ShapeBuilder &builder, float size, const Paint &paint)
{
	builder.Colour = paint.light;
	builder.Bar({0, 0, 0}, {0, size * 1.5f, 0}, size * 0.24f, size * 0.24f, 6, false);
	builder.Bar({0, size * 1.5f, -size * 0.28f}, {0, size * 1.62f, size * 0.3f}, size * 0.26f, size * 0.46f, 6);
	builder.Colour = paint.dark;
	// A dark disc, narrower than the cowl's mouth and just ahead of it, makes the mouth look
	// hollow.
	builder.Bar({0, size * 1.62f, size * 0.28f}, {0, size * 1.63f, size * 0.34f}, size * 0.36f, size * 0.36f, 6);
}

void BuildWinch(ShapeBuilder &builder, float size, const Paint &paint)
{
	builder.Colour = Mix(paint.side, paint.dark, 0.35f);
	builder.Cylinder({0, 0, 0}, size * 0.5f, size * 0.35f, 8);
	builder.Cylinder({0, size * 0.35f, 0}, size * 0.32f, size * 0.4f, 8);
}

} // namespace engine
