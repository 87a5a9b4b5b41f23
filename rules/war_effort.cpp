/*
 * Yields a bonus only for an entry that the player owns and the status table lists; an owned one
 * without a row counts as 0.
 */
#include "rules/war_effort.h"

#include <algorithm>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"

float WarEffortValue(std::string_view index)
{
	const auto &owned = Player().BuildingData.NavalCommandData.WarEffortList;
	if(std::find(owned.begin(), owned.end(), index) == owned.end())
		return 0;
	const auto &effort = FindIndex(Tables().WarEffortStatusList, index);
	return effort ? effort->Value : 0;
}
