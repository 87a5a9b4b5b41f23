/*
 * Darkens a shape's vertex colours where the cover rises above them. The cover's upward faces are
 * drawn into a grid of heights, which is then sampled around each vertex to find how much stands
 * over it. Colours are multiplied in place, so a second call works on the result of the first.
 */
#include "engine/models/shade.h"

namespace engine {
namespace {

constexpr float kCell = 1;          // metres
constexpr float kLeastRoof = 0.8f;  // square metres: masts, yards and barrels take no light away
constexpr float kDarkest = 0.5f;
// So low that an empty cell adds no shade after the clamp in Hidden.
constexpr float kNothing = -1000;

// The highest roof over each cell.
class HeightMap {
public:
	explicit HeightMap(const Shape &shape)
	{
		Vec3 max;
		shape.GetBounds(m_Min, max);
		m_Width = int((max.x - m_Min.x) / kCell) + 1;
		m_Length = int((max.z - m_Min.z) / kCell) + 1;
		m_Heights.assign(size_t(m_Width * m_Length), kNothing);
		for(size_t i = 0; i + 2 < shape.triangles.size(); i += 3)
			AddRoof(shape.vertices[shape.triangles[i]].position, shape.vertices[shape.triangles[i + 1]].position,
			        shape.vertices[shape.triangles[i + 2]].position);
	}

	float At(float x, float z) const
	{
		// Casting cuts towards zero and would put -0.5 into cell 0; adding 1 first gives -1, which
		// is outside.
		const int column = int((x - m_Min.x) / kCell + 1) - 1, row = int((z - m_Min.z) / kCell + 1) - 1;
		const bool isInside = column >= 0 && row >= 0 && column < m_Width && row < m_Length;
		return isInside ? m_Heights[size_t(row * m_Width + column)] : kNothing;
	}

private:
	void AddRoof(Vec3 a, Vec3 b, Vec3 c)
	{
		const float area = (b.z - a.z) * (c.x - a.x) - (b.x - a.x) * (c.z - a.z); // twice; above 0 when it faces up
		// Faces that look down have a negative area and drop out here too.
		if(area < kLeastRoof)
			return;
		const Vec3 low = (glm::min(a, glm::min(b, c)) - m_Min) / kCell, high = (glm::max(a, glm::max(b, c)) - m_Min) / kCell;
		for(int row = int(low.z); row <= int(high.z); row++)
			for(int column = int(low.x); column <= int(high.x); column++) {
				const float x = m_Min.x + (float(column) + 0.5f) * kCell - a.x, z = m_Min.z + (float(row) + 0.5f) * kCell - a.z;
				// The shares of b and c at the cell's centre; it lies inside when neither is
				// negative and their sum is at most 1.
				const float toB = (z * (c.x - a.x) - x * (c.z - a.z)) / area, toC = ((b.z - a.z) * x - (b.x - a.x) * z) / area;
				float &height = m_Heights[size_t(row * m_Width + column)];
				if(toB >= 0 && toC >= 0 && toB + toC <= 1)
					height = std::max(height, a.y + (b.y - a.y) * toB + (c.y - a.y) * toC);
			}
	}

	Vec3 m_Min;
	int m_Width = 0, m_Length = 0;
	std::vector<float> m_Heights;
};

// 0 under the open sky, 1 in a shaft.
float Hidden(const HeightMap &roofs, const ShapeVertex &vertex)
{
	constexpr float kAround[][2] = {{0, 0}, {1.5f, 0}, {-1.5f, 0}, {0, 2}, {0, -2}, {2.5f, 3.5f}, {-2.5f, 3.5f}, {2.5f, -3.5f}, {-2.5f, -3.5f}};
	// Starting off the surface keeps a wall from being shaded by the roof it carries.
	const Vec3 from = vertex.position + vertex.normal * (kCell * 0.9f);
	float sum = 0;
	// A roof 1 metre higher adds 0.45, and from about 2.2 metres a sample counts in full.
	for(const auto &[x, z] : kAround)
		sum += std::clamp((roofs.At(from.x + x, from.z + z) - from.y) * 0.45f, 0.f, 1.f);
	return sum / float(std::size(kAround));
}

} // namespace

void BakeShade(Shape &shape, const Shape &cover)
{
	const HeightMap roofs(cover);
	// Under open sky the light is 1.14, half hidden about 0.77, and from about 0.87 hidden it
	// stays at 0.5. Alpha is glow and is not shaded.
	for(ShapeVertex &vertex : shape.vertices) {
		// What is open to the sky is bleached a little, so that the whole is no darker than before.
		const float light = Lerp(1.14f, kDarkest, std::min(Hidden(roofs, vertex) * 1.15f, 1.f));
		Color &colour = vertex.colour;
		colour = {std::min(colour.r * light, 1.f), std::min(colour.g * light, 1.f), std::min(colour.b * light, 1.f), colour.a};
	}
}

} // namespace engine
