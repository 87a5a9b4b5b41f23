// A player's card in ranked play: where a season starts it, and how results move it on the ladder.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "engine/data/copy.h"
#include "rules/ranked.h"
#include "rules/ship.h"

namespace {

constexpr int kPlacementWins = 3;
constexpr int kLevelsPerPlacementWin = 5;
constexpr int kLastRankWithTiers = 6; // above it the leaderboard decides, not the score
constexpr float kTierScore = 100;
constexpr int kLowestTier = 5;

const BattlePvp &Table() { return Tables().BattlePvp; }

// Row 0 is the top of the ladder, so a smaller number is a better rank. An empty table gives -1.
int LastRow() { return int(Table().RankUp.size()) - 1; }

// Of her warships; the carrier doesn't count.
int HighestLevel(const FleetData &fleet)
{
	int highest = 0;
	for(size_t slot = 1; slot < fleet.ShipList.size(); slot++)
		if(const auto &ship = FindInstance(Player().ShipList, fleet.ShipList[slot]))
			highest = std::max(highest, ship->Level);
	return highest;
}

// Searches from the top for the first row whose starting level the fleet reaches. Rows with a
// level below 1 are no starting places; if none fits, the player starts at the bottom.
int StartRow(int standardLevel)
{
	for(int row = 0; row < LastRow(); row++)
		if(const int level = Table().GetRankRow(row).FirstBatchLevel; level >= 1 && level <= standardLevel)
			return row;
	return LastRow();
}

void TakeRank(PvpOpponentStatus &card, int row)
{
	card.RankMain = Table().GetRankRow(row).RankMain;
	card.RankSub = Table().GetRankRow(row).RankSub;
}

// The end is not included: "9T12" stands for rows 9, 10 and 11.
std::string RowRange(int first, int end) { return std::to_string(first) + "T" + std::to_string(end); }

// The computer's card, still with the ships of the player's own.
PvpOpponentStatus ComputerCard()
{
	PvpOpponentStatus card;
	card.RankMain = 1;
	card.RankSub = kLowestTier;
	// A deep copy, because SetFleet_Bot rewrites levels, hulls and equipment in place and would
	// otherwise change the player's own ships.
	card.FleetInfo = DeepCopy(Player().PvpInfoData.Player.FleetInfo);
	return card;
}

} // namespace

bool HasRankedState() { return !Player().PvpInfoData.Player.PlayerID.empty(); }

bool CanFightRanked(int fleetNum)
{
	const Records<FleetData> &fleets = Player().FleetDataList;
	// A negative number turns into a huge size_t and fails the first test.
	return size_t(fleetNum) < fleets.size() && fleets[size_t(fleetNum)] && !fleets[size_t(fleetNum)]->EmptyCheck();
}

bool HasFleetToFight()
{
	for(int fleet = 0; fleet < int(Player().FleetDataList.size()); fleet++)
		if(CanFightRanked(fleet))
			return true;
	return false;
}

void AddComputerOpponents(Computer which)
{
	if(!HasRankedState())
		return;
	// Fills only slots that are already in the list. Cards of real players stay, even with Anew;
	// WhereMissing also renews a computer's card whose fleet is empty.
	for(Ref<PvpOpponentStatus> &card : Player().PvpInfo_Opponent)
		if(!card || (card->GetBotCheck() && (which == Computer::Anew || card->FleetInfo.IsEmpty()))) {
			card = std::make_shared<PvpOpponentStatus>();
			card->SetData_Bot();
		}
}

void PvpOpponentStatus::SetData_Player(BattlePvp_SeasonType seasonType)
{
	// The fleet must come before the rank, since SetRank derives the starting row from the fleet's
	// level.
	SetPlayer();
	SetFleet();
	SetRank(seasonType);
}

void PvpOpponentStatus::SetPlayer()
{
	PlayerID = Player().m_PlayfabID;
	PlayerIcon = Player().m_PlayerIcon;
	PlayerName = Player().m_PlayerName;
	PlayerLevel = Player().PlayerData.Level;
}

void PvpOpponentStatus::SetFleet()
{
	const Records<FleetData> &fleets = Player().FleetDataList;
	int strongest = -1, levelMax = 0;
	// Only a higher level replaces the choice, so on a tie the fleet with the lower number wins.
	// If no warship is above level 0, the number stays -1 and the card gets an empty fleet.
	for(size_t number = 0; number < fleets.size(); number++)
		if(const int level = CanFightRanked(int(number)) ? HighestLevel(*fleets[number]) : 0; level > levelMax) {
			levelMax = level;
			strongest = int(number);
		}
	SetFleet(strongest);
}

// Answers are merged into the card in place: shared ships would be written over in the player's own lists.
void PvpOpponentStatus::SetFleet(int fleetNum) { FleetInfo = DeepCopy(PvpFleetInfo(fleetNum)); }

