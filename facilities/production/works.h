#pragma once
// What the screens of this folder do alike.

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/item_popup.h"

// A write whose answer the player waits for.
void SendAtOnce(WriteKind kind, const WriteValues &values);
// In place of what a tap on the button did before.
void BindTap(const Obj &root, std::string_view path, Listener tap);
// Fills "Image_Icon" and "Text" of the entry.
void ShowGoods(const Obj &entry, const ResourcePrice &goods);
// The widgets "Resource_00" and so on; true when the player can pay it all.
bool ShowPrices(const Obj &group, const Price &price);

// The cells of the group's "Scroll View", one a consumable of the table.
void ShowConsumables(const Obj &group);
const ConsumableStatus &ConsumableAt(const Obj &cell);
std::string ConsumableEffect(const ConsumableStatus &consumable, int level);

// Fills a list of ships from which one is picked (cards/production/ship_picker.xml) with those last sorted.
// `picked` is emptied, and follows the taps; it outlives the list.
void ShowShipPicker(const Obj &popup, std::string &picked, bool canUnpick);
