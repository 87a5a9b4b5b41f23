/*
 * Turns a recipe into finished samples. Each layer is rendered with its own seed and brought to
 * its own peak, then the layers are summed, echoes added, the end faded unless the sound loops,
 * and the whole set to its loudness, which comes last because echoes and fade change it. A loop
 * must join at its ends without a click, so frequencies, seams and echoes are treated differently
 * when recipe.loop is set.
 */
#include <algorithm>

#include "engine/core/math.h"
#include "engine/sound/dsp.h"
#include "engine/sound/recipe.h"

namespace engine {
namespace {

using dsp::kRate;
constexpr float kSilence = 0.0005f;

int Samples(float seconds) { return int(seconds * kRate); }

// Makes one sound's layers, each a little different from the recipe: no two guns are alike.
class LayerRenderer {
public:
	LayerRenderer(const SoundRecipe &recipe, const SoundLayer &layer, unsigned seed)
	    : m_Recipe(recipe), m_Layer(layer), m_Random(seed), m_Length(Samples(recipe.length * recipe.size))
	{
		m_Slow = recipe.size;
		// A body twice as long sounds not quite half as high.
		m_Deep = std::pow(recipe.size, -0.8f) * m_Random.Around(1, 0.04f);
		m_Fade = m_Random.Around(1, 0.1f);
	}

	// Can be called once, since the buffer is moved out. PlayOnce only adds, so each branch first
	// sizes the buffer with zeros.
	std::vector<float> Render()
	{
		if(!m_Recipe.loop) {
			m_Out.resize(size_t(m_Length));
			Play();
		} else if(m_Layer.kind == SoundLayer::Tone && !m_Layer.pitch.Moves()) {
			// Whole waves fit into the loop; the second time around the filters have settled.
			m_Out.resize(size_t(m_Length) * 2);
			Play();
			m_Out.erase(m_Out.begin(), m_Out.begin() + m_Length);
		} else {
			int seam = std::min(m_Length / 2, kRate / 2);
			m_Out.resize(size_t(m_Length + seam));
			Play();
			Close(seam);
		}
		Level();
		return std::move(m_Out);
	}

private:
	// What runs on past the end fades out over the beginning.
	void Close(int seam)
	{
		// At i = 0 the sample is wholly the one that follows the last of the loop, so the jump
		// back is not heard. Squared sine and cosine add up to 1, which keeps the loudness even
		// where two unrelated stretches overlap.
		for(int i = 0; i < seam; i++) {
			float angle = float(i) / float(seam) * dsp::kPi / 2;
			m_Out[size_t(i)] = m_Out[size_t(i)] * std::sin(angle) + m_Out[size_t(m_Length + i)] * std::cos(angle);
		}
		m_Out.resize(size_t(m_Length));
	}

	void Level()
	{
		float peak = 1e-9f;
		for(float sample : m_Out)
			peak = std::max(peak, std::abs(sample));
		for(float &sample : m_Out)
			sample *= m_Layer.gain / peak;
	}

	void Play()
	{
		float start = m_Layer.at;
		for(int i = 0; i < m_Layer.repeat; i++) {
			PlayOnce(Samples(start * m_Slow), i ? m_Random.Around(0.85f, 0.15f) : 1);
			start += m_Random.Around(m_Layer.every, 0.12f);
		}
	}

	// The nearest frequency of which whole waves fit into a loop.
	float Fit(float frequency) const
	{
		// In a loop of 2 seconds 100.3 Hz would make 200.6 waves; 201 are taken, which gives 100.5
		// Hz. At least one wave is kept, so that a very slow movement does not round to a
		// standstill.
		float length = float(m_Length) / kRate;
		return m_Recipe.loop ? std::max(1.f, std::round(frequency * length)) / length : frequency;
	}

