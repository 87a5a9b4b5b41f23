#pragma once
// The writes that belong to no screen of their own: settings, deliveries, the rewards of ads, failed connections.

#include "rules/writes.h"

constexpr WriteKind kOptionsWrite{"OptionData"};                    // "OptionData"
constexpr WriteKind kToolTipWrite{"ToolTipRefresh"};                // "ToolTipStatus"
constexpr WriteKind kErrorLogWrite{"ErrorLog"};                     // "Error"
constexpr WriteKind kSupplyWrite{"NavalCommand", "ResourceCharge"}; // "Count", "EndTime"
constexpr WriteKind kQuestAdWrite{"Quest", "Ads_Quest"};            // "TargetIndex"
constexpr WriteKind kRecruitAdWrite{"Academy", "Ads_Recruit"};      // "Value", "AdsTime"
constexpr WriteKind kOverhaulAdWrite{"Dockyard", "Ads_Overhaul"};   // "Value", "Slot", "AdsTime"
constexpr WriteKind kStorePartAdWrite{"Ads", "StorePart"};          // "Count", "Time"
