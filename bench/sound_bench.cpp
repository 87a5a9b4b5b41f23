// What the game's sound costs: making it, and keeping a battle's sources going.

#include <benchmark/benchmark.h>

#include "engine/core/world.h"
#include "engine/data/resources.h"
#include "engine/sound/dsp.h"
#include "engine/sound/music.h"
#include "engine/sound/recipe.h"
#include "engine/sound/source.h"

using namespace engine;

namespace {

constexpr const char *kOrchestra = "audio/orchestra.instruments", *kDrums = "audio/drums.sounds";

struct Stage {
	// Must stay above the orchestra: members are made in the order they are declared, and the
	// orchestra is made from these sounds.
	SoundFolder drums = ReadSounds(ReadResource(kDrums), kDrums);
	Orchestra orchestra{ReadResource(kOrchestra), kOrchestra, drums.sounds};
	Score Read(const char *file) const { return ReadScore(ReadResource(file), file, orchestra); }
};

// All pieces and sounds are read before the first one plays.
void ReadAllScores(benchmark::State &state)
{
	Stage stage;
	for(auto _ : state)
		for(const std::string &file : ListResources("audio", ".score"))
			benchmark::DoNotOptimize(stage.Read(file.c_str()));
}
BENCHMARK(ReadAllScores)->Unit(benchmark::kMillisecond);

void MakeTheBattlesSounds(benchmark::State &state)
{
	// The file is read once, before the clock starts; taking its recipes apart is timed along with
	// making the sounds.
	const std::string text = ReadResource("audio/battle.sounds");
	double seconds = 0;
	for(auto _ : state)
		for(const SoundRecipe &recipe : ReadSounds(text, "battle").sounds)
			seconds += double(RenderSound(recipe).size()) / dsp::kRate;
	// The sum over all passes is divided by their number, which leaves the length of one full set:
	// three passes that add up to 60 s show 20.
	state.counters["seconds_of_sound"] = benchmark::Counter(seconds, benchmark::Counter::kAvgIterations);
}
BENCHMARK(MakeTheBattlesSounds)->Unit(benchmark::kMillisecond);

void PlayASecondOfBattleMusic(benchmark::State &state)
{
	Stage stage;
	Score score = stage.Read("audio/battle.score");
	MusicPlayer player(score);
	// Two floats for each of the kRate frames that Read is asked for, so the buffer must grow with
	// that count.
	std::vector<float> second(dsp::kRate * 2);
	for(auto _ : state)
		player.Read(second.data(), dsp::kRate);
}
BENCHMARK(PlayASecondOfBattleMusic)->Unit(benchmark::kMillisecond);

// A frame with 150 sources playing and nobody to hear them.
void StepSources(benchmark::State &state)
{
	World world;
	std::vector<Handle<SoundSource>> sources;
	for(int i = 0; i < 150; i++) {
		sources.push_back(MakeSoundSource("Audio/InGame/SE/AudioSource/FX_Debuff_FIre_01"));
		// Without the loop a source could come to its end during the measurement, and later frames
		// would step fewer than 150.
		sources.back()->loop = true;
		sources.back()->Play();
	}
	for(auto _ : state)
		world.Frame();
}
BENCHMARK(StepSources)->Unit(benchmark::kMicrosecond);

} // namespace
