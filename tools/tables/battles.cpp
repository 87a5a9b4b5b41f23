// The table of battle maps, and the battle front that is made of some of them.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "specs/load_tables.h"
#include "specs/stage_edits.h"
#include "specs/stage_table.h"
#include "tools/tables/campaign.h"
#include "tools/tables/mode_stages.h"

namespace {

const char *const kStageTable = "LevelEdit/LevelEdit_Data.json";

// Puts the units' table in force, so that the enemies' strength is the one they fight with.
class UnitsInForce {
public:
	explicit UnitsInForce(Workbench &bench)
	{
		const std::string key = "UnitSpecStatus";
		OrderedMap<std::string> titleData;
		titleData[key] = bench.Table(key);
		LoadUnits(titleData, m_Tables);
	}

private:
	GameTables m_Tables;
	PlayerRecords m_Player;
	RecordsInForce m_InForce{m_Tables, m_Player};
};

std::string StageTable(Workbench &bench)
{
	LevelEdit_Data table;
	table.StageLevelStatusList = MakeCampaign(bench).Stages;
	{
		UnitsInForce units(bench);
		for(const auto &stage : table.StageLevelStatusList)
			stage->BattleScore = StageBattleScore(*stage);
	}
	// Elsewhere nobody asks how strong the enemy is: its level follows the player, or its ships are drawn by lot.
	for(const auto &stage : MakeModeStages(bench))
		table.StageLevelStatusList.push_back(stage);
	ReadStageEdits().LayOver(table.StageLevelStatusList);
	return ToJson(table);
}
const ContentMaker stageTable(kStageTable, StageTable);

std::string Fronts(Workbench &bench)
{
	auto stages = FromJson<LevelEdit_Data>(bench.Made(kStageTable)).StageLevelStatusList;
	Campaign campaign = MakeCampaign(bench);
	std::vector<BattleFront> fronts;
	for(const BattleFront_Main &front : campaign.Fronts)
		fronts.push_back(MakeBattleFront(front, campaign.Paths, stages));
	return ToJson(fronts);
}
const TableMaker fronts("BattleFront", Fronts);

} // namespace
