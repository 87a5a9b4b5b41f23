#pragma once
// Who commands the fleet of the fleet screen. A list of the free commanders appoints one; where the fleet has one
// already, the two are compared first.

#include "core/game.h"
#include "core/records/owned.h"

class FleetCommander : public Component {
public:
	void Formation_CommanderClick();
	void Commander_Replace();
	void Commander_Release();
	void Commander_Info();
	void DropPick(); // the list serves another fleet now

private:
	Obj Popup() const { return Find("Popup_FormationCommanderList"); }
	void Formation_CommanderListRefresh();
	void Formation_CommanderSlotClick(const Ref<CommanderData> &commander);
	void ShowPick() const;
	void ShowComparison(const CommanderData &serving) const;

	Ref<CommanderData> Current_CommanderData; // the pick
};
