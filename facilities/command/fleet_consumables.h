#pragma once
// The three consumables that the fleet of the fleet screen carries. A popup with all that exist fills the empty
// slots, or replaces one after a comparison of the two. Carrying one takes nothing from the stock.

#include "core/game.h"

class FleetConsumables : public Component {
public:
	void ShowSlots(); // on the fleet screen
	void Formation_ConsumableSimpleInfo(int Slot);
	void Formation_ConsumableRelease(int Slot);

	void Formation_ConsumableClick() { Open(-1); }
	void Formation_ConsumableChange(int Slot);
	void Formation_ConsumableSlotClick(Obj Target);
	void Formation_EquipConsumableConfirm();
	void DropPicks(); // the list fills another fleet's slots now

private:
	Obj Popup() const { return Find("Popup_FormationConsumable"); }
	void Open(int replacedSlot);
	void Describe(int slot);
	bool IsPicked(const std::string &index) const;
	void Formation_ConsumableListRefresh() const;
	void ShowComparison() const;

	int Formation_ItemChangeSlot = -1; // -1: empty slots are filled
	std::vector<std::string> Formation_TempItemList;
	std::string Formation_LastItemIndex; // whose effect is shown
};
