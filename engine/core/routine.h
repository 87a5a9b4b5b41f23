#pragma once
// Long work that waits across frames, written as one function:
//
//     Routine MailBox::Close() {
//         GetObject().SetActive(false);      // ends this routine at its next wait, not here
//         co_await RealSeconds(0.15f);
//     }
//     m_Closing = StartRoutine(Close());
//
// Starting one runs it at once, inside the call, up to its first wait. A stored handle
// reads "running" only while the routine runs, so fields that hold one serve as guards.
// The routine ends when the object that hosts it is hidden or destroyed, or when the
// component whose method it is is destroyed; it first runs on to its next wait. Take
// arguments by value: references would outlive what they refer to. A lambda inside a co_await
// expression captures by reference instead: g++ 12 destroys its copies twice.
//
// A plain record that has routines derives from std::enable_shared_from_this, and they keep it
// alive; or from OwnsItsRoutines. Anything else does not compile.

#include <coroutine>
#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/handle.h"

namespace engine {

class Component;
class Object;
class Scheduler;
class Routine;

// The base of a record that outlives its routines by itself: it holds them and advances them by
// hand, or it lies in the routine that awaits them.
struct OwnsItsRoutines {};

// A running routine, or none.
class RoutineHandle {
public:
	RoutineHandle() = default;
	RoutineHandle(std::nullptr_t) {}
	RoutineHandle(const RoutineHandle &other);
	RoutineHandle &operator=(const RoutineHandle &other) = default;
	// The result of a start does not replace a routine that was started later: one that
	// starts its successor into the same field keeps the successor there.
	RoutineHandle &operator=(RoutineHandle &&started);

	explicit operator bool() const { return IsRunning(); }
	bool IsRunning() const;
	bool operator==(std::nullptr_t) const { return !IsRunning(); }

private:
	friend class Scheduler;
	friend class Routine;
	detail::Slot *m_Slot = nullptr;
	uint32_t m_Generation = 0;
	uint64_t m_Serial = 0; // order of starting; 0 for an empty handle
};

namespace detail {

enum class Wait : uint8_t { Ready, Frame, EndOfFrame, GameTime, RealTime, Condition, Child };

// The part of a routine that the scheduler sees. It lives inside the coroutine's frame.
struct RoutinePromise {
	RoutinePromise() = default;
	// The object whose method this is comes first, whatever the other arguments are.
	template<class Self, class... Args>
	explicit RoutinePromise(Self &&self, Args &&...)
	{
		Adopt(self); // g++ 12 deduces Self itself as a reference that no trait can strip
	}
	template<class Class>
	void Adopt(Class &self)
	{
		if constexpr(std::is_base_of_v<Component, Class>)
			SetOwner(self.GetSlot());
		else if constexpr(requires { self.shared_from_this(); }) // throws when no shared pointer holds it
			keepAlive = self.shared_from_this();
	}
	RoutinePromise(const RoutinePromise &) = delete;

	Routine get_return_object();
	std::suspend_always initial_suspend() noexcept { return {}; }
	std::suspend_always final_suspend() noexcept { return {}; }
	void return_void() {}
	void unhandled_exception();

	void SetOwner(Slot *slot)
	{
		owner = slot;
		ownerGeneration = slot ? slot->generation : 0;
	}
	bool OwnerAlive() const { return !owner || owner->generation == ownerGeneration; }

	Slot *owner = nullptr; // the component whose method this is
	uint32_t ownerGeneration = 0;
	Wait wait = Wait::Ready;
	bool inside = false;   // running at this moment
	bool stopping = false; // ends at its next wait
	bool handDriven = true;
	double due = 0; // a clock's time, when it waits for one
	int frame = 0;  // the frame in which it began to wait
	bool (*condition)(void *) = nullptr;
	void *conditionState = nullptr;

	Component *host = nullptr;
	Object *hostObject = nullptr;
	RoutinePromise *previousOfHost = nullptr, *nextOfHost = nullptr;
	Slot *slot = nullptr;
	uint64_t serial = 0;
	int place = -1;                     // in the scheduler's list
	Routine *child = nullptr;           // a nested routine, when this one is driven by hand
	std::vector<RoutineHandle> waiters; // routines that wait for this one's end
	std::shared_ptr<const void> keepAlive; // the plain record whose method this is
};

using RoutineFrame = std::coroutine_handle<RoutinePromise>;

} // namespace detail

// A routine that was not started yet, or one that its owner advances by hand.
class [[nodiscard]] Routine {
public:
	using promise_type = detail::RoutinePromise;

