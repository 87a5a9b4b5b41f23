/*
 * Reads the names of chords and pitches as numbers, and picks the notes with which a group of
 * voices plays a chord. LeadVoices lists the chord's tones within a range, tries each choice of
 * them and keeps the one that Cost prices lowest. Pitches count semitones, and a note's class is
 * its pitch modulo 12.
 */
#include "engine/sound/harmony.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string>
#include <utility>

namespace engine {
namespace {

// The class of a note at the start of the text, which is cut off; -1 when there is none.
int TakeClass(std::string_view &text)
{
	constexpr int kClasses[] = {9, 11, 0, 2, 4, 5, 7}; // A to G
	if(text.empty() || text[0] < 'A' || text[0] > 'G')
		return -1;
	int note = kClasses[text[0] - 'A'];
	text.remove_prefix(1);
	// Signs add up, and the rest stays in the text: F#m7 gives 5 + 1 = 6 and leaves m7. Cb comes
	// to -1, hence the 12 added below.
	for(; !text.empty() && (text[0] == '#' || text[0] == 'b'); text.remove_prefix(1))
		note += text[0] == '#' ? 1 : -1;
	return (note + 12) % 12;
}

const std::pair<const char *, std::vector<int>> kQualities[] = {
        {"", {0, 4, 7}},         {"m", {0, 3, 7}},           {"7", {0, 4, 7, 10}},     {"maj7", {0, 4, 7, 11}},
        {"m7", {0, 3, 7, 10}},   {"sus4", {0, 5, 7}},        {"sus2", {0, 2, 7}},      {"7sus4", {0, 5, 7, 10}},
        {"add9", {0, 2, 4, 7}},  {"madd9", {0, 2, 3, 7}},    {"6", {0, 4, 7, 9}},      {"m6", {0, 3, 7, 9}},
        {"dim", {0, 3, 6}},      {"dim7", {0, 3, 6, 9}},     {"m7b5", {0, 3, 6, 10}},  {"aug", {0, 4, 8}},
        {"9", {0, 2, 4, 7, 10}}, {"maj9", {0, 2, 4, 7, 11}}, {"m9", {0, 2, 3, 7, 10}}, {"5", {0, 7}}};

// The lower the better. Notes must come in rising order, since gaps are taken between neighbours.
float Cost(const Chord &chord, const std::vector<int> &notes, const std::vector<int> &before, int low, int high)
{
	float cost = 0, middle = 0;
	for(int note : notes)
		middle += float(note) / float(notes.size());
	cost += 0.35f * std::abs(middle - float(low + high) / 2);
	// The bass has the root; the voices owe the rest of the chord.
	for(int tone : chord.tones) {
		// For C major, 60 64 72 pays 3 for the missing fifth and 1 for the second root. A missing
		// third would cost 14.
		int count = 0;
		for(int note : notes)
			count += (note - chord.root - tone) % 12 == 0;
		bool colour = tone != 0 && tone != 7;
		if(count == 0)
			cost += colour ? 14 : tone == 0 ? 4 : 3;
		if(count > 1)
			cost += colour ? 5 : 1;
	}
	for(size_t i = 1; i < notes.size(); i++) {
		int gap = notes[i] - notes[i - 1];
		cost += gap > 9 ? 4 : gap == 1 ? 6 : gap == 2 ? 2 : gap == 0 ? 20 : 0;
	}
	// Steps can only be priced voice by voice; with an empty list before, the choice rests on the
	// chord alone.
	if(before.size() != notes.size())
		return cost;
	for(size_t i = 0; i < notes.size(); i++) {
		cost += std::abs(float(notes[i] - before[i]));
		for(size_t j = 0; j < i; j++) {
			int gap = (notes[i] - notes[j]) % 12;
			// 60 67 going to 62 69 keeps its fifth while moving: 6 on top of 2 + 2 for the steps.
			bool parallel = notes[i] != before[i] && gap == (before[i] - before[j]) % 12;
			cost += parallel && (gap == 0 || gap == 7) ? 6 : 0;
		}
	}
	return cost;
}

} // namespace

bool Chord::Has(int pitch) const
{
	// A remainder may be negative, hence the second one: pitch 0 over root 7 gives -7, then 5.
	int above = ((pitch - root) % 12 + 12) % 12;
	return std::find(tones.begin(), tones.end(), above) != tones.end();
}

int Chord::Third() const
{
	for(int tone : tones)
		if(tone >= 3 && tone <= 5)
			return tone;
	return 4;
}

int Chord::Fifth() const
{
	for(int tone : tones)
		if(tone >= 6 && tone <= 8)
			return tone;
	return 7;
}

// The quality must match a whole name in the table. On false, root and bass may already be
// overwritten.
bool ReadChord(std::string_view text, Chord &chord)
{
	chord.root = TakeClass(text);
	if(chord.root < 0)
		return false;
	size_t slash = text.find('/');
	std::string_view quality = text.substr(0, slash);
	chord.bass = chord.root;
	if(slash != text.npos) {
		std::string_view bass = text.substr(slash + 1);
		chord.bass = TakeClass(bass);
		if(chord.bass < 0 || !bass.empty())
			return false;
	}
	for(auto &[name, tones] : kQualities)
		if(quality == name) {
			chord.tones = tones;
			return true;
		}
	return false;
}

int ReadPitch(std::string_view text)
{
	// The octave goes with the letter, but TakeClass wraps around: Cb4 comes out as 11 + 60 and
	// must be 59, B#4 as 0 + 60 and must be 72.
	bool flatC = text.starts_with("Cb"), sharpB = text.starts_with("B#");
	int note = TakeClass(text);
	if(note < 0 || text.size() != 1 || text[0] < '0' || text[0] > '9')
		return -1;
	return note + (text[0] - '0' + 1) * 12 + (flatC ? -12 : sharpB ? 12 : 0);
}

std::vector<int> LeadVoices(const Chord &chord, int voices, int low, int high, const std::vector<int> &before)
{
	std::vector<int> tones;
	for(int pitch = low; pitch <= high; pitch++)
		if(chord.Has(pitch))
			tones.push_back(pitch);
	size_t count = std::min(size_t(voices), tones.size());
	std::vector<int> best, notes;
	float least = 1e9f;
	// All choices of that many tones, in rising order.
	auto choose = [&](auto &&self, size_t from) -> void {
		if(notes.size() == count) {
			float cost = Cost(chord, notes, before, low, high);
			// Of equal costs the first found stays.
			if(cost < least) {
				least = cost;
				best = notes;
			}
			return;
		}
		// Ends where too few tones are left to fill the choice.
		for(size_t i = from; i + (count - notes.size()) <= tones.size(); i++) {
			notes.push_back(tones[i]);
			self(self, i + 1);
			notes.pop_back();
		}
	};
	choose(choose, 0);
	return best;
}

} // namespace engine
