// Every effect of the battle, each at its place on the sea with its name above it, again and
// again: the scene "GalleryEffects".

#include "core/game.h"
#include "engine/draw/text_mesh.h"
#include "engine/effects/particles.h"
#include "engine/tree/tree.h"

class GalleryEffects : public Component {
public:
	std::string card;                // whose children they are
	std::vector<std::string> others; // more cards, each an effect of its own
	float scale = 0.1f;              // of those
	float every = 5;                 // seconds between two bursts
	int columns = 8;
	Vec2 room{9, 12};

	void OnFirstRun() override
	{
		if(!card.empty())
			for(Obj &effect : BuildCard(card, &GetObject())->Children())
				Show(effect, effect->GetName());
		for(const std::string &name : others) {
			Obj effect = BuildCard(name, &GetObject());
			effect->SetLocalScale(Vec3(scale));
			Show(effect, name.substr(name.rfind('/') + 1));
		}
	}

	void OnStep() override
	{
		m_Wait -= World::Get().Clock.Delta();
		if(m_Wait > 0)
			return;
		m_Wait = every;
		for(Handle<ParticleSystem> &system : GetObject().GetAllBelow<ParticleSystem>())
			system->Play(false);
	}

private:
	void Show(Obj effect, const std::string &name)
	{
		if(effect->GetAllBelow<ParticleSystem>().empty())
			return;
		Vec3 place{float(m_Count % columns) * room.x, 0, -float(m_Count / columns) * room.y};
		m_Count++;
		effect->SetPosition(GetObject().GetPosition() + place + Vec3(0, 0.5f, 0));
		Obj label = NewObject("Name", &GetObject());
		label->SetLocalPosition(place + Vec3(0, 0.6f, -2));
		label->SetLocalEuler({30, 0, 0});
		Handle<TextMesh> text = label->Add<TextMesh>();
		text->text = name;
		text->characterSize = 0.28f;
		text->sortingOrder = 5;
	}

	int m_Count = 0;
	float m_Wait = 0;
};
COMPONENT(GalleryEffects, card, others, scale, every, columns, room)
