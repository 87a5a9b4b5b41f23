// Scripts that sit beside a particle system or a line. Only cards name them.
#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/effects/effect_control_global.h"
#include "battle/effects/particle_group.h"
#include "battle/units/battle_space.h"
#include "engine/draw/camera.h"
#include "engine/effects/particles.h"
#include "engine/effects/ribbon.h"

// The particles of "Col_Ships" and "Col_Water" are a falling aircraft: it is heard where it comes down.
class ParticleCol_Kill : public Component {
public:
	void OnParticleCollision(Object &other) override
	{
		const Handle<Manager_Game> &game = Manager_Game::Instance();
		const char *sound = GetName() == "Col_Ships" ? "FX_Plane_Fall_Ship_0" : GetName() == "Col_Water" ? "FX_Plane_Fall_Water_0" : "";
		if(game)
			for(const ParticleCollision &collision : Get<ParticleSystem>()->GetCollisions(other))
				game->m_AudioControl->PlayAudioSE(sound, 1, collision.point);
	}
};
COMPONENT(ParticleCol_Kill)

// An aircraft that has been shot down. Its flames and the two particles that feel for sea and ships
// fly one and the same arc; this carries the wreck and its smoke along, and ends all when one comes down.
class FallingWreck : public Component {
public:
	Handle<ParticleSystem> water, ships;
	Obj wreck;      // with the smoke below it
	Obj body;       // what is seen of the aircraft
	float spin = 0; // degrees a second

	void OnFirstRun() override
	{
		m_All = ParticleGroup(&GetObject());
	}

	void OnLateStep() override
	{
		if(water->Count() > 0 && ships->Count() > 0)
			Fall();
		else if(body->IsActiveSelf())
			ComeDown();
	}

private:
	void Fall()
	{
		m_Roll += spin * FrameTime();
		wreck->SetPose(water->GetPosition(0), LookRotation(water->GetVelocity(0)) * AngleAxis(m_Roll, kForward));
		body->SetActive(true);
	}

	void ComeDown()
	{
		if(const Handle<Manager_Game> &game = Manager_Game::Instance())
			game->m_GlobalEffectControl->UseCrash(wreck->GetPosition(), water->Count() == 0);
		m_All.Stop();
		for(const Handle<ParticleSystem> &flight : {water, ships, Get<ParticleSystem>()})
			flight->Clear(false);
		body->SetActive(false);
	}

	ParticleGroup m_All;
	float m_Roll = 0;
};
COMPONENT(FallingWreck, water, ships, wreck, body, spin)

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
