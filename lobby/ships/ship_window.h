#pragma once
// The window on one of the player's ships, Manager_UI::Current_ShipData: she lies at anchor behind four
// tabs, and arrows step through the sorted list from which she was chosen. What the slots of her
// equipment do when they are tapped is in lobby/equipment/; her dress has a class of its own, ShipDress.
//
// Written in two files: ship_window, and ship_fittings for the slots.

#include "core/game.h"
#include "core/records/owned.h"

class ShipWindow : public Component {
public:
	// She is in ItemLists' SortShipList, or SortCarrierList.
	void Ship_ShipClick(Ref<PossessionShip> possessionShip);
	// Calculates and draws her anew, and returns to the first tab.
	void Ship_ShipInfomationRefresh(Ref<PossessionShip> possessionShip);
	void ShowAgain(); // on the tab that is open
	void Ship_TypeClick(Obj Target);
	void Ship_InfoDirection(bool isLeft);
	void Ship_LockChange(bool isLock);
	void Ship_SynergyClick();

	// --- The tabs. These only draw.
	void Ship_OverviewRefresh();
	void Ship_EquipmentRefresh();
	void Ship_ModernizationRefresh();
	void ShowTactics();

	// Fades it out, if it is open, and gives the dock view up.
	Routine Close();

	Obj Window() const { return Find("Group_ShipInfomation"); }

private:
	void ShowShip(Ref<PossessionShip> ship, Obj tab);
	void ShowBaseInfo() const;
	void ShowTab(Obj tab);
	void ShowSlotSummary() const;
	void ForgetChosenSlots() const;

	Obj RT_ShipType_Select;
};
