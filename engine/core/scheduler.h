#pragma once
// Runs the routines of a world: which are due, in the order in which they were started.

#include <vector>

#include "engine/core/routine.h"

namespace engine {

class Scheduler {
public:
	RoutineHandle Start(Routine routine, Component &host);
	void Stop(RoutineHandle &handle);
	void StopAllOf(Component &host);
	// The object was hidden or destroyed: its routines end at their next wait.
	void StopHostedBy(Object &host);

	void RunDue();
	void RunEndOfFrame();
	int Count() const { return m_Count; }
	~Scheduler();

private:
	friend class RoutineHandle;
	friend struct Routine::Awaiter;
	friend struct EndOf;
	friend struct detail::SimpleWait;
	using Promise = detail::RoutinePromise;

	static Promise *Running(const RoutineHandle &handle);
	void Resume(Promise &promise);
	void End(Promise &promise, bool stopped);
	void RequestStop(Promise &promise);
	bool IsDue(Promise &promise) const;
	template<class Test>
	void Walk(Test isDue);

	std::vector<Promise *> m_Promises; // null where one has ended
	int m_Count = 0;
	int m_Gaps = 0;
	int m_Walking = 0;
	bool m_FrameEnding = false;
	uint64_t m_NextSerial = 1;
};

} // namespace engine
