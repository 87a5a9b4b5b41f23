#pragma once
// The calculations in port: one for each ship that the player owns, and the strongest of them, which stands for
// the player. They change in place, so whoever holds one sees the new numbers. A ship whose type is not in the
// game (any more, or yet) is left out and keeps her record.

#include "core/records/owned.h"

class O_CalculateShip;

void CalculateShips();
// One ship alone, after she grew or her fittings changed. A new one gets her calculation.
void RecalculateShip(const Ref<PossessionShip> &ship);
void ForgetShip(std::string_view instanceId); // she has left the player's lists
// Empty for a ship that the player doesn't own.
Ref<O_CalculateShip> CalculationOf(std::string_view instanceId);

// Names every type of ship and aircraft in the player's language again, and so the player's own. After a change of it.
void RenameUnits();
