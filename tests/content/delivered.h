/*
 * Loads the packaged title data into the game's tables for the content tests, while the player's
 * records keep their defaults until a test fills them.
 */
#pragma once
// The game's tables as the back end delivers them, loaded the way the game loads them.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "specs/calculate_ship.h"
#include "specs/equipment_spec.h"
#include "specs/load_tables.h"

struct Delivered {
	Delivered() : TitleData(PackagedTables())
	{
		LoadTexts(TitleData, Tables);
		LoadGameTables(TitleData, Tables);
		// The stages are not read from the title data but from a resource of their own, so they
		// are set after the other tables.
		Tables.StageLevelStatusList =
		        FromJson<LevelEdit_Data>(ReadResource("LevelEdit/LevelEdit_Data.json")).StageLevelStatusList;
	}

	bool HasText(const std::string &key) { return Tables.LocalizingIndex.Find(Tables.LocalizingDataList, key) != nullptr; }

	OrderedMap<std::string> TitleData;
	GameTables Tables;
	PlayerRecords Player;
	RecordsInForce InForce{Tables, Player};
};
