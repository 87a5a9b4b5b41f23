#pragma once
// Sounds as text: layers of noise, tones, ringing bodies and crackle, each with an envelope
// and filters, and echoes over all. One file of content/audio/ describes a folder:
//
//     folder Audio/InGame/SE/AudioSource
//     source blend=1 near=40 far=1500            # for the sources of what follows
//
//     sound Gun_127_Fire_0 variants=2 length=2.5 loud=-14
//       noise gain=1 attack=.001 decay=.3 low=6000>500:.2 high=60
//       tone  pitch=120>38:.15 decay=.4 drive=4
//       echo  delay=.6 gain=.2 low=900
//     sound Gun_406_Fire_0 like=Gun_127_Fire_0 variants=2 size=2.4
//
// `a>b:t` moves from a to b in t seconds, and on with another `>`. `size` makes a bigger
// thing of the same kind: slower and deeper. `variants` makes Gun_127_Fire_01, _02 and so
// on, each a little different. A sound with `loop` runs on without a seam.

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// A value that moves: straight in pitch, so by equal factors in equal times.
struct Path {
	float start = 0;
	std::vector<std::pair<float, float>> legs; // value reached, seconds taken
	Path() = default;
	Path(float value) : start(value) {}
	float At(float seconds) const;
	bool Moves() const { return !legs.empty(); }
};

struct SoundLayer {
	enum Kind { Noise, Tone, Ring, Crackle };
	Kind kind = Noise;
	float gain = 1;
	float at = 0, attack = 0.001f, hold = 0, decay = 0; // without a decay it goes on to the end
	int repeat = 1;
	float every = 0;      // seconds between repeats, a little uneven
	Path low, high, band; // filters; 0: none
	float q = 0.7f;
	float drive = 0;            // saturation before the filters
	float wobble = 0, rate = 0; // a swell in loudness: its depth, and how often a second
	// Tone.
	Path pitch = 440;
	enum Wave { Sine, Saw, Square };
	Wave wave = Sine;
	float vibrato = 0, vibratoRate = 5; // depth as a part of the pitch
	// Ring: partials of a struck body, fading faster the higher they are.
	std::vector<float> partials;
	// Crackle: bursts a second, and how long each is heard.
	float density = 20, burst = 0.01f;
};

struct SoundEcho {
	float delay = 0.3f, gain = 0.3f, low = 1500;
};

// What the sound source of a library entry is set to.
struct SourceSettings {
	float volume = 1, pitch = 1, blend = 0, near = 1, far = 500, doppler = 0;
	int priority = 128;
	std::string group = "SFX";
};

struct SoundRecipe {
	std::string name;
	float length = 1;
	bool loop = false;
	float loudness = -16; // decibels, of its loudest moment
	float size = 1;
	unsigned seed = 1;
	std::vector<SoundLayer> layers;
	std::vector<SoundEcho> echoes;
	SourceSettings source;
};

struct SoundFolder {
	std::string path;
	std::vector<SoundRecipe> sounds;
};

// Throws DataError with the file's name and the line.
SoundFolder ReadSounds(std::string_view text, const std::string &file);

// The finished samples, one channel.
std::vector<float> RenderSound(const SoundRecipe &recipe);

} // namespace engine
