#pragma once
// What is packaged with the game, by its path below the content folder. The folder is found
// beside the program or above it, or named by the variable KELVARIN_CONTENT. What the build
// makes (tables, maps, sample accounts) lies in "made" beside the program and is found alike.

#include <string>
#include <string_view>
#include <vector>

namespace engine {

const std::string &ContentFolder();
const std::string &MadeFolder();
// Files of that folder take the place of packaged ones; "" ends that.
void SetContentOverlay(std::string folder);
// Where a packaged file lies, for libraries that open files themselves.
std::string ResourcePath(std::string_view resource);
bool HasResource(std::string_view resource);
// The whole file. Throws DataError when it is missing.
std::string ReadResource(std::string_view resource);
// The files below a folder with that ending, sorted by path; none when there is no such folder.
std::vector<std::string> ListResources(std::string_view folder, std::string_view ending = "");

} // namespace engine
