#pragma once
// One line of a model's text file: what kind of part, and its numbers and words.

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/math.h"

namespace engine {

struct Part {
	std::string kind;
	struct Word {
		std::string name, value;
		mutable bool isRead = false; // whoever builds the model has asked for it
	};
	std::vector<Word> values;
	std::vector<Part> parts;

	bool Has(std::string_view name) const { return Find(name) != nullptr; }
	std::string Text(std::string_view name, std::string_view fallback = "") const;
	float Number(std::string_view name, float fallback = 0) const;
	int Whole(std::string_view name, int fallback = 0) const { return RoundToInt(Number(name, float(fallback))); }
	std::vector<float> Numbers(std::string_view name) const;   // "1 2.5 3"
	Color Colour(std::string_view name, Color fallback) const; // "8a9096"
	void Set(std::string_view name, std::string value);
	// Adds the words that nobody has asked for yet, as "mast masttop": most likely they are misspelt.
	void ListUnread(std::vector<std::string> &words) const;

private:
	const std::string *Find(std::string_view name) const;
};

// A file of parts, or none with an error in the log that names the place.
bool ReadParts(const std::string &text, const std::string &file, Part &root);

} // namespace engine
