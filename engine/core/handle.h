#pragma once
// A weak reference to a scene object or a component. It reads "none" as soon as the
// thing is destroyed, and using it then throws: the engine logs that at the next
// callback boundary and goes on, so a missing node costs one action and not the game.
//
// Handles that are copied while a subtree is being cloned report themselves to the
// clone, which re-points those that lead inside the subtree to the copy's own parts.
// That holds for members, also inside vectors and maps; a copy constructor must not
// put handles into temporaries of its own.

#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>

namespace engine {

class Object;
class Component;

// Thrown when an operation needs an object or component that is not there.
struct NoneError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

namespace detail {

// What a handle looks at. Slots outlive their tenants and are used again under a new
// generation, so an old handle never sees the next tenant.
struct Slot {
	void *tenant = nullptr; // Object* or Component*
	uint32_t generation = 1;
	Slot *copy = nullptr; // the tenant's counterpart while a clone is being made
};

Slot *TakeSlot(void *tenant);
void VacateSlot(Slot *slot); // every handle to it reads none from here on
void ReturnSlot(Slot *slot); // the slot may have another tenant

class HandleBase {
public:
	bool operator==(const HandleBase &other) const { return Tenant() == other.Tenant(); }
	explicit operator bool() const { return Tenant() != nullptr; }

protected:
	HandleBase() = default;
	explicit HandleBase(Slot *slot) : m_Slot(slot), m_Generation(slot ? slot->generation : 0) {}
	HandleBase(const HandleBase &other) : m_Slot(other.m_Slot), m_Generation(other.m_Generation)
	{
		if(s_Cloning)
			NoteCopied();
	}
	HandleBase &operator=(const HandleBase &other) = default;

	void *Tenant() const { return m_Slot && m_Slot->generation == m_Generation ? m_Slot->tenant : nullptr; }

private:
	friend class CloneScope;
	void NoteCopied();
	static inline bool s_Cloning = false;

	Slot *m_Slot = nullptr;
	uint32_t m_Generation = 0;
};

[[noreturn]] void ThrowNone(const std::type_info &type);

} // namespace detail

template<class T>
class Handle : public detail::HandleBase {
public:
	Handle() = default;
	Handle(std::nullptr_t) {}
	Handle(const Handle &) = default;
	Handle &operator=(const Handle &) = default;
	template<class U, class = std::enable_if_t<std::is_base_of_v<T, U>>>
	Handle(U *target) : HandleBase(target ? target->GetSlot() : nullptr)
	{}
	template<class U, class = std::enable_if_t<!std::is_same_v<T, U> && std::is_base_of_v<T, U>>>
	Handle(const Handle<U> &other) : HandleBase(other)
	{}

	// The thing itself, or a null pointer. Keep it for the current step only.
	T *get() const
	{
		if constexpr(std::is_same_v<std::remove_const_t<T>, Object>)
			return static_cast<T *>(Tenant());
		else
			return static_cast<T *>(static_cast<Component *>(Tenant()));
	}
	T *operator->() const
	{
		T *target = get();
		if(!target)
			detail::ThrowNone(typeid(T));
		return target;
	}
	T &operator*() const { return *operator->(); }
	operator T *() const { return get(); }
	bool operator==(const Handle &other) const { return HandleBase::operator==(other); }
	bool operator==(std::nullptr_t) const { return !Tenant(); }
	bool operator==(T *other) const { return get() == other; }
	bool operator==(const T *other) const { return get() == other; }
};

} // namespace engine
