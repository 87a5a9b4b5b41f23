#pragma once
// Showing a list of cards (content/ui/list.xml), and the looks of the small choices around lists.

#include <functional>

#include "core/game.h"

using DrawCell = std::function<void(Obj cell, int row)>;
using TapCell = std::function<void(int row)>;

// Shows that many rows from the first. Cells are used again for other rows as the list scrolls: each
// comes to `draw` without marks, and `draw` sets them from what is chosen.
void ShowList(Obj view, size_t count, DrawCell draw, TapCell tap);
// The same for records, which the list keeps as they are now: another screen may sort that kind meanwhile.
template<class T, class Draw, class Tap>
void ShowRecords(Obj view, const std::vector<Ref<T>> &records, Draw draw, Tap tap)
{
	const auto rows = std::make_shared<std::vector<Ref<T>>>(records);
	ShowList(
	        view, rows->size(), [=](Obj cell, int row) { draw(cell, *rows->at(size_t(row))); },
	        [=](int row) { tap(rows->at(size_t(row))); });
}
// Draws the rows in view again, where they are: after a choice has changed.
void RedrawList(Obj view);

// --- Pickers
// The card and the details of what was picked, or the hint in their place.
void ShowPreview(const Obj &window, const char *details, bool isPicked);
void ShowPickCount(const Obj &window, int picked, int most, bool canConfirm); // on the confirm
// The same of the slots that the picks change; the confirm is live while there is one.
void ShowPickCount(Obj window, const std::vector<std::string> &slots, const std::vector<std::string> &picks, int most);

// --- Choices
// A button that is on or off: white with a black "Text" or "Image_Icon" when chosen, the reverse otherwise.
void DrawChoice(Obj button, bool isChosen);
// The "Image_Lock" and "Image_Unlock" below `pair` (content/ui/lock_pair.xml).
void DrawLockPair(Obj pair, bool isLock);
