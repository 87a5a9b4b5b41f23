#pragma once
// A long-time player's account made from the packaged tables, and ships of it with every source of bonuses
// filled: what reports and measurements look at.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "specs/calculate_ship.h"
#include "specs/surroundings.h"

class SampleFleet : public BattleInfo_Fleet {
public:
	GameTables tables;
	PlayerRecords player;

	SampleFleet();
	~SampleFleet();
	SampleFleet(const SampleFleet &) = delete;

	// Sends one ship of that type to the front line, fitted with whatever its class can carry.
	Ref<PossessionShip> Fit(const std::string &index, int level = 100);

private:
	void FillInventory();

	RecordsInForce m_InForce{tables, player};
};
