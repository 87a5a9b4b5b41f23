/*
 * Grows the ground, trees, rocks and coast line of an island from a seeded height field. HeightAt
 * is what the rest is built on: MakeGrid samples it into corners and faces, BuildGround paints
 * these, and Coast traces the waterline through the same grid. Build asks the field where trees
 * and rocks may stand and adds them to the ground. Random values come from Hash, fed with whole
 * numbers and a seed, so the same plan gives the same island again.
 */
#include "engine/models/island.h"

#include <map>

#include <glm/gtc/matrix_transform.hpp>

namespace engine {

namespace {

// Unsigned arithmetic wraps by definition, so negative cells and large products do no harm. Both 0
// and 1 can come out.
float Hash(int x, int y, unsigned seed)
{
	unsigned value = unsigned(x) * 374761393u + unsigned(y) * 668265263u + seed * 2246822519u;
	value = (value ^ (value >> 13)) * 1274126177u;
	return float((value ^ (value >> 16)) & 0xffffff) / float(0xffffff);
}

float SmoothStep(float from, float to, float value)
{
	float t = Clamp01((value - from) / (to - from));
	return t * t * (3 - 2 * t);
}

Color Mix(Color a, Color b, float share) { return Lerp(a, b, share); }
Color Darker(Color colour, float share) { return {colour.r * share, colour.g * share, colour.b * share, 0}; }

constexpr Color kSeabed{0.3f, 0.5f, 0.48f, 0}, kWetSand{0.62f, 0.55f, 0.4f, 0}, kSand{0.86f, 0.78f, 0.58f, 0};
constexpr Color kGrass{0.4f, 0.52f, 0.25f, 0}, kForest{0.22f, 0.36f, 0.18f, 0}, kRock{0.47f, 0.44f, 0.4f, 0},
        kPale{0.62f, 0.59f, 0.54f, 0};

} // namespace

float Noise(Vec2 place, unsigned seed, int octaves)
{
	float sum = 0, weight = 1, total = 0;
	for(int octave = 0; octave < octaves; octave++) {
		// floor, not a cast, keeps part between 0 and 1 for negative places too.
		Vec2 cell = glm::floor(place), part = place - cell;
		part = part * part * (3.f - 2.f * part);
		int x = int(cell.x), y = int(cell.y);
		float low = glm::mix(Hash(x, y, seed), Hash(x + 1, y, seed), part.x);
		float high = glm::mix(Hash(x, y + 1, seed), Hash(x + 1, y + 1, seed), part.x);
		sum += (glm::mix(low, high, part.y) * 2 - 1) * weight;
		total += weight;
		weight *= 0.5f;
		// Not quite doubling, with a shift and a new seed, keeps the grids of the octaves from
		// falling together.
		place = place * 2.03f + Vec2(17.3f, 5.1f);
		seed++;
	}
	// Brings the sum back to -1..1: three octaves weigh 1.75 together. octaves must be at least 1.
	return sum / total;
}

IslandPlan ReadIsland(const Part &part)
{
	IslandPlan plan;
	plan.seed = unsigned(part.Whole("seed", 1));
	plan.length = part.Number("long", plan.length);
	plan.width = part.Number("wide", plan.width);
	plan.height = part.Number("high", plan.height);
	plan.rough = part.Number("rough", plan.rough);
	plan.cliffs = part.Number("cliffs", plan.cliffs);
	plan.trees = part.Number("trees", plan.trees);
	plan.cells = part.Whole("cells", plan.cells);
	plan.inland = part.Has("inland");
	return plan;
}

float Island::HeightAt(Vec2 place) const
{
	const IslandPlan &plan = m_Plan;
	Vec2 half{plan.width / 2, plan.length / 2};
	Vec2 unit = place / half;
	// The coast wanders in and out, in bays and in small coves.
	Vec2 wander{Noise(unit * 1.7f, plan.seed + 11, 3), Noise(unit * 1.7f + Vec2(9, 4), plan.seed + 23, 3)};
	float reach = glm::length(unit + wander * 0.42f);
	// Measured in shares of half the island's size: positive on land, negative at sea.
	float land = 0.84f - reach;
	// Just outside the coast the ground already lies 2% of the height under water, so the sea
	// stays clearly below 0. With height 16 it levels out at -8.32.
	if(land < 0)
		return std::max(land * plan.height * 1.6f, -plan.height * 0.5f) - 0.02f * plan.height;

	// Beach first, then the hills; where the coast is steep there is no beach.
	float cliff = SmoothStep(0.1f, 0.35f, Noise(unit * 1.3f, plan.seed + 37, 2) + plan.cliffs * 0.9f - 0.45f);
	float beach = Lerp(0.11f, 0.012f, cliff);
	// On a gentle coast the hills climb from land 0.11 to 0.61, on a full cliff from 0.012 to
	// 0.252.
	float rise = SmoothStep(beach, beach + Lerp(0.5f, 0.24f, cliff), land);
	float hills = 0.62f + 0.38f * Noise(unit * 1.9f, plan.seed + 5, 2);
	float ridges = 1 - std::abs(Noise(unit * 2.6f, plan.seed + 71, 4)) * 1.6f;
	float high = hills * Lerp(1, ridges, plan.rough * 0.65f) + Noise(unit * 7.f, plan.seed + 3, 3) * 0.1f * plan.rough;
	float shore = land / beach;
	// The beach brings up to 4.5% of the height. The floor of 0.12 keeps valleys from sinking
	// below 0, so land stays at 0 or above, which is how Coast tells it from water.
	return plan.height * (0.045f * std::min(shore, 1.f) + std::max(high, 0.12f) * rise);
}

Island::Grid Island::MakeGrid() const
{
	const IslandPlan &plan = m_Plan;
	// Under water the ground goes on a little, until the sea hides it.
	const float margin = 1.12f, step = std::max(plan.length, plan.width) * margin / float(plan.cells);
	// These count cells; there is one corner more each way. With the default plan step is 2 and
	// columns come to 39 + 2 = 41.
	const int columns = int(plan.width * margin / step) + 2, rows = int(plan.length * margin / step) + 2;
	Grid grid{rows, columns, step, {}, {}};
	for(int row = 0; row <= rows; row++)
		for(int column = 0; column <= columns; column++) {
			// Shifted corners hide the grid.
			Vec2 place{(float(column) - float(columns) / 2) * step, (float(row) - float(rows) / 2) * step};
			// A corner moves by at most 0.21 of a step along each axis, too little to turn a face
			// over. Its height is read at the moved place.
			place += Vec2(Hash(column, row, plan.seed) - 0.5f, Hash(row, column, plan.seed + 1) - 0.5f) * (step * 0.42f);
			grid.corners.push_back({place.x, HeightAt(place), place.y});
		}
	auto height = [&](uint32_t corner) { return grid.corners[corner].y; };
	for(int row = 0; row < rows; row++)
		for(int column = 0; column < columns; column++) {
			const uint32_t a = uint32_t(row * (columns + 1) + column), b = a + uint32_t(columns) + 1, c = b + 1, d = a + 1;
			// Cuts along the diagonal with the smaller difference in height. Both cuts run round
			// their faces the same way, so neighbours pass a common edge in opposite directions;
			// Coast needs this.
			if(std::abs(height(a) - height(c)) < std::abs(height(b) - height(d)))
				grid.faces.insert(grid.faces.end(), {{a, b, c}, {a, c, d}});
			else
				grid.faces.insert(grid.faces.end(), {{a, b, d}, {b, c, d}});
		}
	return grid;
}

Shape Island::BuildGround() const
{
	const IslandPlan &plan = m_Plan;
	const Grid grid = MakeGrid();
	const float step = grid.step;
	Shape ground;
	auto greenOf = [&](Vec3 point) {
		// The same noise and seed as for the woods in Build, so the darker green lies under the
		// trees.
		float high = point.y / plan.height, spot = Noise(Vec2(point.x, point.z) * (9 / plan.length), plan.seed + 50, 3);
		if(high < 0.004f && !plan.inland)
			return Mix(kWetSand, kSeabed, Clamp01(-high * 12));
		Color green = Mix(kGrass, kForest, Clamp01(0.5f + spot * 1.2f + plan.trees * 0.4f - 0.2f));
		Color colour = plan.inland ? green : Mix(kSand, green, SmoothStep(0.045f, 0.09f, high + spot * 0.03f));
		return Darker(colour, 0.93f + 0.14f * spot);
	};
	// The y of the result is 1 on flat ground and 0.84 at a slope of about 33 degrees, around
	// which isBare begins to see rock.
	auto slopeAt = [&](Vec3 point, float reach) {
		return Normalise(Vec3(HeightAt({point.x - reach, point.z}) - HeightAt({point.x + reach, point.z}), 2 * reach,
		                      HeightAt({point.x, point.z - reach}) - HeightAt({point.x, point.z + reach})));
	};
	// A face is bare or it is not: rock is as hard in its colours as in its edges. Whole slopes
	// decide, so that it lies in large pieces.
	auto isBare = [&](Vec3 middle) {
		float high = middle.y / plan.height, spot = Noise(Vec2(middle.x, middle.z) * (9 / plan.length), plan.seed + 60, 2);
		return high > (plan.inland ? 0.32f : 0.03f) &&
		       (slopeAt(middle, step * 1.2f).y < 0.84f + spot * 0.12f || high + spot * 0.2f > 1.12f - plan.rough * 0.25f);
	};
	// Leaves out a face that lies wholly deeper than 22% of the height. Corners are not shared
	// between faces, so colours and normals can break at an edge.
	auto add = [&](Vec3 a, Vec3 b, Vec3 c) {
		float lowest = -plan.height * 0.22f;
		if(a.y < lowest && b.y < lowest && c.y < lowest)
			return;
		Vec3 face = Normalise(glm::cross(b - a, c - a)), middle = (a + b + c) / 3.f;
		bool bare = isBare(middle);
		float grain = Noise(Vec2(middle.x, middle.z) / step, plan.seed + 70);
		Color rock = Darker(Mix(kRock, kPale, Clamp01(0.45f + grain * 0.6f)), 0.97f + 0.1f * grain);
		for(const Vec3 &corner : {a, b, c}) {
			Vec3 normal = Normalise(Lerp(slopeAt(corner, step * 0.6f), face, bare ? 0.8f : 0.3f));
			ground.triangles.push_back(uint32_t(ground.vertices.size()));
			ground.vertices.push_back({corner, normal, bare ? rock : greenOf(corner), {}});
		}
	};
	for(const auto &[a, b, c] : grid.faces)
		add(grid.corners[a], grid.corners[b], grid.corners[c]);
	return ground;
}

Shape Island::Build() const
{
	const IslandPlan &plan = m_Plan;
	ShapeBuilder builder;
	float size = std::min(plan.length, plan.width);
	// Crowns stand close together in woods, and here and there alone on the grass.
	int wanted = int(plan.trees * 1700);
	float crown = std::clamp(size * 0.014f, 0.5f, 1.3f);
	// wanted counts tries, 850 at trees 0.5. A place depends on i and the seed alone, so a refused
	// tree does not move the others.
	for(int i = 0; i < wanted; i++) {
		Vec2 place{(Hash(i, 1, plan.seed) - 0.5f) * plan.width, (Hash(i, 2, plan.seed) - 0.5f) * plan.length};
		float high = HeightAt(place) / plan.height;
		float slope = std::abs(HeightAt(place + Vec2(crown, 0)) - HeightAt(place)) +
		              std::abs(HeightAt(place + Vec2(0, crown)) - HeightAt(place));
		float wood = Noise(place * (9 / plan.length), plan.seed + 50, 3) + (plan.trees - 0.5f) * 0.5f;
		// Outside the woods, one try in nine may still stand.
		if(high < (plan.inland ? 0.02f : 0.085f) || high > 0.85f || slope > crown * 1.5f || (wood < -0.1f && i % 9))
			continue;
		// The ground between two corners of its mesh may lie lower than the field.
		float foot = plan.height * high, step = plan.length / float(plan.cells) * 0.5f;
		for(Vec2 aside : {Vec2(step, 0), Vec2(-step, 0), Vec2(0, step), Vec2(0, -step)})
			foot = std::min(foot, HeightAt(place + aside));
		builder.Place = glm::translate(Mat4(1), Vec3(place.x, foot - crown * 0.1f, place.y));
		BuildTree(builder, crown * (0.8f + 0.6f * Hash(i, 3, plan.seed)), unsigned(i) + plan.seed);
	}
	// Rocks lie off the steep shores.
	for(int i = 0; i < (plan.inland ? 0 : 70); i++) {
		float angle = Hash(i, 4, plan.seed) * kFullTurn;
		// Comes to 0.72 to 0.92 of the half size, around the 0.84 at which HeightAt puts the
		// unshifted coast.
		Vec2 place = Vec2(std::sin(angle) * plan.width, std::cos(angle) * plan.length) * (0.36f + 0.1f * Hash(i, 5, plan.seed));
		float high = HeightAt(place) / plan.height;
		if(high < -0.1f || high > 0.05f)
			continue;
		builder.Place = glm::translate(Mat4(1), Vec3(place.x, plan.height * high - size * 0.004f, place.y));
		// The product of two random values makes large rocks rare.
		BuildRock(builder, size * (0.004f + 0.014f * Hash(i, 6, plan.seed) * Hash(i, 8, plan.seed)), unsigned(i) + plan.seed);
	}
	Shape island = BuildGround();
	island.Append(builder.Get());
	return island;
}

Outline Island::Coast() const
{
	Grid grid = MakeGrid();
	// A shore that ran off the grid would find no next face; sinking the border makes it close.
	for(int i = 0; i < int(grid.corners.size()); i++) {
		const int row = i / (grid.columns + 1), column = i % (grid.columns + 1);
		if(row == 0 || column == 0 || row == grid.rows || column == grid.columns) // where the ground ends, so does the land
			grid.corners[size_t(i)].y = std::min(grid.corners[size_t(i)].y, -0.01f);
	}
	// Through a face that lies partly under water the shore runs in at one edge and out at another, to the next face.
	using Edge = std::pair<uint32_t, uint32_t>;
	std::map<Edge, Edge> shores;
	auto isLand = [&](uint32_t corner) { return grid.corners[corner].y >= 0; };
	for(const auto &face : grid.faces) {
		// Edges are stored as ordered pairs, so both faces name one alike: what is out for one is
		// in for the next. A face wholly on land or under water leaves both at 0, 0 and is
		// skipped.
		Edge in, out;
		for(size_t i = 0; i < 3; i++)
			if(const uint32_t from = face[i], to = face[(i + 1) % 3]; isLand(from) != isLand(to))
				(isLand(from) ? in : out) = std::minmax(from, to);
		if(in != out)
			shores[in] = out;
	}
	Outline coast;
	float longest = 0;
	while(!shores.empty()) {
		Outline shore;
		float length = 0;
		// Each link is taken out as it is followed, so the walk ends when the shore comes back to
		// its start.
		for(auto at = shores.begin(); at != shores.end(); at = shores.find(shores.extract(at).mapped())) {
			const Vec3 a = grid.corners[at->first.first], b = grid.corners[at->first.second];
			// The place where the height is 0: from 3 to -1 that is 3 / 4 of the way. One end is
			// below 0 and the other is not, so the divisor cannot be 0.
			const Vec3 point = Lerp(a, b, a.y / (a.y - b.y));
			shore.push_back({point.x, point.z});
			length += shore.size() > 1 ? glm::distance(shore.back(), shore[shore.size() - 2]) : 0;
		}
		// The longest line wins, not the largest area. With no land the outline stays empty.
		if(length > longest) {
			longest = length;
			coast = std::move(shore);
		}
	}
	return Simplify(std::move(coast), grid.step * 0.5f);
}

void BuildTree(ShapeBuilder &builder, float height, unsigned seed)
{
	float tint = 0.8f + 0.35f * Hash(int(seed), 7, 3);
	bool fir = Hash(int(seed), 9, 5) < 0.25f;
	Color leaves = fir ? Color{0.15f * tint, 0.27f * tint, 0.16f * tint, 0} : Color{0.23f * tint, 0.36f * tint, 0.14f * tint, 0};
	size_t mark = builder.Mark();
	builder.Colour = leaves;
	if(fir)
		builder.Cylinder({0, 0, 0}, height * 0.36f, height * 1.25f, 5, height * 0.01f);
	else {
		// The lower part widens by 1.35, and 0.8 * 1.35 = 1.08 is the foot of the upper one: these
		// numbers must change together.
		builder.Prism(EllipseOutline(height * 0.8f, height * 0.8f, 5), 0, height * 0.45f, {{1.35f, 1.35f}, {0, 0}}, true, false);
		builder.Prism(EllipseOutline(height * 1.08f, height * 1.08f, 5), height * 0.45f, height, {{0.4f, 0.4f}, {0, 0}}, true);
	}
	// The light falls from above: dark feet join single crowns to a wood.
	Mat4 back = glm::inverse(builder.Place);
	for(size_t i = mark; i < builder.Mark(); i++) {
		// Vertices already stand in their place, so back returns them to the tree's own space.
		// Light runs from 0.6 at the foot to 1.1 at height.
		float light = 0.6f + 0.5f * Clamp01((back * Vec4(builder.Get().vertices[i].position, 1)).y / height);
		builder.Repaint(i, {leaves.r * light, leaves.g * light, leaves.b * light, 0});
	}
}

void BuildRock(ShapeBuilder &builder, float size, unsigned seed)
{
	float tint = 0.85f + 0.3f * Hash(int(seed), 1, 9);
	builder.Colour = {kRock.r * tint, kRock.g * tint, kRock.b * tint, 0};
	Outline outline;
	constexpr int kCorners = 7;
	for(int i = 0; i < kCorners; i++) {
		float angle = kFullTurn * float(i) / kCorners, reach = size * (0.6f + 0.5f * Hash(int(seed), i, 2));
		outline.push_back({std::sin(angle) * reach, std::cos(angle) * reach});
	}
	float lean = size * (Hash(int(seed), 3, 3) - 0.5f);
	builder.Prism(outline, -size * 0.4f, size * 0.45f, {{0.82f, 0.82f}, {lean * 0.3f, 0}});
	// Repeats the narrowing and shift of the prism below, so that the upper one fits on its top.
	for(Vec2 &corner : outline)
		corner = corner * 0.82f + Vec2(lean * 0.3f, 0);
	builder.Prism(outline, size * 0.45f, size * (0.7f + 0.5f * Hash(int(seed), 4, 4)), {{0.4f, 0.45f}, {lean * 0.5f, 0}});
}

} // namespace engine
