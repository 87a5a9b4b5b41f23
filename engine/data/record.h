#pragma once
// One description of a record's fields serves JSON, scene files and look-ups by name.
// The struct stands in a header; its .cpp names the fields once, in their order:
//
//     struct CrewData { std::string Index; int Level = 1; std::vector<Ref<Skill>> Skills; };
//     RECORD(CrewData, Index, Level, Skills)
//     RECORD_EXTENDS(OfficerData, CrewData, Rank)   // the base's fields come first
//     RECORD_ENUM(Legion, Neutral, Ally, Enemy)
//
// The tables behind it are plain data, so that reading and writing are written once and
// not generated for every type.

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/handle.h"
#include "engine/core/math.h"
#include "engine/data/datetime.h"
#include "engine/data/for_each.h"
#include "engine/data/ordered_map.h"

namespace engine {

// A record that others hold on to. May be empty.
template<class T>
using Ref = std::shared_ptr<T>;

enum class ValueKind : uint8_t {
	Bool,
	Int,
	UInt,
	Long,
	Float,
	Double,
	Text,
	Time,
	Enum,
	Record, // a nested struct
	Shared, // Ref<T>
	List,   // std::vector<T>
	Flags,  // std::vector<bool>
	Map,    // OrderedMap<T>: text keys in insertion order
	Vector2,
	Vector3,
	Rotation,
	Colour,
	ObjectLink,
	ComponentLink, // handles: layouts write them as paths
	Other          // has no text form: never read or written
};

struct RecordType;
struct EnumType;
struct ComponentType;

// How a value of one C++ type is reached, without knowing the type.
struct ValueType {
	ValueKind kind = ValueKind::Other;
	size_t size = 0;
	const RecordType &(*record)() = nullptr;    // Record
	const EnumType &(*enumeration)() = nullptr; // Enum; its values are 32-bit
	const ValueType &(*element)() = nullptr;    // Shared, List, Map
	void (*assign)(void *to, const void *from) = nullptr;
	std::shared_ptr<void> (*fresh)() = nullptr; // a new value, default constructed
	// List and Map.
	size_t (*count)(const void *self) = nullptr;
	void *(*at)(void *self, size_t index) = nullptr;
	void *(*append)(void *self) = nullptr; // List: the new element
	void (*clear)(void *self) = nullptr;
	void (*reserve)(void *self, size_t count) = nullptr;
	void *(*insert)(void *self, std::string &&key) = nullptr; // Map: the value at the key, new or not
	const std::string &(*keyAt)(const void *self, size_t index) = nullptr;
	// Flags.
	bool (*flagAt)(const void *self, size_t index) = nullptr;
	void (*appendFlag)(void *self, bool flag) = nullptr;
	// Shared.
	void *(*target)(const void *self) = nullptr; // null when empty
	void *(*make)(void *self) = nullptr;         // a new one, default constructed
	void (*reset)(void *self) = nullptr;
	void (*separate)(void *self) = nullptr; // points to a copy of its own
	// ComponentLink: puts a component into the handle when it is of the right class.
	bool (*setComponent)(void *self, Component *component) = nullptr;
};

template<class T>
const ValueType &ValueOf();

struct Field {
	const char *name;
	size_t offset;
	const ValueType &(*type)();
	void *In(void *record) const { return static_cast<char *>(record) + offset; }
	const void *In(const void *record) const { return static_cast<const char *>(record) + offset; }
};

struct RecordType {
	std::string name;
	std::vector<Field> fields;
	RecordType(const char *name, std::vector<Field> own, const RecordType *base = nullptr);
	const Field *Find(std::string_view field) const;

private:
	std::vector<std::pair<std::string_view, int>> m_ByName; // sorted
};

struct EnumType {
	std::string name;
	std::vector<std::pair<const char *, int>> values;
	const char *NameOf(int value) const; // "" when it has none
	bool Find(std::string_view text, int &value) const;
};

// RECORD and RECORD_ENUM define these for each type; one that was not described does not link.
template<class T>
const RecordType &RecordOf();
template<class T>
const EnumType &EnumOf();

template<class E>
const char *EnumName(E value)
{
	return EnumOf<E>().NameOf(int(value));
}
// The enumerator of that name, else the fallback.
template<class E>
E EnumParse(std::string_view text, E fallback = E())
{
	int value = 0;
	return EnumOf<E>().Find(text, value) ? E(value) : fallback;
}

} // namespace engine

#include "engine/data/value_types.h"

// Inside a class: its description may reach private fields, so that setters can watch over them.
#define RECORD_ACCESS                                                                                                            \
	template<class AnyRecord>                                                                                                    \
	friend const engine::RecordType &engine::RecordOf()

#define RECORD_FIELD(Type, Name) {#Name, offsetof(Type, Name), &engine::ValueOf<decltype(Type::Name)>},
#define RECORD(Type, ...) RECORD_WITH(Type, nullptr __VA_OPT__(, ) __VA_ARGS__)
#define RECORD_EXTENDS(Type, Base, ...) RECORD_WITH(Type, &engine::RecordOf<Base>() __VA_OPT__(, ) __VA_ARGS__)
#define RECORD_WITH(Type, base, ...)                                                                                             \
	template<>                                                                                                                   \
	const engine::RecordType &engine::RecordOf<Type>()                                                                           \
	{                                                                                                                            \
		static const engine::RecordType type(#Type, {FOR_EACH(RECORD_FIELD, Type, __VA_ARGS__)}, base);                          \
		return type;                                                                                                             \
	}

#define RECORD_ENUMERATOR(Type, Name) {#Name, int(Type::Name)},
#define RECORD_ENUM(Type, ...)                                                                                                   \
	template<>                                                                                                                   \
	const engine::EnumType &engine::EnumOf<Type>()                                                                               \
	{                                                                                                                            \
		static const engine::EnumType type{#Type, {FOR_EACH(RECORD_ENUMERATOR, Type, __VA_ARGS__)}};                             \
		return type;                                                                                                             \
	}
