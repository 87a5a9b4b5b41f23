#pragma once
// A mode that is entered from the sortie window and has a screen of its own: "PVP", ranked play, and "PVE", the
// fortress. Its own file announces it:
//
//     const SortieMode ranked("PVP", {.open = [] { Manager_UI_PVP::Instance()->Open(); }, .close = ...});
//
// Its row of the back action and its way back from a battle are the same for both, and lie here.

#include "core/game.h"

class SortieMode {
public:
	struct Calls {
		void (*open)() = nullptr;
		void (*close)() = nullptr;   // by the back action and the home button
		bool (*isEmpty)() = nullptr; // there is nothing to play at present: its button does nothing
	};
	SortieMode(const char *window, Calls calls);
	static const SortieMode &Named(std::string_view window); // throws when there is none

	const std::string Window;
	const Calls Call;
};

// The mode's name joins the window path, and its screen takes the place of the window and of the lobby's top bar.
void EnterMode(const SortieMode &mode);
Routine BackToSortie(const SortieMode *mode);
Routine ReturnToMode(const SortieMode *mode); // the lobby has just been loaded after its battle
