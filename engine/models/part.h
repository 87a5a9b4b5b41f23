#pragma once
// One line of a model's text file: what kind of part, and its numbers and words.

#include <initializer_list>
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
		mutable bool isRead = false;    // whoever builds the model has asked for it
		mutable bool isUnknown = false; // and had no use for this value
	};
	std::vector<Word> values;
	std::vector<Part> parts;
	mutable bool isUnknown = false; // nobody builds parts of this kind

	bool Has(std::string_view name) const { return Find(name) != nullptr; }
	std::string Text(std::string_view name, std::string_view fallback = "") const;
	float Number(std::string_view name, float fallback = 0) const;
	int Whole(std::string_view name, int fallback = 0) const { return RoundToInt(Number(name, float(fallback))); }
	std::vector<float> Numbers(std::string_view name) const;   // "1 2.5 3"
	Color Colour(std::string_view name, Color fallback) const; // "8a9096"
	// What a word stands for; another one than these counts as misspelt.
	template<typename T>
	T Choose(std::string_view name, std::initializer_list<std::pair<std::string_view, T>> forms, T fallback) const
	{
		const Word *found = FindWord(name);
		if(!found)
			return fallback;
		for(const auto &[word, form] : forms)
			if(word == found->value)
				return form;
		found->isUnknown = true;
		return fallback;
	}
	void Set(std::string_view name, std::string value);
	// Adds the words that nobody has asked for yet, as "look masttopp", and values and kinds that nobody
	// knows, as "look mast=lattise" and "carne": most likely they are misspelt.
	void ListMisspelt(std::vector<std::string> &words) const;

private:
	const Word *FindWord(std::string_view name) const;
	const std::string *Find(std::string_view name) const;
};

// A file of parts, or none with an error in the log that names the place.
bool ReadParts(const std::string &text, const std::string &file, Part &root);

} // namespace engine
