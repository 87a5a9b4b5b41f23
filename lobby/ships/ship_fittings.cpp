// The slots of the ship window: their summary on the overview, and the tabs of equipment and modules.

#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "engine/ui/controls.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/module_picker.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/ships/ship_window.h"
#include "rules/fitting.h"
#include "specs/calculate_ship.h"
#include "story/first_visit.h"

using namespace StaticFunction;

namespace {

constexpr int kCrewSlots = 2, kPartSlots = 4, kAircraftSlots = 6, kModRows = 15;
// Only the label on a locked slot reads these; whether a slot is open comes from EquipMax in
// ShowParts, so a change here moves the words and not the lock.
constexpr int kPartSlotOpensAt[kPartSlots] = {2, 2, 4, 5}; // completeness

PossessionShip &Ship() { return *Manager_UI::Instance()->Current_ShipData; }
const O_FlightDeckSpec &Deck() { return Manager_UI::Instance()->Current_ShipStatus->m_ShipSpecStatus->FlightDeck; }
// Decides which groups of the window are used and how EquipList is read: as aircraft types for a
// carrier, as the player's parts for any other ship.
bool IsCarrier() { return Ship().Category == "CV"; }

// A slot has three faces, of which one shows. True when that is the one with its content.
bool ShowFace(const Obj &slot, const char *content, bool isOpen, bool isFilled)
{
	// The lock depends on isOpen alone, so content in a closed slot stays hidden, and the false
	// result keeps the caller from drawing it.
	Show(slot, "Group_Lock", !isOpen);
	Show(slot, "Group_Empty", isOpen && !isFilled);
	Show(slot, content, isOpen && isFilled);
	return isOpen && isFilled;
}

void NameWhatOpens(const Obj &slot, int completeness)
{
	SetText(slot, "Group_Lock/Text_Completeness", GetCompleteness(completeness), GetCompletenessColor(completeness));
}

// --- Each calls `draw` with the filled slots below `folder`, and what they hold.

std::string InSlot(const std::vector<std::string> &slots, int slot)
{
	// The list may be shorter than the window's row of slots; places past its end read as "0", the
	// mark of an empty slot. With three entries, slot 3 gives "0".
	return slot < int(slots.size()) ? slots[size_t(slot)] : "0";
}

// Nobody can be put aboard a carrier, so her empty places read as locked.
template<class Draw>
void ShowCrews(const Obj &folder, Draw draw)
{
	for(int i = 0; i < kCrewSlots; i++) {
		const Obj slot = folder->Find(Numbered(i));
		const Ref<PossessionCrew> &crew = FindInstance(Player().CrewList, InSlot(Ship().CrewList, i));
		// A crew already in a place opens it, even past CrewMax or aboard a carrier, and so is not
		// hidden behind a lock. With CrewMax 1 and nobody aboard another ship, place 0 is empty
		// and place 1 locked.
		if(ShowFace(slot, "Group_Crew", crew || (!IsCarrier() && i < Ship().CrewMax), bool(crew)))
			draw(slot, *crew);
	}
}

template<class Draw>
void ShowParts(const Obj &folder, Draw draw)
{
	for(int i = 0; i < kPartSlots; i++) {
		const Obj slot = folder->Find(Numbered(i));
		const Ref<PossessionPart> &part = FindInstance(Player().PartList, InSlot(Ship().EquipList, i));
		// Unlike a crew place, a part slot at or past EquipMax shows its lock even if a part is in
		// it. The part is dereferenced only after ShowFace has returned true, which needs it to be
		// found.
		if(ShowFace(slot, "Group_Part", i < Ship().EquipMax, bool(part)))
			draw(slot, *part);
	}
}

template<class Draw>
void ShowAircraft(const Obj &folder, Draw draw)
{
	for(int i = 0; i < kAircraftSlots; i++) {
		const Obj slot = folder->Find(Numbered(i));
		const Ref<O_AircraftSpecStatus> &type = FindIndex(Tables().AircraftSpecStatusList, InSlot(Ship().EquipList, i));
		if(ShowFace(slot, "Group_Aircraft", i < Deck().AirControlCapacity, bool(type)))
			draw(slot, *type);
	}
}

// --- Equipment. While none of its kind is chosen, the first filled slot is, as if it had been tapped.

void DrawCrewCard(const Obj &slot, const PossessionCrew &crew)
{
	// Asked again for each slot, so once a tap has set the choice the later slots leave it alone.
	if(!Manager_UI::Instance()->RT_CurrentCrew_Select)
		slot->Get<Button>()->Click();
	CrewFrameSetting(slot->Find("Group_Crew/CrewSlot"), crew, false);
	Show(slot, "Group_Crew/CrewSlot/Image_Ship", false);
}

void DrawPartCard(const Obj &slot, const PossessionPart &part)
{
	if(!Manager_UI::Instance()->RT_CurrentPart_Select)
		slot->Get<Button>()->Click();
	PartFrameSetting(slot->Find("Group_Part/PartSlot"), part);
	Show(slot, "Group_Part/PartSlot/Image_PartName", false);
}

void DrawSquadronCard(const Obj &slot, const O_AircraftSpecStatus &type)
{
	const Obj card = slot->Find("Group_Aircraft/AircraftSlot");
	AircraftFrameSetting(card, type);
	SetText(card, "Image_Name/Text_Name", SquadronName(type, Deck()));
}

void ShowSquadrons(const Obj &folder)
{
	ShowAircraft(folder, DrawSquadronCard);
	// No squadron is chosen by itself, unlike crews and parts: an earlier choice is dropped and
	// its panel hidden.
	Choose(Manager_UI::Instance()->RT_CurrentAircraft_Select, nullptr);
	Show(folder, "Group_Status", false);
	// Counts the whole EquipList, where "0" is an empty slot: a, 0, b with a capacity of 4 gives 2
	// of 4.
	const auto loaded = std::ranges::count_if(Ship().EquipList, [](const std::string &type) { return type != "0"; });
	SetText(folder, "Text_Count", OutOf(int(loaded), Deck().AirControlCapacity));
}

// --- Modules

// Two mods add up only where the first line of their category is also the first of their type.
void AddMod(std::vector<ModernizationModData> &lines, const ModernizationModData &mod)
{
	const auto sameCategory = std::ranges::find(lines, mod.Category, &ModernizationModData::Category);
	if(sameCategory != lines.end() && sameCategory == std::ranges::find(lines, mod.Type, &ModernizationModData::Type))
		sameCategory->Value += mod.Value;
	else
		lines.push_back(mod);
}

void ShowMods(const Obj &rows, const std::vector<ModernizationModData> &lines)
{
	ShowMarks(rows, "", int(lines.size()));
	for(int i = 0; i < std::min(int(lines.size()), kModRows); i++) {
		const ModernizationModData &line = lines[size_t(i)];
		SetText(rows, Numbered(i), PartEffectDescription(line.Category, line.Type, line.ValueType, 0));
		// A negative value brings its own minus, so only zero and above need a sign: 2.5 is
		// written as +2.5 before its unit.
		SetText(rows, Numbered(i) + "/Text_Value",
		        (line.Value >= 0 ? "+" : "") + Format(line.Value, "0.####") + AmountUnit(line.ValueType));
	}
}

} // namespace