	Routine() = default;
	// Only for components that are cloned: the copy begins without a routine. Anywhere else it is moved.
	Routine(const Routine &other);
	Routine(Routine &&other) noexcept : m_Frame(std::exchange(other.m_Frame, nullptr)) {}
	Routine &operator=(Routine other) noexcept
	{
		std::swap(m_Frame, other.m_Frame);
		return *this;
	}
	~Routine();

	// Runs to the next wait, whatever kind it is. The first advance prepares; one that is finished does nothing.
	void Advance();
	bool IsDone() const { return !m_Frame || m_Frame.done(); }
	explicit operator bool() const { return bool(m_Frame); }

	// Awaiting a routine starts it on the same host and waits for its end.
	struct Awaiter;
	Awaiter operator co_await() &&;

private:
	friend class Scheduler;
	friend struct detail::RoutinePromise;
	explicit Routine(detail::RoutineFrame frame) : m_Frame(frame) {}
	detail::RoutineFrame m_Frame;
};

struct Routine::Awaiter {
	Routine routine;
	bool await_ready() const noexcept { return routine.IsDone(); }
	bool await_suspend(detail::RoutineFrame caller);
	void await_resume() const noexcept {}
};

// --- Waits.

namespace detail {
struct SimpleWait {
	Wait wait;
	double seconds;
	bool await_ready() const noexcept { return false; }
	void await_suspend(RoutineFrame caller) const;
	void await_resume() const noexcept {}
};
template<class Test>
struct ConditionWait {
	static_assert(std::is_trivially_destructible_v<Test>, "capture by reference: g++ 12 destroys this lambda's copies twice");
	Test test;
	bool expected;
	bool await_ready() { return bool(test()) == expected; }
	void await_suspend(RoutineFrame caller)
	{
		RoutinePromise &promise = caller.promise();
		promise.wait = Wait::Condition;
		promise.conditionState = this;
		promise.condition = [](void *self) {
			auto *wait = static_cast<ConditionWait *>(self);
			return bool(wait->test()) == wait->expected;
		};
	}
	void await_resume() const noexcept {}
};
} // namespace detail

// Until the next frame, never later in this one.
inline detail::SimpleWait NextFrame() { return {detail::Wait::Frame, 0}; }
// Until everything of this frame is drawn.
inline detail::SimpleWait EndOfFrame() { return {detail::Wait::EndOfFrame, 0}; }
// Game time, which pauses and slows; at least one frame.
inline detail::SimpleWait Seconds(double seconds) { return {detail::Wait::GameTime, seconds}; }
// Time that runs on while the game is paused; at least one frame.
inline detail::SimpleWait RealSeconds(double seconds) { return {detail::Wait::RealTime, seconds}; }
// Looked at once at the start and then every frame.
template<class Test>
detail::ConditionWait<Test> Until(Test test)
{
	return {std::move(test), true};
}
template<class Test>
detail::ConditionWait<Test> While(Test test)
{
	return {std::move(test), false};
}

// Until a routine that runs already has ended or was stopped.
struct EndOf {
	RoutineHandle routine;
	bool await_ready() const { return !routine.IsRunning(); }
	void await_suspend(detail::RoutineFrame caller);
	void await_resume() const noexcept {}
};

} // namespace engine

namespace engine::detail {

template<class Self>
constexpr bool OutlivesRoutines()
{
	if constexpr(requires { sizeof(Self); })
		return std::is_base_of_v<Component, Self> || std::is_base_of_v<OwnsItsRoutines, Self> ||
		       requires(Self &self) { self.shared_from_this(); } || requires { &Self::operator(); };
	else
		return true; // a lambda, whose class is not complete yet
}

} // namespace engine::detail

// Chosen for methods, and for functions that take their first argument by reference.
template<class Self, class... Arguments>
struct std::coroutine_traits<engine::Routine, Self &, Arguments...> {
	static_assert(engine::detail::OutlivesRoutines<Self>(), "this routine could outlive its record: see the top of routine.h");
	using promise_type = engine::Routine::promise_type;
};
