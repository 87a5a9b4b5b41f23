/*
 * Hands each command on to all the systems found at construction. Questions about the group are
 * answered by the first system alone, and an empty group does nothing and counts as not playing.
 */
#include "battle/effects/particle_group.h"

#include "engine/effects/particles.h"

ParticleGroup::ParticleGroup(const Object *root)
{
	if(root)
		m_Systems = root->GetAllBelow<ParticleSystem>(true);
}

void ParticleGroup::Start()
{
	Stop();
	Clear();
	Play();
}

void ParticleGroup::Play()
{
	for(const Handle<ParticleSystem> &system : m_Systems)
		system->Play(false);
}

void ParticleGroup::Stop()
{
	for(const Handle<ParticleSystem> &system : m_Systems)
		system->Stop(false);
}

void ParticleGroup::Clear()
{
	for(const Handle<ParticleSystem> &system : m_Systems)
		system->Clear(false);
}

void ParticleGroup::SetPlaying(bool playing)
{
	// Without this check a call in every frame would clear the effect and begin it again each
	// time.
	if(playing == IsPlaying())
		return;
	if(playing)
		Start();
	else
		Stop();
}

void ParticleGroup::Burst()
{
	for(const Handle<ParticleSystem> &system : m_Systems) {
		if(!system->IsActive())
			continue;
		const ParticleBurst burst = system->bursts.empty() ? ParticleBurst() : system->bursts[0];
		// A count of 5 with more at 10 draws between them; if more is not above count, exactly
		// count are emitted.
		system->Emit(burst.more > burst.count ? EffectRandom().Range(burst.count, burst.more) : burst.count);
	}
}

bool ParticleGroup::IsPlaying() const { return !m_Systems.empty() && m_Systems[0]->IsPlaying(); }

float ParticleGroup::Duration() const { return m_Systems.empty() ? 0 : m_Systems[0]->duration; }
