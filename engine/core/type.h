#pragma once
// What the engine knows of each component class: how to make and copy one, which
// callbacks it has, the fields that a layout can set and the handlers it can call.
//
//     COMPONENT(MailBox, Capacity, Grid)          // in its .cpp: class, then its fields
//     HANDLERS(MailBox, Mail_Start, Mail_Select)  // what buttons in layouts call by name
//
// A handler takes nothing or one value: int, bool, float, text, the element (Obj) or one of
// its components (Handle<Slider>); a list's filler takes (Obj cell, int row).
// One that returns a Routine is started on its component.

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <variant>
#include <vector>

#include "engine/core/object.h"
#include "engine/data/record.h"

namespace engine {

enum class Callback { PhysicsStep, Step, LateStep, Count };
enum class PointerKind { Enter, Leave, Press, Release, Click, BeginDrag, Drag, EndDrag, Drop, Scroll };

struct CellOfRow {
	Obj cell;
	int row;
};
// What a layout passes to a handler.
using Argument = std::variant<std::monostate, int, bool, float, std::string, Obj, CellOfRow>;
enum class ArgumentKind { None, Int, Bool, Float, Text, Element, Cell }; // in the variant's order

struct Handler {
	std::string_view name;
	void (*call)(Component &component, const Argument &argument); // with an argument of its kind
	ArgumentKind takes;
	const ComponentType *of = nullptr;
};

struct ComponentType {
	std::string name;
	int id = 0;
	std::unique_ptr<Component> (*create)() = nullptr;
	std::unique_ptr<Component> (*copy)(const Component &original) = nullptr;
	bool has[int(Callback::Count)] = {};
	bool hasFirstRun = false;   // or a step, which begins after it
	unsigned pointerEvents = 0; // bits by PointerKind; the others pass on to what holds the object
	bool takesTriggers = false; // overrides one of the OnTrigger... callbacks
	const RecordType *fields = nullptr;
	bool (*includes)(Component &component) = nullptr; // it is of this class, or derived from it
};

// By the class's name; null when no such class was announced.
const ComponentType *FindComponentType(std::string_view name);
// Those of that name, of all classes.
const std::vector<Handler> &FindHandlers(std::string_view name);

namespace detail {

// The class's name as it stands in the code.
std::string TypeName(const std::type_info &type);
ComponentType &NewComponentType(const std::type_info &info);

template<class T>
T *As(Component *component);

template<class T>
ComponentType &MakeType()
{
	ComponentType &type = NewComponentType(typeid(T));
	if constexpr(std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
		type.create = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
		type.copy = [](const Component &original) -> std::unique_ptr<Component> {
			return std::make_unique<T>(static_cast<const T &>(original));
		};
	}
	type.includes = [](Component &component) { return As<T>(&component) != nullptr; };
	using Inherited = void (Component::*)();
	type.has[int(Callback::PhysicsStep)] = !std::is_same_v<decltype(&T::OnPhysicsStep), Inherited>;
	type.has[int(Callback::Step)] = !std::is_same_v<decltype(&T::OnStep), Inherited>;
	type.has[int(Callback::LateStep)] = !std::is_same_v<decltype(&T::OnLateStep), Inherited>;
	type.hasFirstRun = !std::is_same_v<decltype(&T::OnFirstRun), Inherited> || type.has[int(Callback::PhysicsStep)] ||
	                   type.has[int(Callback::Step)] || type.has[int(Callback::LateStep)];
	using Ignored = void (Component::*)(PointerEvent &);
	const bool pointer[] = {
	        !std::is_same_v<decltype(&T::OnPointerEnter), Ignored>, !std::is_same_v<decltype(&T::OnPointerLeave), Ignored>,
	        !std::is_same_v<decltype(&T::OnPointerPress), Ignored>, !std::is_same_v<decltype(&T::OnPointerRelease), Ignored>,
	        !std::is_same_v<decltype(&T::OnPointerClick), Ignored>, !std::is_same_v<decltype(&T::OnBeginDrag), Ignored>,
	        !std::is_same_v<decltype(&T::OnDrag), Ignored>,         !std::is_same_v<decltype(&T::OnEndDrag), Ignored>,
	        !std::is_same_v<decltype(&T::OnDrop), Ignored>,         !std::is_same_v<decltype(&T::OnScroll), Ignored>};
	for(unsigned kind = 0; kind < std::size(pointer); kind++)
		type.pointerEvents |= unsigned(pointer[kind]) << kind;
	using Trigger = void (Component::*)(Component &);
	type.takesTriggers = !std::is_same_v<decltype(&T::OnTriggerEnter), Trigger> ||
	                     !std::is_same_v<decltype(&T::OnTriggerStay), Trigger> ||
	                     !std::is_same_v<decltype(&T::OnTriggerExit), Trigger>;
	return type;
}

template<class T>
ComponentType &MutableTypeOf()
{
	static ComponentType &type = MakeType<T>();
	return type;
}

// Whether components of one class are also of another. The answer never changes, so a
// table by class keeps it and a look-up costs no run-time type walk.
template<class T>
T *As(Component *component)
{
	enum : char { Unknown, Yes, No };
	static std::vector<char> known;
	size_t id = size_t(component->GetType().id);
	if(id >= known.size())
		known.resize(id + 64, Unknown);
	if(known[id] == Unknown)
		known[id] = dynamic_cast<T *>(component) ? Yes : No;
	return known[id] == Yes ? static_cast<T *>(component) : nullptr;
}

template<class T>
bool SetComponentLink(void *self, Component *component)
{
	T *target = As<T>(component);
	if(target)
		*static_cast<Handle<T> *>(self) = target;
	return target != nullptr;
}

struct TypeRegistrar {
	TypeRegistrar(ComponentType &type, const char *name, const RecordType *fields);
	TypeRegistrar(ComponentType &type, std::vector<Handler> handlers);
};

template<class Value>
struct Taken {
	static constexpr ArgumentKind kKind = std::is_same_v<Value, bool>    ? ArgumentKind::Bool
	                                      : std::is_same_v<Value, int>   ? ArgumentKind::Int
	                                      : std::is_same_v<Value, float> ? ArgumentKind::Float
	                                                                     : ArgumentKind::Text;
	static Value From(const Argument &argument) { return std::get<Value>(argument); }
};

template<class T>
struct Taken<Handle<T>> {
	static constexpr ArgumentKind kKind = ArgumentKind::Element;
	static Handle<T> From(const Argument &argument)
	{
		const Obj &element = std::get<Obj>(argument);
		if constexpr(std::is_same_v<T, Object>)
			return element;
		else
			return element ? element->template Get<T>() : Handle<T>();
	}
};

template<class T, auto Method, class... Values>
void Invoke(Component &component, Values... values)
{
	T &self = static_cast<T &>(component);
	if constexpr(std::is_same_v<decltype((self.*Method)(std::move(values)...)), Routine>)
		component.StartRoutine((self.*Method)(std::move(values)...));
	else
		(self.*Method)(std::move(values)...);
}

template<class T, auto Method>
struct HandlerCall;

template<class T, class C, class Result, Result (C::*Method)()>
struct HandlerCall<T, Method> {
	static constexpr ArgumentKind kTakes = ArgumentKind::None;
	static void Call(Component &component, const Argument &) { Invoke<T, Method>(component); }
};

template<class T, class C, class Result, class Value, Result (C::*Method)(Value)>
struct HandlerCall<T, Method> {
	using Taker = Taken<std::remove_cvref_t<Value>>;
	static constexpr ArgumentKind kTakes = Taker::kKind;
	static void Call(Component &component, const Argument &argument) { Invoke<T, Method>(component, Taker::From(argument)); }
};

template<class T, class C, class Result, class Cell, Result (C::*Method)(Cell, int)>
struct HandlerCall<T, Method> {
	static constexpr ArgumentKind kTakes = ArgumentKind::Cell;
	static void Call(Component &component, const Argument &argument)
	{
		const auto &[cell, row] = std::get<CellOfRow>(argument);
		Invoke<T, Method>(component, cell, row);
	}
};

} // namespace detail

template<class T>
const ComponentType &TypeOf()
{
	return detail::MutableTypeOf<T>();
}

// --- Object's and Component's look-ups by class.

template<class T>
Handle<T> Object::Add()
{
	return static_cast<T *>(Add(TypeOf<T>()));
}

template<class T>
Handle<T> Object::Get() const
{
	for(Component *component : m_Components)
		if(T *found = detail::As<T>(component); found && !component->m_Destroyed)
			return found;
	return {};
}

template<class T>
Handle<T> Object::GetOrAdd()
{
	Handle<T> found = Get<T>();
	return found ? found : Add<T>();
}

template<class T>
std::vector<Handle<T>> Object::GetAll() const
{
	std::vector<Handle<T>> all;
	for(Component *component : m_Components)
		if(T *found = detail::As<T>(component); found && !component->m_Destroyed)
			all.push_back(found);
	return all;
}

template<class T>
Handle<T> Object::GetAbove() const
{
	for(const Object *object = this; object; object = object->m_Parent)
		if(Handle<T> found = object->Get<T>())
			return found;
	return {};
}

template<class T>
Handle<T> Object::GetBelow(bool includeInactive) const
{
	if(m_Destroyed || (!includeInactive && !m_Active))
		return {};
	if(Handle<T> found = Get<T>())
		return found;
	for(const Object *child : m_Children)
		if(Handle<T> found = child->GetBelow<T>(includeInactive))
			return found;
	return {};
}

template<class T>
std::vector<Handle<T>> Object::GetAllBelow(bool includeInactive) const
{
	std::vector<Handle<T>> all;
	auto walk = [&](auto &&self, const Object *object) -> void {
		if(object->m_Destroyed || (!includeInactive && !object->m_Active))
			return;
		for(Handle<T> &found : object->GetAll<T>())
			all.push_back(found);
		for(const Object *child : object->m_Children)
			self(self, child);
	};
	walk(walk, this);
	return all;
}

template<class T>
Handle<T> Object::Find(std::string_view path) const
{
	const Obj found = Find(path);
	return found ? found->Get<T>() : nullptr;
}

template<class T>
Handle<T> Component::Get() const
{
	return m_Object->Get<T>();
}

template<class T>
Handle<T> Component::Find(std::string_view path) const
{
	return m_Object->Find<T>(path);
}

} // namespace engine

