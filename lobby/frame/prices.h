#pragma once
// What a screen does with a price (rules/price.h): it shows it beforehand, and tells of it once a rule has paid.

#include "core/game.h"
#include "rules/price.h"

// What the top bar counts on the home, in the fleet screen and in the store.
constexpr const char *kHomeCounters = "Gold_Diamond_Stone_Wood_Material";

// Fills a price widget (ui/card/price); true when the player can pay.
bool ShowPrice(const Obj &widget, const ResourcePrice &price);
// The same for the widgets "Resource_00" and so on; true when the player can pay it all.
bool ShowPrices(const Obj &group, const Price &price);

// --- These two need no lobby.
void ShowMaterialIcon(const Obj &root, const char *path, std::string_view material);
void ShowGoods(const Obj &entry, const ResourcePrice &goods); // in its "Image_Icon" and "Text"

// The analytics hear what it was for, and the top bar is drawn anew.
void ReportSpending(const char *content, const Price &price);
void ReportGain(const char *content, const Price &gain);
