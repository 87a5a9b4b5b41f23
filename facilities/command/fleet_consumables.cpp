/*
 * Shows what consumables the fleet carries and lets a popup fill its empty slots or replace one.
 * The popup works on a copy, Formation_TempItemList, and the fleet changes only through Commit.
 * Formation_ItemChangeSlot sets the mode: a slot's number replaces that slot, a negative number
 * fills empty ones. Slot, copy and last pick must be set before the list is refreshed, because its
 * marks, covers and count are read from them.
 */
#include "facilities/command/fleet_consumables.h"

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/records/empty_slot.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "facilities/command/manager_formation.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/list_view.h"
#include "rules/formation.h"
#include "rules/resources.h"
#include "rules/workshops.h"

COMPONENT(FleetConsumables)
HANDLERS(FleetConsumables, Formation_ConsumableSimpleInfo, Formation_ConsumableRelease, Formation_ConsumableClick,
         Formation_ConsumableChange, Formation_ConsumableSlotClick, Formation_EquipConsumableConfirm)

namespace {

constexpr int kRows = 20;

const BackRow s_List(16, "ConsumableList", {.closes = "Popup_FormationConsumable"});
const BackRow s_Comparison(17, "ConsumableCompare", {.closes = "Popup_FormationConsumableCompare"});

Manager_Formation &Formation() { return *Screen<Manager_Formation>(); }
const std::vector<std::string> &Carried() { return Formation().Fleet().ConsumableList; }
Obj Slots() { return Formation().RT_Formation->Find("Group_Infomation/Group_Consumable"); }

const Ref<ConsumableStatus> &RowOf(const std::string &index) { return FindIndex(Tables().ConsumableStatusList, index); }

std::string EffectText(const ConsumableStatus &item) { return ConsumableEffect(item, LevelOfConsumable(item.Index)); }

void DrawCard(const Obj &card, const ConsumableStatus &item)
{
	SetPicture(card, "Image_Icon", "ui_material", item.ResourceIndex);
	SetText(card, "Text_Level", LevelText(LevelOfConsumable(item.Index)));
	SetText(card, "Text_Count", Format(ResourceCount(item.Index), "n0"));
}

void ShowEffect(const Obj &panel, const ConsumableStatus &item)
{
	SetText(panel, "Text_Level", LevelText(LevelOfConsumable(item.Index)));
	SetText(panel, "Text_Name", LocalizationText(item.Name));
	SetText(panel, "Text_Description", EffectText(item));
}

bool Commit(const std::vector<std::string> &consumables)
{
	// Takes the whole list and not a single slot, so callers start from a copy of what is carried.
	// A refused change is neither written nor redrawn.
	if(!ChangeConsumables(Formation().FleetIndex(), consumables))
		return false;
	ReplaceWrite(kConsumableChange, "TargetFleet", {{"TargetFleet", Formation().FleetIndex()}, {"TargetList", consumables}});
	Formation().Formation_FleetInfomationRefresh();
	return true;
}

} // namespace

// --- The slots of the fleet screen

// From the last to the first, so that the first filled one is described in the end.
void FleetConsumables::ShowSlots()
{
	// Hidden first, as only Describe shows it again: a fleet that carries nothing keeps it hidden.
	Show(Slots(), "Text_Description", false);
	for(int i = FleetData::kConsumables - 1; i >= 0; i--) {
		const Obj slot = Slots()->Find(Numbered(i));
		const Ref<ConsumableStatus> &item = RowOf(Carried().at(size_t(i)));
		Show(slot, "Group_Consumable", bool(item));
		Show(slot, "Group_Empty", !item);
		if(!item)
			continue;
		SetPicture(slot, "Group_Consumable/Image_Icon", "ui_material", item->ResourceIndex);
		SetText(slot, "Group_Consumable/Image_Count/Text", Format(ResourceCount(item->Index), "n0"));
		Describe(i);
	}
}

void FleetConsumables::Formation_ConsumableSimpleInfo(int Slot)
{
	PlaySound();
	Describe(Slot);
}

void FleetConsumables::Describe(int slot)
{
	const Ref<ConsumableStatus> &item = RowOf(Carried().at(size_t(slot)));
	// An empty slot leaves the words and the mark where they were.
	if(!item)
		return;
	// Goes through all slots, so that the mark leaves the one described before.
	for(int i = 0; i < FleetData::kConsumables; i++)
		Show(Slots(), Numbered(i) + "/Group_Consumable/Image_isSelect", i == slot);
	SetText(Slots(), "Text_Description", EffectText(*item));
	Show(Slots(), "Text_Description");
}

void FleetConsumables::Formation_ConsumableRelease(int Slot)
{
	std::vector<std::string> consumables = Carried();
	// Empties the slot in the copy and looks at what stood there. A slot that was empty already
	// ends here, without a sound.
	if(std::exchange(consumables.at(size_t(Slot)), kEmptySlot) == kEmptySlot)
		return;
	PlaySound();
	if(!Formation().RefuseOnEscort())
		Commit(consumables);
}

// --- The popup

void FleetConsumables::Formation_ConsumableChange(int Slot)
{
	// An empty slot has nothing to replace, so the popup stays shut.
	if(Carried().at(size_t(Slot)) != kEmptySlot)
		Open(Slot);
}

