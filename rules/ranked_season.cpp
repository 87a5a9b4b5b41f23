// The season's table, and what the player's state and log are worth by it.

#include "core/game.h"
#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "engine/data/copy.h"

namespace {

constexpr int kWinPoints = 20, kLossPoints = -5;
// For each row that the opponent stands higher: more for a win, less lost by a defeat.
constexpr int kWinPointsPerRow = 4, kLeastBonus = -10, kMostBonus = 40;

// From the second rank up, each has a counter of the seasons that reached it.
constexpr const char *kRankCounters[] = {"PvPSilver", "PvPGold", "PvPPlatinum", "PvPMaster", "PvPChallenger"};
constexpr int kFirstCountedRank = 2;

DateTime Now() { return World::Get().Clock.UtcNow(); }

void DropNameless(std::vector<std::string> &indexes, std::vector<int> &values)
{
	// Runs from the back, so an erase doesn't move pairs still to be looked at. Both lists lose
	// the same position and stay matched.
	for(size_t pair = std::min(indexes.size(), values.size()); pair-- > 0;)
		if(indexes[pair].empty()) {
			indexes.erase(indexes.begin() + ptrdiff_t(pair));
			values.erase(values.begin() + ptrdiff_t(pair));
		}
}

} // namespace

// --- The table

BattlePvp::BattlePvp(const Records<BattlePvp_RankUp> &rankUp, const Records<BattlePvp_WinStreak> &winStreak,
                     const Records<BattlePvp_LevelStatus> &levelStatus)
{
	// The rows are copied because dropping the nameless rewards would otherwise change the records
	// passed in.
	for(const auto &row : rankUp) {
		BattlePvp_RankUp &copy = *RankUp.emplace_back(DeepCopy(row));
		DropNameless(copy.SeasonRewardIndex, copy.SeasonRewardValue);
	}
	for(const auto &row : winStreak) {
		BattlePvp_WinStreak &copy = *WinStreak.emplace_back(DeepCopy(row));
		DropNameless(copy.RewardIndex, copy.RewardValue);
	}
	for(const auto &row : levelStatus)
		LevelStatus.push_back(DeepCopy(row));
	// A provisional week that begins between 4 days ago and 3 days ahead. It holds until
	// ApplySchedule finds a row that has begun.
	Start = Now().AddDays(random::Range(-4, 4));
	End = Start.AddDays(7);
}

bool BattlePvp::ApplySchedule(DateTime utcNow)
{
	int current = -1;
	// The last row already begun wins, so the schedule has to be in order of its start times. With
	// starts on days 1, 8 and 15, day 10 picks the second row.
	for(size_t row = 0; row < Schedule.size(); row++)
		if(Schedule[row]->Start <= utcNow)
			current = int(row);
	// The row is remembered even when the answer is false. So true comes once for each change of
	// row, and calling this often is harmless to the season's values.
	if(std::exchange(refreshLast, current) == current || current < 0)
		return false;
	const BattlePvp_Schedule &row = *Schedule[size_t(current)];
	Season = row.Season;
	Start = row.Start;
	End = row.End;
	Pause = row.Pause;
	return true;
}

bool BattlePvp::NewSeasonCheck() const { return Season != Player().PvpInfoData.Season; }

bool BattlePvp::SeasonStartCheck() const { return Start < Now(); }

bool BattlePvp::SeasonEndCheck() const { return End < Now(); }

int BattlePvp::GetRankNum_ScoreRanking(int score, int ranking) const
{
	// Rows run from the best down, so the first that fits is the highest. A row with a Ranking
	// also asks for a place: at 100, the player in place 101 falls through to a later row.
	for(size_t number = 0; number < RankUp.size(); number++)
		if(const BattlePvp_RankUp &row = *RankUp[number]; score >= row.Score && (row.Ranking == 0 || row.Ranking >= ranking))
			return int(number);
	return -1;
}

const BattlePvp_RankUp &BattlePvp::GetRankRow(int rankNum) const
{
	// Static, because callers receive a reference that must outlive this call even when the table
	// is empty.
	static const BattlePvp_RankUp none;
	return RankUp.empty() ? none : *Nearest(RankUp, rankNum);
}

