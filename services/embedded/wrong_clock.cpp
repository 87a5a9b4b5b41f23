#include "services/embedded/wrong_clock.h"

#include "services/player_data.h"

bool FollowClockBack(PlayerRecords &player, DateTime now)
{
	const DateTime lastDay = player.LimitData.DailyLimit.LastCheckTime;
	if(lastDay <= now)
		return false;
	MoveTimes(player, now.Date().SecondsSince(lastDay));
	return true;
}
