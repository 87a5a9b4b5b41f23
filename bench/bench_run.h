#pragma once
// What the benches of the whole game set up alike. Whatever goes wrong in them is the bench's error.

#include <ctime>

#include <benchmark/benchmark.h>

#include "engine/draw/device.h"
#include "engine/journey/player.h"
#include "tools/run/game_run.h"

enum class Pixels { None, EveryFrame };

// With a device and no window. The bench makes its world inside, so that the device outlasts it.
inline void WithDevice(benchmark::State &state, Pixels pixels, const std::function<void()> &bench)
{
	if(!Device::Open({.window = false, .everyFrame = pixels == Pixels::EveryFrame}))
		return state.SkipWithError("no OpenGL 3.3 here");
	try {
		bench();
	} catch(const JourneyFailed &failure) {
		state.SkipWithError(failure.what());
	}
	Device::Close();
}

constexpr const char *kVeteranAtHome = "start account=veteran scene=MainScene time=2026-05-01T12:00\n hover Lobby/Battle";

// After these steps of a journey, with somebody to play on. No frame is drawn until the bench asks for that.
inline void AfterSteps(benchmark::State &state, const char *steps, const std::function<void(JourneyPlayer &player)> &bench)
{
	WithDevice(state, Pixels::None, [&] {
		JourneyRuns runs;
		JourneyPlayer player(&runs, "");
		player.PlayAll(steps, "start");
		bench(player);
	});
}

// Each iteration is a frame, up to its last pixel. On a busy machine the time of all processors tells more than the clock.
inline void MeasureFrames(benchmark::State &state)
{
	const std::clock_t begun = std::clock();
	for(auto _ : state) {
		World::Get().Frame();
		Device::Get()->Finish();
	}
	state.counters["processor, ms"] =
	        benchmark::Counter(double(std::clock() - begun) * 1000 / CLOCKS_PER_SEC, benchmark::Counter::kAvgIterations);
	state.counters["draw calls"] = Device::Get()->DrawCalls();
	state.counters["frames/s"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}
