/*
 * Turns a spectrum into sound samples, and float samples into 16-bit ones. FromSpectrum folds the
 * spectrum into a complex series of half the final length, InverseFourier transforms that in
 * place, and the real and imaginary parts are then read out alternately.
 */
#include "engine/sound/dsp.h"

#include <algorithm>
#include <utility>

namespace engine::dsp {

namespace {

using Complex = std::complex<float>;

// e to the i times angle, for `count` steps around the circle's part.
std::vector<Complex> Turns(size_t count, double circle)
{
	std::vector<Complex> turns(count);
	for(size_t i = 0; i < count; i++) {
		double angle = 2 * std::numbers::pi * double(i) / circle;
		turns[i] = {float(std::cos(angle)), float(std::sin(angle))};
	}
	return turns;
}

// The count must be a power of two. Nothing is divided by it, so the level is left to the caller.
void InverseFourier(std::vector<Complex> &data)
{
	const size_t count = data.size();
	// Each entry goes where its index points when its bits are read backwards: of 8 entries, 1 and
	// 4 change places, and 3 and 6. Swapping only when i is the smaller keeps a pair from being
	// swapped back.
	for(size_t i = 1, mirrored = 0; i < count; i++) {
		size_t bit = count >> 1;
		for(; mirrored & bit; bit >>= 1)
			mirrored ^= bit;
		mirrored ^= bit;
		if(i < mirrored)
			std::swap(data[i], data[mirrored]);
	}
	for(size_t half = 1; half < count; half *= 2) {
		const std::vector<Complex> turns = Turns(half, double(half) * 2);
		for(size_t start = 0; start < count; start += half * 2) {
			for(size_t i = 0; i < half; i++) {
				Complex &a = data[start + i], &b = data[start + i + half];
				float real = b.real() * turns[i].real() - b.imag() * turns[i].imag();
				float imaginary = b.real() * turns[i].imag() + b.imag() * turns[i].real();
				b = {a.real() - real, a.imag() - imaginary};
				a = {a.real() + real, a.imag() + imaginary};
			}
		}
	}
}

} // namespace

// Even and odd samples are worked out together, as the two parts of one complex series.
std::vector<float> FromSpectrum(const std::vector<Complex> &spectrum)
{
	const size_t count = spectrum.size();
	const std::vector<Complex> turns = Turns(count, double(count) * 2);
	std::vector<Complex> both(count);
	for(size_t i = 0; i < count; i++) {
		// Entry 0 has no partner, so the one at half the sample rate counts as zero.
		Complex mirrored = i ? std::conj(spectrum[count - i]) : Complex();
		Complex even = spectrum[i] + mirrored, odd = spectrum[i] - mirrored;
		float real = odd.real() * turns[i].real() - odd.imag() * turns[i].imag();
		float imaginary = odd.real() * turns[i].imag() + odd.imag() * turns[i].real();
		both[i] = {even.real() - imaginary, even.imag() + real};
	}
	InverseFourier(both);
	std::vector<float> samples(count * 2);
	for(size_t i = 0; i < count; i++) {
		samples[i * 2] = both[i].real();
		samples[i * 2 + 1] = both[i].imag();
	}
	return samples;
}

// Louder samples are cut to full scale: 2.0 gives 32767, and -1 gives -32767.
std::vector<int16_t> ToPcm(const std::vector<float> &samples)
{
	std::vector<int16_t> pcm;
	pcm.reserve(samples.size());
	for(float sample : samples)
		pcm.push_back(int16_t(std::lrint(std::clamp(sample, -1.f, 1.f) * 32767)));
	return pcm;
}

} // namespace engine::dsp
