/*
 * Reads XML into a tree of Parts that keep every value as text until somebody asks for it as a
 * number, list or colour. Lookups go through FindWord, which marks the word as read even in a
 * const Part. ListMisspelt reports what is still unmarked, so it has to run after the model is
 * built.
 */
#include "engine/models/part.h"

#include <charconv>

#include <pugixml.hpp>

#include "engine/core/log.h"
#include "engine/data/parse.h"

namespace engine {

namespace {

void Take(const pugi::xml_node &node, Part &part)
{
	part.kind = node.name();
	for(const pugi::xml_attribute &attribute : node.attributes())
		part.values.push_back({attribute.name(), attribute.value()});
	// Only elements become parts; text and comments between them are dropped.
	for(const pugi::xml_node &child : node.children())
		if(child.type() == pugi::node_element)
			Take(child, part.parts.emplace_back());
}

} // namespace

const Part::Word *Part::FindWord(std::string_view name) const
{
	for(const Word &word : values)
		if(word.name == name) {
			word.isRead = true;
			return &word;
		}
	return nullptr;
}

const std::string *Part::Find(std::string_view name) const
{
	const Word *word = FindWord(name);
	return word ? &word->value : nullptr;
}

std::string Part::Text(std::string_view name, std::string_view fallback) const
{
	const std::string *found = Find(name);
	return found ? *found : std::string(fallback);
}

float Part::Number(std::string_view name, float fallback) const
{
	const std::string *found = Find(name);
	// from_chars leaves the value alone when it fails, so "abc" gives the fallback, while "12m"
	// gives 12.
	float value = fallback;
	if(found)
		std::from_chars(found->data(), found->data() + found->size(), value);
	return value;
}

std::vector<float> Part::Numbers(std::string_view name) const
{
	const std::string *found = Find(name);
	return found ? FindNumbers(*found) : std::vector<float>();
}

Color Part::Colour(std::string_view name, Color fallback) const
{
	const std::string *found = Find(name);
	unsigned value = 0;
	// The text holds no alpha, so that comes from the fallback; "8a9096" gives 138, 144 and 150
	// out of 255.
	if(!found || std::from_chars(found->data(), found->data() + found->size(), value, 16).ec != std::errc())
		return fallback;
	return {float(value >> 16 & 255) / 255, float(value >> 8 & 255) / 255, float(value & 255) / 255, fallback.a};
}

void Part::Set(std::string_view name, std::string value)
{
	for(Word &word : values)
		if(word.name == name) {
			word.value = std::move(value);
			return;
		}
	values.push_back({std::string(name), std::move(value)});
}

void Part::ListMisspelt(std::vector<std::string> &words) const
{
	if(isUnknown)
		words.push_back(kind);
	for(const Word &word : values)
		if(!word.isRead)
			words.push_back(kind + " " + word.name);
		else if(word.isUnknown)
			words.push_back(kind + " " + word.name + "=" + word.value);
	for(const Part &part : parts)
		part.ListMisspelt(words);
}

bool ReadParts(const std::string &text, const std::string &file, Part &root)
{
	pugi::xml_document document;
	pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
	if(!result) {
		auto line = 1 + std::count(text.begin(), text.begin() + std::min(result.offset, std::ptrdiff_t(text.size())), '\n');
		LogError(file + ":" + std::to_string(line) + ": " + result.description());
		return false;
	}
	// Take appends, so `root` should come in empty; after a parse error it is left untouched.
	Take(document.document_element(), root);
	return true;
}

} // namespace engine
