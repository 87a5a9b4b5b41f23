#pragma once
// More room for ships, parts or crews, for diamonds. A facility's button opens the popup by
// "Manager_UI.InventoryPurchaseSetting(Ship)"; nothing happens for a storage that is at its limit.

#include "core/game.h"

// That button, with "Text_Limit", "Image_Icon" and "Image_Frame": what the list shows against the room for it.
void ShowStorage(const Obj &button, std::string_view type);
