#pragma once
// Plays clips from the place of its object. Whether it is playing follows the engine's
// unscaled clock and not the device: a clip ends after its length on a machine without
// sound, and in a run that takes minutes in seconds.

#include "engine/core/object.h"
#include "engine/sound/clip.h"

namespace engine {

// How a positional sound fades with distance.
enum class Fading {
	Natural, // full up to `near`, half at each doubling from there, gone at `far`
	Linear,  // straight down from `near` to `far`
	Curve    // as `falloff` says
};

class SoundSource : public Component {
public:
	std::string group = "SFX"; // of the mixer
	float volume = 1;
	float pitch = 1;
	bool loop = false;
	bool mute = false;
	bool playOnStart = false; // whenever its object is shown
	int priority = 128;       // 0 is heard first when there are more sounds than voices

	float blend = 0;   // 0: the same everywhere, 1: from its place
	float pan = 0;     // -1 left, 1 right, for what has no place
	float doppler = 0; // 1: the natural shift of pitch with speed
	Fading fading = Fading::Natural;
	float near = 1, far = 500;
	std::vector<Vec2> falloff; // x: distance as a part of `far`, y: volume; straight lines between

	const Ref<SoundClip> &GetClip() const { return m_Main.clip; }
	void SetClip(Ref<SoundClip> clip); // stops what played

	// From the start; one that plays already begins again.
	void Play() { PlayDelayed(0); }
	void PlayDelayed(float seconds);
	// Beside whatever else plays here.
	void PlayOneShot(const Ref<SoundClip> &clip, float volume = 1);
	void Stop(); // one-shots too
	// Also while a delay runs or a one-shot sounds.
	bool IsPlaying() const { return m_Playing || !m_OneShots.empty(); }

	// All but the place and the play itself: a pooled source becomes like one of the library.
	void TakeSettings(const SoundSource &other);

	void OnCreated() override;
	void OnEnabled() override;
	void OnDisabled() override;
	SoundSource() = default;
	SoundSource(const SoundSource &other); // a copy is silent
	~SoundSource() override;

private:
	RECORD_ACCESS;
	friend class SoundStage;
	struct Sounding {
		Ref<SoundClip> clip;
		double position = 0; // seconds; below 0 while a delay runs
		float volume = 1;
		int voice = -1; // of the device
	};

	void FindOwnClip();

	std::string clip; // its path, from a layout
	Sounding m_Main;
	std::vector<Sounding> m_OneShots;
	bool m_Playing = false; // its own clip
	bool m_OnStage = false;
	bool m_Heard = false; // since it was last silent, so that its speed is known
	Vec3 m_LastPlace{0};
};

// The sources of a folder, ready-made: an object for each sound, named like it, with the
// volume, distances and priority that its description gives. They are there to be cloned or
// to lend their settings.
std::vector<Handle<SoundSource>> MakeSoundSources(std::string_view folder, Object *parent = nullptr);
// One of them, by its path; none and logged when there is no such sound.
Handle<SoundSource> MakeSoundSource(std::string_view path, Object *parent = nullptr);

// The ears: a free object, moved by whoever leads the camera. The one shown last counts;
// without any, the main camera listens.
class SoundListener : public Component {
public:
	static Handle<SoundListener> Current();
	void OnEnabled() override;
	void OnDisabled() override;
};

} // namespace engine
