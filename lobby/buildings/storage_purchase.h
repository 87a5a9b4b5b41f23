#pragma once
// More room for ships, parts or crews, for diamonds. The types are "Ship", "Part" and "Crew".

#include "core/game.h"

// A facility's button, with "Text_Limit", "Image_Icon" and "Image_Frame": what the list shows against the room for it.
void ShowStorage(const Obj &button, std::string_view type);
// A tap on it opens the popup, unless that storage is at its limit.
void OfferStorage(const std::string &type);
// Says that there is no room for another.
void ToastNoRoom(std::string_view type);
