#pragma once
// The device that the game runs on, as far as the game asks about it. A desktop; a run can
// pose as a phone, so that the branches for one are seen working.

#include <string>

namespace engine {

enum class Platform { Desktop, Android, Apple };
Platform GetPlatform();
void SetPlatform(Platform platform);
inline bool IsPhone() { return GetPlatform() != Platform::Desktop; }

// "ko", "en", "de", "zh-TW", "zh-CN": the language that the user's system speaks.
const std::string &SystemLanguage();
void SetSystemLanguage(std::string language);

// The same for every run on this device, and unlike any other's.
std::string DeviceId();

std::string GetClipboard();
void SetClipboard(const std::string &text);

// Shows a page in the user's browser: a web address, or one that comes with the game, such as
// "pages/terms_eng.html". Nothing else is opened; false for it.
// A run without a window opens nothing.
bool OpenLink(const std::string &address);

} // namespace engine
