// The largest battle there can be, headless and in casual mode: 40 units, 60 aircraft and 600 projectiles in flight.
// A frame of 1/30 s may take 0.33 ms, which is 100 times real time. Beside it the same sea with two ships on it.
// Effects and sound may add 0.5 ms, and nothing allocates once the pools have grown.

#include <benchmark/benchmark.h>

#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_global.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "battle/units/projectiles/ballistic.h"
#include "battle/units/projectiles/torpedoes.h"
#include "battle/units/ship/unit_control_ship.h"
#include "tools/run/game_run.h"
#include "tools/run/skirmish.h"

namespace {
thread_local int s_Allocations = 0;
}

// For all benches: counting costs them next to nothing. Inlined, they would look like a mismatched pair to the compiler.
[[gnu::noinline]] void *operator new(size_t size)
{
	s_Allocations++;
	if(void *memory = std::malloc(size))
		return memory;
	throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void *memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void *memory, size_t) noexcept { std::free(memory); }

namespace {

constexpr int kProjectiles = 600;
constexpr double kFrame = 1.0 / 30;

Skirmish LargestBattle()
{
	const std::string west = " BB_us_Iowa CL_us_Cleveland CL_us_Baltimore DD_us_Gearing DD_us_Fletcher BB_uk_Vanguard";
	const std::string east = " BB_jp_Yamato CL_jp_Takao CL_jp_Mogami DD_jp_Shimakaze DD_jp_Akizuki BB_de_Bismarck";
	return Skirmish(100, {"own 0 -200 0" + west + " CV_us_Midway", "ally -220 -200 0" + west + " CV_us_Essex",
	                      "ally 220 -200 0 BB_us_Iowa BB_uk_Vanguard CL_us_Cleveland CL_uk_Neptune CV_us_Midway CV_us_Essex",
	                      "enemy 0 200 180" + east + " CV_jp_Taiho", "enemy -220 200 180" + east + " CV_jp_Shokaku",
	                      "enemy 220 200 180 BB_jp_Yamato BB_de_Bismarck CL_jp_Takao CL_jp_Mogami CV_jp_Taiho CV_jp_Akagi",
	                      "land -95 -10 60 Island_03", "land 120 20 0 Islet_01"});
}

template<class Shot>
int CountFlying(const EffectControl_Global::Pool<Shot> &pool)
{
	return int(
	        std::ranges::count_if(pool.m_Shots, [](const Shot *shot) { return shot->m_Sequence != Projectile::Sequence::None; }));
}

// Nobody sinks and no aircraft is lost, and what the guns leave short of the full number of projectiles is fired here.
// Gives the number of aircraft in the air.
int KeepAtItsHeight(Manager_Game &game)
{
	const Records<UnitControl> &units = game.m_StageLevelUnit;
	for(const Ref<UnitControl> &unit : units)
		unit->Survivability = unit->SurvivabilityMax * 100;
	int airborne = 0;
	for(const Ref<LegionAircraftSquadronInfo> &squadron : game.m_GroupSquadron)
		for(UnitControl_Aircraft *aircraft : squadron->Member) {
			aircraft->m_Surviverity = std::numeric_limits<int>::max();
			aircraft->m_MotherShip->readyStack = int(squadron->Member.size());
			airborne += aircraft->m_Live && aircraft->m_FlightPlan != FlightPlan::Ready;
		}

	EffectControl_Global &shots = *game.m_GlobalEffectControl;
	int flying = CountFlying(shots.m_ShootMainGunA) + CountFlying(shots.m_ShootMainGunE) + CountFlying(shots.m_ShootTorpedoA) +
	             CountFlying(shots.m_ShootTorpedoE);
	while(flying < kProjectiles) {
		UnitControl &shooter = *units[size_t(random::Range(0, int(units.size())))];
		const UnitControl *target = shooter.UC_Ship->GetWayTarget();
		if(!target || !shooter.UC_Ship->m_SpecStatus->MainGun.UseCheck)
			continue;
		shots.UseShoot(shooter, ShootType::MainGun, 0, shooter.GetCurrentPos() + kUp,
		               target->GetCurrentPos() + Level(random::InsideUnitSphere()) * 20.f);
		flying++;
	}
	return airborne;
}

void BattleFrame(benchmark::State &state)
{
	constexpr int kFramesToTakeOff = 30 * 120;
	JourneyRuns run;
	run.Start({{"account", "captain"}, {"scene", "Managers"}});
	Manager_Game &game = LargestBattle().Open(state.range(0) == 0);
	game.m_EditControl.m_IsPlayTime = false;
	World::Get().Run(1);
	for(int frame = 0; frame < kFramesToTakeOff; frame++) {
		KeepAtItsHeight(game);
		World::Get().Frame(kFrame);
	}

	double aircraft = 0;
	s_Allocations = 0;
	for(auto _ : state) {
		state.PauseTiming();
		aircraft += KeepAtItsHeight(game);
		state.ResumeTiming();
		World::Get().Frame(kFrame);
	}
	const double allocations = s_Allocations;
	state.counters["allocations a frame"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
	if(game.m_GameSequence != SequenceType::Play)
		state.SkipWithError("the battle has ended");
	state.counters["units"] = double(game.m_StageLevelUnit.size());
	state.counters["aircraft"] = benchmark::Counter(aircraft, benchmark::Counter::kAvgIterations);
	state.counters["x real time"] = benchmark::Counter(double(state.iterations()) * kFrame, benchmark::Counter::kIsRate);
}

void DuelFrame(benchmark::State &state)
{
	JourneyRuns run;
	run.Start({{"account", "captain"}, {"scene", "Managers"}});
	Manager_Game &game = Skirmish(100, {"own 0 -200 0 BB_us_Iowa", "enemy 0 200 180 BB_jp_Yamato"}).Open();
	game.m_EditControl.m_IsSink = false;
	for(auto _ : state)
		World::Get().Frame(kFrame);
}

} // namespace

BENCHMARK(BattleFrame)->ArgName("effects")->Arg(0)->Arg(1)->Iterations(6000)->Unit(benchmark::kMillisecond);
BENCHMARK(DuelFrame)->Iterations(6000)->Unit(benchmark::kMillisecond);
