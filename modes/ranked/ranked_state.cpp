// The player's way through a ranked season. Every change is made here at once and then told to the back end.

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/records/goods.h"
#include "engine/data/json.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"
#include "modes/ranked/awaited_writes.h"
#include "rules/ranked.h"
#include "rules/resources.h"

namespace {

// The last entry of kStreakSteps is taken for the longest streak, so the steps have to stand in
// rising order.
constexpr int kStreakStepCount = int(std::size(PvpInfo::kStreakSteps));
constexpr int kLongestStreak = PvpInfo::kStreakSteps[kStreakStepCount - 1];

// The table is delivered with its first season in force. A player's log begins with their first visit.
const RecordsReadStep seasonInForce([] {
	// The schedule comes first, because the log entry added below is built for whatever season the
	// table then has in force.
	Tables().BattlePvp.ApplySchedule(WriteTime());
	if(!Player().PvpInfoInit)
		return;
	AddComputerOpponents(Computer::WhereMissing);
	Player().PvpLogData.SetData();
});

constexpr const char *kRankedCredit = "Ranked";

// Queues a claim whose goods may still have to be shown. While the refresh list holds anything, a
// credit is owed under the name "Ranked", and CreditPendingRewards settles it once the goods are
// paid out. A caller must therefore put its rewards on the list before it calls this.
void QueueClaim(WriteKind kind, const WriteValues &values = {})
{
	if(Player().PvpInfoData.GetRefresh_RewardListCount() > 0)
		Manager_Playfab::Instance()->OweCredit(kRankedCredit);
	QueueAwaited(kind, values);
}

// Applies a change to the lobby's stock. Without a Manager_UI it does nothing, so callers that
// count on the change have to run while the lobby is there.
void ChangeInLobby(const std::string &material, int count)
{
	if(const Handle<Manager_UI> lobby = Manager_UI::Instance())
		lobby->ResourceChange(material, count, true, false);
}

// The battles left, and their clock, carry over from season to season.
void BeginSeason(PvpInfo &state)
{
	// Season is set before the log is written at the end, since the log looks for its entry by
	// that number.
	state.Season = Tables().BattlePvp.Season;
	state.SeasonRewardClaim = state.InfoSkip = false;
	state.Player = {};
	state.Player.SetData_Player(Tables().BattlePvp.SeasonTypeCheck());
	state.OpponentBattleType.clear();
	state.OpponentBattleRewardCheck.clear();
	state.WinStreak = 0;
	// One flag for each streak step, all lowered: nothing waits at the start of a season.
	state.WinStreakRewardCheck.assign(kStreakStepCount, false);
	Player().PvpLogData.SetData(state);
}

// False when that reward does not wait.
bool TakeFlag(std::vector<bool> &flags, int number)
{
	// The flag is lowered as it is read, so a reward can be taken once only. A number outside the
	// list, negative ones included, counts as nothing waiting.
	if(number < 0 || number >= int(flags.size()) || !flags[size_t(number)])
		return false;
	flags[size_t(number)] = false;
	return true;
}

// Claims go out together, joined by "V".
void AddClaim(std::string &claims, const std::string &claim) { claims += (claims.empty() ? "" : "V") + claim; }

void SendClaims(WriteKind kind, const std::string &claims)
{
	if(!claims.empty())
		QueueClaim(kind, {{"Target", claims}});
}

// Claims the waiting slots from `first` up to but not including `end`, all in one write. With
// flags true, false, true and the range 0 to 3, two rewards join the refresh list and "0V2" is
// sent.
void ClaimSlots(PvpInfo &state, int first, int end)
{
	const BattlePvp_Opponent &reward = Tables().BattlePvp.Opponent;
	std::string claims;
	for(int slot = first; slot < end; slot++)
		if(TakeFlag(state.OpponentBattleRewardCheck, slot)) {
			// Listed before SendClaims runs, because QueueClaim owes a credit only if the list is
			// not empty.
			state.SetRefresh_RewardList("Opponent", reward.RewardIndex, reward.RewardValue);
			AddClaim(claims, std::to_string(slot));
		}
	SendClaims(kRankedSlotReward, claims);
}

// A full streak starts again, from `restart`, when the last of its rewards is taken.
void ClaimStreakSteps(PvpInfo &state, int first, int end, int restart)
{
	std::string claims;
	for(int step = first; step < end; step++) {
		if(!TakeFlag(state.WinStreakRewardCheck, step))
			continue;
		// TakeFlag has already lowered this step's flag, so a count of 0 means that this was the
		// last one waiting. Below the longest streak the count of wins stays as it is.
		if(state.WinStreak == kLongestStreak &&
		   std::count(state.WinStreakRewardCheck.begin(), state.WinStreakRewardCheck.end(), true) == 0)
			state.WinStreak = restart;
		const BattlePvp_WinStreak &row = *Tables().BattlePvp.WinStreak.at(size_t(step));
		// One draw picks both the goods and their amount, so the two lists of a row must match
		// place by place.
		const size_t drawn = size_t(random::Range(0, int(row.RewardIndex.size())));
		state.SetRefresh_RewardList("WinStreak", row.RewardIndex.at(drawn), row.RewardValue.at(drawn));
		// The claim names the step and the draw, so that both sides pay the same goods: step 0
		// with draw 2 and step 1 with draw 0 go out as "0T2V1T0".
		AddClaim(claims, std::to_string(step) + "T" + std::to_string(drawn));
	}
	SendClaims(kRankedStreakReward, claims);
}

// The answer brings the card's new place; the points are added afterwards.
Routine AskForRanking(Handle<Manager_Playfab> player, ObjectiveResultType resultType)
{
	// This reference is good only as long as the player is, so after the wait nothing may touch it
	// before the handle has been tested.
	PvpInfo &state = player->PvpInfoData;
	if(state.IsPlacing())
		co_return;
	const int target = state.Player.RankScore + state.GetOpponentBattleResultPoint(state.OpponentBattleNum, resultType);
	// Stays true while the place is being asked for, and falls back at once for a score below the
	// leaderboard, where the rank is simply 0.
	state.CurrentRankingStay = target >= PvpInfo::kLeaderboardScore;
	if(!state.CurrentRankingStay) {
		state.Player.Ranking = 0;
		co_return;
	}
	QueueAwaited(kRankedPlace, {{"Target", target}}, Sending::AtOnce);
	co_await While([] { return IsAwaited(kRankedPlace); });
	if(!player)
		co_return; // signed out meanwhile, and the state went too
	// A Checking result is entered here, as soon as the place is known, and the whole state is
	// then sent. For other results only the place is fetched.
	if(resultType == ObjectiveResultType::Checking) {
		state.SetRankResult(resultType);
		state.RequestResistData();
	}
	state.CurrentRankingStay = false;
}

} // namespace

