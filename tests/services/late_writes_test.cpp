// Writes wait for their batch: the back end must judge them as things stood when they were made.

#include "rules/account.h"
#include "rules/battle_earnings.h"
#include "rules/event_rewards.h"
#include "rules/growth.h"
#include "rules/mail.h"
#include "rules/train_station.h"
#include "tests/backend/back_end_run.h"

namespace {

class LateWrites : public BackEndRun {
protected:
	Manager_Playfab &SignInAt(DateTime time)
	{
		m_Now = time;
		Start();
		return SignInToEnd("captain");
	}
	// Sends what is queued, waits until it is settled and reports whether any error was added.
	bool IsBatchAccepted()
	{
		const int errors = ErrorCount();
		Manager_Playfab::Instance()->SendWritesNow();
		RunUntil([] { return Manager_Playfab::Instance()->IsSettled(); });
		return ErrorCount() == errors;
	}
	// Feeds the crew in the game and queues the same meal for the back end, so that both sides
	// should end with the same stock.
	void Feed(const char *food, int count)
	{
		const std::string crew = Player().CrewList[0]->InstanceId;
		ASSERT_TRUE(FeedCrew(crew, food, count, WriteTime()));
		AddToWrite(kCrewFoodWrite, {{"TargetIndex", crew}, {"ResourceIndex", food}}, count, {{"StartTime", WriteTime()}});
	}
};

} // namespace

TEST_F(LateWrites, APurchaseForPointsHoldsBehindASpendWhenBothArriveAfterTheEvent)
{
	SignInAt(DateTime::Of(2026, 6, 21, 23));
	const EventStatus_Basic event = *RunningEvent(WriteTime());
	// The slot with the lowest price: for prices of 300, 100 and 200 it is 1.
	const int cheapest = int(std::ranges::min_element(event.RewardPoint) - event.RewardPoint.begin());
	Feed("Resource_303", ResourceCount("Resource_303"));
	Feed("Resource_304", ResourceCount("Resource_304"));
	ASSERT_TRUE(UnlockLine(WriteTime()));
	QueueWrite(kTrainUnlockWrite); // tells no time
	ASSERT_TRUE(BuyForPoints(event, cheapest, WriteTime()));
	QueueWrite(kPointPurchaseWrite, {{"TargetIndex", event.Index}, {"TargetSlot", cheapest}, {"Time", WriteTime()}});
	// The batch arrives five seconds after the event's end, though everything in it was done
	// before. The purchase has to be judged by the time it names.
	m_World->Clock.SetUtc(EventEnd(event).AddSeconds(5));
	EXPECT_TRUE(IsBatchAccepted());
}

TEST_F(LateWrites, ABattleWonBeforeAnEventsEndEarnsItsPointsWhenItArrivesAfterwards)
{
	SignInAt(DateTime::Of(2026, 6, 21, 23));
	const EventStatus_Basic event = *RunningEvent(WriteTime());
	const int before = EventPoints(event);
	StaticFunction::EventPointCalculate("Battle_Operation", 1, WriteTime());
	const int earned = EventPoints(event);
	// If the battle earned nothing, the comparison at the end would hold without proving anything.
	ASSERT_GT(earned, before);
	RewardSpecStatus plain;
	// The first write tells what earned the points but no time; the time of the battle comes only
	// with the EndTime of the second.
	QueueWrite(kFrontEventWrite, {{"EventStatus", R"({"Battle_Operation":1})"}});
	QueueWrite({kFrontExpWrite.DataType, "Success"}, {{"TargetFleet", 0},
	                                                  {"HullStressList", "0_0_0_0_0_0_0"},
	                                                  {"BattleFrontIndex", "Battlefront_1_1"},
	                                                  {"BattleFrontDifficulty", 0},
	                                                  {"DestroyEnemyCount", 1},
	                                                  {"Check", ExperienceCheck(plain)},
	                                                  {"EndTime", WriteTime()}});
	m_World->Clock.SetUtc(EventEnd(event).AddSeconds(5));
	ASSERT_TRUE(IsBatchAccepted());
	SignInAt(DateTime::Of(2026, 6, 21, 23).AddMinutes(30)); // as it was stored, before a later day closes the event
	EXPECT_EQ(EventPoints(event), earned);
}

TEST_F(LateWrites, ATrainDoesNotArriveEarlierBecauseTheGameSaysALaterTime)
{
	SignInAt(DateTime::Of(2026, 5, 1, 12));
	const DateTime arrival = WriteTime().AddHours(2);
	auto unload = [&] {
		// The write claims the arrival time in both attempts. Only the clock of the back end
		// differs, and it must have reached that time itself; exactly at the arrival is enough.
		QueueWrite(kTrainEndWrite, {{"Slot", 0}, {"EndTime", arrival}});
		return IsBatchAccepted();
	};
	EXPECT_FALSE(unload());
	m_World->Clock.SetUtc(arrival);
	EXPECT_TRUE(unload());
}

TEST_F(LateWrites, FoodGainedBetweenTwoMealsIsEatenAfterItCame)
{
	constexpr int kDayOfFood = 2;
	// Attendance is claimed in order and once a day, so it takes three sign-ins on three days to
	// reach the day that gives the food.
	for(int day = 0; day <= kDayOfFood; day++) {
		SignInAt(DateTime::Of(2026, 5, 1 + day, 12));
		ASSERT_TRUE(Attend(day, WriteTime()));
		QueueWrite(kAttendanceWrite, {{"Slot", day}, {"Time", WriteTime()}});
		ASSERT_TRUE(IsBatchAccepted());
	}
	const char *food = "Resource_302";
	// Eats the whole stock, so the second meal can come only from the mail.
	Feed(food, ResourceCount(food));
	const MailData mail = *CollectMail(0, WriteTime());
	QueueWrite(kMailWrite, {{"Slot", 0},
	                        {"EndTime", WriteTime()},
	                        {"ItemType", mail.ItemType},
	                        {"ItemIndex", food},
	                        {"ItemCount", mail.ItemCount}});
	// The two meals must not be judged together at the time of the first. With 10 in stock and 5
	// in the mail, 15 would be asked for while only 10 were there.
	Feed(food, mail.ItemCount);
	EXPECT_TRUE(IsBatchAccepted());
}
