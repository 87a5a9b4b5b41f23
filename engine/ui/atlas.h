#pragma once
// One large texture with all small pictures and glyphs in use, so that a screen needs few
// draw calls. When it is full it starts over: whoever keeps places in it compares Generation.

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/draw/device.h"
#include "engine/ui/picture.h"

namespace engine {

class Atlas {
public:
	// Where something lies, in fractions of the texture; v grows downwards.
	struct Place {
		Vec2 from{0}, to{0};
		int width = 0, height = 0; // pixels; 0 for a glyph without any
		int left = 0, top = 0;     // of a glyph, from its origin to the upper left corner
	};

	static Atlas &Get();
	// Drawn that many thirds of a pixel to the right.
	const Place &Glyph(int face, char32_t code, int pixelSize, int thirds = 0);
	// Null while the picture is not drawn yet: DrawPictures draws all that were asked for, side by side.
	const Place *FindPicture(Sprite sprite, int width, int height);
	// Of those that are drawn from models it takes `portraits` at most, and counts them off. False when there was none to draw.
	bool DrawPictures(int &portraits);
	// The middle of a white field, for plain colour.
	Vec2 White() const { return Vec2(2.f / float(m_Size)); }

	int Generation() const { return m_Generation; }
	const Ref<Texture> &GetTexture(); // none without a device
	void Clear();                     // gives the texture back

private:
	struct Shelf {
		int y, height, used;
	};
	struct Wanted {
		uint64_t key;
		Sprite sprite;
		int width, height;
	};
	bool Reserve(int width, int height, int &x, int &y);
	Place Add(int width, int height, const std::vector<uint8_t> &pixels);
	Place Fill(int x, int y, int width, int height, const std::vector<uint8_t> &pixels);
	void Restart(int size);

	Ref<Texture> m_Texture;
	int m_Size = 2048; // grows once, when the game turns out to need more
	std::vector<Shelf> m_Shelves;
	int m_Height = 0; // taken by shelves
	int m_Generation = 0;
	std::unordered_map<uint64_t, Place> m_Glyphs, m_Pictures;
	std::vector<Wanted> m_Wanted;
};

} // namespace engine
