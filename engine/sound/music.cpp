#include "engine/sound/music.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <set>
#include <thread>

#include "engine/sound/dsp.h"

namespace engine {
namespace {

constexpr int kHelpers = 3; // threads that record instruments before a piece begins
constexpr int kBlock = 64;  // envelopes and filters move in steps of this many samples

// A concert hall: eight paths of different length between its walls, each heard again by all others.
class Hall {
public:
	explicit Hall(float seconds)
	{
		constexpr float kPaths[8] = {0.0297f, 0.0371f, 0.0411f, 0.0437f, 0.0533f, 0.0613f, 0.0677f, 0.0797f};
		for(size_t i = 0; i < 8; i++) {
			m_Paths[i].memory.resize(size_t(kPaths[i] * dsp::kRate));
			m_Paths[i].gain = std::pow(10.f, -3 * kPaths[i] / seconds);
		}
		// However long it rings, the hall is as loud as what is played into it.
		m_Strength = 0.75f * std::sqrt(1 - m_Paths[3].gain * m_Paths[3].gain);
		m_Before.resize(size_t(0.022f * dsp::kRate) * 2);
	}

	void Add(float left, float right, float &outLeft, float &outRight)
	{
		std::swap(left, m_Before[m_Place]);
		std::swap(right, m_Before[m_Place + 1]);
		m_Place = (m_Place + 2) % m_Before.size();

		std::array<float, 8> heard;
		for(size_t i = 0; i < 8; i++) {
			Path &path = m_Paths[i];
			// Walls and air take the treble first.
			path.dull += 0.42f * (path.memory[path.place] - path.dull);
			heard[i] = path.dull * path.gain;
		}
		outLeft += heard[0] - heard[2] + heard[4] - heard[6];
		outRight += heard[1] - heard[3] + heard[5] - heard[7];
		for(size_t half = 1; half < 8; half *= 2)
			for(size_t i = 0; i < 8; i++)
				if(!(i & half)) {
					float a = heard[i], b = heard[i + half];
					heard[i] = a + b, heard[i + half] = a - b;
				}
		for(size_t i = 0; i < 8; i++) {
			Path &path = m_Paths[i];
			path.memory[path.place] = heard[i] * 0.35355339f + (i % 2 ? right : left) * m_Strength;
			path.place = path.place + 1 == path.memory.size() ? 0 : path.place + 1;
		}
	}

private:
	struct Path {
		std::vector<float> memory;
		size_t place = 0;
		float gain = 0, dull = 0;
	};
	std::array<Path, 8> m_Paths;
	std::vector<float> m_Before; // the way to the first wall
	size_t m_Place = 0;
	float m_Strength;
};

// Four neighbours decide what lies between the middle two.
inline float Between(const float *s, float t)
{
	float slope = 0.5f * (s[2] - s[0]);
	float bend = s[0] - 2.5f * s[1] + 2 * s[2] - 0.5f * s[3];
	float twist = 0.5f * (s[3] - s[0]) + 1.5f * (s[1] - s[2]);
	return ((twist * t + bend) * t + slope) * t + s[1];
}

struct Note {
	std::shared_ptr<const InstrumentZone> zone;
	const InstrumentSpec *spec;
	double place, other; // in the recording, for the left and the right ear
	float step;
	float left, right, room;
	float level = 0, rise, fall; // the envelope, and its steps a block
	int samplesLeft;             // until it is released
	float keep;                  // of the treble, by how hard it is played
	float dullLeft = 0, dullRight = 0;
	float age = 0; // seconds
};

} // namespace

struct MusicPlayer::State {
	explicit State(const Score &score) : score(score), hall(score.echo), next(score.parts.size())
	{
		// Some at a time: there are a hundred of them.
		std::set<std::pair<const InstrumentSpec *, int>> needed;
		for(const ScorePart &part : score.parts)
			for(const ScoreNote &note : part.notes)
				needed.insert({part.instrument, Orchestra::ZoneOf(*part.instrument, note.pitch)});
		std::vector<std::pair<const InstrumentSpec *, int>> list(needed.begin(), needed.end());
		recordings.resize(list.size());
		std::atomic<size_t> taken = 0;
		std::vector<std::jthread> helpers;
		for(int i = 0; i < kHelpers; i++)
			helpers.emplace_back([&] {
				for(size_t next; (next = taken++) < list.size();)
					recordings[next] = Orchestra::Record(*list[next].first, list[next].second);
			});
	}

	const Score &score;
	Hall hall;
	dsp::Random random{7};
	std::vector<std::shared_ptr<const InstrumentZone>> recordings; // kept for the notes to come
	std::vector<size_t> next;                                      // note of each part
	std::vector<Note> notes;
	double beat = 0;
	bool loop = true;
	std::array<float, kBlock * 2> dry{}, wet{};
	int ready = 0; // frames of the block that nobody has taken yet

