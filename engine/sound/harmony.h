#pragma once
// Chords by name, and how voices move from one to the next.

#include <string_view>
#include <vector>

namespace engine {

struct Chord {
	int root = 0, bass = 0; // 0 is C
	std::vector<int> tones; // above the root, within an octave, the root first
	float beat = 0, length = 4;
	bool Has(int pitch) const;
	int Third() const; // above the root; 4 for a chord without one
	int Fifth() const;
};

// "Bb", "F#m7", "Gsus4", "D/F#". False when it is none.
bool ReadChord(std::string_view text, Chord &chord);
// "C4" is 60; -1 when it is no note. A note's class alone has no octave.
int ReadPitch(std::string_view text);

// The best notes for that many voices between two pitches, coming from those before:
// nearest steps, all that makes the chord what it is, no fifths or octaves in parallel.
std::vector<int> LeadVoices(const Chord &chord, int voices, int low, int high, const std::vector<int> &before);

} // namespace engine
