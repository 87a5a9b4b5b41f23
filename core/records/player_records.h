#pragma once
// One player's records, as the back end keeps them and the game changes them in place.

#include "core/records/facilities.h"
#include "core/records/option_data.h"
#include "core/records/owned.h"
#include "core/records/player.h"
#include "core/records/ranked.h"

class O_CalculateShip; // see specs/

struct PlayerRecords {
	// --- Who it is
	std::string m_PlayfabID;
	std::string m_PlayerName;
	std::string m_PlayerIcon;
	AccountInfo m_AccountInfo;
	Terms m_Terms;

	// --- Account and progress
	::PlayerData PlayerData;
	OrderedMap<int> AnalyticsStatus; // counters by name
	::ToolTipStatus ToolTipStatus;
	Records<QuestData> QuestDataList;
	::LimitData LimitData;
	Records<TimerGroup> TimerGroupList;
	::BuildingData BuildingData;
	::BattleData BattleData;
	Records<MailData> MailDataList;
	Collection CollectionData;
	Records<CustomPackageSaveData> CustomPackageSaveDataList;
	::OptionData OptionData;

	// --- What the player owns
	Records<PossessionShip> ShipList; // without the carriers
	Records<PossessionShip> CarrierList;
	Records<PossessionPart> PartList;
	Records<PossessionCrew> CrewList;
	Records<CommanderData> CommanderDataList;
	Records<AircraftData> AircraftList;
	Records<MaterialData> MaterialList;
	Records<ModernizationData> ModernizationList;
	Records<CamouflageData> CamouflageDataList;
	Records<FleetData> FleetDataList = Records<FleetData>(2);
	Records<CVTacticsData> CVTacticsDataList;

	// --- Ranked play
	PvpInfo PvpInfoData;
	bool PvpInfoInit = false; // a ranked record was read
	Records<PvpOpponentStatus> PvpInfo_Opponent;
	PvpLog PvpLogData;
	PvpLeaderboardStatus PvpLeaderboard_Top50;
	PvpLeaderboardStatus PvpLeaderboard_HOF;

	// --- Worked out from the above after each load
	Records<O_CalculateShip> CalculateShipList; // one an owned ship
	int HighScore = 0;
	std::string HighScoreShip;
	std::string HighScoreShipCamouflage;

	// --- Changes that wait to be sent
	Records<SendData> SendDataList;
};
