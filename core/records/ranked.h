#pragma once
// Ranked play: the season's table, the player's state and card, fleets as they fight, and the log.
//
// What the back end needs as well is written in rules/ranked_*.cpp and works on the records in force. What
// only the game does lies in modes/ranked/: texts and pictures, and the changes that it reports to the back
// end. A plain copy of these records shares their ships and lists' entries; DeepCopy shares nothing.

#include "core/records/enums.h"
#include "core/records/goods.h"
#include "core/records/owned.h"

namespace engine {
class Routine;
struct Picture;
} // namespace engine

struct BattlePvp;
struct BattlePvp_RankUp;
enum class BattlePvp_SeasonType { Season, Preseason };

// One ship of a fleet's picture. The player's own ship, parts and crews are shared, not copied.
struct PvpShipInfo {
	Ref<PossessionShip> ShipData; // none for an empty slot
	Records<PossessionPart> PartsData;
	Records<PossessionCrew> CrewData;
	Records<::ModernizationData> ModernizationData;

	PvpShipInfo() = default;
	explicit PvpShipInfo(const Ref<PossessionShip> &ship); // with what the player has fitted to her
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

	PvpFleetInfo() = default;
	explicit PvpFleetInfo(int fleetNum); // of the player's fleet; empty when there is no such fleet

	bool IsEmpty() const { return FleetNum < 0; }
	Ref<PossessionShip> GetShip(int slot) const; // none for an empty slot
	int GetFleetCategoryCount(MainCategory category) const;
	int GetFleetStandardLevel() const;
	int SetOpponentBattleScore() const; // the sum over its ships, calculated anew

	// Makes a deep copy of the player's fleet the computer's: other hulls of the same classes.
	void SetFleet_Bot(bool placement, int standardLevel);
	// Makes an empty one the computer's fleet of those ship types.
	void SetFleet_Bot(int standardLevel, const std::vector<std::string> &fleetList);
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
	PvpFleetInfo FleetInfo; // shares nothing with the player's lists

	// Not stored: the rows whose rewards the last result earned, as "9T12", and their sum.
	std::string RankDelta;
	int RankReward = 0;

	// --- Whose card it is
	void SetData_Player(BattlePvp_SeasonType seasonType); // the player's, for a new season
	void SetPlayer();
	void SetFleet(); // the one with the ship of the highest level
	void SetFleet(int fleetNum);
	void SetRank(BattlePvp_SeasonType seasonType);
	void SetData_Bot();
	void SetData_Placemet();
	bool GetBotCheck() const { return PlayerID.empty(); }

	// --- Results
	void SetPlacementResult(ObjectiveResultType resultType);
	void SetBattleResult(int season, ObjectiveResultType resultType, int score);
	int GetPlacementReward();
	const std::string &GetRankUpDelta() const { return RankDelta; }
	int GetRankUpReward() const { return RankReward; }

	// --- How it stands
	int GetRankNum() const; // the row that score and ranking reach; the last when they reach none
	float GetRankScoreProgressRate() const;
	const BattlePvp_RankUp &GetRankRow() const; // of its rank and tier
	int GetRankScoreProgressTarget() const;
	int GetRankRewardCount() const;
	float GetWinRate() const { return BattleCount > 0 ? float(WinCount) / float(BattleCount) : 0; }
	int GetBattleScore() const { return FleetInfo.BattleScore; }
	int GetBattleCount() const { return BattleCount; }

	// --- As it is shown
	const Picture *GetPlayerIcon() const;
	const Picture *GetPlayerFrame() const;
	const Picture *GetRankRewardIcon() const;
	const Picture *GetPlacementRewardIcon() const { return GetRankRewardIcon(); }
	std::string GetRankRewardName() const;
	std::string GetRankScore_CurrentMax() const;
	std::string GetRanking() const { return std::to_string(Ranking); }
	std::string GetWinRate_Rate_WinBattleCount() const;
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

	// Not stored.
	int refreshCount = 0;               // battles that the last look at the clock brought back
	bool CurrentRankingStay = false;    // the place on the leaderboard is awaited
	std::string Refresh_RewardType;     // "Total" when they are of several kinds
	OrderedMap<int> Refresh_RewardList; // earned and not yet shown, by material

	static constexpr int kBattleLimit = 5; // that the clock fills up to, and that a purchase brings
	static constexpr int kRechargeHours = 2;
	static constexpr int kRefillPrice = 40;              // diamonds
	static constexpr int kStreakSteps[] = {3, 6, 9, 10}; // wins in a row that are rewarded
	static constexpr int kLeaderboardScore = 2900;       // below it nobody has a place

	// --- Rules that the back end shares
	bool IsPlacing() const; // in a season, and placement is open
	bool GetBattleActive() const { return BattleCount > 0; }
	int RechargeBattles(DateTime utcNow); // answers how many came back
	int GetOpponentBattleResultPoint(int num, ObjectiveResultType resultType) const;
	bool GetSeasonRewardCheck() const;
	OrderedMap<int> GetSeasonReward() const; // by material
	bool GetSeasonPlayCheck() const;
	bool OpponentEmptyCheck() const;
	Ref<PvpOpponentStatus> GetOpponent(int num) const; // a blank card outside the list
	Ref<PvpOpponentStatus> GetOpponent() const { return GetOpponent(OpponentBattleNum); }
	void Refresh(const PvpInfo &origin); // takes what is stored of it

	// --- Seasons
	void SetData_First();
	void SetData_NewSeason();
	void RequestResistData() const;

