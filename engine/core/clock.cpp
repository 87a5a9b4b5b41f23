/*
 * Advance adds a frame to the clocks; each true from TakePhysicsStep then uses up 0.02 of game
 * time.
 */
#include "engine/core/clock.h"

#include <algorithm>

namespace engine {

void Clock::Advance(double realSeconds)
{
	m_Frame++;
	m_RealDelta = float(realSeconds);
	m_RealTime += realSeconds;
	// A stall of 0.5 s at scale 1 adds 0.125.
	double step = std::min(realSeconds, kLongestFrame) * TimeScale;
	m_Delta = float(step);
	m_Time += step;
	m_SmoothDelta = m_Frame == 1 ? m_Delta : m_SmoothDelta + (m_Delta - m_SmoothDelta) * 0.2f;
}

bool Clock::TakePhysicsStep()
{
	if(m_PhysicsTime + kPhysicsStep > m_Time)
		return false;
	m_PhysicsTime += kPhysicsStep;
	return true;
}

} // namespace engine
