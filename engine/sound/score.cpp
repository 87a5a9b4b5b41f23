/*
 * Turns the lines of a score into notes with absolute beats. ScoreReader goes through the lines
 * once from top to bottom; LineReader turns one line of a part into notes counted from the start
 * of its section, and Play copies them to where the section stands in the piece. So things have to
 * stand above their use: the meter before chords and notes, chords before the notes of their
 * section, sections before they are played. Mistakes leave through Fail, which does not return.
 */
#include "engine/sound/score.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/sound/harmony.h"
#include "engine/sound/words.h"

namespace engine {
namespace {

// In beats; sums of lengths such as thirds are not exact.
constexpr float kEpsilon = 0.001f;

bool ReadDynamic(std::string_view text, float &level)
{
	constexpr std::pair<std::string_view, float> kLevels[] = {{"pp", 0.26f}, {"p", 0.38f}, {"mp", 0.5f},
	                                                          {"mf", 0.63f}, {"f", 0.79f}, {"ff", 0.95f}};
	for(auto &[name, value] : kLevels)
		if(text == name) {
			level = value;
			return true;
		}
	return false;
}

// How loud a part is at each moment of a section.
class Dynamics {
public:
	explicit Dynamics(float start) : m_Marks{{0, start}} {}
	// True when the word was a mark.
	bool Take(std::string_view word, float beat)
	{
		// A plain mark first repeats the old level at its own beat, which makes a step; a gradual
		// one adds only its goal, so At slides there from the mark before. From mf at beat 0 to
		// "<f" at beat 4, beat 2 gives 0.63 + 0.16 * 2 / 4 = 0.71.
		bool gradual = word.starts_with('<') || word.starts_with('>');
		float level = 0;
		if(!ReadDynamic(gradual ? word.substr(1) : word, level))
			return false;
		if(!gradual)
			m_Marks.push_back({beat, m_Marks.back().level});
		m_Marks.push_back({beat, level});
		return true;
	}
	float At(float beat) const
	{
		// The first mark later than the beat is taken and the one before it is not later, so the
		// division is never by zero. At a step the new level already holds.
		for(size_t i = 1; i < m_Marks.size(); i++)
			if(beat < m_Marks[i].beat) {
				const Mark &from = m_Marks[i - 1], &to = m_Marks[i];
				return from.level + (to.level - from.level) * (beat - from.beat) / (to.beat - from.beat);
			}
		return m_Marks.back().level;
	}
	float Last() const { return m_Marks.back().level; }

private:
	struct Mark {
		float beat, level;
	};
	std::vector<Mark> m_Marks;
};

struct Section {
	float beats = 0;
	std::vector<Chord> chords;
	std::map<std::string, std::vector<ScoreNote>, std::less<>> notes; // by part
	const Chord &ChordAt(float beat) const
	{
		const Chord *found = &chords.front();
		for(const Chord &chord : chords)
			if(chord.beat <= beat + kEpsilon)
				found = &chord;
		return *found;
	}
};

// Reads one line of a section: a part and what it plays.
class LineReader {
public:
	LineReader(const WordLine &line, Section &section, float meter, float level)
	    : m_Line(line), m_Section(section), m_Meter(meter), m_Dynamics(level)
	{}

	std::vector<ScoreNote> Read()
	{
		std::string_view kind = m_Line.Word(0);
		if(kind == "like")
			Double(int(m_Line.words.size() > 2 ? m_Line.Number(m_Line.Word(2)) : 0));
		else if(kind == "under")
			Harmonise();
		else if(kind == "pad" || kind == "pulse")
			Chords(kind == "pulse");
		else if(kind == "bass" || kind == "arp")
			Pattern(kind == "bass");
		else if(kind == "beat")
			Beat();
		else
			Melody();
		// Until here a level is only the force within the line. At mf the first beat of a bar gets
		// 0.63 * 1.06, a note between beats 0.63 * 0.94.
		for(ScoreNote &note : m_Notes)
			note.level *= m_Dynamics.At(note.beat) * (1 + 0.06f * Stress(note.beat));
		return std::move(m_Notes);
	}
	float LastLevel() const { return m_Dynamics.Last(); }

private:
	// The first beat of a bar carries more than the others, those more than what lies between.
	float Stress(float beat) const
	{
		// The added epsilon lets 3.9999 count as beat 4 and not as the end of the bar before. With
		// a meter of 4, beats 4, 5 and 5.5 give 1, 0 and -1.
		float inBar = std::fmod(beat + kEpsilon, m_Meter);
		return inBar < 2 * kEpsilon ? 1.f : std::fmod(inBar, 1.f) < 2 * kEpsilon ? 0.f : -1.f;
	}

