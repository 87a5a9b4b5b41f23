/*
 * Lists for RECORD the fields of the player's state of the home port, parts before wholes:
 * EscortData stands before PortData, TrainData before TrainStationData, and BuildingData comes
 * last because it holds the seven facilities as members.
 */
#include "core/records/facilities.h"

// Each of the seven facilities begins with Level and LevelUpStartTime, but they share no base
// type. A change to that pair therefore has to be made in seven structs and in seven lists here.
RECORD(NavalCommandData, Level, LevelUpStartTime, BattleStar, WarEffortList, ResourceChargeTime)
RECORD(EscortData, Chapter, Stage, Fleet, Risk, StartTime)
RECORD(PortData, Level, LevelUpStartTime, EscortList)
RECORD(TrainData, Type, StartTime, Time, Ratio)
RECORD(TrainStationData, Level, LevelUpStartTime, isPremium, TrainSlot, TrainList)
RECORD(FactoryData, Level, LevelUpStartTime)
RECORD(DockyardSlotData, Type, Index, Grade, EndTime, StartTime)
RECORD(DailyProduceData, isOpen, Type, Category, Grade, Index)
RECORD(DockyardData, Level, LevelUpStartTime, ConfirmationCount, DailyProduceSlot, DailyProduceList, DailyProduceTime,
       SlotDataList, OverhaulAdsTime, CarrierBuildIndex, CarrierBuildEndTime, CarrierBuildRewardSlot, CompleteCarrierDateList)
RECORD(AcademyData, Level, LevelUpStartTime, RecruitTime, RecruitAdsTime, TrainingList)
RECORD(AircraftResearchData, Index, ResearchProgress, TestFlightCount)
RECORD(LabData, Level, LevelUpStartTime, ConsumableLevel, AirCraftResearchDataList, AnalysisShipID, AnalysisEndTime,
       AnalysisResultIndex, AnalysisRsultGrade)
RECORD(BuildingData, NavalCommandData, PortData, TrainStationData, FactoryData, DockyardData, AcademyData, LabData)
