#pragma once
// The solid shapes that every model of the game is made of, as plain triangles with a
// colour at each corner. There are no textures to load or fit: a model is data in a text
// file, and everything that shares a material is drawn together.

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/math.h"

namespace engine {

struct ShapeVertex {
	Vec3 position;
	Vec3 normal;
	Color colour; // alpha is no transparency: it tells how brightly the place glows at night, 0..1
	Vec2 uv{0};
};

// What a builder makes: corners in metres, triangles clockwise seen from outside.
struct Shape {
	std::vector<ShapeVertex> vertices;
	std::vector<uint32_t> triangles;

	bool IsEmpty() const { return triangles.empty(); }
	void Append(const Shape &other, const Mat4 &place = Mat4(1));
	void GetBounds(Vec3 &min, Vec3 &max) const;
};

// An outline in the horizontal plane (x, z), clockwise seen from above.
using Outline = std::vector<Vec2>;
Outline RectangleOutline(float width, float length);
Outline EllipseOutline(float width, float length, int corners);
// A rectangle whose ends are cut: by `front` and `back` metres, or rounded off in steps.
Outline HouseOutline(float width, float length, float front, float back, bool round);

// Cuts a simple polygon into triangles of corner numbers, whichever way it runs; the
// triangles are clockwise seen from above.
std::vector<uint32_t> Triangulate(std::span<const Vec2> corners);
// Leaves out corners that make little of its form: less than a square of that size. What didn't cross itself still doesn't.
Outline Simplify(Outline outline, float size);

class ShapeBuilder {
public:
	Color Colour{0.6f, 0.6f, 0.6f, 0};
	Mat4 Place{1}; // from the coordinates given to the world of the shape

	const Shape &Get() const { return m_Shape; }
	Shape Take(); // cut to its length, since models are kept

	void Add(const Shape &shape) { m_Shape.Append(shape, Place); }

	// --- Single faces, corners clockwise seen from outside.
	void Triangle(Vec3 a, Vec3 b, Vec3 c);
	void Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d);

	// --- Solids. They stand on y = base and close themselves at the top.
	void Box(Vec3 middleOfBase, Vec3 size);
	// The outline drawn up from base to top; the top may be smaller and shifted. Smooth
	// sides take rounded light, for cylinders and funnels.
	struct Taper {
		Vec2 scale{1, 1};
		Vec2 shift{0, 0};
	};
	void Prism(const Outline &outline, float base, float top, const Taper &taper, bool smooth = false, bool closed = true);
	void Prism(const Outline &outline, float base, float top) { Prism(outline, base, top, Taper()); }
	void Cylinder(Vec3 middleOfBase, float radius, float height, int sides = 12, float topRadius = -1);
	// A round bar between two points: barrels, masts, booms.
	void Bar(Vec3 from, Vec3 to, float radiusFrom, float radiusTo, int sides = 6, bool closed = true);
	void Dome(Vec3 middleOfBase, float radius, float height, int sides = 10);

	// A grid of points in rows of equal length as one smooth skin. With the first row's
	// direction to the right and the next row below, its outside faces the viewer.
	void Skin(std::span<const Vec3> points, int columns, bool flip = false);

	// Darkens what lies low in the shapes added since a mark, as if daylight were cut off there.
	// The heights are those of the finished shape, wherever the builder stands.
	size_t Mark() const { return m_Shape.vertices.size(); }
	void Shade(size_t since, float low, float high, float darkest);
	void Repaint(size_t vertex, Color colour) { m_Shape.vertices[vertex].colour = colour; }

private:
	uint32_t AddVertex(Vec3 position, Vec3 normal);

	Shape m_Shape;
};

} // namespace engine
