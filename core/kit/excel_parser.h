/*
 * Declares two containers of design tables, the full one and a small demo, as plain data. Both
 * derive from SheetTypes, whose lookup walks their fields and compares the names of the record
 * types, not of the fields. A table added here therefore also needs its entry in the RECORD list
 * in excel_parser.cpp.
 */
#pragma once
// The design tables as they come out of the designers' spreadsheets, one field a table. The
// running game gets the same records from the back end and does not read these.

#include "core/kit/sheet_types.h"
#include "core/records/game_tables.h"

// Records<> fields hold many rows, the others a single record. Where a field bears the name of its
// type, the type is written with a leading ::, because inside the struct the bare name would mean
// the field.
struct ExcelParser : SheetTypes {
	Records<UnitSpecStatus> UnitSpecList;
	::BuildingStatus BuildingStatus;
	Records<StorePackageStatus> StorePackageStatusList;
	EventStatus EventStatusList;
	Records<WarEffortStatus> WarEffortStatusList;
	Records<EscortStatus> EscortStatusList;
	Records<ConsumableStatus> ConsumableStatusList;
	Records<CommanderStatus> CommanderStatusList;
	Records<PlayerEmblemStatus> PlayerIconStatusList;
	Records<CamouflageStatus> CamouflageStatusList;
	Records<PartStatus> PartStatusList;
	Records<CrewStatus> CrewStatusList;
	Records<MaterialStatus> MaterialStatusList;
	Records<CarrierBuildStatus> CarrierBuildStatusList;
	Records<ModernizationStatus> ModernizationStatusList;
	Records<SynergyStatus> SynergyStatusList;
	Records<TacticsStatus> TacticsStatusList;
	Records<QuestStatus> QuestStatusList;
	::ShipTable ShipTable;
	::PartTable PartTable;
	::ExpTable ExpTable;
	DialogStatus Dialog;
	Records<::DialogTable> DialogTable;
	Records<TutorialStatus> TutorialStatusList;
	Records<BattleFront_Main> BattleFrontMainList;
	// The RECORD list spells the name the same way, so the two have to change together.
	Records<BattleFront_Path> BattleFrontPathLinst;
	Records<BattleFront> BattleFrontList;
	Records<BattleDaily> BattleDailyList;
	Records<BattleEscort> BattleEscortList;
	Records<BattlePve> BattlePveList;
	Records<BattlePvp_RankUp> BattlePvpRankUpList;
	Records<BattlePvp_WinStreak> BattlePvpWinStreakList;
	Records<BattlePvp_LevelStatus> BattlePvpLevelStatusList;
	::BattlePvp BattlePvp;
	Records<LocalizingData> LocalizingDataList;
	// Has the same row type as NoticeStatusList, so a lookup by type name cannot tell these two
	// tables apart.
	Records<NoticeStatus> NoticeAccountChangeList;
	Records<NoticeStatus> NoticeStatusList;
};

// --- The same container with a small table to try the import with.

struct ExcelImporterDemoChild {
	int Count = 0;
	float Range = 0;
	float TurnSpeed = 0;
	std::vector<std::string> Info;
	std::vector<std::string> ResourceIndex;
	std::vector<float> Size;
	std::vector<int> Barrel;
	std::vector<int> Turret;
	std::vector<float> Reload;
	std::vector<float> Angle;
	std::vector<std::string> EffectResourceIndex;
};

// The type for the sheet "ExcelImporterDemo". It nests ExcelImporterDemoChild both ways: as a
// single record in MainGun and Torpedo, as a list in SubGun.
struct Demo_ExcelClass {
	std::string ShipName;
	std::string Category;
	std::string SubCategory;
	int BeltArmor = 0;
	int DeckArmor = 0;
	float Maneuverability = 0;
	float Mobility = 0;
	float Length = 0;
	float Beam = 0;
	float Draft = 0;
	ExcelImporterDemoChild MainGun;
	Records<ExcelImporterDemoChild> SubGun;
	ExcelImporterDemoChild Torpedo;
	std::string StatusEffectResourceIndex;
	std::vector<std::string> SkinIndex;
};

// Searched only after ExcelParser has given no match.
struct Demo_ExcelParser : SheetTypes {
	Records<Demo_ExcelClass> Demo_ExcelDataList;
};
