#pragma once
// All that the back end delivers for everybody. It stays unchanged for the run, apart from what an answer replaces.

#include "core/records/battle_modes.h"
#include "core/records/catalogue.h"
#include "core/records/events.h"
#include "core/records/facility_tables.h"
#include "core/records/fortress.h"
#include "core/records/owned.h"
#include "core/records/ranked.h"
#include "core/records/stage_level.h"
#include "core/records/story.h"
#include "core/records/text_index.h"
#include "core/records/unit_spec.h"

// Copies of table entries that can be calculated with: see specs/.
struct O_ShipSpecStatus;
struct O_AircraftSpecStatus;
struct O_PartStatus;
struct O_CrewStatus;

struct GameTables {
	// --- Texts
	Records<LocalizingData> LocalizingDataList;
	TextIndex LocalizingIndex; // of that list
	Records<NoticeStatus> NoticeStatusList;
	Records<NoticeStatus> NoticeStatusList_AccountExchange;
	Records<DialogTable> DialogTableList;
	Records<TutorialStatus> TutorialStatusList;

	// --- Units and what they carry
	Records<O_ShipSpecStatus> ShipSpecStatusList;
	Records<O_AircraftSpecStatus> AircraftSpecStatusList;
	Records<O_PartStatus> PartStatusList;
	Records<O_CrewStatus> CrewStatusList;
	Records<CommanderStatus> CommanderStatusList;
	Records<MaterialStatus> MaterialStatusList;
	Records<ModernizationStatus> ModernizationStatusList;
	Records<ConsumableStatus> ConsumableStatusList;
	Records<SynergyStatus> SynergyStatusList;
	Records<TacticsStatus> TacticsStatusList;
	Records<CamouflageStatus> CamouflageStatusList;
	Records<CamouflageStatus> FlagStatusList;   // national flags
	Records<CamouflageStatus> SignalStatusList; // signal flags
	Records<::UnitEffect> UnitEffect;

	// --- Battles
	Records<O_BattleFront> BattleFrontList;
	Records<O_BattleDaily> BattleDailyList;
	Records<O_BattleDaily> BattleBermudaList;
	Records<O_BattleEscort> BattleEscortList;
	::BattlePvp BattlePvp;
	Records<BattlePve> BattlePveList;
	Records<StageLevelStatus> StageLevelStatusList;

	// --- The home port and its economy
	::BuildingStatus BuildingStatus;
	Records<CarrierBuildStatus> CarrierBuildStatusList;
	Records<PlayerEmblemStatus> PlayerEmblemStatusList;
	Records<WarEffortStatus> WarEffortStatusList;
	Records<EscortStatus> EscortStatusList;
	Records<QuestStatus> QuestStatusList;
	Records<StorePackageStatus> StorePackageStatusList;
	::ShipTable ShipTable;
	::PartTable PartTable;
	::ExpTable ExpTable;
	EventStatus Event;
	::ServerRefreshData ServerRefreshData;
};
