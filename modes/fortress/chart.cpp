/*
 * Paints a board pixel by pixel into a texture. PaintChart builds a ChartPainter, whose Survey
 * sums the influence of land cells at the knots of a net, turns the sums into coast and height,
 * then takes light and steepness from the heights; each pass needs the one before it finished.
 * After that nothing changes: ColourAt reads the survey, mixes water and land by distance from the
 * coast, and lays the grid over them, while pixels of the border skip all this.
 */
#include "modes/fortress/chart.h"

#include "engine/draw/device.h"
#include "engine/draw/mesh.h"
#include "engine/models/island.h"

namespace Hexmarch {
namespace {

constexpr Vec3 Rgb(uint32_t code) { return Vec3(code >> 16, code >> 8 & 255, code & 255) / 255.f; }

constexpr float kMargin = 5.5f, kBorder = 0.9f, kGraduation = 2.5f;
constexpr float kCoast = 2.45f;  // from the middle of a lone land cell
constexpr float kMerging = 0.7f; // how softly neighbouring land cells run together
constexpr float kLandReach = 13; // beyond it land shapes nothing
constexpr float kSurveyStep = 0.25f, kContourStep = 0.42f, kBeach = 0.38f, kLine = 0.055f;
// A unit vector, so that the product with it in ShadeLand is the slope along this direction.
constexpr Vec2 kLight{-0.6f, 0.8f};

struct Band {
	float depth; // where it ends, as a distance from the coast
	Vec3 colour;
};
// From deep to shallow: Water relies on this order to stop early.
constexpr Band kShallows[] = {{5.2f, Rgb(0x225d86)}, {2.6f, Rgb(0x2b7299)}, {1.1f, Rgb(0x3b8fae)}, {0.4f, Rgb(0x5db3bf)}};
constexpr Vec3 kDeep = Rgb(0x1c4f78), kSurf = Rgb(0xdff3f2), kSand = Rgb(0xe2cf9b), kInk = Rgb(0x14283c), kPaper = Rgb(0xcdbf98);
constexpr Vec3 kMeadow = Rgb(0x97ab68), kForest = Rgb(0x63834e), kCrag = Rgb(0xb9b08a);

// What is known of a place.
struct Sounding {
	float offshore; // below 0 on land
	float height, light, steepness;
};

// The land is worked out on a coarse net, and read between its knots for each pixel.
class Survey {
public:
	// The two extra knots on each axis let At read the next column and row even at the far edge:
	// an area 10 wide has places from 0 to 40 and knots from 0 to 41.
	explicit Survey(const BoardPlan &plan)
	    : m_Area(ChartArea(plan)), m_Size(glm::ivec2(m_Area.Size() / kSurveyStep) + 2),
	      m_Knots(size_t(m_Size.x * m_Size.y), Vec4(0))
	{
		// What touches the board's edge goes on into the margin.
		const glm::ivec2 last = plan.Size() - 1;
		// Cells up to two steps outside take the mark of the nearest cell on the board: land at
		// {0, 3} also adds land at {-1, 3} and {-2, 3}.
		for(int row = -2; row <= last.y + 2; row++)
			for(int column = -2; column <= last.x + 2; column++)
				if(plan.IsLand(plan.MarkAt(glm::clamp({column, row}, {0, 0}, last))))
					AddLand(PlaceOfCell({column, row}));
		ShapeLand();
		ShadeLand();
	}

	// Blends the four knots around the point. The point must lie within the chart's area, as the
	// indices are not checked.
	Sounding At(Vec2 point) const
	{
		const Vec2 place = (point - m_Area.Min()) / kSurveyStep, part = glm::fract(place);
		const Vec4 *low = &m_Knots[size_t(int(place.y) * m_Size.x + int(place.x))], *high = low + m_Size.x;
		const Vec4 mean = glm::mix(glm::mix(low[0], low[1], part.x), glm::mix(high[0], high[1], part.x), part.y);
		return {mean.x, mean.y, mean.z, mean.w};
	}

private:
	Vec4 &Knot(int x, int y) { return m_Knots[size_t(y * m_Size.x + x)]; }
	Vec2 PointOf(int x, int y) const { return m_Area.Min() + Vec2(x, y) * kSurveyStep; }