void CreditPendingRewards()
{
	PvpInfo &state = Player().PvpInfoData;
	// Pays out what the claims have gathered. The list is emptied after the loop that reads it,
	// and only then is the credit settled.
	for(const auto &[material, count] : state.GetRefresh_RewardList())
		ChangeInLobby(material, count);
	state.ResetRefresh_RewardList();
	Manager_Playfab::Instance()->SettleCredit(kRankedCredit);
}

// --- Seasons

void BattlePvp::Refresh()
{
	if(ApplySchedule(WriteTime()))
		Player().PvpLogData.SetData();
}

void PvpInfo::SetData_First()
{
	// BeginSeason leaves the battles and their clock alone, so a new player gets both here.
	RefreshDate = WriteTime();
	BattleCount = kBattleLimit;
	BeginSeason(*this);
}

// Whatever the old season still owes is paid first.
void PvpInfo::SetData_NewSeason()
{
	// The order matters: these claims read the old flags, the old score and the old season number,
	// and BeginSeason wipes them all.
	SetOpponentReward();
	SetWinStreakReward(ObjectiveResultType::Fail);
	if(GetSeasonRewardCheck()) {
		SetRankResult(ObjectiveResultType::Checking);
		SetSeasonReward(true);
	}
	BeginSeason(*this);
}

