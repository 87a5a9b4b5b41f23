#pragma once
// Takes a newer state of a record over without replacing the record, so that whoever holds
// it, or a part of it, sees the new values.

#include "engine/data/record.h"

namespace engine {

// Turns `now` into `truth`. Shared records in lists stay the same objects: they are found
// again by their InstanceId, else by their Index, else by their place.
//
// With a `base`, the state that `truth` grew from, whatever changed in `now` since then is
// kept: counts and counters by their difference, entries that were added or removed, and
// any other value as it is.
void MergeValue(const ValueType &type, void *now, const void *base, const void *truth);
bool SameValue(const ValueType &type, const void *a, const void *b);

template<class T>
void Merge(T &now, const T *base, const T &truth)
{
	MergeValue(ValueOf<T>(), &now, base, &truth);
}

} // namespace engine
