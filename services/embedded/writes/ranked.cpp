// Ranked play. The game keeps the state and registers it; the back end pays what is claimed, counts the battles
// left, and knows the other players. Claims come before the registration of the same result, so they meet the old
// state. Their answers carry no materials: the game credits a reward when it shows it.

#include <charconv>

#include "core/game.h"
#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "rules/ranked.h"
#include "rules/ranked_writes.h"
#include "services/embedded/account_store.h"
#include "services/embedded/write_handler.h"

namespace {

constexpr int kCandidates = 10, kBoardRows = 50;
constexpr const char *kPlacementPaid = "RankedPlacementSeason"; // the last season whose placement was rewarded

// By the back end's own clock.
BattlePvp SeasonInForce(const WriteCall &write)
{
	// A copy, since ApplySchedule changes it and the shared tables must stay as they are.
	BattlePvp table = Tables().BattlePvp;
	table.ApplySchedule(write.Now);
	return table;
}

PvpInfo &StateOf(const WriteCall &write)
{
	// The result is the player's own record, so what a handler writes to it is kept. Only
	// registration can do without a state; it creates the first one.
	write.Require(HasRankedState(), "no ranked state is registered");
	return write.Player.PvpInfoData;
}

PvpInfo &Recharged(const WriteCall &write)
{
	PvpInfo &state = StateOf(write);
	// Brought up to the present before anyone looks at the count, or a player whose next battle is
	// already due would be refused.
	state.RechargeBattles(write.Now);
	return state;
}

void PayBattle(const WriteCall &write, PvpInfo &state)
{
	write.Require(state.GetBattleActive(), "no battle is left");
	state.BattleCount--;
}

// --- The state

void PayPlacement(const WriteCall &write, const PvpInfo &before, PvpInfo &state)
{
	// The flag counts as old only within one season: set in season 4 and again in season 5, it is
	// a new claim.
	const bool wasTaken = before.Season == state.Season && before.Player.PlacementCompleteReward;
	// Nothing is due if the flag is not set, was set before, or the tally has reached this season.
	// The tally holds a season's number, not a count: 4 blocks seasons up to 4 and lets 5 through.
	if(!state.Player.PlacementCompleteReward || wasTaken || write.Tallies.Get(kPlacementPaid) >= state.Season)
		return;
	write.Require(state.Player.PlacementComplete, "placement is not over");
	write.Tallies[kPlacementPaid] = state.Season;
	// The first row of the rank table names the material; the amount comes from the card.
	write.Gain(Tables().BattlePvp.GetRankRow(0).RankUpRewardIndex, state.Player.GetPlacementReward());
}

const WriteHandler registration(kRankedState, [](WriteCall &write) {
	// Checked as a separate copy; the stored state is replaced only after the checks and the
	// placement reward, which needs the old one.
	PvpInfo state = write.Record<PvpInfo>("Info");
	PvpInfo &stored = write.Player.PvpInfoData;
	write.Require(state.Season <= SeasonInForce(write).Season, "that season has not begun");
	write.Require(state.Player.PlayerID == write.Player.m_PlayfabID, "the card of another player");
	// The cast turns a negative rank into a huge number, so one comparison refuses both -1 and a
	// rank past the end of the table.
	write.Require(size_t(state.Player.RankMaxNum) < Tables().BattlePvp.RankUp.size(), "no such rank");
	// If the fleet can't fight, the card keeps the fleet registered last, not the one in the
	// message.
	if(const int fleet = write.Number("FleetNum"); CanFightRanked(fleet))
		state.Player.SetFleet(fleet);
	else
		state.Player.FleetInfo = stored.Player.FleetInfo;
	PayPlacement(write, stored, state);
	// Stored before SetPlayer, so that only the copy for the ranking takes on the name and emblem
	// of today.
	stored = state;
	state.Player.SetPlayer(); // others see today's name and emblem
	write.Store.Ranked().Enter(state);
});

const WriteHandler seasonLog(kRankedLog, [](WriteCall &write) {
	// The assignment yields the stored log, so log refers to the player's record and not to what
	// was just read.
	PvpLog &log = write.Player.PvpLogData = write.Record<PvpLog>("Info");
	write.Require(std::ranges::count(log.SeasonLog, nullptr) == 0, "an empty entry");
	// These counters are set, not added to, because the log is counted anew as a whole; sending it
	// twice changes nothing.
	if(write.Write.Value.Contains("PvPRank"))
		for(const auto &[counter, count] : log.CountRanks())
			write.Player.AnalyticsStatus[counter] = count;
});

const WriteHandler statistics(kRankedStatistics, [](WriteCall &write) {
	// The most that one battle can add to each counter: one battle, one win or defeat, and as many
	// kills as a fleet has slots.
	constexpr std::pair<const char *, int> kMost[] = {{"PvPCount", 1},
	                                                  {"PvPWin", 1},
	                                                  {"PvPDefeat", 1},
	                                                  {"KillwithMainCannonPvP", FleetData::kSlots},
	                                                  {"KillwithSubCannonPvP", FleetData::kSlots},
	                                                  {"KillwithTorpedoPvP", FleetData::kSlots}};
	for(const auto &[counter, most] : kMost) {
		const int count = write.Number(counter);
		// The numbers are increments: a PvPWin of 0 or 1 is added, 2 or -1 is refused.
		write.Require(count >= 0 && count <= most, "more than one battle counts");
		write.Player.AnalyticsStatus[counter] += count;
	}
	PvpOpponentStatus &card = StateOf(write).Player;
	card.BestShip = write.Text("BestShip");
	card.BestDamage = write.Number("BestDamage");
});

// --- Battles left

const WriteHandler recharge(kRankedRecharge, [](WriteCall &write) { Recharged(write); });

const WriteHandler refill(kRankedRefill, [](WriteCall &write) {
	write.Spend(kDiamonds, PvpInfo::kRefillPrice);
	// Added to what is left, not set to the limit: two remaining battles become kBattleLimit + 2.
	StateOf(write).BattleCount += PvpInfo::kBattleLimit;
});

const WriteHandler battleStart(kRankedBattleStart, [](WriteCall &write) {
	// Recharging comes first, so a battle that is due by now can pay for this one.
	PvpInfo &state = Recharged(write);
	state.OpponentBattleNum = write.Number("Target");
	// The cast makes a negative number fail as well.
	write.Require(size_t(state.OpponentBattleNum) < state.OpponentBattleType.size(), "no such opponent");
	state.SeasonRewardClaim = false;
	PayBattle(write, state);
});

// --- Other players

const WriteHandler search(kRankedSearch, [](WriteCall &write) {
	PvpInfo &state = Recharged(write);
	const int cost = write.Number("Check");
	// The game states the price itself: 1 always passes, 0 only while OpponentEmptyCheck holds,
	// and any other number is refused.
	write.Require(cost == 1 || (cost == 0 && state.OpponentEmptyCheck()), "a search costs one battle");
	if(cost > 0)
		PayBattle(write, state);

	const RankedCards cards = write.Store.Ranked();
	std::vector<std::string> candidates = cards.Nearest(state, kCandidates);
	// Each slot starts out empty and stays so if candidates run out: two candidates fill slots 0
	// and 1.
	write.Player.PvpInfo_Opponent.assign(kOpponentSlots, nullptr);
	for(size_t slot = 0; slot < kOpponentSlots && !candidates.empty(); slot++) {
		// The upper bound has to be exclusive, or the end of the list could be drawn. Erasing the
		// candidate afterwards keeps a player from filling two slots.
		const auto drawn = candidates.begin() + random::Range(0, int(candidates.size()));
		write.Player.PvpInfo_Opponent[slot] = cards.Read(*drawn, state.Season);
		candidates.erase(drawn);
	}
	state.InfoSkip = true;
	// Results and unclaimed rewards belong to the old opponents, so both lists start anew with one
	// entry for each slot. battleStart and slotReward check their slot numbers against these
	// sizes.
	state.OpponentBattleType.assign(kOpponentSlots, "Challenge");
	state.OpponentBattleRewardCheck.assign(kOpponentSlots, false);
	write.Send(&PlayerRecords::PvpInfoData);
	write.Send(&PlayerRecords::PvpInfo_Opponent);
});

// The score stays: the game adds the points when it has the place.
const WriteHandler place(kRankedPlace, [](WriteCall &write) {
	PvpInfo &state = StateOf(write);
	// One more than the number of cards above that score: with three above, the place is 4.
	state.Player.Ranking = 1 + write.Store.Ranked().CountAbove(state, write.Number("Target"));
	write.Send(&PlayerRecords::PvpInfoData);
});

const WriteHandler boards(kRankedBoards, [](WriteCall &write) {
	const RankedCards cards = write.Store.Ranked();
	// The season is set first, because the earlier one is sought from it within the same
	// declaration.
	const int season = SeasonInForce(write).Season, earlier = cards.SeasonBefore(season);
	write.Player.PvpLeaderboard_Top50 = {season, write.Now, cards.Best(season, kBoardRows)};
	write.Player.PvpLeaderboard_HOF = {earlier, write.Now, cards.Best(earlier, kBoardRows)};
	write.Send(&PlayerRecords::PvpLeaderboard_Top50);
	write.Send(&PlayerRecords::PvpLeaderboard_HOF);
});

// --- Claims

// The numbers of "1T0V3T2", in groups of that size.
std::vector<size_t> Numbers(const WriteCall &write, const char *key, size_t group)
{
	const std::string &text = write.Text(key);
	std::vector<size_t> numbers;
	// With groups of two, "1T0V3T2" gives 1, 0, 3, 2: a T must follow the first number of a pair
	// and a V the second. Text that ends inside a pair, such as "1T0V3", is refused.
	for(const char *next = text.data(), *end = next + text.size();; next++) {
		// Reading into an unsigned type refuses a sign, a missing number and one that is too
		// large; empty text therefore fails in the first round.
		const auto read = std::from_chars(next, end, numbers.emplace_back());
		const bool endsGroup = numbers.size() % group == 0;
		// Moves to the separator, which the loop's own step then skips. The end is tested before
		// the character is read.
		next = read.ptr;
		write.Require(read.ec == std::errc() && (next == end ? endsGroup : *next == (endsGroup ? 'V' : 'T')),
		              "no list of claims");
		if(next == end)
			return numbers;
	}
}

void TakeFlag(const WriteCall &write, std::vector<bool> &flags, size_t number)
{
	// The range is tested before the flag is read. Lowering the flag then makes a repeated claim
	// fail, even within one list such as "1V1".
	write.Require(number < flags.size() && flags[number], "no such reward waits");
	flags[number] = false;
}

const WriteHandler slotReward(kRankedSlotReward, [](WriteCall &write) {
	const BattlePvp_Opponent &reward = Tables().BattlePvp.Opponent;
	for(size_t slot : Numbers(write, "Target", 1)) {
		TakeFlag(write, StateOf(write).OpponentBattleRewardCheck, slot);
		write.Gain(reward.RewardIndex, reward.RewardValue);
	}
});

const WriteHandler streakReward(kRankedStreakReward, [](WriteCall &write) {
	PvpInfo &state = StateOf(write);
	std::vector<bool> &flags = state.WinStreakRewardCheck;
	const std::vector<size_t> claims = Numbers(write, "Target", 2);
	for(size_t i = 0; i < claims.size(); i += 2) {
		// Claims come in pairs, the step and the reward drawn for it: "1T0" takes step 1 and its
		// first reward.
		TakeFlag(write, flags, claims[i]);
		const BattlePvp_WinStreak &row = *Tables().BattlePvp.WinStreak.at(claims[i]);
		const size_t drawn = claims[i + 1];
		write.Require(drawn < row.RewardIndex.size(), "no such draw");
		write.Gain(row.RewardIndex[drawn], row.RewardValue.at(drawn));
	}
	// A new streak begins only when the last step is reached and no reward waits any more; reset
	// earlier, the streak would be lost with rewards still open.
	if(state.WinStreak == *std::rbegin(PvpInfo::kStreakSteps) && std::count(flags.begin(), flags.end(), true) == 0)
		state.WinStreak = 0;
});

const WriteHandler rankReward(kRankedRankReward, [](WriteCall &write) {
	PvpOpponentStatus &card = StateOf(write).Player;
	const std::vector<size_t> range = Numbers(write, "Delta", 2);
	// Ranks count downwards, and a claim has to begin where the last one stopped. With RankMaxNum
	// at 5, "3T5" pays rows 3 and 4 and leaves 3, so the next claim must end in 3.
	write.Require(range.size() == 2 && range[0] < range[1] && range[1] == size_t(card.RankMaxNum),
	              "not the ranks that come next");
	for(size_t number = range[0]; number < range[1]; number++) {
		const BattlePvp_RankUp &row = Tables().BattlePvp.GetRankRow(int(number));
		write.Gain(row.RankUpRewardIndex, row.RankUpRewardValue);
	}
	// Moving the mark is what keeps these ranks from being paid twice.
	card.RankMaxNum = int(range[0]);
});

const WriteHandler seasonReward(kRankedSeasonReward, [](WriteCall &write) {
	PvpInfo &state = StateOf(write);
	const BattlePvp table = SeasonInForce(write);
	// A season is over when a later one is in force or its own end has come; the very moment of
	// End already counts.
	write.Require(state.Season < table.Season || table.End <= write.Now, "the season is still running");
	write.Require(state.GetSeasonRewardCheck() && !state.SeasonRewardClaim, "no such reward waits");
	// The mark that refuses a second claim; battleStart clears it again.
	state.SeasonRewardClaim = true;
	for(const auto &[material, count] : state.GetSeasonReward())
		write.Gain(material, count);
});

} // namespace
