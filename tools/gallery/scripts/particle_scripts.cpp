// Scripts that sit beside a particle system or a line. Only cards name them.
#include "battle/units/battle_space.h"
#include "engine/draw/camera.h"
#include "engine/effects/particles.h"
#include "engine/effects/ribbon.h"

// Flickers on and off, and jumps about the sea far and wide: distant lightning, or somebody else's battle.
class ParticlePlayAndStop : public Component {
public:
	void OnFirstRun() override
	{
		ps = Get<ParticleSystem>();
		ps->Stop();
	}

	void OnStep() override
	{
		constexpr float kReach = 10000;
		if(IsDue(timer2))
			GetObject().SetPosition({EffectRandom().Range(-kReach, kReach), 0, EffectRandom().Range(-kReach, kReach)});
		if(!IsDue(timer))
			return;
		chk = !chk;
		if(chk)
			ps->Play();
		else
			ps->Stop();
	}

private:
	static bool IsDue(float &left)
	{
		left -= FrameTime();
		if(left >= 0)
			return false;
		left = EffectRandom().Range(1.f, 2.f);
		return true;
	}

	Handle<ParticleSystem> ps;
	bool chk = false; // it plays
	float timer = 2, timer2 = 2;
};
COMPONENT(ParticlePlayAndStop)

// The bending of a blast's ring fades over two thirds of the ring's life. Once: it does not come back.
class ShockWave : public Component {
public:
	void OnFirstRun() override
	{
		shockwave = Get<ParticleSystem>();
		distortionPower = shockwave->GetMaterial()->GetNumber("_Distort");
		offset = distortionPower / shockwave->lifetime.y;
	}

	void OnStep() override
	{
		if(!shockwave->IsPlaying() || distortionPower <= 0)
			return;
		distortionPower -= FrameTime() * offset * 1.5f;
		shockwave->GetMaterial()->SetNumber("_Distort", distortionPower);
	}

private:
	Handle<ParticleSystem> shockwave;
	float distortionPower = 0, offset = 0;
};
COMPONENT(ShockWave)

// A line that only a camera high above sees, and faintly.
class LineDissolver : public Component {
public:
	void OnFirstRun() override
	{
		lineRenderer = Get<LineRenderer>();
		cam = Camera::Main();
	}

	void OnStep() override
	{
		if(cam)
			lineRenderer->startColor = lineRenderer->endColor =
			        Color().WithAlpha(0.25f * InverseLerp(200, 400, cam->GetObject().GetPosition().y));
	}

private:
	Handle<LineRenderer> lineRenderer;
	Handle<Camera> cam;
};
COMPONENT(LineDissolver)
