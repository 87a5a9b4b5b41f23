#pragma once
// Everything that lives on a scene object: behaviour, pictures, volumes, managers.
// A class derives from Component, overrides the callbacks it needs and is announced in
// its .cpp with COMPONENT (see type.h). A callback that a class does not override
// costs nothing: the world keeps one list a callback, of those that have it.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/handle.h"
#include "engine/core/pool.h"
#include "engine/core/routine.h"

namespace engine {

struct ComponentType;
struct PointerEvent;
class Camera;

class Component : public Pooled {
public:
	Component() = default;
	// A copy starts a life of its own: only the values that a class adds are copied.
	Component(const Component &other) : m_Enabled(other.m_Enabled) {}
	Component &operator=(const Component &) { return *this; }
	virtual ~Component() = default;

	Object &GetObject() const { return *m_Object; }
	Handle<Object> GetHost() const;
	const std::string &GetName() const; // the object's
	bool IsEnabled() const { return m_Enabled; }
	void SetEnabled(bool enabled);
	// Enabled, and every object above it active.
	bool IsActive() const;
	const ComponentType &GetType() const { return *m_Type; }

	// Look-ups from the object that carries this component (see object.h).
	template<class T>
	Handle<T> Get() const;
	Handle<Object> Find(std::string_view path) const;
	template<class T>
	Handle<T> Find(std::string_view path) const;

	// Runs a routine on this component: at once, inside this call, up to its first wait.
	// It ends when the object is hidden or destroyed. The handle is none if it has ended already.
	RoutineHandle StartRoutine(Routine routine);
	void StopRoutine(RoutineHandle &handle);
	void StopAllRoutines();

	// --- What happens to its place in the tree, active or not: for parts of the engine that keep track of it.
	virtual void OnAttached() {}      // just put on its object, values not yet set
	virtual void OnParentChanged() {} // the object, or one above it, hangs elsewhere now

	// One of its fields was written by name, past its setters, as clips do.
	virtual void OnFieldWritten() {}

	// --- Callbacks, in the order of a component's life. An exception in one is logged and ends only that call.
	virtual void OnCreated() {} // once, when its object is first active; values from the scene are set
	virtual void OnEnabled() {}
	virtual void OnFirstRun() {} // once, at the start of the frame after
	virtual void OnDisabled() {}
	virtual void OnDestroyed() {} // at the end of the frame in which it was destroyed

	// --- Every frame, while active.
	virtual void OnPhysicsStep() {} // 50 a second of game time: none or several a frame
	virtual void OnStep() {}
	virtual void OnLateStep() {} // after routines: cameras, markers that follow ships

	// --- Events.
	virtual void OnTriggerExit(Component &volume) { (void)volume; }
	virtual void OnTriggerEnter(Component &volume) { (void)volume; }
	virtual void OnTriggerStay(Component &volume) { (void)volume; }
	virtual void OnParticleCollision(Object &particles) { (void)particles; }
	virtual void OnAboutToDraw(Camera &camera) { (void)camera; }
	virtual void OnApplicationPause(bool paused) { (void)paused; }
	virtual void OnApplicationFocus(bool focused) { (void)focused; }
	virtual void OnApplicationQuit() {}

	virtual void OnPointerEnter(PointerEvent &event) { (void)event; }
	virtual void OnPointerLeave(PointerEvent &event) { (void)event; }
	virtual void OnPointerPress(PointerEvent &event) { (void)event; }
	virtual void OnPointerRelease(PointerEvent &event) { (void)event; }
	virtual void OnPointerClick(PointerEvent &event) { (void)event; }
	virtual void OnBeginDrag(PointerEvent &event) { (void)event; }
	virtual void OnDrag(PointerEvent &event) { (void)event; }
	virtual void OnEndDrag(PointerEvent &event) { (void)event; }
	virtual void OnDrop(PointerEvent &event) { (void)event; }
	virtual void OnScroll(PointerEvent &event) { (void)event; }

	bool IsDestroyed() const { return m_Destroyed; }
	detail::Slot *GetSlot() const { return m_Slot; }

private:
	friend class Object;
	friend class World;
	friend class Scheduler;

	Object *m_Object = nullptr;
	detail::Slot *m_Slot = nullptr;
	const ComponentType *m_Type = nullptr;
	bool m_Enabled = true;
	bool m_Running = false; // enabled and active: its callbacks run
	bool m_Created = false;
	bool m_FirstRunDone = false;
	bool m_Destroyed = false;
	int m_StepIndex[3] = {-1, -1, -1}; // places in the world's step lists
};

// A call-back that belongs to a component: once that is gone, calling it does nothing. In a clone it
// is empty, since what it captured belongs to the original.
class Listener {
public:
	Listener() = default;
	Listener(const Listener &other);
	Listener(Listener &&) = default;
	Listener &operator=(const Listener &) = default;
	Listener &operator=(Listener &&) = default;
	template<class F>
	Listener(const Component *owner, F call) : m_Owner(const_cast<Component *>(owner)), m_Bound(true), m_Call(std::move(call))
	{}
	template<class F, class = std::enable_if_t<std::is_invocable_v<F> && !std::is_same_v<F, Listener>>>
	Listener(F call) : m_Call(std::move(call))
	{}
	void operator()() const
	{
		if(m_Call && (!m_Bound || m_Owner))
			m_Call();
	}
	explicit operator bool() const { return m_Call && (!m_Bound || m_Owner); }

private:
	Handle<Component> m_Owner;
	bool m_Bound = false;
	std::function<void()> m_Call;
};

} // namespace engine
