/*
 * Declares plain data records without methods; their field names and order are registered in the
 * matching source file. Other records refer to them by text keys, not by pointers, so a key has to
 * be looked up before the entry can be used. Some records describe several effects through
 * parallel lists, others a single effect through plain fields, and code reading them has to
 * respect which form a record has.
 */
#pragma once
// The catalogues that everything owned points to by its Index. Lists that describe effects
// run in parallel: entry i of each belongs to effect i.

#include "core/records/common.h"

// Skill data is spread over lists instead of one struct per skill. Entry 1 of SkillCategory,
// SkillType, SkillCalculateType and SkillValue together describe the second effect, so removing or
// inserting an effect means changing the parallel lists at the same position.
struct CommanderStatus {
	std::string Index;
	std::string Type;
	std::string Country;
	std::string UnlockResource;
	// Numbers and flags in these records carry an initial value because a default-made record
	// would otherwise hold indeterminate ones; texts and lists start empty by themselves.
	int UnlockPrice = 0;
	std::string Name;
	std::string Resource;
	std::string Background;
	std::vector<std::string> SkillName;
	std::vector<std::string> SkillResource;
	std::vector<std::string> SkillDescription;
	std::vector<std::string> SkillTargetLine;
	std::vector<std::string> SkillTarget;
	std::vector<std::string> SkillCategory;
	std::vector<std::string> SkillType;
	std::vector<std::string> SkillCalculateType;
	std::vector<float> SkillValue;
	std::vector<std::string> SkillTerm;
	std::vector<std::string> SkillTermTarget;
	std::vector<std::string> MajorBattle;
	int Rank = 0;
};

// Unlike a commander's, the terms here include numbers: SkillTermValue is a list of floats beside
// the texts of SkillTermCategory and SkillTermType.
struct CrewStatus {
	std::string Index;
	std::string NameIndex;
	std::string DescriptionIndex;
	std::string Resource;
	std::vector<std::string> SkillName;
	std::vector<std::string> SkillResource;
	std::vector<std::string> SkillDescription;
	std::vector<std::string> SkillCategory;
	std::vector<std::string> SkillType;
	std::vector<std::string> SkillCalculate;
	std::vector<float> SkillValue;
	std::vector<std::string> SkillTermCategory;
	std::vector<std::string> SkillTermType;
	std::vector<float> SkillTermValue;
};

struct PartStatus {
	std::string Index;
	std::string EquipmentType; // "MainGun", "SecondaryGun", "AAGun", "Torpedo", "Armor" or "Module"
	std::string NameIndex;
	std::string DescriptionIndex;
	std::string Resource;
	// Three independent flags, so a part may suit several ship categories at once, or none while
	// all keep their initial false.
	bool EquipBB = false;
	bool EquipCL = false;
	bool EquipDD = false;
	std::vector<std::string> Category;
	std::vector<std::string> Type;
	std::vector<std::string> Calculate;
	std::vector<float> Value;
	// Runs beside Value, one entry for each effect.
	std::vector<float> IncreaseValue;
};

struct ConsumableStatus {
	std::string Index;
	std::string Name;
	std::string Description;
	std::string ConsumableType;
	std::string ResourceIndex;
	std::string MainType;
	std::string SubType;
	std::string CalType;
	// A list although MainType, SubType and CalType are single texts, so its entries have no
	// parallel list to pair with.
	std::vector<float> Value;
	float BookFactor = 0;
	float PriumFactor = 0;
	float LeniumFactor = 0;
};

struct ModernizationStatus {
	std::string Index;
	std::string NameIndex;
	std::string Resource;
	std::string From;
	std::string Equip; // a ship category
	std::string Category;
	std::string Type;
	std::string ValueType;
	// Several numbers for the one Category, Type and ValueType above, not one for each effect.
	std::vector<float> Grade;
};

struct SynergyStatus {
	std::string Index;
	std::string NameIndex;
	std::string DescriptionIndex;
	std::string Resource;
	std::string Target;
	std::string Category;
	std::string Type;
	std::string Cal;
	// One effect with several values; Category, Type and Cal apply to the whole list.
	std::vector<float> Value;
};

// Camouflages, national flags and signal flags.
struct CamouflageStatus {
	std::string Index;
	std::string NameIndex;
	std::string DescriptionIndex;
	std::string ShipIndex;
	std::string ShipResourceIndex;
	std::string Category;
	std::string Type;
	std::string Calculate;
	float Value = 0;
	std::string ResourceIndex;
	int Price = 0;
};

struct CarrierBuildStatus {
	std::string Index;
	std::string Country;
	std::string ConditionIndex;
	int ConditionLevel = 0;
	int BuildTime = 0;
	int BuildPrice = 0;
	// Nothing in the record holds the two reward lists to the same length, so code that pairs them
	// by position has to mind the shorter one.
	std::vector<std::string> RewardIndex;
	std::vector<int> RewardCount;
};

struct AirCraftMountEffect {
	std::string Index;
	std::string NameIndex;
	std::string DescriptionIndex;
	std::string IconResourceIndex;
	std::string StatusDescriptionIndex;
	std::string StatusIndex;
	// A whole number, where the other effect records keep floats; a fraction would be lost here.
	int StatusValue = 0;
	int CostPoint = 0;
	int CVLevel = 0;
};

struct PlayerEmblemStatus {
	std::string Index;
	std::string Name;
	std::string Description;
	std::string Category;
	std::string EmblemIndex;
	std::string ResourceIndex;
	int ResourcePrice = 0;
	std::string UnlockConditionDescriptionIndex;
	std::string UnlockConditionIndex;
	int UnlockConditionValue = 0;
};

// WarEffortType and Type are separate fields. Category, Type, Calculate and Value are single, so a
// record describes one effect.
struct WarEffortStatus {
	std::string Index;
	std::string NameIndex;
	std::string WarEffortType;
	std::string Description;
	std::string Resource;
	std::string Target;
	std::string Category;
	std::string Type;
	std::string Calculate;
	float Value = 0;
};

// Has no Index: Chapter and Stage together identify the entry, the same pair that BattleEscort
// rows carry.
struct EscortStatus {
	int Chapter = 0;
	int Stage = 0;
	std::string BackGroundResource;
	std::string Name;
	std::string Description;
	int UnlockPrice = 0;
	// A number here, whereas BattleEscort's Level is text.
	int Level = 0;
	std::vector<std::string> RewardIndex;
	std::vector<int> RewardValue;
	int Experience = 0;
	int Time = 0;
	int Risk = 0;
};

// A material or item: its card, and what it composes into.
struct MaterialStatus {
	std::string Index;
	int SortOrder = 0;
	std::string Type;
	std::string Name;
	std::string Description;
	int Grade = 0;
	std::string Image_Large;
	std::string ImageResource;
	// A text key, empty by default, so an entry without a composition needs no special value.
	std::string ComposeIndex;
	int ComposeCount = 0;
	std::string Interaction;
	int UseableCount = 0;
};
