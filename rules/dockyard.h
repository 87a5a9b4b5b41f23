#pragma once
// The dockyard's orders: the dry docks, the day's envelopes, ships at once, premium carriers and dismantling. Works on
// the records in force. A change that answers false has changed nothing. What is built is drawn by the back end.

#include <span>

#include "core/records/facilities.h"
#include "core/records/facility_tables.h"
#include "rules/price.h"
#include "rules/writes.h"

struct PossessionShip;
struct StorePackageStatus;

constexpr WriteKind kProduceStartWrite{"Dockyard", "ProduceStart"};     // "Slot", "Type", "StartTime"
constexpr WriteKind kProduceEndWrite{"Dockyard", "ProduceEnd"};         // "Slot", "Type", "CompleteType", "EndTime"
constexpr WriteKind kOverhaulStartWrite{"Dockyard", "OverhaulStart"};   // "Slot", "TargetId", "StartTime"
constexpr WriteKind kOverhaulEndWrite{"Dockyard", "OverhaulEnd"};       // "Slot", "Type" or "CompleteType", "EndTime"
constexpr WriteKind kEnvelopeOpenWrite{"Dockyard", "DailyProduceOpen"}; // "TargetSlot"
constexpr WriteKind kEnvelopeConfirmWrite{"Dockyard", "DailyConfirm"};  // "TargetSlot", "StartTime"
constexpr WriteKind kEnvelopeAdWrite{"Dockyard", "DailyProduce"};
constexpr WriteKind kEmergencyWrite{"Dockyard", "Emergency"};                   // "Count", "StartTime"
constexpr WriteKind kPremiumCarrierWrite{"Dockyard", "PremiumCarrierPurchase"}; // "TargetIndex", "PurchaseTime"
constexpr WriteKind kDismantleWrite{"Dockyard", "Dismantle"};                   // "Type", "TargetList"

// Jobs, orders and storages go by their type: "Ship" or "Part".
bool HasRoomFor(std::string_view type, int count = 1);

// --- Dry docks
constexpr int kBuiltShipExperience = 25, kBuiltPartExperience = 20;

bool IsDockFree(int slot);                 // false for one that the player lacks
const DockyardSlotData *DockJob(int slot); // null while it has none
const ProduceResource &BuildRow(std::string_view type);
Price BuildPrice(std::string_view type); // stone, wood, gold
int BuildSeconds(std::string_view type, DateTime utcNow);
bool PayBuild(int slot, std::string_view type, DateTime utcNow); // the dock stays as it is
void SetDockJob(int slot, const DockyardSlotData &job);
// Empties the dock, for diamonds while its job of that type still runs. An overhauled ship is as good as new.
bool FinishDockJob(int slot, std::string_view type, DateTime utcNow);

int OverhaulSeconds(const PossessionShip &ship, DateTime utcNow);
bool StartOverhaul(int slot, const std::string &shipId, DateTime utcNow);
bool CancelOverhaul(int slot);

// --- The day's envelopes
constexpr int kMostEnvelopes = 5;

struct EnvelopeKind {
	const char *Type, *Category, *Name;
	std::vector<float> DockyardStatus::*Odds;
};
std::span<const EnvelopeKind> EnvelopeKinds(); // in the order of the published chart
bool AreEnvelopesOffered(DateTime utcNow);
DailyProduceData *Envelope(int number); // null when there is none

// --- For diamonds
Price EmergencyPrice(int ships);
bool PayEmergency(int ships, DateTime utcNow); // one or five

bool IsPremiumCarrierSold(const StorePackageStatus &package);
bool PayPremiumCarrier(const std::string &package, DateTime utcNow);

// --- Dismantling
constexpr size_t kMostDismantled = 25;

// A ship that is neither locked, docked nor being analysed.
bool MayGiveUp(const std::string &shipId);
Price DismantleYield(std::string_view type, const std::vector<std::string> &ids); // wrecks, gold, test reports
bool Dismantle(std::string_view type, const std::vector<std::string> &ids, DateTime utcNow);
