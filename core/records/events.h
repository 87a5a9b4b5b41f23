#pragma once
// Limited-time events, quests, missions, store rows and leaderboards.

#include "core/records/common.h"

// --- Events

// One event. Dates are eight digits (year, month, day); without a start the event is off.
struct EventStatus_Basic {
	std::string Index;
	std::string EventType;
	std::string EventSubType;
	std::string Name;
	std::string Description;
	std::string StartDate;
	std::string EndDate;
	std::string ImageResource;
	std::vector<std::string> Rule;
	std::vector<std::string> PointCondition; // actions, with their points beside them
	std::vector<int> PointValue;
	std::vector<std::string> RewardType;
	std::vector<std::string> RewardIndex;
	std::vector<int> RewardCount;
	std::vector<int> RewardPoint;
	std::vector<int> RewardLimitCount;
};

struct EventStatus_Boost {
	int Number = 0;
	std::string Name;
	std::string Description;
	std::string Resource;
	std::string Calculate;
	float Value = 0;
};

struct EventStatus {
	Records<EventStatus_Basic> EventStatusList; // limited-time events from the second entry on
	Records<EventStatus_Boost> BoostEventStatusList;
};

// The player's state of an event that was joined.
struct EventInfomation {
	DateTime EventEndTime;
	std::string Index;
	std::vector<int> RewardList;
	OrderedMap<int> RewardDic;
};

struct PointEventData {
	std::string Index;
	int Point = 0;
	std::vector<int> GetPointLimit;
	std::vector<int> CurrentGetPoint;
	std::vector<std::string> RewardIndex;
	std::vector<int> RewardCount;
	std::vector<int> RequirePoint;
	std::vector<bool> isConfirm;
};

struct EventData {
	int LevelUpLastReward = 0;
	std::string LevelUpReward_Base;
	std::string LevelUpReward_Package;
	bool isFirstAttendance = false;
	OrderedMap<int> AttendanceList;
	OrderedMap<int> MissionList;
	OrderedMap<int> MissionConditionList;
	Records<PointEventData> PointEventDataList;
	OrderedMap<int> EventMissionLimitCount;
};

// --- Quests, achievements and missions

struct QuestStatus {
	std::string Index;
	std::string Type;
	std::string Description;
	std::string Condition;
	int Value = 0;
	std::vector<std::string> RewardIndex;
	std::vector<int> RewardCount;
};

struct QuestData {
	std::string Index;
	std::string Type;
	std::string Condition;
	int StartValue = 0; // the counter when the quest was taken
};

struct AchievementStatus {
	std::string Index;
	bool RelayType = false;
	std::string NameIndex;
	std::string DescriptionIndex;
	std::string MoveScene;
	std::string ConditionIndex;
	int ConditionValue = 0;
	int IncreaseValue = 0;
	std::vector<std::string> RewardType;
	std::vector<int> RewardCount;
};

struct AchievementData {
	std::string Index;
	bool isComplete = false;
	int CurrentLevel = 0;
	int StartValue = 0;
};

struct Mission {
	std::string Index;
	std::string NameIndex;
	std::string DescriptionIndex;
	std::string ResourceIndex;
	std::string DetailResourceIndex;
	std::string BgResourceIndex;
	std::string MissionReward;
	std::string TargetType;
	std::vector<int> OpenType;
	int CommandLevel = 0;
	int LimitCount = 0;
};

struct DailyMission : Mission {
	std::vector<std::string> MissionIndex;
};

struct RetentionMission {
	std::string Index;
	std::string DescriptionIndex;
	std::string MoveScene;
	std::string ConditionIndex;
	int ConditionValue = 0;
	std::vector<std::string> RewardType;
	std::vector<int> RewardCount;
};

struct SpecialMission : Mission {
	Records<RetentionMission> MissionList;
};

struct RetentionMissionTable {
	std::string Index;
	Records<RetentionMission> List;
};

struct RetentionMissionElement {
	std::string MissionIndex;
	int FirstValue = 0;
	bool isComplete = false;
};

struct RetentionMissionProgress {
	std::string Index;
	Records<RetentionMissionElement> List;
};

// --- The store

struct StorePackageStatus {
	std::string Index;
	std::string PackageType;
	std::string PackageSubType;
	std::string Name;
	std::string Description;
	std::vector<std::string> SubDescription;
	std::string ResourceIndex;
	std::string PurchaseLimitType;
	int PurchaseLimitCount = 0;
	std::string OpenTimeLimitCondition;
	int OpenTimeLimitConditionValue = 0;
	int OpenTimeLimitValue = 0;
	std::string OfferType;
	int OfferValue = 0;
	int MaxPoint = 0;
	int DiamondPrice = 0;
	int Bonus = 0;
	std::vector<std::string> BaseComponentIndex;
	std::vector<int> BaseComponentCount;
	std::vector<std::string> ComponentIndex;
	std::vector<int> ComponentCount;
	std::vector<int> ComponentPoint;
};

struct ShopPackageStatus {
	std::string Index;
	std::string BgResourceIndex;
	std::string WarningTextIndex;
	std::string PackageType;
	int PackageTypeValue = 0;
	std::string LimitType;
	int LimitCount = 0;
	std::string SellType;
	std::string SellPrice;
	std::vector<std::string> Tag;
	std::string DisCountRateIndex;
	std::string NameIndex;
	std::string SubDescriptionIndex;
	std::vector<std::string> PreviewDescription;
	std::vector<std::string> ItemIndex;
	std::vector<int> ItemCount;
	std::vector<std::string> RelayItemIndex;
	std::vector<int> RelayItemCount;
	std::vector<std::string> ConditionType;
	std::vector<int> ConditionValue;
	std::vector<std::string> ConditionMoveScene;
	std::vector<std::string> ConditionNameIndex;
};

struct ShopDailyDealStatus {
	std::string Index;
	std::string NameIndex;
	std::string CategoryNameIndex;
	std::string DisCountRateIndex;
	std::string RewardIndex;
	int RewardCount = 0;
	int Rate = 0;
	int SellPrice = 0;
};

struct TodayDeal {
	DateTime StartTime;
	Records<ShopDailyDealStatus> TodayList;
};

struct DailyItemData {
	std::string Index;
	int Count = 0;
	int Price = 0;
};

struct PercentageElement {
	std::string ItemIndex;
	float CreateRate = 0;
};

struct PercentageTable {
	std::string Index;
	Records<PercentageElement> List;
};

struct RewardPackage {
	std::string m_RewardType;
	std::string m_RewardIndex;
	int m_RewardCount = 0;
};

// Which offers and which boost event are running, changed by the back end.
struct ServerRefreshData {
	std::string NormaPackageShip;
	std::string NextCustomPackageShipIndex;
	std::vector<std::string> NextCustomPackage_EquipmentList;
	std::vector<std::string> NextCustomPackage_CrewList;
	std::string CustomPackageShipIndex;
	std::vector<std::string> CustomPackage_EquipmentList;
	std::vector<std::string> CustomPackage_CrewList;
	std::string BeforeCustomPackageShipIndex;
	std::vector<std::string> BeforeCustomPackage_EquipmentList;
	std::vector<std::string> BeforeCustomPackage_CrewList;
	DateTime CustomPackageLastTime;
	int EventBuffNum = 0;
	DateTime EventBuffLastTime; // when the boost event started
};

// --- Leaderboards

struct LeaderBoardElement {
	std::string PlayfabID;
	std::string Icon;
	std::string Name;
	int Rank = 0;
	int Value = 0;
};

struct LeaderBoard {
	std::string LeaderBoardName;
	Records<LeaderBoardElement> LeaderBoardList;
};
