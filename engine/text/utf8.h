#pragma once
// Letters of a UTF-8 string.

#include <string>
#include <string_view>

namespace engine {

// How many bytes the first letter takes; 0 when they are no UTF-8.
size_t LetterSize(std::string_view text);
// Takes the first letter off the text. Bytes that are no UTF-8 become U+FFFD, one each.
char32_t TakeCodePoint(std::string_view &text);
void AppendCodePoint(std::string &text, char32_t code);
// For comparing what people have typed: "Адмирал" becomes "адмирал", whatever the system's language.
std::string SmallLetters(std::string_view text);
int CountLetters(std::string_view text);
// Where that letter begins; the end of the text when it has fewer.
size_t FindLetter(std::string_view text, int letter);

} // namespace engine
