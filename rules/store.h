#pragma once
// What the store sells for diamonds. The goods go by mail; a purchase that answers false has changed nothing.
// Works on the records in force.

#include "rules/writes.h"

constexpr WriteKind kPackageWrite{"Store", "ResourcePackagePurchase"}; // "TargetIndex", "PurchaseTime"
constexpr WriteKind kDailyItemWrite{"Store", "DailyItemPurchase"};     // "TargetSlot", "PurchaseTime"
constexpr WriteKind kSeenTodayWrite{"PushLimit"};                      // "TargetType", "Target"

constexpr const char *kDailyGoodsMark = "DailyProduct";
constexpr int kDailySlots = 6;

// The resource packages of one sub type, in the catalogue's order.
Records<StorePackageStatus> PackagesOf(std::string_view subType);
bool BuyPackage(const StorePackageStatus &package, DateTime utcNow);

// Empty where the day's list is short or names what the tables lack.
Ref<DailyItemData> DailyItem(int slot);
bool IsDailyItemBought(int slot);
bool BuyDailyItem(int slot, DateTime utcNow);
// Notes that the day's goods were looked at; false when they had been.
bool SeeDailyGoods();
// Six different goods from the catalogue, the same for one player all through a day.
void RenewDailyGoods(DateTime utcNow);
