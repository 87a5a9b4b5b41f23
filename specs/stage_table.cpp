/*
 * Derives a stage's enemy strength and the rows of the battle front from the stage layouts.
 * MakeBattleFront copies the handwritten row, then for each of three difficulties gathers the
 * nodes of its route, describes its legs and looks up the level and score of its layouts. Those
 * lookups rest on the BattleScore that the layouts already carry; StageBattleScore computes such a
 * score from the ships themselves.
 */
#include "specs/stage_table.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "specs/calculate_ship.h"

namespace {

constexpr int kFleetShips = 6;

// The nodes are copied in the order of the path list, which RangeInfo relies on to count the legs.
// The row thus shares no node with the list.
Records<BattleFront_Path> NodesOf(const std::string &route, const Records<BattleFront_Path> &pathList)
{
	Records<BattleFront_Path> nodes;
	for(const auto &node : pathList)
		if(node->Index == route)
			nodes.push_back(std::make_shared<BattleFront_Path>(*node));
	return nodes;
}

// How many nodes each leg takes from one resupply to the next: "3 + 2". Shortcuts are no part of it.
std::string RangeInfo(const Records<BattleFront_Path> &nodes)
{
	std::string text;
	int leg = 0;
	// Writes the finished leg and starts the next at 0. With a resupply as the third of five
	// nodes, the first call writes "3" and the last " + 2".
	auto close = [&] {
		text += (text.empty() ? "" : " + ") + std::to_string(leg);
		leg = 0;
	};
	for(const auto &node : nodes) {
		if(!node->StartDeploy.empty())
			continue;
		leg++;
		if(node->Type == "Replenishment" || node->Type == "ReplaceSquadron")
			close();
	}
	// The last leg is closed even if it is empty: a route without nodes gives "0", and one that
	// ends on a resupply ends in "+ 0".
	close();
	return text;
}

struct StageLayouts {
	int level = 1;
	int battleScore = 0; // of a whole enemy fleet
};

// Layouts of one stage and difficulty stand together in the table; the first one gives the level.
StageLayouts LayoutsOf(const std::string &stage, DifficultyType difficulty, const Records<StageLevelStatus> &stages)
{
	auto fits = [&](const Ref<StageLevelStatus> &entry) { return entry->Stage == stage && entry->Difficulty == difficulty; };
	auto first = std::find_if(stages.begin(), stages.end(), fits);
	// The run ends at the first entry that doesn't fit, so a layout standing apart from its
	// neighbours would not be counted.
	auto last = std::find_if_not(first, stages.end(), fits);
	// Without a layout the defaults stand, level 1 and score 0, and the division below never meets
	// a count of 0.
	if(first == last)
		return {};
	int sum = 0;
	for(auto entry = first; entry != last; ++entry)
		sum += (*entry)->BattleScore;
	// Multiplying before dividing loses less to whole numbers: scores of 100 and 101 give 201 * 6
	// / 2 = 603, while averaging first would give 100 * 6 = 600.
	return {(*first)->Level, sum * kFleetShips / int(last - first)};
}

} // namespace

int StageBattleScore(const StageLevelStatus &stage)
{
	int sum = 0, count = 0;
	for(const auto &group : stage.FleetInfo) {
		if(group->Legion != Legion::Enemy || group->ObjectiveType != StageLevel_ObjectiveType::DestroyCount)
			continue;
		for(const std::string &member : group->Member) {
			if(!FindIndex(Tables().ShipSpecStatusList, member))
				continue; // a ghost, who gets her grade when the battle is launched
			O_CalculateShip ship;
			// Scored at the stage's level, from a fresh calculation for each member, so nothing
			// carries over from the ship before.
			ship.SetData(member, stage.Level, 1, 1, 1);
			sum += ship.GetShipBattleScore();
			count++;
		}
	}
	return count > 0 ? sum / count : 0;
}

BattleFront MakeBattleFront(const BattleFront_Main &origin, const Records<BattleFront_Path> &pathList,
                            const Records<StageLevelStatus> &stages)
{
	BattleFront front;
	front.Index = origin.Index;
	front.Name = origin.Name;
	front.Description = origin.Description;
	front.Objective = origin.Objective;
	front.Background = origin.Background;
	front.Normal = origin.Normal;
	front.Hard = origin.Hard;
	front.Impossible = origin.Impossible;
	front.Reward = origin.Reward;
	front.Exp = origin.Exp;
	for(const std::string &dialog : origin.DialogIndex)
		if(!dialog.empty())
			front.DialogIndex.push_back(dialog);

	// Layouts name their stage without the prefix: "Battlefront_7" looks for stage "7". An index
	// that lacks the prefix is used whole.
	std::string stage = origin.Index;
	if(size_t place = stage.find("Battlefront_"); place != std::string::npos)
		stage.erase(place, std::string_view("Battlefront_").size());
	// Fills the four derived fields of one difficulty through references, so that the three calls
	// below can't drift apart in their rules.
	auto derive = [&](DifficultyType difficulty, const std::string &route, Records<BattleFront_Path> &area, std::string &range,
	                  int &level, int &battleScore) {
		area = NodesOf(route, pathList);
		range = RangeInfo(area);
		StageLayouts layouts = LayoutsOf(stage, difficulty, stages);
		level = layouts.level;
		battleScore = layouts.battleScore;
	};
	derive(DifficultyType::Normal, origin.NormalArea, front.NormalArea, front.NormalRange, front.NormalLevel,
	       front.NormalBattleScore);
	derive(DifficultyType::Hard, origin.HardArea, front.HardArea, front.HardRange, front.HardLevel, front.HardBattleScore);
	derive(DifficultyType::Impossible, origin.ImpossibleArea, front.ImpossibleArea, front.ImpossibleRange, front.ImpossibleLevel,
	       front.ImpossibleBattleScore);
	return front;
}

Records<StageLevelStatus> ReadPackagedStages()
{
	constexpr const char *kStages = "LevelEdit/LevelEdit_Data.json";
	// A missing file gives an empty table, so callers can go on without packaged layouts.
	return HasResource(kStages) ? FromJson<LevelEdit_Data>(ReadResource(kStages), kStages).StageLevelStatusList
	                            : Records<StageLevelStatus>();
}
