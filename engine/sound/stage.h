#pragma once
// All sources that play, in the order of their starts. It moves them on with the clock and
// gives the device's voices to those that matter most.

#include <memory>
#include <vector>

#include "engine/sound/device.h"
#include "engine/sound/source.h"

namespace engine {

class SoundStage {
public:
	static SoundStage &Get();

	void Enter(SoundSource &source);
	void Leave(SoundSource &source);
	void Silence(int &voice);
	void Advance(); // at the start of a frame
	void Play();    // once everything has its place
	void SetDevice(std::unique_ptr<SoundDevice> device);
	bool HasDevice() const { return m_Device != nullptr; }
	// Whether somebody could hear the clip, and its samples are not in the device yet.
	bool Needs(const SoundClip *clip) const { return m_Device && !m_Device->Has(clip); }
	void Forget(const SoundClip *clip);

	std::vector<SoundListener *> listeners;

private:
	struct Candidate {
		SoundSource *source;
		SoundSource::Sounding *sounding;
		VoiceSettings settings;
		bool loop;
	};

	static bool Move(SoundSource &source, SoundSource::Sounding &sounding, double seconds, bool loop);
	void ReplaceLostDevice();
	void Collect(std::vector<Candidate> &candidates);
	VoiceSettings Hear(SoundSource &source, const Object *ears, float seconds) const;

	std::vector<SoundSource *> m_Sources;
	std::unique_ptr<SoundDevice> m_Device;
	bool m_DeviceLost = false; // and no other found yet
	double m_NextSearch = 0;   // real time
};

} // namespace engine
