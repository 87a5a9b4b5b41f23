#pragma once
// Ranked play: the season's table, the player's state and card, fleets as they fight, and the log.
// The rules that change these records are written with the ranked mode.

#include "core/records/enums.h"
#include "core/records/owned.h"

// One ship of a fleet's picture. The player's own ship, parts and crews are shared, not copied.
struct PvpShipInfo {
	Ref<PossessionShip> ShipData; // none for an empty slot
	Records<PossessionPart> PartsData;
	Records<PossessionCrew> CrewData;
	Records<::ModernizationData> ModernizationData;
};

// One fleet with everything that decides how it fights. Entry i of ShipInfo is slot i of FleetData.
struct PvpFleetInfo {
	int FleetNum = -1;
	int BattleScore = 0;
	std::vector<std::string> WarEffortList;
	::FleetData FleetData;
	std::vector<std::string> ConsumableList;
	std::vector<int> ConsumableLevel;
	::CommanderData CommanderData;
	Records<PvpShipInfo> ShipInfo;
};

// A player as the ranked mode knows them; without an id it is the computer.
struct PvpOpponentStatus {
	std::string PlayerID;
	std::string PlayerIcon; // frame and icon, joined by "/"
	std::string PlayerName;
	int PlayerLevel = 0;
	int RankMaxNum = 0; // best row of the ladder this season; 0 is the top
	int RankScore = 0;
	int RankMain = 0;
	int RankSub = 0;
	int Ranking = 0; // 0: none
	bool PlacementComplete = false;
	bool PlacementCompleteReward = false;
	int BattleCount = 0;
	int WinCount = 0;
	std::string BestShip;
	int BestDamage = 0;
	PvpFleetInfo FleetInfo;
};

struct PvpInfo {
	int Season = 0; // 0 or below: preseason
	bool SeasonPause = false;
	bool SeasonRewardClaim = false;
	bool InfoSkip = false;
	DateTime RefreshDate; // from which battles are recharged
	int BattleCount = 0;
	PvpOpponentStatus Player;
	int OpponentBattleNum = 0;
	std::vector<std::string> OpponentBattleType; // by opponent: "Win", "Lose"
	std::vector<bool> OpponentBattleRewardCheck; // by opponent: its reward waits
	int WinStreak = 0;
	std::vector<bool> WinStreakRewardCheck; // for 3, 6, 9 and 10 wins
};

struct PvpLog_Season {
	int Season = 0;
	int RankMaxNum = 0; // -1: none
	int RankScore = 0;
	int Ranking = 0;
	int WinCount = 0;
	int BattleCount = 0;
};

struct PvpLog {
	static constexpr int kNoRank = 2147483647;

	int SeasonRankNum = kNoRank;
	int PreseasonScore = 0;
	float WinRate = 0;
	int WinCount = 0;
	int BattleCount = 0;
	Records<PvpLog_Season> SeasonLog;
};

struct PvpLeaderboardStatus {
	int Season = -2147483647 - 1; // matches no season, so that a first board is asked for
	DateTime Refresh;
	Records<PvpOpponentStatus> List;
};

// --- The season's table

struct BattlePvp_Schedule {
	int Season = 0;
	DateTime Start;
	DateTime End = DateTime().AddDays(7);
	bool Pause = false;
};

// A row of the ladder. Its position is the rank number: 0 is the best.
struct BattlePvp_RankUp {
	int RankMain = 0;
	int RankSub = 0;
	int Score = 0;
	int Ranking = 0; // the last leaderboard position that is let in; 0: all
	std::string RankUpRewardIndex;
	int RankUpRewardValue = 0;
	std::vector<std::string> SeasonRewardIndex;
	std::vector<int> SeasonRewardValue;
	int FirstBatchLevel = 0;
};

struct BattlePvp_Opponent {
	std::string RewardIndex = "Resource_002";
	int RewardValue = 20;
};

struct BattlePvp_WinStreak {
	int WinStreakCount = 0;
	std::vector<std::string> RewardIndex;
	std::vector<int> RewardValue;
};

struct BattlePvp_LevelStatus {
	std::string Level;
	std::string Scene;
	float Rate = 0; // weight in the draw
};

enum class BattlePvp_SeasonType { Season, Preseason };

struct BattlePvp {
	Records<BattlePvp_Schedule> Schedule;
	int Season = 0;
	DateTime Start;
	DateTime End = DateTime().AddDays(7);
	bool Pause = false;
	Records<BattlePvp_RankUp> RankUp;
	BattlePvp_Opponent Opponent;
	Records<BattlePvp_WinStreak> WinStreak;
	Records<BattlePvp_LevelStatus> LevelStatus;
};