	// Adds one strike to m_Out from sample "from" on: source, drive, filters, then envelope.
	// Filters, phase and partials start afresh, so strikes may overlap.
	void PlayOnce(int from, float gain)
	{
		const SoundLayer &layer = m_Layer;
		dsp::Filter low[2], high, band;
		std::vector<Partial> partials = Strike();
		// Both in samples. Attack is a divisor below and so at least 1; hold counts from the start
		// of the strike.
		float attack = std::max(1.f, layer.attack * m_Slow * kRate), hold = attack + layer.hold * m_Slow * kRate;
		float fading = layer.decay > 0 ? dsp::Fading(layer.decay * m_Slow * m_Fade) : 1;
		float envelope = 1, phase = 0, step = 0, burst = 0;
		float burstFading = dsp::Fading(layer.burst), burstChance = layer.density / kRate;
		float wobbleStep = layer.rate > 0 ? Fit(layer.rate / m_Slow) / kRate : 0;
		bool repeats = layer.repeat > 1;

		constexpr int kControl = 32; // filters and pitch move in steps of this many samples
		for(int i = 0; from + i < int(m_Out.size()); i++) {
			if(i % kControl == 0) {
				float seconds = float(i) / kRate / m_Slow;
				if(layer.low.start > 0)
					low[0].Set(layer.low.At(seconds) * m_Deep, layer.q), low[1].Set(layer.low.At(seconds) * m_Deep, 0.6f);
				if(layer.high.start > 0)
					high.Set(layer.high.At(seconds) * m_Deep);
				if(layer.band.start > 0)
					band.Set(layer.band.At(seconds) * m_Deep, layer.q);
				float pitch = layer.pitch.At(seconds) * m_Deep;
				// A moving pitch need not fit whole waves, as Render blends the ends of such a
				// loop over each other.
				step = (layer.pitch.Moves() ? pitch : Fit(pitch)) / kRate;
				if(layer.vibrato > 0)
					step *= 1 + layer.vibrato * std::sin(kFullTurn * Fit(layer.vibratoRate) * float(i) / kRate);
			}

			float sample = 0;
			switch(layer.kind) {
			case SoundLayer::Noise:
				sample = m_Random.Signed();
				break;
			case SoundLayer::Tone:
				sample = Wave(phase, step);
				phase += step;
				phase -= std::floor(phase);
				break;
			case SoundLayer::Ring:
				for(Partial &partial : partials)
					sample += partial.Next();
				break;
			case SoundLayer::Crackle:
				burst *= burstFading;
				if(m_Random.Unit() < burstChance)
					burst += m_Random.Unit() * m_Random.Unit();
				sample = burst * m_Random.Signed();
			}

			if(layer.drive > 0)
				sample = dsp::Saturate(sample * layer.drive);
			if(layer.low.start > 0)
				sample = low[1].Low(low[0].Low(sample));
			if(layer.high.start > 0)
				sample = high.High(sample);
			if(layer.band.start > 0)
				sample = band.Band(sample);

			if(float(i) > hold)
				envelope *= fading;
			float swell = 1 - layer.wobble * (0.5f - 0.5f * std::cos(kFullTurn * wobbleStep * float(i)));
			m_Out[size_t(from + i)] += sample * gain * envelope * swell * std::min(1.f, float(i) / attack);
			if(envelope < kSilence && (repeats || layer.decay > 0))
				break;
		}
	}

	float Wave(float phase, float step) const
	{
		switch(m_Layer.wave) {
		case SoundLayer::Saw:
			return 2 * phase - 1 - Smooth(phase, step);
		case SoundLayer::Square: {
			float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
			return (phase < 0.5f ? 1.f : -1.f) + Smooth(phase, step) - Smooth(half, step);
		}
		default:
			return std::sin(kFullTurn * phase);
		}
	}
	// Rounds the jump of a wave, which would ring with tones of its own.
	static float Smooth(float phase, float step)
	{
		// Only samples within one step of the jump are changed, the scheme known as PolyBLEP. With
		// step 0.1 and phase 0.05, t is 0.5 and the result -0.25, so a saw gives -0.65 instead of
		// -0.9.
		if(phase < step) {
			float t = phase / step;
			return t + t - t * t - 1;
		}
		if(phase > 1 - step) {
			float t = (phase - 1) / step;
			return t * t + t + t + 1;
		}
		return 0;
	}

	// A dying tone, turned on from sample to sample.
	struct Partial {
		float sine, cosine, turnSine, turnCosine;
		float Next()
		{
			// Turning a vector by a fixed angle spares a sine per sample. The new sine is kept
			// aside because the cosine still needs the old one.
			float next = sine * turnCosine + cosine * turnSine;
			cosine = cosine * turnCosine - sine * turnSine;
			return sine = next;
		}
	};
	std::vector<Partial> Strike()
	{
		std::vector<Partial> partials;
		float amplitude = 1;
		for(float frequency : m_Layer.partials) {
			float relative = frequency / m_Layer.partials[0];
			// Higher partials die sooner: one at twice the first frequency in about 0.62 of the
			// time.
			float fading = dsp::Fading(m_Layer.decay * m_Slow / std::pow(relative, 0.7f));
			float turn = kFullTurn * frequency * m_Deep / kRate;
			partials.push_back({0, amplitude, std::sin(turn) * fading, std::cos(turn) * fading});
			amplitude *= m_Random.Around(0.75f, 0.15f);
		}
		return partials;
	}

