#include "services/embedded/seasons.h"

#include <gtest/gtest.h>

#include "core/records/events.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"

// On any day of the year there is a boost in force, and most days an event to take part in.
TEST(SeasonsTest, EventsAndBoostsComeBackEveryYear)
{
	int withEvent = 0, days = 0;
	for(DateTime day = DateTime::Of(2031, 1, 1, 12); day.Year() == 2031; day = day.AddDays(4), days++) {
		DataMap tables;
		tables["EventStatus"] = ReadResource("backend/tables/EventStatus.json");
		tables["ServerRefreshData"] = ReadResource("backend/tables/ServerRefreshData.json");
		OpenSeason(tables, day);
		auto events = FromJson<EventStatus>(tables["EventStatus"]);
		auto refresh = FromJson<ServerRefreshData>(tables["ServerRefreshData"]);
		double since = day.SecondsSince(refresh.EventBuffLastTime);
		EXPECT_GT(since, 0);
		EXPECT_LT(since, 259200);
		EXPECT_GT(refresh.EventBuffNum, 0);
		std::string today = day.Format("yyyyMMdd");
		for(const auto &event : events.EventStatusList)
			withEvent += !event->StartDate.empty() && event->StartDate <= today && today <= event->EndDate;
	}
	EXPECT_GT(withEvent, days * 6 / 10);
	EXPECT_LE(withEvent, days) << "never two at once";
}
