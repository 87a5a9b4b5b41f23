/*
 * Walks UTF-8 text one code point at a time. LetterSize checks the bytes at the front,
 * TakeCodePoint decodes and removes them, and counting, searching and lower-casing loop over it
 * until nothing is left. AppendCodePoint turns a code point back into bytes.
 */
#include "engine/text/utf8.h"

#include <algorithm>
#include <cwctype>
#include <locale.h>

namespace engine {

size_t LetterSize(std::string_view text)
{
	if(text.empty())
		return 0;
	auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
	const unsigned char first = byte(0);
	const size_t size = first < 0x80 ? 1 : first < 0xc2 ? 0 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : first < 0xf5 ? 4 : 0;
	if(size > text.size())
		return 0;
	for(size_t i = 1; i < size; i++)
		if((byte(i) & 0xc0) != 0x80)
			return 0;
	const unsigned char second = size > 2 ? byte(1) : 0;
	// The second byte decides three cases: e0 80 80 would spell U+0000 in three bytes, ed a0 80 is
	// the surrogate U+D800, f4 90 80 80 is U+110000.
	const bool tooLong = (first == 0xe0 && second < 0xa0) || (first == 0xf0 && second < 0x90);
	const bool surrogate = first == 0xed && second >= 0xa0, beyond = first == 0xf4 && second >= 0x90;
	return tooLong || surrogate || beyond ? 0 : size;
}

char32_t TakeCodePoint(std::string_view &text)
{
	const size_t size = LetterSize(text);
	// The text must not be empty: this byte is read whatever the size.
	const auto first = static_cast<unsigned char>(text[0]);
	// The mask keeps the payload of the first byte: for d0 90 it is 0x1f, which leaves 0x10, and
	// 0x10 << 6 | 0x10 is U+0410.
	char32_t code = size == 0 ? 0xfffd : size == 1 ? first : first & (0x7fu >> size);
	for(size_t i = 1; i < size; i++)
		code = code << 6 | (static_cast<unsigned char>(text[i]) & 0x3fu);
	// At least one byte goes, so that loops end on malformed text too.
	text.remove_prefix(std::max<size_t>(size, 1));
	return code;
}

void AppendCodePoint(std::string &text, char32_t code)
{
	if(code < 0x80) {
		text += char(code);
	} else if(code < 0x800) {
		text += char(0xc0 | code >> 6);
		text += char(0x80 | (code & 0x3f));
	} else if(code < 0x10000) {
		text += char(0xe0 | code >> 12);
		text += char(0x80 | (code >> 6 & 0x3f));
		text += char(0x80 | (code & 0x3f));
	} else {
		text += char(0xf0 | code >> 18);
		text += char(0x80 | (code >> 12 & 0x3f));
		text += char(0x80 | (code >> 6 & 0x3f));
		text += char(0x80 | (code & 0x3f));
	}
}

int CountLetters(std::string_view text)
{
	int letters = 0;
	for(; !text.empty(); letters++)
		TakeCodePoint(text);
	return letters;
}

size_t FindLetter(std::string_view text, int letter)
{
	std::string_view rest = text;
	for(; letter > 0 && !rest.empty(); letter--)
		TakeCodePoint(rest);
	// An offset in bytes: letter 2 of "Адмирал" begins at 4.
	return text.size() - rest.size();
}

std::string SmallLetters(std::string_view text)
{
	// Made once and kept; when it is null, letters pass unchanged.
	static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
	std::string small;
	while(!text.empty()) {
		const char32_t code = TakeCodePoint(text);
		AppendCodePoint(small, letters ? char32_t(towlower_l(wint_t(code), letters)) : code);
	}
	return small;
}

} // namespace engine
