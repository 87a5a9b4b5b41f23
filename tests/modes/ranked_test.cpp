// The rules of ranked play, on the packaged ladder: 35 rows, 100 points apart, row 34 the lowest.

#include <regex>
#include <set>

#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/copy.h"
#include "engine/data/json.h"
#include "rules/resources.h"
#include "rules/writes.h"
#include "specs/calculate_ship.h"
#include "tests/backend/back_end_run.h"

namespace {

using enum ObjectiveResultType;

// Signs a player in and gives each test a fresh ranked state with five unclaimed opponents. The
// members are references into the signed-in player, so changes made through them are seen by the
// rules under test; player has to stay the first member, since the others are bound to it.
class RankedTest : public BackEndRun {
protected:
	Manager_Playfab &player = SignInToEnd("veteran");
	PvpInfo &state = player.PvpInfoData;
	PvpOpponentStatus &card = state.Player;
	const BattlePvp &table = player.BattlePvp;

	RankedTest()
	{
		state.SetData_First();
		state.OpponentBattleType.assign(5, "Challenge");
		state.OpponentBattleRewardCheck.assign(5, false);
		// Drops what signing in and the setup queued, so that TakeWrites reports only the test's
		// own writes.
		player.SendDataList.clear();
	}

	void StandOn(int row)
	{
		card.PlacementComplete = true;
		card.RankMaxNum = row;
		// Score is where a row begins, so the card starts with no progress into the row and the
		// two fields agree.
		card.RankScore = table.GetRankRow(row).Score;
	}

	// What was queued since the last look, as "kind action field=value".
	std::vector<std::string> TakeWrites()
	{
		std::vector<std::string> lines;
		// The exchange empties the queue, so each call reports only what came after the one
		// before. An empty action type leaves two spaces in a row in the line.
		for(const auto &write : std::exchange(player.SendDataList, {})) {
			lines.push_back(write->DataType + " " + write->ActionType);
			for(const auto &[field, value] : write->Value)
				lines.back() += " " + field + "=" + value;
		}
		return lines;
	}
};

} // namespace

TEST_F(RankedTest, ComputerFleetsLeaveThePlayersShipsAlone)
{
	// Comparing the whole state as text catches a change to any field that is written out, not
	// just to those looked at below.
	const std::string before = ToJson(player.ShipList) + ToJson(player.CarrierList) + ToJson(card.FleetInfo);
	const PvpFleetInfo &own = card.FleetInfo;
	ASSERT_FALSE(own.IsEmpty());
	EXPECT_GT(own.BattleScore, 0);

	PvpOpponentStatus bot;
	bot.SetData_Bot();
	EXPECT_TRUE(bot.GetBotCheck());
	EXPECT_GT(bot.GetBattleScore(), 0);
	EXPECT_TRUE(bot.FleetInfo.WarEffortList.empty());
	std::set<int> rows;
	for(int slot = 0; slot < FleetData::kSlots; slot++) {
		const auto mine = own.GetShip(slot), theirs = bot.FleetInfo.GetShip(slot);
		ASSERT_EQ(bool(mine), bool(theirs)) << slot;
		if(!mine)
			continue;
		EXPECT_EQ(FindIndex(player.ShipSpecStatusList, theirs->Index)->Category, mine->Category);
		EXPECT_TRUE(mine->Category != "CL" || mine->Index == theirs->Index);
		// The middle and the margin make an uneven range: with a standard level of 20, the
		// computer's ships may be from 15 to 24.
		EXPECT_NEAR(theirs->Level, own.GetFleetStandardLevel() - 0.5, 4.5);
		// insert reports false for a row that is already there, so no two ships may share one.
		EXPECT_TRUE(rows.insert(bot.FleetInfo.FleetData.ShipPosition_Y[size_t(slot)]).second);
	}
	EXPECT_EQ(ToJson(player.ShipList) + ToJson(player.CarrierList) + ToJson(card.FleetInfo), before);
	EXPECT_TRUE(PvpFleetInfo(99).IsEmpty());
}

