/*
 * Evaluates a value over time as cubic pieces between keys, each shaped by the slopes on its two
 * sides. Linear and Smooth fill in those slopes; keys must be in order of time.
 */
#include "engine/motion/curve.h"

RECORD(engine::CurveKey, time, value, slopeIn, slopeOut)
RECORD(engine::Curve, keys)

namespace engine {

float Curve::At(float time) const
{
	if(keys.empty())
		return 0;
	if(time <= keys.front().time)
		return keys.front().value;
	if(time >= keys.back().time)
		return keys.back().value;
	// The checks above leave `time` strictly inside, so the search ends before the last key is
	// passed and `length` is above zero.
	size_t next = 1;
	while(keys[next].time <= time)
		next++;
	const CurveKey &a = keys[next - 1], &b = keys[next];
	float length = b.time - a.time, t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
	// Slopes are per second, hence the factor `length`. Flat from 0 to 1, a quarter of the way
	// gives 0.15625.
	return a.value * (2 * t3 - 3 * t2 + 1) + a.slopeOut * length * (t3 - 2 * t2 + t) + b.value * (3 * t2 - 2 * t3) +
	       b.slopeIn * length * (t3 - t2);
}

Curve Curve::Linear(float startTime, float start, float endTime, float end)
{
	float slope = endTime > startTime ? (end - start) / (endTime - startTime) : 0;
	return {{{startTime, start, slope, slope}, {endTime, end, slope, slope}}};
}

Curve Curve::Smooth(std::vector<CurveKey> points)
{
	for(size_t i = 1; i + 1 < points.size(); i++) {
		const CurveKey &before = points[i - 1], &after = points[i + 1];
		float in = (points[i].value - before.value) / std::max(points[i].time - before.time, 1e-6f);
		float out = (after.value - points[i].value) / std::max(after.time - points[i].time, 1e-6f);
		// A peak is flat; elsewhere the gentler side decides.
		float slope = in * out <= 0 ? 0 : 2 * in * out / (in + out);
		points[i].slopeIn = points[i].slopeOut = slope;
	}
	return {std::move(points)};
}

} // namespace engine
