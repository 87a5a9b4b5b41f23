// Splashes in the collection's ship viewer: what its guns fire falls into the water, and is
// heard there. The class in the object's name decides how heavy it sounds.

#include "engine/effects/particles.h"
#include "engine/sound/source.h"
#include "core/game.h"

// Goes five seconds after it appeared.
class Dictionary_Destroy : public Component {
public:
	void OnFirstRun() override { Destroy(&GetObject(), 5); }
};
COMPONENT(Dictionary_Destroy)

class Dictionary_Collision : public Component {
public:
	void OnParticleCollision(Object &other) override;
};
COMPONENT(Dictionary_Collision)

namespace {

struct Splash {
	const char *category; // in the object's name; the first that fits counts
	const char *sound;
	Vec2 volume;
};
const Splash kSplashes[] = {{"BB", "Dictionary/Audio/SFX_BB_Water", {0.4f, 0.6f}},
                            {"CL", "Dictionary/Audio/SFX_CL_Water", {0.3f, 0.5f}},
                            {"DD", "Dictionary/Audio/SFX_DD_Water", {0.2f, 0.4f}}};

} // namespace

void Dictionary_Collision::OnParticleCollision(Object &other)
{
	const Splash *splash = std::find_if(std::begin(kSplashes), std::end(kSplashes), [this](const Splash &each) {
		return GetName().find(each.category) != std::string::npos;
	});
	if(splash == std::end(kSplashes))
		return;
	for(const ParticleCollision &hit : Get<ParticleSystem>()->GetCollisions(other)) {
		Handle<SoundSource> source = MakeSoundSource(splash->sound);
		source->GetObject().SetPosition(hit.point);
		source->GetObject().Add<Dictionary_Destroy>();
		source->pitch = EffectRandom().Range(0.7f, 1.f);
		source->volume = EffectRandom().Range(splash->volume.x, splash->volume.y);
		source->Play();
	}
}
