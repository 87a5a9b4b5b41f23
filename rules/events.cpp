#include "rules/events.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"

namespace {

// "20260501"
DateTime Day(const std::string &digits)
{
	return digits.size() == 8 ? DateTime::Parse(digits.substr(0, 4) + "-" + digits.substr(4, 2) + "-" + digits.substr(6, 2))
	                          : DateTime();
}

} // namespace

DateTime EventEnd(const EventStatus_Basic &event) { return Day(event.EndDate).AddDays(1); }

bool IsEventRunning(const EventStatus_Basic &event, DateTime utcNow)
{
	return !event.StartDate.empty() && Day(event.StartDate) < utcNow && utcNow < EventEnd(event);
}

const EventStatus_Boost *RunningBoost(int number, DateTime utcNow)
{
	constexpr double kSeconds = kBoostDays * 86400;
	const ServerRefreshData &refresh = Tables().ServerRefreshData;
	const double passed = utcNow.SecondsSince(refresh.EventBuffLastTime);
	if(refresh.EventBuffNum != number || passed <= 0 || passed >= kSeconds)
		return nullptr;
	for(const Ref<EventStatus_Boost> &boost : Tables().Event.BoostEventStatusList)
		if(boost && boost->Number == number)
			return boost.get();
	return nullptr;
}
