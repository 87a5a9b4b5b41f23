// The fall of an aircraft that has been shot down (content/effects/plane_fall.xml).
#include "battle/control/manager_game.h"
#include "battle/effects/effect_control_audio.h"
#include "battle/effects/effect_control_global.h"
#include "battle/effects/particle_group.h"
#include "battle/units/battle_space.h"
#include "engine/effects/particles.h"

// The particles of "Col_Ships" and "Col_Water" are a falling aircraft: it is heard where it comes down.
class ParticleCol_Kill : public Component {
public:
	void OnParticleCollision(Object &other) override
	{
		const Handle<Manager_Game> &game = Manager_Game::Instance();
		const char *sound = GetName() == "Col_Ships"   ? "FX_Plane_Fall_Ship_0"
		                    : GetName() == "Col_Water" ? "FX_Plane_Fall_Water_0"
		                                               : "";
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

	void OnFirstRun() override { m_All = ParticleGroup(&GetObject()); }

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