	// --- Battles left, and opponents
	std::string RefreshBattleCount(); // answers the countdown to the next one
	bool SetData_RefreshBattleCount();
	void BattleCountRefill();
	void OpponentRefind(int cost);

	// --- A battle
	void SetBattleStart(int num);
	// Of the signed-in player, before the result is applied.
	static Routine SetBattleResult_CurrentRanking(ObjectiveResultType resultType);
	bool GetCurrentRankingStay() const { return CurrentRankingStay; }
	void SetBattleResult(ObjectiveResultType resultType);
	void SetRankResult(ObjectiveResultType resultType);
	void SetWinStreak(ObjectiveResultType resultType);
	void SetAnalytics(ObjectiveResultType resultType);

	// --- Rewards: of all slots or steps, or of one
	void SetOpponentReward();
	void SetOpponentReward(int num);
	void SetWinStreakReward(ObjectiveResultType resultType);
	void SetWinStreakReward(int num);
	void SetRankUpReward() const;
	void SetSeasonReward(bool rewardPopupUI);
	void SetRefresh_RewardList(const std::string &rewardType, const std::string &rewardIndex, int rewardCount);
	const std::string &GetRefresh_RewardType() const { return Refresh_RewardType; }
	const OrderedMap<int> &GetRefresh_RewardList() const { return Refresh_RewardList; }
	int GetRefresh_RewardListCount() const { return int(Refresh_RewardList.size()); }
	void ResetRefresh_RewardList();
};

struct PvpLog_Season {
	int Season = 0;
	int RankMaxNum = 0; // -1: none
	int RankScore = 0;
	int Ranking = 0;
	int WinCount = 0;
	int BattleCount = 0;

	PvpLog_Season() = default;
	explicit PvpLog_Season(const PvpInfo &info);
	explicit PvpLog_Season(const BattlePvp &table); // blank, for the season in force
	void Refresh(const PvpInfo &info);
	std::string GetWinRate() const;
};

struct PvpLog {
	static constexpr int kNoRank = 2147483647;

	int SeasonRankNum = kNoRank;
	int PreseasonScore = 0;
	float WinRate = 0;
	int WinCount = 0;
	int BattleCount = 0;
	Records<PvpLog_Season> SeasonLog;

	Ref<PvpLog_Season> FindSeason(int season) const;
	void SumUp();                       // the totals, from the entries
	OrderedMap<int> CountRanks() const; // seasons that reached silver, gold and so on, by counter

	// Both tell the back end.
	void SetData(const PvpInfo &info);
	void SetData(); // gives the season in force an entry

	std::string GetSeasonRank() const;
	std::string GetPreseasonScore() const;
	std::string GetWinRate() const;
	std::string GetBattleCount() const;
};

struct PvpLeaderboardStatus {
	int Season = -2147483647 - 1; // matches no season, so that a first board is asked for
	DateTime Refresh;
	Records<PvpOpponentStatus> List;

	bool RefreshCheck() const; // a fresh board is due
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
	std::string RewardIndex = kDiamonds;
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

	// Not stored: the row of the schedule that was applied last.
	int refreshLast = -1;

	BattlePvp() = default;
	// A season that runs now, by copies of these rows; rewards that name nothing are left out.
	BattlePvp(const Records<BattlePvp_RankUp> &rankUp, const Records<BattlePvp_WinStreak> &winStreak,
	          const Records<BattlePvp_LevelStatus> &levelStatus);

	// --- Seasons
	bool ApplySchedule(DateTime utcNow); // true when another row has come into force
	void Refresh();                      // by the game's clock; a new season gets its entry in the log
	BattlePvp_SeasonType SeasonTypeCheck() const
	{
		return Season < 1 ? BattlePvp_SeasonType::Preseason : BattlePvp_SeasonType::Season;
	}
	bool IsPreseason() const { return Season < 1; }
	bool NewSeasonCheck() const;
	bool SeasonStartCheck() const;
	bool SeasonEndCheck() const;

	// --- Ladder and maps
	int GetRankNum_ScoreRanking(int score, int ranking) const; // -1 when no row is reached
	const BattlePvp_RankUp &GetRankRow(int rankNum) const;     // the nearest one that the ladder has
	Ref<BattlePvp_LevelStatus> SelectLevel() const;

	// --- As they are shown; without a season, for the one in force.
	std::string GetSeason() const;
	std::string GetSchedule() const;
	std::string GetRule() const;
	const Picture *GetRankIcon(int season, int rankMain) const;
	const Picture *GetRankIcon(int rankMain) const { return GetRankIcon(Season, rankMain); }
	const Picture *GetRankIcon(const PvpOpponentStatus &card) const { return GetRankIcon(card.RankMain); }
	const Picture *GetRankIcon(const PvpLog_Season &entry) const;
	std::string GetRankTierName(int season, int rankMain, int rankSub) const;
	std::string GetRankTierName(int rankMain, int rankSub) const { return GetRankTierName(Season, rankMain, rankSub); }
	std::string GetRankTierName(const PvpOpponentStatus &card) const { return GetRankTierName(card.RankMain, card.RankSub); }
	std::string GetRankTierName(const PvpLog_Season &entry) const;
	std::string GetRankMain(int season, int rankMain) const;
	std::string GetRankMain(int rankMain) const { return GetRankMain(Season, rankMain); }
	std::string GetRankSub(int season, int rankMain, int rankSub) const;
	std::string GetRankSub(int rankMain, int rankSub) const { return GetRankSub(Season, rankMain, rankSub); }
};
