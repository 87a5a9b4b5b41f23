#pragma once
// Finding an entry of a list of records by its key. Keys are compared whole and the first match counts; a key
// that nothing bears gives an empty reference. What is found lies in the list: copy the Ref before that changes.
//
// A ship's calculation looks up some sixty keys, many in lists of hundreds. So the place where a key was
// found last is remembered, and counts only while the list is as long and the entry there still bears the key:
// lists may change freely and nobody has to keep an index up to date.

#include <array>
#include <functional>

#include "core/records/common.h"

inline uint32_t &LastPlace(const void *list, size_t length, std::string_view key)
{
	struct Memory {
		size_t question = 0;
		uint32_t place = 0;
	};
	static std::array<Memory, 4096> memories;
	const size_t question = std::hash<std::string_view>()(key) ^ (reinterpret_cast<size_t>(list) >> 4) ^ (length << 44);
	Memory &memory = memories[question % memories.size()];
	if(memory.question != question) // another's place could be that of a later match
		memory = {question, 0};
	return memory.place;
}

template<class T, class Base>
const Ref<T> &FindBy(const Records<T> &list, std::string Base::*field, std::string_view key)
{
	auto bears = [&](const Ref<T> &entry) { return entry && (*entry).*field == key; };
	uint32_t &place = LastPlace(&list, list.size(), key);
	if(place < list.size() && bears(list[place]))
		return list[place];
	for(size_t i = 0; i < list.size(); i++)
		if(bears(list[i])) {
			place = uint32_t(i);
			return list[i];
		}
	static const Ref<T> none;
	return none;
}

template<class T>
const Ref<T> &FindIndex(const Records<T> &list, std::string_view index)
{
	return FindBy(list, &T::Index, index);
}

template<class T>
const Ref<T> &FindInstance(const Records<T> &list, std::string_view id)
{
	return FindBy(list, &T::InstanceId, id);
}

// The list's entry at that position, or the nearest one it has: what grows past the end of its table stays at
// the last entry. An empty list gives zero.
template<class T>
T Nearest(const std::vector<T> &list, int position)
{
	return list.empty() ? T() : list[size_t(std::clamp(position, 0, int(list.size()) - 1))];
}
