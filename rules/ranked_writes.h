#pragma once
// What ranked play tells the back end. Its rules are the operations of core/records/ranked.h.

#include "rules/writes.h"

constexpr WriteKind kRankedState{"PvpInfo_ResistData_New"};    // "FleetNum", "BattleScore", "Info" without the fleet
constexpr WriteKind kRankedLog{"PvpLog_ResistData"};           // "Info"; after a result also "PvPRank"
constexpr WriteKind kRankedSearch{"PvpInfo_OpponentRefind"};   // "Check": the battles paid
constexpr WriteKind kRankedBattleStart{"PvpInfo_BattleStart"}; // "Target": the slot
constexpr WriteKind kRankedRecharge{"PvpInfo_BattleCountRefresh"};
constexpr WriteKind kRankedRefill{"PvpInfo_BattleCountRefill"};
constexpr WriteKind kRankedPlace{"PvpInfo_CurrentRanking"}; // "Target": the score after the result
constexpr WriteKind kRankedBoards{"PvpInfo_Leaderboard"};
constexpr WriteKind kRankedStatistics{"PvpInfo_Analitics"};             // "BestShip", "BestDamage" and the counters by name
constexpr WriteKind kRankedSlotReward{"PvpInfo_Reward", "Opponent"};    // "Target": slots, as "0V2"
constexpr WriteKind kRankedStreakReward{"PvpInfo_Reward", "WinStreak"}; // "Target": steps with their draws, as "1T0V3T2"
constexpr WriteKind kRankedRankReward{"PvpInfo_Reward", "RankUp"};      // "Delta": rows, as "9T12"
constexpr WriteKind kRankedSeasonReward{"PvpInfo_Reward", "SeasonEnd"};
