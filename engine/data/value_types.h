#pragma once
// The table of each C++ type that a record's field may have. Included by record.h.

#include "engine/data/record.h"

namespace engine {
namespace detail {

// These traits match a container or handle by partial specialisation and name the type inside;
// Describe asks them.
template<class T>
struct IsList : std::false_type {};
template<class T>
struct IsList<std::vector<T>> : std::true_type {
	using Element = T;
};
template<class T>
struct IsMap : std::false_type {};
template<class T>
struct IsMap<OrderedMap<T>> : std::true_type {
	using Element = T;
};
template<class T>
struct IsShared : std::false_type {};
template<class T>
struct IsShared<std::shared_ptr<T>> : std::true_type {
	using Element = T;
};
template<class T>
struct IsHandle : std::false_type {};
template<class T>
struct IsHandle<Handle<T>> : std::true_type {
	using Target = T;
};

// The lambdas capture nothing, so they turn into plain function pointers. Each casts self back to
// T, so it must be given the address of a value of exactly that type.
template<class T>
ValueType DescribeList()
{
	ValueType type{ValueKind::List, sizeof(T)};
	type.element = &ValueOf<typename IsList<T>::Element>;
	type.count = [](const void *self) { return static_cast<const T *>(self)->size(); };
	// An element's address from here or from append holds only until the vector reallocates.
	type.at = [](void *self, size_t index) -> void * { return &(*static_cast<T *>(self))[index]; };
	type.append = [](void *self) -> void * { return &static_cast<T *>(self)->emplace_back(); };
	type.clear = [](void *self) { static_cast<T *>(self)->clear(); };
	type.reserve = [](void *self, size_t count) { static_cast<T *>(self)->reserve(count); };
	return type;
}

// The bits of a std::vector<bool> have no addresses.
template<class T>
ValueType DescribeFlags()
{
	// element, at and append stay null, so the bits go through flagAt and appendFlag by value.
	ValueType type{ValueKind::Flags, sizeof(T)};
	type.count = [](const void *self) { return static_cast<const T *>(self)->size(); };
	type.clear = [](void *self) { static_cast<T *>(self)->clear(); };
	type.flagAt = [](const void *self, size_t index) -> bool { return (*static_cast<const T *>(self))[index]; };
	type.appendFlag = [](void *self, bool flag) { static_cast<T *>(self)->push_back(flag); };
	return type;
}

template<class T>
ValueType DescribeMap()
{
	ValueType type{ValueKind::Map, sizeof(T)};
	type.element = &ValueOf<typename IsMap<T>::Element>;
	type.count = [](const void *self) { return static_cast<const T *>(self)->size(); };
	type.at = [](void *self, size_t index) -> void * { return &static_cast<T *>(self)->At(index).second; };
	type.keyAt = [](const void *self, size_t index) -> const std::string & {
		return static_cast<const T *>(self)->At(index).first;
	};
	type.insert = [](void *self, std::string &&key) -> void * { return &(*static_cast<T *>(self))[key]; };
	type.clear = [](void *self) { static_cast<T *>(self)->Clear(); };
	type.reserve = [](void *self, size_t count) { static_cast<T *>(self)->Reserve(count); };
	return type;
}

template<class T>
ValueType DescribeShared()
{
	using Target = typename IsShared<T>::Element;
	ValueType type{ValueKind::Shared, sizeof(T)};
	type.element = &ValueOf<Target>;
	type.target = [](const void *self) -> void * { return static_cast<const T *>(self)->get(); };
	// Only this Ref moves to the new record; others that shared the old one keep it.
	type.make = [](void *self) -> void * { return (*static_cast<T *>(self) = std::make_shared<Target>()).get(); };
	type.reset = [](void *self) { static_cast<T *>(self)->reset(); };
	// For a type that cannot be copied separate stays null, so look before calling.
	if constexpr(std::is_copy_constructible_v<Target>)
		type.separate = [](void *self) {
			// An empty Ref stays empty. The copy is made by Target's copy constructor, so a plain
			// struct's inner Refs still share their records.
			if(T &shared = *static_cast<T *>(self))
				shared = std::make_shared<Target>(*shared);
		};
	return type;
}

template<class T>
bool SetComponentLink(void *self, Component *component);

// The first case that fits wins, so special cases stand before general ones: std::vector<bool> is
// also a list and Handle<Object> also a handle. A type that fits none must be a class and becomes
// a Record.
template<class T>
ValueType Describe()
{
	constexpr size_t size = sizeof(T);
	if constexpr(std::is_same_v<T, bool>)
		return {ValueKind::Bool, size};
	else if constexpr(std::is_same_v<T, int>)
		return {ValueKind::Int, size};
	else if constexpr(std::is_same_v<T, unsigned>)
		return {ValueKind::UInt, size};
	else if constexpr(std::is_same_v<T, int64_t> || std::is_same_v<T, long long>)
		return {ValueKind::Long, size};
	else if constexpr(std::is_same_v<T, float>)
		return {ValueKind::Float, size};
	else if constexpr(std::is_same_v<T, double>)
		return {ValueKind::Double, size};
	else if constexpr(std::is_same_v<T, std::string>)
		return {ValueKind::Text, size};
	else if constexpr(std::is_same_v<T, DateTime>)
		return {ValueKind::Time, size};
	else if constexpr(std::is_same_v<T, Vec2>)
		return {ValueKind::Vector2, size};
	else if constexpr(std::is_same_v<T, Vec3>)
		return {ValueKind::Vector3, size};
	else if constexpr(std::is_same_v<T, Quat>)
		return {ValueKind::Rotation, size};
	else if constexpr(std::is_same_v<T, Color>)
		return {ValueKind::Colour, size};
	else if constexpr(std::is_enum_v<T>) {
		// A plain enum class is an int and passes; one declared as uint8_t stops the build here.
		static_assert(size == 4, "a described enumeration is 32 bits wide");
		ValueType type{ValueKind::Enum, size};
		type.enumeration = &EnumOf<T>;
		return type;
	} else if constexpr(std::is_same_v<T, std::vector<bool>>)
		return DescribeFlags<T>();
	else if constexpr(IsList<T>::value)
		return DescribeList<T>();
	else if constexpr(IsMap<T>::value)
		return DescribeMap<T>();
	else if constexpr(IsShared<T>::value)
		return DescribeShared<T>();
	else if constexpr(std::is_same_v<T, Handle<Object>>)
		return {ValueKind::ObjectLink, size};
	else if constexpr(IsHandle<T>::value) {
		ValueType type{ValueKind::ComponentLink, size};
		type.setComponent = &SetComponentLink<typename IsHandle<T>::Target>;
		return type;
	} else {
		static_assert(std::is_class_v<T>, "a field of this type cannot be described");
		ValueType type{ValueKind::Record, size};
		type.record = &RecordOf<T>;
		return type;
	}
}

} // namespace detail

template<class T>
const ValueType &ValueOf()
{
	static const ValueType type = [] {
		ValueType described = detail::Describe<T>();
		// A type that lacks either ability gets neither function, so both may be null and need a
		// test.
		if constexpr(std::is_copy_assignable_v<T> && std::is_default_constructible_v<T>) {
			described.assign = [](void *to, const void *from) { *static_cast<T *>(to) = *static_cast<const T *>(from); };
			described.fresh = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
		}
		return described;
	}();
	return type;
}

} // namespace engine