	// Sums up how near land is, and how much of it lies around.
	void AddLand(Vec2 centre)
	{
		const glm::ivec2 from = glm::max(glm::ivec2((centre - kLandReach - m_Area.Min()) / kSurveyStep), 0);
		const glm::ivec2 to = glm::min(glm::ivec2((centre + kLandReach - m_Area.Min()) / kSurveyStep), m_Size);
		for(int y = from.y; y < to.y; y++)
			for(int x = from.x; x < to.x; x++) {
				const float distance = glm::distance(PointOf(x, y), centre);
				// This sum is a soft minimum. The logarithm in ShapeLand gives back the plain
				// distance for one cell, while two cells equally far count as 0.7 * ln 2, about
				// 0.49, nearer, which fills the gap between them.
				Knot(x, y).x += std::exp(-distance / kMerging);
				Knot(x, y).y += std::exp(-distance * distance / 20);
			}
	}

	void ShapeLand()
	{
		for(int y = 0; y < m_Size.y; y++)
			for(int x = 0; x < m_Size.x; x++) {
				const Vec2 point = PointOf(x, y);
				Vec4 &knot = Knot(x, y);
				// Where no land was summed, the floor keeps the logarithm finite, at about 19, and
				// the cap brings that down to 13.
				const float distance = std::min(-kMerging * std::log(std::max(knot.x, 1e-12f)), kLandReach);
				const float offshore = distance - kCoast + 0.75f * Noise(point * 0.42f, 3, 3);
				const float inland = std::max(knot.y - 0.75f, 0.f);
				// Has to come before the next line, which takes the new x and overwrites the sum
				// in y.
				knot.x = offshore - 2 * std::max(knot.y - 2.3f, 0.f); // no ponds between three land cells
				knot.y = knot.x < 0 ? Clamp01(-knot.x) * inland * (1.25f - 1.5f * std::abs(Noise(point * 0.24f, 9, 3))) : 0;
			}
	}

	void ShadeLand()
	{
		// The outermost knots lack a neighbour on one side and keep light and steepness 0. The
		// pass writes z and w alone, so the heights it reads from neighbours stay intact.
		for(int y = 1; y + 1 < m_Size.y; y++)
			for(int x = 1; x + 1 < m_Size.x; x++) {
				const Vec2 rise =
				        Vec2(Knot(x + 1, y).y - Knot(x - 1, y).y, Knot(x, y + 1).y - Knot(x, y - 1).y) / (2 * kSurveyStep);
				Knot(x, y).z = std::clamp(-0.2f * glm::dot(rise, kLight), -0.3f, 0.22f);
				Knot(x, y).w = glm::length(rise);
			}
	}

	Rect m_Area;
	glm::ivec2 m_Size;
	std::vector<Vec4> m_Knots; // a sounding each
};

class ChartPainter {
public:
	ChartPainter(const BoardPlan &plan, float pixelsPerUnit)
	    : m_Survey(plan), m_Area(ChartArea(plan)), m_Cells(plan.Size()), m_Sharpness(pixelsPerUnit)
	{}

	Vec3 ColourAt(Vec2 point) const
	{
		const Vec2 inset = glm::min(point - m_Area.Min(), m_Area.Max() - point);
		if(std::min(inset.x, inset.y) < kBorder)
			return Border(std::min(inset.x, inset.y), inset.x < inset.y ? point.y : point.x);
		const Sounding place = m_Survey.At(point);
		// The share of the pixel that is land. With 20 pixels to a unit, a place on the coast
		// counts half, and one 0.025 inside it counts fully.
		const float land = Below(place.offshore, 0);
		const Vec3 ground = land <= 0 ? Water(place) : glm::mix(Water(place), Land(place), land);
		return WithGrid(ground, point);
	}

private:
	// How much of a pixel lies below a limit, or on a line there. Both count in lengths of the map.
	float Below(float value, float limit) const { return Clamp01((limit - value) * m_Sharpness + 0.5f); }
	float On(float value, float line) const { return Below(std::abs(value - line), kLine); }

	Vec3 Water(const Sounding &place) const
	{
		Vec3 colour = kDeep;
		for(const Band &band : kShallows) {
			// The 0.2 leaves room for the band's line and soft edge. At 3 offshore the first band
			// is applied, and the second ends the walk, as 3 > 2.8.
			if(place.offshore > band.depth + 0.2f)
				return colour;
			colour = glm::mix(colour, band.colour, Below(place.offshore, band.depth));
			colour = glm::mix(colour, kSurf, 0.13f * On(place.offshore, band.depth));
		}
		return glm::mix(colour, kSurf, 0.8f * Below(place.offshore, 2 * kLine));
	}

