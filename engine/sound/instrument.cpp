/*
 * Reads the descriptions of instruments and makes recordings of their tones. The Orchestra
 * constructor turns each line of text into a spec; Record rounds a pitch to its zone and hands the
 * spec to the recorder for its kind, which fills in the samples, their length and whether they
 * loop. Finished zones are shared through a table of weak pointers that all threads use. Specs are
 * known by their address there, so an Orchestra must outlive the use of its instruments.
 */
#include "engine/sound/instrument.h"

#include <algorithm>
#include <map>
#include <mutex>

#include "engine/sound/dsp.h"
#include "engine/sound/words.h"

namespace engine {
namespace {

constexpr int kZoneStep = 3;               // semitones from one recording to the next
constexpr size_t kSectionLength = 1 << 17; // three seconds before a section's tone comes around
constexpr size_t kOverhang = 4;            // samples repeated for the interpolation
constexpr float kLevel = 0.12f;            // of every recording, on average

float FrequencyOf(int pitch) { return 440 * std::pow(2.f, float(pitch - 69) / 12); }

// How much of a frequency gets through. At top itself half is left, at twice top a seventeenth. A
// formant gives its full decibels at its centre and about 0.37 of them one width away, so 300:5:80
// adds 5 dB at 300 Hz and 1.8 dB at 380.
float Weight(const InstrumentSpec &spec, float frequency)
{
	float weight = 1 / (1 + std::pow(frequency / spec.top, 4.f));
	for(const Formant &formant : spec.formants) {
		float distance = (frequency - formant.frequency) / formant.width;
		weight *= dsp::Gain(formant.decibels * std::exp(-distance * distance));
	}
	return weight;
}

// Brings the root mean square of the first count samples to kLevel, but scales them all, so that
// the overhang still fits. The tiny starting energy keeps silence from dividing by zero.
void Normalise(std::vector<float> &samples, size_t count)
{
	double energy = 1e-12;
	for(size_t i = 0; i < count; i++)
		energy += double(samples[i]) * samples[i];
	float factor = kLevel / float(std::sqrt(energy / double(count)));
	for(float &sample : samples)
		sample *= factor;
}

// The spectrum is painted, each partial as a small hill, and turned into sound with phases
// at random: a choir of strings that never repeats within its three seconds and loops without a seam.
void RecordSection(InstrumentZone &zone, const InstrumentSpec &spec)
{
	// Seeded by the pitch: a zone made again gets the same phases.
	dsp::Random random(unsigned(zone.pitch) * 77 + 5);
	std::vector<float> strength(kSectionLength / 2);
	const float binWidth = float(dsp::kRate) / kSectionLength, root = FrequencyOf(zone.pitch);
	for(int n = 1; root * float(n) < dsp::kRate * 0.45f && n < 90; n++) {
		float frequency = root * float(n);
		float amplitude = std::pow(float(n), -spec.tilt) * Weight(spec, frequency) * (n % 2 ? 1 : spec.even);
		// Width of the hill in bins of about 0.34 Hz. At 440 Hz, 20 cents are 5.1 Hz, or 15 bins.
		// Higher partials spread a little less than in proportion, and 0.35 Hz is the least, so
		// that a hill does not fall between two bins.
		float spread =
		        std::max(0.35f, frequency * (std::pow(2.f, spec.cents / 1200) - 1) * std::pow(float(n), -0.15f)) / binWidth;
		float center = frequency / binWidth;
		// At three widths the hill is down to e to the -9, too little to be worth painting.
		int reach = int(spread * 3) + 1;
		for(int bin = std::max(1, int(center) - reach); bin <= int(center) + reach && bin < int(strength.size()); bin++) {
			float distance = (float(bin) - center) / spread;
			// Dividing by the root of the width keeps a partial's energy the same however widely
			// it is spread.
			strength[size_t(bin)] += amplitude / std::sqrt(spread) * std::exp(-distance * distance);
		}
	}
	if(spec.breath > 0)
		for(size_t bin = size_t(root * 0.8f / binWidth); bin < strength.size(); bin++)
			strength[bin] += spec.breath * 0.02f * Weight(spec, float(bin) * binWidth) / (1 + float(bin) * binWidth / 2500);

	std::vector<std::complex<float>> spectrum(strength.size());
	// Bin 0 stays empty, so the recording has no constant offset.
	for(size_t bin = 1; bin < strength.size(); bin++)
		if(strength[bin] > 0)
			spectrum[bin] = std::polar(strength[bin], random.Unit() * 2 * dsp::kPi);
	zone.loops = true;
	zone.length = kSectionLength;
	zone.samples = dsp::FromSpectrum(spectrum);
	// Every bin turns a whole number of times within the length, so sample kSectionLength would
	// equal sample 0. Repeating the first few lets interpolation read across the seam.
	zone.samples.resize(zone.samples.size() + kOverhang);
	std::copy_n(zone.samples.begin(), kOverhang, zone.samples.end() - kOverhang);
	Normalise(zone.samples, kSectionLength);
}

// Dying tones, eight at a time: the processor turns them all in one step.
class Ringing {
public:
	// Each tone is a point on a circle, turned by a fixed angle per sample and drawn in a little
	// by the fading, so that no sine is worked out while rendering. Places left over in the last
	// group stay zero and add nothing.
	void Add(float frequency, float amplitude, float seconds, float phase)
	{
		if(m_Count % kTogether == 0)
			m_Groups.emplace_back();
		Group &group = m_Groups.back();
		size_t i = m_Count++ % kTogether;
		float turn = 2 * dsp::kPi * frequency / dsp::kRate, fading = dsp::Fading(seconds);
		group.sine[i] = amplitude * std::sin(phase), group.cosine[i] = amplitude * std::cos(phase);
		group.turnSine[i] = std::sin(turn) * fading, group.turnCosine[i] = std::cos(turn) * fading;
		// After 1.3 times its seconds a tone is down to about a ten-thousandth. The group runs
		// until its longest tone is there.
		group.seconds = std::max(group.seconds, seconds * 1.3f);
	}
	void Render(std::vector<float> &samples)
	{
		for(Group &group : m_Groups)
			group.Render(samples);
	}

private:
	static constexpr size_t kTogether = 8;
	struct Group {
		float sine[kTogether] = {}, cosine[kTogether] = {}, turnSine[kTogether] = {}, turnCosine[kTogether] = {};
		float seconds = 0; // until nothing is left to hear
		// Moves the tones on as it goes: a second call would carry on from where they stand, not
		// start over.
		void Render(std::vector<float> &samples)
		{
			size_t count = std::min(samples.size(), size_t(seconds * dsp::kRate));
			for(size_t at = 0; at < count; at++) {
				float sum = 0;
				for(size_t i = 0; i < kTogether; i++) {
					// Both new values need the old sine, hence the detour through next.
					float next = sine[i] * turnCosine[i] + cosine[i] * turnSine[i];
					cosine[i] = cosine[i] * turnCosine[i] - sine[i] * turnSine[i];
					sine[i] = next;
				}
				for(size_t i = 0; i < kTogether; i++)
					sum += sine[i];
				samples[at] += sum;
			}
		}
	};
	std::vector<Group> m_Groups;
	size_t m_Count = 0;
};

// Adds up ringing partials and the noise of the blow, shapes both ends, then sets the level. The
// steps must stay in this order, as each works on what the one before left in the samples.
void RecordStruck(InstrumentZone &zone, const InstrumentSpec &spec)
{
	dsp::Random random(unsigned(zone.pitch) * 131 + 9);
	float root = FrequencyOf(zone.pitch);
	// Low strings ring longer.
	float decay = spec.decay * std::pow(2.f, float(60 - zone.pitch) / 18);
	// Pitch 42 rings twice as long as 60, and 78 half as long. The recording ends before the tone
	// does; the fall further down hides that.
	float seconds = std::clamp(decay * 0.75f, 0.4f, 6.f);
	std::vector<float> &samples = zone.samples;
	samples.assign(size_t(seconds * dsp::kRate), 0);

	Ringing ringing;
	int count = spec.partials.empty() ? 40 : int(spec.partials.size());
	for(int n = 1; n <= count; n++) {
		// Stiffness pushes high partials up: with .0003 the tenth lies at 10.15 times the root
		// instead of 10.
		float ratio = spec.partials.empty() ? float(n) * std::sqrt(1 + spec.stiff * float(n * n)) : spec.partials[size_t(n - 1)];
		float frequency = root * ratio;
		// The first partial above 18522 Hz ends the loop, so listed ratios must rise, or lower
		// ones after it are lost.
		if(frequency > dsp::kRate * 0.42f)
			break;
		// A hammer at an eighth of the string leaves out every eighth partial.
		float amplitude = std::exp(-float(n - 1) * 4 / spec.bright) / std::pow(float(n), spec.tilt) * Weight(spec, frequency);
		// Of the eighth partial 0.15 remains, against 1.15 of the fourth. Listed partials are no
		// multiples, so this pattern does not apply to them.
		if(spec.partials.empty())
			amplitude *= 0.15f + std::abs(std::sin(float(n) * dsp::kPi / 8));
		// Higher partials die sooner: one at three times the root lasts decay / 1.7.
		float fading = decay / (1 + 0.35f * (ratio - 1));
		// Two strings, a trifle apart: the tone dies quickly at first, and then sings on.
		ringing.Add(frequency, amplitude, fading * 0.45f, random.Unit());
		ringing.Add(frequency * (1 + 0.0004f * random.Around(1, 0.5f)), amplitude * 0.55f, fading, random.Unit());
	}
	ringing.Render(samples);
	if(spec.noise > 0) {
		dsp::Filter low;
		low.Set(std::min(3000.f, root * 4 + 300));
		float loudness = spec.noise, fading = dsp::Fading(0.06f);
		for(float &sample : samples) {
			sample += low.Low(random.Signed()) * loudness;
			loudness *= fading;
		}
	}
	// 63 samples of rise avoid a click at the start, and the last fifth sinks to zero. At 0.4
	// seconds or more, a recording has room for both.
	size_t rise = dsp::kRate / 700, fall = samples.size() / 5;
	for(size_t i = 0; i < rise; i++)
		samples[i] *= float(i) / float(rise);
	for(size_t i = 0; i < fall; i++)
		samples[samples.size() - 1 - i] *= float(i) / float(fall);
	// Measured over the first third of a second only, so that a long quiet tail does not make the
	// blow louder.
	Normalise(samples, std::min(samples.size(), size_t(dsp::kRate / 3)));
	zone.length = samples.size();
	// The overhang is silent here, which fits an end that has faded to zero.
	samples.resize(zone.length + kOverhang);
}

// Needs spec.sound, which the Orchestra constructor demands of each drum. The level stays as
// RenderSound gives it.
void RecordDrum(InstrumentZone &zone, const InstrumentSpec &spec)
{
	zone.samples = RenderSound(*spec.sound);
	zone.length = zone.samples.size();
	zone.samples.resize(zone.length + kOverhang);
}

std::vector<Formant> ReadFormants(const WordLine &line, std::string_view text)
{
	std::vector<Formant> formants;
	for(std::string_view formant : Split(text, ',')) {
		std::vector<std::string_view> parts = Split(formant, ':');
		if(parts.size() != 3)
			line.Fail("a formant is frequency:decibels:width");
		formants.push_back({line.Number(parts[0]), line.Number(parts[1]), line.Number(parts[2])});
	}
	return formants;
}

// A new numeric setting needs a row in this table to be readable from the text.
void SetNumber(InstrumentSpec &spec, const WordLine &line, std::string_view name, std::string_view value)
{
	const std::pair<std::string_view, float *> numbers[] = {
	        {"tilt", &spec.tilt},     {"even", &spec.even},     {"top", &spec.top},         {"cents", &spec.cents},
	        {"breath", &spec.breath}, {"decay", &spec.decay},   {"stiff", &spec.stiff},     {"bright", &spec.bright},
	        {"noise", &spec.noise},   {"attack", &spec.attack}, {"release", &spec.release}, {"vibrato", &spec.vibrato},
	        {"soft", &spec.soft},     {"hard", &spec.hard},     {"gain", &spec.gain},       {"width", &spec.width}};
	for(auto &[known, target] : numbers)
		if(name == known) {
			*target = line.Number(value);
			return;
		}
	line.Fail("an instrument has no '" + std::string(name) + "'");
}

} // namespace

Orchestra::Orchestra(std::string_view text, const std::string &file, const std::vector<SoundRecipe> &drums)
{
	for(const WordLine &line : ReadWordLines(text, file)) {
		// A section unless the line says otherwise, and what the line leaves out keeps the
		// defaults of InstrumentSpec.
		InstrumentSpec spec;
		if(line.kind == "struck")
			spec.kind = InstrumentSpec::Struck;
		else if(line.kind == "drum")
			spec.kind = InstrumentSpec::Drum;
		else if(line.kind != "section")
			line.Fail("'" + std::string(line.kind) + "' is no kind of instrument");
		spec.name = line.Word(0);
		for(auto &[name, value] : line.pairs) {
			if(name == "formants")
				spec.formants = ReadFormants(line, value);
			else if(name == "partials") {
				for(std::string_view partial : Split(value, ','))
					spec.partials.push_back(line.Number(partial));
			} else if(name == "sound") {
				auto drum = std::find_if(drums.begin(), drums.end(),
				                         [v = value](const SoundRecipe &sound) { return sound.name == v; });
				if(drum == drums.end())
					line.Fail("there is no sound '" + std::string(value) + "'");
				// Points into the caller's list, which must outlive the orchestra and keep its
				// elements in place.
				spec.sound = &*drum;
			} else
				SetNumber(spec, line, name, value);
		}
		if(spec.kind == InstrumentSpec::Drum && !spec.sound)
			line.Fail("a drum needs its sound");
		m_Instruments.push_back(std::move(spec));
	}
}

const InstrumentSpec *Orchestra::Find(std::string_view name) const
{
	for(const InstrumentSpec &spec : m_Instruments)
		if(spec.name == name)
			return &spec;
	return nullptr;
}

// Rounds to the nearest multiple of three, so a pitch is at most one semitone off: 61 gives 60, 62
// gives 63. Drums have a single recording for all pitches.
int Orchestra::ZoneOf(const InstrumentSpec &spec, int pitch)
{
	return spec.kind == InstrumentSpec::Drum ? 60 : (pitch + kZoneStep / 2) / kZoneStep * kZoneStep;
}

std::shared_ptr<const InstrumentZone> Orchestra::Record(const InstrumentSpec &spec, int pitch)
{
	struct Known {
		std::mutex busy;
		std::weak_ptr<const InstrumentZone> zone;
	};
	static std::mutex lock;
	static std::map<std::pair<const InstrumentSpec *, int>, Known> known;

	int zonePitch = ZoneOf(spec, pitch);
	std::unique_lock<std::mutex> all(lock);
	// The lock covers only the table. Entries of a map stay where they are when others are added,
	// so the reference holds after unlocking, and different zones can be recorded at once.
	Known &place = known[{&spec, zonePitch}];
	all.unlock();

	// Whoever asks for the same zone meanwhile waits here and then finds it finished.
	std::lock_guard<std::mutex> own(place.busy);
	if(std::shared_ptr<const InstrumentZone> zone = place.zone.lock())
		return zone;
	auto zone = std::make_shared<InstrumentZone>();
	zone->pitch = zonePitch;
	switch(spec.kind) {
	case InstrumentSpec::Section:
		RecordSection(*zone, spec);
		break;
	case InstrumentSpec::Struck:
		RecordStruck(*zone, spec);
		break;
	case InstrumentSpec::Drum:
		RecordDrum(*zone, spec);
	}
	// Only a weak pointer stays behind: the samples go with their last user, and the next call
	// records them anew.
	place.zone = zone;
	return zone;
}

} // namespace engine
