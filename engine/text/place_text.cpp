// From a string to lines of glyphs.

#include <algorithm>

#include "engine/data/parse.h"
#include "engine/text/font_library.h"
#include "engine/text/utf8.h"

namespace engine {
namespace {

struct Letter {
	char32_t code;
	int face;
	float advance; // at a size of 1
	Color color;
};

struct Line {
	size_t first, end; // letters shown
	float width;       // at a size of 1
};

const std::pair<std::string_view, Color> kColorNames[] = {
        {"white", {1, 1, 1, 1}},           {"black", {0, 0, 0, 1}},           {"red", {0.93f, 0.27f, 0.22f, 1}},
        {"green", {0.35f, 0.8f, 0.4f, 1}}, {"blue", {0.3f, 0.62f, 0.95f, 1}}, {"yellow", {1, 0.84f, 0.3f, 1}},
        {"orange", {1, 0.6f, 0.2f, 1}},    {"gray", {0.5f, 0.5f, 0.5f, 1}},   {"grey", {0.5f, 0.5f, 0.5f, 1}},
};

bool ReadColor(std::string_view text, Color &color)
{
	for(const auto &[name, value] : kColorNames)
		if(text == name) {
			color = value.WithAlpha(color.a);
			return true;
		}
	Color written;
	if(!ParseColor(text, written))
		return false;
	color = written.WithAlpha(color.a * written.a);
	return true;
}

// Takes a colour tag off the text and follows it. What only looks like a tag stays.
bool TakeTag(std::string_view &text, std::vector<Color> &colors)
{
	constexpr std::string_view kOpen = "<color=", kClose = "</color>";
	if(text.starts_with(kClose) && colors.size() > 1) {
		colors.pop_back();
		text.remove_prefix(kClose.size());
		return true;
	}
	size_t end = text.find('>');
	Color color = colors.front();
	if(!text.starts_with(kOpen) || end == text.npos || !ReadColor(text.substr(kOpen.size(), end - kOpen.size()), color))
		return false;
	colors.push_back(color);
	text.remove_prefix(end + 1);
	return true;
}

std::vector<Letter> Read(std::string_view text, const TextStyle &style)
{
	FontLibrary &library = FontLibrary::Get();
	const Font &font = style.font ? *style.font : *Font::Default();
	std::vector<Letter> letters;
	letters.reserve(text.size());
	std::vector<Color> colors{style.color};
	while(!text.empty()) {
		if(style.tags && text[0] == '<' && TakeTag(text, colors))
			continue;
		char32_t code = TakeCodePoint(text);
		if(code == '\r')
			continue;
		if(code == '\n') {
			letters.push_back({code, -1, 0, colors.back()});
			continue;
		}
		const FontLibrary::Sign &sign = library.FindSign(font, code == '\t' ? ' ' : code);
		letters.push_back({code, sign.face, sign.advance, colors.back()});
	}
	return letters;
}

bool IsDigit(char32_t code) { return code >= '0' && code <= '9'; }

bool IsSpace(char32_t code) { return code == ' ' || code == '\t' || code == 0x3000; }

// Signs that are written without spaces between words. Korean has spaces and breaks at them.
bool IsIdeograph(char32_t code)
{
	return (code >= 0x2e80 && code < 0xa000) || (code >= 0xf900 && code < 0xfb00) || (code >= 0xff00 && code < 0xffa0) ||
	       (code >= 0x20000 && code < 0x30000);
}

bool IsKatakana(char32_t code) { return (code >= 0x30a1 && code <= 0x30fa) || code == 0x30fc; }

// Closing signs stay with what they follow.
bool BeginsNoLine(char32_t code)
{
	return std::u32string_view(U"、。，．・：；？！）］｝」』】〉》〕ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)]}%")
	               .find(code) != std::u32string_view::npos;
}

bool EndsNoLine(char32_t code) { return std::u32string_view(U"（［｛「『【〈《〔([{").find(code) != std::u32string_view::npos; }

bool MayBreakBefore(const std::vector<Letter> &letters, size_t i)
{
	char32_t before = letters[i - 1].code, after = letters[i].code;
	if(IsSpace(after) || BeginsNoLine(after) || EndsNoLine(before))
		return false;
	if(IsKatakana(before) && IsKatakana(after))
		return false; // a name or a foreign word
	// "3/11" and "41-cm" stay together.
	const bool isJoint = (before == '-' || before == '/') && !IsDigit(after) && !(i > 1 && IsDigit(letters[i - 2].code));
	return IsSpace(before) || isJoint || IsIdeograph(before) || IsIdeograph(after);
}

enum class Break { Sentence, Clause, Word };

// Whether a sentence or a part of one has ended there. "Lv. 5" has not, nor has "6, 8 or 10".
bool EndsBefore(const std::vector<Letter> &letters, size_t i, Break part)
{
	char32_t next = letters[i].code;
	do
		i--;
	while(i > 0 && IsSpace(letters[i].code));
	char32_t sign = letters[i].code;
	if(sign == '.')
		return !IsDigit(next) && !(next >= 'a' && next <= 'z');
	const bool isList = (sign == ',' || sign == U'、') && IsDigit(next) && i > 0 && IsDigit(letters[i - 1].code);
	return std::u32string_view(U"。！？!?").find(sign) != std::u32string_view::npos ||
	       (part == Break::Clause && !isList && std::u32string_view(U"、，；：,;:").find(sign) != std::u32string_view::npos);
}

// `limit` is the width at a size of 1; 0 wraps nothing. `whole` turns false when a line had to
// end where none may.
std::vector<Line> Wrap(const std::vector<Letter> &letters, float limit, bool *whole = nullptr, Break where = Break::Word)
{
	std::vector<Line> lines;
	size_t first = 0, lastBreak = 0;
	float width = 0;
	auto finish = [&](size_t end) {
		size_t shown = end;
		while(shown > first && IsSpace(letters[shown - 1].code))
			shown--;
		float length = 0;
		for(size_t i = first; i < shown; i++)
			length += letters[i].advance;
		lines.push_back({first, shown, length});
	};
	for(size_t i = 0; i < letters.size(); i++) {
		if(letters[i].code == '\n') {
			finish(i);
			first = lastBreak = i + 1;
			width = 0;
			continue;
		}
		if(i > first && MayBreakBefore(letters, i) && (where == Break::Word || EndsBefore(letters, i, where)))
			lastBreak = i;
		width += letters[i].advance;
		// A hair of tolerance: a text that was given its preferred width must not wrap.
		if(limit <= 0 || width <= limit * 1.0001f || i == first || IsSpace(letters[i].code))
			continue;
		size_t end = lastBreak;
		if(end <= first) {
			end = i;
			if(whole)
				*whole = false;
		}
		finish(end);
		first = lastBreak = end;
		width = 0;
		for(size_t k = first; k <= i; k++)
			width += letters[k].advance;
	}
	finish(letters.size());
	return lines;
}

// As many lines as before, in the narrowest column that holds them; none if they don't fit.
std::vector<Line> Narrow(const std::vector<Letter> &letters, float limit, size_t count, Break where)
{
	constexpr int kSteps = 8;
	std::vector<Line> found;
	float narrow = 0, wide = limit;
	for(int step = 0; step <= kSteps && (step == 0 || !found.empty()); step++) {
		float width = step == 0 ? limit : (narrow + wide) / 2;
		bool whole = true;
		std::vector<Line> lines = Wrap(letters, width, &whole, where);
		bool fits = whole && lines.size() == count;
		(fits ? wide : narrow) = width;
		if(fits)
			found = std::move(lines);
	}
	return found;
}

// Lines in the middle of a window are about as long as each other, so that no single word hangs
// below the rest, and end with a sentence, or a part of one, where that is possible.
void Balance(const std::vector<Letter> &letters, float limit, std::vector<Line> &lines)
{
	constexpr float kShortest = 0.4f; // of the longest
	for(Break where : {Break::Sentence, Break::Clause, Break::Word}) {
		std::vector<Line> found = Narrow(letters, limit, lines.size(), where);
		auto shorter = [](const Line &a, const Line &b) { return a.width < b.width; };
		auto [shortest, longest] = std::minmax_element(found.begin(), found.end(), shorter);
		if(!found.empty() && (where == Break::Word || shortest->width >= longest->width * kShortest)) {
			lines = std::move(found);
			return;
		}
	}
}

Vec2 SizeOf(const std::vector<Line> &lines, const TextStyle &style)
{
	float width = 0;
	for(const Line &line : lines)
		width = std::max(width, line.width);
	float height = Font::kLineHeight * (1 + float(lines.size() - 1) * style.lineSpacing);
	return Vec2(width, height) * style.size;
}

} // namespace

PlacedText PlaceText(std::string_view text, const TextStyle &style)
{
	PlacedText placed;
	std::vector<Letter> letters = Read(text, style);
	std::vector<Line> lines = Wrap(letters, style.width / style.size, &placed.complete);
	if(style.align.x == 0.5f && style.width > 0 && lines.size() > 1 && placed.complete)
		Balance(letters, style.width / style.size, lines);
	float step = Font::kLineHeight * style.size * style.lineSpacing;
	if(style.height > 0) {
		// The first line is always shown, even if the box is a little too low for it.
		size_t room = 1 + size_t(std::max(0.f, (style.height - Font::kLineHeight * style.size) / step + 0.01f));
		if(lines.size() > room) {
			lines.resize(room);
			placed.complete = false;
		}
	}
	placed.size = SizeOf(lines, style);
	placed.lines = int(lines.size());

	float top = placed.size.y + (style.height - placed.size.y) * style.align.y;
	float baseLine = top - (Font::kLineHeight - Font::kDescent) * style.size;
	placed.glyphs.reserve(letters.size());
	for(const Line &line : lines) {
		float x = (style.width - line.width * style.size) * style.align.x;
		for(size_t i = line.first; i < line.end; i++) {
			const Letter &letter = letters[i];
			if(!IsSpace(letter.code) && letter.face >= 0)
				placed.glyphs.push_back({letter.code, letter.face, letter.color, {x, baseLine}});
			x += letter.advance * style.size;
		}
		baseLine -= step;
	}
	return placed;
}

Vec2 MeasureText(std::string_view text, const TextStyle &style)
{
	return SizeOf(Wrap(Read(text, style), style.width / style.size), style);
}

std::vector<float> MeasureLetters(std::string_view line, const TextStyle &style)
{
	std::vector<float> edges{0};
	for(const Letter &letter : Read(line, style))
		edges.push_back(edges.back() + letter.advance * style.size);
	return edges;
}

std::string StripTags(std::string_view text)
{
	std::string plain;
	std::vector<Color> colors(1);
	while(!text.empty()) {
		if(text[0] == '<' && TakeTag(text, colors))
			continue;
		plain += text[0];
		text.remove_prefix(1);
	}
	return plain;
}

int FitText(std::string_view text, TextStyle style, int smallest, int largest)
{
	std::vector<Letter> letters = Read(text, style);
	auto fits = [&](int size) {
		style.size = float(size);
		bool whole = true;
		Vec2 taken = SizeOf(Wrap(letters, style.width / style.size, &whole), style);
		return whole && (style.width <= 0 || taken.x <= style.width * 1.0001f) && (style.height <= 0 || taken.y <= style.height);
	};
	while(smallest < largest) {
		int middle = (smallest + largest + 1) / 2;
		if(fits(middle))
			smallest = middle;
		else
			largest = middle - 1;
	}
	return smallest;
}

} // namespace engine
