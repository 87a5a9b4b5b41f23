// Writes the game's sounds and music as WAV files, for whoever works on them.

#include <cstdio>
#include <filesystem>
#include <stdexcept>

#include "engine/core/world.h"
#include "engine/sound/dsp.h"
#include "engine/sound/library.h"
#include "engine/sound/music.h"
#include "engine/sound/wav.h"

using namespace engine;

namespace {

// Turns each clip of the named folders into one WAV file, called after the clip. Effects hand over
// their samples, written with one channel; any other clip must be a MusicClip, whose score is
// played into a buffer and written with two. The first exception ends the run, and files written
// before it stay.
void Render(SoundClip &clip, const std::string &path)
{
	if(auto *effect = dynamic_cast<EffectClip *>(&clip)) {
		WriteWav(path, effect->TakeSamples(true), 1);
		return;
	}
	MusicPlayer player(static_cast<MusicClip &>(clip).GetScore());
	// Two floats for each moment, one per channel, while Read counts moments: at a rate of 1000,
	// 2.5 s make 5000 floats and 2500 moments.
	std::vector<float> samples(size_t(clip.length * dsp::kRate) * 2);
	player.Read(samples.data(), int(samples.size() / 2));
	WriteWav(path, dsp::ToPcm(samples), 2);
}

} // namespace

int main(int count, char **words)
{
	if(count < 3) {
		std::puts("render_sounds FOLDER SOUNDS...   where SOUNDS are folders like Audio/InGame/BGM");
		return 2;
	}
	try {
		World world;
		std::filesystem::create_directories(words[1]);
		for(int i = 2; i < count; i++) {
			const std::vector<Ref<SoundClip>> clips = ClipsIn(words[i]);
			// A mistyped folder thus ends the run with an error instead of passing unnoticed.
			if(clips.empty())
				throw std::runtime_error(std::string("There are no sounds in ") + words[i]);
			for(const Ref<SoundClip> &clip : clips) {
				std::string path = std::string(words[1]) + "/" + clip->name + ".wav";
				Render(*clip, path);
				std::printf("%s  %.1f s\n", path.c_str(), clip->length);
			}
		}
	} catch(const std::exception &problem) {
		std::fprintf(stderr, "%s\n", problem.what());
		return 1;
	}
	return 0;
}
