#pragma once
// The account, its progress and the small things it owns, as the back end stores them.

#include "core/records/events.h"

// One change that the game reports to the back end: what kind of record, which action, and its arguments as text.
struct SendData {
	std::string DataType;
	std::string ActionType;
	OrderedMap<std::string> Value;
};

struct PlayerData {
	int Level = 0;
	int Experience = 0;
	int PlayTime = 0;
	int DailyMissionCount = 0;
	int QuestCount = 0;
	std::string QuestIndex;
	float QuestStartValue = 0;
	std::vector<std::string> CompleteTutorialIndex;
	std::vector<std::string> EmblemList;
	OrderedMap<int> DailyProduct;
	OrderedMap<int> WeeklyProduct;
	OrderedMap<int> PlayerEventList; // points by running event
	Records<EventInfomation> EventInfoList;
	int ShipInventory = 0;
	int PartInventory = 0;
	int CrewInventory = 0;
	int ModernizationInventory = 0;
	Records<DailyItemData> StoreDailyItemList;
	int BermudaLevel = 0;
	OrderedMap<int> HighDamage;
	DateTime StorePartAdsTime;
	int Quest_DailyPoint = 0;
	int Quest_WeeklyPoint = 0;
};

struct AccountInfo {
	std::string Mail;
	DateTime JoinDate;
	bool DeletePropose = false; // the player asked for the account's deletion
	DateTime DeleteDate;

	// A deletion takes effect a week after it was asked for; taking it back leaves the date.
	void SetDeletePropose(bool propose, DateTime utcNow);
};

struct Terms {
	std::string Version;
	bool Value01 = false;
	bool Value02 = false;
	bool Value03 = false; // messages at night
	DateTime Time;
};

// How often each limited action was used in one period.
struct LimitForm {
	DateTime LastCheckTime;
	OrderedMap<int> LimitList;
};

struct LimitData {
	OrderedMap<int> AccountLimit;
	LimitForm DailyLimit;
	LimitForm ThreeDayLimit;
	LimitForm WeeklyLimit;
	LimitForm MonthlyLimit;
};

struct TimerGroup {
	std::string Name;
	std::string Index;
	std::string RecordType; // "Record" or "Limit"
	DateTime Time;
};

struct CustomPackageSaveData {
	std::string Index;
	std::vector<std::string> MainComponent;
	int Diamond = 0;
	OrderedMap<int> Component;
};

// --- Owned items

// A stack of a resource or item: "Resource_001" is gold, "Resource_002" diamonds.
struct MaterialData {
	std::string Index;
	int Count = 0;
};

struct AircraftData {
	std::string Index;
};

struct CamouflageData {
	std::string ShipIndex;
	std::vector<std::string> CamouflageList;
};

struct CollectionStatus {
	std::string Index;
	bool isOpen = false;
	bool isReward = false; // the reward was taken
};

struct Collection {
	Records<CollectionStatus> ShipCollection;
	Records<CollectionStatus> PartCollection;
	Records<CollectionStatus> CrewCollection;
};

struct MailData {
	DateTime InitDate;
	std::string Type;
	std::string Name;
	std::string Description;
	std::string ItemType;
	std::string ItemIndex;
	int ItemGrade = 0;
	int ItemCount = 0;
	DateTime LimitTime;
	std::string Receipt;
};

// --- Progress in battles

struct DailyBattleData {
	std::string Index;
	int BasicCount = 0;
	int BasicScore = 0;
	int BonusCount = 0;
	int BonusScore = 0;
};

struct BattleData {
	Records<DailyBattleData> DailyBattleList;
	int BermudaBestTurn = 0;
	std::vector<std::string> GetFirstReward; // stages whose first reward was taken
	std::string CurrentStage;
	OrderedMap<int> BattleStar; // by stage
};
