/*
 * Fills sine and cosine tables for whole degrees, and finds where lines and circles meet on the
 * x-z plane. SetPoints clears the old answer before it writes the new one, so a method that builds
 * on another's points must copy them first. CrashPoint takes the crossings of two turning circles
 * and adds each ship's time and direction to them.
 */
#include "core/helpers/sea_maths.h"

using namespace engine;

namespace Orvendale {
namespace {

Vec2 OnPlane(Vec3 point) { return {point.x, point.z}; }

} // namespace

// --- Trigonometric

Trigonometric::Trigonometric()
{
	for(size_t degree = 0; degree < m_Sin.size(); degree++) {
		m_Sin[degree] = std::sin(float(degree) * kDegToRad);
		m_Cos[degree] = std::cos(float(degree) * kDegToRad);
	}
}

// The second remainder brings negative angles into the table: -90 becomes 270, and 360 becomes 0.
size_t Trigonometric::IndexOf(float degree) { return size_t((RoundToInt(degree) % 360 + 360) % 360); }

float Trigonometric::Tan(float degree) const
{
	// The cosine is almost 0 at 90 and 270, so the entries at 89 and 271 stand in: 120 gives about
	// 57.3, 200 about -57.3.
	size_t index = IndexOf(degree);
	if(index >= 90 && index <= 270)
		index = index < 180 ? 89 : 271;
	return m_Sin[index] / m_Cos[index];
}

// --- MathGeometry

void MathGeometry::SetPoints(std::initializer_list<Vec2> points)
{
	m_IntersectionCount = 0;
	m_IntersectionPoint = {};
	for(Vec2 point : points)
		m_IntersectionPoint[size_t(m_IntersectionCount++)] = {point.x, 0, point.y};
}

// Of two points the one with the smaller x comes first; on a line along z, the one with the greater z.
void MathGeometry::IntersectionCircle2Line(Vec3 center, float radius, Vec3 point01, Vec3 point02)
{
	const Vec2 run = OnPlane(point02 - point01);
	// A unit direction towards greater x, whichever end was given first; this fixes the order of
	// the answers. Two equal points also take the first branch, so nothing of length 0 is
	// normalized.
	const Vec2 along = run.x == 0 ? Vec2(0, -1) : glm::normalize(run) * Sign(run.x);
	const Vec2 nearest = OnPlane(point01) + along * glm::dot(OnPlane(center - point01), along);
	const float offset = glm::distance(nearest, OnPlane(center));
	if(offset > radius)
		return SetPoints({});
	if(offset == radius)
		return SetPoints({nearest});
	const Vec2 halfChord = along * std::sqrt(radius * radius - offset * offset);
	SetPoints({nearest - halfChord, nearest + halfChord});
}

void MathGeometry::IntersectionCircle2SegmentLine(Vec3 center, float radius, Vec3 point01, Vec3 point02)
{
	IntersectionCircle2Line(center, radius, point01, point02);
	const std::array<Vec3, 2> onLine = m_IntersectionPoint;
	const size_t count = size_t(m_IntersectionCount);
	SetPoints({});
	// Seen from a point between the ends, they lie in opposite directions, so the product is
	// negative; at an end it is 0 and the point is left out.
	for(size_t i = 0; i < count; i++)
		if(glm::dot(OnPlane(point01 - onLine[i]), OnPlane(point02 - onLine[i])) < 0)
			m_IntersectionPoint[size_t(m_IntersectionCount++)] = onLine[i];
}

// A circle that lies inside the other meets it nowhere.
void MathGeometry::IntersectionCircle2Circle(Vec3 center01, float radius01, Vec3 center02, float radius02)
{
	const Vec2 between = OnPlane(center02 - center01);
	const float distance = glm::length(between);
	if(distance == 0 || distance > radius01 + radius02 || distance < std::abs(radius01 - radius02))
		return SetPoints({});
	// Distance from the first center to the chord: radii 5 and 5 with centers 6 apart give 36 / 12
	// = 3, and half a chord of 4.
	const float toChord = (radius01 * radius01 + distance * distance - radius02 * radius02) / (2 * distance);
	const Vec2 middle = OnPlane(center01) + between / distance * toChord;
	if(distance == radius01 + radius02)
		return SetPoints({middle});
	// Rounding can push the difference just below 0 when one circle touches the other from inside;
	// the max keeps the root valid.
	const Vec2 halfChord =
	        Vec2(between.y, -between.x) / distance * std::sqrt(std::max(radius01 * radius01 - toChord * toChord, 0.f));
	SetPoints({middle + halfChord, middle - halfChord});
}

// A crossing counts when it lies ahead of both, and they reach it within that many seconds of each other.
void MathGeometry::CrashPoint(const std::array<Turn, 2> &ships, float crashInterval)
{
	Init();
	IntersectionCircle2Circle(ships[0].center, ships[0].radius, ships[1].center, ships[1].radius);
	m_Point = m_IntersectionPoint;
	for(size_t i = 0; i < size_t(m_IntersectionCount); i++) {
		for(int which : {0, 1}) {
			const Turn &ship = ships[size_t(which)];
			const Vec3 way = m_Point[i] - ship.position;
			m_Time[i][which] = Angle(ship.forward, way) / std::abs(ship.speed);
			m_TimeSign[i][which] = Sign(glm::dot(ship.forward, way));
		}
		m_UseCheck[i] = m_TimeSign[i] == Vec2(1) && std::abs(m_Time[i].x - m_Time[i].y) <= crashInterval;
	}
}

} // namespace Orvendale
