// Stand-ins for meshes that are small on screen: corners that would fall into the same pixel
// or two are drawn as one, and the triangles that lose their area go.

#include <unordered_map>

#include "engine/draw/mesh.h"

namespace engine {

namespace {

// The side of a box that a normal looks out of, 0..5.
uint64_t SideOf(Vec3 normal)
{
	Vec3 size = glm::abs(normal);
	int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
	return uint64_t(axis * 2 + (normal[axis] > 0));
}

// How much of the mesh each corner stands for.
std::vector<float> AreaOfCorners(const Mesh &mesh)
{
	std::vector<float> areas(mesh.vertices.size(), 1e-12f); // those of lines stand for something too
	for(size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
		const uint32_t *triangle = &mesh.triangles[i];
		Vec3 a = mesh.vertices[triangle[0]].position, b = mesh.vertices[triangle[1]].position,
		     c = mesh.vertices[triangle[2]].position;
		for(size_t corner = 0; corner < 3; corner++)
			areas[triangle[corner]] += glm::length(glm::cross(b - a, c - a));
	}
	return areas;
}

// Corners of one cell share their place, so that no gaps open, but keep a normal and a paint
// for each side they look to: those of what covers most, such as the planks beside a deck's edge.
class Merger {
public:
	Merger(const Mesh &mesh, int cells)
	    : m_Origin(mesh.GetBounds().Min()), m_Scale(float(cells) / (2 * mesh.GetBounds().Radius()))
	{
		const std::vector<float> areas = AreaOfCorners(mesh);
		for(size_t i = 0; i < mesh.vertices.size(); i++)
			m_Corners.push_back(Take(mesh.vertices[i], areas[i]));
		for(Corner &corner : m_Merged)
			Finish(corner);
	}
	void Fill(const Mesh &mesh, Mesh &simple)
	{
		// Only corners that a triangle still uses are kept, each once.
		std::vector<uint32_t> kept(m_Merged.size() + mesh.vertices.size(), kUnused);
		auto add = [&](size_t number, const Vertex &vertex) {
			if(kept[number] == kUnused) {
				kept[number] = uint32_t(simple.vertices.size());
				simple.vertices.push_back(vertex);
			}
			simple.triangles.push_back(kept[number]);
		};
		for(size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
			const uint32_t *triangle = &mesh.triangles[i];
			uint32_t a = m_Corners[triangle[0]], b = m_Corners[triangle[1]], c = m_Corners[triangle[2]];
			uint32_t cellA = m_Merged[a].cell, cellB = m_Merged[b].cell, cellC = m_Merged[c].cell;
			if(cellA != cellB && cellB != cellC && cellC != cellA) {
				if(IsNew(cellA, cellB, cellC))
					for(uint32_t corner : {a, b, c})
						add(corner, m_Merged[corner].vertex);
			} else if(IsLong(mesh, triangle)) {
				for(uint32_t corner : {triangle[0], triangle[1], triangle[2]})
					add(m_Merged.size() + corner, mesh.vertices[corner]);
			}
		}
		simple.Changed();
	}

private:
	static constexpr uint32_t kUnused = ~0u;
	struct Cell {
		Vec3 sum{0};
		float area = 0;
	};
	struct Corner {
		uint32_t cell;
		Vec3 normal{0};
		Vec4 paint{0};
		float area = 0;
		Vertex vertex;
	};

	uint32_t Take(const Vertex &vertex, float area)
	{
		glm::uvec3 place((vertex.position - m_Origin) * m_Scale + 0.5f);
		// What lies apart on a picture is told apart by it, or moved apart by a shader.
		glm::ivec2 spot(glm::floor(vertex.uv * 4.f));
		uint64_t key = place.x | place.y << 8 | place.z << 16 | uint64_t(spot.x & 0xfff) << 24 | uint64_t(spot.y & 0xfff) << 36;
		uint32_t cell = m_CellNumbers.try_emplace(key, uint32_t(m_Cells.size())).first->second;
		if(cell == m_Cells.size())
			m_Cells.emplace_back();
		m_Cells[cell].sum += vertex.position * area;
		m_Cells[cell].area += area;
		uint32_t number = m_Numbers.try_emplace(key | (SideOf(vertex.normal) + 1) << 48, uint32_t(m_Merged.size())).first->second;
		if(number == m_Merged.size())
			m_Merged.push_back({cell, {}, {}, 0, vertex});
		Corner &corner = m_Merged[number];
		corner.normal += vertex.normal * area;
		for(int part = 0; part < 4; part++)
			corner.paint[part] += float(vertex.color >> part * 8 & 255) / 255.f * area;
		corner.area += area;
		return number;
	}

	void Finish(Corner &corner) const
	{
		const Cell &cell = m_Cells[corner.cell];
		Vec4 paint = corner.paint / corner.area;
		corner.vertex.position = cell.sum / cell.area;
		corner.vertex.normal = Normalise(corner.normal / corner.area);
		corner.vertex.color = PackColor({paint.x, paint.y, paint.z, paint.w});
	}

	// Masts and barrels are thinner than a cell, and still what a ship is known by.
	bool IsLong(const Mesh &mesh, const uint32_t *triangle) const
	{
		constexpr float kLong = 4; // cells
		Vec3 a = mesh.vertices[triangle[0]].position, b = mesh.vertices[triangle[1]].position,
		     c = mesh.vertices[triangle[2]].position;
		return std::max({glm::distance(a, b), glm::distance(b, c), glm::distance(c, a)}) * m_Scale > kLong;
	}

	// Small parts fold into many triangles on the same three places.
	bool IsNew(uint32_t a, uint32_t b, uint32_t c)
	{
		while(a > b || a > c) { // turned, not mirrored: the face on the other side is another triangle
			std::swap(a, b);
			std::swap(b, c);
		}
		return m_Known.try_emplace(uint64_t(a) << 42 ^ uint64_t(b) << 21 ^ c, 0).second;
	}

	Vec3 m_Origin;
	float m_Scale;
	std::unordered_map<uint64_t, uint32_t> m_CellNumbers, m_Numbers, m_Known;
	std::vector<Cell> m_Cells;
	std::vector<Corner> m_Merged;
	std::vector<uint32_t> m_Corners; // of the mesh, as numbers of merged ones
};

constexpr int kCells[] = {18, 45, 110}; // across the mesh

} // namespace

const Ref<Mesh> &Mesh::ForPixels(const Ref<Mesh> &mesh, float pixels)
{
	constexpr size_t kWorthIt = 200; // triangles
	constexpr float kPixelsPerCell = 1.6f;
	if(mesh->triangles.size() < kWorthIt * 3 || !mesh->HasSettled())
		return mesh;
	for(size_t level = 0; level < std::size(kCells); level++) {
		if(pixels > float(kCells[level]) * kPixelsPerCell)
			continue;
		Ref<Mesh> &simple = mesh->m_Simple[level];
		if(!simple) {
			simple = std::make_shared<Mesh>();
			Merger(*mesh, kCells[level]).Fill(*mesh, *simple);
		}
		return simple;
	}
	return mesh;
}

} // namespace engine
