/*
 * Fills the cards for ships, carriers, commanders, crews, aircraft, parts, modules and materials,
 * and makes the names and texts that go with them. A caller hands over a frame whose children are
 * found by name. Some overloads are given the table's row, others look it up from the player's
 * record or an index and leave the frame untouched if there is none. Ships, carriers, parts and
 * materials then pass through one shared helper each. As a frame may have shown something else
 * before, the helpers also hide or clear what does not apply.
 */
#include "lobby/equipment/cards.h"

#include "backend/game_client.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "rules/growth.h"
#include "rules/resources.h"
#include "rules/workshops.h"
#include "specs/calculate_ship.h"
#include "specs/ship_list.h"

using namespace StaticFunction;

namespace {
constexpr int kCrewMarks = 2, kPartMarks = 4, kTopGrade = 5;
constexpr int kFullSynergy = 6; // ships
constexpr float kWornOut = 100; // percent of hull stress

// The slot's entry; one that a short list lacks is empty.
std::string_view InSlot(const std::vector<std::string> &slots, int slot)
{
	// "0" is how the records mark an empty slot. The text is a view into the list, so it must not
	// outlive that list or a change to it.
	return size_t(slot) < slots.size() ? std::string_view(slots[size_t(slot)]) : "0";
}

// The ship or carrier to which something is fitted; null while it is free.
const PossessionShip *Bearer(const std::string &id)
{
	// An empty id and "0" both mean that it is not fitted.
	if(id.empty() || id == "0")
		return nullptr;
	const Ref<PossessionShip> &ship = FindInstance(Player().ShipList, id);
	// Ships are searched first, then carriers. An id in neither list gives null, which callers
	// treat like a free item.
	return ship ? ship.get() : FindInstance(Player().CarrierList, id).get();
}

void ShowBearer(const Obj &frame, const std::string &plate, const char *label, const PossessionShip *ship)
{
	// The plate goes away when there is no ship. The name comes from the table, as the player's
	// record holds only an index.
	Show(frame, plate, ship != nullptr);
	if(const O_ShipSpecStatus *spec = ship ? FindIndex(Tables().ShipSpecStatusList, ship->Index).get() : nullptr)
		SetText(frame->Find(plate), label, LocalizationText(spec->NameIndex));
}

// Fleet 0 is none.
void ShowFleet(const Obj &frame, int fleet)
{
	Show(frame, "Image_Fleet", fleet != 0);
	if(fleet != 0)
		SetText(frame, "Image_Fleet/Text", Format(fleet, "n0"));
}

void ShowProficiency(const Obj &frame, int proficiency)
{
	Show(frame, "Image_Proficiency", proficiency != 0);
	SetText(frame, "Image_Proficiency/Text", Format(proficiency, "n0") + "%");
}

// --- Ships and carriers

void ShowShipType(const Obj &frame, const O_ShipSpecStatus &spec)
{
	SetPicture(frame, "Image_Ship", "ui_ship", spec.ResourceIndex);
	SetPicture(frame, "Image_ShipIcon", "ui_general", spec.GetCategoryIcon());
	SetColor(frame, "Image_ShipIcon", spec.Premium ? Purple : White);
	const Ref<SynergyStatus> &synergy = FindIndex(Tables().SynergyStatusList, spec.SynergyIndex);
	// A ship whose synergy is not in the table shows no mark.
	Show(frame, "Image_Synergy", synergy != nullptr);
	if(synergy)
		SetPicture(frame, "Image_Synergy", "ui_synergy", synergy->Resource);
	SetText(frame, "Image_Name/Text_Name", LocalizationText(spec.NameIndex));
}

void ShowShipLevel(const Obj &frame, const PossessionShip &ship)
{
	SetText(frame, "Image_Level/Text_Level", LevelText(ship.Level));
	SetFill(frame, "Image_Exp", ship.Experience, Nearest(Tables().ExpTable.Ship, ship.Level));
}

void ShowCompleteness(const Obj &frame, int completeness)
{
	SetText(frame, "Text_Completeness", GetCompleteness(completeness), GetCompletenessColor(completeness));
}

void ShowHealth(const Obj &frame, const PossessionShip &ship)
{
	auto overhauls = [&](const Ref<DockyardSlotData> &dock) {
		// A slot may be null, so that is tested first. For an overhaul the slot's Index holds the
		// id of the player's own ship, not that of a type.
		return dock && dock->Type == "Overhaul" && dock->Index == ship.InstanceId;
	};
	const bool isInDock = std::ranges::any_of(Player().BuildingData.DockyardData.SlotDataList, overhauls);
	// Two reasons for red: a stress of 100 or more, shown as a percentage, or an overhaul, whose
	// text replaces the percentage whatever the stress is.
	const bool warns = isInDock || ship.HullStress >= kWornOut;
	SetText(frame, "Text_Health",
	        isInDock ? LocalizationText("UI_Menu_Shipyard_03_Overhaul") : Format(ship.HullStress, "0") + "%", warns ? Red : Gray);
	// Red can only be read when it is large.
	constexpr int kPlain = 18, kLarge = 26;
	// Without a warning both bounds are 18, which fixes the size. With one the text may grow to
	// 26.
	frame->Find<Text>("Text_Health")->SetBestFit(kPlain, warns ? kLarge : kPlain);
}

void ShowFittings(const Obj &group, const PossessionShip &ship)
{
	group->SetActive(true); // the card may have shown a row of the table before
	for(int i = 0; i < kCrewMarks; i++) {
		const Obj mark = group->Find("Crew_" + Numbered(i));
		// Only the slots that this ship has are visible: with a CrewMax of 1, the second mark is
		// hidden.
		mark->SetActive(i < ship.CrewMax);
		SetColor(mark, "Image", InSlot(ship.CrewList, i) == "0" ? Gray : White);
	}
	for(int i = 0; i < kPartMarks; i++) {
		const Obj mark = group->Find("Equip_" + Numbered(i));
		mark->SetActive(i < ship.EquipMax);
		const std::string_view id = InSlot(ship.EquipList, i);
		// A slot whose part is not found, or whose part has no row, looks like an empty one, with
		// a grey plus.
		const PossessionPart *part = id == "0" ? nullptr : FindInstance(Player().PartList, id).get();
		const O_PartStatus *row = part ? FindIndex(Tables().PartStatusList, part->Index).get() : nullptr;
		SetPicture(mark, "Image", "ui_general", row ? CategoryIconResource("Part", row->EquipmentType) : "UI_Icon_Plus");
		SetColor(mark, "Image", row ? White : Gray);
	}
}

void HideFittings(const Obj &frame)
{
	// Some frames have no such group, hence TryFind.
	if(const Obj group = frame->TryFind("Group_Equip"))
		group->SetActive(false);
}

void ShowShip(const Obj &frame, const O_ShipSpecStatus &spec, const PossessionShip &ship, bool isFleetUI)
{
	ShowShipType(frame, spec);
	// Outside the fleet screens 0 is passed, which hides the mark even if the ship is in a fleet.
	ShowFleet(frame, isFleetUI ? ship.Fleet : 0);
	ShowHealth(frame, ship);
	ShowCompleteness(frame, ship.Completeness);
	Show(frame, "Image_isLock", ship.isLock);
	ShowMarks(frame, "Image_Level", spec.Grade);
	ShowShipLevel(frame, ship);
	if(const Obj group = frame->TryFind("Group_Equip"))
		ShowFittings(group, ship);
}

void ShowCarrier(const Obj &frame, const O_ShipSpecStatus &spec, const PossessionShip &carrier, bool isFleetUI)
{
	ShowShipType(frame, spec);
	ShowFleet(frame, isFleetUI ? carrier.Fleet : 0);
	SetText(frame, "Image_Level/Text_Tier", CarrierTier(spec.Grade));
	ShowShipLevel(frame, carrier);
	// The rest concerns the group alone, so a frame without it is finished here.
	const Obj group = frame->TryFind("Group_Equip");
	if(!group)
		return;
	// A carrier's card tells of her squadrons in place of crews, so marks left by another use of
	// the group are hidden.
	for(int i = 0; i < kCrewMarks; i++)
		Show(group, "Crew_" + Numbered(i), false);
	// Slots that hold "0" are empty: a list of "12", "0" and "15" has 2 loaded. The limit beside
	// it is the deck's capacity, not the length of the list.
	const int loaded = int(carrier.EquipList.size()) - int(std::ranges::count(carrier.EquipList, "0"));
	SetText(group, "Text_EquipAircraft",
	        OutOf(loaded, spec.FlightDeck.AirControlCapacity) + " " + LocalizationText("Text_Squadron"));
	group->SetActive(true);
}

// Bonuses can change what a card shows of a ship, so her calculation comes before her row.
const O_ShipSpecStatus *SpecOf(const PossessionShip &ship)
{
	for(const Ref<O_CalculateShip> &calculated : Player().CalculateShipList)
		if(calculated->m_PossessionShip.get() == &ship)
			return calculated->m_ShipSpecStatus.get();
	return FindIndex(Tables().ShipSpecStatusList, ship.Index).get();
}

// --- Crews, parts and goods

void ShowCrewType(const Obj &frame, const O_CrewStatus &crew)
{
	SetPicture(frame, "Image_Crew", "ui_commander_crew", crew.Resource);
	SetText(frame, "Image_Name/Text", LocalizationText(crew.NameIndex));
	// Clears the selection, so a caller that wants the card selected has to mark it after this.
	Show(frame, "Image_isSelect", false);
}

void ShowPart(const Obj &frame, const O_PartStatus &row, const PossessionPart &part)
{
	SetPicture(frame, "Image_Part", "ui_part", row.Resource);
	SetPicture(frame, "Image_PartsIcon", "ui_general", CategoryIconResource("Part", row.EquipmentType));
	SetText(frame, "Image_Name/Text_Name", LocalizationText(row.NameIndex));
	const PossessionShip *ship = Bearer(part.EquipShipID);
	ShowBearer(frame, "Image_PartName", "Text_Name", ship);
	// A part has no fleet of its own, so the mark on the plate is that of its ship, or none while
	// the part is free.
	ShowFleet(frame->Find("Image_PartName"), ship ? ship->Fleet : 0);
	Show(frame, "Image_isLock", part.isLock);
	SetText(frame, "Text_Enhance", "+" + Format(part.EnhanceLevel, "n0"));
	SetText(frame, "Image_Level/Text_Level", LevelText(part.Level));
	SetFill(frame, "Image_Exp", part.Experience, PartExperienceNeeded(part.Grade, part.Level));
	// A part of grade 0 gets the full five marks, and neither its level nor its enhancement is
	// shown.
	const bool hasGrade = part.Grade != 0;
	ShowMarks(frame, "Image_Level", hasGrade ? part.Grade : kTopGrade);
	Show(frame, "Text_Enhance", hasGrade);
	Show(frame, "Image_Level/Text_Level", hasGrade);
}

// Null for any other material.
const ConsumableStatus *ConsumableOf(const MaterialStatus &material)
{
	return material.Type == "Consumable" ? FindIndex(Tables().ConsumableStatusList, material.Index).get() : nullptr;
}

// Empty when there is nothing to tell.
std::string MaterialInfo(const MaterialStatus &material)
{
	// The order matters, as the first match wins. The goods with a storage limit come first, then
	// consumables, then what can be composed, then what can be used.
	if(material.Index == kStone || material.Index == kWood || material.Index == kSupplies)
		return LocalizationText("Text_Max") + " " + Format(StorageCap(material.Index), "n0");
	if(ConsumableOf(material))
		return LocalizationText("UI_Menu_Port_03_Resource_Type_Consumable");
	if(!material.ComposeIndex.empty())
		return LocalizationText("UI_Menu_Port_03_Resource_Type_Upgradable");
	if(!material.Interaction.empty())
		return LocalizationText("UI_Menu_Port_03_Resource_Type_Usable");
	return "";
}

void ShowMaterial(const Obj &frame, const MaterialStatus &material, std::string count)
{
	SetPicture(frame, "Image_Material", "ui_material", material.ImageResource);
	SetText(frame, "Text_Count", std::move(count));
	const Obj info = frame->TryFind("Image_Info");
	// Frames without "Image_Info" show only the picture and the count. Name, line and level need
	// the larger card.
	if(!info)
		return;
	SetText(frame, "Image_Name/Text_Name", MaterialName(material));
	std::string line = MaterialInfo(material);
	// Asked before the line is moved from below, since its content can't be relied on after that.
	info->SetActive(!line.empty());
	SetText(info, "Text_Info", std::move(line));
	Show(info, "Text_Level", ConsumableOf(material) != nullptr);
	SetText(info, "Text_Level", LevelText(LevelOfConsumable(material.Index)));
}
} // namespace

