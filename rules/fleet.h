#pragma once
// What several screens and the back end ask about a player's fleets: how strong they are, how far they
// reach, what a sortie costs and whether they are busy. Fleets are addressed by their position, from 0.

#include "core/game.h"
#include "core/records/facilities.h"
#include "core/records/owned.h"

// By slot; none where the player owns no such ship, or one of a type that the game no longer has.
Records<PossessionShip> ShipsOf(const FleetData &fleet);

namespace StaticFunction {

int FleetTotalLevel(int Fleet);
int FleetTotalOperationRadius(int Fleet);
int FleetTotalBattleScore(int Fleet);
// The supplies that a sortie costs.
int FleetTotalMaterial(int Fleet, DateTime utcNow = World::Get().Clock.UtcNow());

bool isEmptyFleet(const FleetData &fleetData);
bool AllFleetEmpty();
bool isOverhaulFleet(int Fleet);
bool isEscortFleet(int Fleet);
// Whether every leg of a route such as "3 + 5 + 4" lies within the operation radius.
bool isRouteRange(std::string_view Route, int OR);
bool isEmptyTrain(const TrainData *trainData);
bool isEmptyDrydock(const DockyardSlotData *dockyardSlotData);

} // namespace StaticFunction
