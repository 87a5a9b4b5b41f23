/*
 * Builds triangle shapes from outlines, grids of points and single faces. The outline functions
 * give clockwise corners in (x, z), which Prism draws upward; Box, Cylinder and Bar are prisms
 * made while Place is moved for one call, and Dome hands a grid to Skin. These faces get their
 * corners from AddVertex, which applies the current Place and Colour, so both must be set
 * beforehand. Triangles are indices into one growing vertex list, so whoever adds corners first
 * notes where they begin.
 */
#include "engine/models/shape.h"

#include <glm/gtc/matrix_transform.hpp>

namespace engine {

namespace {

// Twice the signed area between two vectors, negative when b lies clockwise of a. The tests for
// turning and containment below rest on that sign.
float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// Clockwise corners with the point inside or on the edge.
bool Contains(Vec2 a, Vec2 b, Vec2 c, Vec2 point)
{
	return Cross(b - a, point - a) <= 0 && Cross(c - b, point - b) <= 0 && Cross(a - c, point - c) <= 0;
}

bool IsEar(std::span<const Vec2> corners, const std::vector<uint32_t> &left, size_t at)
{
	size_t count = left.size();
	uint32_t a = left[(at + count - 1) % count], b = left[at], c = left[(at + 1) % count];
	// Straight and inward corners are no ears. A square's (-1, 1), (1, 1), (1, -1) gives 2 * -2 -
	// 0 * 2 = -4 and may be one.
	if(Cross(corners[b] - corners[a], corners[c] - corners[a]) >= 0)
		return false;
	for(uint32_t other : left)
		if(other != a && other != b && other != c && Contains(corners[a], corners[b], corners[c], corners[other]))
			return false;
	return true;
}

} // namespace

void Shape::Append(const Shape &other, const Mat4 &place)
{
	uint32_t first = uint32_t(vertices.size());
	// The inverse transpose keeps normals square to their faces under uneven scales; `place` must
	// be invertible.
	glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
	for(const ShapeVertex &vertex : other.vertices)
		vertices.push_back({Vec3(place * Vec4(vertex.position, 1)), Normalise(turn * vertex.normal), vertex.colour, vertex.uv});
	for(uint32_t corner : other.triangles)
		triangles.push_back(first + corner);
}

void Shape::GetBounds(Vec3 &min, Vec3 &max) const
{
	min = max = vertices.empty() ? kZero : vertices[0].position;
	for(const ShapeVertex &vertex : vertices) {
		min = glm::min(min, vertex.position);
		max = glm::max(max, vertex.position);
	}
}

// Each round cuts off one corner whose triangle holds no other, so n corners give n - 2 triangles
// and fewer than three give none. A clockwise square yields 3, 0, 1 and then 3, 1, 2.
std::vector<uint32_t> Triangulate(std::span<const Vec2> corners)
{
	std::vector<uint32_t> left, triangles;
	float area = 0;
	for(size_t i = 0; i < corners.size(); i++) {
		left.push_back(uint32_t(i));
		area += Cross(corners[i], corners[(i + 1) % corners.size()]);
	}
	// A positive sum means counterclockwise. Only the numbers are reversed, so they still refer to
	// the caller's corners.
	if(area > 0)
		std::reverse(left.begin(), left.end());
	while(left.size() >= 3) {
		size_t ear = 0;
		while(ear < left.size() && !IsEar(corners, left, ear))
			ear++;
		if(ear == left.size())
			ear = 0; // an outline that crosses itself: cut on and end
		size_t count = left.size();
		triangles.insert(triangles.end(), {left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]});
		left.erase(left.begin() + std::ptrdiff_t(ear));
	}
	return triangles;
}

// Each round drops the corner that makes the smallest triangle with its neighbours, then measures
// anew, since that changes the triangles beside it. The limit is an area: a size of 0.5 spares
// corners of 0.25 or more.
Outline Simplify(Outline outline, float size)
{
	while(outline.size() > 3) {
		const size_t count = outline.size();
		size_t least = count;
		float smallest = size * size;
		for(size_t i = 0; i < count; i++) {
			Vec2 a = outline[(i + count - 1) % count], b = outline[i], c = outline[(i + 1) % count];
			const float twice = Cross(b - a, c - a);
			if(std::abs(twice) / 2 >= smallest)
				continue;
			// Contains needs clockwise corners, and an inward corner gives them the other way
			// round.
			if(twice > 0)
				std::swap(a, c);
			// The new side would run past a corner that lies between it and the old ones.
			auto isBetween = [&](Vec2 other) { return other != a && other != b && other != c && Contains(a, b, c, other); };
			if(std::ranges::any_of(outline, isBetween))
				continue;
			smallest = std::abs(twice) / 2;
			least = i;
		}
		if(least == count)
			break;
		outline.erase(outline.begin() + std::ptrdiff_t(least));
	}
	return outline;
}

