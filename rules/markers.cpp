/*
 * Keeps one-time markers as strings in the player's tutorial list.
 */
#include "rules/markers.h"

#include "core/records/in_force.h"
#include "core/records/player_records.h"

bool HasMarker(std::string_view marker) { return std::ranges::count(Player().PlayerData.CompleteTutorialIndex, marker) > 0; }

bool SetMarker(const std::string &marker, DateTime utcNow)
{
	// Comes first, so that a repeated call adds neither a second marker nor a second store timer.
	if(HasMarker(marker))
		return false;
	Player().PlayerData.CompleteTutorialIndex.push_back(marker);
	if(marker == kStoreMarker)
		Player().TimerGroupList.push_back(std::make_shared<TimerGroup>(TimerGroup{"OpenStore", "", "Record", utcNow}));
	return true;
}
