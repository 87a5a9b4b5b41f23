/*
 * Plays one clip on its object from start to end, telling listeners when it begins and stops. Each
 * Play binds the clip afresh, and each step applies the pose before making calls. Play and Stop
 * both raise m_Run, so code under way can tell that a listener or call has intervened.
 */
#include "engine/motion/timeline.h"

#include "engine/core/world.h"

namespace engine {

COMPONENT(Timeline, clip, playOnStart, realTime)
HANDLERS(Timeline, Play, Stop)

void Timeline::Play()
{
	if(m_Playing || !IsActive())
		return;
	m_Motion = Motion(clip, GetObject());
	m_Playing = true;
	m_Time = 0;
	const int run = ++m_Run;
	m_Motion.Apply(0);
	Tell(m_Played);
	// A listener may already have stopped or restarted it, and then these calls are no longer due.
	if(m_Run == run)
		m_Motion.CallBetween(-1, 0, m_Run);
}

void Timeline::Stop()
{
	if(!m_Playing)
		return;
	m_Playing = false;
	m_Run++;
	Tell(m_Stopped);
}

// A listener may start or stop this or another timeline, and listen anew.
void Timeline::Tell(const std::vector<Listening> &listeners)
{
	// Copied, because a report may change the list being walked.
	std::vector<Listening> told = listeners;
	for(const Listening &listening : told)
		if(listening.component)
			Guarded("a timeline's report", [&] { listening.report(*this); });
}

// Whoever listens to a timeline does not mean its clones.
void Timeline::OnAttached()
{
	m_Played.clear();
	m_Stopped.clear();
}

void Timeline::OnEnabled()
{
	if(playOnStart)
		Play();
}

void Timeline::OnDisabled() { Stop(); }

void Timeline::OnStep()
{
	if(!m_Playing)
		return;
	const Clock &clock = World::Get().Clock;
	float before = m_Time, length = m_Motion.Length();
	m_Time = std::min(before + (realTime ? clock.RealDelta() : clock.Delta()), length);
	const int run = m_Run;
	m_Motion.Apply(m_Time);
	if(m_Run == run)
		m_Motion.CallBetween(before, m_Time, m_Run);
	if(m_Run != run || m_Time < length)
		return;
	if(!clip.loop)
		return Stop();
	// A loop begins again at exactly 0, dropping any time beyond the end.
	m_Time = 0;
	m_Motion.CallBetween(-1, 0, m_Run);
}

} // namespace engine
