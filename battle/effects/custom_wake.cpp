/*
 * OnFirstRun records the trail's and the spray's own values as full strength, and OnStep scales
 * from these, not from the current ones, so the fade does not compound from frame to frame.
 */
#include "battle/effects/custom_wake.h"

#include "battle/units/battle_space.h"
#include "engine/effects/particles.h"
#include "engine/effects/ribbon.h"

COMPONENT(CustomWake_v2, wakeOnOffSpeed)

void CustomWake_v2::OnFirstRun()
{
	wakeTrail = Get<TrailRenderer>();
	wakeParticle = Get<ParticleSystem>();
	startWakeWidth = wakeTrail->widthScale;
	startWakeLength = wakeTrail->time;
	emissionCount = wakeParticle->rate;
}

void CustomWake_v2::OnStep()
{
	const float step = FrameTime() * wakeOnOffSpeed;
	// At a speed of 0.25 a whole fade takes four seconds.
	timer = DebuffEnabled ? Lerp(timer, 0.5f, step) : Clamp01(timer + (wakeEnabled ? step : -step));
	wakeTrail->widthScale = timer * startWakeWidth;
	wakeTrail->time = timer * startWakeLength;
	wakeParticle->rate = timer * emissionCount;
	if(timer != 0)
		wakeParticle->Play(false);
	else
		wakeParticle->Stop(false);
}
