#pragma once
// The dockyard's one slip for carriers. Works on the records in force. Each change answers false, and changes
// nothing, when the rules forbid it or its price can't be paid.

#include "core/records/catalogue.h"
#include "rules/price.h"
#include "rules/writes.h"

constexpr WriteKind kCarrierStartWrite{"Dockyard", "CarrierBuildStart"};           // "TargetIndex", "StartTime"
constexpr WriteKind kCarrierSpeedUpWrite{"Dockyard", "CarrierReduceBuildTime"};    // "TargetIndex", "TargetCount"
constexpr WriteKind kCarrierRewardWrite{"Dockyard", "CarrierBuildProgressReward"}; // "TargetSlot", "StartTime"
constexpr WriteKind kCarrierLaunchWrite{"Dockyard", "CarrierBuildConfirm"};        // "RefreshTarget", "StartTime"

constexpr int kCarrierRewards = 9; // one at each tenth of the way

// The player lacks her, and has the carrier before her at the level that she asks. Slip and price are not looked at.
bool MayBuildCarrier(const CarrierBuildStatus &carrier);
Price CarrierPrice(const CarrierBuildStatus &carrier);
bool StartCarrier(const std::string &index, DateTime utcNow);

// --- Of the carrier on the slip
const Ref<CarrierBuildStatus> &CarrierOnSlip(); // empty while there is none
double CarrierSecondsLeft(DateTime utcNow);     // 0 or below when she is done
float CarrierPercent(DateTime utcNow);          // 0 to 100, with two decimals

// What one unit takes off her time; 0 for what is no material that does.
int CarrierSecondsPerUnit(const std::string &material);
// The last unit may take off more than is left.
int MostCarrierMaterial(const std::string &material, DateTime utcNow);
// That limit is not looked at: it falls with every second, also while the write is on its way.
bool SpeedUpCarrier(const std::string &material, int count, DateTime utcNow);

enum class CarrierReward { Ahead, Reached, Taken };
CarrierReward CarrierRewardState(int slot, DateTime utcNow);
bool TakeCarrierReward(int slot, DateTime utcNow); // it comes by mail
// Clears the slip, mails the rewards not taken and gives her squadrons their orders. She herself comes from the back end.
bool LaunchCarrier(DateTime utcNow);
