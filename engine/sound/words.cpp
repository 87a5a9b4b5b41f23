/*
 * Splits text into WordLines: each line loses its comment and outer blanks and, if anything is
 * left, becomes a kind, words and pairs. These are views into the caller's text; only the place is
 * a string of its own. Fail puts it before the message it throws.
 */
#include "engine/sound/words.h"

#include "engine/data/json.h"

namespace engine {
namespace {

// A sharp note holds a "#" too: a comment starts with one after a blank.
std::string_view WithoutComment(std::string_view line)
{
	for(size_t i = 0; i < line.size(); i++)
		if(line[i] == '#' && (i == 0 || line[i - 1] == ' ' || line[i - 1] == '\t'))
			return line.substr(0, i);
	return line;
}

WordLine ReadLine(std::string_view text, std::string place)
{
	WordLine line;
	line.place = std::move(place);
	// Without a blank the search gives npos, and substr would throw beyond the size.
	size_t end = std::min(text.find_first_of(" \t"), text.size());
	line.kind = text.substr(0, end);
	line.rest = Trim(text.substr(end));
	// The step uses the end of the word just read. "note C#4 gain=0.5" gives the kind "note", the
	// word "C#4" and the pair "gain", "0.5".
	for(std::string_view rest = line.rest; !rest.empty(); rest = Trim(rest.substr(end))) {
		end = std::min(rest.find_first_of(" \t"), rest.size());
		std::string_view word = rest.substr(0, end);
		size_t equals = word.find('=');
		if(equals == word.npos)
			line.words.push_back(word);
		else
			line.pairs.emplace_back(word.substr(0, equals), word.substr(equals + 1));
	}
	return line;
}

} // namespace

std::vector<WordLine> ReadWordLines(std::string_view text, const std::string &file)
{
	std::vector<WordLine> lines;
	int number = 0;
	for(std::string_view line : Split(text, '\n')) {
		// Counted before empty lines are dropped, so that places match the file.
		number++;
		line = Trim(WithoutComment(line));
		if(!line.empty())
			lines.push_back(ReadLine(line, file + ":" + std::to_string(number)));
	}
	return lines;
}

void WordLine::Fail(const std::string &what) const { throw DataError(place + ": " + what); }

std::string_view WordLine::Word(size_t index) const
{
	if(index >= words.size())
		Fail("'" + std::string(kind) + "' needs more words");
	return words[index];
}

float WordLine::Number(std::string_view text) const
{
	float value = 0;
	if(!ParseNumber(text, value))
		Fail("'" + std::string(text) + "' is not a number");
	return value;
}

} // namespace engine
