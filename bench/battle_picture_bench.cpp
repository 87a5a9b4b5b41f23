// Six ships a side in full fire, drawn at 1280 x 720 from the camera's usual height and from among them. Without a
// graphics card it should make 25 frames a second. Beside each the same battle in casual mode, without its effects.

#include <benchmark/benchmark.h>

#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "battle/units/unit_control.h"
#include "bench/bench_run.h"
#include "engine/draw/camera.h"
#include "tools/run/skirmish.h"

namespace {

void DrawBattle(benchmark::State &state)
{
	JourneyRuns run;
	run.Start({{"account", "captain"}, {"scene", "Managers"}});
	Manager_Game &game =
	        Skirmish(80, {"own 0 -90 90 BB_us_Iowa BB_uk_Vanguard CL_us_Cleveland CL_us_Baltimore DD_us_Gearing CV_us_Essex",
	                      "enemy 0 90 90 BB_jp_Yamato BB_de_Bismarck CL_jp_Takao CL_jp_Mogami DD_jp_Shimakaze CV_jp_Taiho"})
	                .Open(state.range(1) == 0);
	game.m_EditControl.m_IsSink = false;
	World::Get().Run(30);

	const Quat view = Euler(35, 0, 0);
	game.m_CamControl->m_Camera->SetEnabled(true);
	Object &eye = Camera::Main()->GetObject();
	for(auto _ : state) {
		eye.SetPose(game.m_StageLevelUnit[0]->GetCurrentPos() - view * kForward * float(state.range(0)), view);
		World::Get().Frame();
		Device::Get()->Finish();
	}
	state.counters["draw calls"] = Device::Get()->DrawCalls();
	state.counters["frames/s"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}

void BattlePicture(benchmark::State &state)
{
	WithDevice(state, Pixels::EveryFrame, [&] { DrawBattle(state); });
}

} // namespace

BENCHMARK(BattlePicture)
        ->ArgNames({"distance", "effects"})
        ->ArgsProduct({{200, 40}, {0, 1}})
        ->Iterations(150)
        ->UseRealTime()
        ->Unit(benchmark::kMillisecond);
