#pragma once
// Triangles with a paint of their own: one vertex format serves everything in the world,
// so that whatever shares a material can be drawn together. Models are mostly painted by
// vertex colour and need no picture.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/record.h"
#include "engine/draw/bounds.h"

namespace engine {

class Geometry;

// Four bytes, red first.
uint32_t PackColor(Color color);
inline uint32_t MultiplyPacked(uint32_t a, uint32_t b)
{
	if(a == 0xffffffff || b == 0xffffffff)
		return a & b;
	uint32_t result = 0;
	for(int shift = 0; shift < 32; shift += 8)
		result |= ((a >> shift & 255) * (b >> shift & 255) + 127) / 255 << shift;
	return result;
}

struct Vertex {
	Vec3 position{0};
	Vec3 normal{0, 1, 0};
	Vec2 uv{0};
	uint32_t color = 0xffffffff;
};

class Mesh {
public:
	Mesh();
	~Mesh();
	std::string name;
	std::vector<Vertex> vertices;
	std::vector<uint32_t> triangles; // three indices each, clockwise seen from the front

	// To be called after writing to either: bounds follow, and the next draw takes it over.
	void Changed();
	// Smooth normals over shared vertices.
	void RecalculateNormals();
	const Bounds &GetBounds() const { return m_Bounds; }
	// Adds another mesh at a place, painted over with a tint. Call Changed() after the last.
	void Append(const Mesh &other, const Mat4 &place = Mat4(1), Color tint = {});

	// A simpler stand-in, drawn while the mesh covers less than this part of the height of a
	// picture with 720 lines (times the level-of-detail bias). It may have one in its turn.
	Ref<Mesh> coarser;
	float coarserBelow = 0;

	// What shows the mesh well enough when it is this long on screen: itself, or a simplified one made on first use.
	static const Ref<Mesh> &ForPixels(const Ref<Mesh> &mesh, float pixels);

	// Shapes of size 1 around the origin; also found under these names in scene files.
	static Ref<Mesh> Find(std::string_view name); // "Quad", "Plane", "Box", "Sphere", "Cylinder", and the endless "Sea"

private:
	friend class DrawList;
	bool HasSettled() const; // it is not one that is written all the time

	Bounds m_Bounds;
	std::unique_ptr<Geometry> m_Geometry;
	bool m_Stale = true;
	int m_ChangedIn = 0; // which frame
	Ref<Mesh> m_Simple[3];
};

} // namespace engine