TEST_F(RankedTest, AFleetIsMadeFromShipTypes)
{
	const std::string carrier = player.CarrierList.front()->Index, ship = player.ShipList.front()->Index;
	PvpFleetInfo fleet;
	fleet.SetFleet_Bot(11, {carrier, ship});
	const auto &spec = FindIndex(player.ShipSpecStatusList, carrier);
	ASSERT_EQ(int(fleet.GetShip(0)->EquipList.size()), spec->FlightDeck.AirControlCapacity);
	for(const std::string &aircraft : fleet.GetShip(0)->EquipList)
		EXPECT_EQ(FindIndex(player.AircraftSpecStatusList, aircraft)->Country, spec->Country);
	EXPECT_EQ(fleet.GetFleetCategoryCount(MainCategory::CV), 1);
	EXPECT_GT(fleet.BattleScore, 0);
	// The carrier stays on 11. With 10 the mean is 10.5 and gives 10, with 12 it is 11.5 and gives
	// 12, and with 0 only the carrier counts.
	for(const auto &[level, standard] : {std::pair(10, 10), std::pair(12, 12), std::pair(0, 11)}) {
		fleet.GetShip(1)->Level = level;
		EXPECT_EQ(fleet.GetFleetStandardLevel(), standard) << "halves go to the even level, and 0 doesn't count";
	}
}

TEST_F(RankedTest, PlacementBeginsOnTheRankOfTheFleetsLevel)
{
	const int level = table.GetRankRow(29).FirstBatchLevel;
	// Keeps level - 1 above 0, as a ship on level 0 is left out of the standard level.
	ASSERT_GT(level, 1);
	for(const auto &[fleetLevel, row] : {std::pair(level - 1, 34), {level, 29}}) {
		for(int slot = 0; slot < FleetData::kSlots; slot++)
			if(const auto ship = card.FleetInfo.GetShip(slot))
				ship->Level = fleetLevel;
		card.SetRank(BattlePvp_SeasonType::Season);
		EXPECT_EQ(card.RankMaxNum, row);
	}
}

TEST_F(RankedTest, PlacementClimbsARowAWin)
{
	// Placement ends with the first loss or the third win, and Checking counts as neither. From
	// row 10, two wins and a loss lead to row 8, three wins to row 7.
	const std::pair<std::vector<ObjectiveResultType>, int> runs[] = {
	        {{Fail}, 10}, {{Success, Checking, Success, Fail}, 8}, {{Success, Success, Success}, 7}};
	for(const auto &[results, row] : runs) {
		card.SetRank(BattlePvp_SeasonType::Season);
		card.RankMaxNum = 10;
		for(const ObjectiveResultType result : results) {
			EXPECT_TRUE(state.IsPlacing());
			state.SetBattleStart(0);
			state.SetRankResult(result);
		}
		EXPECT_FALSE(state.IsPlacing());
		EXPECT_EQ(card.RankScore, table.GetRankRow(row).Score);
		// RankDelta is written as new row, T, old row. The rows run from 0 to 34, so 35 stands for
		// having had none.
		EXPECT_EQ(card.RankDelta, std::to_string(row) + "T35");
		EXPECT_EQ(card.WinCount + card.BattleCount, 0);
	}
	EXPECT_EQ(state.BattleCount, 5) << "placement is free";
}

TEST_F(RankedTest, PointsFollowTheOpponentsRow)
{
	StandOn(20);
	const auto opponent = std::make_shared<PvpOpponentStatus>();
	opponent->PlayerID = "other";
	player.PvpInfo_Opponent = {opponent};
	// From row 20, a win over an opponent five rows higher brings 40 and a loss costs nothing,
	// while three rows lower a win brings 10 and a loss costs 8.
	for(const auto &[row, win, loss] : {std::tuple(20, 20, -5), std::tuple(15, 40, 0), std::tuple(23, 10, -8)}) {
		opponent->RankScore = table.GetRankRow(row).Score;
		EXPECT_EQ(state.GetOpponentBattleResultPoint(0, Success), win);
		EXPECT_EQ(state.GetOpponentBattleResultPoint(0, Fail), loss);
	}
	EXPECT_EQ(state.GetOpponentBattleResultPoint(7, Success), 20) << "no card there: the computer's points";
	for(const auto &[slot, result] : {std::pair(1, Success), {2, Fail}}) {
		state.SetBattleStart(slot);
		state.SetRankResult(result);
	}
	// Only the slot that was won has a reward to claim; the lost one stays false.
	EXPECT_EQ(state.OpponentBattleRewardCheck, (std::vector{false, true, false, false, false}));
}

