/*
 * Raises the account's level from experience, with its diamonds, and tells whether a timed item
 * still runs.
 */
#include "rules/account_level.h"

#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/account.h"
#include "rules/resources.h"

int AddAccountExperience(int exp)
{
	PlayerData &player = Player().PlayerData;
	const int before = player.Level;
	player.Experience += exp;
	// The need is worked out anew for each level. From level 1 with 45 points, 20 go, 20 more go,
	// and 5 remain at level 3.
	for(int needed; player.Experience >= (needed = StaticFunction::GetAccountRequireExp(player.Level)); player.Level++)
		player.Experience -= needed;
	const int levels = player.Level - before;
	if(levels > 0) {
		ChangeResource(ResourceStack(kDiamonds), levels * kDiamondsPerLevel, true, {});
		Player().AnalyticsStatus["PlayerLevel"] = player.Level;
	}
	return levels;
}

bool IsTimerGroupRunning(std::string_view name, DateTime utcNow)
{
	const auto &timer = FindBy(Player().TimerGroupList, &TimerGroup::Name, name);
	if(!timer)
		return false;
	if(timer->RecordType == "Record")
		return utcNow <= timer->Time;
	// "Limit" ends at its time and "Record" just after it; other types don't end.
	return timer->RecordType != "Limit" || utcNow < timer->Time;
}
