// Exercises, the foggy sea, convoys and ranked play.

#include "core/records/battle_modes.h"
#include "core/records/catalogue.h"
#include "core/records/goods.h"
#include "core/records/ranked.h"
#include "tools/tables/plans.h"
#include "tools/tables/workbench.h"

namespace {

// Exercises, the foggy sea, escort battles and ranked maps all name this one scene.
const char *const kScene = "IngameScene_Navmesh";

BattleDaily Exercise(const DailyPlan &plan, size_t number)
{
	// The exercises in mode_stages.cpp are laid out along three routes by a constant of their own,
	// kRoutes.
	constexpr int kAreas = 3;
	BattleDaily row;
	row.Index = "DailyMission_0" + TwoDigits(number);
	row.Name = plan.Name + "_Name";
	row.Description = plan.Name + "_Description";
	row.Time = plan.Time;
	row.Difficulty = "Normal";
	row.Scene = kScene;
	BattleDaily_Reward &reward = row.DailyReward;
	reward.Goal = row.Name;
	reward.Total = "UI_Menu_Departure_DailyExercises_" + TwoDigits(number) + "_BattleObject";
	reward.BasicTargetInfo = reward.BasicObject = plan.Name + "_Basic";
	reward.BasicObjectCount = plan.Name + "_BasicResult";
	reward.BonusTargetInfo = reward.BonusObject = plan.Name + "_Bonus";
	reward.BonusObjectCount = plan.Name + "_BonusResult";
	// Targets must hold the basic goal first and the bonus goal second; at() throws when either is
	// missing.
	reward.BasicTargetCount = plan.Targets.at(0);
	reward.BonusTargetCount = plan.Targets.at(1);
	reward.BasicAreaCount = reward.BonusAreaCount = kAreas;
	reward.BasicIndex = plan.Reward;
	reward.Basic = plan.Basic;
	reward.BonusIndex = plan.Bonus;
	reward.Bonus = plan.BonusAmounts;
	return row;
}

// Every depth shares one name and description; the index, level, grades and rewards set them
// apart.
BattleDaily FoggySea(const BermudaPlan &plan, size_t number)
{
	constexpr int kFurtherShare = 10; // each battle after the first adds a tenth
	BattleDaily row;
	row.Index = "Bermuda_" + TwoDigits(number);
	row.Name = "Bermuda_Name";
	row.Description = "Bermuda_Description";
	row.Difficulty = "Normal";
	row.Scene = kScene;
	row.EnemyLevel = plan.Level;
	row.GradeMin = plan.Grades.at(0);
	row.GradeMax = plan.Grades.at(1);
	row.ShipExp = plan.Ship;
	row.ShipAdditionalExp = plan.Ship / kFurtherShare;
	row.CrewExp = plan.Crew;
	row.CrewAdditionalExp = plan.Crew / kFurtherShare;
	row.UnlockDiamond = plan.Diamonds;
	row.BermudaReward.ContainerRate = plan.Container;
	row.BermudaReward.KeyRate = plan.Key;
	row.BermudaReward.UpRate = 10;
	return row;
}

// Both kinds go into one table, exercises first. An exercise's number is taken from the rows so
// far, plus one, while the foggy sea starts again at 1, as its ways do in MakeModeStages.
std::string Daily(Workbench &bench)
{
	auto plan = bench.Read<ModesPlan>("modes.json");
	std::vector<BattleDaily> rows;
	for(const DailyPlan &exercise : plan.Daily)
		rows.push_back(Exercise(exercise, rows.size() + 1));
	for(size_t depth = 0; depth < plan.Bermuda.size(); ++depth)
		rows.push_back(FoggySea(plan.Bermuda[depth], depth + 1));
	return ToJson(rows);
}
const TableMaker daily("BattleDaily", Daily);

std::string EscortStages(Workbench &bench)
{
	auto chapters = bench.Read<ModesPlan>("modes.json").Escort;
	std::vector<EscortStatus> rows;
	for(size_t chapter = 0; chapter < chapters.size(); ++chapter)
		for(size_t stage = 0; stage < chapters[chapter].Stages.size(); ++stage) {
			const EscortStagePlan &plan = chapters[chapter].Stages[stage];
			EscortStatus row;
			// Chapters and stages count from 1 in the table, but EscortMap is given the chapter
			// counted from 0. The name is built from the table's numbers, so the first chapter's
			// second stage is "Escort_Name_1_2".
			row.Chapter = int(chapter) + 1;
			row.Stage = int(stage) + 1;
			row.BackGroundResource = EscortMap(chapter);
			row.Name = "Escort_Name_" + std::to_string(row.Chapter) + "_" + std::to_string(row.Stage);
			row.Description = "Escort_Description";
			row.Level = plan.Level;
			row.Time = plan.Time;
			row.Risk = plan.Risk;
			row.Experience = plan.Experience;
			AddGoods(plan.Goods, row.RewardIndex, row.RewardValue);
			rows.push_back(row);
		}
	return ToJson(rows);
}
const TableMaker escortStages("EscortStatus", EscortStages);

// The raiders that a convoy meets when its luck runs out are a match for the fleet that it needs.
std::string EscortBattles(Workbench &bench)
{
	constexpr int kFleetShips = 6;
	auto chapters = bench.Read<ModesPlan>("modes.json").Escort;
	std::vector<BattleEscort> rows;
	for(size_t chapter = 0; chapter < chapters.size(); ++chapter)
		for(size_t stage = 0; stage < chapters[chapter].Stages.size(); ++stage) {
			BattleEscort row;
			row.Chapter = int(chapter) + 1;
			row.Stage = int(stage) + 1;
			// This is the name of a map, not a strength. MakeModeStages builds one map for each
			// chapter, so all stages of a chapter share it and differ in EnemyLevel.
			row.Level = EscortStage(chapter);
			row.Scene = kScene;
			// The stage's level is shared out over six ships in whole numbers: 45 gives 7. A level
			// under 6 would give 0, so 1 is the least.
			row.EnemyLevel = std::max(1, chapters[chapter].Stages[stage].Level / kFleetShips);
			rows.push_back(row);
		}
	return ToJson(rows);
}
const TableMaker escortBattles("BattleEscort", EscortBattles);

// From the best rank down. Each of the five steps of a rank is a hundred points; those of the highest rank
// differ only in the place on the leaderboard.
Records<BattlePvp_RankUp> RankLadder()
{
	constexpr int kRanks = 7, kSteps = 5, kStepScore = 100;
	constexpr int kTopPlaces[kSteps] = {1, 3, 10, 30, 100};         // of the leaderboard, for the highest rank
	constexpr int kFirstLevels[kRanks] = {1, 20, 40, 60, 80, 0, 0}; // of a fleet that starts on the rank's lowest step
	Records<BattlePvp_RankUp> ladder;
	for(int rank = kRanks; rank >= 1; --rank)
		for(int step = 1; step <= kSteps; ++step) {
			auto row = std::make_shared<BattlePvp_RankUp>();
			// Steps above the bottom of the ladder, from 0 for rank 1 step 5 to 34 for rank 7 step
			// 1. Step 1 is the best of its rank, so the step is subtracted. Score and both rewards
			// derive from this number.
			int height = (rank - 1) * kSteps + kSteps - step;
			row->RankMain = rank;
			row->RankSub = step;
			// Capped at 30 steps, so the whole highest rank needs 3000 points, while rank 6 step 1
			// needs 2900.
			row->Score = std::min(height, (kRanks - 1) * kSteps) * kStepScore;
			// Step 1 of the highest rank asks for place 1 and step 5 for place 100; the lower
			// ranks get 0.
			row->Ranking = rank == kRanks ? kTopPlaces[step - 1] : 0;
			row->RankUpRewardIndex = kDiamonds;
			row->RankUpRewardValue = 5 + height;
			row->SeasonRewardIndex = {kDiamonds, kGold};
			// Runs from 30 diamonds and 2000 gold at the bottom to 438 and 53000 at the top.
			row->SeasonRewardValue = {30 + 12 * height, 2000 + 1500 * height};
			// Only the lowest step of a rank carries a level, such as 20 for rank 2 step 5. The
			// two highest ranks have 0 even there.
			row->FirstBatchLevel = step == kSteps ? kFirstLevels[rank - 1] : 0;
			ladder.push_back(row);
		}
	return ladder;
}

std::string Ranked(Workbench &bench)
{
	constexpr int kFirstYear = 2026, kYears = 74, kMonths = 12;
	BattlePvp pvp;
	// The month before the first is the preseason. Each ends a day early, which is left for its results.
	for(int number = 0; number <= kYears * kMonths; ++number) {
		auto start = [](int season) {
			// Months are counted through from year 0 so that the year's turn needs no special
			// case. Season 1 is month 24312, which splits into year 2026 and month 1; season 0 is
			// 24311, year 2025 and month 12.
			const int month = kFirstYear * kMonths + season - 1;
			return DateTime::Of(month / kMonths, month % kMonths + 1, 1);
		};
		auto season = std::make_shared<BattlePvp_Schedule>();
		season->Season = number;
		season->Start = start(number);
		// Going back from the next season's start gives the right last day whatever the month's
		// length.
		season->End = start(number + 1).AddDays(-1);
		pvp.Schedule.push_back(season);
	}
	// Taken from the preseason, the first entry, so the schedule has to be filled before this.
	pvp.Start = pvp.Schedule.front()->Start;
	pvp.End = pvp.Schedule.front()->End;
	pvp.RankUp = RankLadder();
	// Each reward is written as an amount and then the goods' name, and AddGoods fills the two
	// lists of the row from it.
	const std::pair<int, std::vector<std::string>> streaks[] = {
	        {3, {"2000 Resource_001"}},
	        {6, {"4 Plate_001"}},
	        {9, {"10 Resource_201"}},
	        {10, {"50 Resource_002", "2 Paint_001", "1 Plate_003", "5 Paint_002", "1 Key_001"}}};
	for(const auto &[wins, rewards] : streaks) {
		auto streak = std::make_shared<BattlePvp_WinStreak>();
		streak->WinStreakCount = wins;
		AddGoods(rewards, streak->RewardIndex, streak->RewardValue);
		pvp.WinStreak.push_back(streak);
	}
	for(const auto &[sea, rate] : bench.Read<ModesPlan>("modes.json").Ranked) {
		auto map = std::make_shared<BattlePvp_LevelStatus>();
		// The size before the push is the map's number, so the first is "PVP_Normal_0". It has to
		// match the Index that Layout builds for the same sea.
		map->Level = "PVP_Normal_" + std::to_string(pvp.LevelStatus.size());
		map->Scene = kScene;
		map->Rate = rate;
		pvp.LevelStatus.push_back(map);
	}
	return ToJson(pvp);
}
const TableMaker ranked("BattlePvp", Ranked);

} // namespace
