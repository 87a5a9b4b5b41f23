#pragma once
// How the game tells the back end what the player did. A kind of write is spelt once, in the
// header of the rule that both sides apply:
//
//     constexpr WriteKind kPartLockWrite{"Part", "PartLock"};                             // rules/fitting.h
//     ReplaceWrite(kPartLockWrite, "TargetID", {{"TargetID", id}, {"isLock", true}});     // the screen
//     const WriteHandler lock(kPartLockWrite, [](WriteCall &write) { ... });              // the back end
//
// Writes wait in the SendDataList of the records in force until their batch leaves.

#include "core/records/player.h"

struct WriteKind {
	// In place of a type: the writer names it, and one handler takes them all.
	static constexpr std::string_view kAny = "*";

	std::string_view DataType;
	std::string_view ActionType = "";

	// With its open type filled in: WriteKind{kAny, "Building_LevelUp"}.As("Port").
	constexpr WriteKind As(std::string_view type) const
	{
		return DataType == kAny ? WriteKind{type, ActionType} : WriteKind{DataType, type};
	}
	bool Matches(const SendData &write) const;
};

// One argument of a write, in the form in which WriteCall reads it back. Records go as ToJson(record).
struct WriteValue {
	std::string Key, Text;

	WriteValue(const char *key, std::string text) : Key(key), Text(std::move(text)) {}
	WriteValue(const char *key, std::string_view text) : Key(key), Text(text) {}
	WriteValue(const char *key, const char *text) : Key(key), Text(text) {}
	WriteValue(const char *key, bool flag) : Key(key), Text(flag ? "true" : "false") {}
	WriteValue(const char *key, int number) : Key(key), Text(std::to_string(number)) {}
	WriteValue(const char *key, size_t number) : Key(key), Text(std::to_string(number)) {}
	WriteValue(const char *key, float number); // with all the digits that bring the same number back
	WriteValue(const char *key, DateTime time) : Key(key), Text(time.ToString()) {}
	WriteValue(const char *key, const std::vector<std::string> &list);
	WriteValue(const char *key, const std::vector<int> &list);
};
using WriteValues = std::vector<WriteValue>;

// Now, in the whole seconds that a write carries. Whatever goes into a record or a price goes by this
// clock, or the two sides part by a fraction of a second.
DateTime WriteTime();

void QueueWrite(WriteKind kind, const WriteValues &values = {});
// Takes the place of the first waiting write of its kind that has the same value under `key`, or of the first
// of its kind when the key is empty. It joins the queue at its end, behind writes that relied on the old one.
void ReplaceWrite(WriteKind kind, std::string_view key, const WriteValues &values);
// Raises the "Count" of the last waiting write of its kind that has all the values of `same`, which stays where it
// is. Without one since the last write of another kind, it is queued: `same`, the count and `more`.
void AddToWrite(WriteKind kind, const WriteValues &same, int count, const WriteValues &more = {});
// The first waiting write of that kind with all these values, to be edited or looked at; null when none waits.
SendData *WaitingWrite(WriteKind kind, const WriteValues &same = {});
bool HasValues(const SendData &write, const WriteValues &values);
