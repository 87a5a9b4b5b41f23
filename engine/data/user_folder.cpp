/*
 * Chooses the user's folder at the first request, or takes the one a run names, and creates it
 * either way.
 */
#include "engine/data/user_folder.h"

#include <cstdlib>
#include <filesystem>

namespace engine {
namespace {

std::string FindUserFolder()
{
	// A variable set to an empty text counts as not set.
	if(const char *data = std::getenv("XDG_DATA_HOME"); data && *data)
		return std::string(data) + "/kelvarin";
	if(const char *home = std::getenv("HOME"); home && *home)
		return std::string(home) + "/.local/share/kelvarin";
	return "userdata";
}

std::string s_Folder;

} // namespace

const std::string &UserFolder()
{
	if(s_Folder.empty())
		SetUserFolder(FindUserFolder());
	return s_Folder;
}

void SetUserFolder(std::string folder)
{
	s_Folder = std::move(folder);
	std::error_code error;
	std::filesystem::create_directories(s_Folder, error);
}

} // namespace engine
