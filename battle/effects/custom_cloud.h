#pragma once
// A layer of clouds and, under it, the layer of their shadows: two particle systems that share
// their seed. The slanting light moves the shadows aside and draws them out. A camera below a
// layer doesn't see it.

#include "core/game.h"
#include "engine/effects/particles.h"

class CustomCloud_v2 : public Component {
public:
	float cloudVolume = 200; // extent of the field
	float cloudHeight = 80;
	float shadowHeight = 40;
	float cloudSize = 100;
	float cloudAmount = 50; // cover in percent
	float shadowPosAmp = 1; // scales the place of the shadows
	Obj cloudParticle, cloudParticle_Shadow;
	Obj shadowAlt; // a surface on the layer "Cloud" that tells where the light throws the shadows
	Vec3 shadowPlanePos{0};

	Handle<ParticleSystem> cloudPs, cloudPs_Shadow;

	void OnCreated() override;
	void OnFirstRun() override;
	void OnLateStep() override;

private:
	struct Layer {
		Handle<ParticleSystem> particles;
		float height = 0;
		Color look; // from high above
	};
	void Tidy(); // settings into their ranges
	void SetUp(ParticleSystem &layer, unsigned seed, Vec3 place, Vec3 scale) const;
	Routine PlaceShadows();

	Handle<Camera> m_Camera;
	Obj m_Light;
	std::vector<Layer> m_Layers;
};
