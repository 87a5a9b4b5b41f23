#pragma once
// What a sortie costs and opens outside its battles: how far the campaign reaches, the supplies of a fleet, the
// first rewards of a stage and the depths of the foggy sea. Works on the records in force.

#include <compare>
#include <optional>

#include "core/records/goods.h"
#include "rules/writes.h"

// "StartTime", "TargetIndex" and "Count", which is negative; "isUnderWay" for what is no departure.
constexpr WriteKind kSpendSuppliesWrite{"Material", "ChangeMaterialCount"};
constexpr WriteKind kFirstRewardWrite{"Material", "FrontlineFirstReward"}; // "Key"
constexpr WriteKind kBermudaUnlockWrite{"BermudaUnlock"};                  // "TargetIndex", "TargetLevel"

constexpr int kDailyTickets = 3;

// --- The campaign. Chapters and stages count from 0.

struct CampaignStage {
	int Chapter = 0, Stage = 0;

	static constexpr int kPerChapter = 10;
	static constexpr int kStars = 3; // one a difficulty
	auto operator<=>(const CampaignStage &) const = default;
	std::string Key() const;   // "01_04", as the player's records have it
	std::string Name() const;  // "2-5", as the player reads it
	std::string Index() const; // of its row
	int Stars() const;
	bool IsCleared() const;
};
constexpr CampaignStage kLastStage{3, 4}; // those behind it are told of as still to come
CampaignStage ReachedStage();
CampaignStage LastOpenStage(); // the same, but no farther than the campaign goes

// Each star of a stage brings something, once.
struct FirstReward {
	const char *Index;
	int Count;
};
constexpr FirstReward kFirstRewards[CampaignStage::kStars] = {{kPartDrawings, 15}, {kShipDrawings, 10}, {kTestReports, 5}};
std::string FirstRewardKey(CampaignStage stage, int slot);
bool IsFirstRewardTaken(std::string_view key);
// Empty, and no change, when the key is none, the star is not earned or the reward is taken already.
std::optional<FirstReward> TakeFirstReward(std::string_view key, DateTime utcNow);

// --- Supplies

// Only what a departure costs counts for the events; a resupply or an exchange of fleets doesn't.
enum class SupplyUse { Departure, UnderWay };
bool SpendSupplies(int count, SupplyUse use, DateTime utcNow); // false, and no change, when there are too few

// --- The foggy sea

// Only the next depth can be bought. False, and no change, for any other and when the diamonds are too few.
bool UnlockBermuda(int level, DateTime utcNow);