	Vec3 Land(const Sounding &place) const
	{
		Vec3 colour = glm::mix(glm::mix(kMeadow, kForest, Clamp01(place.height / 1.1f)), kCrag,
		                       0.7f * Clamp01(place.height / 1.6f - 1.1f));
		// Contours run midway between multiples of the step, at heights 0.21, 0.63 and so on, so
		// none falls on the shore at height 0.
		const float toContour = (glm::fract(place.height / kContourStep) - 0.5f) * kContourStep;
		// Dividing by the steepness turns a difference in height into a distance on the map, so a
		// contour keeps its width on steep ground; the floor avoids a division by zero on flat
		// ground.
		colour *= 1 + place.light - 0.12f * On(toContour / std::max(place.steepness, 0.05f), 0);
		return glm::mix(kSand, colour, Below(place.offshore, -kBeach));
	}

	// Beside the cells the chart lies as dark as waters that nobody has seen.
	Vec3 WithGrid(Vec3 colour, Vec2 point) const
	{
		const int left = int(std::floor(point.x / kCellPitch.x));
		// Stays at -1 when neither column is on the board, which reads as beside the cells.
		float toEdge = -1;
		for(int column = std::max(left, 0); column <= std::min(left + 1, m_Cells.x - 1); column++) {
			// Rows count downwards and odd columns stand half a cell higher, hence the minus and
			// the half.
			const int row =
			        std::clamp(int(std::floor(0.5f * float(column & 1) - point.y / kCellPitch.y + 0.5f)), 0, m_Cells.y - 1);
			const Vec2 away = glm::abs(point - PlaceOfCell({column, row}));
			// The distance to the nearest side of a flat-topped hexagon, positive inside. The
			// larger value belongs to the cell that holds the point.
			toEdge = std::max(toEdge, kCellPitch.y / 2 - std::max(away.y, 0.866f * away.x + 0.5f * away.y));
		}
		colour = glm::mix(colour, kSurf, 0.2f * On(toEdge, 0));
		return glm::mix(colour, Vec3(kFog.r, kFog.g, kFog.b), kFogUnknown * Below(toEdge, -kLine));
	}

	// Light and dark by turns, between two rules.
	static Vec3 Border(float inset, float along)
	{
		const bool isScale = std::abs(inset - kBorder / 2) < kBorder / 5;
		const bool isRule = inset < kBorder / 8 || inset > kBorder * 7 / 8;
		// Rounding down keeps the turns even across 0: -1 falls in stretch -1 and is dark, where
		// cutting it to 0 would join it to the light stretch beside it.
		return isRule || (isScale && int(std::floor(along / kGraduation)) % 2 == 0) ? kPaper : kInk;
	}

	Survey m_Survey;
	Rect m_Area;
	glm::ivec2 m_Cells;
	float m_Sharpness;
};

} // namespace

Rect ChartArea(const BoardPlan &plan)
{
	const Vec2 last(plan.Size() - 1), span = kCellPitch * (last + Vec2(0, 0.5f));
	return {-kMargin, -kCellPitch.y * last.y - kMargin, span.x + 2 * kMargin, span.y + 2 * kMargin};
}

Ref<Texture> PaintChart(const BoardPlan &plan, float pixelsPerUnit)
{
	if(!Device::Get())
		return nullptr;
	const Rect area = ChartArea(plan);
	const glm::ivec2 size(area.Size() * pixelsPerUnit);
	const ChartPainter painter(plan, pixelsPerUnit);
	std::vector<uint32_t> pixels;
	pixels.reserve(size_t(size.x * size.y));
	for(int y = 0; y < size.y; y++)
		for(int x = 0; x < size.x; x++) {
			// The size was cut to whole pixels, so centres are scaled by it and not by
			// pixelsPerUnit; they still span the whole area.
			const Vec3 colour = painter.ColourAt(area.Min() + (Vec2(x, y) + 0.5f) / Vec2(size) * area.Size());
			pixels.push_back(PackColor({colour.x, colour.y, colour.z, 1}));
		}
	return std::make_shared<Texture>(size.x, size.y, pixels.data(), TextureSetup());
}

} // namespace Hexmarch
