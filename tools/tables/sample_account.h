#pragma once
// What the makers of sample accounts share. Each starts from the account of a new player, and takes its ships
// and equipment from the tables by the game's own rules, so that it stays right when these change.

#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "services/backend_client.h"
#include "tools/tables/workbench.h"

PlayerRecords Beginner();
Terms AgreedTerms(DateTime time);
// Fleets count from 1 here, as in a ship's record. Slot 0 is the carrier's.
void PlaceInFleet(FleetData &fleet, int number, int slot, PossessionShip &ship);

// The text of the account's file. With a time at which it was made, all its times count from its first sign-in.
std::string WriteAccount(const std::string &name, const DataMap &records, DateTime made = {});
std::string WriteAccount(const std::string &name, const PlayerRecords &player, std::string_view without = "", DateTime made = {});
