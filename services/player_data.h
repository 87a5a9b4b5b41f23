#pragma once
// How a player's records travel and are stored: one JSON text a key. Both ends use this one
// list, and bring a newer state into records that others hold on to.

#include <string>
#include <string_view>
#include <vector>

#include "core/records/player_records.h"

struct StoredRecord {
	struct Part {
		const ValueType &(*Type)();
		void *(*In)(PlayerRecords &records);
	};
	const char *Key;
	const char *AnswerKey;   // under which the answer to a batch replaces it
	std::vector<Part> Parts; // "ShipList" fills two lists, every other key one field
};

// In the order in which they are read: some need what was read before them.
const std::vector<StoredRecord> &StoredRecords();
// What answers bring and nobody stores: the leaderboards.
const std::vector<StoredRecord> &PassingRecords();
// Of either list, by the field that it fills; throws for a field that never travels.
const StoredRecord &RecordAt(const PlayerRecords &records, const void *field);
// By the longest word of the list that the key contains; null when it contains none.
const StoredRecord *FindRecord(std::string_view key);

// With a list for misfits, what another version has stored is taken as far as it fits: see ReadWhatFits.
void ReadRecord(const StoredRecord &record, PlayerRecords &records, const std::string &json,
                std::vector<std::string> *misfits = nullptr);
std::string WriteRecord(const StoredRecord &record, const PlayerRecords &records);
// See engine/data/merge.h. Without a base the newer state is taken over whole.
void MergeRecord(const StoredRecord &record, PlayerRecords &now, const PlayerRecords *base, const PlayerRecords &truth);
bool SameRecord(const StoredRecord &record, const PlayerRecords &a, const PlayerRecords &b);

// Moves every time that is set.
void MoveTimes(PlayerRecords &records, double seconds);
bool HasUnreadableTime(const PlayerRecords &records); // one that would not come back from its text

// Carriers are stored among the other ships and held apart from them, in reverse order.
void SplitCarriers(PlayerRecords &records);