TEST_F(RankedTest, ASeasonMadeFromRowsRunsNowAndHasItsOwn)
{
	const auto streak =
	        std::make_shared<BattlePvp_WinStreak>(BattlePvp_WinStreak{3, {"Resource_001", "", "Resource_002"}, {5, 6, 7}});
	const BattlePvp season(table.RankUp, {streak}, table.LevelStatus);
	// The reward without a name is dropped together with its value, so names and values stay in
	// step. The caller's own streak must keep all three, which the next check makes sure of.
	EXPECT_EQ(season.WinStreak[0]->RewardValue, (std::vector<int>{5, 7}));
	EXPECT_EQ(streak->RewardValue.size(), 3u);
	EXPECT_EQ(season.End, season.Start.AddDays(7));
	EXPECT_LE(std::abs(season.Start.SecondsSince(WriteTime())), 4 * 86400);
}

TEST_F(RankedTest, EachRowPaysOnceASeason)
{
	StandOn(12);
	card.SetBattleResult(1, Success, 340);
	// 340 points are three rows and 40 points more: row 12 becomes row 9, with 0.4 of the way to
	// the next.
	EXPECT_EQ(card.RankDelta, "9T12");
	EXPECT_FLOAT_EQ(card.GetRankScoreProgressRate(), 0.4f);
	const int paid = table.GetRankRow(9).RankUpRewardValue + table.GetRankRow(10).RankUpRewardValue +
	                 table.GetRankRow(11).RankUpRewardValue;
	card.SetBattleResult(1, Fail, -200);
	card.SetBattleResult(1, Success, 200);
	// The loss drops the card to row 11 and the win takes it back to row 9. Those rows have paid
	// already, so there is neither a delta nor a second reward.
	EXPECT_EQ(card.RankDelta, "");
	EXPECT_EQ(state.Refresh_RewardList.Get("Resource_002"), paid);
	card.SetBattleResult(1, Fail, -9000);
	EXPECT_EQ(card.RankScore, 0);
}

TEST_F(RankedTest, StreaksAndSlotsAreClaimedOnce)
{
	StandOn(20);
	for(int win = 0; win < 10; win++)
		state.SetWinStreak(Success);
	state.SetWinStreakReward(0);
	state.SetWinStreakReward(0);
	EXPECT_EQ(state.WinStreak, 10);
	EXPECT_EQ(TakeWrites().size(), 1u);
	state.SetWinStreak(Success);
	EXPECT_EQ(state.WinStreak, 1);
	// Step 0 was claimed above, so the eleventh win, which begins a new streak, sends the three
	// steps still owed in one write. The character after each T is left open.
	EXPECT_TRUE(std::regex_match(TakeWrites().at(0), std::regex("PvpInfo_Reward WinStreak Target=1T.V2T.V3T.")));
	state.SetWinStreak(Fail);
	EXPECT_EQ(state.WinStreak, 0);
	for(int win = 0; win < 4; win++) {
		state.SetWinStreak(Success);
		state.SetWinStreakReward(0);
	}
	EXPECT_EQ(TakeWrites().size(), 1u) << "the fourth win brings nothing";

	state.OpponentBattleRewardCheck = {true, false, true, false, false};
	state.SetOpponentReward();
	state.SetOpponentReward(2);
	// Without a slot, all open rewards go out together, so the call for slot 2 finds nothing left
	// to claim.
	EXPECT_EQ(TakeWrites(), std::vector<std::string>{"PvpInfo_Reward Opponent Target=0V2"});
	EXPECT_EQ(state.GetRefresh_RewardType(), "Total");
}

