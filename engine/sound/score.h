#pragma once
// Music as text. A piece has chords, and parts that either follow them by a pattern or play
// written notes; so harmony, bass and accompaniment always agree.
//
//     folder Audio/Main/BGM
//     piece Bgm_Title tempo=84 meter=4
//     part horns horn volume=.8 pan=-.2 room=.4
//     part pad strings
//     section A
//       chords D:4 A/C#:4 | Bm:4 G:4
//       horns  mf A4:3 F#4:1 | D5:4 | - | G4:2 B4 <f
//       flute  like horns 12          # the same notes, an octave higher
//       second under horns            # the next chord tone below each of them
//       pad    pad 4 A3 A4            # four voices in that range, led by short steps
//       low    bass E1 :2 R 5         # root, fifth; also 3, 8 and . for silence
//       harp   arp D3 :.5 1 2 3 4 5   # chord tones counted upwards from there
//       stabs  pulse 3 A3 A4 :.5 x.xx # the pad's chords in a rhythm
//       snare  beat :.25 X..x..x.*3 xxxxxxxx
//     play A B A
//     again B                         # where it goes on after the end
//
// A note is a name with its octave (C4 is the middle one), ":" and its beats, which hold
// for the next notes too; "+" joins notes to chords, "-" is a rest, "!" at the end an
// accent, "'" a short note. "|" must stand where a bar ends. pp p mp mf f ff set the
// loudness from there on; "<f" and ">p" are reached gradually from the mark before.
// Patterns start again with each chord; written notes must fill their section.

#include <string>
#include <string_view>
#include <vector>

#include "engine/sound/instrument.h"

namespace engine {

struct ScoreNote {
	float beat, length;
	int pitch;
	float level; // 0..1
};

struct ScorePart {
	const InstrumentSpec *instrument = nullptr;
	float volume = 1, pan = 0, room = 0.3f;
	std::vector<ScoreNote> notes; // in order
};

struct Score {
	std::string folder, name;
	float tempo = 100; // beats a minute
	float gain = 1;
	float echo = 2.2f; // seconds that the hall rings
	float beats = 0, again = 0;
	std::vector<ScorePart> parts;
	float Seconds(float beat) const { return beat * 60 / tempo; }
};

// Throws DataError with the file's name and the line.
Score ReadScore(std::string_view text, const std::string &file, const Orchestra &orchestra);

} // namespace engine
