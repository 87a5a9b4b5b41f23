#pragma once
// All time in the game comes from here, so that a test can drive it: a headless run
// steps a fixed frame as fast as the machine can, and the calendar follows.

#include "engine/data/datetime.h"

namespace engine {

class Clock {
public:
	// --- Game time: scaled, runs on from the start of the program.
	float Time() const { return float(m_Time); }
	double PreciseTime() const { return m_Time; }
	float Delta() const { return m_Delta; }
	float PhysicsDelta() const { return kPhysicsStep; }
	float SmoothDelta() const { return m_SmoothDelta; }
	float TimeSinceSceneLoad() const { return float(m_Time - m_SceneLoaded); }

	// --- Real time: unscaled.
	double RealTime() const { return m_RealTime; }
	float RealDelta() const { return m_RealDelta; }

	int Frame() const { return m_Frame; }

	// 1 is normal; a pause is 0.0001, slow motion 0.1.
	float TimeScale = 1;

	DateTime UtcNow() const { return m_UtcSet.AddSeconds(m_RealTime - m_UtcSetAt); }
	DateTime LocalNow() const { return UtcNow().AddSeconds(m_LocalOffsetSeconds); }

	// --- For whoever drives the frames.
	void Advance(double realSeconds);
	void SetUtc(DateTime now)
	{
		m_UtcSet = now;
		m_UtcSetAt = m_RealTime;
	}
	void SetLocalOffset(int seconds) { m_LocalOffsetSeconds = seconds; }
	void SceneLoaded() { m_SceneLoaded = m_Time; }
	// Takes one physics step of the game time that has passed; false when none is due.
	bool TakePhysicsStep();

	static constexpr float kPhysicsStep = 0.02f;
	// Game time skips what a stall takes beyond this, so on a machine that is slower still the game runs slower too.
	static constexpr double kLongestFrame = 1.0 / 8;

private:
	double m_Time = 0, m_RealTime = 0, m_PhysicsTime = 0, m_SceneLoaded = 0;
	float m_Delta = 0, m_RealDelta = 0, m_SmoothDelta = 0;
	int m_Frame = 0;
	int m_LocalOffsetSeconds = 0;
	DateTime m_UtcSet; // the calendar follows real time from the moment it was set
	double m_UtcSetAt = 0;
};

} // namespace engine
