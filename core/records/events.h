#pragma once
// Limited-time events, quests and the store.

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

// --- Quests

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

struct DailyItemData {
	std::string Index;
	int Count = 0;
	int Price = 0;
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
