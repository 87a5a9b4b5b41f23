#pragma once
// The port: all that the player owns, a tab for each kind, and the convoy escorts. A card opens the window or the
// popup about what it shows.

#include "core/game.h"
#include "core/records/catalogue.h"

class Manager_Port : public Component {
public:
	Obj RT_Port;
	Obj RT_Port_TypeSelect;                 // stays chosen while the port is closed
	Records<EscortStatus> TargetEscortList; // of the chapter on the map, whose clocks escort_times.cpp draws

	void Port_Start();
	Routine Port_EndPresentation();
	void Port_TypeClick(Obj Target);
	// The chosen tab anew, with its counters in the top bar.
	void ShowTab();

	void Port_ShipRefresh();
	void Port_CarrierRefresh();
	void Port_AircraftRefresh();
	void Port_PartRefresh();
	void Port_MaterialRefresh();
	void Port_EscortRefresh();

	void Port_ShipLimitPurchase();
	void Port_PartLimitPurchase();

	// What each list shows, to know whether it may stay where it was scrolled to.
	std::map<std::string, std::vector<const void *>> m_ShownRows; // by the name of its group
};