	int Pitch(std::string_view text) const
	{
		int pitch = ReadPitch(text);
		if(pitch < 0)
			m_Line.Fail("'" + std::string(text) + "' is not a note");
		return pitch;
	}

	void Melody()
	{
		float beat = 0, length = 1;
		for(std::string_view word : m_Line.words) {
			if(word == "|") {
				if(std::abs(std::remainder(beat, m_Meter)) > kEpsilon)
					m_Line.Fail("a bar ends after " + std::to_string(beat) + " beats");
				continue;
			}
			if(m_Dynamics.Take(word, beat))
				continue;
			// The sign comes off before the length is read: "A4:3!" becomes A4 over 3 beats with
			// force 1.2. A short note sounds for 0.45 of its length, while the beat moves on by
			// all of it.
			bool accent = word.ends_with('!'), brief = word.ends_with('\'');
			if(accent || brief)
				word.remove_suffix(1);
			size_t colon = word.find(':');
			if(colon != word.npos)
				length = m_Line.Number(word.substr(colon + 1));
			word = word.substr(0, colon);
			if(word.empty())
				continue; // only sets the length
			if(word != "-")
				for(std::string_view note : Split(word, '+'))
					m_Notes.push_back({beat, length * (brief ? 0.45f : 1), Pitch(note), accent ? 1.2f : 1});
			beat += length;
		}
		if(std::abs(beat - m_Section.beats) > kEpsilon)
			m_Line.Fail("plays " + std::to_string(beat) + " beats of " + std::to_string(m_Section.beats));
	}

	// Finds only what lines above in the same section have added, as ReadNotes stores the notes of
	// a line after reading it.
	const std::vector<ScoreNote> &Other()
	{
		auto other = m_Section.notes.find(m_Line.Word(1));
		if(other == m_Section.notes.end())
			m_Line.Fail("'" + std::string(m_Line.Word(1)) + "' has not played yet in this section");
		return other->second;
	}

	// Doubling lines take over the loudness too, with marks of their own on top.
	void Double(int up)
	{
		TakeMarks(2);
		for(ScoreNote note : Other()) {
			note.pitch += up;
			// Takes out mf and the stress, which Read is about to put in again. With its own level
			// at mf the doubling line is as loud as the other; at f it is 0.79 / 0.63, about 1.25
			// times as loud.
			note.level /= 0.63f * (1 + 0.06f * Stress(note.beat));
			m_Notes.push_back(note);
		}
	}

	void Harmonise()
	{
		Double(0);
		for(ScoreNote &note : m_Notes) {
			const Chord &chord = m_Section.ChordAt(note.beat);
			// Starts three semitones down, so that the second voice keeps at least a minor third
			// away. Under E5 over C major the search begins at C#5 and stops at C5.
			note.pitch -= 3;
			while(!chord.Has(note.pitch))
				note.pitch--;
		}
	}

	// Marks that stand among a pattern's words: the first holds from the start, one that is
	// reached gradually counts for the end.
	void TakeMarks(size_t from)
	{
		for(size_t i = from; i < m_Line.words.size(); i++)
			m_Dynamics.Take(m_Line.words[i], m_Line.words[i][0] == '<' || m_Line.words[i][0] == '>' ? m_Section.beats : 0);
	}
	bool IsMark(std::string_view word) const
	{
		float level;
		return ReadDynamic(word[0] == '<' || word[0] == '>' ? word.substr(1) : word, level);
	}