Outline RectangleOutline(float width, float length)
{
	float w = width / 2, l = length / 2;
	return {{-w, l}, {w, l}, {w, -l}, {-w, -l}};
}

Outline EllipseOutline(float width, float length, int corners)
{
	Outline outline;
	for(int i = 0; i < corners; i++) {
		// The half step lays a side, not a corner, across +z: four corners land at 45, 135, 225
		// and 315 degrees.
		float angle = kFullTurn * (float(i) + 0.5f) / float(corners);
		outline.push_back({std::sin(angle) * width / 2, std::cos(angle) * length / 2});
	}
	return outline;
}

Outline HouseOutline(float width, float length, float front, float back, bool round)
{
	float w = width / 2, l = length / 2;
	Outline outline;
	// Walks the starboard half of an end from its tip to the side, or back again.
	auto end = [&](float depth, float sign, bool fromSide) {
		if(depth <= 0.01f) {
			outline.push_back({fromSide ? w : -w, sign * l});
			outline.push_back({fromSide ? -w : w, sign * l});
			return;
		}
		int steps = round ? 6 : 3;
		for(int i = 0; i <= steps; i++) {
			float t = float(i) / float(steps) * 2 - 1; // -1 port .. 1 starboard
			// With width 4, length 10 and a front of 1, the cut form gives (-2, 4), (-0.9, 5),
			// (0.9, 5), (2, 4).
			float x = round ? std::sin(t * kFullTurn / 4) : (std::abs(t) < 0.5f ? t * 1.35f : t);
			float z = round ? std::cos(t * kFullTurn / 4) : (std::abs(t) < 0.5f ? 1.f : 0.f);
			outline.push_back({(fromSide ? -x : x) * w, sign * (l - depth * (1 - z))});
		}
	};
	// The front runs from -w to w and the back returns, which keeps the outline clockwise. Both
	// depths together must not exceed the length, or the ends overlap.
	end(front, 1, false);
	end(back, -1, true);
	return outline;
}

Shape ShapeBuilder::Take()
{
	m_Shape.vertices.shrink_to_fit();
	m_Shape.triangles.shrink_to_fit();
	return std::move(m_Shape);
}

uint32_t ShapeBuilder::AddVertex(Vec3 position, Vec3 normal)
{
	// The normal may have any length. It goes through Place itself, which keeps it true for turns
	// and even scales.
	m_Shape.vertices.push_back({Vec3(Place * Vec4(position, 1)), Normalise(glm::mat3(Place) * normal), Colour, {}});
	return uint32_t(m_Shape.vertices.size() - 1);
}

void ShapeBuilder::Triangle(Vec3 a, Vec3 b, Vec3 c)
{
	Vec3 normal = glm::cross(b - a, c - a);
	uint32_t first = AddVertex(a, normal);
	AddVertex(b, normal);
	AddVertex(c, normal);
	m_Shape.triangles.insert(m_Shape.triangles.end(), {first, first + 1, first + 2});
}

