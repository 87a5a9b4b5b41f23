#pragma once
// Walks every table and names what would fail a player later: a key that leads nowhere, a list too short for its
// readers, a name without a text, a gun that can't fire. Empty when all is well.

#include "core/records/game_tables.h"

std::vector<std::string> CheckTables(const OrderedMap<std::string> &titleData, const GameTables &tables);
