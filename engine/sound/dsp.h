#pragma once
// Small pieces that sounds are made of. All work on single samples at one rate.

#include <cmath>
#include <complex>
#include <cstdint>
#include <numbers>
#include <vector>

namespace engine::dsp {

constexpr int kRate = 44100; // samples a second
constexpr float kPi = std::numbers::pi_v<float>;

// Noise that is the same on every machine and in every run.
class Random {
public:
	explicit Random(uint32_t seed) : m_State(seed * 2654435761u + 1) {}
	float Signed() { return float(int32_t(Next())) * (1.f / 2147483648.f); } // -1..1
	float Unit() { return float(Next() >> 8) * (1.f / 16777216.f); }         // 0..1
	float Around(float value, float spread) { return value * (1 + spread * Signed()); }

private:
	uint32_t Next()
	{
		m_State ^= m_State << 13;
		m_State ^= m_State >> 17;
		return m_State ^= m_State << 5;
	}
	uint32_t m_State;
};

// A filter of two poles that may be swept while it runs.
class Filter {
public:
	void Set(float frequency, float resonance = 0.7f)
	{
		float g = std::tan(kPi * std::fmin(std::fmax(frequency, 10.f), kRate * 0.45f) / kRate);
		m_Damping = 1 / resonance;
		m_A1 = 1 / (1 + g * (g + m_Damping));
		m_A2 = g * m_A1;
		m_A3 = g * m_A2;
	}
	float Low(float in)
	{
		Step(in);
		return m_Low;
	}
	float High(float in)
	{
		Step(in);
		return in - m_Damping * m_Band - m_Low;
	}
	// 1 at its frequency, whatever the resonance.
	float Band(float in)
	{
		Step(in);
		return m_Damping * m_Band;
	}

private:
	void Step(float in)
	{
		float rest = in - m_Memory2;
		m_Band = m_A1 * m_Memory1 + m_A2 * rest;
		m_Low = m_Memory2 + m_A2 * m_Memory1 + m_A3 * rest;
		m_Memory1 = 2 * m_Band - m_Memory1;
		m_Memory2 = 2 * m_Low - m_Memory2;
	}
	float m_Damping = 1, m_A1 = 0, m_A2 = 0, m_A3 = 0;
	float m_Memory1 = 0, m_Memory2 = 0, m_Band = 0, m_Low = 0;
};

// A falling factor: a thousandth is left after that many seconds.
inline float Fading(float seconds) { return seconds > 0 ? std::exp(-6.9078f / (seconds * kRate)) : 0; }
inline float Gain(float decibels) { return decibels <= -80 ? 0 : std::pow(10.f, decibels * 0.05f); }
// Bends loud parts round, as a burst does in the ear.
inline float Saturate(float x) { return x / std::sqrt(1 + x * x); }

// The samples that a spectrum stands for: twice as many as it has entries, a power of two.
std::vector<float> FromSpectrum(const std::vector<std::complex<float>> &spectrum);

std::vector<int16_t> ToPcm(const std::vector<float> &samples);

} // namespace engine::dsp
