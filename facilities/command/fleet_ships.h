#pragma once
// Which ships sail in the fleet of the fleet screen. A list of the free ones fills the empty slots, or replaces one
// ship after a comparison of the two. Picks go into a copy of the slots, from which every cell draws its mark; only
// the confirm changes the fleet.

#include "core/game.h"
#include "core/records/owned.h"

class FleetShips : public Component {
public:
	void Formation_ShipClick(bool isCarrier);
	void Formation_ShipChange(int Slot);
	void Formation_ShipListRefresh(); // picks are dropped
	void Formation_ShipSlotClick(int row);
	void Formation_EquipShipConfirm();
	void DropPicks(); // the list fills another fleet's slots now

	void Formation_ShipRelease(int Slot);
	void Formation_ShipInfomation(int Slot);
	// She becomes the flagship, or is none any more.
	void Formation_EquipFlagShipConfirm(int Slot);

private:
	Obj Popup() const { return Find("Popup_FormationShipList"); }
	Obj List() const;
	void Open(bool isCarrier, int replacedSlot);
	bool IsPicked(const PossessionShip &ship) const;
	bool IsKindTaken(const PossessionShip &ship) const;
	void DrawCell(const Obj &cell, const PossessionShip &ship) const;
	void ShowPicks() const;
	void ShowComparison() const;

	bool Formation_isCarrier = false;
	int Formation_ItemChangeSlot = -1; // -1: empty slots are filled
	std::vector<std::string> Formation_TempItemList;
	std::string Formation_LastItemIndex; // the ship whose strengths are shown
	Records<PossessionShip> m_Rows;
};
