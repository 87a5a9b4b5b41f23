/*
 * Keeps a stack of the tables and player records in force, and Tables() and Player() read its top.
 * Constructing a RecordsInForce pushes a pair and destroying it takes that pair away, which brings
 * back the one before. The pairs are pointers, so the caller's objects have to outlive the
 * RecordsInForce.
 */
#include "core/records/in_force.h"

#include <algorithm>

#include "core/records/game_tables.h"
#include "core/records/player_records.h"

namespace {

// The owner serves only to recognise the entry again and is never followed.
struct Entry {
	const RecordsInForce *owner;
	GameTables *tables;
	PlayerRecords *player;
};
std::vector<Entry> s_Entries;
// A copy of the last entry, not a reference into the vector, which may move its elements as it
// grows. Its pointers are both set or both null.
Entry s_Latest{};

// Before anyone has signed in there is nothing: empty tables and an empty player.
Entry &Nobody()
{
	// Built on the first call and kept until the program ends. What is written to them while
	// nothing is in force is still there the next time.
	static GameTables tables;
	static PlayerRecords player;
	static Entry nobody{nullptr, &tables, &player};
	return nobody;
}

} // namespace

GameTables &Tables() { return *(s_Latest.tables ? s_Latest : Nobody()).tables; }
PlayerRecords &Player() { return *(s_Latest.player ? s_Latest : Nobody()).player; }

RecordsInForce::RecordsInForce(GameTables &tables, PlayerRecords &player)
{
	s_Latest = s_Entries.emplace_back(Entry{this, &tables, &player});
}

RecordsInForce::~RecordsInForce()
{
	// Removal goes by owner and not from the end, so the order of destruction is free. With A and
	// then B in force, destroying A first leaves B as the latest.
	std::erase_if(s_Entries, [this](const Entry &entry) { return entry.owner == this; });
	// Needed after each removal, as the copy would otherwise go on pointing to records that may be
	// gone.
	s_Latest = s_Entries.empty() ? Entry{} : s_Entries.back();
}