// The back end has the fleet already: it gets only the number.
void PvpInfo::RequestResistData() const
{
	// Only the copy is trimmed. The fleet number in the write is still read from this object,
	// whose fleet stays whole.
	PvpInfo sent = *this;
	sent.SeasonPause = false;
	sent.Player.FleetInfo = {};
	QueueAwaited(kRankedState,
	             {{"FleetNum", Player.FleetInfo.FleetNum}, {"BattleScore", Player.GetBattleScore()}, {"Info", ToJson(sent)}},
	             Sending::AtOnce);
}

void PvpLog::SetData(const PvpInfo &info)
{
	// A season has one entry, which is brought up to date if it exists and added if not.
	if(const Ref<PvpLog_Season> entry = FindSeason(info.Season))
		entry->Refresh(info);
	else
		SeasonLog.push_back(std::make_shared<PvpLog_Season>(info));
	// Counted after the entry has changed, so that the analytics and the write both include the
	// present season's rank.
	const OrderedMap<int> ranks = CountRanks();
	for(const auto &[counter, count] : ranks)
		Player().AnalyticsStatus[counter] = count;
	SumUp();
	QueueAwaited(kRankedLog, {{"Info", ToJson(*this)}, {"PvPRank", ToJson(ranks)}});
}

void PvpLog::SetData()
{
	const BattlePvp &table = Tables().BattlePvp;
	if(FindSeason(table.Season))
		return;
	// An empty log of a player who already has a state starts with the season of that state. That
	// may be the season in force, hence the second search before another entry is added.
	if(SeasonLog.empty() && Player().PvpInfoInit)
		SeasonLog.push_back(std::make_shared<PvpLog_Season>(Player().PvpInfoData));
	if(!FindSeason(table.Season))
		SeasonLog.push_back(std::make_shared<PvpLog_Season>(table));
	SumUp();
	QueueAwaited(kRankedLog, {{"Info", ToJson(*this)}});
}

// --- Battles left, and opponents

std::string PvpInfo::RefreshBattleCount()
{
	// The number of battles gained is kept for SetData_RefreshBattleCount, which has to be called
	// after this to report them.
	refreshCount = RechargeBattles(WriteTime());
	// A refill can lift the count above the limit, and then no clock runs either.
	if(BattleCount >= kBattleLimit)
		return "-";
	return LongClock(RefreshDate.AddHours(kRechargeHours).SecondsSince(WriteTime()));
}

// Queues the recharge and returns true if the last RefreshBattleCount gained any battles. It
// leaves refreshCount standing, so it belongs once after each refresh.
bool PvpInfo::SetData_RefreshBattleCount()
{
	if(refreshCount == 0)
		return false;
	QueueAwaited(kRankedRecharge);
	return true;
}

void PvpInfo::BattleCountRefill()
{
	if(ResourceCount(kDiamonds) < kRefillPrice)
		return;
	ChangeInLobby(kDiamonds, -kRefillPrice);
	// Added to the battles left rather than replacing them, so the total may exceed kBattleLimit.
	BattleCount += kBattleLimit;
	QueueAwaited(kRankedRefill);
}

void PvpInfo::OpponentRefind(int cost)
{
	// Rewards still waiting in the slots are claimed before the search is queued.
	SetOpponentReward();
	InfoSkip = true;
	BattleCount -= cost;
	QueueAwaited(kRankedSearch, {{"Check", cost}}, Sending::AtOnce);
}

// --- A battle

void PvpInfo::SetBattleStart(int num)
{
	// Noted even for a placement battle, and before any return: the result is scored by this
	// number later.
	OpponentBattleNum = num;
	if(IsPlacing())
		return; // placement is free
	SeasonRewardClaim = false;
	if(!GetBattleActive())
		return;
	BattleCount--;
	QueueAwaited(kRankedBattleStart, {{"Target", num}}, Sending::AtOnce);
}

Routine PvpInfo::SetBattleResult_CurrentRanking(ObjectiveResultType resultType)
{
	// The routine gets its own handle to the player, by which it notices a sign-out during its
	// wait.
	return AskForRanking(Manager_Playfab::Instance(), resultType);
}

