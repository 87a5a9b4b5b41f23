#pragma once
// Copies of records that share nothing with what they were made from.

#include "engine/data/record.h"

namespace engine {

// Gives the value records of its own, all the way down.
void SeparateRecords(const ValueType &type, void *value);

template<class T>
T DeepCopy(const T &origin)
{
	T copy(origin);
	SeparateRecords(ValueOf<T>(), &copy);
	return copy;
}

template<class T>
Ref<T> DeepCopy(const Ref<T> &origin)
{
	return origin ? std::make_shared<T>(DeepCopy(*origin)) : nullptr;
}

} // namespace engine