void ShipFrameSetting(Obj Frame, const O_CalculateShip &calculateShip, const PossessionShip &possessionShip, bool isFleetUI)
{
	// Takes the row from the calculation at hand, which spares the search in SpecOf.
	ShowShip(Frame, *calculateShip.m_ShipSpecStatus, possessionShip, isFleetUI);
}

void ShipFrameSetting(Obj Frame, const PossessionShip &possessionShip, bool isFleetUI)
{
	if(const O_ShipSpecStatus *spec = SpecOf(possessionShip))
		ShowShip(Frame, *spec, possessionShip, isFleetUI);
}

void ShipFrameSetting(Obj Frame, const std::string &Index)
{
	const Ref<O_ShipSpecStatus> &spec = FindIndex(Tables().ShipSpecStatusList, Index);
	if(!spec)
		return;
	// A type from the table, not a ship of the player's: level 1, no experience, no fleet, no lock
	// and no fittings. Health is blanked because there is no hull to tell of.
	ShowShipType(Frame, *spec);
	ShowFleet(Frame, 0);
	SetText(Frame, "Text_Health", "");
	ShowCompleteness(Frame, 1);
	Show(Frame, "Image_isLock", false);
	ShowMarks(Frame, "Image_Level", spec->Grade);
	SetText(Frame, "Image_Level/Text_Level", LevelText(1));
	SetFill(Frame, "Image_Exp", 0);
	HideFittings(Frame);
}

