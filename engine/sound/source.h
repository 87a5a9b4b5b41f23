#pragma once
// Plays clips from the place of its object. Whether it is playing follows the engine's
// unscaled clock and not the device: a clip ends after its length on a machine without
// sound, and in a run that takes minutes in seconds.

#include "engine/core/object.h"
#include "engine/sound/clip.h"

namespace engine {

// How a positional sound fades with distance.
enum class RollOff {
	Natural, // full up to MinDistance, then half at each doubling, gone at MaxDistance
	Linear,  // straight down from MinDistance to MaxDistance
	Curve    // as Falloff says
};

class SoundSource : public Component {
public:
	Ref<SoundClip> Clip;
	std::string ClipPath;      // set in scene files; becomes Clip
	std::string Group = "SFX"; // of the mixer: "Master", "BGM", "SFX", "UI"
	float Volume = 1;
	float Pitch = 1;
	bool Loop = false;
	bool Mute = false;
	bool PlayOnStart = false; // whenever its object is shown
	int Priority = 128;       // 0 is heard first when there are more sounds than voices

	float SpatialBlend = 0; // 0: the same everywhere, 1: from its place
	float Pan = 0;          // -1 left, 1 right, for what has no place
	float Doppler = 0;      // 1: natural shift of pitch with speed
	RollOff Fade = RollOff::Natural;
	float MinDistance = 1, MaxDistance = 500;
	std::vector<Vec2> Falloff; // x: distance / MaxDistance, y: volume; straight lines between

	// From the start; one that plays already begins again.
	void Play() { PlayDelayed(0); }
	void PlayDelayed(float seconds);
	// Beside whatever plays here; keeps its place and volume until it ends.
	void PlayOneShot(const Ref<SoundClip> &clip, float volume = 1);
	void Stop(); // one-shots too
	void Pause();
	void Resume();
	// Also while a delay runs or a one-shot sounds, not while paused.
	bool IsPlaying() const;
	float GetTime() const { return m_Position > 0 ? float(m_Position) : 0; } // seconds into the clip
	void SetTime(float seconds) { m_Position = seconds; }

	// All but the place and what is playing: a pooled source becomes like one of the library.
	void TakeSettings(const SoundSource &other);

	void OnEnabled() override;
	void OnDisabled() override;
	SoundSource() = default;
	SoundSource(const SoundSource &other);
	~SoundSource() override;

private:
	friend class SoundStage;
	enum class State { Stopped, Playing, Paused };
	struct OneShot {
		Ref<SoundClip> clip;
		float volume;
		double position;
		int voice;
	};
	double m_Position = 0; // below 0 while a delay runs
	State m_State = State::Stopped;
	int m_Voice = -1; // of the device
	std::vector<OneShot> m_OneShots;
	Vec3 m_LastPlace{0};
	bool m_OnStage = false;
};

// The ears: a free object, moved by whoever owns the camera. The one shown last counts.
class SoundListener : public Component {
public:
	void OnEnabled() override;
	void OnDisabled() override;
	static Handle<SoundListener> Current();
};

} // namespace engine
