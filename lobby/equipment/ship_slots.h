#pragma once
// What the slots of the ship window do when they are tapped: the pickers of parts, crews, aircraft and
// modules, for Manager_UI::Current_ShipData. A `Target` is a slot's element, named by its number.

#include "core/game.h"
#include "core/records/owned.h"

// The picker that parts and crews share. Picks go into a copy of the ship's slots, and only the confirm
// changes her. It fills her empty slots, or replaces what one slot holds after a comparison of the two;
// meanwhile that slot is empty in her own record, until the confirm or the back action.
class SlotPicker : public Component {
public:
	struct Kind;

	void Rebuild();                      // from the ship as she is: picks are dropped
	void Abandon();                      // she gets back what was to be replaced
	void ShowSlotDetails(bool hasGrown); // of what the chosen slot holds
	bool IsReplacing() const { return Ship_ItemChangeSlot >= 0; }

protected:
	void SelectSlot(Obj slot);
	void Open(int replacedSlot = -1);
	void Confirm();
	void Release(int slot);
	// Empty for an empty slot.
	std::string IdIn(int slot) const;

	std::vector<std::string> Ship_EquipItemIndex; // of what she has or is picked for her

private:
	virtual const Kind &GetKind() const = 0;
	// Draws the bar, and gives the ids of what is free and of no kind that the ship has.
	virtual std::vector<std::string> ListRows(const Obj &bar) const = 0;
	virtual std::string IndexOf(const std::string &id) const = 0;
	virtual std::string TypeOf(const std::string &) const { return ""; } // of which a ship carries one, too
	virtual void DrawCard(const Obj &card, const std::string &id) const = 0;
	virtual void DrawDetails(const Obj &group, const std::string &id, bool hasGrown) const = 0;

	Obj Window() const;
	std::vector<std::string> &Slots() const;
	bool Ship_EquipSelect(const std::string &id) const;
	bool Ship_EquipCover(const std::string &id) const;
	void Pick(const std::string &id);
	void NoteTaken();
	void ShowPicks(const std::string &lastPick);
	void ShowComparison();
	bool Fit(const std::vector<std::string> &slots);

	std::vector<std::string> Ship_TempItemList;
	int Ship_ItemMax = 0, Ship_CurItem = 0; // picks that are allowed, and made
	int Ship_ItemChangeSlot = -1;           // -1: empty slots are filled
	std::string Ship_ItemBeforeInstanceId;
};

class PartSlots : public SlotPicker {
public:
	void Ship_EquipPartSetting(Obj Target) { SelectSlot(Target); }
	void Ship_PartSlotClick() { Open(); }
	void Ship_PartChange(int Slot) { Open(Slot); }
	void Ship_EquipPartConfirm() { Confirm(); }
	void Ship_PartRelease(int Slot) { Release(Slot); }
	void Ship_PartInfomationPopup(int Slot);

private:
	const Kind &GetKind() const override;
	std::vector<std::string> ListRows(const Obj &bar) const override;
	std::string IndexOf(const std::string &id) const override;
	std::string TypeOf(const std::string &id) const override;
	void DrawCard(const Obj &card, const std::string &id) const override;
	void DrawDetails(const Obj &group, const std::string &id, bool hasGrown) const override;
};

// Every group of skills, the tab's too, is a CrewSkills panel (item_lines.h) and takes its own taps.
class CrewSlots : public SlotPicker {
public:
	void Ship_EquipCrewSetting(Obj Target) { SelectSlot(Target); }
	void Ship_CrewSlotClick() { Open(); }
	void Ship_CrewChange(int Slot) { Open(Slot); }
	void Ship_EquipCrewConfirm() { Confirm(); }
	void Ship_CrewRelease(int Slot) { Release(Slot); }
	void Ship_CrewInfomationPopup(int Slot);

private:
	const Kind &GetKind() const override;
	std::vector<std::string> ListRows(const Obj &bar) const override;
	std::string IndexOf(const std::string &id) const override;
	void DrawCard(const Obj &card, const std::string &id) const override;
	void DrawDetails(const Obj &group, const std::string &id, bool hasGrown) const override;
};

// A carrier's slots hold types of aircraft, and one type may fill them all.
class AircraftSlots : public Component {
public:
	void Ship_EquipAircraftSetting(Obj Target);
	void Ship_AircraftSlotClick(int Slot);
	void Ship_EquipAircraftListRefresh();
	void Ship_EquipAircraftConfirm();
	void Ship_AircraftRelease(int Slot);

private:
	Obj Window() const { return Find("Popup_ShipAircraftList/Image_Popup"); }
	void Ship_EquipAircraftSlotClick(const std::string &index);
	void ShowPick() const;
	bool Load(int slot, const std::string &index);

	int Ship_ItemChangeSlot = -1;
	std::string Ship_LastItemIndex; // the pick; empty: none
};

class ModuleSlots : public Component {
public:
	void Ship_ModernizationInfomationPopup(int Slot);
	void Ship_ModernizationRelease(int Slot);
	void Ship_ModernizationChange(int Slot);
	void Ship_ModernizationSlotClick(Obj Target);

private:
	void Ship_ModernizationConfirm(int slot);
	bool Fit(int slot, const std::string &id);
};
