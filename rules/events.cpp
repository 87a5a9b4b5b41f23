/*
 * Turns the eight-digit dates of events into moments and answers whether an event or a boost is in
 * force at the time the caller passes in. It also finds the player's record of an event or creates
 * it on first use, so a lookup alone can lengthen the player's list.
 */
#include "rules/events.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"

namespace {

// "20260501"
DateTime Day(const std::string &digits)
{
	return digits.size() == 8 ? DateTime::Parse(digits.substr(0, 4) + "-" + digits.substr(4, 2) + "-" + digits.substr(6, 2))
	                          : DateTime();
}

} // namespace

// An `EndDate` of "20260501" gives midnight of 2 May, so the last day counts in full.
DateTime EventEnd(const EventStatus_Basic &event) { return Day(event.EndDate).AddDays(1); }

bool IsEventRunning(const EventStatus_Basic &event, DateTime utcNow)
{
	return !event.StartDate.empty() && Day(event.StartDate) < utcNow && utcNow < EventEnd(event);
}

EventInfomation &EventRecord(std::string_view index)
{
	Records<EventInfomation> &records = Player().PlayerData.EventInfoList;
	if(const auto &found = FindIndex(records, index))
		return *found;
	// Records are held by pointer, so the reference returned stays good when the list grows later.
	EventInfomation &record = *records.emplace_back(std::make_shared<EventInfomation>());
	record.Index = index;
	if(const auto &event = FindIndex(Tables().Event.EventStatusList, index); event && !event->StartDate.empty())
		record.EventEndTime = EventEnd(*event);
	return record;
}

bool IsBlank(const EventInfomation &record)
{
	// Entries whose value is 0 don't count, so a record can hold keys and still be blank.
	return record.RewardList.empty() &&
	       std::all_of(record.RewardDic.begin(), record.RewardDic.end(), [](const auto &entry) { return entry.second == 0; });
}

const EventStatus_Boost *RunningBoost(int number, DateTime utcNow)
{
	constexpr double kSeconds = kBoostDays * 86400;
	const ServerRefreshData &refresh = Tables().ServerRefreshData;
	// A start that still lies ahead gives a negative number, which counts as not in force.
	const double passed = utcNow.SecondsSince(refresh.EventBuffLastTime);
	if(refresh.EventBuffNum != number || passed <= 0 || passed >= kSeconds)
		return nullptr;
	for(const Ref<EventStatus_Boost> &boost : Tables().Event.BoostEventStatusList)
		if(boost && boost->Number == number)
			return boost.get();
	return nullptr;
}