	// "x..x*2 xx" as single letters.
	std::string Rhythm(size_t from, float &step)
	{
		std::string rhythm;
		for(size_t i = from; i < m_Line.words.size(); i++) {
			std::string_view word = m_Line.words[i];
			if(word[0] == ':')
				step = m_Line.Number(word.substr(1));
			else if(word != "|" && !IsMark(word)) {
				size_t star = word.find('*');
				int times = star == word.npos ? 1 : int(m_Line.Number(word.substr(star + 1)));
				for(; times > 0; times--)
					rhythm += word.substr(0, star);
			}
		}
		// Callers take an index modulo the size of the rhythm, so it must not be empty.
		if(rhythm.empty() || rhythm.find_first_not_of("Xxo.") != rhythm.npos)
			m_Line.Fail("a rhythm is written with X, x, o and .");
		return rhythm;
	}
	static float Force(char letter) { return letter == 'X' ? 1.15f : letter == 'x' ? 0.9f : 0.6f; }

	void Beat()
	{
		TakeMarks(1);
		float step = 0.5f;
		std::string rhythm = Rhythm(1, step);
		// The rhythm starts again as often as the section needs: 8 beats at a step of 0.25 take 32
		// letters.
		int count = int(std::lround(m_Section.beats / step));
		for(int i = 0; i < count; i++)
			if(char letter = rhythm[size_t(i) % rhythm.size()]; letter != '.')
				m_Notes.push_back({float(i) * step, step, 60, Force(letter)});
	}

	void Chords(bool pulsing)
	{
		int voices = int(m_Line.Number(m_Line.Word(1))), low = Pitch(m_Line.Word(2)), high = Pitch(m_Line.Word(3));
		TakeMarks(4);
		float step = 0.5f;
		std::string rhythm = pulsing ? Rhythm(4, step) : "";
		std::vector<int> voicing;
		for(const Chord &chord : m_Section.chords) {
			// Each voicing is handed to the next call, so that the voices can move on from where
			// they are. Four voices get a share of about 0.57 each.
			voicing = LeadVoices(chord, voices, low, high, voicing);
			// Together the voices are as loud as one alone; loudness grows with the level to the power of 1.25.
			float share = std::pow(float(voicing.size()), -0.4f);
			if(!pulsing) {
				for(int pitch : voicing)
					m_Notes.push_back({chord.beat, chord.length, pitch, share});
				continue;
			}
			// Steps are counted from the start of the section, so the rhythm runs on across a
			// change of chord.
			int first = int(std::lround(chord.beat / step)), count = int(std::lround(chord.length / step));
			for(int i = first; i < first + count; i++)
				if(char letter = rhythm[size_t(i) % rhythm.size()]; letter != '.')
					for(int pitch : voicing)
						m_Notes.push_back({float(i) * step, step * 0.8f, pitch, Force(letter) * share});
		}
	}

	void Pattern(bool bass)
	{
		int low = Pitch(m_Line.Word(1));
		TakeMarks(2);
		float step = 1, hold = 0;
		struct Step {
			std::string_view word;
			float length;
		};
		std::vector<Step> steps;
		for(size_t i = 2; i < m_Line.words.size(); i++) {
			std::string_view word = m_Line.words[i];
			if(word[0] == ':')
				step = m_Line.Number(word.substr(1));
			else if(word != "|" && !IsMark(word))
				steps.push_back({word, step});
		}
		for(auto &[name, value] : m_Line.pairs)
			if(name == "hold")
				hold = m_Line.Number(value);
		if(steps.empty())
			m_Line.Fail("a pattern needs its steps");
		for(const Chord &chord : m_Section.chords) {
			size_t next = 0;
			// Each chord begins the pattern anew. Over 4 beats with steps of 1.5 the third begins
			// at 3 and is cut to 1 beat; a note with a hold is not cut and may ring into the next
			// chord. The epsilon keeps a rounding rest from starting one more step.
			for(float beat = chord.beat; beat < chord.beat + chord.length - kEpsilon; next++) {
				const Step &now = steps[next % steps.size()];
				float left = chord.beat + chord.length - beat;
				if(now.word != ".")
					m_Notes.push_back({beat, hold > 0 ? hold : std::min(now.length, left),
					                   bass ? BassTone(chord, low, now.word) : ChordTone(chord, low, now.word), 1});
				beat += now.length;
			}
		}
	}