void CarrierFrameSetting(Obj Frame, const O_CalculateShip &calculateShip, const PossessionShip &possessionCarrier, bool isFleetUI)
{
	ShowCarrier(Frame, *calculateShip.m_ShipSpecStatus, possessionCarrier, isFleetUI);
}

void CarrierFrameSetting(Obj Frame, const PossessionShip &possessionCarrier, bool isFleetUI)
{
	if(const O_ShipSpecStatus *spec = SpecOf(possessionCarrier))
		ShowCarrier(Frame, *spec, possessionCarrier, isFleetUI);
}

void CarrierFrameSetting(Obj Frame, const std::string &Index)
{
	const Ref<O_ShipSpecStatus> &spec = FindIndex(Tables().ShipSpecStatusList, Index);
	if(!spec)
		return;
	ShowShipType(Frame, *spec);
	ShowFleet(Frame, 0);
	SetText(Frame, "Image_Level/Text_Tier", CarrierTier(spec->Grade));
	// Left blank, where the same card for a ship's type reads level 1.
	SetText(Frame, "Image_Level/Text_Level", "");
	SetFill(Frame, "Image_Exp", 0);
	HideFittings(Frame);
}

void CommanderFrameSetting(Obj Frame, const CommanderData &commanderData, bool isFleetUI)
{
	const Ref<CommanderStatus> &row = FindIndex(Tables().CommanderStatusList, commanderData.Index);
	if(!row)
		return;
	// The portrait is either a child named "Image" or the frame itself, which the empty path
	// stands for.
	SetPicture(Frame, Frame->TryFind("Image") ? "Image" : "", "ui_commander_crew", row->Resource);
	SetPicture(Frame, "Image_Nation", "ui_player", Commander_CountryFlag(row->Country));
	SetText(Frame, "Image_Name/Text", LocalizationText(row->Name));
	ShowFleet(Frame, isFleetUI ? commanderData.Fleet : 0);
	ShowProficiency(Frame, commanderData.Proficiency);
	SetFill(Frame, "Image_Exp", commanderData.Experience, ExperienceNeeded(commanderData));
}

