/*
 * Evaluates a curve by finding the two keys around a time and blending their values and slopes;
 * without keys it gives 0.
 */
#include "engine/core/curve.h"

#include <algorithm>

RECORD(engine::CurveKey, Time, Value, In, Out)
RECORD(engine::Curve, Keys)

namespace engine {

float Curve::Evaluate(float time) const
{
	if(Keys.empty())
		return 0;
	auto next = std::upper_bound(Keys.begin(), Keys.end(), time, [](float t, const CurveKey &key) { return t < key.Time; });
	if(next == Keys.begin())
		return next->Value;
	const CurveKey &from = next[-1];
	if(next == Keys.end() || from.Time == time)
		return from.Value;
	const CurveKey &to = *next;
	// The next key is later than time and this one is not, so length stays above zero even where
	// keys share a time.
	float length = to.Time - from.Time, s = (time - from.Time) / length, s2 = s * s, s3 = s2 * s;
	return (2 * s3 - 3 * s2 + 1) * from.Value + (3 * s2 - 2 * s3) * to.Value +
	       ((s3 - 2 * s2 + s) * from.Out + (s3 - s2) * to.In) * length;
}

Curve Curve::Line(float fromTime, float fromValue, float toTime, float toValue)
{
	float slope = (toValue - fromValue) / (toTime - fromTime);
	return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}

} // namespace engine
