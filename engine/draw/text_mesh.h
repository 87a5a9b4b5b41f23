#pragma once
// Text that stands in the world: names over ships and islands. It is read when looking along
// its object's forward axis, and cut as sharply as its size on screen allows.

#include "engine/draw/renderer.h"
#include "engine/text/font.h"

namespace engine {

class TextMesh : public Renderer {
public:
	std::string text; // colour tags are followed
	std::string font;
	int fontSize = 24;
	float characterSize = 1; // a font size of 10 is this high in the world
	Color color;
	Color shadow{0, 0.05f, 0.1f, 0}; // a copy beneath, for reading it over the sea
	Vec2 anchor{0.5f, 0.5f};         // the place of the text that lies at the object: 0..1 from the lower left

	Vec2 GetSize() const; // in the object's own space
	Bounds GetBounds() const override;
	void Submit(DrawList &list) override;

private:
	const PlacedText &Place() const;
	float UnitsPerSize() const { return characterSize * 0.1f; }

	// What m_Placed was made from.
	mutable std::string m_Text, m_Font;
	mutable int m_FontSize = -1;
	mutable PlacedText m_Placed;
};

} // namespace engine