void AircraftFrameSetting(Obj Frame, const O_AircraftSpecStatus &aircraftSpecStatus)
{
	SetPicture(Frame, "Image/Image_Aircraft", "ui_aircraft", aircraftSpecStatus.ResourceIndex);
	ShowMarks(Frame, "Image_Grade", aircraftSpecStatus.Grade);
	SetText(Frame, "Image_Name/Text_Name", LocalizationText(aircraftSpecStatus.NameIndex));
}

void CrewFrameSetting(Obj Frame, const O_CrewStatus &crewStatus, const PossessionCrew &possessionCrew, bool isFleetUI)
{
	ShowCrewType(Frame, crewStatus);
	const PossessionShip *ship = Bearer(possessionCrew.EquipShipID);
	ShowBearer(Frame, "Image_Ship", "Text", ship);
	// A crew's fleet is that of its ship, so a free crew has none.
	ShowFleet(Frame, ship && isFleetUI ? ship->Fleet : 0);
	// A record without an id describes a crew that the player does not have. Its card shows the
	// lock and a full bar, whatever its isLock and Experience say.
	const bool isOwned = !possessionCrew.InstanceId.empty();
	Show(Frame, "Image_Lock", !isOwned || possessionCrew.isLock);
	ShowProficiency(Frame, possessionCrew.Proficiency);
	if(isOwned)
		SetFill(Frame, "Image_Exp", possessionCrew.Experience, ExperienceNeeded(possessionCrew));
	else
		SetFill(Frame, "Image_Exp", 1);
}

