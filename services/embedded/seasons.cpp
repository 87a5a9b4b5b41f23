/*
 * Brings the tables of events and boosts up to the present time. SeasonOf gives a number that
 * changes when they are due again, and OpenSeason rewrites both texts in place, or neither if one
 * is missing. It needs the tables as they came, since a year once written in is no longer found
 * and replaced.
 */
#include "services/embedded/seasons.h"

#include "core/records/events.h"
#include "engine/data/json.h"
#include "rules/events.h"

namespace {

constexpr std::string_view kEveryYear = "2000";                // in the table, for events that come back
constexpr int64_t kBoostTime = kBoostDays * int64_t(86400000); // milliseconds

void SetYear(std::string &text, const std::string &year)
{
	if(size_t place = text.rfind(kEveryYear); place != text.npos)
		text.replace(place, kEveryYear.size(), year);
}

} // namespace

// A year begins within some boost's three days, so it counts as well.
int64_t SeasonOf(DateTime now) { return now.milliseconds / kBoostTime * 2 + now.Year() % 2; }

void OpenSeason(DataMap &tables, DateTime now)
{
	std::string *eventText = tables.Find("EventStatus"), *refreshText = tables.Find("ServerRefreshData");
	if(!eventText || !refreshText)
		return;
	auto events = FromJson<EventStatus>(*eventText, "EventStatus");
	for(const auto &event : events.EventStatusList) {
		if(!event->StartDate.starts_with(kEveryYear))
			continue;
		// The index carries the year too, so it has to change along with the dates.
		for(std::string *text : {&event->Index, &event->StartDate, &event->EndDate})
			SetYear(*text, std::to_string(now.Year()));
	}
	*eventText = ToJson(events);

	// The boosts take turns.
	auto refresh = FromJson<ServerRefreshData>(*refreshText, "ServerRefreshData");
	// In turn 20, three boosts give 20 % 3 = 2, the third in the list.
	int64_t turn = now.milliseconds / kBoostTime;
	if(const auto &boosts = events.BoostEventStatusList; !boosts.empty())
		refresh.EventBuffNum = boosts[size_t(turn) % boosts.size()]->Number;
	refresh.EventBuffLastTime = DateTime{turn * kBoostTime};
	*refreshText = ToJson(refresh);
}
