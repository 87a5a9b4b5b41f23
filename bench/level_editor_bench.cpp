// Loading the layout with the most units and scenery into the level editor.

#include <benchmark/benchmark.h>

#include "tools/leveleditor/level_info.h"
#include "tools/leveleditor/manager_ui_level_editor.h"
#include "tools/run/game_run.h"

namespace {

size_t ThingsIn(const Ref<StageLevelStatus> &stage)
{
	size_t things = stage->EnvironmentInfo.Index.size();
	for(const auto *groups : {&stage->FleetInfo, &stage->ExtraInfo})
		for(const Ref<StageLevel_GroupInfo> &group : *groups)
			things += group->Member.size();
	return things;
}

void LoadLargestLayoutIntoEditor(benchmark::State &state)
{
	JourneyRuns runs;
	runs.Start({{"account", "veteran"}, {"scene", "LevelEditor"}});
	Manager_UI_LevelEditor &editor = *Manager_UI_LevelEditor::Instance();
	while(!editor.GetInit())
		World::Get().Frame();
	editor.SetLevelInfo(*std::ranges::max(editor.m_LevelEdit_Data.StageLevelStatusList, {}, ThingsIn));
	for(auto _ : state) {
		editor.m_LevelInfo->LayOutCurrentLevel();
		World::Get().Frame();
	}
}
BENCHMARK(LoadLargestLayoutIntoEditor)->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
