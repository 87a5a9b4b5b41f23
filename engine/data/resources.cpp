/*
 * Turns a resource's relative path into a real one by trying up to three roots in turn: the
 * overlay if set, the made folder, the content folder. Reading, testing and listing all use that
 * same list. The content and made folders are worked out once and kept, while the overlay may
 * change between calls.
 */
#include "engine/data/resources.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "engine/data/json.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

std::string s_Overlay;

fs::path ProgramFolder()
{
	std::error_code error;
	return fs::read_symlink("/proc/self/exe", error).parent_path();
}

std::string FindContentFolder()
{
	if(const char *named = std::getenv("KELVARIN_CONTENT"))
		return named;
	std::error_code error;
	// From /opt/game/bin it tries /opt/game/bin/content, then /opt/game/content, and so on up. An
	// unreadable link gives an empty path and no round at all.
	for(fs::path folder = ProgramFolder(); !folder.empty(); folder = folder.parent_path()) {
		if(fs::is_directory(folder / "content", error))
			return (folder / "content").string();
		// The parent of the root is the root itself, so the loop would not end.
		if(folder == folder.root_path())
			break;
	}
	return "content";
}

// The first that has a file counts.
std::vector<std::string> Folders()
{
	if(s_Overlay.empty())
		return {MadeFolder(), ContentFolder()};
	return {s_Overlay, MadeFolder(), ContentFolder()};
}

} // namespace

const std::string &ContentFolder()
{
	static const std::string folder = FindContentFolder();
	return folder;
}

const std::string &MadeFolder()
{
	static const std::string folder = (ProgramFolder() / "made").string();
	return folder;
}

void SetContentOverlay(std::string folder) { s_Overlay = std::move(folder); }

std::string ResourcePath(std::string_view resource)
{
	std::string path;
	std::error_code error;
	for(const std::string &folder : Folders())
		if(path = folder + "/" + std::string(resource); fs::exists(path, error))
			break;
	// With no match this is the path in the content folder, the last one tried.
	return path;
}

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
	for(const std::string &root : Folders())
		for(const fs::directory_entry &entry : fs::recursive_directory_iterator(fs::path(root) / folder, error))
			if(entry.is_regular_file(error) && entry.path().string().ends_with(ending))
				found.push_back(entry.path().lexically_relative(root).generic_string());
	// A file under several roots was found once for each; sorting brings the equal paths together
	// for unique.
	std::sort(found.begin(), found.end());
	found.erase(std::unique(found.begin(), found.end()), found.end());
	return found;
}

} // namespace engine
