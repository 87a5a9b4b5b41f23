#pragma once
// The fleet screen: the player's ten fleets in a row of buttons, and the chosen one with its grid, ships, commander,
// consumables and tactics. It only draws. FleetShips, FleetConsumables, FleetCommander and TacticsEditor change the
// fleet, and ask it to draw again.

#include "core/game.h"
#include "core/records/owned.h"

class Manager_Formation : public Component {
public:
	Obj RT_Formation;
	int FleetNum = -1; // from 1; -1 while the screen is closed

	void Formation_Start();
	Routine Formation_EndPresentation();
	void Formation_FleetClick(Obj Target);
	void Formation_Refresh(); // the rows
	void Formation_FleetInfomationRefresh();
	void ShowAgain(); // both
	void ShowTactics() const;
	void ShowFlagship() const;

	// --- For those who change the chosen fleet
	int FleetIndex() const { return FleetNum - 1; }
	FleetData &Fleet() const;
	// True while the fleet is out on escort, which the player is told.
	bool RefuseOnEscort() const;

private:
	void LeaveLostFleet();
	Obj Panel() const { return RT_Formation->Find("Group_Infomation"); }
	void ShowCommander() const;
	void ShowShips() const;
};
