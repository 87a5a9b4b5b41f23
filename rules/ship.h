#pragma once
// What the player does for one ship apart from fitting her out: the lock, her completeness and what she wears.
// Works on the records in force. A change that answers false has changed nothing.

#include <array>

#include "core/records/catalogue.h"
#include "core/records/owned.h"
#include "rules/writes.h"

struct GameTables;

constexpr WriteKind kShipLock{"Ship", "ShipLock"};
constexpr WriteKind kCompletenessUp{"Ship", "CompletenessUp"};
constexpr WriteKind kCamouflagePurchase{"Ship", "CamouflagePurchase"};
constexpr WriteKind kCamouflageEquip{"Ship", "CamouflageEquip"};

constexpr int kTopShipLevel = 100;

bool IsDocked(const PossessionShip &ship); // for an overhaul

// --- Completeness
constexpr int kTopCompleteness = 5;

bool CanRaiseCompleteness(const PossessionShip &ship); // never a carrier's
int CompletenessPrice(const PossessionShip &ship);     // in test reports, for her next step
// `price` is kTestReports, or the id of an unlocked sister ship that lies in no dock and is given up for it.
bool RaiseCompleteness(const Ref<PossessionShip> &ship, const std::string &price, DateTime utcNow);

// --- Paint, signal flags and ensigns. They are bought once for all ships of a kind.
struct DressKind {
	const char *Name;    // in writes and in layouts
	const char *Default; // comes with every ship
	std::string PossessionShip::*Worn;
	Records<CamouflageStatus> GameTables::*Table;

	// What there is for ships of that kind, in the table's order.
	Records<CamouflageStatus> OffersFor(const std::string &shipIndex) const;
};
extern const std::array<DressKind, 3> kDressKinds; // "Camouflage", "Signal", "Flag"

// By the kind's record, which begins with its first purchase and names the defaults from then on.
bool OwnsDress(const std::string &shipIndex, const std::string &item);
bool BuyDress(const std::string &shipIndex, const std::string &item, DateTime utcNow);
bool WearDress(const Ref<PossessionShip> &ship, std::string_view kindName, const std::string &item);
