#pragma once
// The popups of this folder change what the screen beneath them shows. That screen announces how it draws
// such things again; of the open windows, the topmost that has announced anything for them is asked:
//
//     const ItemChange materials(Changed::Materials, "Port", [] { Screen<Manager_Port>()->Port_MaterialRefresh(); });

enum class Changed {
	Equipment,    // a ship's parts, crews or aircraft were fitted or taken off
	Parts,        // one grew, or its popup closes
	Crews,        // one grew or was locked
	Modules,      // one was fitted, changed or received, or its popup closes
	Materials,    // some were used, upgraded or exchanged
	Commanders,   // one grew or was recruited
	Training,     // the academy's list
	Research,     // of aircraft
	CarrierBuild, // one was started or launched
};

class ItemChange {
public:
	ItemChange(Changed what, const char *window, void (*redraw)());
	static void Tell(Changed what);
};
