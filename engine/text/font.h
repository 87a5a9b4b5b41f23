#pragma once
// Fonts, and the arrangement of text into lines and glyphs. Knows nothing of the interface:
// text in the world uses it too.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

// A typeface by name: "NotoSansCJKkr-Bold", "NotoSansCJKkr-Regular", "NotoSansDisplay-Bold" or
// "NotoSansDisplay-Regular", also with "Font/" before it. Signs that one lacks come from the others.
class Font {
public:
	// Lives as long as the program. An unknown name gives one line in the log and the default font.
	static const Font *Load(std::string_view name);
	static const Font *Default();
	const std::string &GetName() const { return m_Name; }

	// The same for every font, so that a change of language moves no line. At a size of 1.
	static constexpr float kLineHeight = 1.2f, kDescent = 0.28f;

private:
	friend class FontLibrary;
	std::string m_Name;
	bool m_Bold = false;
	int m_Face = -1; // in the library; -1 when its file is missing
};

struct TextStyle {
	const Font *font = nullptr;
	float size = 24;
	float lineSpacing = 1;
	float width = 0;  // lines are wrapped there; 0: never
	float height = 0; // lines that don't fit are left out; 0: all are kept
	Vec2 align{0, 1}; // 0..1 inside width x height: left to right, bottom to top
	Color color{};
	bool tags = true; // false shows colour tags as they are written
};

struct PlacedGlyph {
	char32_t code;
	int face;
	Color color;
	Vec2 position; // of its origin on the base line, y up, from the box's lower left corner
};

struct PlacedText {
	std::vector<PlacedGlyph> glyphs;
	Vec2 size{0}; // of the lines together
	int lines = 0;
	bool complete = true; // nothing was left out or broken inside a word
};

PlacedText PlaceText(std::string_view text, const TextStyle &style);
// The size alone, without glyphs.
Vec2 MeasureText(std::string_view text, const TextStyle &style);
// Where each letter of a line begins, counted from the line's start, and where the last one ends.
std::vector<float> MeasureLetters(std::string_view line, const TextStyle &style);
// Without its colour tags.
std::string StripTags(std::string_view text);
// The largest whole size between the two at which all of the text fits width x height; the smallest if none does.
int FitText(std::string_view text, TextStyle style, int smallest, int largest);

// A glyph as pixels: one byte of coverage each, rows from the top.
struct GlyphPixels {
	int width = 0, height = 0;
	int left = 0, top = 0; // from the origin to the upper left corner, y up
	std::vector<uint8_t> pixels;
};
// `shift` moves it to the right, by a fraction of a pixel.
GlyphPixels DrawGlyph(int face, char32_t code, int pixelSize, float shift = 0);

} // namespace engine
