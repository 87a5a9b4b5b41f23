#include "core/texts/text_files.h"

#include "engine/core/log.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"

RECORD(TextEntry, Kor, Eng, Jpn, Rus, Deu, ChnT)

namespace {

void FillGaps(TextEntry &entry, const std::string &key, const std::string &file)
{
	for(const Field &language : RecordOf<TextEntry>().fields) {
		std::string &text = *static_cast<std::string *>(language.In(&entry));
		if(!text.empty())
			continue;
		LogError(file + ": " + key + " has no text in " + language.name);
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
