#include "engine/data/resources.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "engine/data/json.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

std::string FindContentFolder()
{
	if(const char *named = std::getenv("KELVARIN_CONTENT"))
		return named;
	std::error_code error;
	fs::path program = fs::read_symlink("/proc/self/exe", error);
	for(fs::path folder = program.parent_path(); !folder.empty(); folder = folder.parent_path()) {
		if(fs::is_directory(folder / "content", error))
			return (folder / "content").string();
		if(folder == folder.root_path())
			break;
	}
	return "content";
}

} // namespace

const std::string &ContentFolder()
{
	static const std::string folder = FindContentFolder();
	return folder;
}

std::string ResourcePath(std::string_view resource) { return ContentFolder() + "/" + std::string(resource); }

bool HasResource(std::string_view resource)
{
	std::error_code error;
	return fs::is_regular_file(ResourcePath(resource), error);
}

std::string ReadResource(std::string_view resource) { return ReadFile(ResourcePath(resource)); }

std::vector<std::string> ListResources(std::string_view folder, std::string_view ending)
{
	std::vector<std::string> found;
	std::error_code error;
	for(const fs::directory_entry &entry : fs::recursive_directory_iterator(ResourcePath(folder), error))
		if(entry.is_regular_file(error) && entry.path().string().ends_with(ending))
			found.push_back(entry.path().lexically_relative(ContentFolder()).generic_string());
	std::sort(found.begin(), found.end());
	return found;
}

} // namespace engine
