#pragma once
// Follows a target like a critically damped spring: as fast as it can without swinging past it. `smoothTime` is
// about how long it takes to get there; the caller keeps `velocity` from frame to frame.

#include "engine/core/math.h"

namespace engine {

// For a number or a vector.
template<class Value>
Value SmoothDamp(Value current, Value target, Value &velocity, float smoothTime, float frameTime)
{
	constexpr float kShortestTime = 1e-4f;
	const float stiffness = 2 / std::max(smoothTime, kShortestTime);
	const float decay = std::exp(-stiffness * frameTime);
	const Value offset = current - target;
	const Value drift = (velocity + offset * stiffness) * frameTime;
	const Value offsetAfter = (offset + drift) * decay;
	// Speed from an earlier, farther target would carry it past this one.
	if(glm::dot(offset, offsetAfter) < 0) {
		velocity = Value(0);
		return target;
	}
	velocity = (velocity - drift * stiffness) * decay;
	return target + offsetAfter;
}

} // namespace engine
