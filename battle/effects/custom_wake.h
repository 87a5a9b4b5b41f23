#pragma once
// A wake that fades in and out: its strength scales the width and length of its trail, and its spray.
#include "core/game.h"

namespace engine {
class ParticleSystem;
class TrailRenderer;
} // namespace engine

class CustomWake_v2 : public Component {
public:
	void OnFirstRun() override;
	void OnStep() override;

	float wakeOnOffSpeed = 0.25f; // a second
	bool wakeEnabled = true;
	bool DebuffEnabled = false; // the strength settles at one half, whether it is enabled or not
	float timer = 0;            // the strength

private:
	Handle<TrailRenderer> wakeTrail;
	Handle<ParticleSystem> wakeParticle;
	float startWakeWidth = 0, startWakeLength = 0, emissionCount = 0;
};
