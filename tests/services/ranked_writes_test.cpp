// What the back end pays and refuses in ranked play, and whom it finds.

#include "engine/data/json.h"
#include "modes/ranked/awaited_writes.h"
#include "rules/resources.h"
#include "services/embedded/account_store.h"
#include "services/embedded/database.h"
#include "tests/backend/back_end_run.h"

namespace {

// The rival stands on row 22 of the running season, with five battles left.
class RankedWrites : public BackEndRun {
protected:
	// The order of these two members matters: state is a reference into player and is initialised
	// after it.
	Manager_Playfab &player = SignInToEnd("rival");
	PvpInfo &state = player.PvpInfoData;

	// Sends what is queued and waits for it, so that a later read sees the outcome of earlier
	// writes. A failed ASSERT_TRUE leaves just this function; the caller goes on with the failure
	// recorded.
	void Settle()
	{
		player.ImmediateSendData = true;
		ASSERT_TRUE(RunUntil([&] { return player.IsSettled(); }));
	}

	// The diamonds that the back end holds.
	int StoredDiamonds()
	{
		Settle();
		// -1 means no answer yet, since 0 is a valid count that must end the wait. An error, or a
		// stored list without Resource_002, leaves it at -1.
		int count = -1;
		BackEnd().GetReadOnlyData({"MaterialList"},
		                          {[&](const DataMap &stored) {
			                           for(const auto &stack : FromJson<Records<MaterialData>>(stored.Get("MaterialList")))
				                           if(stack->Index == "Resource_002")
					                           count = stack->Count;
		                           },
		                           [](const ServiceError &) {}});
		RunUntil([&] { return count >= 0; });
		return count;
	}

	// StoredDiamonds settles before it reads, so earlier writes fall before the first count and
	// this claim before the second. A result of 0 says that no diamonds came, not why.
	int Paid(WriteKind kind, const WriteValues &values = {})
	{
		const int before = StoredDiamonds();
		QueueAwaited(kind, values);
		return StoredDiamonds() - before;
	}
};

} // namespace

TEST_F(RankedWrites, AClaimIsPaidOnceAndOnlyWhenItIsDue)
{
	state.OpponentBattleType.assign(5, "Win");
	state.OpponentBattleRewardCheck = {true, false, true, false, false};
	state.WinStreakRewardCheck = {false, false, false, true};
	state.RequestResistData();
	// The claims share one account, so their order is part of the test. "3T0" pays 50 and then
	// nothing when repeated; "20T23" reaches past row 22 and pays nothing, which leaves "20T22"
	// still open for its 37.
	const struct {
		WriteKind kind;
		WriteValues values;
		int diamonds;
	} claims[] = {{kRankedSlotReward, {{"Target", "0V1"}}, 0},
	              {kRankedSlotReward, {{"Target", "0V0"}}, 0},
	              {kRankedSlotReward, {{"Target", "0V"}}, 0},
	              {kRankedSlotReward, {{"Target", "0V2"}}, 40},
	              {kRankedSlotReward, {{"Target", "2"}}, 0},
	              {kRankedStreakReward, {{"Target", "3T5"}}, 0},
	              {kRankedStreakReward, {{"Target", "3"}}, 0},
	              {kRankedStreakReward, {{"Target", "3T0"}}, 50},
	              {kRankedStreakReward, {{"Target", "3T0"}}, 0},
	              {kRankedRankReward, {{"Delta", "20T23"}}, 0},
	              {kRankedRankReward, {{"Delta", "20T22"}}, 37},
	              {kRankedRankReward, {{"Delta", "20T22"}}, 0},
	              {kRankedSeasonReward, {}, 0}};
	for(int number = 0; const auto &claim : claims)
		EXPECT_EQ(Paid(claim.kind, claim.values), claim.diamonds) << "claim " << number++;
	// The season claim that paid nothing in the list above falls due once the clock stands at the
	// season's end.
	m_World->Clock.SetUtc(DateTime::Of(2026, 5, 31, 12));
	EXPECT_EQ(Paid(kRankedSeasonReward), 174);
	EXPECT_EQ(Paid(kRankedSeasonReward), 0);
}