void CrewFrameSetting(Obj Frame, const PossessionCrew &possessionCrew, bool isFleetUI)
{
	if(const Ref<O_CrewStatus> &row = FindIndex(Tables().CrewStatusList, possessionCrew.Index))
		CrewFrameSetting(Frame, *row, possessionCrew, isFleetUI);
}

void CrewFrameSetting(Obj Frame, const O_CrewStatus &crewStatus, int Proficiency)
{
	ShowCrewType(Frame, crewStatus);
	// Hidden by hand, because there is no record here from which ship, fleet or lock could be
	// read.
	for(const char *mark : {"Image_Fleet", "Image_Ship", "Image_Lock"})
		Show(Frame, mark, false);
	ShowProficiency(Frame, Proficiency);
	SetFill(Frame, "Image_Exp", 1);
}

void PartFrameSetting(Obj Frame, const O_PartStatus &partsStatus, const PossessionPart &possessionPart)
{
	ShowPart(Frame, partsStatus, possessionPart);
}

void PartFrameSetting(Obj Frame, const PossessionPart &possessionPart)
{
	if(const Ref<O_PartStatus> &row = FindIndex(Tables().PartStatusList, possessionPart.Index))
		ShowPart(Frame, *row, possessionPart);
}

void PartFrameSetting(Obj Frame, const O_PartStatus &partsStatus, int Grade)
{
	// A passing record lets a part that nobody owns go through the same drawing as an owned one.
	// Only grade and level are set; the other fields keep their defaults.
	PossessionPart fresh;
	fresh.Grade = Grade;
	fresh.Level = 1;
	ShowPart(Frame, partsStatus, fresh);
}

void ModernizeFrameSetting(Obj Frame, const ModernizationStatus &modernizationStatus, const ModernizationData *modernizationData,
                           int Grade)
{
	// The empty record stands in for a missing one, so the lines below need no test for null. It
	// has to live as long as the reference, which may point to it.
	const ModernizationData none, &module = modernizationData ? *modernizationData : none;
	// The parameter counts only without a record; otherwise the module's own grade wins.
	const int grade = modernizationData ? module.Grade : Grade;
	SetPicture(Frame, "Image_Icon", "ui_modernization", modernizationStatus.Resource);
	SetPicture(Frame, "Image_Grade", "ui_modernization", "Line_" + Numbered(grade));
	// A module for "All" fits any class, so it gets no class icon.
	const bool hasClass = modernizationStatus.Equip != "All";
	Show(Frame, "Image_ShipType", hasClass);
	if(hasClass)
		SetPicture(Frame, "Image_ShipType", "ui_general", GetShipCategoryImageName(modernizationStatus.Equip));
	Show(Frame, "Image_isLock", module.isLock);
	// Only some frames have this plate, and ShowBearer expects it to be there.
	if(Frame->TryFind("Image_EquipShip"))
		ShowBearer(Frame, "Image_EquipShip", "Text", Bearer(module.EquipShipId));
	// Counts the entries that are filled, skipping null ones and those without a category. A
	// module of grade 3 with 2 of them is named with III and 2.
	const auto mods = std::ranges::count_if(module.ModList, [](const auto &mod) { return mod && !mod->Category.empty(); });
	SetText(Frame, "Image_Mk/Text", LocalizationText("UI_Menu_Lab_04_ModernizedModule_Name", ToRoman(grade), Format(mods)));
	SetText(Frame, "Image_Name/Text", LocalizationText(modernizationStatus.NameIndex));
}

