#pragma once
// How parts, crews and commanders grow, and what that costs. Works on the records in force. Each change answers
// false, and changes nothing, when the rules forbid it or its price can't be paid. A ship whose part or crew has
// grown is calculated again, on escort too.

#include "rules/price.h"
#include "rules/writes.h"
#include "specs/experience.h"

constexpr WriteKind kPartLevelUpWrite{"Part", "LevelUp"};        // "TargetID", "ResourceList"
constexpr WriteKind kPartImproveWrite{"Part", "EnhanceLevelUp"}; // "TargetID", "StartTime"
constexpr WriteKind kCrewFoodWrite{"Academy", "CrewLevelUp"};    // "TargetIndex", "ResourceIndex", "Count", "StartTime"
constexpr WriteKind kCommanderFoodWrite{"NavalCommand", "CommanderLevelUp"};     // the same
constexpr WriteKind kCommanderRecruitWrite{"NavalCommand", "CommanderPurchase"}; // "TargetIndex", "StartTime"

// --- Parts rise in level by other parts that they are fed, and are improved with plates and metals.
constexpr int kTopPartLevel = 10, kTopEnhancement = 5, kMostFedParts = 10;
int PartExperienceNeeded(int grade, int level); // to the next level

struct PartGrowth {
	int Gained = 0;                // by all that is fed
	int Level = 0, Experience = 0; // afterwards; nothing is left over at the top
};
PartGrowth GrowthOf(const PossessionPart &part, const std::vector<std::string> &fedIds);
Price PartFeedingPrice(size_t fedParts);
bool FeedPart(const std::string &id, const std::vector<std::string> &fedIds, DateTime utcNow);
Price ImprovementPrice(const PossessionPart &part); // the plate of its grade, prium, lenium
bool ImprovePart(const std::string &id, DateTime utcNow);

// --- Crews and commanders eat. Food beyond the top is taken and lost, since feeding writes are merged.
int FoodExperience(std::string_view food); // of one helping; 0 for what is no food
// Helpings that bring so much experience, or all that the player has when they are fewer.
int HelpingsFor(std::string_view food, int experience);
bool FeedCrew(const std::string &id, std::string_view food, int count, DateTime utcNow);
bool FeedCommander(const std::string &index, std::string_view food, int count, DateTime utcNow);
bool RecruitCommander(const std::string &index, DateTime utcNow);
