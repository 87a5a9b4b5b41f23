/*
 * Checks the rules for mail, attendance, event points, quests and daily goods on an account in
 * memory that has the packaged tables loaded. The tests change the account's stacks, counters and
 * lists by hand, call the free functions of the rules with an explicit time, and then look at the
 * same account. Goods and rewards usually arrive as mail, so the number and content of the mails
 * tell what was paid. No clock runs here: moving from kMay to kJune is how a day or an event comes
 * to its end.
 */
#include <gtest/gtest.h>

#include "rules/account.h"
#include "rules/event_rewards.h"
#include "rules/mail.h"
#include "rules/quests.h"
#include "rules/resources.h"
#include "rules/store.h"
#include "specs/load_tables.h"
#include "tests/specs/account.h"

namespace {

// The tables' events lie in this year until the back end moves them.
const DateTime kMay = DateTime::Of(2000, 5, 10), kJune = DateTime::Of(2000, 6, 10);

struct Rewards : testing::Test, TestAccount {
	Rewards() { LoadPackagedTables(tables); }
	void Post(const char *material, int count) { SendMail({}, "Material", material, count, kMay); }
	OrderedMap<int> &Progress() { return player.PlayerData.PlayerEventList; }
	size_t Mails() const { return player.MailDataList.size(); }
};

TEST_F(Rewards, AMailIsFoundByWhatItHoldsWhenThePlacesHaveParted)
{
	Post("Resource_001", 5);
	Post("Resource_002", 5);
	Post("Resource_001", 5);
	// The place passed in is only where the search is hoped to end. Place 2 fits and is returned
	// although place 0 holds the same, while place 0 does not fit Resource_002, so the mail at
	// place 1 is found by its content.
	EXPECT_EQ(FindMail(2, "Material", "Resource_001", 5, kMay), 2);
	EXPECT_EQ(FindMail(0, "Material", "Resource_002", 5, kMay), 1);
	EXPECT_EQ(FindMail(0, "Material", "Resource_002", 6, kMay), -1);
	// A mail whose LimitTime equals the current time has already run out. The search therefore
	// passes over place 0 and ends at 2, and place 0 can't be collected either.
	player.MailDataList[0]->LimitTime = kMay;
	EXPECT_EQ(FindMail(0, "Material", "Resource_001", 5, kMay), 2);
	EXPECT_FALSE(CollectMail(0, kMay) || CollectMail(-1, kMay));
}

TEST_F(Rewards, MailIsRefusedAtTheCapAndPassesItFromBelow)
{
	Post("Resource_101", 500);
	// Fills the stack exactly to its cap and keeps that number for the last check.
	const int cap = ResourceStack("Resource_101").Count = StorageCap("Resource_101");
	EXPECT_FALSE(CollectMail(0, kMay));
	ResourceStack("Resource_101").Count--;
	EXPECT_TRUE(CollectMail(0, kMay));
	// One below the cap is enough to let the whole mail in: cap - 1 + 500 = cap + 499. Nothing is
	// cut off at the cap.
	EXPECT_EQ(ResourceCount("Resource_101"), cap + 499);
}

TEST_F(Rewards, AMailLooksAtTheRoomForWhatItHolds)
{
	AddShip("Destroyer_us_Fletcher");
	Add(player.PartList, PossessionPart{});
	Add(player.CrewList, PossessionCrew{});
	int PlayerData::*const rooms[] = {&PlayerData::ShipInventory, &PlayerData::PartInventory, &PlayerData::CrewInventory};
	const char *const types[] = {"Warship", "Equipment", "Crew"};
	for(size_t full = 0; full < std::size(rooms); full++)
		for(size_t mail = 0; mail < std::size(types); mail++) {
			// One ship, one part and one crew are owned, so a room of 1 is full and a room of 2
			// has a place left. Only the letter whose type belongs to the full room may be
			// refused.
			for(int PlayerData::*room : rooms)
				player.PlayerData.*room = room == rooms[full] ? 1 : 2;
			MailData letter;
			letter.ItemType = types[mail];
			EXPECT_EQ(HasRoomFor(letter), mail != full) << types[mail];
		}
}

TEST_F(Rewards, OnlyTheNextDayIsClaimedAndOnlyOnceADay)
{
	EXPECT_FALSE(Attend(1, kMay));
	EXPECT_TRUE(Attend(0, kMay));
	// Neither the claimed day nor the next one can be had on the same date, and the refusals send
	// no mail.
	EXPECT_FALSE(Attend(0, kMay) || Attend(1, kMay));
	EXPECT_EQ(Mails(), 1u);
}

TEST_F(Rewards, AnEventThatIsOverPaysBeforeItsPointsGo)
{
	const EventStatus_Basic &event = *RunningEvent(kMay);
	Progress()[event.Index] = event.RewardPoint[0];
	PayReachedRewards(event, kMay);
	Progress()[event.Index] = event.RewardPoint[2];
	// In June the event of May is over. The call has to mail the rewards reached but not yet paid
	// before it sets the points to 0, or they would be lost.
	StaticFunction::EventPointCalculate("Use_Gold", 1, kJune);
	EXPECT_EQ(Mails(), 3u);
	EXPECT_EQ(EventPoints(event), 0);
}

TEST_F(Rewards, ThePointStoreKeepsToItsLimitAndItsPeriod)
{
	const EventStatus_Basic &event = *RunningEvent(kJune);
	// Three times the price is given so that the second purchase fails at the limit and not for
	// want of points: 3p - p leaves 2p.
	Progress()[event.Index] = 3 * event.RewardPoint[0];
	// The end of an event no longer belongs to it, so a purchase at exactly EventEnd is refused,
	// as are slots outside the list.
	EXPECT_FALSE(BuyForPoints(event, 0, EventEnd(event)) || BuyForPoints(event, -1, kJune) || BuyForPoints(event, 10, kJune));
	EXPECT_TRUE(BuyForPoints(event, 0, kJune));
	EXPECT_FALSE(BuyForPoints(event, 0, kJune));
	EXPECT_EQ(EventPoints(event), 2 * event.RewardPoint[0]);
}

TEST_F(Rewards, OneYoungShipBecomesTheFlagship)
{
	const auto ship = AddShip("Cruiser_jp_Mogami", 26), other = AddShip("Destroyer_us_Fletcher");
	EXPECT_FALSE(ChooseEventFlagship(ship->InstanceId) || TakeFlagshipReward(0, kMay));
	// Level 25 is the highest that may still be chosen; the same ship was refused at 26.
	ship->Level = 25;
	EXPECT_TRUE(ChooseEventFlagship(ship->InstanceId));
	EXPECT_FALSE(ChooseEventFlagship(other->InstanceId));
	EXPECT_TRUE(TakeFlagshipReward(2, kMay));
	EXPECT_FALSE(TakeFlagshipReward(2, kMay) || TakeFlagshipReward(3, kMay) || TakeFlagshipReward(-1, kMay));
}

TEST_F(Rewards, ATaskForceIsRolledTwentyTimesAndConfirmedOnce)
{
	const std::vector<std::string> ships = DrawTaskForce();
	EXPECT_FALSE(ConfirmTaskForce());
	// A force that names a ship twice is refused, and refused rolls don't use up any of the twenty
	// that follow.
	EXPECT_FALSE(RollTaskForce({ships[0], ships[1], ships[1]}) || RollTaskForce({ships[0], ships[1], "Carrier_us_Langley"}));
	for(int roll = 0; roll < 20; roll++)
		ASSERT_TRUE(RollTaskForce(DrawTaskForce()));
	EXPECT_FALSE(RollTaskForce(ships));
	EXPECT_TRUE(ConfirmTaskForce());
	EXPECT_FALSE(ConfirmTaskForce());
}

TEST_F(Rewards, AQuestCountsFromItsStartAndPaysOnce)
{
	const QuestStatus &quest = *QuestsOf("Weekly").front(), &ad = *QuestsOf("Ads").front();
	Add(player.QuestDataList, QuestData{quest.Index, quest.Type, quest.Condition, 100});
	// Progress is the counter less its value at the start, here 100. With a quest value of 5 the
	// counter stands at 104, which is 4 done; one more makes it 5 and the quest can be claimed.
	player.AnalyticsStatus[quest.Condition] = 99 + quest.Value;
	// An ad quest can't be claimed as a plain one, nor a plain one as an ad quest.
	EXPECT_FALSE(ClaimQuest(quest, kMay) || ClaimQuest(ad, kMay) || ClaimAdQuest(quest, kMay));
	player.AnalyticsStatus[quest.Condition]++;
	EXPECT_TRUE(ClaimQuest(quest, kMay) && ClaimAdQuest(ad, kMay));
	EXPECT_FALSE(ClaimQuest(quest, kMay) || ClaimAdQuest(ad, kMay));
	EXPECT_EQ(player.PlayerData.Quest_WeeklyPoint, quest.RewardCount[0]);
	player.LimitData.DailyLimit.LimitList.Clear();
	EXPECT_FALSE(ClaimQuest(quest, kMay)) << "the week isn't over with the day";
}

TEST_F(Rewards, DailyGoodsChangeWithTheDayAndAreSoldOnce)
{
	auto goodsOn = [&](DateTime day) {
		RenewDailyGoods(day);
		std::set<std::string> goods;
		for(int slot = 0; slot < kDailySlots; slot++)
			goods.insert(DailyItem(slot)->Index);
		return goods;
	};
	EXPECT_NE(goodsOn(kMay), goodsOn(kJune));
	// Besides counting six different goods, this call leaves those of May on sale for the
	// purchases below. The two calls above may run in either order, so they don't settle which
	// day's goods remain.
	EXPECT_EQ(goodsOn(kMay).size(), 6u);
	// The reference stays bound to the stack, so the later changes to diamonds change the account:
	// first one short of the price, then exactly enough.
	int &diamonds = ResourceStack("Resource_002").Count = DailyItem(0)->Price - 1;
	EXPECT_FALSE(BuyDailyItem(0, kMay));
	diamonds++;
	DailyItem(0)->Count = 7;
	EXPECT_TRUE(BuyDailyItem(0, kMay));
	EXPECT_EQ(player.MailDataList[0]->ItemCount, 7);
	diamonds = 1000;
	EXPECT_FALSE(BuyDailyItem(0, kMay) || BuyDailyItem(6, kMay));
}

} // namespace
