/*
 * Brings a value up to a newer state by walking its type description, keeping what changed locally
 * since a common base. MergeAny sends records, shared pointers, lists and maps to their own
 * functions, which come back to it for their parts. Lists and maps first get keys for their
 * entries; MergeEntries then builds the result in a fresh container that is assigned back. A null
 * base is handed down to all parts and means that the truth wins throughout.
 */
#include "engine/data/merge.h"

#include <cstring>
#include <unordered_map>

#include "engine/data/json.h"

namespace engine {
namespace {

template<class T>
T &As(void *value)
{
	return *static_cast<T *>(value);
}
template<class T>
const T &As(const void *value)
{
	return *static_cast<const T *>(value);
}

void *At(const ValueType &type, const void *list, size_t index) { return type.at(const_cast<void *>(list), index); }

// With counts set, an int is a counter and merged by difference; other kinds ignore the flag or
// decide it anew for their parts.
void MergeAny(const ValueType &type, void *now, const void *base, const void *truth, bool counts);

void MergeRecord(const RecordType &record, void *now, const void *base, const void *truth)
{
	// Only an int field named exactly Count is a counter. With base 5, now 7 and truth 6 it
	// becomes 7 + 6 - 5 = 8.
	for(const Field &field : record.fields)
		MergeAny(field.type(), field.In(now), base ? field.In(base) : nullptr, field.In(truth),
		         field.name == std::string_view("Count"));
}

void MergeShared(const ValueType &type, void *now, const void *base, const void *truth)
{
	const void *newer = type.target(truth);
	// Each ! turns a pointer into empty or not, so this compares only whether both are set, not
	// where they point.
	if(base && !type.target(base) != !type.target(now))
		return; // made or given up since
	if(!newer) {
		type.reset(now);
		return;
	}
	// An object that exists is merged into, not replaced, so its other holders see the new values.
	void *held = type.target(now);
	MergeAny(type.element(), held ? held : type.make(now), base ? type.target(base) : nullptr, newer, false);
}

// --- Entries of a list or map by what they are known by.

using Keys = std::vector<std::string>;

struct Entries {
	const ValueType &type;
	const void *list;
	Keys keys;
	// The keys here are views into the strings of `keys`, which therefore must not change
	// afterwards. Of equal keys the first one keeps its place.
	std::unordered_map<std::string_view, size_t> places;

