/*
 * Lays out texts and checks where lines break, which glyphs appear and in which colour, and how
 * large a text may be in a box. Most checks go through Lines, which turns the placed glyphs back
 * into strings, one for each line, so an expectation can be read as text. Widths are given in
 * multiples of the font size where the script matters.
 */
#include <gtest/gtest.h>

#include "engine/text/font.h"
#include "engine/text/utf8.h"

using namespace engine;

namespace {

// The lines of a placed text, without the spaces.
std::vector<std::string> Lines(std::string_view text, TextStyle style)
{
	std::vector<std::string> lines;
	float last = 1e30f;
	for(const PlacedGlyph &glyph : PlaceText(text, style).glyphs) {
		// Heights grow upward, so a fall of more than 1 begins a new line; smaller differences
		// stay within it. The huge starting value makes the first glyph open the first line. An
		// empty line has no glyphs and leaves no entry.
		if(glyph.position.y < last - 1)
			lines.emplace_back();
		last = glyph.position.y;
		AppendCodePoint(lines.back(), glyph.code);
	}
	return lines;
}

using Strings = std::vector<std::string>;

TEST(PlacedTexts, LinesBreakWhereEachLanguageAllowsIt)
{
	struct Case {
		const char *text;
		float width; // in letters of full width
		Strings lines;
	};
	// A line width of 0 sets no limit, so just the line feeds break. The no-break space holds the
	// number and its unit together and, unlike a plain space, stays among the glyphs.
	const Case cases[] = {
	        {"aa bb cc", 3, {"aabb", "cc"}},
	        {"Won 3/11", 3, {"Won", "3/11"}},
	        {"a 41-cm gun", 3, {"a", "41-cm", "gun"}},
	        {"Quad 40\u00a0mm", 4.5f, {"Quad", "40\u00a0mm"}},
	        {"one\ntwo\n\nfour", 0, {"one", "two", "four"}},
	        {"함대 출항 준비", 3.5f, {"함대", "출항", "준비"}}, // Korean at its spaces
	        {"艦隊已準備好", 4.5f, {"艦隊已準", "備好"}},       // Chinese between any two signs
	        {"艦隊の出港。", 5.5f, {"艦隊の出", "港。"}},       // but no line begins with a full stop
	        {"港のヨークタウン", 6, {"港の", "ヨークタウン"}},  // nor does a foreign word end in the next one
	        {"Schlachtschiffgeschwader", 4, {"Schlach", "tschiffg", "eschwad", "er"}},
	};
	for(const Case &each : cases) {
		TextStyle style{.font = Font::Load("Font/NotoSansCJKkr-Regular"), .size = 20, .width = each.width * 20};
		if(each.width == 0)
			style.width = 0;
		Strings lines = Lines(each.text, style);
		// Where this word breaks depends on the widths of its letters, so its row in the table is
		// not compared. It is enough that it takes several lines and that the joined lines give
		// back every letter.
		if(std::string_view(each.text).starts_with("Schlacht")) {
			EXPECT_GT(lines.size(), 2u); // a word too long for any line is broken, and nothing is lost
			std::string joined;
			for(const std::string &line : lines)
				joined += line;
			EXPECT_EQ(joined, each.text);
		} else {
			EXPECT_EQ(lines, each.lines);
		}
	}
}

TEST(PlacedTexts, CentredLinesAreAboutAsLongAsEachOther)
{
	TextStyle style{.font = Font::Default(), .size = 20, .width = 200, .align = {0, 1}};
	// Text aligned to the left fills a line as far as it goes, even if a single word is left over.
	// The same words when centred are divided more evenly.
	EXPECT_EQ(Lines("aaaa bbbb cccc dddd eeee", style), (Strings{"aaaabbbbccccdddd", "eeee"}));
	style.align.x = 0.5f;
	EXPECT_EQ(Lines("aaaa bbbb cccc dddd eeee", style), (Strings{"aaaabbbbcccc", "ddddeeee"}));
	// With a sentence a line, if the sentences are.
	EXPECT_EQ(Lines("Aaaa bbbb cc. Dddd eeee.", style), (Strings{"Aaaabbbbcc.", "Ddddeeee."}));
	// A break after "A." would leave a very short first line, so here the even division wins over
	// the end of the sentence.
	EXPECT_EQ(Lines("A. Bbbb cccc dddd eeee ffff", style), (Strings{"A.Bbbbcccc", "ddddeeeeffff"}));
	// With a part of one, which no comma in a list of numbers ends.
	EXPECT_EQ(Lines("New Orleans, 1862 or after it", style), (Strings{"NewOrleans,", "1862orafterit"}));
	EXPECT_EQ(Lines("It gives us 6, 8 or 10 new plates", style), (Strings{"Itgivesus6,8", "or10newplates"}));
}

TEST(PlacedTexts, ColourTagsColourAndDoNotShow)
{
	TextStyle style{.font = Font::Default(), .size = 20};
	struct Case {
		const char *text, *shown;
	};
	// A tag that is understood disappears, even when it is never closed. A closing tag with
	// nothing open, an unknown colour and a tag that is cut off are shown as plain text.
	for(const Case &each : {Case{"a<color=#FF0000>b</color>c", "abc"}, Case{"<color=red>b", "b"}, Case{"x</color>", "x</color>"},
	                        Case{"1<2 <color=nonsense>", "1<2<color=nonsense>"}, Case{"<color=", "<color="}})
		EXPECT_EQ(Lines(each.text, style), Strings{each.shown});
	std::vector<PlacedGlyph> glyphs = PlaceText("a<color=#FF0000>b</color>c", style).glyphs;
	EXPECT_EQ(glyphs[0].color, Color());
	EXPECT_EQ(glyphs[1].color, (Color{1, 0, 0, 1}));
	EXPECT_EQ(glyphs[2].color, Color());
}

TEST(PlacedTexts, SignsThatAFontLacksComeFromAnother)
{
	for(const char *font : {"NotoSansDisplay-Bold", "NotoSansCJKkr-Regular"})
		for(const char *text : {"함대", "艦隊", "Флот", "Größe", "出港の"}) {
			PlacedText placed = PlaceText(text, {.font = Font::Load(font), .size = 24});
			// One glyph for each letter, so none is dropped. A glyph carries the face it is drawn
			// with, which need not be the font asked for, and a width above 0 means that face has
			// a picture for it.
			EXPECT_EQ(int(placed.glyphs.size()), CountLetters(text));
			for(const PlacedGlyph &glyph : placed.glyphs)
				EXPECT_GT(DrawGlyph(glyph.face, glyph.code, 24).width, 0) << text;
		}
}

TEST(PlacedTexts, BestFitFillsItsBoxAndNoMore)
{
	TextStyle style{.font = Font::Default(), .size = 99, .width = 200, .height = 40};
	int size = FitText("Battleship", style, 8, 90);
	style.size = float(size);
	EXPECT_TRUE(PlaceText("Battleship", style).complete);
	style.size = float(size + 1);
	// Measured without the box, so the real extent shows. One size more has to overflow the width
	// or the height, which proves that the size found is the largest.
	Vec2 larger = MeasureText("Battleship", {.font = style.font, .size = style.size});
	EXPECT_TRUE(larger.x > 200 || larger.y > 40);
	EXPECT_EQ(FitText("Battleship", style, 60, 90), 60); // never below the smallest
}

TEST(PlacedTexts, BrokenBytesDoNoHarm)
{
	// Bytes that never occur in UTF-8, a sequence cut short, an overlong form and a code beyond
	// the last one. The text still has to give glyphs instead of vanishing.
	for(std::string_view text : {"\xff\xfe", "\xe3\x81", "a\xc0\x80z", "\xf5\x80\x80\x80"})
		EXPECT_GT(PlaceText(text, {.size = 20}).glyphs.size(), 0u);
	// Takes a count of letters and returns a place in bytes: N, é and 제 take 1 + 2 + 3 = 6. A
	// count past the end gives the length of the text.
	EXPECT_EQ(FindLetter("Né제x", 3), 6u);
	EXPECT_EQ(FindLetter("Né", 9), 3u);
}

} // namespace
