// What the lower folders may not know.

#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>

#include "engine/data/resources.h"

// Reads the files below the listed folders line by line and compares their quoted includes with
// the path prefixes known to that folder. The order of `plain` is the layering itself, since upTo
// cuts it after a folder's own entry, while the battle folders start from a shared list. Includes
// in angle brackets are passed over.
TEST(Layers, TheLowerOnesIncludeNothingAboveThem)
{
	namespace fs = std::filesystem;
	using Folders = std::vector<std::string>;
	const Folders plain = {"engine/", "core/game.h",   "core/records/", "core/texts/texts.h", "core/texts/text_files.h",
	                       "specs/",  "core/helpers/", "rules/",        "core/version.h",     "services/"};
	// The name must be an entry of `plain`, as the +1 would otherwise step past its end. For
	// "specs/" the first six entries remain.
	auto upTo = [&](const char *last) { return Folders(plain.begin(), std::ranges::find(plain, last) + 1); };
	const Folders battle = {"engine/",  "core/",           "specs/",        "rules/",         "services/",
	                        "backend/", "battle/control/", "battle/units/", "battle/effects/"};
	Folders hud = battle;
	hud.push_back("battle/hud/");
	struct Layer {
		const char *folder;
		Folders known;
		// Without this, headers in engine/ui/ are refused even though the prefix "engine/" is
		// known.
		bool knowsScreens = false;
	} const layers[] = {{"engine", {"engine/"}, true},  {"core/records", upTo("core/records/")}, {"specs", upTo("specs/")},
	                    {"rules", upTo("rules/")},      {"services", upTo("services/")},         {"battle/control", battle, true},
	                    {"battle/units", battle, true}, {"battle/effects", battle, true},        {"battle/hud", hud, true}};
	constexpr std::string_view kInclude = "#include \"";
	for(const auto &[folder, known, knowsScreens] : layers) {
		int includes = 0;
		for(const auto &entry : fs::recursive_directory_iterator(fs::path(engine::ContentFolder()).parent_path() / folder)) {
			std::ifstream file(entry.path());
			for(std::string line; entry.is_regular_file() && std::getline(file, line);) {
				if(!line.starts_with(kInclude))
					continue;
				includes++;
				const std::string header = line.substr(kInclude.size());
				const bool isScreen = !knowsScreens && header.starts_with("engine/ui/");
				EXPECT_TRUE(!isScreen &&
				            std::ranges::any_of(known, [&](const std::string &each) { return header.starts_with(each); }))
				        << entry.path() << ": " << line;
			}
		}
		// A folder in which no include was found would otherwise pass without one comparison.
		EXPECT_GT(includes, 0) << folder;
	}
}
