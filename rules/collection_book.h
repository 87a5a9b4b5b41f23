#pragma once
// Reading the collection book: an entry is seen once, and a ship's pays once. Works on the records in force.

#include "rules/writes.h"

constexpr WriteKind kBookOpenWrite{"Collection", "CollectionOpen"};     // "Type", "Index"
constexpr WriteKind kBookRewardWrite{"Collection", "CollectionReward"}; // the same

constexpr int kDiscoveryDiamonds = 50;

// The types are "WarShip", "Part" and "Crew".
const Records<CollectionStatus> &BookChapter(std::string_view type);
Ref<CollectionStatus> BookEntry(std::string_view type, std::string_view index); // none while it is undiscovered
// Whether it still waits to be seen or claimed.
bool IsNews(std::string_view type, const CollectionStatus &entry);
bool HasBookNews(std::string_view type);
bool HasBookNews();

// By a ship's category: "BB", "CL", "DD" or "CV".
int DiscoveredShips(std::string_view category);
bool HasShipNews(std::string_view category);

bool ClaimDiscovery(std::string_view ship, DateTime utcNow);
