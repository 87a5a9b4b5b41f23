// The sea gallery at 1280 x 720, beside the bare sea and beside the same frames without pixels.

#include <benchmark/benchmark.h>

#include "core/game.h"
#include "engine/draw/device.h"

namespace {

// The benchmark's argument is one of these, and DenseRange below runs from the first to the last,
// so a new kind belongs between them.
enum Shown { NoPixels, BareSea, Everything };

void SeaGallery(benchmark::State &state)
{
	bool drawn = state.range(0) != NoPixels;
	if(!Device::Open({.window = false, .everyFrame = drawn})) {
		state.SkipWithError("no OpenGL 3.3 here");
		return;
	}
	{
		World world;
		world.LoadScene("GallerySea");
		// The scene runs on before the timed loop, so its opening isn't counted.
		world.Run(10, 1.0 / 10);
		if(state.range(0) == BareSea)
			for(const Obj &root : world.AllRoots())
				root->SetActive(root->GetName() == "Air" || root->GetName() == "Ocean" || root->GetName() == "Eye");
		for(auto _ : state) {
			world.Frame(1.0 / 30);
			// Waits until the frame has been drawn; otherwise its cost could fall into a later
			// pass.
			Device::Get()->Finish();
		}
		state.counters["draw calls"] = Device::Get()->DrawCalls();
		// A rate is divided by the time taken: 150 frames in 3 s show as 50.
		state.counters["frames/s"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
	}
	Device::Close();
}

} // namespace

BENCHMARK(SeaGallery)
        ->ArgName("shown")
        ->DenseRange(NoPixels, Everything)
        ->Iterations(150)
        ->Unit(benchmark::kMillisecond)
        ->MeasureProcessCPUTime()
        ->UseRealTime();