// Enters a result in the score and claims any rank reward. A real battle also marks its slot: a
// win leaves a reward waiting there for SetOpponentReward, a defeat leaves none. Checking changes
// no slot.
void PvpInfo::SetRankResult(ObjectiveResultType resultType)
{
	if(IsPlacing())
		return Player.SetPlacementResult(resultType);
	Player.SetBattleResult(Season, resultType, GetOpponentBattleResultPoint(OpponentBattleNum, resultType));
	SetRankUpReward();
	// A negative number turns into a huge one here and fails the range test below, which takes the
	// shorter of the two lists because both are written.
	const size_t slot = size_t(OpponentBattleNum);
	if(resultType == ObjectiveResultType::Checking ||
	   slot >= std::min(OpponentBattleType.size(), OpponentBattleRewardCheck.size()))
		return;
	const bool won = resultType == ObjectiveResultType::Success;
	OpponentBattleType[slot] = won ? "Win" : "Lose";
	OpponentBattleRewardCheck[slot] = won;
}

void PvpInfo::SetWinStreak(ObjectiveResultType resultType)
{
	if(IsPlacing())
		return;
	// Makes sure that each step has its flag before one is raised or claimed.
	WinStreakRewardCheck.resize(kStreakStepCount);
	const bool won = resultType == ObjectiveResultType::Success;
	// A streak ends by a defeat or by a win beyond its full length. What still waits is claimed
	// first, then the count becomes 0 after a defeat and 1 after a win, as that win opens the next
	// streak.
	if(!won || WinStreak >= kLongestStreak) {
		SetWinStreakReward(resultType);
		WinStreak = won;
		return;
	}
	WinStreak++;
	// A flag rises only on the win that reaches its step exactly. Were a step at 3, going from 2
	// to 3 would raise it and going on to 4 would not.
	for(size_t step = 0; step < kStreakStepCount; step++)
		if(WinStreak == kStreakSteps[step])
			WinStreakRewardCheck[step] = true;
}

// --- Rewards

void PvpInfo::SetOpponentReward() { ClaimSlots(*this, 0, int(OpponentBattleRewardCheck.size())); }

// A number without a waiting reward is passed over by TakeFlag, and nothing is sent.
void PvpInfo::SetOpponentReward(int num) { ClaimSlots(*this, num, num + 1); }

void PvpInfo::SetWinStreakReward(ObjectiveResultType resultType)
{
	// The comparison serves as the number to restart from: 1 after a win, else 0.
	ClaimStreakSteps(*this, 0, kStreakStepCount, resultType == ObjectiveResultType::Success);
}

void PvpInfo::SetWinStreakReward(int num) { ClaimStreakSteps(*this, num, num + 1, 0); }

// RankDelta must be up to date, so SetRankResult calls this right after entering the result. An
// empty one claims nothing.
void PvpInfo::SetRankUpReward() const
{
	if(!Player.RankDelta.empty())
		QueueClaim(kRankedRankReward, {{"Delta", Player.RankDelta}});
}

// Pays the season's reward once. With the popup the goods wait on the refresh list until
// CreditPendingRewards, otherwise they reach the lobby at once.
void PvpInfo::SetSeasonReward(bool rewardPopupUI)
{
	// After the clock was set back the player's season lies ahead, and pays nothing.
	const BattlePvp &table = Tables().BattlePvp;
	// The exchange both tests and sets the claim. It is not reached when the season lies ahead, so
	// such a refusal leaves the reward claimable.
	if((Season > table.Season && !table.SeasonEndCheck()) || std::exchange(SeasonRewardClaim, true))
		return;
	for(const auto &[material, count] : GetSeasonReward()) {
		if(rewardPopupUI)
			SetRefresh_RewardList("SeasonReward", material, count);
		else
			ChangeInLobby(material, count);
	}
	// Sent after the loop, since QueueClaim looks at the list that the loop may have filled.
	QueueClaim(kRankedSeasonReward);
}
