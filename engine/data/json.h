#pragma once
// JSON straight into records and back, by the descriptions of record.h.
//
// Members have exactly their field's name and are written in the order of declaration. A
// missing member keeps the value that the constructor gave, an unknown one is passed over,
// and null empties texts, lists, maps and shared records. Enumerations are written as
// numbers and read as number or name. Vectors are objects of x, y, z (or lists).

#include <string>
#include <string_view>

#include "engine/data/file.h"
#include "engine/data/record.h"

namespace engine {

enum class UnknownMembers {
	Ignore, // what peers send may hold more than this version knows
	Refuse  // in our own content it is a slip of the pen
};

void ReadJson(const ValueType &type, void *value, std::string_view text, std::string_view source,
              UnknownMembers unknown = UnknownMembers::Ignore);
void WriteJson(const ValueType &type, const void *value, std::string &out);

// The source is only a name for messages.
template<class T>
T FromJson(std::string_view text, std::string_view source = "JSON")
{
	T value{};
	ReadJson(ValueOf<T>(), &value, text, source);
	return value;
}

// A file of our own content: comments are allowed, unknown members are errors.
template<class T>
T FromJsonFile(const std::string &path)
{
	T value{};
	ReadJson(ValueOf<T>(), &value, ReadFile(path), path, UnknownMembers::Refuse);
	return value;
}

template<class T>
std::string ToJson(const T &value)
{
	std::string out;
	WriteJson(ValueOf<T>(), &value, out);
	return out;
}

} // namespace engine
