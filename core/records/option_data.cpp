/*
 * Lists for RECORD the fields of the player's settings, in the order in which the struct declares
 * them.
 */
#include "core/records/option_data.h"

RECORD(OptionData, m_Language, NightNoti, ProductionNoti, RepairNoti, MaxResourceNoti, ExpeditionNoti, MasterVolume, MusicVolume,
       BattleSFXVolume, UISFXVolume, BatteryOptimization, isShadow, GraphicQuality, Frame, Resolution, PostProcessing, isScenario,
       m_isEquipChangePopup, isAutoLock, isAutoSkip, isQuickProduce, isProducePresentation, isAutoSupply)
