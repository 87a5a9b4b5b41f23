#pragma once
// How much a player can own, and what more room costs. The kinds are "Ship", "Part" and "Crew". Works on the
// records in force.

#include "rules/writes.h"

constexpr int kStorageStep = 20;
constexpr int kStoragePrice = 180; // diamonds a step

constexpr WriteKind kStorageWrite{"NavalCommand", "InventoryPurchase"}; // "TargetType"

// The player's room for that kind; null for what has no storage.
int *StorageOf(std::string_view type);
// The most that can be bought.
int StorageLimit(std::string_view type);
bool CanStorageGrow(std::string_view type);
// One step more, paid for; false, and nothing changes, at the limit or for want of diamonds.
bool BuyStorage(std::string_view type, DateTime utcNow);
