#pragma once
// A popup's list of ships from which the player picks one; its confirm is live while she has.

#include "core/game.h"

enum class SecondTap { Keeps, Unpicks };

// With the ships that were sorted last (item_lists.h). `picked` is emptied, and follows the taps with her id; it has
// to outlive the list.
void ShowShipPicker(const Obj &popup, std::string &picked, SecondTap secondTap, Listener onChange = {});
