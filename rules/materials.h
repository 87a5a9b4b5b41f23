#pragma once
// What can be done with the materials in store. Works on the records in force.

#include "core/records/catalogue.h"
#include "rules/price.h"
#include "rules/writes.h"

// All with "TargetIndex", "Count" and "StartTime". An item that the back end opens adds "RefreshTarget", a box "isAds".
constexpr WriteKind kMaterialUpgradeWrite{"Material", "Upgrade"};
constexpr WriteKind kMaterialUseWrite{"Material", "Use"};
constexpr WriteKind kMaterialExchangeWrite{"Material", "Exchange"};

// Goods for goods, as often as the player likes up to a limit. One that the material doesn't offer is empty.
struct Trade {
	Price Spends, Gains; // each time
	int Most = 0;        // by the material itself and the room for what it gives; a fee may still be lacking

	Trade Times(int count) const;
};
Trade UpgradeOf(const MaterialStatus &material);  // plates: spends gold, then the plates
Trade BreakUpOf(const MaterialStatus &material);  // wrecks: gains stone, then wood
Trade ExchangeOf(const MaterialStatus &material); // stone for wood, wood for stone
bool MakeTrade(const Trade &trade, int count, DateTime utcNow);

// Drawings and boxes, whose content the back end draws.
bool NeedsKey(const MaterialStatus &material);
// Empty for any other material. A watched ad spares the key, and is of no use where there is none.
Price OpeningPrice(const MaterialStatus &material, bool isAds);
