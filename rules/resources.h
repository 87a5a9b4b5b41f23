#pragma once
// How the player's resources change: the one rule behind every cost, reward and delivery,
// the same on the device and on the back end. Works on the records in force.

#include <string_view>

#include "core/game.h"
#include "core/records/player.h"

// The player's stack of a resource; the first look makes one that was never there.
MaterialData &ResourceStack(std::string_view index);
int ResourceCount(std::string_view index); // 0 without a stack
// What the port can store; the largest number for what isn't stored there.
int StorageCap(std::string_view index);

// Adds to the stack, or spends. A gain is refused whole while the stock is above the cap; one
// that starts at or below it may exceed it. Counts for the statistics, and spending for events.
bool ChangeResource(MaterialData &stack, int count, bool isNoLimit, DateTime utcNow);

// What the naval command brings in an hour, a running boost included.
int SuppliesPerHour(DateTime utcNow);

// The supplies that the naval command brings for every whole hour since its last delivery.
struct SupplyDelivery {
	int Hours = 0;            // that have passed; those that find the store full bring nothing
	std::vector<int> Amounts; // one an hour
};
SupplyDelivery DueSupplies(DateTime utcNow);
