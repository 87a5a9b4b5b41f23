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
	using Promise = detail::RoutinePromise;

	void Resume(Promise &promise);
	void End(Promise &promise);
	void RequestStop(Promise &promise);
	bool IsDue(Promise &promise) const;
	void Compact();

	std::vector<Promise *> m_Promises; // null where one has ended
	int m_Count = 0;
	int m_Gaps = 0;
	int m_Walking = 0;
	uint64_t m_NextSerial = 1;
};

} // namespace engine
