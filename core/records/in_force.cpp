#include "core/records/in_force.h"

#include <algorithm>

#include "core/records/game_tables.h"
#include "core/records/player_records.h"

namespace {

struct Entry {
	const RecordsInForce *owner;
	GameTables *tables;
	PlayerRecords *player;
};
std::vector<Entry> s_Entries;

} // namespace

// Before anyone has signed in there is nothing: empty tables and an empty player.
GameTables &Tables()
{
	static GameTables none;
	return s_Entries.empty() ? none : *s_Entries.back().tables;
}

PlayerRecords &Player()
{
	static PlayerRecords nobody;
	return s_Entries.empty() ? nobody : *s_Entries.back().player;
}

RecordsInForce::RecordsInForce(GameTables &tables, PlayerRecords &player) { s_Entries.push_back({this, &tables, &player}); }

RecordsInForce::~RecordsInForce()
{
	std::erase_if(s_Entries, [this](const Entry &entry) { return entry.owner == this; });
}