	void Start(const ScorePart &part, const ScoreNote &written)
	{
		const InstrumentSpec &spec = *part.instrument;
		Note note;
		note.spec = &spec;
		note.zone = Orchestra::Record(spec, written.pitch);
		float off = spec.kind == InstrumentSpec::Drum ? random.Signed() * 0.15f
		                                              : float(written.pitch - note.zone->pitch) + random.Signed() * 0.03f;
		note.step = std::pow(2.f, off / 12);
		note.place = note.other = 1;
		if(note.zone->loops) {
			note.place = double(random.Unit()) * double(note.zone->length);
			note.other = std::fmod(note.place + double(note.zone->length) * 0.43, double(note.zone->length));
		}
		float force = random.Around(written.level, 0.05f);
		float loudness = part.volume * spec.gain * std::pow(force, 1.25f) * score.gain;
		float angle = (std::clamp(part.pan, -1.f, 1.f) + 1) * dsp::kPi / 4;
		note.left = loudness * std::cos(angle) * 1.4142f;
		note.right = loudness * std::sin(angle) * 1.4142f;
		note.room = part.room;
		note.keep = std::clamp(spec.soft + (spec.hard - spec.soft) * force, 0.02f, 1.f);
		// A quick note is begun more quickly.
		float length = score.Seconds(written.length);
		float attack = std::min(spec.attack, 0.03f + length * 0.3f);
		note.rise = kBlock / std::max(attack * dsp::kRate, float(kBlock));
		note.fall = std::exp(-kBlock * 5 / (spec.release * dsp::kRate));
		bool rings = spec.kind == InstrumentSpec::Drum;
		note.samplesLeft = rings ? 1 << 30 : int(length * dsp::kRate);
		notes.push_back(std::move(note));
	}

	void StartDue(double until)
	{
		for(size_t i = 0; i < score.parts.size(); i++) {
			const std::vector<ScoreNote> &written = score.parts[i].notes;
			for(; next[i] < written.size() && written[next[i]].beat < until; next[i]++)
				Start(score.parts[i], written[next[i]]);
		}
	}

	// The notes from a beat on are still to come.
	void Await(double from)
	{
		for(size_t i = 0; i < score.parts.size(); i++) {
			const std::vector<ScoreNote> &written = score.parts[i].notes;
			next[i] = size_t(std::lower_bound(written.begin(), written.end(), from - 0.001,
			                                  [](const ScoreNote &note, double start) { return note.beat < start; }) -
			                 written.begin());
		}
	}

	void Advance()
	{
		double until = beat + double(kBlock) / dsp::kRate * score.tempo / 60;
		StartDue(until);
		if(until >= score.beats && loop) {
			until += score.again - score.beats;
			Await(score.again);
			StartDue(until);
		}
		beat = until;
	}

	// False when the note has died away.
	bool Play(Note &note)
	{
		const InstrumentZone &zone = *note.zone;
		const float *samples = zone.samples.data();
		float from = note.level;
		note.samplesLeft -= kBlock;
		if(note.samplesLeft < 0)
			note.level *= note.fall;
		else
			note.level = std::min(1.f, note.level + note.rise);
		float change = (note.level - from) / kBlock, level = from, step = note.step;
		note.age += float(kBlock) / dsp::kRate;
		if(note.spec->vibrato > 0) {
			// It sets in after a moment, as a player's does.
			float depth = note.spec->vibrato / 1731 * std::clamp((note.age - 0.25f) * 2, 0.f, 1.f);
			step *= 1 + depth * std::sin(note.age * 33);
		}
		// Two moments of a section's tone are as two halves of it: the wider it sits, the less
		// each ear hears of the other one's.
		bool wide = zone.loops && note.spec->width > 0;
		float turn = (1 - note.spec->width) * dsp::kPi / 4, own = std::cos(turn), across = std::sin(turn);
		auto read = [&](double &place) {
			size_t whole = size_t(place);
			float sample = Between(samples + whole, float(place - double(whole)));
			place += step;
			if(zone.loops && place >= double(zone.length))
				place -= double(zone.length);
			return sample;
		};
		for(size_t i = 0; i < kBlock; i++, level += change) {
			if(!zone.loops && note.place + 3 >= double(zone.length))
				return false;
			float left = read(note.place), right = left;
			if(wide) {
				float other = read(note.other);
				left = left * own + other * across;
				right = other * own + right * across;
			}
			note.dullLeft += note.keep * (left - note.dullLeft);
			note.dullRight += note.keep * (right - note.dullRight);
			left = note.dullLeft * level * note.left;
			right = note.dullRight * level * note.right;
			dry[i * 2] += left;
			dry[i * 2 + 1] += right;
			wet[i * 2] += left * note.room;
			wet[i * 2 + 1] += right * note.room;
		}
		return note.samplesLeft >= 0 || note.level > 0.001f;
	}

	void NextBlock()
	{
		Advance();
		dry.fill(0);
		wet.fill(0);
		std::erase_if(notes, [this](Note &note) { return !Play(note); });
		for(size_t i = 0; i < kBlock; i++) {
			float &left = dry[i * 2], &right = dry[i * 2 + 1];
			hall.Add(wet[i * 2], wet[i * 2 + 1], left, right);
			left = Contain(left);
			right = Contain(right);
		}
		ready = kBlock;
	}

	// Straight until it gets loud, then bent so that it never clips.
	static float Contain(float sample)
	{
		constexpr float kStraight = 0.6f;
		float loud = std::abs(sample) - kStraight;
		return loud <= 0 ? sample : std::copysign(kStraight + (1 - kStraight) * dsp::Saturate(loud / (1 - kStraight)), sample);
	}
};

MusicPlayer::MusicPlayer(const Score &score, double seconds) : m_State(std::make_unique<State>(score))
{
	m_State->beat = seconds * score.tempo / 60;
	m_State->Await(m_State->beat);
}
MusicPlayer::~MusicPlayer() = default;

void MusicPlayer::SetLoop(bool loop) { m_State->loop = loop; }

void MusicPlayer::Read(float *stereo, int frames)
{
	while(frames > 0) {
		if(m_State->ready == 0)
			m_State->NextBlock();
		int count = std::min(frames, m_State->ready);
		std::copy_n(&m_State->dry[size_t(kBlock - m_State->ready) * 2], count * 2, stereo);
		m_State->ready -= count;
		stereo += count * 2;
		frames -= count;
	}
}

} // namespace engine