Ref<BattlePvp_LevelStatus> BattlePvp::SelectLevel() const
{
	Records<BattlePvp_LevelStatus> lots;
	// Each level gets as many lots as its rate, rounded up: rates of 0.5 and 3 give 1 and 3 lots,
	// so chances of 25 and 75 percent. A rate of zero or less gets none.
	for(const auto &level : LevelStatus)
		lots.insert(lots.end(), size_t(std::max(0, CeilToInt(level->Rate))), level);
	return lots.empty() ? nullptr : lots[size_t(random::Range(0, int(lots.size())))];
}

// --- The player's state

bool PvpInfo::IsPlacing() const { return Season >= 1 && !Player.PlacementComplete; }

int PvpInfo::RechargeBattles(DateTime utcNow)
{
	int gained = 0;
	for(; BattleCount < kBattleLimit && RefreshDate.AddHours(kRechargeHours) <= utcNow; gained++) {
		BattleCount++;
		// Moves on by whole steps instead of jumping to now, so the time already spent on the next
		// battle is kept. After two and a half steps the player gains 2 battles, and the half
		// counts on.
		RefreshDate = RefreshDate.AddHours(kRechargeHours);
	}
	// A full stock saves no time up.
	if(BattleCount >= kBattleLimit)
		RefreshDate = utcNow;
	return gained;
}

int PvpInfo::GetOpponentBattleResultPoint(int num, ObjectiveResultType resultType) const
{
	if(resultType == ObjectiveResultType::Checking)
		return 0;
	const Ref<PvpOpponentStatus> opponent = GetOpponent(num);
	// Rows are numbered from the top, so this is positive when the opponent stands higher. From
	// row 15 against row 12 it is 3: a win brings 20 + 12 = 32 and a defeat costs 2. Against row
	// 20 it is -5: a win brings 20 - 10 = 10, as the bonus stops at -10. Computer opponents count
	// as equals.
	const int rowsAbove = opponent->GetBotCheck() ? 0 : Player.GetRankNum() - opponent->GetRankNum();
	if(resultType == ObjectiveResultType::Success)
		return kWinPoints + std::clamp(kWinPointsPerRow * rowsAbove, kLeastBonus, kMostBonus);
	return kLossPoints + std::clamp(rowsAbove, kLeastBonus, kMostBonus);
}

// Preseason asks for one battle, a real season for a finished placement.
bool PvpInfo::GetSeasonRewardCheck() const { return Season < 1 ? Player.BattleCount > 0 : Player.PlacementComplete; }

OrderedMap<int> PvpInfo::GetSeasonReward() const
{
	// Preseason has no reward rows; each point of the score is worth one diamond.
	if(Season < 1)
		return {{kDiamonds, Player.RankScore}};
	const BattlePvp_RankUp &row = Tables().BattlePvp.GetRankRow(Player.GetRankNum());
	OrderedMap<int> rewards;
	// Adds up, so a resource named twice in the row arrives as one sum. The two lists must match
	// in length, or at() throws.
	for(size_t i = 0; i < row.SeasonRewardIndex.size(); i++)
		rewards[row.SeasonRewardIndex[i]] += row.SeasonRewardValue.at(i);
	return rewards;
}

bool PvpInfo::GetSeasonPlayCheck() const { return Season == Tables().BattlePvp.Season && GetSeasonRewardCheck(); }

// The member Player hides the function of that name, hence the leading colons.
bool PvpInfo::OpponentEmptyCheck() const { return OpponentBattleType.empty() || ::Player().PvpInfo_Opponent.empty(); }

Ref<PvpOpponentStatus> PvpInfo::GetOpponent(int num) const
{
	const Records<PvpOpponentStatus> &cards = ::Player().PvpInfo_Opponent;
	const bool exists = num >= 0 && num < int(cards.size()) && cards[size_t(num)];
	// A slot without a card answers with a new blank one, so callers need no null check. It is not
	// in the list, and changes to it are lost.
	return exists ? cards[size_t(num)] : std::make_shared<PvpOpponentStatus>();
}

