/*
 * Lists for RECORD the fields of ranked play. The records nest: PvpInfo holds the player's card,
 * the card a fleet, and the fleet its ships with their parts, crews and modules. Working values
 * such as RankDelta, refreshCount and refreshLast are declared in the structs but left out of the
 * lists.
 */
#include "core/records/ranked.h"

// SeasonTypeCheck derives this value from the season's number: 0 or below gives Preseason, 1 and
// up Season.
RECORD_ENUM(BattlePvp_SeasonType, Season, Preseason)

RECORD(PvpShipInfo, ShipData, PartsData, CrewData, ModernizationData)
RECORD(PvpFleetInfo, FleetNum, BattleScore, WarEffortList, FleetData, ConsumableList, ConsumableLevel, CommanderData, ShipInfo)
RECORD(PvpOpponentStatus, PlayerID, PlayerIcon, PlayerName, PlayerLevel, RankMaxNum, RankScore, RankMain, RankSub, Ranking,
       PlacementComplete, PlacementCompleteReward, BattleCount, WinCount, BestShip, BestDamage, FleetInfo)
RECORD(PvpInfo, Season, SeasonPause, SeasonRewardClaim, InfoSkip, RefreshDate, BattleCount, Player, OpponentBattleNum,
       OpponentBattleType, OpponentBattleRewardCheck, WinStreak, WinStreakRewardCheck)
RECORD(PvpLog_Season, Season, RankMaxNum, RankScore, Ranking, WinCount, BattleCount)
RECORD(PvpLog, SeasonRankNum, PreseasonScore, WinRate, WinCount, BattleCount, SeasonLog)
RECORD(PvpLeaderboardStatus, Season, Refresh, List)
RECORD(BattlePvp_Schedule, Season, Start, End, Pause)
RECORD(BattlePvp_RankUp, RankMain, RankSub, Score, Ranking, RankUpRewardIndex, RankUpRewardValue, SeasonRewardIndex,
       SeasonRewardValue, FirstBatchLevel)
RECORD(BattlePvp_Opponent, RewardIndex, RewardValue)
RECORD(BattlePvp_WinStreak, WinStreakCount, RewardIndex, RewardValue)
RECORD(BattlePvp_LevelStatus, Level, Scene, Rate)
RECORD(BattlePvp, Schedule, Season, Start, End, Pause, RankUp, Opponent, WinStreak, LevelStatus)
