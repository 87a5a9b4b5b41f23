#pragma once
// Which tables and records the rules work on. Specs and rules are written once and have two users: the game works on
// what it holds in memory, the back end on the account it is serving. Each points here while it works; the latest one
// counts. So keep nothing that Player() gave over a call of the back end: it may be the other side's.

struct GameTables;
struct PlayerRecords;

GameTables &Tables();
PlayerRecords &Player();

class RecordsInForce {
public:
	RecordsInForce(GameTables &tables, PlayerRecords &player);
	~RecordsInForce();
	RecordsInForce(const RecordsInForce &) = delete;
	RecordsInForce &operator=(const RecordsInForce &) = delete;
};
