// Loading the layout with the most units and scenery into the level editor, and a frame of it at 1280 x 720.

#include <benchmark/benchmark.h>

#include "bench/bench_run.h"
#include "tools/leveleditor/level_info.h"
#include "tools/leveleditor/manager_ui_level_editor.h"

namespace {

size_t ThingsIn(const Ref<StageLevelStatus> &stage)
{
	size_t things = stage->EnvironmentInfo.Index.size();
	for(const auto *groups : {&stage->FleetInfo, &stage->ExtraInfo})
		for(const Ref<StageLevel_GroupInfo> &group : *groups)
			things += group->Member.size();
	return things;
}

// The editor, with that layout as its current level and an empty sea.
Manager_UI_LevelEditor &OpenEditor(JourneyRuns &runs)
{
	runs.Start({{"account", "veteran"}, {"scene", "LevelEditor"}});
	Manager_UI_LevelEditor &editor = *Manager_UI_LevelEditor::Instance();
	while(!editor.GetInit())
		World::Get().Frame();
	editor.SetLevelInfo(*std::ranges::max(editor.m_LevelEdit_Data.StageLevelStatusList, {}, ThingsIn));
	return editor;
}

void LoadLargestLayoutIntoEditor(benchmark::State &state)
{
	JourneyRuns runs;
	const Manager_UI_LevelEditor &editor = OpenEditor(runs);
	for(auto _ : state) {
		editor.m_LevelInfo->LayOutCurrentLevel();
		World::Get().Frame();
	}
}
BENCHMARK(LoadLargestLayoutIntoEditor)->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime();

void LevelEditorFrame(benchmark::State &state)
{
	WithDevice(state, Pixels::EveryFrame, [&] {
		JourneyRuns runs;
		OpenEditor(runs).m_LevelInfo->LayOutCurrentLevel();
		World::Get().Run(1);
		MeasureFrames(state);
	});
}
BENCHMARK(LevelEditorFrame)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
