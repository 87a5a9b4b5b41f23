#pragma once
// The particle systems at and below one object, collected once: an effect that is started and
// stopped as a whole, in every frame if need be, without a search or an allocation.
#include "core/game.h"

namespace engine {
class ParticleSystem;
}

class ParticleGroup {
public:
	ParticleGroup() = default;
	explicit ParticleGroup(const Object *root); // inactive ones too; none gives an empty group

	void Start(); // afresh: what is left of the last time is cleared
	void Play();  // nothing happens to one that plays
	void Stop();  // what is in the air lives on
	void Clear();
	// Starts or stops it, unless it is so already.
	void SetPlaying(bool playing);
	// Every system gives its first burst at once, beside what is in the air already.
	void Burst();

	bool IsPlaying() const;
	float Duration() const;
	bool IsEmpty() const { return m_Systems.empty(); }

private:
	std::vector<Handle<ParticleSystem>> m_Systems;
};