TEST_F(RankedWrites, PlacementIsRewardedOnceASeason)
{
	const int before = StoredDiamonds();
	// The flag is taken back and set again, which must not earn a second reward. Nothing settles
	// between the four writes; the StoredDiamonds call after the loop does that.
	for(bool isTaken : {false, true, false, true}) {
		state.Player.PlacementCompleteReward = isTaken;
		state.RequestResistData();
	}
	EXPECT_EQ(StoredDiamonds() - before, state.Player.GetPlacementReward());
}

TEST_F(RankedWrites, OnlyTheFirstSearchIsFreeAndNoSeasonBeginsEarly)
{
	state.OpponentRefind(0);
	Settle();
	ASSERT_EQ(player.PvpInfo_Opponent.size(), 5u);
	EXPECT_TRUE(player.PvpInfo_Opponent[4]->GetBotCheck());
	EXPECT_GT(player.PvpInfo_Opponent[4]->GetBattleScore(), 0);
	EXPECT_FALSE(player.RecordsInDoubt);
	// The same search again, now refused. The refusal shows in RecordsInDoubt, which was still
	// false after the first one.
	state.OpponentRefind(0);
	RunUntil([&] { return player.IsSettled(); });
	EXPECT_TRUE(player.RecordsInDoubt) << "refused";

	state.Season++;
	state.RequestResistData();
	Settle();
	EXPECT_EQ(state.Season, 5);
}

TEST_F(RankedWrites, CardsAreMatchedAndPlacedByScoreAndGoWithTheirAccount)
{
	AccountStore store(m_Folder + "/cards.db");
	RankedCards cards = store.Ranked();
	// Each card needs an account of its own, and the sign-in id is made of season and score, so a
	// pair such as 5/1000 can be entered once.
	auto enter = [&](int season, int score, bool hasPlayed = true) {
		Account account;
		store.Create(account, SignInMethod::CustomId, std::to_string(season) + "/" + std::to_string(score));
		PvpInfo info;
		info.Season = season;
		info.Player.PlayerID = account.Id();
		info.Player.RankScore = score;
		info.Player.PlacementComplete = hasPlayed;
		cards.Enter(info);
		return info;
	};
	const PvpInfo own = enter(5, 1000), below = enter(5, 990), above = enter(5, 1100), best = enter(5, 3000);
	// Scores 1001 and 1002 lie closer to 1000 than 990 does, yet neither may be found: one has not
	// completed placement, the other belongs to season 2.
	enter(5, 1001, false);
	enter(2, 1002);
	EXPECT_EQ(cards.Nearest(own, 2), (std::vector{below.Player.PlayerID, above.Player.PlayerID}));
	// Above 995 in season 5 stand 1000, 1100 and 3000; without her own 1000 that makes 2.
	EXPECT_EQ(cards.CountAbove(own, 995), 2) << "her own card is not counted";
	EXPECT_EQ(cards.CountAbove(own, 1100), 1) << "nor an equal one";
	EXPECT_EQ(cards.SeasonBefore(5), 2);
	// With the 3000 card gone along with its account, 1100 leads and 1000 comes second, which the
	// ranking of 2 below confirms.
	store.Delete(best.Player.PlayerID);
	Database file(m_Folder + "/cards.db");
	Query(file, "UPDATE ranked_cards SET card = json_set(card, '$.PlayerLevel', 'ten')").Run(); // as an older version might
	const Records<PvpOpponentStatus> board = cards.Best(5, 2);
	ASSERT_EQ(board.size(), 2u);
	EXPECT_EQ(board[1]->PlayerID, own.Player.PlayerID);
	EXPECT_EQ(board[1]->Ranking, 2);
}
