#pragma once
// The consumables as the factory and the laboratory offer them: a cell for each of the table, with level and stock.

#include "core/game.h"

struct ConsumableStatus;

void ShowConsumables(const Obj &group); // in its "Scroll View"
const ConsumableStatus &ConsumableAt(const Obj &cell);
