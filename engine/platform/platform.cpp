/*
 * Answers what the game asks of its device: platform, language, an identity, the clipboard and the
 * browser. The platform and language are process-wide values that setters can replace. Without a
 * real window the clipboard lives in s_Clipboard and links open nothing.
 */
#include "engine/platform/platform.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <random>

#include <SDL.h>

#include "engine/core/log.h"
#include "engine/data/preferences.h"
#include "engine/data/resources.h"

namespace engine {
namespace {

Platform s_Platform = Platform::Desktop;
std::string s_Language, s_Clipboard;

// From what a system calls its locales: "ko_KR.UTF-8", "zh_Hant_HK", "de", "C".
std::string ReadLanguage()
{
	for(const char *variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
		const char *value = std::getenv(variable);
		if(!value || !*value)
			continue;
		std::string locale = value, language = locale.substr(0, locale.find_first_of("_-.@"));
		// Breaks rather than continues, so LC_ALL=C gives "en" even if LANG names another
		// language.
		if(language == "C" || language == "POSIX")
			break;
		if(language != "zh")
			return language;
		// Chinese is split by script: "zh_Hant_HK" gives "zh-TW", plain "zh" gives "zh-CN".
		bool traditional = locale.find("TW") != locale.npos || locale.find("HK") != locale.npos ||
		                   locale.find("MO") != locale.npos || locale.find("Hant") != locale.npos;
		return traditional ? "zh-TW" : "zh-CN";
	}
	return "en";
}

bool HasWindow()
{
	const char *driver = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetCurrentVideoDriver() : nullptr;
	return driver && std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
}

} // namespace

Platform GetPlatform() { return s_Platform; }
void SetPlatform(Platform platform) { s_Platform = platform; }

const std::string &SystemLanguage()
{
	// Setting an empty language makes the next call read the environment again.
	if(s_Language.empty())
		s_Language = ReadLanguage();
	return s_Language;
}

void SetSystemLanguage(std::string language) { s_Language = std::move(language); }

std::string DeviceId()
{
	std::string id = Preferences::GetText("DeviceId");
	if(!id.empty())
		return id;
	std::random_device source;
	for(int i = 0; i < 4; ++i) {
		// Eight digits and the closing zero. Padding keeps each part at eight, so the id has 4 x 8
		// = 32 digits.
		char part[9];
		std::snprintf(part, sizeof part, "%08x", source());
		id += part;
	}
	Preferences::Set("DeviceId", id);
	return id;
}

std::string GetClipboard()
{
	if(!HasWindow())
		return s_Clipboard;
	char *text = SDL_GetClipboardText();
	std::string copy = text ? text : "";
	SDL_free(text);
	return copy;
}

void SetClipboard(const std::string &text)
{
	s_Clipboard = text;
	if(HasWindow())
		SDL_SetClipboardText(text.c_str());
}

bool OpenLink(const std::string &address)
{
	// Only an exact entry of the page list is turned into a file path; other paths on the disk are
	// refused.
	std::string target = address;
	if(std::ranges::count(ListResources("pages", ".html"), address))
		target = std::filesystem::absolute(ResourcePath(address)).string();
	else if(!address.starts_with("https://") && !address.starts_with("http://")) {
		LogSlip("Neither a web address nor a page of the game: " + address);
		return false;
	}
	return !HasWindow() || SDL_OpenURL(target.c_str()) == 0;
}

} // namespace engine
