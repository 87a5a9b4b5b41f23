#pragma once
// The orders by which ships, fleets and a carrier's squadrons choose their targets. Works on the records in
// force. A change that answers false has changed nothing.

#include "core/records/owned.h"
#include "rules/writes.h"

constexpr WriteKind kShipCustomTactics{"Ship", "CustomTacticsChange"};
constexpr WriteKind kShipTacticsApply{"Ship", "TacticsApply"};
constexpr WriteKind kFleetCustomTactics{"CustomTacticsChange"};
constexpr WriteKind kFleetTacticsApply{"TacticsApply"};
constexpr WriteKind kCarrierTactics{"Carrier", "CVTacticsChange"};

constexpr int kTacticsTargets = 4; // at most, in the order in which they are sought

// The orders of a ship or of a fleet: it follows a preset of its kind, or the set that the player has written for it.
class OwnedTactics {
public:
	explicit OwnedTactics(PossessionShip &ship) : Category("Warship"), Applied(ship.Tactics), Custom(ship.CustomTactics) {}
	explicit OwnedTactics(FleetData &fleet) : Category("Squadron"), Applied(fleet.FormationTactics), Custom(fleet.CustomTactics)
	{}

	Records<TacticsStatus> Presets() const;
	bool IsCustomApplied() const { return Applied == "Custom"; }
	std::string AppliedName() const; // a text's key

	bool Apply(const std::string &index); // of a preset, or "Custom"
	// Takes its targets, priority and distance, which may all be empty.
	bool SetCustom(const TacticsStatus &orders);

	const std::string Category;
	std::string &Applied;
	TacticsStatus &Custom;
};

// Whether a set says enough to be followed.
bool IsComplete(const TacticsStatus &orders);

// The orders of a carrier herself, and those of her squadrons.
struct CarrierTactics {
	TacticsStatus Ship;
	CVTacticsData Squadrons;

	static CarrierTactics Default(const PossessionShip &carrier);
	// What her records lack is taken from the default.
	static CarrierTactics Of(const PossessionShip &carrier);
};
bool ChangeCarrierTactics(PossessionShip &carrier, const CarrierTactics &orders);
