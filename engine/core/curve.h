#pragma once
// A number that follows time through keys: easings, tracks of a timeline, sizes over a
// particle's life. Between two keys it leaves the one and reaches the other along their
// slopes; before the first and after the last it stays.

#include "engine/data/record.h"

namespace engine {

struct CurveKey {
	float Time = 0;
	float Value = 0;
	float In = 0;  // slope when it arrives, value a second
	float Out = 0; // slope when it leaves
};

struct Curve {
	std::vector<CurveKey> Keys; // by time

	float Evaluate(float time) const;
	float Length() const { return Keys.empty() ? 0 : Keys.back().Time; }

	static Curve Line(float fromTime = 0, float fromValue = 0, float toTime = 1, float toValue = 1);
};

} // namespace engine
