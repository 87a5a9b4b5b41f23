#pragma once
// The volume of a sound that is always there: on its way to a new value, slowly enough never
// to arrive.

#include "core/game.h"

namespace engine {
class SoundSource;
}

class DriftingVolume {
public:
	struct Range {
		float least, most;
	};
	void Begin(float from, Range target, Range seconds);
	// Starts the sound, or moves its volume on; where it turns next lies in that range.
	void Play(SoundSource &source, Range target);

	float volume = 0;

private:
	float m_From = 0, m_Target = 0, m_Speed = 0, m_Left = 0, m_Progress = 0;
	Range m_Seconds{5, 10};
};
