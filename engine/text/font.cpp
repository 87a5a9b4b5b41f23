/*
 * Opens a fixed list of font files through FreeType on first use, then gives out fonts, advances
 * and pixels. FindSign chooses the face that has a character and remembers the answer; Draw
 * expects that face number and looks for no substitute. Both work on shared state: the cache of
 * signs, and the size and transform that FreeType keeps in each face.
 */
#include "engine/text/font_library.h"

#include <cstring>
#include <filesystem>

#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/core/log.h"

namespace engine {
namespace {

struct FontFile {
	const char *name;
	const char *file;
	int index; // of the Korean face in a collection
	bool bold;
};

// The order counts: Find falls back to the first entry, and FindSign tries substitutes from the
// top down.
const FontFile kFiles[] = {
        {"NotoSansDisplay-Regular", "truetype/noto/NotoSansDisplay-Regular.ttf", 0, false},
        {"NotoSansDisplay-Bold", "truetype/noto/NotoSansDisplay-Bold.ttf", 0, true},
        {"NotoSansCJKkr-Regular", "opentype/noto/NotoSansCJK-Regular.ttc", 1, false},
        {"NotoSansCJKkr-Bold", "opentype/noto/NotoSansCJK-Bold.ttc", 1, true},
};
const char *const kFontFolder = "/usr/share/fonts/";

} // namespace

FontLibrary &FontLibrary::Get()
{
	static FontLibrary library;
	return library;
}

// Opening a file reads only its tables, so all of them are opened at once.
FontLibrary::FontLibrary()
{
	if(FT_Init_FreeType(&m_Library)) {
		m_Library = nullptr;
		LogError("text cannot be drawn: FreeType does not start");
	}
	// A font whose file is missing is still added, with face -1, so m_Fonts is never empty.
	// Nothing is added later, which keeps the pointers from Find valid.
	for(const FontFile &file : kFiles) {
		Font font;
		font.m_Name = file.name;
		font.m_Bold = file.bold;
		font.m_Face = Open(kFontFolder + std::string(file.file), file.index);
		m_Fonts.push_back(std::move(font));
	}
}

int FontLibrary::Open(const std::string &file, int index)
{
	Face face;
	if(!m_Library || FT_New_Face(m_Library, file.c_str(), index, &face.face)) {
		LogError("font file missing: " + file + " (packages fonts-noto-core and fonts-noto-cjk)");
		return -1;
	}
	m_Faces.push_back(face);
	return int(m_Faces.size()) - 1;
}

const Font *FontLibrary::Find(std::string_view name)
{
	if(name.starts_with("Font/"))
		name.remove_prefix(5);
	for(const Font &font : m_Fonts)
		if(font.m_Name == name)
			return &font;
	LogOnce("no font '" + std::string(name) + "'");
	return &m_Fonts[0];
}

bool FontLibrary::Look(int face, char32_t code, Sign &sign) const
{
	if(face < 0)
		return false;
	FT_Face file = m_Faces[size_t(face)].face;
	FT_UInt glyph = FT_Get_Char_Index(file, code);
	// Glyph 0 means that the face lacks the character. Unscaled metrics are in font units and need
	// no pixel size: 600 of 1000 units give an advance of 0.6.
	if(!glyph || FT_Load_Glyph(file, glyph, FT_LOAD_NO_SCALE))
		return false;
	sign = {face, float(file->glyph->metrics.horiAdvance) / float(file->units_per_EM)};
	return true;
}

const FontLibrary::Sign &FontLibrary::FindSign(const Font &font, char32_t code)
{
	// The font must be an element of m_Fonts. Its index fills the upper half: font 2 with code
	// 0x41 gives 0x200000041.
	uint64_t key = uint64_t(&font - m_Fonts.data()) << 32 | code;
	// The entry exists before the search, so a character that no font has is searched for only
	// once. References into the map survive later inserts.
	auto [entry, isNew] = m_Signs.try_emplace(key);
	Sign &sign = entry->second;
	if(!isNew || Look(font.m_Face, code, sign))
		return sign;
	// Fonts of the same weight come first, so bold text takes a regular sign only when no bold
	// face has it.
	for(bool sameWeight : {true, false})
		for(const Font &other : m_Fonts)
			if((other.m_Bold == font.m_Bold) == sameWeight && Look(other.m_Face, code, sign))
				return sign;
	// The face stays -1: nothing is drawn, but the text keeps a gap of half or all of the size.
	sign.advance = code < 0x2000 ? 0.5f : 1;
	return sign;
}

GlyphPixels FontLibrary::Draw(int face, char32_t code, int pixelSize, float shift)
{
	GlyphPixels drawn;
	if(face < 0)
		return drawn;
	Face &file = m_Faces[size_t(face)];
	if(file.pixelSize != pixelSize) {
		FT_Set_Pixel_Sizes(file.face, 0, FT_UInt(pixelSize));
		file.pixelSize = pixelSize;
	}
	// FreeType counts in 64ths of a pixel: a shift of 0.25 becomes 16.
	FT_Vector moved{FT_Pos(shift * 64), 0};
	FT_Set_Transform(file.face, nullptr, &moved);
	const FT_Error error = FT_Load_Char(file.face, code, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT);
	// The transform would stay on the shared face, so it is cleared even when loading failed.
	FT_Set_Transform(file.face, nullptr, nullptr);
	if(error)
		return drawn;
	const FT_GlyphSlot glyph = file.face->glyph;
	const FT_Bitmap &bitmap = glyph->bitmap;
	drawn.width = int(bitmap.width);
	drawn.height = int(bitmap.rows);
	drawn.left = glyph->bitmap_left;
	drawn.top = glyph->bitmap_top;
	drawn.pixels.resize(size_t(drawn.width * drawn.height));
	// Rows in FreeType's bitmap lie pitch bytes apart, which can be more than the width; ours are
	// packed without gaps.
	for(int row = 0; row < drawn.height; row++)
		std::memcpy(&drawn.pixels[size_t(row * drawn.width)], bitmap.buffer + row * bitmap.pitch, size_t(drawn.width));
	return drawn;
}

const Font *Font::Load(std::string_view name) { return FontLibrary::Get().Find(name); }

const Font *Font::Default() { return Load("NotoSansDisplay-Regular"); }

GlyphPixels DrawGlyph(int face, char32_t code, int pixelSize, float shift)
{
	return FontLibrary::Get().Draw(face, code, pixelSize, shift);
}

} // namespace engine
