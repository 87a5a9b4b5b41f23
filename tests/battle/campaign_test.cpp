// A small sample of what the program campaign_report measures.

#include <gtest/gtest.h>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "rules/sortie.h"
#include "tools/run/game_run.h"
#include "tools/run/sea_trial.h"
#include "tools/run/skirmish.h"

namespace {

// Gives each test a signed-in game to fight its trials in, with a fixed frame length. A test also
// fails when the game reports an error on the way, even if its own figures are right.
class Campaign : public testing::Test {
protected:
	Campaign()
	{
		m_Runs.Start({{"account", "captain"}, {"scene", "Managers"}});
		AwaitSignIn();
		SetTrialFrame(0.1);
	}
	~Campaign() override { EXPECT_EQ(ErrorCount(), m_Errors) << LastError(); }

	// Takes the short name of a stage: "2_3" is looked up as Battlefront_2_3.
	static CampaignStep Step(const std::string &name, DifficultyType difficulty = DifficultyType::Normal)
	{
		return {FindIndex(Tables().BattleFrontList, "Battlefront_" + name), int(difficulty)};
	}

private:
	// Initialised before the constructor starts the run, so errors during the start and the
	// sign-in count too.
	const int m_Errors = ErrorCount();
	JourneyRuns m_Runs;
};

TEST_F(Campaign, ItsRewardsPayForTheFleetThatEachStageAsksFor)
{
	constexpr int kPlayers = 4;
	const size_t stages = CampaignSteps(0).size();
	int sorties = 0;
	for(unsigned seed = 1; seed <= kPlayers; seed++) {
		const Career career(seed);
		// The milestones go on past the first difficulty; only its stages are looked at here.
		for(const Milestone &place : std::span(career.Milestones()).first(stages)) {
			SCOPED_TRACE(place.Step.Name());
			sorties += place.Sorties;
			EXPECT_LE(place.Sorties, 10);
			// Smaller fleets are accepted only below level 20.
			EXPECT_TRUE(place.Fleet.size() == 6 || place.Step.Level() < 20);
		}
	}
	// A single stage may take up to ten sorties, but on average it has to stay below two for each
	// player.
	EXPECT_LT(sorties, 2 * kPlayers * int(stages));
}

TEST_F(Campaign, AFleetThatIsLetOutReachesTheDestinationWithoutARelief)
{
	const Career career(1);
	for(int difficulty = 0; difficulty < CampaignStage::kStars; difficulty++)
		for(const CampaignStep &step : CampaignSteps(difficulty)) {
			SCOPED_TRACE(step.Name() + " " + EnumName(DifficultyType(difficulty)));
			const int range = step.RangeAsked();
			EXPECT_GE(career.For(step).Range, range);
			// With a range of 3 this is 4, enough for four nodes in a row; a fifth would find 0
			// left. A replenishment node sets it back to the full 3.
			int left = range + 1; // the first node costs nothing
			for(const Ref<O_BattleFront_Path> &node : step.Way()) {
				EXPECT_GT(left, 0) << "before node " << node->Number;
				left = node->Type == "Replenishment" ? range : left - 1;
			}
		}
}

TEST_F(Campaign, ANewPlayersThreeShipsWinTheFirstTwoStages)
{
	const FleetPlan first = Career(1).Milestones().front().Fleet;
	TrialTally tally;
	constexpr int kTries = 4; // the second stage is won two times out of three
	for(const char *stage : {"1_1", "1_2"})
		for(int i = 0; i < kTries; i++)
			tally += TrySortie(first, Step(stage));
	// Eight sorties in all, of which at least five must succeed, so chance alone seldom fails the
	// test.
	EXPECT_GT(tally.Successes, kTries);
}

TEST_F(Campaign, AFleetOfTheStagesLevelWinsAtAPriceAndOneOfHalfOfItLoses)
{
	TrialTally own, half, halved;
	// Each stage gets a career with a seed of its own, so the result doesn't hang on one lucky
	// fleet.
	for(unsigned seed = 1; const char *stage : {"1_10", "2_7", "3_5", "4_4"}) {
		const Career career(seed++);
		own += TrySortie(career.For(Step(stage)).Fleet, Step(stage));
		half += TrySortie(career.Before(Step(stage)).Fleet, Step(stage));
		halved += TrySortie(AtHalfItsLevel(career.For(Step(stage)).Fleet), Step(stage));
	}
	// Two lost battles are allowed for chance, but a fleet that loses no ship at all fails below:
	// the victory must cost something.
	EXPECT_GE(own.Victories, own.Battles - 2);
	EXPECT_GT(own.ShipsLost, 0);
	EXPECT_LE(own.Brief + own.Long, 2);
	EXPECT_EQ(own.TimedOut, 0);
	// Of the four stages the weaker fleets may win one by luck.
	EXPECT_LE(half.Successes, 1);
	EXPECT_LE(halved.Successes, 1);
}

TEST_F(Campaign, HardAndImpossibleEachAskForMore)
{
	const Career career(1);
	const CampaignStep hard = Step("2_3", DifficultyType::Hard), impossible = Step("2_3", DifficultyType::Impossible);
	EXPECT_EQ(TrySortie(career.Before(hard).Fleet, hard).Successes, 0);
	EXPECT_EQ(TrySortie(career.Before(impossible).Fleet, impossible).Successes, 0);
	// Shows that the stage can be won at all; without this, one that nobody can win would pass the
	// test too.
	EXPECT_EQ(TrySortie(FinestFleet(impossible.Level()), impossible).Successes, 1);
}

TEST_F(Campaign, AMixedFleetBeatsThoseOfOneClass)
{
	TrialTally mixed;
	for(const char *enemy : {"BB BB BB BB BB BB", "CL CL CL CL CL CL", "DD DD DD DD DD DD"})
		mixed += TryMeeting("BB BB BB CL CL DD CV", enemy, 80, 4);
	// The meetings share one tally, so the fleet needn't beat each of the three classes.
	EXPECT_GE(mixed.Successes, 2);
}

TEST_F(Campaign, TheFoggySeaAndAnEscortCanBeWonAndLost)
{
	const Career career(1);
	// Two fleets far apart, so that both outcomes are certain enough for so few trials.
	const FleetPlan strong = career.AtLevel(45).Fleet, weak = LighterHalf(career.AtLevel(15).Fleet);
	const Ref<O_BattleDaily> depth = FindIndex(Tables().BattleBermudaList, "Bermuda_04");
	EXPECT_EQ(TryBermuda(strong, depth, 1).Successes, 1);
	EXPECT_LT(TryBermuda(weak, depth, 2).Victories, 2);
	const Ref<O_BattleEscort> escort = FindIndex(Tables().BattleEscortList, "BattleEscort_4_1");
	EXPECT_EQ(TryEscort(strong, escort).Successes, 1);
	EXPECT_EQ(TryEscort(weak, escort).Successes, 0);
}

TEST_F(Campaign, EachExercisePaysMoreToABetterFleet)
{
	const Career career(1);
	for(const Ref<O_BattleDaily> &exercise : Tables().BattleDailyList)
		EXPECT_GT(TryExercise(career.AtLevel(70).Fleet, exercise, true).Basic,
		          TryExercise(career.AtLevel(1).Fleet, exercise, false).Basic)
		        << exercise->Index;
}

} // namespace
