#pragma once
// The machine's loudspeakers, or a recording of them, with a fixed number of voices.

#include <memory>
#include <string>

#include "engine/core/math.h"
#include "engine/sound/clip.h"

namespace engine {

struct VoiceSettings {
	float gain = 1;
	float pitch = 1;
	float treble = 1;
	Vec3 direction{0, 0, 1}; // as the listener's head has it; shorter than 1: less clearly from there
};

class SoundDevice {
public:
	static constexpr int kVoices = 48;

	// Null when there is none.
	static std::unique_ptr<SoundDevice> Open();
	static std::unique_ptr<SoundDevice> Record(const std::string &path);
	~SoundDevice();
	bool IsLost() const; // unplugged, or its sound server has ended

	// The voice, or -1 while the sound is still being made.
	int Start(const Ref<SoundClip> &clip, double position, bool loop, const VoiceSettings &settings);
	void Set(int voice, const VoiceSettings &settings);
	void Stop(int voice);
	// The clip is over: what still rings may end by itself.
	void LetRing(int voice);
	void Step(double seconds);
	bool Has(const SoundClip *clip) const; // its samples
	void Forget(const SoundClip *clip);    // once no voice plays it

private:
	struct State;
	explicit SoundDevice(std::unique_ptr<State> state);
	std::unique_ptr<State> m_State;
};

} // namespace engine
