// What leading a battle costs beside its units: a frame of the controller, the groups, the objective check and the
// command camera with about 40 units, and the time from the order to load a layout until it is built and baked.

#include <benchmark/benchmark.h>

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "engine/data/copy.h"
#include "tools/run/battle_steps.h"
#include "tools/run/game_run.h"
#include "tools/run/skirmish.h"

namespace {

size_t UnitsIn(const Ref<StageLevelStatus> &stage)
{
	size_t units = 0;
	for(const auto *groups : {&stage->FleetInfo, &stage->ExtraInfo})
		for(const Ref<StageLevel_GroupInfo> &group : *groups)
			units += group->Member.size();
	return units;
}

// A veteran's fleet, about to be sent to the campaign's largest layout.
class LargestBattle {
public:
	LargestBattle()
	{
		m_Runs.Start({{"account", "veteran"}, {"scene", "Managers"}});
		AwaitSignIn();
		for(const Ref<StageLevelStatus> &other : Tables().StageLevelStatusList)
			if(std::isdigit(other->Index[0]) && (!stage || UnitsIn(other) > UnitsIn(stage)))
				stage = other;
	}
	Manager_Game &Build() const
	{
		LaunchBattle(stage->Index, 0);
		while(!Manager_Game::Instance() || !Manager_Game::Instance()->m_IsInit)
			World::Get().Frame();
		return *Manager_Game::Instance();
	}

	Ref<StageLevelStatus> stage;

private:
	JourneyRuns m_Runs;
};

void BattleControlFrame(benchmark::State &state)
{
	LargestBattle battle;
	for(float side = 90; UnitsIn(battle.stage) + FleetData::kSlots < 40;) {
		battle.stage->FleetInfo.push_back(DeepCopy(battle.stage->FleetInfo[1]));
		battle.stage->FleetInfo.back()->RootPoint.x += side;
		side = side > 0 ? -side : 90 - side;
	}
	Manager_Game &game = battle.Build();
	game.PlaySequence();
	game.m_EditControl.m_IsPlayTime = false;
	game.m_CamControl->SetCamModePlayType(CamModePlayType::Command);
	World::Get().Run(3);
	for(auto _ : state) {
		game.OnStep();
		game.m_CamControl->Step();
		benchmark::DoNotOptimize(game.GetObjectiveInfo(false).data());
	}
	state.counters["units"] = double(game.m_StageLevelUnit.size());
}
BENCHMARK(BattleControlFrame)->Unit(benchmark::kMicrosecond);

void BuildLargestLayout(benchmark::State &state)
{
	const LargestBattle battle;
	for(auto _ : state)
		state.counters["units"] = double(battle.Build().m_StageLevelUnit.size());
}
BENCHMARK(BuildLargestLayout)->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
