#pragma once
// Showing a list of cards (content/ui/list.xml), and the looks of the small choices around lists.

#include <functional>

#include "core/game.h"

using DrawCell = std::function<void(Obj cell, int row)>;
using TapCell = std::function<void(int row)>;

// Shows that many rows from the first. Cells are used again for other rows as the list scrolls: each
// comes to `draw` without marks, and `draw` sets them from what is chosen.
void ShowList(Obj view, size_t count, DrawCell draw, TapCell tap);
// Draws the rows in view again, where they are: after a choice has changed.
void RedrawList(Obj view);

// A button that is on or off: white with a black "Text" or "Image_Icon" when chosen, the reverse otherwise.
void DrawChoice(Obj button, bool isChosen);
// The "Image_Lock" and "Image_Unlock" below `pair` (content/ui/lock_pair.xml).
void DrawLockPair(Obj pair, bool isLock);
