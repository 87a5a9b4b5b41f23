// The battle's interface at its fullest: 40 unit widgets, 12 squadron markers and 100 flying numbers. A frame of
// it, with all that has to be painted and sent anew, must cost less than 2 ms. Beside it the frame of the battle itself.

#include <benchmark/benchmark.h>

#include <chrono>

#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/control/util_control_camera.h"
#include "battle/hud/follow/follow_widget.h"
#include "battle/hud/follow/ingame_follow_control_ui.h"
#include "battle/hud/follow/ingame_follow_plane_ui.h"
#include "battle/hud/manager_ui_ingame.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/unit_control.h"
#include "bench/bench_run.h"
#include "engine/ui/interface.h"
#include "tools/run/skirmish.h"

namespace {

template<class Work>
double SecondsOf(Work work)
{
	const auto start = std::chrono::steady_clock::now();
	work();
	return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

Manager_Game &StartFullBattle()
{
	const std::string west = " BB_us_Iowa CL_us_Cleveland CL_us_Baltimore DD_us_Gearing DD_us_Fletcher BB_uk_Vanguard";
	const std::string east = " BB_jp_Yamato CL_jp_Takao CL_jp_Mogami DD_jp_Shimakaze DD_jp_Akizuki BB_de_Bismarck";
	Skirmish(100, {"own 0 -100 0" + west + " CV_us_Midway", "ally -160 -100 0" + west + " CV_us_Essex", "ally 160 -100 0" + west,
	               "enemy 0 100 180" + east + " CV_jp_Taiho", "enemy -160 100 180" + east + " CV_jp_Shokaku",
	               "enemy 160 100 180" + east})
	        .Launch();
	while(!Manager_UI_Ingame::Instance() || !Manager_UI_Ingame::Instance()->m_IsInit ||
	      !Manager_UI_Loading::Instance()->LoadingEndCheck())
		World::Get().Frame();
	Manager_Game &game = *Manager_Game::Instance();
	game.m_EditControl.m_IsSink = false;
	game.m_CamControl->SetCamModePlayType(CamModePlayType::Command);
	Manager_UI_Ingame::Instance()->GameStart();
	World::Get().Run(10);
	return game;
}

// Every unit is seen, and each number that has expired is replaced.
void FillLayer(Manager_Game &game, IngameFollowControlUI &layer)
{
	for(const Ref<UnitControl> &unit : game.m_StageLevelUnit) {
		unit->SetDetectPoint(true);
		layer.SetDamage(unit.get(), random::Range(100, 20000));
	}
}

// While it lives, twelve squadrons count as being on their mission, also those on deck.
class MarkedSquadrons {
public:
	explicit MarkedSquadrons(const Records<LegionAircraftSquadronInfo> &squadrons) : m_Squadrons(squadrons)
	{
		for(size_t i = 0; i < squadrons.size(); i++) {
			squadrons[i]->Target = i < 12;
			m_Live.push_back(std::exchange(squadrons[i]->Member.at(0)->m_Live, true));
		}
	}
	~MarkedSquadrons()
	{
		for(size_t i = 0; i < m_Live.size(); i++)
			m_Squadrons[i]->Member[0]->m_Live = m_Live[i];
	}

private:
	const Records<LegionAircraftSquadronInfo> &m_Squadrons;
	std::vector<bool> m_Live;
};

void HudFrame(benchmark::State &state)
{
	WithDevice(state, Pixels::EveryFrame, [&] {
		JourneyRuns run;
		run.Start({{"account", "captain"}, {"scene", "Managers"}});
		Manager_Game &game = StartFullBattle();
		const Manager_UI_Ingame &hud = *Manager_UI_Ingame::Instance();

		// They are taken out of the world's frame and stepped here, under the clock.
		const auto panels = hud.GetObject().GetAllBelow<HudPanel>();
		const auto widgets = hud.GetObject().GetAllBelow<FollowWidget>();
		for(HudPanel *panel : panels)
			panel->SetEnabled(false);
		for(FollowWidget *widget : widgets)
			widget->SetEnabled(false);

		double battle = 0, markers = 0;
		for(auto _ : state) {
			battle += SecondsOf([] { World::Get().Frame(1.0 / 60); });
			const MarkedSquadrons marked(game.m_GroupSquadron);
			state.SetIterationTime(SecondsOf([&] {
				FillLayer(game, *hud.m_FollowControlUI);
				for(HudPanel *panel : panels)
					panel->OnStep();
				for(FollowWidget *widget : widgets)
					widget->OnLateStep();
				Interface::Get().Prepare();
			}));
			for(const Handle<IngameFollowPlaneUI> &marker : hud.m_FollowControlUI->m_FollowPlane)
				markers += marker->m_Group->GetAlpha();
		}
		state.counters["widgets"] = double(hud.m_FollowControlUI->m_FollowUC.size());
		state.counters["markers"] = benchmark::Counter(markers, benchmark::Counter::kAvgIterations);
		state.counters["battle ms"] = benchmark::Counter(battle * 1000, benchmark::Counter::kAvgIterations);
	});
}

} // namespace

BENCHMARK(HudFrame)->Iterations(240)->UseManualTime()->Unit(benchmark::kMillisecond);