void ShapeBuilder::Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d)
{
	// The diagonals give a usable direction even when the corners are not quite in one plane or
	// two neighbours coincide.
	Vec3 normal = glm::cross(c - a, d - b);
	uint32_t first = AddVertex(a, normal);
	AddVertex(b, normal);
	AddVertex(c, normal);
	AddVertex(d, normal);
	m_Shape.triangles.insert(m_Shape.triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void ShapeBuilder::Box(Vec3 middleOfBase, Vec3 size)
{
	Mat4 before = Place;
	Place = glm::translate(Place, middleOfBase);
	Prism(RectangleOutline(size.x, size.z), 0, size.y);
	Place = before;
}

// The outline must run clockwise: Triangulate would still turn the top upward, but the sides would
// face inward. No face is made at `base`.
void ShapeBuilder::Prism(const Outline &outline, float base, float top, const Taper &taper, bool smooth, bool closed)
{
	size_t count = outline.size();
	auto low = [&](size_t i) { return Vec3(outline[i % count].x, base, outline[i % count].y); };
	auto high = [&](size_t i) {
		Vec2 corner = outline[i % count] * taper.scale + taper.shift;
		return Vec3(corner.x, top, corner.y);
	};
	if(!smooth) {
		for(size_t i = 0; i < count; i++)
			Quad(low(i + 1), high(i + 1), high(i), low(i));
	} else {
		uint32_t first = uint32_t(m_Shape.vertices.size());
		for(size_t i = 0; i < count; i++) {
			// Both neighbours set the direction, so the sides meeting here share one normal and
			// look round. Adding `count` keeps the index from falling below zero.
			Vec3 along = low(i + 1) - low(i + count - 1);
			Vec3 normal = glm::cross(high(i) - low(i), -along);
			AddVertex(low(i), normal);
			AddVertex(high(i), normal);
		}
		for(size_t i = 0; i < count; i++) {
			// Corner i owns vertices 2i (low) and 2i + 1 (high) after `first`. With 12 corners,
			// the last strip joins 22 and 23 to 0 and 1.
			uint32_t a = first + uint32_t(i) * 2, b = first + uint32_t((i + 1) % count) * 2;
			m_Shape.triangles.insert(m_Shape.triangles.end(), {b, b + 1, a + 1, b, a + 1, a});
		}
	}
	if(!closed)
		return;
	// The top has its own corners, pointing up, so its rim stays sharp. Their order matches the
	// numbers from Triangulate.
	uint32_t first = uint32_t(m_Shape.vertices.size());
	for(size_t i = 0; i < count; i++)
		AddVertex(high(i), kUp);
	for(uint32_t corner : Triangulate(outline))
		m_Shape.triangles.push_back(first + corner);
}

void ShapeBuilder::Cylinder(Vec3 middleOfBase, float radius, float height, int sides, float topRadius)
{
	Mat4 before = Place;
	Place = glm::translate(Place, middleOfBase);
	float scale = topRadius < 0 ? 1 : std::max(topRadius / radius, 0.001f);
	Prism(EllipseOutline(radius * 2, radius * 2, sides), 0, height, {{scale, scale}, {0, 0}}, true);
	Place = before;
}

void ShapeBuilder::Bar(Vec3 from, Vec3 to, float radiusFrom, float radiusTo, int sides, bool closed)
{
	float length = glm::length(to - from);
	if(length < 0.001f)
		return;
	Mat4 before = Place;
	// Turns the prism's upward axis onto the bar, starting at `from`; `closed` thus concerns only
	// the end at `to`.
	Place = glm::translate(Place, from) * glm::mat4_cast(FromToRotation(kUp, (to - from) / length));
	float scale = std::max(radiusTo / radiusFrom, 0.001f);
	Prism(EllipseOutline(radiusFrom * 2, radiusFrom * 2, sides), 0, length, {{scale, scale}, {0, 0}}, true, closed);
	Place = before;
}

void ShapeBuilder::Dome(Vec3 middleOfBase, float radius, float height, int sides)
{
	constexpr int kRings = 4;
	std::vector<Vec3> points;
	for(int ring = 0; ring <= kRings; ring++) {
		float rise = kFullTurn / 4 * float(ring) / kRings;
		// The last column repeats the first, as Skin does not join its edges. Ten sides give 5
		// rows of 11 points.
		for(int i = 0; i <= sides; i++) {
			float angle = kFullTurn * float(i) / float(sides);
			float r = std::max(std::cos(rise), 0.001f) * radius;
			points.push_back(middleOfBase + Vec3(std::sin(angle) * r, std::sin(rise) * height, std::cos(angle) * r));
		}
	}
	Skin(points, sides + 1);
}

void ShapeBuilder::Skin(std::span<const Vec3> points, int columns, bool flip)
{
	int rows = int(points.size()) / columns;
	auto at = [&](int row, int column) {
		return points[size_t(std::clamp(row, 0, rows - 1) * columns + std::clamp(column, 0, columns - 1))];
	};
	uint32_t first = uint32_t(m_Shape.vertices.size());
	for(int row = 0; row < rows; row++)
		for(int column = 0; column < columns; column++) {
			Vec3 along = at(row, column + 1) - at(row, column - 1);
			Vec3 down = at(row + 1, column) - at(row - 1, column);
			// Where a row has shrunk to a point its neighbour tells the direction.
			if(glm::dot(along, along) < 1e-6f)
				along = at(row + 1, column + 1) - at(row + 1, column - 1) + at(row - 1, column + 1) - at(row - 1, column - 1);
			Vec3 normal = glm::cross(along, down);
			AddVertex(at(row, column), flip ? -normal : normal);
		}
	auto corner = [&](int row, int column) { return first + uint32_t(row * columns + column); };
	for(int row = 0; row + 1 < rows; row++)
		for(int column = 0; column + 1 < columns; column++) {
			uint32_t a = corner(row, column), b = corner(row, column + 1), c = corner(row + 1, column + 1),
			         d = corner(row + 1, column);
			// Turns both triangles over to match the reversed normal.
			if(flip)
				std::swap(b, d);
			m_Shape.triangles.insert(m_Shape.triangles.end(), {a, b, c, a, c, d});
		}
}

void ShapeBuilder::Shade(size_t since, float low, float high, float darkest)
{
	for(size_t i = since; i < m_Shape.vertices.size(); i++) {
		ShapeVertex &vertex = m_Shape.vertices[i];
		// With low 0, high 4 and darkest 0.5, a corner at height 2 keeps 0.75 of its colour.
		// Repeated calls multiply.
		float light = Lerp(darkest, 1, InverseLerp(low, high, vertex.position.y));
		vertex.colour = {vertex.colour.r * light, vertex.colour.g * light, vertex.colour.b * light, vertex.colour.a};
	}
}

} // namespace engine
