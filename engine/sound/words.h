#pragma once
// The plain text form in which sounds, mixers and scores are written: one thing a line, a
// word that says what it is, then words and name=value pairs. "#" starts a comment.

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/data/parse.h"

namespace engine {

struct WordLine {
	std::string_view kind;               // the first word
	std::vector<std::string_view> words; // those after it that are no pairs
	std::vector<std::pair<std::string_view, std::string_view>> pairs;
	std::string_view rest; // all after the first word, as it stands
	std::string place;     // "file:12", for messages

	std::string_view Word(size_t index) const; // fails when it is missing
	float Number(std::string_view text) const;
	[[noreturn]] void Fail(const std::string &what) const; // throws DataError
};

// `text` must outlive the lines.
std::vector<WordLine> ReadWordLines(std::string_view text, const std::string &file);

} // namespace engine