void ShipWindow::ShowSlotSummary() const
{
	const Obj overview = Window()->Find("Group_Overview"), group = overview->Find(IsCarrier() ? "Group_Carrier" : "Group_Ship");
	Show(overview, "Group_Ship", !IsCarrier());
	Show(overview, "Group_Carrier", IsCarrier());
	// The summary needs only the faces that ShowCrews sets, so there is nothing to draw here.
	ShowCrews(group->Find("Group_Crew"), [](const Obj &, const PossessionCrew &) {});
	if(IsCarrier())
		return ShowAircraft(group->Find("Group_Equip"), [](const Obj &slot, const O_AircraftSpecStatus &type) {
			SetText(slot, "Group_Aircraft/Text", type.Category);
		});
	ShowParts(group->Find("Group_Equip"), [](const Obj &slot, const PossessionPart &part) {
		if(const Ref<O_PartStatus> &type = FindIndex(Tables().PartStatusList, part.Index))
			SetPicture(slot, "Group_Part/Image_Icon", "ui_general", CategoryIconResource("Part", type->EquipmentType));
	});
}

void ShipWindow::ForgetChosenSlots() const
{
	// With no choice left, the next Ship_EquipmentRefresh taps the first filled slot again. The
	// two panels are hidden here because a ship with nothing fitted gets no such tap to replace
	// what they show.
	Choose(Manager_UI::Instance()->RT_CurrentCrew_Select, nullptr);
	Choose(Manager_UI::Instance()->RT_CurrentPart_Select, nullptr);
	Show(Window(), "Group_Equipment/Group_Crew/Group_Skill", false);
	Show(Window(), "Group_Equipment/Group_Part/Group_Effect", false);
}

void ShipWindow::Ship_EquipmentRefresh()
{
	const Obj tab = Window()->Find(IsCarrier() ? "Group_CarrierEquipment" : "Group_Equipment");
	ShowCrews(tab->Find("Group_Crew"), DrawCrewCard);
	if(IsCarrier())
		ShowSquadrons(tab->Find("Group_Aircraft"));
	else {
		ShowParts(tab->Find("Group_Part"), DrawPartCard);
		for(int i = 0; i < kPartSlots; i++)
			NameWhatOpens(tab->Find("Group_Part/" + Numbered(i)), kPartSlotOpensAt[i]);
	}
	FirstVisit::Tutorial("Tutorial_114");
}

void ShipWindow::Ship_ModernizationRefresh()
{
	const Obj tab = Window()->Find("Group_Modernization"), effects = tab->Find("Group_Effect");
	std::vector<ModernizationModData> mods;
	int fitted = 0;
	for(int i = 0; i < kModuleSlots; i++) {
		const Obj slot = tab->Find("Group_Slot/" + Numbered(i));
		const Ref<ModernizationData> &module = FindInstance(Player().ModernizationList, Ship().ModernizationList[size_t(i)]);
		// Matches the test below: at completeness 3, slots 0 to 2 are open, and slot 3 is locked
		// and names 4.
		NameWhatOpens(slot, i + 1);
		if(!ShowFace(slot, "ModernizeSlot", i < Ship().Completeness, bool(module)))
			continue;
		ModernizeFrameSetting(slot->Find("ModernizeSlot"), *module);
		// The count moves on only for a filled slot, so the effects close up: modules in slots 0
		// and 2 use effect rows 0 and 1.
		ShowModuleEffect(effects->Find(Numbered(fitted++)), *module);
		// Mods of all the fitted modules go into one list, so like ones from different slots can
		// add up; an entry that is null or has no category is left out.
		for(const Ref<ModernizationModData> &mod : module->ModList)
			if(mod && !mod->Category.empty())
				AddMod(mods, *mod);
	}
	ShowMarks(effects, "", fitted);
	Show(effects, "Text_Empty", fitted == 0);
	ShowMods(tab->Find("Group_ModEffect/Scroll View/Content"), mods);
	Show(tab, "Group_ModEffect/Text_Empty", mods.empty());
}
