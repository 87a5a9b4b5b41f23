#pragma once
// The battle's one owner of sound: its music, the weather, and a pool of sources that play the
// library's sounds at places in the world, each a little lower, softer and later than the last.
#include "core/kit/manager_audio.h"

struct UnitEffect;

class EffectControl_Audio : public OwnsItsRoutines {
public:
	// Its routines run on the battle's controller, which owns it. The root's child "SE" is the template of
	// the pool: the card "battle_audio".
	void Init(Object &root);

	// Each gives the source that plays, or none: in casual mode, while the battle ends, and for a sound that nobody has.
	// A caller that sets it to loop keeps it.
	Handle<SoundSource> PlayAudioSE(const UnitEffect *data, std::string_view type, Vec3 pos); // "Fire", "Hit", "Miss", "Destroy"
	Handle<SoundSource> PlayAudioSE(std::string_view index, int count, Vec3 pos);
	// A playing loop that stays with an object, and with the caller, for the rest of the battle.
	Handle<SoundSource> PlayLoop(std::string_view index, Object &carrier);

	Handle<SoundSource> SetPlaySE(const SoundSource &audioSourceSE, Vec3 pos);
	Handle<SoundSource> GetAudioSource(std::string_view index) const;

	void GameEnd(); // one frame of the fade at the battle's end
	void Unload();

	Obj m_AudioRoot;
	Handle<SoundSource> m_AudioWeather;
	std::vector<Handle<SoundSource>> m_AudioSE; // the library
	std::vector<AudioSet> m_AudioSet;
	Handle<SoundSource> m_AudioSourceSE;
	std::vector<Handle<SoundSource>> m_PlaySE; // the pool

private:
	Routine PlayAudioBGM();
	Routine PlayAudioWeather();
	SoundSource &TakeSource();
};
