#pragma once
// The font files behind Font's names. Inside engine/text only.

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/text/font.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace engine {

class FontLibrary {
public:
	static FontLibrary &Get();

	const Font *Find(std::string_view name);

	struct Sign {
		int face = -1;
		float advance = 0; // at a size of 1
	};
	// From the font itself or the first other one that has it.
	const Sign &FindSign(const Font &font, char32_t code);
	GlyphPixels Draw(int face, char32_t code, int pixelSize, float shift);

private:
	FontLibrary();
	int Open(const std::string &file, int index);
	bool Look(int face, char32_t code, Sign &sign) const;

	struct Face {
		FT_FaceRec_ *face = nullptr;
		int pixelSize = 0;
	};
	FT_LibraryRec_ *m_Library = nullptr;
	std::vector<Face> m_Faces;
	std::vector<Font> m_Fonts;                  // all that there are, made once
	std::unordered_map<uint64_t, Sign> m_Signs; // by font and code
};

} // namespace engine
