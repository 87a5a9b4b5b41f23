/*
 * Keeps what a source plays and how, while the stage turns that into sound. Playing enters the
 * source on the SoundStage, which as a friend moves the positions, assigns the voices and lets the
 * source leave when nothing is left to play. Voice numbers belong to the device, so they are given
 * up through Silence.
 */
#include "engine/sound/source.h"

#include "engine/sound/stage.h"

namespace engine {

SoundSource::SoundSource(const SoundSource &other) : Component(other), clip(other.clip)
{
	TakeSettings(other);
	playOnStart = other.playOnStart;
	loop = other.loop;
	m_Main.clip = other.m_Main.clip;
}

SoundSource::~SoundSource() = default;

// Leaves out loop, playOnStart and the clip, which the copy constructor takes itself.
void SoundSource::TakeSettings(const SoundSource &other)
{
	group = other.group;
	volume = other.volume;
	pitch = other.pitch;
	mute = other.mute;
	priority = other.priority;
	blend = other.blend;
	pan = other.pan;
	doppler = other.doppler;
	fading = other.fading;
	near = other.near;
	far = other.far;
	falloff = other.falloff;
}

void SoundSource::OnEnabled()
{
	if(playOnStart)
		Play();
}

void SoundSource::OnDisabled()
{
	Stop();
	// The stage holds bare pointers, so a source has to leave it before it goes.
	SoundStage::Get().Leave(*this);
}

void SoundSource::OnCreated() { FindOwnClip(); }

void SoundSource::FindOwnClip()
{
	if(!m_Main.clip && !clip.empty())
		m_Main.clip = FindClip(clip);
}

void SoundSource::SetClip(Ref<SoundClip> next)
{
	// With the path still there, FindOwnClip would bring its clip back after a null one was set.
	clip.clear();
	if(next == m_Main.clip)
		return;
	SoundStage::Get().Silence(m_Main.voice);
	m_Playing = false;
	m_Main = {std::move(next)};
}

void SoundSource::PlayDelayed(float seconds)
{
	FindOwnClip(); // a parent may play it while it is created itself, before its children are
	SoundStage::Get().Silence(m_Main.voice);
	m_Playing = false;
	// A delay is a position below 0: one of 2 seconds starts at -2.
	m_Main.position = -std::max(seconds, 0.f);
	if(!m_Main.clip || !IsActive())
		return;
	m_Playing = true;
	SoundStage::Get().Enter(*this);
}

void SoundSource::PlayOneShot(const Ref<SoundClip> &shot, float shotVolume)
{
	if(!shot || !IsActive())
		return;
	m_OneShots.push_back({shot, 0, shotVolume});
	SoundStage::Get().Enter(*this);
}

void SoundSource::Stop()
{
	SoundStage::Get().Silence(m_Main.voice);
	for(Sounding &shot : m_OneShots)
		SoundStage::Get().Silence(shot.voice);
	m_OneShots.clear();
	m_Main.position = 0;
	m_Playing = false;
}

// --- The ears.

void SoundListener::OnEnabled() { SoundStage::Get().listeners.push_back(this); }
void SoundListener::OnDisabled() { std::erase(SoundStage::Get().listeners, this); }

Handle<SoundListener> SoundListener::Current()
{
	const std::vector<SoundListener *> &listeners = SoundStage::Get().listeners;
	return listeners.empty() ? nullptr : listeners.back();
}

} // namespace engine

using namespace engine;
RECORD_ENUM(Fading, Natural, Linear, Curve)
COMPONENT(SoundSource, clip, group, volume, pitch, loop, mute, playOnStart, priority, blend, pan, doppler, fading, near, far,
          falloff)
COMPONENT(SoundListener)
