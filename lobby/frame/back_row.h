#pragma once
// How the back action closes a window. Each screen announces the rows of its own windows:
//
//     const BackRow partCompare(48, "PartCompare", {.closes = "Popup_PartCompare", .topBar = false});
//
// The window is the last segment of the path. Rows 1 to 5 want it exactly, later ones look for it inside the segment,
// so the order decides where one name contains another. Numbers and matching are settled: a new popup takes the number
// after the highest (`git grep "BackRow .*("` shows it) and a name that contains no other row's. Row 0 is for popups
// right over the lobby home, by exact name.

#include "core/game.h"

struct BackAction : OwnsItsRoutines {
	std::vector<std::string> Path; // its segments
	bool isNotChange = false;      // the path stays
	bool isRefresh = true;         // the top bar is laid out again
};

class BackRow {
public:
	struct Steps {
		std::string closes = {}; // faded out, by its path below the lobby's canvas
		bool topBar = true;      // laid out again afterwards
		void (*before)(BackAction &) = nullptr;
		Routine (*closing)(BackAction &) = nullptr; // in place of the fade
		Routine (*opening)(BackAction &) = nullptr; // shows again what the window had covered
		void (*after)(BackAction &) = nullptr;
	};
	BackRow(int place, const char *window, Steps steps);

	static const BackRow *Find(const BackAction &action);
	// So that even a popup whose row was forgotten can be left.
	static void NoteOpened(const std::string &window, Obj popup);

	const int Place;
	const std::string Window;
	const Steps Step;
};

// Takes the back action before any window does: a choice that is open, a prompt, a tutorial
// that allows no way back. The first in the order that answers true ends the action.
class BackClaim {
public:
	BackClaim(int order, bool (*take)());
	static bool IsTaken();
};
