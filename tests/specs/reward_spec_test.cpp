/*
 * Feeds reward buffs into a RewardSpecStatus, by hand or merged from ships, and checks what
 * GetValue makes of a base amount. Buffs gather in the object, so an empty one starts each set. In
 * the second test the battle type decides which sources count, so the TestBattle must exist before
 * StatusMerge runs.
 */
#include "specs/reward_spec.h"

#include <gtest/gtest.h>

#include "tests/specs/account.h"

namespace {

O_ModuleValue::BuffData Line(const char *category, const char *type, const char *calType, float value)
{
	O_ModuleValue::BuffData line;
	line.Category = category;
	line.Type = type;
	line.CalType = calType;
	line.Value = value;
	return line;
}

} // namespace

TEST(RewardSpec, PercentagesCompoundAndFlatAmountsFollow)
{
	RewardSpecStatus reward;
	EXPECT_EQ(reward.GetValue("Gold", 1000), 1000);
	reward = {};
	reward.SetBuffStatus(Line("Reward", "Gold", "Per_Multiply", 10));
	reward.SetBuffStatus(Line("Reward", "Gold", "Per_Multiply", 20));
	reward.SetBuffStatus(Line("Reward", "Gold", "", 50));
	reward.SetBuffStatus(Line("EXP", "All", "Per_Multiply", 50));
	reward.SetBuffStatus(Line("Reward", "All", "Per_Multiply", 50));
	// 1000 * 1.1 * 1.2 + 50 = 1370; the line for all rewards leaves gold alone.
	EXPECT_NEAR(reward.GetValue("Gold", 1000), 1370, 0.01);
	// Asking again must give the same, so GetValue may not use up or compound the buffs.
	EXPECT_NEAR(reward.GetValue("Gold", 1000), 1370, 0.01);
	EXPECT_NEAR(reward.GetValue("ShipExp", 100), 150, 0.01);
	EXPECT_NEAR(reward.GetValue("CrewExp", 100), 150, 0.01);
	EXPECT_EQ(reward.GetValue("WarshipEXP", 100), 100);
}

TEST(RewardSpec, OnlyTheFrontLineAndEscortsPayMore)
{
	TestAccount account;
	account.AddType("BB_1", "BB");
	account.Add(account.tables.SignalStatusList, account.Paint("Signal", "Reward", "Gold", "Per_Multiply", 50));
	WarEffortStatus research;
	research.Index = "WarEffort_107";
	research.Category = "Reward";
	research.Type = "Gold";
	research.Value = 7;
	account.Add(account.tables.WarEffortStatusList, research);
	account.player.BuildingData.NavalCommandData.WarEffortList = {"WarEffort_107"};
	auto ship = account.AddShip("BB_1");
	ship->EquipSignal = "Signal";
	O_CalculateShip member;
	member.SetData(ship);
	member.mv_Commander.BuffList = {Line("Reward", "Gold", "Per_Multiply", 10)}; // one commander, however many ships
	auto gold = [&](BattleType type) {
		TestBattle battle(type);
		RewardSpecStatus reward;
		reward.StatusMerge({&member, &member}, 2);
		return reward.GetValue("Gold", 100);
	};
	// The signal counts once for each of the two ships and the commander once, which with the
	// closing 1.2 makes 297.
	EXPECT_NEAR(gold(BattleType::BattleFront), 100 * 1.5 * 1.5 * 1.1 * 1.2, 0.01);
	EXPECT_EQ(gold(BattleType::Escort), 107);
	EXPECT_EQ(gold(BattleType::Bermuda), 100);
}
