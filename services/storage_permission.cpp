/*
 * Keeps the state of the storage permission and changes it a moment after the game asks or opens
 * the settings.
 */
#include "services/storage_permission.h"

#include "services/later.h"
#include "services/switches.h"

namespace {

constexpr double kAnswerSeconds = 1; // that the owner takes

std::string s_Setting = "on";
StoragePermission s_Permission = StoragePermission::Granted;

const ServiceSwitch storage("storage", [](std::string_view setting) {
	if(setting != "on" && setting != "ask" && setting != "refused")
		return false;
	s_Setting = setting;
	// "ask" and "refused" start alike; they part when the answer to AskForStorage arrives, which
	// reads the setting at that time.
	s_Permission = setting == "on" ? StoragePermission::Granted : StoragePermission::MayAsk;
	return true;
});

} // namespace

StoragePermission GetStoragePermission() { return s_Permission; }

void AskForStorage()
{
	Later(kAnswerSeconds,
	      [] { s_Permission = s_Setting == "refused" ? StoragePermission::Refused : StoragePermission::Granted; });
}

void OpenAppSettings()
{
	// The settings grant the permission whatever was answered before, which is the way out of a
	// refusal.
	Later(kAnswerSeconds, [] { s_Permission = StoragePermission::Granted; });
}

std::string OperatingSystem() { return s_Setting == "on" ? "Android OS 14 / API-34" : "Android OS 9 / API-28"; }
