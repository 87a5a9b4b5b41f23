#include "engine/core/scheduler.h"

#include <stdexcept>
#include <utility>

#include "engine/core/clone_scope.h"
#include "engine/core/world.h"

namespace engine {

using detail::RoutineFrame;
using detail::RoutinePromise;
using detail::Wait;

// --- Handles.

namespace {
// Marks the serial of what a start has just answered, until it is kept somewhere: only that gives way to a newer
// routine in the same field. Handles that move up in a list take any place.
constexpr uint64_t kFresh = uint64_t(1) << 63;
} // namespace

RoutineHandle::RoutineHandle(const RoutineHandle &other)
{
	// A cloned component has no routine running yet.
	if(!detail::CloneScope::IsOpen())
		*this = other;
	m_Serial &= ~kFresh;
}

RoutineHandle &RoutineHandle::operator=(RoutineHandle &&started)
{
	const bool isNewer = (m_Serial | kFresh) > started.m_Serial;
	if((started.m_Serial & kFresh) && isNewer && IsRunning())
		return *this;
	*this = std::as_const(started);
	m_Serial &= ~kFresh;
	return *this;
}

bool RoutineHandle::IsRunning() const { return Scheduler::Running(*this) != nullptr; }

Scheduler::Promise *Scheduler::Running(const RoutineHandle &handle)
{
	if(!handle.m_Slot || handle.m_Slot->generation != handle.m_Generation)
		return nullptr;
	auto *promise = static_cast<Promise *>(handle.m_Slot->tenant);
	return promise->OwnerAlive() ? promise : nullptr;
}

// --- The coroutine's side.

Routine RoutinePromise::get_return_object() { return Routine(RoutineFrame::from_promise(*this)); }

void RoutinePromise::unhandled_exception()
{
	LogException(host ? ("a routine of " + host->GetType().name).c_str() : "a routine");
}

void detail::SimpleWait::await_suspend(RoutineFrame caller) const
{
	RoutinePromise &promise = caller.promise();
	const World &world = World::Get();
	promise.wait = wait;
	if(wait == Wait::GameTime)
		promise.due = world.Clock.PreciseTime() + seconds;
	else if(wait == Wait::RealTime)
		promise.due = world.Clock.RealTime() + seconds;
}

Routine::Awaiter Routine::operator co_await() && { return {std::move(*this)}; }

bool Routine::Awaiter::await_suspend(RoutineFrame caller)
{
	RoutinePromise &parent = caller.promise();
	if(parent.handDriven) {
		routine.Advance();
		if(routine.IsDone())
			return false;
		parent.child = &routine;
	} else {
		RoutineHandle child = World::Get().Routines.Start(std::move(routine), *parent.host);
		RoutinePromise *running = Scheduler::Running(child);
		if(!running)
			return false;
		RoutineHandle self;
		self.m_Slot = parent.slot;
		self.m_Generation = parent.slot->generation;
		running->waiters.push_back(self);
		parent.conditionState = running;
	}
	parent.wait = Wait::Child;
	return true;
}

void EndOf::await_suspend(RoutineFrame caller)
{
	RoutinePromise &promise = caller.promise();
	promise.wait = Wait::Condition;
	promise.conditionState = &routine;
	promise.condition = [](void *state) { return !static_cast<RoutineHandle *>(state)->IsRunning(); };
}

// --- Driven by hand.

Routine::Routine(const Routine &other)
{
	if(other.m_Frame && !detail::CloneScope::IsOpen())
		throw std::logic_error("a routine was copied: it can only be moved");
}

Routine::~Routine()
{
	if(!m_Frame)
		return;
	// One that puts its successor in its own place runs on to its next wait.
	if(m_Frame.promise().inside)
		m_Frame.promise().stopping = true;
	else
		m_Frame.destroy();
}

void Routine::Advance()
{
	if(IsDone())
		return;
	RoutineFrame frame = m_Frame; // another may take its place on the way
	RoutinePromise &promise = frame.promise();
	if(promise.inside)
		return;
	if(!promise.OwnerAlive()) {
		std::exchange(m_Frame, nullptr).destroy();
		return;
	}
	promise.inside = true;
	// A nested routine takes the advance; when it is done, this one goes on at once.
	if(promise.child) {
		promise.child->Advance();
		if(promise.child->IsDone())
			promise.child = nullptr;
	}
	if(!promise.child && !promise.stopping)
		frame.resume();
	promise.inside = false;
	if(promise.stopping)
		frame.destroy();
}

// --- The schedule.

Scheduler::~Scheduler()
{
	for(size_t i = 0; i < m_Promises.size(); i++)
		if(m_Promises[i])
			End(*m_Promises[i], true);
}

RoutineHandle Scheduler::Start(Routine routine, Component &host)
{
	RoutineHandle handle; // the one that all ways out return: it is not copied then, and stays fresh
	if(routine.IsDone())
		return handle;
	Promise &promise = std::exchange(routine.m_Frame, nullptr).promise();
	promise.handDriven = false;
	promise.host = &host;
	promise.hostObject = &host.GetObject();
	promise.stopping = host.IsDestroyed() || promise.hostObject->IsDestroyed(); // a last word, up to its first wait
	promise.slot = detail::TakeSlot(&promise);
	promise.serial = m_NextSerial++;
	promise.place = int(m_Promises.size());
	m_Promises.push_back(&promise);
	m_Count++;

	promise.nextOfHost = promise.hostObject->m_FirstRoutine;
	if(promise.nextOfHost)
		promise.nextOfHost->previousOfHost = &promise;
	promise.hostObject->m_FirstRoutine = &promise;

	handle.m_Slot = promise.slot;
	handle.m_Generation = promise.slot->generation;
	handle.m_Serial = promise.serial | kFresh;
	Resume(promise);
	return handle;
}

void Scheduler::Resume(Promise &promise)
{
	RoutineFrame frame = RoutineFrame::from_promise(promise);
	promise.inside = true;
	frame.resume();
	promise.inside = false;
	// A wait that begins while a frame is ending belongs to the next one.
	promise.frame = World::Get().Clock.Frame() + (m_FrameEnding && promise.wait == Wait::EndOfFrame);
	if(frame.done())
		End(promise, false);
	else if(promise.stopping || !promise.OwnerAlive())
		End(promise, true);
}

void Scheduler::End(Promise &promise, bool stopped)
{
	m_Promises[size_t(promise.place)] = nullptr;
	m_Gaps++;
	m_Count--;

	if(promise.previousOfHost)
		promise.previousOfHost->nextOfHost = promise.nextOfHost;
	else
		promise.hostObject->m_FirstRoutine = promise.nextOfHost;
	if(promise.nextOfHost)
		promise.nextOfHost->previousOfHost = promise.previousOfHost;

	detail::VacateSlot(promise.slot);
	detail::ReturnSlot(promise.slot);
	std::vector<RoutineHandle> waiters = std::move(promise.waiters);
	// What it awaited was a part of it.
	auto *part = promise.wait == Wait::Child ? static_cast<Promise *>(promise.conditionState) : nullptr;
	RoutineFrame::from_promise(promise).destroy();
	if(part)
		RequestStop(*part);

	// Who waited for the end goes on at once; after a stop, at the next regular moment, since
	// whoever stopped it may be in the middle of something.
	for(const RoutineHandle &handle : waiters) {
		if(handle.m_Slot->generation != handle.m_Generation)
			continue;
		Promise &waiter = *static_cast<Promise *>(handle.m_Slot->tenant);
		waiter.wait = Wait::Ready;
		if(!stopped && !waiter.inside && waiter.OwnerAlive())
			Resume(waiter);
	}
}

void Scheduler::RequestStop(Promise &promise)
{
	if(promise.inside)
		promise.stopping = true;
	else
		End(promise, true);
}

void Scheduler::Stop(RoutineHandle &handle)
{
	if(handle.m_Slot && handle.m_Slot->generation == handle.m_Generation)
		RequestStop(*static_cast<Promise *>(handle.m_Slot->tenant));
	handle = nullptr;
}

void Scheduler::StopAllOf(Component &host)
{
	for(size_t i = 0; i < m_Promises.size(); i++)
		if(m_Promises[i] && m_Promises[i]->host == &host)
			RequestStop(*m_Promises[i]);
}

void Scheduler::StopHostedBy(Object &host)
{
	// Ending one may end or start others: begin again from the front, past those that still run on.
	for(Promise *promise = host.m_FirstRoutine; promise;) {
		if(promise->stopping) {
			promise = promise->nextOfHost;
			continue;
		}
		RequestStop(*promise);
		promise = host.m_FirstRoutine;
	}
}

bool Scheduler::IsDue(Promise &promise) const
{
	const Clock &clock = World::Get().Clock;
	if(promise.wait == Wait::Ready)
		return true;
	if(promise.frame >= clock.Frame())
		return false;
	switch(promise.wait) {
	case Wait::Frame:
		return true;
	case Wait::GameTime:
		return clock.PreciseTime() >= promise.due;
	case Wait::RealTime:
		return clock.RealTime() >= promise.due;
	case Wait::Condition: {
		promise.inside = true; // a condition may stop the routine that looks at it
		bool isMet = promise.condition(promise.conditionState);
		promise.inside = false;
		promise.stopping |= !promise.OwnerAlive();
		return isMet || promise.stopping;
	}
	default:
		return false;
	}
}

template<class Test>
void Scheduler::Walk(Test isDue)
{
	m_Walking++;
	for(size_t i = 0, count = m_Promises.size(); i < count; i++) {
		Promise *promise = m_Promises[i];
		if(!promise || promise->inside)
			continue;
		if(!promise->OwnerAlive()) {
			End(*promise, true);
			continue;
		}
		bool due = false;
		try {
			due = isDue(*promise);
		} catch(...) {
			LogException("a routine's condition");
			due = promise->stopping = true;
		}
		if(due && promise->stopping)
			End(*promise, true);
		else if(due)
			Resume(*promise);
	}
	if(--m_Walking > 0 || m_Gaps < 64 || m_Gaps * 2 < int(m_Promises.size()))
		return;
	std::erase(m_Promises, nullptr);
	for(size_t i = 0; i < m_Promises.size(); i++)
		m_Promises[i]->place = int(i);
	m_Gaps = 0;
}

void Scheduler::RunDue()
{
	Walk([this](Promise &promise) { return IsDue(promise); });
}

void Scheduler::RunEndOfFrame()
{
	m_FrameEnding = true;
	int frame = World::Get().Clock.Frame();
	Walk([frame](Promise &promise) { return promise.wait == Wait::EndOfFrame && promise.frame <= frame; });
	m_FrameEnding = false;
}

} // namespace engine
