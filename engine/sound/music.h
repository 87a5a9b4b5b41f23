#pragma once
// Plays a score without end, some samples at a time. Nothing is stored but the instruments'
// recordings, so that a piece costs no memory to speak of and loops while its last notes ring.

#include <cstdint>
#include <memory>

#include "engine/sound/score.h"

namespace engine {

class MusicPlayer {
public:
	explicit MusicPlayer(const Score &score, double seconds = 0); // from a moment of it on
	~MusicPlayer();

	// The next samples, left and right in turn.
	void Read(float *stereo, int frames);
	// Once through and then silence, or again and again.
	void SetLoop(bool loop);

private:
	struct State;
	std::unique_ptr<State> m_State;
};

} // namespace engine
