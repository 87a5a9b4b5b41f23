/*
 * Checks that boosts, events and periodic resets follow the calendar. The first tests open a
 * season on bare tables or move a world's clock and read the title data back. The middle ones send
 * a PeriodTurn through the steps without a back end, with a flag for the day or week that has
 * turned. The last ones sign a player in, move the clock and send LimitCheck; the new state may be
 * read only after the function stack has emptied.
 */
#include "services/embedded/seasons.h"

#include <gtest/gtest.h>

#include <set>

#include "core/records/events.h"
#include "engine/core/world.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "rules/event_rewards.h"
#include "services/embedded/period_turn.h"
#include "services/embedded/title_content.h"
#include "tests/backend/back_end_run.h"
#include "tests/content/delivered.h"

// On any day of the year there is a boost in force, and most days an event to take part in.
TEST(SeasonsTest, EventsAndBoostsComeBackEveryYear)
{
	int withEvent = 0, days = 0;
	// Every fourth day at noon gives 92 samples for the year.
	for(DateTime day = DateTime::Of(2031, 1, 1, 12); day.Year() == 2031; day = day.AddDays(4), days++) {
		// The tables are read afresh for each day, so that OpenSeason does not build on the dates
		// it wrote for the day before.
		DataMap tables;
		tables["EventStatus"] = ReadResource("backend/tables/EventStatus.json");
		tables["ServerRefreshData"] = ReadResource("backend/tables/ServerRefreshData.json");
		OpenSeason(tables, day);
		auto events = FromJson<EventStatus>(tables["EventStatus"]);
		auto refresh = FromJson<ServerRefreshData>(tables["ServerRefreshData"]);
		double since = day.SecondsSince(refresh.EventBuffLastTime);
		EXPECT_GT(since, 0);
		// 259200 seconds are three days, so the boost in force must have begun less than three
		// days ago.
		EXPECT_LT(since, 259200);
		EXPECT_GT(refresh.EventBuffNum, 0);
		// Dates written as yyyyMMdd sort as text in calendar order, and both end days count. An
		// empty StartDate would sort before any day, so it is ruled out first.
		std::string today = day.Format("yyyyMMdd");
		for(const auto &event : events.EventStatusList)
			withEvent += !event->StartDate.empty() && event->StartDate <= today && today <= event->EndDate;
	}
	EXPECT_GT(withEvent, days * 6 / 10);
	EXPECT_LE(withEvent, days) << "never two at once";
}

// What players are sent follows the calendar.
TEST(SeasonsTest, SignInsBringTheBoostInForce)
{
	World world;
	std::set<int> boosts;
	for(int week = 0; week < 12; week++) {
		world.Clock.SetUtc(DateTime::Of(2026, 5, 1).AddDays(week * 7));
		auto refresh = FromJson<ServerRefreshData>(TitleData()->Get("ServerRefreshData"));
		EXPECT_LE(world.Clock.UtcNow().SecondsSince(refresh.EventBuffLastTime), 259200);
		boosts.insert(refresh.EventBuffNum);
	}
	EXPECT_GT(boosts.size(), 5u);
}

namespace {

// The steps run in the order of All() on one shared turn, so a later step sees what an earlier one
// changed.
void Take(PeriodTurn &turn)
{
	for(PeriodStep::Turn step : PeriodStep::All())
		step(turn);
}

} // namespace

TEST(SeasonsTest, EachQuestBoardStartsAnewWithItsOwnPeriod)
{
	Delivered all;
	PlayerData &player = all.Player.PlayerData;
	for(const bool isWeek : {false, true}) {
		// Both boards are refilled each round, or the daily one would enter the week's round
		// already at zero.
		player.Quest_DailyPoint = player.Quest_WeeklyPoint = 5;
		PeriodTurn turn{all.Player, DateTime::Of(2026, 5, 1)};
		(isWeek ? turn.Week : turn.Day) = true;
		Take(turn);
		EXPECT_EQ(std::pair(player.Quest_DailyPoint, player.Quest_WeeklyPoint), isWeek ? std::pair(5, 0) : std::pair(0, 5));
	}
}

TEST(SeasonsTest, AFullAttendanceBoardStartsAnewTheNextDay)
{
	Delivered all;
	// One day short of full, the board is kept; at kAttendanceDays it goes back to 0.
	for(const auto &[attended, left] : {std::pair(kAttendanceDays - 1, kAttendanceDays - 1), {kAttendanceDays, 0}}) {
		all.Player.PlayerData.PlayerEventList[kAttendance] = attended;
		PeriodTurn turn{all.Player, DateTime::Of(2026, 5, 1)};
		turn.Day = true;
		Take(turn);
		EXPECT_EQ(AttendedDays(), left);
	}
}

using OpenGame = BackEndRun;

// Each of them, one after another.
TEST_F(OpenGame, ADaysTurnBringsTheNextBoost)
{
	Manager_Playfab &player = SignInToEnd("captain");
	std::set<int> boosts;
	for(size_t turn = 0; turn < player.Event.BoostEventStatusList.size(); turn++) {
		m_World->Clock.SetUtc(World::Get().Clock.UtcNow().AddDays(3));
		player.SetCloudScript("LimitCheck");
		ASSERT_TRUE(RunUntil([&] { return player.FunctionStack.empty(); }));
		const int number = player.ServerRefreshData.EventBuffNum;
		EXPECT_TRUE(RunningBoost(number, World::Get().Clock.UtcNow())) << "boost " << number;
		boosts.insert(number);
	}
	// There are as many turns as boosts, so equal sizes mean that no boost came twice.
	EXPECT_EQ(boosts.size(), player.Event.BoostEventStatusList.size());
}

TEST_F(OpenGame, NewYearBringsItsOwnEvents)
{
	// The time is set before Start, so that the back end opens in the old year.
	m_Now = DateTime::Of(2026, 12, 31, 23);
	Start();
	Manager_Playfab &player = SignInToEnd("captain");
	// The index is copied, because it is compared after the event list has been renewed.
	const std::string old = RunningEvent(WriteTime())->Index;
	player.PlayerData.PlayerEventList[old] = 40;
	m_World->Clock.SetUtc(DateTime::Of(2027, 1, 1, 1));
	EXPECT_FALSE(RunningEvent(WriteTime()));
	player.SetCloudScript("LimitCheck");
	ASSERT_TRUE(RunUntil([&] { return player.FunctionStack.empty(); }));
	ASSERT_TRUE(RunningEvent(WriteTime()));
	EXPECT_NE(RunningEvent(WriteTime())->Index, old);
}