void FleetConsumables::Open(int replacedSlot)
{
	PlaySound();
	if(Formation().RefuseOnEscort())
		return;
	Formation_ItemChangeSlot = replacedSlot;
	// Picks change this copy only, so leaving the popup without confirming costs the fleet
	// nothing.
	Formation_TempItemList = Carried();
	Formation_LastItemIndex.clear();
	Manager_UI::Instance()->OpenPopup("ConsumableList", Popup());
	Formation_ConsumableListRefresh();
}

void FleetConsumables::DropPicks()
{
	// The slot to replace belonged to the earlier pick, so the popup goes back to filling, with a
	// fresh copy of what the fleet on screen carries.
	Formation_ItemChangeSlot = -1;
	Formation_TempItemList = Carried();
	if(Popup()->IsActiveSelf())
		Formation_ConsumableListRefresh();
}

// What stands in the slot that is replaced, or else what the fleet doesn't carry yet.
bool FleetConsumables::IsPicked(const std::string &index) const
{
	if(Formation_ItemChangeSlot >= 0)
		return Formation_TempItemList[size_t(Formation_ItemChangeSlot)] == index;
	// If the fleet carries A and the copy holds A and C, then C is a pick and A is not.
	return std::ranges::count(Formation_TempItemList, index) && !std::ranges::count(Carried(), index);
}

void FleetConsumables::Formation_ConsumableListRefresh() const
{
	const Obj window = Popup()->Find("Image_Popup"), rows = window->Find("ScrollView/Content");
	const Records<ConsumableStatus> &table = Tables().ConsumableStatusList;
	ShowMarks(rows, "", int(table.size()));
	// At most kRows items are drawn: of a table of 25, the first 20.
	for(int i = 0; i < std::min(int(table.size()), kRows); i++) {
		const ConsumableStatus &item = *table[size_t(i)];
		const Obj row = rows->Find(Numbered(i));
		DrawCard(row, item);
		Show(row, "Image_isSelect", IsPicked(item.Index));
		// Covers all that the copy holds, carried before or picked now, while the mark above is
		// for picks alone.
		Show(row, "Image_Cover", std::ranges::count(Formation_TempItemList, item.Index));
	}

	const Ref<ConsumableStatus> &last = RowOf(Formation_LastItemIndex);
	Show(window, "Group_Effect", bool(last));
	Show(window, "Text_Hint", !last);
	if(last)
		ShowEffect(window->Find("Group_Effect"), *last);
	// The limit is one when replacing. Otherwise it is the number of empty slots in the fleet
	// itself, not in the copy, so it stays at 2 after the first of two picks.
	ShowPickCount(window, Carried(), Formation_TempItemList,
	              Formation_ItemChangeSlot >= 0 ? 1 : int(std::ranges::count(Carried(), kEmptySlot)));
}

// One that the fleet carried before can't be taken out here: it is released from its slot.
void FleetConsumables::Formation_ConsumableSlotClick(Obj Target)
{
	PlaySound();
	// Rows are drawn in the table's order, so the number in a row's name is the item's place
	// there.
	const std::string &index = Tables().ConsumableStatusList.at(size_t(NumberOf(Target)))->Index;
	std::vector<std::string> &slots = Formation_TempItemList;
	const bool isReplacing = Formation_ItemChangeSlot >= 0;
	// An item stands in one slot at most. Clicking one that is held takes it out again, but only
	// if it was picked while filling.
	if(const auto held = std::ranges::find(slots, index); held != slots.end()) {
		if(isReplacing || !IsPicked(index))
			return;
		*held = kEmptySlot;
		Formation_LastItemIndex.clear();
	} else {
		// Replacing writes to the same slot each time, so another click swaps the pick, and the
		// old item can be put back. Filling takes the first empty slot, and with none left the
		// click does nothing.
		const auto slot = isReplacing ? slots.begin() + Formation_ItemChangeSlot : std::ranges::find(slots, kEmptySlot);
		if(slot == slots.end())
			return;
		*slot = Formation_LastItemIndex = index;
	}
	Formation_ConsumableListRefresh();
}

void FleetConsumables::ShowComparison() const
{
	const Obj comparison = Find("Popup_FormationConsumableCompare");
	Manager_UI::Instance()->OpenPopup("ConsumableCompare", comparison);
	// Reached only when replacing, so the number isn't negative and can serve as an index.
	const size_t slot = size_t(Formation_ItemChangeSlot);
	for(const auto &[name, index] : {std::pair{"Group_Before", Carried()[slot]}, {"Group_After", Formation_TempItemList[slot]}})
		if(const Ref<ConsumableStatus> &item = RowOf(index)) {
			const Obj side = comparison->Find("Image_Popup")->Find(name);
			DrawCard(side->Find("Consumable"), *item);
			ShowEffect(side->Find("Group_Effect"), *item);
		}
}

// Of the list and of the comparison.
void FleetConsumables::Formation_EquipConsumableConfirm()
{
	PlaySound("Button_Equip");
	const bool isReplacing = Formation_ItemChangeSlot >= 0;
	// The first confirmation of a replacement opens the comparison; the next one finds it active
	// and commits. Filling has nothing to compare and commits at once.
	if(isReplacing && !Find("Popup_FormationConsumableCompare")->IsActiveSelf())
		return ShowComparison();
	// After a refusal the popup stays open and the copy keeps its picks.
	if(!Commit(Formation_TempItemList))
		return;
	Toast("UI_Menu_Fleet_Consumables_Replace_PopUp_Notice");
	// A replacement leaves both the comparison and the list, while filling has only the list to go
	// back from.
	if(isReplacing)
		CloseQuestionAnd(Popup());
	else
		Manager_UI::Instance()->BackButton();
}