	int BassTone(const Chord &chord, int low, std::string_view word) const
	{
		// Lies 0 to 11 semitones above low; the second modulo puts a negative remainder right.
		// With low 28 and bass 2, -26 % 12 is -2, which becomes 10 and gives 38.
		int root = low + ((chord.bass - low) % 12 + 12) % 12;
		if(word == "R")
			return root;
		if(word == "8")
			return root + 12;
		int tone = word == "5" ? chord.Fifth() : word == "3" ? chord.Third() : -1;
		if(tone < 0)
			m_Line.Fail("a bass plays R, 3, 5, 8 or .");
		// The tone is counted from the root of the chord, which need not be its bass. In A/C# the
		// third is the bass note itself, so it moves up an octave instead of sounding the same
		// pitch as R.
		int pitch = root + ((chord.root + tone - chord.bass) % 12 + 12) % 12;
		return pitch == root ? root + 12 : pitch;
	}

	int ChordTone(const Chord &chord, int low, std::string_view word) const
	{
		// Starts one below, so that low itself can be tone 1: from D3 over D major 1, 2, 3 and 4
		// are D3, F#3, A3 and D4.
		int pitch = low - 1;
		for(int count = int(m_Line.Number(word)); count > 0; count--)
			do
				pitch++;
			while(!chord.Has(pitch));
		return pitch;
	}

	const WordLine &m_Line;
	Section &m_Section;
	float m_Meter;
	Dynamics m_Dynamics;
	std::vector<ScoreNote> m_Notes;
};

class ScoreReader {
public:
	explicit ScoreReader(const Orchestra &orchestra) : m_Orchestra(orchestra) {}

	Score Read(const std::vector<WordLine> &lines)
	{
		for(const WordLine &line : lines) {
			if(line.kind == "folder")
				m_Score.folder = line.Word(0);
			else if(line.kind == "piece")
				ReadPiece(line);
			else if(line.kind == "part")
				ReadPart(line);
			else if(line.kind == "section") {
				// A name seen before opens the same section again and adds to it. Addresses in a
				// std::map stay valid when others are added, so the pointer can be kept. Clearing
				// the levels lets each part start over at mf.
				m_Current = &m_Sections[std::string(line.Word(0))];
				m_Levels.clear();
			} else if(line.kind == "play")
				Play(line);
			else if(line.kind == "again")
				m_Score.again = Start(line, line.Word(0));
			else if(!m_Current)
				line.Fail("'" + std::string(line.kind) + "' stands outside of a section");
			else if(line.kind == "chords")
				ReadChords(line);
			else
				ReadNotes(line);
		}
		// Lines of one part may overlap in time; notes on the same beat keep the order in which
		// they were added.
		for(ScorePart &part : m_Score.parts)
			std::stable_sort(part.notes.begin(), part.notes.end(),
			                 [](const ScoreNote &a, const ScoreNote &b) { return a.beat < b.beat; });
		return std::move(m_Score);
	}

private:
	void ReadPiece(const WordLine &line)
	{
		m_Score.name = line.Word(0);
		for(auto &[name, value] : line.pairs) {
			float number = line.Number(value);
			if(name == "tempo")
				m_Score.tempo = number;
			else if(name == "meter")
				m_Meter = number;
			else if(name == "gain")
				m_Score.gain = number;
			else if(name == "echo")
				m_Score.echo = number;
			else
				line.Fail("a piece has no '" + std::string(name) + "'");
		}
	}

