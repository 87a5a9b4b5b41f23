#pragma once
// What the screens of this folder do alike.

#include "backend/send_at_once.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"

// Fills "Image_Icon" and "Text" of the entry.
void ShowGoods(const Obj &entry, const ResourcePrice &goods);
// The widgets "Resource_00" and so on; true when the player can pay it all.
bool ShowPrices(const Obj &group, const Price &price);

// The cells of the group's "Scroll View", one a consumable of the table.
void ShowConsumables(const Obj &group);
const ConsumableStatus &ConsumableAt(const Obj &cell);

// Fills a list of ships from which one is picked (cards/production/ship_picker.xml) with those last sorted.
// `picked` is emptied, and follows the taps; it outlives the list.
void ShowShipPicker(const Obj &popup, std::string &picked, bool canUnpick);
