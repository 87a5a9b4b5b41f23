/*
 * Checks two computations on small hand-made tables: MakeBattleFront joins a front's row with its
 * route's nodes and its stage's layouts, and StageBattleScore rates the enemies of one layout.
 * Neighbouring rows are added that must not count.
 */
#include "specs/stage_table.h"

#include <gtest/gtest.h>

#include "tests/specs/account.h"

namespace {

Ref<StageLevelStatus> Layout(const std::string &stage, DifficultyType difficulty, int level, int score)
{
	auto layout = std::make_shared<StageLevelStatus>();
	layout->Stage = stage;
	layout->Difficulty = difficulty;
	layout->Level = level;
	layout->BattleScore = score;
	return layout;
}

} // namespace

TEST(StageTable, BattleFrontRowsFollowTheirRoutesAndLayouts)
{
	Records<BattleFront_Path> nodes;
	for(const char *type : {"BattleArea", "Empty", "Replenishment", "BattleArea", "Extra", "Destination"}) {
		auto node = nodes.emplace_back(std::make_shared<BattleFront_Path>());
		node->Index = "Route";
		node->Type = type;
		node->StartDeploy = node->Type == "Extra" ? "Extra" : "";
	}
	nodes.emplace_back(std::make_shared<BattleFront_Path>())->Index = "Other";
	Records<StageLevelStatus> stages = {
	        Layout("1_4", DifficultyType::Normal, 9, 7), Layout("1_5", DifficultyType::Normal, 12, 100),
	        Layout("1_5", DifficultyType::Normal, 13, 101),
	        Layout("1_6", DifficultyType::Normal, 20, 5000), // the next stage is another enemy
	};
	BattleFront_Main row;
	// The stage 1_5 comes from the end of this index and selects the layouts; NormalArea selects
	// the nodes by theirs.
	row.Index = "Battlefront_1_5";
	row.NormalArea = "Route";
	row.DialogIndex = {"", "101", "", "102"};
	BattleFront front = MakeBattleFront(row, nodes, stages);
	EXPECT_EQ(front.NormalArea.size(), 6u);
	EXPECT_EQ(front.NormalRange, "3 + 2");
	EXPECT_EQ(front.NormalLevel, 12);
	// Three times 100 + 101, the scores of both 1_5 layouts; 7 and 5000 stay out.
	EXPECT_EQ(front.NormalBattleScore, 603);
	// Without a hard route the values fall back to these.
	EXPECT_EQ(front.HardRange, "0");
	EXPECT_EQ(front.HardLevel, 1);
	EXPECT_EQ(front.HardBattleScore, 0);
	EXPECT_EQ(front.DialogIndex, (std::vector<std::string>{"101", "102"}));
}

TEST(StageTable, OnlyEnemiesThatMustSinkAreRated)
{
	TestAccount account;
	account.AddType("BB_1", "BB");
	StageLevelStatus stage;
	stage.Level = 50;
	auto group = stage.FleetInfo.emplace_back(std::make_shared<StageLevel_GroupInfo>());
	group->Legion = Legion::Enemy;
	group->Member = {"BB_1", "BB_1"};
	group->ObjectiveType = StageLevel_ObjectiveType::LiveCount;
	EXPECT_EQ(StageBattleScore(stage), 0);
	group->ObjectiveType = StageLevel_ObjectiveType::DestroyCount;
	O_CalculateShip ship;
	// The reference ship has the stage's level of 50; two such members under DestroyCount score as
	// much as one.
	ship.SetData("BB_1", 50, 1, 1, 1);
	EXPECT_EQ(StageBattleScore(stage), ship.m_BattleScore);
}
