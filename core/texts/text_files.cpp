/*
 * Merges the JSON text files of a folder into one table, and fits a name for use in the middle of
 * a line. ReadTextFiles skips a key that an earlier file brought and lets FillGaps complete an
 * entry before it is moved into the result.
 */
#include "core/texts/text_files.h"

#include <cctype>

#include "engine/core/log.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"

RECORD(TextEntry, Kor, Eng, Jpn, Rus, Deu, ChnT)

namespace {

void FillGaps(TextEntry &entry, const std::string &key, const std::string &file)
{
	// Walks the fields that RECORD lists for TextEntry, so a language added there is checked too.
	// The cast requires each of them to be a std::string.
	for(const Field &language : RecordOf<TextEntry>().fields) {
		std::string &text = *static_cast<std::string *>(language.In(&entry));
		if(!text.empty())
			continue;
		LogError(file + ": " + key + " has no text in " + language.name);
		// Without English the key itself goes in, first for Kor and then for Eng, from where the
		// later languages take it.
		text = entry.Eng.empty() ? key : entry.Eng;
	}
}

} // namespace

OrderedMap<TextEntry> ReadTextFiles(std::string_view folder)
{
	OrderedMap<TextEntry> all;
	for(const std::string &file : ListResources(folder, ".json"))
		for(auto &[key, entry] : FromJsonFile<OrderedMap<TextEntry>>(ResourcePath(file))) {
			if(all.Contains(key)) {
				LogError(file + ": " + key + " stands in another file already");
				continue;
			}
			FillGaps(entry, key, file);
			all[key] = std::move(entry);
		}
	return all;
}

std::string InsideALine(std::string name, std::string_view language)
{
	// The cast matters for bytes above 127: where char is signed they would be negative, which
	// tolower doesn't allow.
	if(language == "Eng" && !name.empty())
		name[0] = char(std::tolower(static_cast<unsigned char>(name[0])));
	constexpr std::string_view kCapitals = "АБВГДЕЁЖЗИЙКЛМНОПРСТУФХЦЧШЩЭЮЯ", kSmall = "абвгдеёжзийклмнопрстуфхцчшщэюя";
	// In UTF-8 each of these letters takes two bytes, so one offset fits both lists: "Б" and "б"
	// both stand at 2.
	constexpr size_t kLetter = 2; // bytes
	if(language == "Rus")
		for(size_t at = 0; at < kCapitals.size(); at += kLetter)
			if(name.starts_with(kCapitals.substr(at, kLetter)))
				return name.replace(0, kLetter, kSmall.substr(at, kLetter));
	return name;
}