void PvpOpponentStatus::SetRank(BattlePvp_SeasonType seasonType)
{
	const int start = StartRow(FleetInfo.GetFleetStandardLevel());
	RankScore = Table().GetRankRow(start).Score;
	// Here a smaller number is better, so RankMaxNum is the best row reached so far. Preseason
	// begins at the last row, while the score still comes from the starting row.
	RankMaxNum = seasonType == BattlePvp_SeasonType::Preseason ? LastRow() : start;
	TakeRank(*this, RankMaxNum);
	PlacementComplete = PlacementCompleteReward = false;
	BattleCount = WinCount = Ranking = BestDamage = 0;
	BestShip.clear();
}

void PvpOpponentStatus::SetData_Bot()
{
	*this = ComputerCard();
	FleetInfo.SetFleet_Bot(false, FleetInfo.GetFleetStandardLevel());
}

void PvpOpponentStatus::SetData_Placemet()
{
	const int wins = Player().PvpInfoData.Player.WinCount;
	*this = ComputerCard();
	// Each win so far makes the next opponent harder: a standard level of 40 after two wins gives
	// 50. Placement fleets get exactly this level, without the random spread, hence the clamp.
	FleetInfo.SetFleet_Bot(true, std::clamp(FleetInfo.GetFleetStandardLevel() + kLevelsPerPlacementWin * wins, 0, kTopShipLevel));
}

// Placement runs until the first loss or the third win, and each win is worth one row.
void PvpOpponentStatus::SetPlacementResult(ObjectiveResultType resultType)
{
	if(resultType != ObjectiveResultType::Checking) {
		BattleCount++;
		WinCount += resultType == ObjectiveResultType::Success;
		PlacementComplete |= resultType == ObjectiveResultType::Fail || WinCount >= kPlacementWins;
	}
	if(!PlacementComplete)
		return;
	// Each win moves one row up: from row 20, two wins and a loss end at row 18. The counters are
	// cleared only after this, so the season's battles count from zero.
	RankMaxNum = std::max(0, RankMaxNum - WinCount);
	TakeRank(*this, RankMaxNum);
	RankScore = Table().GetRankRow(RankMaxNum).Score;
	BattleCount = WinCount = 0;
	GetPlacementReward();
}

int PvpOpponentStatus::GetPlacementReward()
{
	// Counts every row from the bottom up to the one reached. With 20 as the last row, a placement
	// at 18 gives "18T21" and the sum of rows 18, 19 and 20.
	RankDelta = RowRange(RankMaxNum, LastRow() + 1);
	RankReward = 0;
	for(int row = RankMaxNum; row <= LastRow(); row++)
		RankReward += Table().GetRankRow(row).RankUpRewardValue;
	return RankReward;
}

void PvpOpponentStatus::SetBattleResult(int season, ObjectiveResultType resultType, int score)
{
	RankReward = 0;
	RankDelta.clear();
	BattleCount += resultType != ObjectiveResultType::Checking;
	WinCount += resultType == ObjectiveResultType::Success;
	RankScore = std::max(0, RankScore + score);
	// Before the first season only the score and the counters move; the rank and its rewards stay
	// as they are.
	if(season < 1)
		return;
	// Found from the score just changed, so the update above has to come first.
	const int reached = GetRankNum();
	TakeRank(*this, reached);
	// Each row pays once a season: falling back leaves the best one where it is.
	if(reached >= RankMaxNum)
		return;
	// With 12 as the best row so far and 9 reached now, this is "9T12": rows 9 to 11 pay, and row
	// 12 doesn't pay again.
	RankDelta = RowRange(reached, RankMaxNum);
	for(int number = reached; number < RankMaxNum; number++) {
		const BattlePvp_RankUp &row = Table().GetRankRow(number);
		Player().PvpInfoData.SetRefresh_RewardList("RankUp", row.RankUpRewardIndex, row.RankUpRewardValue);
		RankReward += row.RankUpRewardValue;
	}
	RankMaxNum = reached;
}

int PvpOpponentStatus::GetRankNum() const
{
	const int row = Table().GetRankNum_ScoreRanking(RankScore, Ranking);
	return row < 0 ? LastRow() : row;
}

float PvpOpponentStatus::GetRankScoreProgressRate() const
{
	const int row = GetRankNum();
	// The top row has nothing to progress towards, and neither has a row below one that the
	// leaderboard decides. Otherwise 40 points above the row's own score give 0.4.
	if(row <= 0 || Table().GetRankRow(row - 1).RankMain > kLastRankWithTiers)
		return 0;
	return float(RankScore - Table().GetRankRow(row).Score) / kTierScore;
}

// Goes by the rank stored on the card, not by the score as GetRankNum does. An unknown rank is
// treated as the last row.
const BattlePvp_RankUp &PvpOpponentStatus::GetRankRow() const
{
	for(const auto &row : Table().RankUp)
		if(row->RankMain == RankMain && row->RankSub == RankSub)
			return *row;
	return Table().GetRankRow(LastRow());
}

int PvpOpponentStatus::GetRankScoreProgressTarget() const { return GetRankRow().Score; }

int PvpOpponentStatus::GetRankRewardCount() const { return GetRankRow().RankUpRewardValue; }