void ModernizeFrameSetting(Obj Frame, const ModernizationData &modernizationData)
{
	if(const Ref<ModernizationStatus> &row = FindIndex(Tables().ModernizationStatusList, modernizationData.Index))
		ModernizeFrameSetting(Frame, *row, &modernizationData);
}

void MaterialFrameSetting(Obj Frame, const MaterialStatus &materialStatus) { ShowMaterial(Frame, materialStatus, ""); }

void MaterialFrameSetting(Obj Frame, const MaterialStatus &materialStatus, const MaterialData &materialData)
{
	ShowMaterial(Frame, materialStatus, Format(materialData.Count, "n0"));
}

void MaterialFrameSetting(Obj Frame, const MaterialData &materialData)
{
	if(const Ref<MaterialStatus> &row = FindIndex(Tables().MaterialStatusList, materialData.Index))
		MaterialFrameSetting(Frame, *row, materialData);
}

// In the order in which the ships bring them. One that a single ship has does nothing yet, and is grey.
void ShowFleetSynergies(const Obj &group, int fleet)
{
	OrderedMap<int> ships;
	for(const std::string &id : Player().FleetDataList.at(size_t(fleet))->ShipList)
		if(const Ref<O_CalculateShip> ship = CalculationOf(id))
			ships[ship->m_ShipSpecStatus->SynergyIndex]++;

	int shown = 0;
	for(const auto &[index, count] : ships) {
		const Ref<SynergyStatus> &synergy = FindIndex(Tables().SynergyStatusList, index);
		if(!synergy)
			continue;
		// The number rises only for synergies that are drawn, so one missing from the table leaves
		// no gap between the marks.
		const Obj mark = group->Find(Numbered(shown++));
		const Color color = count > 1 ? White : Gray;
		SetPicture(mark, "", "ui_synergy", synergy->Resource);
		SetColor(mark, "", color);
		SetText(mark, "Text", OutOf(count, kFullSynergy), color);
		// Captured by value: the tap comes after the loop and its references are gone, and the
		// copied Ref still leads to the row.
		OnTap(mark, "", [fleet, synergy] { Client().SynergySetting(fleet, synergy->Index); });
	}
	// Comes after the loop, when the number of marks in use is known.
	ShowMarks(group, "", shown);
}

std::string MaterialName(const MaterialStatus &material)
{
	const ConsumableStatus *consumable = ConsumableOf(material);
	// A consumable is named by its own row. If that row is missing, the material's name is used.
	return LocalizationText(consumable ? consumable->Name : material.Name);
}

std::string MaterialDescription(const MaterialStatus &material)
{
	const ConsumableStatus *consumable = ConsumableOf(material);
	// A consumable is described by its effect at its present level, anything else by the fixed
	// text of its row.
	return consumable ? ConsumableEffect(*consumable, LevelOfConsumable(material.Index)) : LocalizationText(material.Description);
}

std::string CarrierTier(int grade) { return LocalizationText("UI_Menu_Shipyard_04_Tier_01", ToRoman(grade)); }

std::string LevelText(int level) { return "Lv. " + Format(level, "n0"); }

std::string ShipNameOf(const std::string &index)
{
	const auto &spec = FindIndex(Tables().ShipSpecStatusList, index);
	// An index that is not in the table gives an empty name, not an error.
	return spec ? LocalizationText(spec->NameIndex) : "";
}

std::string SquadronName(const O_AircraftSpecStatus &type, const O_FlightDeckSpec &deck)
{
	// The size depends on the deck as well as on the type. Any category but "F" and "T" counts as
	// a dive bomber; a torpedo bomber on a deck with squadrons of 4 ends in "(x4)".
	const int size = type.Category == "F"   ? deck.FighterSquadron
	                 : type.Category == "T" ? deck.TorpedoBomberSquadron
	                                        : deck.DiveBomberSquadron;
	return LocalizationText(type.NameIndex) + " (x" + Format(size, "n0") + ")";
}

std::string ConsumableEffect(const ConsumableStatus &consumable, int level)
{
	// Levels start at 1 and the list at 0, so level 3 asks for the value at place 2.
	return LocalizationText(consumable.Description, Nearest(consumable.Value, level - 1));
}