	void ReadPart(const WordLine &line)
	{
		ScorePart part;
		part.instrument = m_Orchestra.Find(line.Word(1));
		if(!part.instrument)
			line.Fail("there is no instrument '" + std::string(line.Word(1)) + "'");
		for(auto &[name, value] : line.pairs) {
			float number = line.Number(value);
			if(name == "volume")
				part.volume = number;
			else if(name == "pan")
				part.pan = number;
			else if(name == "room")
				part.room = number;
			else
				line.Fail("a part has no '" + std::string(name) + "'");
		}
		// Both lists grow together: Play uses one index for the part and its name.
		m_Score.parts.push_back(part);
		m_PartNames.emplace_back(line.Word(0));
	}

	void ReadChords(const WordLine &line)
	{
		// Without a length a chord fills one bar; one that is given holds for those after it. "D:2
		// A Bm:4" begin at beats 0, 2 and 4, and the section grows by 8 beats.
		float length = m_Meter;
		for(std::string_view word : line.words) {
			if(word == "|")
				continue;
			Chord chord;
			size_t colon = word.find(':');
			if(colon != word.npos)
				length = line.Number(word.substr(colon + 1));
			if(!ReadChord(word.substr(0, colon), chord))
				line.Fail("'" + std::string(word) + "' is not a chord");
			chord.beat = m_Current->beats;
			chord.length = length;
			m_Current->beats += length;
			m_Current->chords.push_back(chord);
		}
	}

	void ReadNotes(const WordLine &line)
	{
		if(std::find(m_PartNames.begin(), m_PartNames.end(), line.kind) == m_PartNames.end())
			line.Fail("there is no part '" + std::string(line.kind) + "'");
		// Patterns follow the chords and a melody is measured against their beats, so both need
		// them first.
		if(m_Current->chords.empty())
			line.Fail("the section has no chords yet");
		std::string part(line.kind);
		float level = m_Levels.contains(part) ? m_Levels[part] : 0.63f;
		LineReader reader(line, *m_Current, m_Meter, level);
		std::vector<ScoreNote> notes = reader.Read();
		std::vector<ScoreNote> &known = m_Current->notes[part];
		// Lines of one part are laid over each other, not one after the other.
		known.insert(known.end(), notes.begin(), notes.end());
		m_Levels[part] = reader.LastLevel();
	}

	void Play(const WordLine &line)
	{
		for(std::string_view name : line.words) {
			auto section = m_Sections.find(name);
			if(section == m_Sections.end())
				line.Fail("there is no section '" + std::string(name) + "'");
			m_Starts.emplace_back(name, m_Score.beats);
			// A section may be played again, so its notes are copied and only the copies moved.
			// With A of 8 and B of 4 beats, "play A B A" puts them at 0, 8 and 12.
			for(size_t i = 0; i < m_PartNames.size(); i++)
				for(ScoreNote note : section->second.notes[m_PartNames[i]]) {
					note.beat += m_Score.beats;
					m_Score.parts[i].notes.push_back(note);
				}
			m_Score.beats += section->second.beats;
		}
	}

	float Start(const WordLine &line, std::string_view section)
	{
		// The first time a section is played counts, and only what was played further up is found.
		for(auto &[name, beat] : m_Starts)
			if(name == section)
				return beat;
		line.Fail("'" + std::string(section) + "' is not played");
	}

	const Orchestra &m_Orchestra;
	Score m_Score;
	float m_Meter = 4;
	std::vector<std::string> m_PartNames;
	std::map<std::string, Section, std::less<>> m_Sections;
	std::map<std::string, float, std::less<>> m_Levels;
	Section *m_Current = nullptr;
	// The names are views of the words in the lines, so lines and text must live until Read is
	// done.
	std::vector<std::pair<std::string_view, float>> m_Starts;
};

} // namespace

Score ReadScore(std::string_view text, const std::string &file, const Orchestra &orchestra)
{
	std::vector<WordLine> lines = ReadWordLines(text, file);
	return ScoreReader(orchestra).Read(lines);
}

} // namespace engine