#define COMPONENT(Type, ...) RECORD(Type __VA_OPT__(, ) __VA_ARGS__) COMPONENT_REGISTRAR(Type)
// The base's fields can be set too.
#define COMPONENT_EXTENDS(Type, Base, ...) RECORD_EXTENDS(Type, Base __VA_OPT__(, ) __VA_ARGS__) COMPONENT_REGISTRAR(Type)
#define COMPONENT_REGISTRAR(Type)                                                                                                \
	namespace {                                                                                                                  \
	const engine::detail::TypeRegistrar UNIQUE_NAME(registrar){engine::detail::MutableTypeOf<Type>(), #Type,                     \
	                                                           &engine::RecordOf<Type>()};                                       \
	}

#define HANDLER_ENTRY(Type, Name)                                                                                                \
	{#Name, &engine::detail::HandlerCall<Type, &Type::Name>::Call, engine::detail::HandlerCall<Type, &Type::Name>::kTakes},
#define HANDLERS(Type, ...)                                                                                                      \
	namespace {                                                                                                                  \
	const engine::detail::TypeRegistrar UNIQUE_NAME(handlers){engine::detail::MutableTypeOf<Type>(),                             \
	                                                          {FOR_EACH(HANDLER_ENTRY, Type, __VA_ARGS__)}};                     \
	}
