// What a sortie costs and brings on both sides, the damage that a fleet carries, and the picker's terms.

#include "rules/sortie.h"
#include "engine/data/json.h"
#include "engine/data/format.h"
#include "engine/ui/controls.h"
#include "modes/sortie/battle_entry.h"
#include "modes/sortie/battle_fleet_info.h"
#include "rules/escort.h"
#include "rules/fleet.h"
#include "rules/resources.h"
#include "rules/war_effort.h"
#include "specs/calculate_ship.h"
#include "tests/lobby/lobby_run.h"

namespace {

// Most cases here compare Holdings() before and after a round trip. A rule called directly changes
// the device's records, QueueWrite tells the back end of the same deed, and after
// SendAndSignInAgain() Player() holds the back end's answer.
class SortieTest : public BackEndRun {
protected:
	SortieTest() { SignInToEnd("captain"); }

	// From here on the records are those that the back end has kept.
	void SendAndSignInAgain()
	{
		// Everything queued must have settled before Start(), or the records read afterwards could
		// lack a write. The clock's time is taken over as m_Now so that the second session goes on
		// from there.
		Manager_Playfab::Instance()->ImmediateSendData = true;
		ASSERT_TRUE(RunUntil([] { return Manager_Playfab::Instance()->IsSettled(); }));
		m_Now = m_World->Clock.UtcNow();
		Start();
		SignInToEnd("captain");
	}
	// One string lets two states be compared in a single check. A change outside these six
	// resources, the battle data, the event list and the Bermuda level goes unnoticed.
	static std::string Holdings()
	{
		const PlayerRecords &player = Player();
		std::string counts;
		for(const char *index : {"Resource_001", "Resource_002", "Resource_103", "Resource_201", "Resource_501", "Resource_502"})
			counts += std::to_string(ResourceCount(index)) + " ";
		return counts + ToJson(player.BattleData) + ToJson(player.PlayerData.PlayerEventList) +
		       std::to_string(player.PlayerData.BermudaLevel);
	}
	// The count is signed: spending is negative here, while SpendSupplies() takes the same amount
	// as a positive number.
	static WriteValues Supplies(int count, const char *index = "Resource_103", bool isUnderWay = false)
	{
		return {{"StartTime", WriteTime()}, {"TargetIndex", index}, {"Count", count}, {"isUnderWay", isUnderWay}};
	}
	// Row and level are given apart so that a case can pair a row with a level that isn't its own.
	static WriteValues Depth(int level, int row)
	{
		return {{"TargetIndex", Tables().BattleBermudaList[size_t(row)]->Index}, {"TargetLevel", level}};
	}
};

TEST_F(SortieTest, BothSidesComeToTheSameRecords)
{
	const int supplies = ResourceCount("Resource_103"), diamonds = ResourceCount("Resource_002");
	ASSERT_TRUE(SpendSupplies(100, SupplyUse::Departure, WriteTime()));
	QueueWrite(kSpendSuppliesWrite, Supplies(-100));
	ASSERT_TRUE(SpendSupplies(30, SupplyUse::UnderWay, WriteTime()));
	QueueWrite(kSpendSuppliesWrite, Supplies(-30, "Resource_103", true));
	// Two digits each for chapter, stage and star, all counted from zero: 01, 04, 01 is the second
	// star of stage 2-5.
	const std::string key = FirstRewardKey({1, 4}, 1);
	EXPECT_EQ(key, "010401");
	ASSERT_TRUE(TakeFirstReward(key, WriteTime()));
	QueueWrite(kFirstRewardWrite, {{"Key", key}});
	QueueWrite(kFirstRewardWrite, {{"Key", key}}); // counts once
	ASSERT_TRUE(UnlockBermuda(1, WriteTime()));
	QueueWrite(kBermudaUnlockWrite, Depth(1, 1));
	EXPECT_EQ(ResourceCount("Resource_103"), supplies - 130);
	EXPECT_EQ(ResourceCount("Resource_002"), diamonds - 50);

	// Has to be read before the new sign-in, which replaces the device's records.
	const std::string onDevice = Holdings();
	SendAndSignInAgain();
	EXPECT_EQ(Holdings(), onDevice);
}

TEST_F(SortieTest, TheBackEndRefusesWhatWasNotEarned)
{
	const std::string before = Holdings();
	// In turn: a gain passed off as spending, a resource that isn't supplies, and one more than
	// the account holds.
	QueueWrite(kSpendSuppliesWrite, Supplies(50));
	QueueWrite(kSpendSuppliesWrite, Supplies(-50, "Resource_001"));
	QueueWrite(kSpendSuppliesWrite, Supplies(-ResourceCount("Resource_103") - 1));
	// Stage 2-5 has two stars, 2-8 none.
	for(const char *key : {"010402", "010700", "000003", "0000000", "00-100", ""})
		QueueWrite(kFirstRewardWrite, {{"Key", key}});
	// Level 2 without level 1 having been opened, then level 0, then level 1 under the index of
	// another row.
	QueueWrite(kBermudaUnlockWrite, Depth(2, 2));
	QueueWrite(kBermudaUnlockWrite, Depth(0, 0));
	QueueWrite(kBermudaUnlockWrite, Depth(1, 9));
	SendAndSignInAgain();
	// Nothing was changed on the device in this case, so a difference could come only from a write
	// that the back end accepted.
	EXPECT_EQ(Holdings(), before);
}

TEST_F(SortieTest, TheCampaignEndsInItsFourthChapter)
{
	// The record counts chapter and stage from zero, so "00_02" is 1-3, and it need not be padded.
	// What lies beyond 4-5 is brought back to 4-5, and an empty record begins at 1-1.
	const std::pair<const char *, const char *> cases[] = {{"00_02", "1-3"}, {"2_9", "3-10"},  {"03_04", "4-5"},
	                                                       {"03_07", "4-5"}, {"04_00", "4-5"}, {"", "1-1"}};
	for(const auto &[reached, open] : cases) {
		Player().BattleData.CurrentStage = reached;
		EXPECT_EQ(LastOpenStage().Name(), open) << reached;
	}
}

TEST_F(SortieTest, DamageIsCarriedOnRescaledAndRepaired)
{
	Battle_FleetInfo fleet;
	fleet.SetFleetSpec(0);
	// A copy, so it keeps the old maxima when the levels rise below.
	const std::vector<int> full = fleet.Survivability_Max;
	EXPECT_EQ(fleet.ConsumableIndex.size(), 2u);

	// The first three gain levels: one unhurt, one at half, one sunk. The fourth is at half and gains none.
	std::vector<int> left = full;
	left[2] = full[2] / 2;
	left[3] = 0;
	left[4] = full[4] / 2;
	for(size_t slot : {1u, 2u, 3u})
		fleet.ObjectSpec[slot]->m_PossessionShip->Level += 20;
	// The object was set up for fleet 0, so values for fleet 1 are ignored and asking for them
	// gives -1.
	fleet.SetFleetSurvivability(1, left); // another fleet's
	EXPECT_EQ(fleet.Survivability_Current, full);
	EXPECT_EQ(fleet.GetFleetSurvivability(1, 2), -1);

	fleet.SetFleetSurvivability(0, left);
	ASSERT_GT(fleet.Survivability_Max[1], full[1]);
	// Damage is kept as a share of the maximum: an unhurt ship stays unhurt at her higher level,
	// and one at half stays near half. The tolerance of 2 covers the rounding of both halves.
	EXPECT_EQ(fleet.GetFleetSurvivability(0, 1), fleet.Survivability_Max[1]);
	EXPECT_NEAR(fleet.GetFleetSurvivability(0, 2), fleet.Survivability_Max[2] / 2, 2);
	// Her maximum hasn't changed, so her value must come through exactly.
	EXPECT_EQ(fleet.GetFleetSurvivability(0, 4), left[4]);

	// Repairs a twentieth of what is missing: 500 of 1000 becomes 525. A sunk ship isn't raised by
	// it.
	fleet.SetBattleFront_WarEffort();
	EXPECT_EQ(fleet.GetFleetSurvivability(0, 3), 0);
	EXPECT_NEAR(fleet.GetFleetSurvivability(0, 4), left[4] + (full[4] - left[4]) * 0.05, 1);
}

using FleetPickerTest = LobbyRun;

TEST_F(FleetPickerTest, AnEscortShowsItsBonusesAndWantsItsLevel)
{
	const std::string panel = "Popup_FleetSelect/Image_Popup/";
	BattleEntry &entry = *Screen<BattleEntry>();
	entry.Picker().SelectFleetRefresh({.Terms = [](const Obj &, int) { return true; }}); // leaves the price hidden
	const Ref<EscortStatus> stage = std::make_shared<EscortStatus>();
	// One level more than fleet 0 has, so the button must be inactive at first.
	stage->Level = StaticFunction::FleetTotalLevel(0) + 1;
	int sent = -1;
	entry.PickEscortFleet(stage, [&] { sent = entry.ChosenFleet(); });
	EXPECT_EQ(frame->CurrentWindow, "Lobby_SelectFleet");
	EXPECT_TRUE(IsShown(panel + "ResourceFrame"));
	EXPECT_TRUE(IsShown(panel + "Image_Inactive"));
	// Without a perk in force, a label that left the perk out would pass the next check too.
	ASSERT_GE(WarEffortValue("WarEffort_101"), 1);
	EXPECT_EQ(TextOf(panel + "Group_EscortInfo/Text_Capacity/Text_Value"),
	          "+" + Format(EscortBonusOf(0).reward + WarEffortValue("WarEffort_101"), "0.#") + "%");

	// Now the fleet has exactly the level wanted, which is enough. The picker is opened again to
	// judge the changed stage, and only the click runs the callback that sets sent.
	stage->Level--;
	entry.PickEscortFleet(stage, [&] { sent = entry.ChosenFleet(); });
	ASSERT_TRUE(IsShown(panel + "Image_Active"));
	frame->Find<Button>(panel + "Image_Active")->Click();
	EXPECT_EQ(sent, 0);
}

} // namespace
