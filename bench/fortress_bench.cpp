// The fortress map at its fullest, 200 cells with 20 units and 6 squadrons in flight: the mode's own step with all
// detection, and a whole frame at 1280 x 720.

#include <benchmark/benchmark.h>

#include "bench/bench_run.h"
#include "modes/fortress/chart.h"
#include "modes/fortress/manager_fortress.h"
#include "modes/fortress/manager_ui_pve.h"

using namespace Hexmarch;

namespace {

BoardPlan CrowdedBoard()
{
	BoardPlan plan;
	plan.Map = {"####~~~~~~~~#####~~~", //
	            "##~~~~~~~~~~~##F~~~~", //
	            "#~~~R#~~h~a~~~~~~~~#", //
	            "~~~~~~h~~~~~a~a~~~##", //
	            "~~~~h~~~S~~a~~~~~~~#", //
	            "~~~~~~h~~h~~~a~a~~~~", //
	            "~~~~h~~h~~~a~~~~~~~~", //
	            "#~~~~~~~~~#F#~a~~~~#", //
	            "##~~~R~~~#####~~~~##", //
	            "####~~~~############"};
	plan.Objective = ObjectiveStatus_ClearType::DefenceTarget;
	plan.Units = {{"h", MapUnitType::Fleet, 0, AI_Type::Wait, "CarrierGroup"},
	              {"a", MapUnitType::Fleet, 1, AI_Type::Wait, "BattleLine"},
	              {"F", MapUnitType::Fortress, 1, AI_Type::Wait, "Fort"},
	              {"R", MapUnitType::Radar, kNeutral, AI_Type::Wait, "Outpost"}};
	return plan;
}

// Between two turns, when everything moves; it is slowed down so much that it stays so.
void BeginGame(JourneyRuns &runs)
{
	PlayJourney("start account=veteran scene=MainScene\nwithin 60 tap Lobby/Battle\ntap Group_Main/Group_PvE\nwait 1", "bench",
	            &runs, "");
	Manager_UI_PVE::Instance()->Close();
	Manager_UI_PVE::Instance()->CurrentLevel = BuildLevel(CrowdedBoard(), DifficultyType::Impossible, 80);
	PlayJourney("tap Cell_8_4\ntap Popup_FleetSelect/Image_Popup/Image_Active", "bench", &runs, "");
	Fortress().GameStart();
	std::vector<Fortress_Object *> sides[2];
	for(const Handle<Unit> &unit : Board().Units) {
		MapUnit(unit)->UnitSpecStatus->CurrentStatus.TurnSpeed *= 1e-6f;
		if(MapUnit(unit)->Type() == MapUnitType::Fleet)
			sides[unit->PlayerNumber].push_back(MapUnit(unit));
	}
	for(size_t i = 0; i < 6; i++) {
		Fortress().AddAircraft(*sides[0][i], "D", 2, *sides[1][0]);
		Fortress().Aircraft.back()->CurrentSpec.MaxSpeed *= 1e-5f;
	}
	World::Get().Run(1);
}

void CountWhatIsThere(benchmark::State &state)
{
	state.counters["cells"] = double(Board().Cells.size());
	state.counters["units"] = double(Board().Units.size());
	state.counters["squadrons"] = double(Fortress().Aircraft.size());
}

// In play the fog is worked out only when something enters a cell; here in every frame.
void FortressStep(benchmark::State &state)
{
	JourneyRuns runs;
	BeginGame(runs);
	for(auto _ : state) {
		Fortress().OnStep();
		for(const Handle<Unit> &unit : Board().Units)
			unit->OnStep();
		Fortress().SetDetection();
		Fortress().OnLateStep();
	}
	CountWhatIsThere(state);
}
BENCHMARK(FortressStep)->Iterations(2000)->Unit(benchmark::kMillisecond);

void FortressFrame(benchmark::State &state)
{
	WithDevice(state, Pixels::EveryFrame, [&] {
		JourneyRuns runs;
		BeginGame(runs);
		MeasureFrames(state);
		CountWhatIsThere(state);
	});
}
BENCHMARK(FortressFrame)->Iterations(60)->Unit(benchmark::kMillisecond)->UseRealTime();

// The longest part of loading a level.
void FortressChart(benchmark::State &state)
{
	WithDevice(state, Pixels::None, [&] {
		for(auto _ : state)
			benchmark::DoNotOptimize(PaintChart(CrowdedBoard(), 22));
	});
}
BENCHMARK(FortressChart)->Iterations(3)->Unit(benchmark::kMillisecond);

} // namespace
