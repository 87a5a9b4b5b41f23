#pragma once
// The player's settings. How they are applied is written in core/options.

#include "core/records/common.h"

struct OptionData {
	std::string m_Language;
	bool NightNoti = false;
	bool ProductionNoti = false;
	bool RepairNoti = false;
	bool MaxResourceNoti = false;
	bool ExpeditionNoti = false;
	int MasterVolume = 0; // volumes: 0 to 100
	int MusicVolume = 0;
	int BattleSFXVolume = 0;
	int UISFXVolume = 0;
	bool BatteryOptimization = false;
	bool isShadow = false;
	int GraphicQuality = 0;
	int Frame = 0;
	int Resolution = 0; // the screen's shorter side, in pixels
	bool PostProcessing = false;
	bool isScenario = false;
	bool m_isEquipChangePopup = false;
	bool isAutoLock = false;
	bool isAutoSkip = false;
	bool isQuickProduce = false;
	bool isProducePresentation = false;
	bool isAutoSupply = false;

	OptionData() = default;
	explicit OptionData(bool isReset); // the settings a new player starts with

	void GraphicRefresh() const;
	void VolumeRefresh() const; // all of the following
	void VolumeRefreshMaster() const;
	void VolumeRefreshBGM() const;
	void VolumeRefreshSFX() const;
	void VolumeRefreshUI() const;
	void VolumeRefreshSFX_Mute() const;
	static float VolumeValue(float Value); // a volume of 0 to 100 in decibels
};