	Entries(const ValueType &type, const void *list, Keys names) : type(type), list(list), keys(std::move(names))
	{
		for(size_t i = 0; i < keys.size(); i++)
			places.emplace(keys[i], i);
	}
	const void *Find(const std::string &key) const
	{
		auto found = places.find(key);
		return found == places.end() ? nullptr : At(type, list, found->second);
	}
};

const std::string *IdOf(const ValueType &element, const void *entry)
{
	// A shared entry is known by the record it points to; an empty pointer has no id.
	if(element.kind == ValueKind::Shared) {
		const void *target = element.target(entry);
		return target ? IdOf(element.element(), target) : nullptr;
	}
	if(element.kind != ValueKind::Record)
		return nullptr;
	// InstanceId goes first. A record with such a text field isn't asked for its Index, even if
	// the id is empty.
	for(const char *name : {"InstanceId", "Index"})
		if(const Field *field = element.record().Find(name); field && field->type().kind == ValueKind::Text)
			return &As<std::string>(field->In(entry));
	return nullptr;
}

// False when an entry has no id or two share one. Empty entries are told apart by counting them.
bool TakeIds(const ValueType &type, const void *list, Keys &keys)
{
	// Holds views of the ids inside the list, which isn't changed meanwhile.
	std::unordered_map<std::string_view, bool> seen;
	for(size_t i = 0, empty = 0; i < type.count(list); i++) {
		if(!type.element().target(At(type, list, i))) {
			// The first empty entry gets one zero byte as its key, the second two, so the nth
			// empty one here meets the nth in another list.
			keys.push_back(std::string(++empty, '\0'));
			continue;
		}
		const std::string *id = IdOf(type.element(), At(type, list, i));
		// The keys are then only partly filled; MergeList() replaces all three sets.
		if(!id || id->empty() || !seen.emplace(*id, true).second)
			return false;
		keys.push_back(*id);
	}
	return true;
}

Keys Places(size_t count)
{
	Keys keys;
	for(size_t i = 0; i < count; i++)
		keys.push_back(std::to_string(i));
	return keys;
}

Keys Contents(const ValueType &type, const void *list)
{
	Keys keys;
	// Each entry's JSON becomes its key, so entries with the same contents count as the same.
	for(size_t i = 0; i < type.count(list); i++)
		WriteJson(type.element(), At(type, list, i), keys.emplace_back());
	return keys;
}

// `truth` in its order, without what was removed since `base` and with what was added. A slot
// that took something new since keeps it in its place.
template<class Append>
void MergeEntries(const Entries &now, const Entries *base, const Entries &truth, bool counts, Append append)
{
	const ValueType &element = now.type.element();
	const std::shared_ptr<void> untouched = element.fresh(); // what an entry that both sides added grew from
	// Without a target, MergeShared() would see an empty base beside a filled entry, take it as
	// made since, and ignore the truth.
	if(element.kind == ValueKind::Shared)
		element.make(untouched.get());
	// Uses base unchecked, so it may be called only when there is one. The place can come from the
	// base's numbering, hence the bounds test.
	auto isAdded = [&](size_t place) {
		return place < now.keys.size() && !base->Find(now.keys[place]) && !truth.Find(now.keys[place]);
	};
	std::vector<bool> placed(now.keys.size());
	auto keep = [&](size_t place) {
		element.assign(append(now.keys[place]), At(now.type, now.list, place));
		// Keeps the last loop from adding the entry a second time.
		placed[place] = true;
	};
	for(size_t i = 0; i < truth.keys.size(); i++) {
		const std::string &key = truth.keys[i];
		const void *held = now.Find(key), *before = base ? base->Find(key) : nullptr;
		// Removed here since the base, so it doesn't come back. With base a, b, c, now a, x, c and
		// truth a, b, c, the x stands at b's place and is kept there: a, x, c.
		if(before && !held) {
			if(size_t place = base->places.at(key); isAdded(place))
				keep(place);
			continue;
		}
		// Both sides added this key, so each one's share counts: if a fresh counter is 0, now 2
		// and truth 3 give 5.
		if(base && !before)
			before = untouched.get();
		void *slot = append(key);
		// Starts from the present entry, so the merge below can keep its local changes; a new one
		// simply takes the truth.
		if(held)
			element.assign(slot, held);
		MergeAny(element, slot, held ? before : nullptr, At(truth.type, truth.list, i), counts);
	}
	// Additions that found no slot go to the end. Entries that the base knew but the truth lacks
	// were never appended and so disappear.
	for(size_t i = 0; base && i < now.keys.size(); i++)
		if(isAdded(i) && !placed[i])
			keep(i);
}

void MergeMap(const ValueType &type, void *now, const void *base, const void *truth)
{
	auto entries = [&](const void *map) {
		Keys keys;
		for(size_t i = 0; i < type.count(map); i++)
			keys.push_back(type.keyAt(map, i));
		return Entries(type, map, std::move(keys));
	};
	std::shared_ptr<void> merged = type.fresh();
	Entries before = entries(base ? base : merged.get());
	// Numbers directly in a map are counters: base 10, now 12 and truth 15 give 17.
	MergeEntries(entries(now), base ? &before : nullptr, entries(truth), true,
	             [&](const std::string &key) { return type.insert(merged.get(), std::string(key)); });
	type.assign(now, merged.get());
}

void MergeList(const ValueType &type, void *now, const void *base, const void *truth)
{
	const ValueType &element = type.element();
	// Nothing changed here since the base, so the truth can be taken whole. This comes before
	// sameLength, which then ignores the base's length.
	if(base && SameValue(type, now, base))
		base = nullptr;
	bool shared = element.kind == ValueKind::Shared;
	size_t count = type.count(truth);
	bool sameLength = type.count(now) == count && (!base || type.count(base) == count);
	// Lists of plain values are one value, such as a route; blocks in slots are told apart by their place.
	if(!shared && !(element.kind == ValueKind::Record && sameLength)) {
		// A plain list that changed locally is kept whole, not mixed with the truth.
		if(!base)
			type.assign(now, truth);
		return;
	}
	Keys ofNow, ofBase, ofTruth;
	// All lists must be keyed in the same way, so one without usable ids sends all of them to
	// places or contents.
	if(!shared || !TakeIds(type, now, ofNow) || !TakeIds(type, truth, ofTruth) || (base && !TakeIds(type, base, ofBase))) {
		if(sameLength || !base) {
			ofNow = Places(type.count(now));
			ofTruth = Places(count);
			ofBase = Places(base ? type.count(base) : 0);
		} else {
			// With different lengths, places would shift after an insertion; contents still find
			// the unchanged entries.
			ofNow = Contents(type, now);
			ofTruth = Contents(type, truth);
			ofBase = Contents(type, base);
		}
	}
	std::shared_ptr<void> merged = type.fresh();
	type.reserve(merged.get(), count);
	// If the base is null it has no keys either, and a null pointer is passed on in its stead.
	Entries before(type, base, std::move(ofBase));
	MergeEntries(Entries(type, now, std::move(ofNow)), base ? &before : nullptr, Entries(type, truth, std::move(ofTruth)), false,
	             [&](const std::string &) { return type.append(merged.get()); });
	type.assign(now, merged.get());
}

void MergeAny(const ValueType &type, void *now, const void *base, const void *truth, bool counts)
{
	switch(type.kind) {
	case ValueKind::Record:
		return MergeRecord(type.record(), now, base, truth);
	case ValueKind::Shared:
		return MergeShared(type, now, base, truth);
	case ValueKind::List:
		return MergeList(type, now, base, truth);
	case ValueKind::Map:
		return MergeMap(type, now, base, truth);
	case ValueKind::Int:
		if(counts && base) {
			// If nothing changed here, this gives exactly the truth: 5 + 7 - 5 = 7.
			As<int>(now) += As<int>(truth) - As<int>(base);
			return;
		}
		break;
	default:
		break;
	}
	// Flags, texts and other plain values come here: one changed since the base stays, any other
	// takes the truth.
	if(!base || SameValue(type, now, base))
		type.assign(now, truth);
}

bool SameEntries(const ValueType &type, const void *a, const void *b)
{
	size_t count = type.count(a);
	if(count != type.count(b))
		return false;
	// Entries are compared by position, so two maps with the same entries in another order differ.
	// Lists have no keyAt, and their keys are skipped.
	for(size_t i = 0; i < count; i++)
		if((type.keyAt && type.keyAt(a, i) != type.keyAt(b, i)) || !SameValue(type.element(), At(type, a, i), At(type, b, i)))
			return false;
	return true;
}

} // namespace

void MergeValue(const ValueType &type, void *now, const void *base, const void *truth)
{
	MergeAny(type, now, base, truth, false);
}

bool SameValue(const ValueType &type, const void *a, const void *b)
{
	switch(type.kind) {
	case ValueKind::Record:
		return std::all_of(type.record().fields.begin(), type.record().fields.end(),
		                   [&](const Field &field) { return SameValue(field.type(), field.In(a), field.In(b)); });
	case ValueKind::Shared: {
		const void *first = type.target(a), *second = type.target(b);
		// The same object, or two empty pointers, need no look inside; one empty pointer alone
		// makes them different.
		return first == second || (first && second && SameValue(type.element(), first, second));
	}
	case ValueKind::List:
	case ValueKind::Map:
		return SameEntries(type, a, b);
	case ValueKind::Text:
		return As<std::string>(a) == As<std::string>(b);
	// Needs its own case, since comparing the bytes of a vector would compare its pointers and not
	// the flags.
	case ValueKind::Flags:
		return As<std::vector<bool>>(a) == As<std::vector<bool>>(b);
	default:
		// Compares bytes, so 0.0 and -0.0 differ, while a NaN equals one with the same bits.
		return std::memcmp(a, b, type.size) == 0;
	}
}

} // namespace engine
