#pragma once
// A popup of this folder changes what the screen beneath it shows, and so does a tap on a list's filter bar. The
// screen announces how it draws such things again; of the open windows, the topmost that has announced anything for
// them is asked:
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
	// The filter or the order of a kind of list (lobby/ships/item_lists.h).
	ShipBar,
	CarrierBar,
	AircraftBar,
	PartBar,
	CrewBar,
	ModuleBar,
};

class ItemChange {
public:
	ItemChange(Changed what, const char *window, void (*redraw)());
	static void Tell(Changed what);
};
