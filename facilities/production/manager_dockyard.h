#pragma once
// The dockyard's screen. Its clocks are drawn by dock_times.cpp.

#include "core/game.h"
#include "core/records/catalogue.h"

class Manager_Dockyard : public Component {
public:
	Obj RT_Dockyard;
	Obj RT_Dockyard_TypeSelect;
	Obj RT_DryDock_SlotSelect;                                  // named by its dock
	Records<CarrierBuildStatus> CurrenteCarrierBuildStatusList; // of the chosen nation
};
