/*
 * Declares plain records without logic, grouped into events and missions, offers and deliveries,
 * and limits and jobs. Several come in pairs, a table entry and the player's progress on it, such
 * as AchievementStatus with AchievementData or ExpeditionStatus with ExpeditionData. Larger
 * records hold smaller ones in Records lists, whose entries are references that can be empty and
 * need a test before use. Numbers and flags have default values, since they would otherwise be
 * undefined in a fresh record.
 */
#pragma once
// Records in shapes that a back end may hold and that no screen or rule uses: features that the game does not offer,
// or offers through other records. Nothing new should be built on them.

#include "core/records/common.h"

// --- Events, achievements and missions

struct PointEventData {
	std::string Index;
	int Point = 0;
	std::vector<int> GetPointLimit;
	std::vector<int> CurrentGetPoint;
	std::vector<std::string> RewardIndex;
	std::vector<int> RewardCount;
	std::vector<int> RequirePoint;
	// A vector of bool packs its elements into bits, so an element cannot be bound to a bool
	// reference or pointer. Loop over it by value or by position.
	std::vector<bool> isConfirm;
};

// The counters are kept in maps from a key to a number, while the point events are full records in
// a list.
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

// The table side of an achievement; AchievementData below is the player's side. Both have a string
// Index, so FindIndex works on lists of either. RelayType is a flag here, although other fields
// named Type hold strings.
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

// The base of DailyMission and SpecialMission. It has no virtual destructor, so a derived mission
// must not be deleted through a plain pointer to Mission.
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

// The inherited Index belongs to Mission, so &DailyMission::Index is a pointer to a member of
// Mission. FindBy takes the field's owner as a type apart from the list's, and so FindIndex works
// for this type too.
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

// Holds whole RetentionMission records, where DailyMission holds only strings.
struct SpecialMission : Mission {
	Records<RetentionMission> MissionList;
};

struct RetentionMissionTable {
	std::string Index;
	Records<RetentionMission> List;
};

// The key is called MissionIndex, so FindIndex does not fit; use FindBy with that field.
struct RetentionMissionElement {
	std::string MissionIndex;
	int FirstValue = 0;
	bool isComplete = false;
};

struct RetentionMissionProgress {
	std::string Index;
	Records<RetentionMissionElement> List;
};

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

// --- Offers and deliveries

struct ShopPackageStatus {
	std::string Index;
	std::string BgResourceIndex;
	std::string WarningTextIndex;
	std::string PackageType;
	int PackageTypeValue = 0;
	std::string LimitType;
	int LimitCount = 0;
	std::string SellType;
	// A string here, but an int in ShopDailyDealStatus. The two cannot be compared or added up
	// without conversion.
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

// The list holds full entries rather than their keys, so a deal can be read without a look at
// another table.
struct TodayDeal {
	DateTime StartTime;
	Records<ShopDailyDealStatus> TodayList;
};

struct PercentageElement {
	std::string ItemIndex;
	float CreateRate = 0;
};

// Nothing in the struct holds the rates of the list to a fixed total.
struct PercentageTable {
	std::string Index;
	Records<PercentageElement> List;
};

struct RewardPackage {
	std::string m_RewardType;
	std::string m_RewardIndex;
	int m_RewardCount = 0;
};

struct PackageData {
	int LevelUpLastReward = 0;
	std::vector<std::string> MissionPackageIndex;
	std::vector<int> MissionPackageSlot;
	std::vector<int> MissionPackageValue;
};

// Index is a number in this record, so FindIndex, which compares strings, does not compile for a
// list of these.
struct PostData {
	int Index = 0;
	DateTime InitDate;
	std::string Name;
	std::string Description;
	std::string ItemType;
	std::string ItemIndex;
	int ItemCount = 0;
	DateTime LimitTime;
	bool isOpen = false;
	std::string Receipt;
};

// --- Limits and jobs

struct VCRecharge {
	// The key of the record. With no field named Index, it has to be found through FindBy.
	std::string VCType;
	int VCLimit = 0;
	int VCRechargeTime = 0;
	int VCRechargeAmount = 0;
	DateTime LastCharge;
};

struct SlotLimit {
	int FleetLimit = 0;
	int ProduceShipLimit = 0;
	int ProducePartLimit = 0;
	int RepairListLimit = 0;
	int ExpeditionSlotLimit = 0;
	int SecurityZoneLimit = 0;
	int ShipInventory = 0;
	int PartInventory = 0;
	int CrewInventory = 0;
};

// Empty, yet a complete type: it can be created, copied and kept in a list.
struct KeyChain {};

struct OpeningLocalizedData {
	std::string m_Key;
	std::string m_Eng;
	std::string m_Kor;
	std::string m_Jpn;
	std::string m_Rus;
	std::string m_Deu;
	std::string m_Chn_T;
};

// Has an InstanceId and so works with FindInstance. RepairData below calls its key ID and needs
// FindBy.
struct OverhaulData {
	std::string InstanceId;
	DateTime StartTime;
	int Time = 0;
};

struct RepairData {
	std::string ID;
	int Slot = 0;
	DateTime StartTime;
	int RepairTime = 0;
	float MaxHealth = 0;
};

struct ProduceItem {
	std::string Type;
	int Slot = 0;
	std::string Index;
	DateTime StartTime;
	int ProduceTime = 0;
};

// Fleet is a list here, empty when nothing is set. EscortData has a single number instead, with -1
// for none.
struct ExpeditionData {
	std::string ExpeditionIndex;
	std::vector<int> Fleet;
	std::vector<std::string> ShipIDList;
	DateTime StartTime;
};

struct ExpeditionStatus {
	std::string Index;
	int ExpeditionTime = 0;
	int UnlockLevel = 0;
	int TotalLevel = 0;
	std::vector<std::string> RewardIndex;
	std::vector<int> RewardValue;
};

struct CVTechTreeStatus {
	std::string Index;
	std::string Nation;
	bool isPremium = false;
	int BuildTime = 0;
	int Price_Gold = 0;
	// A number, unlike the string Index of the record itself, so it cannot be passed to FindIndex
	// as a key.
	int Condition_TargetIndex = 0;
	int Condition_TargetLevel = 0;
	std::vector<std::string> BuildRewardIndex;
	std::vector<int> BuildRewardCount;
};