TEST_F(RankedTest, BattlesComeBackEveryTwoHours)
{
	const DateTime now = WriteTime();
	// 300 minutes hold two full spans of 120, but 4 battles fill up only to 5. 320 minutes bring
	// two battles and leave 80 minutes, so 40 remain. A stock of 10 is neither added to nor cut
	// back.
	const std::tuple<int, int, int, const char *> cases[] = {{4, 300, 5, "-"}, {2, 320, 4, "00:40:00"}, {10, 600, 10, "-"}};
	for(const auto &[before, minutes, after, countdown] : cases) {
		state.BattleCount = before;
		state.RefreshDate = now.AddMinutes(-minutes);
		EXPECT_EQ(state.RefreshBattleCount(), countdown);
		EXPECT_EQ(state.BattleCount, after);
		EXPECT_EQ(state.SetData_RefreshBattleCount(), after != before);
		EXPECT_TRUE(after < 5 || state.RefreshDate == now) << "a full stock saves no time up";
	}
	ResourceStack("Resource_002").Count = 39;
	state.BattleCountRefill();
	// The last case left 10 battles, and trying to refill with a stack of 39 doesn't change that.
	EXPECT_EQ(state.BattleCount, 10);
}

TEST_F(RankedTest, OnlyHighScoresAskForTheirPlace)
{
	StandOn(6);
	card.Ranking = 40;
	// 2879 is the last score that doesn't ask. With the 20 points of a win over the computer, 2880
	// just reaches the 2900 that is sent as Target.
	card.RankScore = 2879;
	player.StartRoutine(PvpInfo::SetBattleResult_CurrentRanking(Success));
	EXPECT_EQ(card.Ranking, 0);
	EXPECT_FALSE(state.CurrentRankingStay);
	card.RankScore = 2880;
	player.StartRoutine(PvpInfo::SetBattleResult_CurrentRanking(Success));
	EXPECT_TRUE(state.CurrentRankingStay);
	EXPECT_EQ(TakeWrites(), std::vector<std::string>{"PvpInfo_CurrentRanking  Target=2900"});
	// With no reply left to wait for, the routine ends its wait in the next frame.
	player.SendDataReturnStayList.clear();
	World::Get().Frame();
	EXPECT_FALSE(state.CurrentRankingStay);
}

TEST_F(RankedTest, ANewSeasonPaysWhatTheOldOneOwes)
{
	EXPECT_TRUE(table.SeasonStartCheck() && !table.NewSeasonCheck());
	StandOn(5);
	card.WinCount = 3;
	card.BattleCount = 4;
	state.BattleCount = 2;
	state.WinStreak = 4;
	// The old season is logged before the clock moves on, and its 3 wins in 4 battles are where
	// the 75% at the end comes from.
	player.PvpLogData.SetData(state);
	EXPECT_EQ(player.AnalyticsStatus["PvPChallenger"], 1);

	World::Get().Clock.SetUtc(table.End.AddDays(2));
	player.BattlePvp.Refresh();
	ASSERT_TRUE(table.NewSeasonCheck());
	// table refers to the player's own BattlePvp, so after Refresh it already names the new
	// season, in which no rank is held yet.
	EXPECT_EQ(player.PvpLogData.FindSeason(table.Season)->RankMaxNum, -1);
	state.SetData_NewSeason();
	EXPECT_EQ(state.Refresh_RewardList.Get("Resource_001"), table.GetRankRow(5).SeasonRewardValue[1]);
	EXPECT_TRUE(state.IsPlacing());
	// The battles in stock carry over into the new season, but the streak doesn't.
	EXPECT_EQ(std::pair(state.BattleCount, state.WinStreak), std::pair(2, 0));
	EXPECT_EQ(player.PvpLogData.GetWinRate(), "75%");
	EXPECT_EQ(player.PvpLogData.GetSeasonRank(), LocalizationText("PvP_Ranking_Challenger") + " I");
}
