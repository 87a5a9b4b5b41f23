#pragma once
// All sounds of the game behind their clips, and the threads that make them.

#include <condition_variable>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/sound/clip.h"
#include "engine/sound/recipe.h"
#include "engine/sound/score.h"

namespace engine {

// A noise, a signal, a loop: short enough to be made as a whole.
class EffectClip : public SoundClip {
public:
	explicit EffectClip(const SoundRecipe &recipe);
	void Prepare() override;
	void Release() override;

	// Hands the samples over, one channel. Empty while they are being made, unless told to wait.
	std::vector<int16_t> TakeSamples(bool wait);
	const SoundRecipe &Recipe() const { return m_Recipe; }

private:
	void Begin();
	void Make();

	const SoundRecipe &m_Recipe;
	std::mutex m_Lock;
	std::condition_variable m_Made;
	std::vector<int16_t> m_Samples;
	bool m_Making = false;
};

// A piece of music, played from its score.
class MusicClip : public SoundClip {
public:
	explicit MusicClip(const Score &score);
	const Score &GetScore() const { return m_Score; }

private:
	const Score &m_Score;
};

} // namespace engine
