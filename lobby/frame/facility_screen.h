#pragma once
// A screen that the lobby's buttons open and that takes the lobby home's place. Its own file
// announces it:
//
//     const FacilityScreen dockyard("Dockyard", {
//         .start = [] { Screen<Manager_Dockyard>()->Dockyard_Start(); },
//         .end = [] { return Screen<Manager_Dockyard>()->Dockyard_EndPresentation(); },
//         .root = [] { return Screen<Manager_Dockyard>()->RT_Dockyard; }});
//
// Popups over the lobby home ("Mail", "Event") have no `end`: the way back closes them by a row of
// their own.

#include "core/game.h"

class FacilityScreen {
public:
	struct Calls {
		void (*start)() = nullptr;
		Routine (*end)() = nullptr;
		Routine (*beforeHome)() = nullptr; // what the home button clears away first, if anything
		Obj (*root)() = nullptr;           // below which its elements lie
	};
	FacilityScreen(const char *name, Calls calls);

	// By the window's name; null for a window that is no such screen.
	static const FacilityScreen *Find(std::string_view name);
	static const FacilityScreen &Named(std::string_view name); // throws when there is none
	// A screen's root, and an element below that; none outside the lobby.
	static Obj Root(std::string_view name);
	static Obj FindPart(std::string_view name, std::string_view path);

	const std::string Name;
	const Calls Call;
};
