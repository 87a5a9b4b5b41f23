#pragma once
// A value over time through given points, smooth or not, with a slope at each side of a point.

#include <vector>

#include "engine/data/record.h"

namespace engine {

struct CurveKey {
	float time = 0, value = 0;
	float slopeIn = 0, slopeOut = 0; // value a second, before and after the point
};

class Curve {
public:
	std::vector<CurveKey> keys; // by time

	Curve() = default;
	Curve(std::vector<CurveKey> points) : keys(std::move(points)) {}
	// Before the first point and after the last it stays at their values; without points it is 0.
	float At(float time) const;
	float EndTime() const { return keys.empty() ? 0 : keys.back().time; }

	// Leaves and arrives flat.
	static Curve EaseInOut(float startTime, float start, float endTime, float end) { return {{{startTime, start}, {endTime, end}}}; }
	static Curve Linear(float startTime, float start, float endTime, float end);
	// Through the points without a corner, and without swinging beyond them.
	static Curve Smooth(std::vector<CurveKey> points);
};

} // namespace engine
