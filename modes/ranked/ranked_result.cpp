// What a ranked battle changes, while its ships are still there to be asked.

#include "battle/control/manager_game.h"
#include "battle/units/battle_log.h"
#include "battle/units/ship/unit_control_ship.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "modes/ranked/awaited_writes.h"

void PvpInfo::SetBattleResult(ObjectiveResultType resultType)
{
	// A battle that ends after the season changes nothing, neither rank nor log.
	if(Tables().BattlePvp.SeasonEndCheck())
		return;
	SetRankResult(resultType);
	SetWinStreak(resultType);
	SetAnalytics(resultType);
	::Player().PvpLogData.SetData(*this);
	RequestResistData();
}

void PvpInfo::SetAnalytics(ObjectiveResultType resultType)
{
	// Placement battles stay out of the statistics and the best ship.
	if(IsPlacing())
		return;
	int byMainGuns = 0, bySecondaryGuns = 0, byTorpedoes = 0;
	for(const Ref<UnitControl> &unit : Manager_Game::Instance()->m_StageLevelUnit) {
		const BattleLog *log = unit->GetBattleLog();
		if(!log)
			continue;
		byMainGuns += log->MainGun_DestroyCount;
		bySecondaryGuns += log->SecondaryGun_DestroyCount;
		byTorpedoes += log->Torpedo_DestroyCount;
		// Damage is compared unit by unit, and a tie keeps the earlier ship.
		if(log->GetTotalDamage() > Player.BestDamage) {
			Player.BestShip = unit->UC_Ship->m_SpecStatus->Index;
			Player.BestDamage = log->GetTotalDamage();
		}
	}
	// Everything but Success counts as a defeat, so each battle adds 1 to exactly one of PvPWin
	// and PvPDefeat.
	const int won = resultType == ObjectiveResultType::Success;
	const std::pair<const char *, int> counters[] = {{"PvPCount", 1},
	                                                 {"PvPWin", won},
	                                                 {"PvPDefeat", 1 - won},
	                                                 {"KillwithMainCannonPvP", byMainGuns},
	                                                 {"KillwithSubCannonPvP", bySecondaryGuns},
	                                                 {"KillwithTorpedoPvP", byTorpedoes}};
	// Built after the loop, so that the best ship may be one of this battle. The best values are
	// sent as they stand, the counters below as this battle's additions: a win sends PvPWin 1,
	// however many came before.
	WriteValues values{{"RankTier", ""}, {"BestShip", Player.BestShip}, {"BestDamage", Player.BestDamage}};
	for(auto [counter, count] : counters) {
		::Player().AnalyticsStatus[counter] += count;
		values.emplace_back(counter, count);
	}
	QueueAwaited(kRankedStatistics, values);
}
