#pragma once
// When the stages of the fortress mode are open, and what the player has to spend on them. None of it is stored.

#include <map>

#include "core/game.h"
#include "core/records/enums.h"
#include "core/records/fortress.h"

enum class StageSchedule { Ready, Free, Close };
void SetSchedule(BattlePve &row);
StageSchedule ScheduleType(const BattlePve &row);
int ExchangeLimit(const BattlePve &row);

// The player's tickets, badges and purchases, for one run of the game.
struct PveInfo {
	static constexpr int kTickets = 3, kBadgeLimit = 10000;
	struct Stage {
		bool Purchase = false;
		std::map<std::string, int> Exchanges; // by difficulty
	};

	DateTime NextChargeTime = World::Get().Clock.UtcNow().AddDays(1);
	int Ticket = 1;
	std::map<std::string, int> Badges{{"Bronze", kBadgeLimit}, {"Silver", kBadgeLimit}, {"Gold", kBadgeLimit}};
	std::map<std::string, Stage> Stages; // by title

	void Refresh(); // a ticket that is due
	bool PurchaseCheck(const BattlePve &row) { return Stages[row.Title].Purchase; }
	int &Exchanges(const BattlePve &row) { return Stages[row.Title].Exchanges[row.Difficulty]; }
	bool IsOpen(const BattlePve &row);
	bool CanExchange(const BattlePve &row);
	void GetReward(const BattlePve &row); // one exchange, if it can be had

	// --- What a game would cost and earn. Playing is free, so the stage screen asks for neither.
	void BattleStart();
	void GetReward(const BattlePve &row, ObjectiveResultType result, int sp);
};
