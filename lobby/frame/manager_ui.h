#pragma once
// The lobby's frame. It exists only while the lobby scene is loaded; whoever serves other
// scenes too asks for the instance first.

#include "core/kit/singleton.h"
#include "core/records/player.h"

class Manager_UI : public Orvendale::Singleton<Manager_UI> {
public:
	std::string CurrentWindow = "Lobby"; // the open windows, joined by "_"
	std::string QuestAdsIndex;           // the quest whose ad is being watched
	bool isMainSceneLoaded = false;      // the loading screen waits for it
	bool isFirstPopup = false;           // the day's events were not shown yet
	bool isLimitCheck = false;           // the day's turn was asked for and not answered yet

	void OnCreated() override;

	// Lays the lobby out; the loading screen calls it after every load.
	void LobbySetting();

	// Appends a window to the path, or replaces the path.
	void WindowChange(bool isAdd, const std::string &Window, bool TopSetting);

	void BackButton(); // closes the last window

	// Every change of a resource that the device decides (the rule: rules/resources.h).
	void ResourceChange(MaterialData &materialData, int count, bool isRefresh, bool isNoLimit);
	void ResourceChange(const std::string &materialIndex, int count, bool isRefresh, bool isNoLimit);

	// The busy background of writes that the player waits for.
	void BackGroundUseStart();
	void BackGroundUseEnd();
	bool IgnoreBackGround = false; // the next start shows nothing
};
