#include "engine/text/utf8.h"

#include <cwctype>
#include <locale.h>

namespace engine {

char32_t TakeCodePoint(std::string_view &text)
{
	auto first = static_cast<unsigned char>(text[0]);
	int more = first < 0x80                    ? 0
	           : first >= 0xf0 && first < 0xf5 ? 3
	           : first >= 0xe0 && first < 0xf0 ? 2
	           : first >= 0xc2 && first < 0xe0 ? 1
	                                           : -1;
	if(more < 0 || text.size() <= size_t(more)) {
		text.remove_prefix(1);
		return 0xfffd;
	}
	char32_t code = more == 0 ? first : first & (0x3fu >> more);
	for(int i = 1; i <= more; i++) {
		auto next = static_cast<unsigned char>(text[size_t(i)]);
		if((next & 0xc0) != 0x80) {
			text.remove_prefix(1);
			return 0xfffd;
		}
		code = code << 6 | (next & 0x3fu);
	}
	text.remove_prefix(size_t(more) + 1);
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
	return text.size() - rest.size();
}

std::string SmallLetters(std::string_view text)
{
	static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
	std::string small;
	while(!text.empty()) {
		const char32_t code = TakeCodePoint(text);
		AppendCodePoint(small, letters ? char32_t(towlower_l(wint_t(code), letters)) : code);
	}
	return small;
}

} // namespace engine
