#pragma once
// What a building site sounds like: a bed that swells and ebbs, hammers and a jackhammer now
// and then, and the crackle of welding when sparks hit something.

#include "core/game.h"
#include "lobby/harbour/drifting_volume.h"

namespace engine {
class SoundSource;
}

class NavalBase_Collision : public Component {
public:
	// --- Set in the scene
	Handle<SoundSource> weldingClip01, weldingClip02, weldingClip03, weldingClip04, weldingClip05;
	Handle<SoundSource> constructionClip;
	Handle<SoundSource> hammeringClip01, hammeringClip02, hammeringClip03;
	Handle<SoundSource> jackHammerClip;

	bool isSoundReady = false; // the next spark that hits may crackle; hammers wait for it
	float timer = 0;           // until it is
	float hammerTimer = 0;     // until the next strokes

	void OnFirstRun() override;
	void OnStep() override;
	void OnParticleCollision(Object &particles) override;

private:
	void Hammer();
	DriftingVolume m_Construction;
};
