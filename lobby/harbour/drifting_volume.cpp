/*
 * Moves a sound's volume towards a drawn target, and draws a new target, speed and duration
 * whenever the time is up.
 */
#include "lobby/harbour/drifting_volume.h"

#include "engine/sound/source.h"

void DriftingVolume::Begin(float from, Range target, Range seconds)
{
	m_From = volume = from;
	m_Target = EffectRandom().Range(target.least, target.most);
	m_Speed = EffectRandom().Range(0.05f, 0.1f);
	m_Seconds = seconds;
	m_Left = EffectRandom().Range(seconds.least, seconds.most);
	m_Progress = 0;
}

void DriftingVolume::Play(SoundSource &source, Range target)
{
	if(!source.IsPlaying()) {
		source.Play();
		return;
	}
	float passed = World::Get().Clock.Delta();
	// Sets out from the volume just reached, so a new target causes no jump.
	if(m_Left < 0)
		Begin(volume, target, m_Seconds);
	else {
		m_Progress += passed * m_Speed;
		m_Left -= passed;
	}
	volume = source.volume = Lerp(m_From, m_Target, m_Progress);
}
