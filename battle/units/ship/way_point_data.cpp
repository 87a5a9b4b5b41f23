/*
 * Rebuilds a path's legs in place: Refresh and Copy both set the counters back to zero and pass
 * each leg to Append, which overwrites old entries before it grows the lists.
 */
#include "battle/units/ship/way_point_data.h"

using engine::Vec3;

void WayPointData::Refresh(std::span<const Vec3> points)
{
	StackEnd = 0;
	TotalLength = 0;
	// Three points give two legs; one point or none leaves the path empty.
	for(size_t i = 1; i < points.size(); i++)
		Append(points[i - 1], points[i] - points[i - 1], glm::distance(points[i], points[i - 1]));
}

void WayPointData::Copy(const WayPointData &origin)
{
	StackEnd = 0;
	TotalLength = 0;
	for(size_t i = 0; i < size_t(origin.StackEnd); i++)
		Append(origin.Point[i], origin.WayDir[i], origin.WayDis[i]);
}

void WayPointData::Append(Vec3 start, Vec3 leg, float length)
{
	const size_t place = size_t(StackEnd++);
	if(place == Point.size()) {
		Point.emplace_back();
		WayDir.emplace_back();
		WayDis.emplace_back();
	}
	Point[place] = start;
	WayDir[place] = leg;
	WayDis[place] = length;
	TotalLength += length;
}
