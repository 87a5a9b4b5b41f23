// Every battle that a table names has a map on which it can be fought and decided.

#include <gtest/gtest.h>

#include "battle/control/level_scenery.h"
#include "engine/data/resources.h"
#include "engine/sound/clip.h"
#include "tests/content/delivered.h"
#include "tools/tables/land.h"

namespace {

// Follows the tables from battles to maps: fronts, exercises and escorts name stages, and the rows
// of StageLevelStatusList hold the groups, islands and mines found there. The earlier tests check
// that these names and numbers lead somewhere, the later ones that each map has its sides and that
// everything on it stands in water or on land as it should. All share one set of tables, which
// they only read; the language is the one thing written, and it is set right before its use.
class StagesTest : public testing::Test {
protected:
	static Delivered &All()
	{
		// Made at the first call and kept until the program ends, so the tables load once and T
		// refers to the same ones in each test.
		static Delivered all;
		return all;
	}
	GameTables &T = All().Tables;

	// Compares the Stage of a row, not its Index, because several maps may belong to one stage.
	int CountStages(const std::string &stage) const
	{
		return int(std::count_if(T.StageLevelStatusList.begin(), T.StageLevelStatusList.end(),
		                         [&](const Ref<StageLevelStatus> &entry) { return entry->Stage == stage; }));
	}
};

TEST_F(StagesTest, EverySkyHasItsBattleAndItsWater)
{
	for(const auto &[beginning, sky] : LevelSkies()) {
		// The underscore on both sides makes whole parts match: the beginning "Map_1" fits "Map_1"
		// and "Map_1_0", but not "Map_10_0".
		EXPECT_TRUE(std::ranges::any_of(T.StageLevelStatusList, [&](const Ref<StageLevelStatus> &entry) {
			return (entry->Index + '_').starts_with(beginning + '_');
		})) << beginning;
		// A sky may leave its sea or its sound empty, and then no resource is looked for.
		for(const char *quality : {"Light/", "Heavy/"})
			EXPECT_TRUE(sky.Sea.empty() || HasResource("Ocean/Materials/" + (quality + sky.Sea) + ".xml")) << sky.Sea;
		EXPECT_TRUE(sky.Sound.empty() || FindClip("Audio/Ambience/" + sky.Sound)) << sky.Sound;
	}
}

TEST_F(StagesTest, EveryIslandHasANameOfItsOwnInSixLanguages)
{
	for(const auto &stage : T.StageLevelStatusList) {
		// Only models with one of these parts in their names are expected to bear a label.
		const auto hasLabel = [](const std::string &model) {
			return model.find("land_") != model.npos || model.find("bar_") != model.npos || model.find("slet_") != model.npos;
		};
		const size_t islands = size_t(std::ranges::count_if(stage->EnvironmentInfo.Index, hasLabel));
		for(const char *language : {"Kor", "Eng", "Jpn", "Rus", "Deu", "ChnT"}) {
			All().Player.OptionData.m_Language = language;
			const std::vector<std::string> names = IslandNames(*stage);
			// The set drops repeats, so two islands of the same name make it smaller than the
			// count.
			EXPECT_EQ(std::set(names.begin(), names.end()).size(), islands) << stage->Index << " in " << language;
		}
	}
}

TEST_F(StagesTest, RoutesLeadFromTheStartToTheDestination)
{
	EXPECT_EQ(T.BattleFrontList.size(), 36u); // with the prologue
	for(const auto &front : T.BattleFrontList) {
		EXPECT_TRUE(front->Index == "Battlefront_1_0" || front->Reward.WreckMax > 0) << "no wreck drifts off " << front->Index;
		for(const auto *path : {&front->NormalPath, &front->HardPath, &front->ImpossiblePath}) {
			// The prologue is only held to its normal path.
			if(front->Index == "Battlefront_1_0" && path != &front->NormalPath)
				continue;
			ASSERT_FALSE(path->empty()) << front->Index;
			std::vector<bool> reached(path->size());
			// The route begins at node 0, which no other node has to lead to.
			reached[0] = true;
			for(size_t number = 0; number < path->size(); ++number) {
				const O_BattleFront_Path &node = *(*path)[number];
				// Numbers have to equal positions, because NextNumber is used as an index into the
				// path.
				EXPECT_EQ(node.Number, int(number)) << front->Index;
				EXPECT_EQ(node.NextNumber.empty(), node.Type == "Destination") << front->Index;
				// Here at() throws for a number beyond the route. It has to run before the loop
				// over the ways below, which uses the same numbers unchecked. There a fork to 3
				// and 4 demands that node 4 is "Extra" and node 3 is not.
				for(int next : node.NextNumber)
					reached.at(size_t(next)) = true;
				EXPECT_TRUE(node.Level.empty() || FindIndex(T.StageLevelStatusList, node.Level)) << node.Level;
				// The second way of a fork is a shortcut.
				for(size_t way = 0; way < node.NextNumber.size(); ++way)
					EXPECT_EQ((*path)[size_t(node.NextNumber[way])]->StartDeploy == "Extra", way == 1) << front->Index;
			}
			// Whatever is still unmarked is named by no node as its next one.
			EXPECT_EQ(std::count(reached.begin(), reached.end(), false), 0) << front->Index;
		}
	}
}

TEST_F(StagesTest, EveryModeHasItsMaps)
{
	for(const char *stage : {"Daily_Gunnery", "Daily_Salvage", "Daily_Commerce"})
		EXPECT_EQ(CountStages(stage), 1) << stage;
	for(int number = 1; number <= 6; ++number)
		EXPECT_TRUE(FindIndex(T.StageLevelStatusList, "Bermuda_Normal_" + std::to_string(number)));
	EXPECT_EQ(T.BattleBermudaList.size(), 10u);
	for(const auto &escort : T.BattleEscortList)
		EXPECT_GT(CountStages(escort->Level), 0) << escort->Level;
	EXPECT_EQ(T.BattleEscortList.size(), T.EscortStatusList.size());

	// The exercises address their groups by position.
	auto groups = [&](const char *stage) {
		const StageLevelStatus &entry = *FindIndex(T.StageLevelStatusList, std::string(stage) + "_Normal_0");
		return std::make_pair(entry.FleetInfo.size(), entry.ExtraInfo.size());
	};
	for(const auto &daily : T.BattleDailyList) {
		// The last part of the name gives way to that of the map: Daily_Gunnery_2 would become
		// Daily_Gunnery_Normal_0.
		std::string stage = daily->Name.substr(0, daily->Name.rfind('_')) + "_Normal_0";
		// A copy, since the extra groups are appended to it and the table must stay as it is.
		std::vector<Ref<StageLevel_GroupInfo>> all = FindIndex(T.StageLevelStatusList, stage)->FleetInfo;
		const auto &extra = FindIndex(T.StageLevelStatusList, stage)->ExtraInfo;
		all.insert(all.end(), extra.begin(), extra.end());
		bool salvage = daily->Index == "DailyMission_002"; // there the reward's groups come last
		for(size_t area = 1; area <= 3; ++area) {
			// Area 2 has its basic targets in group 2 and its bonus targets in group 5; for
			// DailyMission_002 it is the other way round. Group 0 belongs to no area.
			EXPECT_EQ(int(all.at(salvage ? area + 3 : area)->Member.size()), daily->DailyReward.BasicTargetCount) << stage;
			EXPECT_EQ(int(all.at(salvage ? area : area + 3)->Member.size()), daily->DailyReward.BonusTargetCount) << stage;
		}
	}
	// Each map has seven groups in all, so the joined list above reaches from 0 to 6. The split is
	// fixed here as well, because a group moved from one list to the other could leave the joined
	// list unchanged.
	EXPECT_EQ(groups("Daily_Gunnery"), std::make_pair(size_t(1), size_t(6)));
	EXPECT_EQ(groups("Daily_Salvage"), std::make_pair(size_t(4), size_t(3)));
	EXPECT_EQ(groups("Daily_Commerce"), std::make_pair(size_t(7), size_t(0)));
}

TEST_F(StagesTest, EveryMapCanBeFoughtAndDecided)
{
	for(const auto &stage : T.StageLevelStatusList) {
		int players = 0, deciding = 0;
		for(const auto *groups : {&stage->FleetInfo, &stage->ExtraInfo})
			for(const auto &group : *groups) {
				// Each comparison adds 1 or 0, so these count the groups that the player steers
				// and the enemy groups that bear on the objective.
				players += group->Controlable && group->Legion == Legion::Ally;
				deciding += group->ObjectiveAlarm && group->Legion == Legion::Enemy;
				// Positions and directions belong to members by index, so lists of unequal length
				// would be read past their end; hence the test stops here.
				ASSERT_EQ(group->Member.size(), group->MemberPosition.size()) << stage->Index;
				ASSERT_EQ(group->Member.size(), group->MemberForward.size()) << stage->Index;
				// Even a group of one may have a count of 2; a group of five may have up to 5.
				EXPECT_LE(group->ObjectiveCount, std::max(2, int(group->Member.size()))) << stage->Index;
				for(const std::string &member : group->Member) {
					// The ending is nine characters long. Such a name is no row itself but stands
					// for several, of which the first is looked up: X_Ghost_00 as X_Ghost_001.
					bool drawnByLot = member.find("_Ghost_00") == member.size() - 9;
					EXPECT_TRUE(FindIndex(T.ShipSpecStatusList, drawnByLot ? member + "1" : member))
					        << stage->Index << ": " << member;
				}
			}
		EXPECT_EQ(players, 1) << stage->Index;
		EXPECT_GT(deciding, 0) << stage->Index;
	}
}

TEST_F(StagesTest, ShipsStartInOpenWaterAndWorksStandOnLand)
{
	// Heights are measured from the water's surface, so a ship needs more than 0.3 of depth below
	// it.
	constexpr float kMapEdge = 490, kDeep = -0.3f;
	for(const auto &stage : T.StageLevelStatusList) {
		std::vector<std::string> pieces;
		const StageLevel_EnvironmentInfo &scenery = stage->EnvironmentInfo;
		for(size_t i = 0; i < scenery.Index.size(); ++i) {
			const Vec3 &place = scenery.Position[i];
			// Land reads each piece as a line of name, x, z, turn about the upright axis and
			// scale, such as "land_a 10.000000 -20.000000 90.000000 1.500000". Of the scale only x
			// is handed on.
			pieces.push_back(scenery.Index[i] + " " + std::to_string(place.x) + " " + std::to_string(place.z) + " " +
			                 std::to_string(EulerAngles(scenery.Rotation[i]).y) + " " + std::to_string(scenery.Scale[i].x));
		}
		Land land(pieces);
		for(const auto &group : stage->FleetInfo) {
			std::vector<Vec3> places = group->MemberPosition;
			// The four corners of the area stand in for the positions in the table.
			if(group->Controlable)
				places = {{-40, 0, -30}, {40, 0, -30}, {-40, 0, 30}, {40, 0, 30}}; // wherever the player puts them
			for(const Vec3 &local : places) {
				// Turned with the group's heading first and moved to its root afterwards; the
				// other order would swing the root itself around.
				Vec3 place = group->RootPoint + LookRotation(group->RootForward) * local;
				EXPECT_LT(land.HeightAt(place.x, place.z), kDeep) << stage->Index << " at " << place.x << ", " << place.z;
				// The larger of both distances counts, as the map is a square around the origin.
				EXPECT_LT(std::max(std::abs(place.x), std::abs(place.z)), kMapEdge) << stage->Index;
			}
			const Vec3 &goal = group->WayTargetPoint;
			// The target point only matters for groups that use it.
			EXPECT_TRUE(!group->WayTargetUse || land.HeightAt(goal.x, goal.z) < kDeep) << stage->Index;
		}
		for(const Vec3 &mines : stage->SeaMineInfo.Position)
			EXPECT_LT(land.HeightAt(mines.x, mines.z), kDeep) << stage->Index;
		for(const auto &group : stage->ExtraInfo)
			for(size_t i = 0; i < group->Member.size(); ++i) {
				// Unlike those of the fleets above, these positions are not turned with the group.
				Vec3 place = group->RootPoint + group->MemberPosition[i];
				bool ashore = place.y > 0;
				// Works both ways: what is placed above 0 must have land beneath it, and what is
				// placed at 0 or lower must not.
				EXPECT_EQ(land.HeightAt(place.x, place.z) > 0, ashore) << stage->Index << ": " << group->Member[i];
			}
	}
}

} // namespace