	const SoundRecipe &m_Recipe;
	const SoundLayer &m_Layer;
	dsp::Random m_Random;
	int m_Length;
	float m_Slow, m_Deep, m_Fade;
	std::vector<float> m_Out;
};

// Spreads a sound over a tenth of a second, as many faces of a shore return it.
class Smear {
public:
	// Four all-pass filters in a row: they leave the strength of each frequency as it is and only
	// spread it in time. The delays add up to 0.131 seconds.
	float operator()(float sample)
	{
		for(Line &line : m_Lines) {
			float &held = line.memory[line.place];
			float out = held - 0.65f * sample;
			held = sample + 0.65f * out;
			sample = out;
			line.place = (line.place + 1) % line.memory.size();
		}
		return sample;
	}

private:
	struct Line {
		explicit Line(float seconds) : memory(size_t(Samples(seconds))) {}
		std::vector<float> memory;
		size_t place = 0;
	};
	Line m_Lines[4] = {Line(0.0131f), Line(0.0223f), Line(0.0371f), Line(0.0587f)};
};

void AddEchoes(std::vector<float> &sound, const SoundRecipe &recipe)
{
	std::vector<float> dry = sound;
	for(const SoundEcho &echo : recipe.echoes) {
		dsp::Filter low;
		low.Set(echo.low);
		Smear smear;
		size_t delay = size_t(Samples(echo.delay * recipe.size));
		// In a loop an echo that runs past the end comes back at the beginning; otherwise it is
		// cut there, and a delay longer than the sound leaves nothing to add.
		size_t count = recipe.loop ? sound.size() : sound.size() - std::min(delay, sound.size());
		for(size_t i = 0; i < count; i++)
			sound[(i + delay) % sound.size()] += smear(low.Low(dry[i])) * echo.gain;
	}
}

void FadeEnd(std::vector<float> &sound)
{
	// One second of sound fades over its last 0.2 seconds, longer ones over a third of a second at
	// most.
	size_t count = std::min(sound.size() / 5, size_t(kRate / 3));
	for(size_t i = 0; i < count; i++)
		sound[sound.size() - 1 - i] *= float(i) / float(count);
}

// How loud the loudest fifth of a second is to the ear, which hears little of the lowest tones.
float LoudnessOf(const std::vector<float> &sound)
{
	dsp::Filter high;
	high.Set(110);
	size_t window = std::min(sound.size(), size_t(kRate / 5));
	std::vector<float> energy(sound.size());
	float sum = 0, most = 1e-12f;
	for(size_t i = 0; i < sound.size(); i++) {
		float heard = high.High(sound[i]);
		energy[i] = heard * heard;
		sum += energy[i];
		if(i >= window)
			sum -= energy[i - window];
		most = std::max(most, sum);
	}
	// The divisor is a full fifth of a second even for shorter sounds, so one of half that length
	// measures 3 dB lower.
	return 10 * std::log10(most * 5 / kRate);
}

// Brings a sound to its loudness. Peaks that don't fit are bent round.
void SetLoudness(std::vector<float> &sound, float decibels)
{
	std::vector<float> raw = sound;
	float gain = dsp::Gain(decibels - LoudnessOf(raw));
	// Bending the peaks takes loudness away, so the gain is measured and corrected again, each
	// time from the raw samples so that bends do not pile up. A step up is at most fourfold, which
	// bounds the gain where a bent sound hardly gets louder.
	for(int attempt = 0; attempt < 4; attempt++) {
		for(size_t i = 0; i < sound.size(); i++)
			sound[i] = dsp::Saturate(raw[i] * gain);
		gain *= std::min(dsp::Gain(decibels - LoudnessOf(sound)), 4.f);
	}
}

} // namespace

std::vector<float> RenderSound(const SoundRecipe &recipe)
{
	std::vector<float> sound(size_t(Samples(recipe.length * recipe.size)));
	unsigned seed = recipe.seed;
	for(const SoundLayer &layer : recipe.layers) {
		// Render returns as many samples as the sum holds, because both lengths come from the same
		// product.
		std::vector<float> part = LayerRenderer(recipe, layer, seed++).Render();
		for(size_t i = 0; i < sound.size(); i++)
			sound[i] += part[i];
	}
	AddEchoes(sound, recipe);
	if(!recipe.loop)
		FadeEnd(sound);
	SetLoudness(sound, recipe.loudness);
	return sound;
}

} // namespace engine