void PvpInfo::Refresh(const PvpInfo &origin)
{
	Season = origin.Season;
	SeasonRewardClaim = origin.SeasonRewardClaim;
	InfoSkip = origin.InfoSkip;
	RefreshDate = origin.RefreshDate;
	BattleCount = origin.BattleCount;
	// Copied deeply, so that later changes to one state don't reach the other.
	Player = DeepCopy(origin.Player);
	OpponentBattleNum = origin.OpponentBattleNum;
	OpponentBattleType = origin.OpponentBattleType;
	OpponentBattleRewardCheck = origin.OpponentBattleRewardCheck;
	// Keeps one check for each opponent slot, even when the origin holds fewer.
	OpponentBattleRewardCheck.resize(OpponentBattleType.size());
	WinStreak = origin.WinStreak;
	WinStreakRewardCheck = origin.WinStreakRewardCheck;
}

void PvpInfo::SetRefresh_RewardList(const std::string &rewardType, const std::string &rewardIndex, int rewardCount)
{
	// One kind of reward keeps its name. As soon as a second kind joins, the type becomes "Total"
	// and stays so until the reset.
	Refresh_RewardType = Refresh_RewardType.empty() || Refresh_RewardType == rewardType ? rewardType : "Total";
	Refresh_RewardList[rewardIndex] += rewardCount;
}

void PvpInfo::ResetRefresh_RewardList()
{
	Refresh_RewardType.clear();
	Refresh_RewardList.Clear();
}

// --- The log

PvpLog_Season::PvpLog_Season(const PvpInfo &info) : Season(info.Season) { Refresh(info); }

// A rank of -1 says that the season has no result yet; SumUp and CountRanks pass over it.
PvpLog_Season::PvpLog_Season(const BattlePvp &table) : Season(table.Season), RankMaxNum(-1) {}

void PvpLog_Season::Refresh(const PvpInfo &info)
{
	// An entry belongs to one season, so a state that has moved on can't overwrite an older
	// result.
	if(Season != info.Season)
		return;
	RankMaxNum = info.Player.RankMaxNum;
	RankScore = info.Player.RankScore;
	Ranking = info.Player.Ranking;
	WinCount = info.Player.WinCount;
	BattleCount = info.Player.BattleCount;
}

Ref<PvpLog_Season> PvpLog::FindSeason(int season) const
{
	for(const auto &entry : SeasonLog)
		if(entry->Season == season)
			return entry;
	return nullptr;
}

// The two best marks never fall, so they outlast the entries that set them.
void PvpLog::SumUp()
{
	// The counts are built anew from the entries each time, so repeated calls don't add up.
	BattleCount = WinCount = 0;
	for(const auto &entry : SeasonLog) {
		if(entry->Season < 1)
			PreseasonScore = std::max(PreseasonScore, entry->RankScore);
		else if(entry->RankMaxNum >= 0 && (SeasonRankNum < 0 || entry->RankMaxNum < SeasonRankNum))
			SeasonRankNum = entry->RankMaxNum;
		WinCount += entry->WinCount;
		BattleCount += entry->BattleCount;
	}
	// Three wins in four battles give 75. Without a win the division is skipped, which also covers
	// an empty log.
	WinRate = WinCount < 1 ? 0 : float(WinCount) / float(BattleCount) * 100;
}

OrderedMap<int> PvpLog::CountRanks() const
{
	OrderedMap<int> counts;
	int rank = kFirstCountedRank;
	for(const char *counter : kRankCounters) {
		// Counters include the higher ranks: a season that reached rank 4 counts for "PvPSilver",
		// "PvPGold" and "PvPPlatinum". Preseason and seasons without a result don't count.
		counts[counter] = int(std::ranges::count_if(SeasonLog, [rank](const Ref<PvpLog_Season> &entry) {
			return entry->Season > 0 && entry->RankMaxNum >= 0 &&
			       Tables().BattlePvp.GetRankRow(entry->RankMaxNum).RankMain >= rank;
		}));
		rank++;
	}
	return counts;
}

// The board is out of date with a new season or a new UTC day, not after a number of hours: one
// from 23:59 is old a minute later.
bool PvpLeaderboardStatus::RefreshCheck() const { return Season != Tables().BattlePvp.Season || Refresh.Date() != Now().Date(); }
