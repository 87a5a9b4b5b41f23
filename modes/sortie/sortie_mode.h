#pragma once
// A mode that is entered from the sortie window and has a screen of its own: "PVP", ranked play, and "PVE", the
// fortress. Its own file announces it:
//
//     const SortieMode ranked("PVP", {.open = [] { Manager_UI_PVP::Instance()->Open(); }, .close = ...});
//
// The window checks what the mode needs, adds its name to the window path, hides the lobby's top bar and goes.
// The mode's row of the back action brings it back, with Battle_Start(false).

#include <string>
#include <string_view>

class SortieMode {
public:
	struct Calls {
		void (*open)() = nullptr;
		void (*close)() = nullptr;   // by the home button, if its screen has one
		bool (*isEmpty)() = nullptr; // there is nothing to play at present: its button does nothing
	};
	SortieMode(const char *window, Calls calls);
	static const SortieMode &Named(std::string_view window); // throws when there is none

	const std::string Window;
	const Calls Call;
};
