// What the sortie window writes outside its battles, and the tickets of the daily missions.

#include "core/records/goods.h"
#include "rules/sortie.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "rules/battle_earnings.h"
#include "services/embedded/period_turn.h"
#include "services/embedded/write_handler.h"

namespace {

const WriteHandler supplies(kSpendSuppliesWrite, [](WriteCall &write) {
	write.Require(write.Text("TargetIndex") == kSupplies, "a sortie spends only supplies");
	// Spending arrives as a negative change: -30 spends 30. The smallest int is refused because
	// its negation below would overflow.
	const int change = write.Number("Count");
	write.Require(change <= 0 && change > std::numeric_limits<int>::min(), "a sortie brings no supplies");
	const SupplyUse use = write.Flag("isUnderWay") ? SupplyUse::UnderWay : SupplyUse::Departure;
	write.Require(SpendSupplies(-change, use, write.Time("StartTime")), "too few supplies");
	// A departure starts the count of wins again at zero, while supplies spent under way leave it
	// as it is.
	if(use == SupplyUse::Departure)
		write.Tallies[kSortieWins] = 0;
});

const WriteHandler firstReward(kFirstRewardWrite, [](WriteCall &write) {
	write.Require(TakeFirstReward(write.Text("Key"), write.Now).has_value(), "no such reward waits");
});

const WriteHandler bermuda(kBermudaUnlockWrite, [](WriteCall &write) {
	const int level = write.Number("TargetLevel");
	// The level serves as an index into the table only after UnlockBermuda has accepted it, so the
	// order of these two checks matters.
	write.Require(UnlockBermuda(level, write.Now), "not the next depth, or too few diamonds");
	write.Require(Tables().BattleBermudaList[size_t(level)]->Index == write.Text("TargetIndex"), "the row of another depth");
});

const PeriodStep tickets([](PeriodTurn &turn) {
	// The count is set and not added to, so tickets left from the day before don't pile up.
	if(turn.Day)
		turn.Player.PlayerData.DailyMissionCount = kDailyTickets;
});

} // namespace
