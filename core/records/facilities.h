#pragma once
// The home port's facilities: the player's state of each, stored as one BuildingData.

#include "core/records/common.h"

struct NavalCommandData {
	int Level = 0;
	DateTime LevelUpStartTime;
	int BattleStar = 0;
	std::vector<std::string> WarEffortList; // bought perks, in order
	DateTime ResourceChargeTime;
};

// One convoy under way.
struct EscortData {
	int Chapter = 0;
	int Stage = 0;
	int Fleet = -1; // position in the fleet list; -1: none
	int Risk = 0;
	DateTime StartTime;

	EscortData() = default;
	EscortData(int chapter, int stage) : Chapter(chapter), Stage(stage) {}
};

struct PortData {
	int Level = 0;
	DateTime LevelUpStartTime;
	Records<EscortData> EscortList;
};

// One cargo run. The type is empty while the slot is idle.
struct TrainData {
	std::string Type;
	DateTime StartTime;
	int Time = 0;
	float Ratio = 0;
};

struct TrainStationData {
	int Level = 0;
	DateTime LevelUpStartTime;
	bool isPremium = false;
	int TrainSlot = 0;
	Records<TrainData> TrainList;
};

struct FactoryData {
	int Level = 0;
	DateTime LevelUpStartTime;
};

// One dock. The type names its job, such as "Overhaul", and is empty while it is idle.
struct DockyardSlotData {
	std::string Type;
	std::string Index;
	int Grade = 0;
	DateTime EndTime;
	DateTime StartTime;
};

struct DailyProduceData {
	bool isOpen = false;
	std::string Type;
	std::string Category;
	int Grade = 0;
	std::string Index;
};

struct DockyardData {
	int Level = 0;
	DateTime LevelUpStartTime;
	int ConfirmationCount = 0;
	int DailyProduceSlot = 0;
	Records<DailyProduceData> DailyProduceList;
	DateTime DailyProduceTime;
	Records<DockyardSlotData> SlotDataList;
	DateTime OverhaulAdsTime;
	std::string CarrierBuildIndex;
	DateTime CarrierBuildEndTime;
	std::vector<int> CarrierBuildRewardSlot;
	OrderedMap<DateTime> CompleteCarrierDateList;
};

struct AcademyData {
	int Level = 0;
	DateTime LevelUpStartTime;
	DateTime RecruitTime;
	DateTime RecruitAdsTime;
	std::vector<std::string> TrainingList;
};

struct AircraftResearchData {
	std::string Index;
	int ResearchProgress = 0;
	int TestFlightCount = 0;
};

struct LabData {
	int Level = 0;
	DateTime LevelUpStartTime;
	OrderedMap<int> ConsumableLevel;
	Records<AircraftResearchData> AirCraftResearchDataList;
	std::string AnalysisShipID;
	DateTime AnalysisEndTime;
	std::string AnalysisResultIndex;
	int AnalysisRsultGrade = 0;
};

struct BuildingData {
	::NavalCommandData NavalCommandData;
	::PortData PortData;
	::TrainStationData TrainStationData;
	::FactoryData FactoryData;
	::DockyardData DockyardData;
	::AcademyData AcademyData;
	::LabData LabData;
};
