#pragma once
// The instruments that play the game's music, as content/audio/orchestra.instruments
// describes them. Each makes a recording of itself every few semitones, which is then
// played faster or slower for the notes between.
//
//     section strings cents=26 tilt=1 top=6500 formants=300:5:80,1150:4:300 attack=.16 release=.35
//     struck  piano decay=9 bright=22 stiff=.0003 noise=.1
//     drum    snare sound=Drum_Snare
//
// A section is many players of one voice: the partials of its tone are spread over a few
// hundredths of a semitone, which makes the warmth. What is struck rings and dies.

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/recipe.h"

namespace engine {

struct Formant {
	float frequency, decibels, width;
};

struct InstrumentSpec {
	enum Kind { Section, Struck, Drum };
	Kind kind = Section;
	std::string name;
	// The tone.
	float tilt = 1;              // how fast partials weaken: 1 is a bowed string
	float even = 1;              // strength of the even ones
	float top = 8000;            // beyond it they fade quickly
	float cents = 20;            // how far the players are apart
	float breath = 0;            // noise of air or bow
	float decay = 5;             // struck: seconds that middle C rings
	float stiff = 0;             // struck: how much the partials are stretched
	float bright = 16;           // struck: partials that the blow wakes
	float noise = 0;             // struck: of the blow itself
	std::vector<float> partials; // struck: their ratios, when they are no multiples
	std::vector<Formant> formants;
	const SoundRecipe *sound = nullptr; // drum
	// How it is played.
	float attack = 0.01f, release = 0.2f;
	float vibrato = 0;        // cents
	float soft = 1, hard = 1; // treble kept when played softly and hard
	float gain = 1;
	float width = 0; // 1: heard from all of the stage, 0: from one point
};

// One recorded tone.
struct InstrumentZone {
	int pitch = 60; // 60 is middle C
	bool loops = false;
	std::vector<float> samples; // for reading between them, the first ones are repeated at the end
	size_t length = 0;
};

class Orchestra {
public:
	Orchestra(std::string_view text, const std::string &file, const std::vector<SoundRecipe> &drums);
	const InstrumentSpec *Find(std::string_view name) const;
	// The recording nearest to a pitch. Made once as long as somebody keeps it; may be called from any thread.
	static int ZoneOf(const InstrumentSpec &spec, int pitch);
	static std::shared_ptr<const InstrumentZone> Record(const InstrumentSpec &spec, int pitch);

private:
	std::vector<InstrumentSpec> m_Instruments;
};

} // namespace engine
