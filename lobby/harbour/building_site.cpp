/*
 * Plays the sounds of a building site from its steps and from particle hits. OnStep keeps the bed
 * drifting and, while isSoundReady is false, counts down to the next crackle and lets Hammer run
 * its own timer. Once the flag is set, both countdowns rest until OnParticleCollision starts a
 * welding sound and clears it. Without sparks, therefore, the hammers stay silent too.
 */
#include "lobby/harbour/building_site.h"

#include "engine/sound/source.h"

COMPONENT(NavalBase_Collision, weldingClip01, weldingClip02, weldingClip03, weldingClip04, weldingClip05, constructionClip,
          hammeringClip01, hammeringClip02, hammeringClip03, jackHammerClip)

namespace {

constexpr DriftingVolume::Range kBed{0.1f, 0.4f};

// False while the last stroke still sounds.
bool Strike(const Handle<SoundSource> &source, Vec2 volume, Vec2 pitch, float delay = 0)
{
	if(source->IsPlaying())
		return false;
	source->volume = EffectRandom().Range(volume.x, volume.y);
	source->pitch = EffectRandom().Range(pitch.x, pitch.y);
	source->PlayDelayed(delay);
	return true;
}

} // namespace

void NavalBase_Collision::OnFirstRun()
{
	timer = EffectRandom().Range(0.5f, 1.f);
	hammerTimer = EffectRandom().Range(8.f, 16.f);
	m_Construction.Begin(0, kBed, {3, 6});
}

void NavalBase_Collision::OnStep()
{
	m_Construction.Play(*constructionClip, kBed);
	if(isSoundReady)
		return;
	timer -= World::Get().Clock.Delta();
	Hammer();
	if(timer < 0) {
		isSoundReady = true;
		timer = EffectRandom().Range(2.f, 4.f);
	}
}

void NavalBase_Collision::Hammer()
{
	if(hammerTimer >= 0) {
		hammerTimer -= World::Get().Clock.Delta();
		return;
	}
	hammerTimer = EffectRandom().Range(8.f, 16.f);
	if(EffectRandom().Range(0, 4) == 0) {
		Strike(jackHammerClip, {0.2f, 0.4f}, {0.8f, 1.1f});
		return;
	}
	// One stroke, two or three: another hammer for each.
	constexpr Vec2 kPitch{0.9f, 1};
	// 0 gives one stroke, odd numbers two, other even numbers three. Each further stroke replaces
	// hammerTimer with a longer pause.
	int pattern = EffectRandom().Range(0, 5);
	float apart = EffectRandom().Range(0.5f, 2.f);
	Strike(hammeringClip01, {0.1f, pattern == 0 ? 0.3f : 0.2f}, kPitch);
	if(pattern == 0) {
		hammerTimer = EffectRandom().Range(4.f, 8.f);
		return;
	}
	// The strokes are started together and spaced by delay: with 1 second apart the second comes
	// after 0.75 to 1, the third after 1.5 to 2.
	Strike(hammeringClip02, {0.1f, 0.2f}, kPitch, apart * EffectRandom().Range(0.75f, 1.f));
	hammerTimer = EffectRandom().Range(6.f, 12.f);
	if(pattern % 2 == 0) {
		Strike(hammeringClip03, {0.1f, 0.2f}, kPitch, 2 * apart * EffectRandom().Range(0.75f, 1.f));
		hammerTimer = EffectRandom().Range(8.f, 16.f);
	}
}

void NavalBase_Collision::OnParticleCollision(Object &)
{
	if(!isSoundReady)
		return;
	const Handle<SoundSource> clips[] = {weldingClip01, weldingClip02, weldingClip03, weldingClip04, weldingClip05};
	// Must stay an index into the five clips, 0 to 4.
	int drawn = EffectRandom().Range(0, 5);
	Vec2 volume = drawn == 1 ? Vec2(0.075f, 0.15f) : Vec2(0.1f, 0.2f);
	// If the drawn clip is still playing, the flag stays set and the next spark tries again.
	isSoundReady = !Strike(clips[drawn], volume, {0.8f, 1.2f});
}
