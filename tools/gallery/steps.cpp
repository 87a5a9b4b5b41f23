// Writes down what it senses of fingers, mouse and keys: the journey "steps" reads it back.

#include "core/game.h"
#include "engine/data/format.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/ui/text.h"

// The readings are shown as text lines under "Sensed", each found by its name whenever it changes;
// a line keeps its last value until its input comes again.
class StepsGallery : public Component {
public:
	// The count is raised before it is compared, so calls one and two keep the object inactive and
	// the third switches it on.
	void Count() { Find("Third")->SetActive(++m_Taps >= 3); }

	void OnStep() override
	{
		const float frame = World::Get().Clock.Delta();
		if(input::PointerDown()) {
			m_Held = 0;
			const Ray ray = Camera::Main()->ScreenRay(input::PointerPosition());
			// The ray meets the plane y = 0 where origin.y + t * direction.y = 0: from height 10
			// with direction.y at -0.5, t is 20.
			const Vec3 place = ray.At(-ray.origin.y / ray.direction.y);
			Show("Place", Format(place.x, "0") + " " + Format(place.z, "0"));
		}
		if(input::PointerHeld())
			Show("Held", Format(m_Held += frame, "0.#"));
		// Movement in the frame of the press itself is not added to the sum.
		if(input::MouseHeld(1) && !input::MouseDown(1))
			Show("Dragged", Format(m_Dragged += input::MouseDelta().x, "0"));
		if(input::KeyHeld(Key::W))
			Show("Key", Format(m_KeyHeld += frame, "0.#"));
		if(input::Wheel().y != 0)
			Show("Wheel", Format(input::Wheel().y, "0"));
		if(const std::vector<Touch> &fingers = input::Touches(); fingers.size() == 2)
			Show("Spread", Format(glm::distance(fingers[0].position, fingers[1].position), "0"));
	}

	void OnCreated() override { Show("Chance", Format(random::Range(0, 100000))); }

private:
	void Show(const char *line, const std::string &text) { Find("Sensed")->Find<Text>(line)->SetText(text); }

	int m_Taps = 0;
	float m_Held = 0, m_KeyHeld = 0, m_Dragged = 0;
};

COMPONENT(StepsGallery)
HANDLERS(StepsGallery, Count)
