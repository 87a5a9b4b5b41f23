#pragma once
// Turns what the back end delivers for everybody, one JSON text a table, into the tables that the game reads.
// Rows of ships, aircraft, parts, crews and modes become the copies that can be calculated with.

#include "core/records/game_tables.h"

// The text table: one row for each key that the Korean texts have, in their order.
void LoadTexts(const OrderedMap<std::string> &titleData, GameTables &tables);
// Ships and aircraft alone, for whoever only calculates with them.
void LoadUnits(const OrderedMap<std::string> &titleData, GameTables &tables);
// All tables but the texts. The ships' names are looked up on the way, so the texts come first.
void LoadGameTables(const OrderedMap<std::string> &titleData, GameTables &tables);

// The tables packaged with the game, as the back end delivers them.
OrderedMap<std::string> PackagedTables();
void LoadPackagedTables(GameTables &tables);
