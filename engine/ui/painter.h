#pragma once
// Takes the shapes of one element, in the element's own space, and keeps them as quads.
// Colours are multiplied by what the element and its groups add later.

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/text/font.h"
#include "engine/ui/layout_rect.h"
#include "engine/ui/picture.h"

namespace engine {

class Texture;

struct UiVertex {
	Vec2 position;
	Vec2 uv;
	uint32_t color; // premultiplied, red in the lowest byte
};
uint32_t PackPremultiplied(Color color);

struct Painted {
	std::vector<UiVertex> vertices;   // four a quad
	std::shared_ptr<Texture> texture; // none: the atlas
	Vec2 size{0};
	float scale = 0, seenScale = 0; // pixels a unit: when it was painted, and in the last frame
	int generation = 0;             // of the atlas
	bool snap = true;               // corners go to whole pixels
	bool turned = false;            // its edges cross the screen's pixels
	bool colored = false;           // the element's colour is in the vertices already
	bool complete = true;           // every picture was ready
};

class Painter {
public:
	Painter(Painted &target, float scale) : m_Target(target), m_Scale(scale) {}
	float Scale() const { return m_Scale; } // pixels a unit
	Painted &Target() { return m_Target; }

	void Fill(const Rect &area, Color color);
	void Triangle(Vec2 a, Vec2 b, Vec2 c, Color colorA, Color colorB, Color colorC);
	// Lets the edge of a shape fade out over a pixel, away from a point inside, so that it doesn't look torn.
	void SmoothEdge(Vec2 a, Vec2 b, Vec2 inside, Color colorA, Color colorB);
	// The part of the picture that lies in `shown`, of the whole that would cover `area`.
	void Picture(Sprite sprite, const Rect &area, const Rect &shown, Color color);
	// Only the sector between two angles, in turns clockwise from the top.
	void Sector(Sprite sprite, const Rect &area, float from, float to, Color color);
	void Textured(std::shared_ptr<Texture> texture, const Rect &area, const Rect &uv, Color color);
	void Text(const PlacedText &text, float size, Vec2 offset, Color color);

private:
	void Quad(const Rect &area, Vec2 uvTopLeft, Vec2 uvBottomRight, uint32_t color);
	bool Place(Sprite sprite, Vec2 size, Vec2 &from, Vec2 &to);

	Painted &m_Target;
	float m_Scale;
};

} // namespace engine
