// What the lower folders may not know.

#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>

#include "engine/data/resources.h"

TEST(Layers, TheLowerOnesIncludeNothingAboveThem)
{
	namespace fs = std::filesystem;
	const std::vector<std::string> plain = {
	        "engine/",        "core/records/", "core/helpers/", "core/texts/texts.h", "core/texts/text_files.h", "core/game.h",
	        "core/version.h", "specs/",        "rules/",        "services/"};
	const std::vector<std::string> battle = {"engine/",  "core/",           "specs/",        "rules/",         "services/",
	                                         "backend/", "battle/control/", "battle/units/", "battle/effects/"};
	std::vector<std::string> hud = battle;
	hud.push_back("battle/hud/");
	const std::pair<const char *, std::vector<std::string>> allowed[] = {
	        {"engine", {"engine/"}},  {"core/records", plain},    {"specs", plain},
	        {"rules", plain},         {"services", plain},        {"battle/control", battle},
	        {"battle/units", battle}, {"battle/effects", battle}, {"battle/hud", hud}};
	constexpr std::string_view kInclude = "#include \"";
	for(const auto &[folder, known] : allowed) {
		int includes = 0;
		for(const auto &entry : fs::recursive_directory_iterator(fs::path(engine::ContentFolder()).parent_path() / folder)) {
			std::ifstream file(entry.path());
			for(std::string line; entry.is_regular_file() && std::getline(file, line);) {
				if(!line.starts_with(kInclude))
					continue;
				includes++;
				const std::string header = line.substr(kInclude.size());
				const bool isScreen = known == plain && header.starts_with("engine/ui/");
				EXPECT_TRUE(!isScreen &&
				            std::ranges::any_of(known, [&](const std::string &each) { return header.starts_with(each); }))
				        << entry.path() << ": " << line;
			}
		}
		EXPECT_GT(includes, 0) << folder;
	}
}
