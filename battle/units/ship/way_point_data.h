#pragma once
// A path as straight legs. It is planned anew several times a second, so its lists only grow: entries from
// StackEnd on are left over from a longer path.

#include <span>
#include <vector>

#include "engine/core/math.h"

struct WayPointData {
	std::vector<engine::Vec3> Point;  // where each leg starts
	std::vector<engine::Vec3> WayDir; // from there to its end
	std::vector<float> WayDis;
	int StackEnd = 0; // how many legs there are
	float TotalLength = 0;

	void Refresh(std::span<const engine::Vec3> points);
	void Copy(const WayPointData &origin);

private:
	void Append(engine::Vec3 start, engine::Vec3 leg, float length);
};
