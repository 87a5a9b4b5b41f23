#pragma once
// Who sails in a fleet, where each ship stands on its grid, who leads it and what it carries. Works on the
// records in force; fleets count from 0. A change that answers false has changed nothing.
//
// A write that is replaced moves behind those that relied on it, so the back end may hear that a ship or a
// commander joins a fleet before it hears that she left another: she is taken from there.

#include "core/records/owned.h"
#include "rules/writes.h"

constexpr WriteKind kFleetShipChange{"FleetShipChange"};
constexpr WriteKind kFleetFlagShipChange{"FleetFlagShipChange"};
constexpr WriteKind kConsumableChange{"ConsumableChange"};
constexpr WriteKind kCommanderChange{"CommanderChange"};

constexpr int kGridColumns = 9, kGridRows = 7;

// A fleet's slots with their places on the grid. A ship's cell is that of her bow; she reaches from there
// towards column 0.
struct FleetLineup {
	std::vector<std::string> ShipList;
	std::vector<int> ShipPosition_X, ShipPosition_Y;

	static FleetLineup Of(const FleetData &fleet) { return {fleet.ShipList, fleet.ShipPosition_X, fleet.ShipPosition_Y}; }
	int Length(int slot) const; // in cells
	// Whether that slot's ship would lie inside the grid there, clear of all others.
	bool Fits(int slot, int x, int y) const;
	void Place(int slot, int x, int y);
};

// Where these ships would stand in the fleet: one that stays keeps her cell, a replacement takes over that of
// her forerunner if she fits there, and any other gets the foremost free place of the first row that has one.
FleetLineup Formation_ShipPositionSet(const FleetData &fleet, const std::vector<std::string> &ships);

// No two ships of a kind. On escort only the places may change. A flagship that has left is none any more.
bool ChangeFleetShips(int fleet, const FleetLineup &lineup);
// Any of the player's ships, since she may be named before she has joined; empty for none.
bool ChangeFlagShip(int fleet, const std::string &shipId);
// Three different ones or "0"; none needs to be in stock.
bool ChangeConsumables(int fleet, const std::vector<std::string> &consumables);
bool ChangeCommander(int fleet, const std::string &index); // empty for none
