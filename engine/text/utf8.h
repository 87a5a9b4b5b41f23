#pragma once
// Letters of a UTF-8 string.

#include <string>
#include <string_view>

namespace engine {

// Takes the first letter off the text. Bytes that are no UTF-8 become U+FFFD, one each.
char32_t TakeCodePoint(std::string_view &text);
void AppendCodePoint(std::string &text, char32_t code);
int CountLetters(std::string_view text);
// Without its last letter.
std::string_view DropLastLetter(std::string_view text);

} // namespace engine
