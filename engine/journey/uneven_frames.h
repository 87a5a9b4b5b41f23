#pragma once
#include "engine/core/math.h"

namespace engine {

// The frames of a machine that is busy with other things: most last 1/30 s, one in twenty far longer, and some are over
// in a moment. One seed brings the same ones every time.
class UnevenFrames {
public:
	explicit UnevenFrames(unsigned seed) { m_Chance.Seed(seed); }

	// In seconds.
	double Next()
	{
		const float lot = m_Chance.Value();
		return lot < 0.05f ? m_Chance.Range(0.1f, 1 / 3.f) : lot < 0.1f ? 0.001 : 1.0 / 30;
	}

private:
	RandomSource m_Chance;
};

} // namespace engine
