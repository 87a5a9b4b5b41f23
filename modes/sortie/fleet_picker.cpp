/*
 * Runs the popup in which one fleet is chosen: it draws the rows, keeps the choice and fills the
 * details beside them. SelectFleetRefresh has to come first, since it stores the errand that the
 * other methods ask for taken fleets and terms. The choice is the row object in RT_FleetSelect,
 * and ShowRow paints from that field, so it is changed before a row is redrawn. A new choice
 * refreshes the details and ends in ShowTerms, which OnStep repeats when the supplies change.
 */
#include "modes/sortie/fleet_picker.h"

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/lobby.h"
#include "modes/sortie/sortie_parts.h"
#include "rules/fleet.h"
#include "rules/resources.h"
#include "rules/workshops.h"
#include "specs/calculate_ship.h"
#include "specs/ship_list.h"
#include "specs/ship_spec.h"

COMPONENT(FleetPicker, isUnderWay)
HANDLERS(FleetPicker, SelectFleetClick)

namespace {

using namespace StaticFunction;

constexpr int kRows = 10;

constexpr const char *kRowList = "Image_Popup/Group_FleetList/";
constexpr const char *kDetails = "Image_Popup/Group_Infomation/";
// SelectFleetRefresh switches just these parts, so a name in Shown that is absent here has no
// effect.
constexpr const char *kErrandParts[] = {"Group_BattleInfo", "Group_EscortInfo", "Group_DailyInfo", "ResourceFrame",
                                        "Image_TopBG/Text_RequireLevel"};

const FleetData &FleetAt(int fleet) { return *Player().FleetDataList.at(size_t(fleet)); }
// Tests the upper end only, so the number must not be negative: -1 would pass here and make
// FleetAt throw.
bool IsOwned(int fleet) { return fleet < int(Player().FleetDataList.size()); }

void ShowCommander(const Obj &group, const FleetData &fleet)
{
	const Ref<CommanderData> &commander = FindIndex(Player().CommanderDataList, fleet.Commander);
	Show(group, "Image_Empty", !commander);
	Show(group, "CommanderSlot", commander != nullptr);
	if(commander)
		CommanderFrameSetting(group->Find("CommanderSlot"), *commander, true);
}

} // namespace

void ShowRouteDemands(const Obj &panel, const O_BattleFront &front, int difficulty)
{
	SetText(panel, "Group_BattleInfo/Text_EnemyLevel/Text_Value", EnemyLevel(front, difficulty));
	SetText(panel, "Group_BattleInfo/Text_RouteRange/Text_Value", front.DifficultyRange.at(size_t(difficulty)));
}

// --- The rows

bool FleetPicker::SelectFleetRefresh(Errand errand)
{
	m_Errand = std::move(errand);
	RT_FleetSelect = nullptr;
	const Obj panel = Find("Image_Popup");
	for(const char *part : kErrandParts)
		Show(panel, part, std::ranges::count(m_Errand.Shown, part) > 0);
	OnTap(panel, "Image_Active", m_Errand.Confirm);
	// A wanted fleet only needs to be at hand and may even be a taken one. If it is not at hand,
	// the loop looks for the first that is free.
	if(m_Errand.Chosen >= 0 && IsAtHand(m_Errand.Chosen))
		RT_FleetSelect = Find(kRowList + Numbered(m_Errand.Chosen));
	for(int fleet = 0; fleet < kRows; fleet++) {
		// The choice is made before the row is drawn, so the row gets its chosen colours in this
		// same pass. With fleet 0 taken and fleet 1 in overhaul, a free fleet 2 is chosen; under
		// way it would be fleet 0, if at hand.
		if(!RT_FleetSelect && IsAtHand(fleet) && (isUnderWay || !IsTaken(fleet)))
			RT_FleetSelect = Find(kRowList + Numbered(fleet));
		ShowRow(fleet);
	}
	if(!RT_FleetSelect)
		return false;
	SelectFleetInfomationRefresh(ChosenFleet());
	return true;
}

void FleetPicker::SelectFleetClick(Obj Target)
{
	const int fleet = NumberOf(Target);
	if(IsTaken(fleet) && !isUnderWay)
		return Toast("UI_Menu_Fleet_Warning_03");
	if(!IsAtHand(fleet) || Target == RT_FleetSelect)
		return;
	PlaySound();
	// The old row must be repainted while the field still points to it.
	ClearChoice();
	RT_FleetSelect = Target;
	ShowRow(fleet);
	SelectFleetInfomationRefresh(fleet);
}

int FleetPicker::ChosenFleet() const { return RT_FleetSelect ? NumberOf(RT_FleetSelect) : -1; }

void FleetPicker::ClearChoice()
{
	// The field is emptied first, or ShowRow would paint the row as chosen again.
	if(const Obj row = std::exchange(RT_FleetSelect, nullptr))
		ShowRow(NumberOf(row));
}

bool FleetPicker::IsTaken(int fleet) const { return std::ranges::count(m_Errand.Taken, fleet) > 0; }

bool FleetPicker::IsAtHand(int fleet) const
{
	if(!IsOwned(fleet))
		return false;
	if(m_Errand.AsSnapshot)
		return !Player().FleetDataList[size_t(fleet)]->EmptyCheck();
	return !isOverhaulFleet(fleet) && !isEscortFleet(fleet);
}

// The first match wins. Apart from snapshots, IsAtHand refuses an owned fleet only for overhaul or
// escort, so the last text stands for escort. A hindrance does not always bar the choice: under
// way a taken fleet keeps its label and can be chosen.
const char *FleetPicker::Hindrance(int fleet) const
{
	if(!IsOwned(fleet))
		return "Text_Locked";
	if(!IsAtHand(fleet))
		return m_Errand.AsSnapshot      ? "UI_Menu_PvP_EmptyFleet"
		       : isOverhaulFleet(fleet) ? "UI_Menu_Shipyard_03_Overhaul"
		                                : "Text_Suppling";
	return IsTaken(fleet) ? "Text_Selected" : nullptr;
}

void FleetPicker::ShowRow(int fleet) const
{
	const Obj row = Find(kRowList + Numbered(fleet));
	const char *hindrance = Hindrance(fleet);
	const bool isChosen = row == RT_FleetSelect;
	const Color ink = isChosen ? Black : White;
	// Being chosen outranks a hindrance, so a taken fleet that is being looked at has a white
	// plate as well.
	SetColor(row, "", isChosen ? White : hindrance ? Gray.WithAlpha(0.25f) : Black);
	SetColor(row, "Image_Fleet", ink);
	SetColor(row, "Image_Fleet/Text", isChosen ? White : Black);
	SetColor(row, "Image_Icon", ink);
	Show(row, "Image_Icon", !hindrance);
	Show(row, "Text_Value", !hindrance);
	Show(row, "Text_State", hindrance != nullptr);
	// The score is asked for only without a hindrance, so the number of a row beyond the owned
	// fleets never gets that far.
	if(hindrance)
		SetText(row, "Text_State", LocalizationText(hindrance), ink.WithAlpha(0.7f));
	else
		SetText(row, "Text_Value", Format(FleetTotalBattleScore(fleet), "n0"), ink);
}

// --- The chosen fleet

// Supplies arrive while the player chooses.
void FleetPicker::OnStep()
{
	const int supplies = ResourceCount(kSupplies);
	// The exchange stands first so that the new count is stored even while no fleet is chosen. A
	// rise from 400 to 450 calls ShowTerms once, and an unchanged count does not.
	if(std::exchange(m_SuppliesSeen, supplies) != supplies && RT_FleetSelect)
		ShowTerms(ChosenFleet());
}

void FleetPicker::ShowTerms(int fleet) const
{
	const Obj panel = Find("Image_Popup");
	// Terms comes first because it also fills the parts at the foot; after the && it would be
	// skipped for an empty fleet. An errand must bring one, since calling an empty std::function
	// throws.
	ShowFaces(panel, m_Errand.Terms(panel, fleet) && !isEmptyFleet(FleetAt(fleet)));
}

void FleetPicker::SelectFleetInfomationRefresh(int FleetNum)
{
	const FleetData &fleet = FleetAt(FleetNum);
	const Obj panel = Find("Image_Popup"), formation = Find(kDetails)->Find("Group_Formation");
	ShowCommander(Find(kDetails)->Find("Group_Commander"), fleet);
	ShowConsumables(FleetNum);
	ShowShips(FleetNum);
	ShowFleetSynergies(Find(kDetails)->Find("Group_Synergy"), FleetNum);

	// An entry of exactly one character does not count as a ship, so five entries with two of that
	// kind give 3.
	const auto ships = std::ranges::count_if(fleet.ShipList, [](const std::string &slot) { return slot.size() != 1; });
	SetText(formation, "Text_Title", LocalizationText("UI_Menu_Fleet_Formation", ships, FleetData::kSlots));
	SetText(formation, "Image_Range/Text_Value", Format(FleetTotalOperationRadius(FleetNum)));
	ShowFormation(formation->Find("Group_Grid"), fleet);

	const std::string score = Format(FleetTotalBattleScore(FleetNum), "n0");
	SetText(panel, "Image_Active/Text_Value", score);
	SetText(panel, "Image_Inactive/Text_Value", score);
	ShowTerms(FleetNum);
}

// The first one's description is shown at once.
void FleetPicker::ShowConsumables(int fleet)
{
	const Obj group = Find(kDetails)->Find("Group_Consumable");
	// Without this reset the card chosen for the previous fleet would stay, and the first
	// consumable of this one would not be described.
	Choose(RT_FleetConsumableSelect, nullptr);
	for(int place = 0; const std::string &index : FleetAt(fleet).ConsumableList) {
		const Obj slot = group->Find(Numbered(place++)), card = slot->Find("Group_Consumable");
		const Ref<ConsumableStatus> &consumable = FindIndex(Tables().ConsumableStatusList, index);
		card->SetActive(consumable != nullptr);
		Show(slot, "Group_Empty", !consumable);
		if(!consumable)
			continue;
		const int count = ResourceCount(index);
		SetPicture(card, "Image_Icon", "ui_material", consumable->ResourceIndex);
		SetText(card, "Image_Count/Text", isUnderWay ? Manager_Playfab::NumberChange(count) : Format(count, "n0"));
		// The tap holds its own copy of the index, because it runs long after the loop's reference
		// has gone.
		OnTap(card, "", {this, [this, card, index] {
			                 PlaySound();
			                 SelectFleetConsumableSimpleInfo(card, index);
		                 }});
		if(!RT_FleetConsumableSelect)
			SelectFleetConsumableSimpleInfo(card, index);
	}
	SetText(group, "Text_Empty", RT_FleetConsumableSelect ? "" : LocalizationText("UI_Menu_Departure_NoConsumable"));
	Show(group, "Text_Description", bool(RT_FleetConsumableSelect));
}

void FleetPicker::SelectFleetConsumableSimpleInfo(Obj Target, const std::string &Index)
{
	if(!Choose(RT_FleetConsumableSelect, Target))
		return;
	// The record is dereferenced without a test, so Index must be in the table. ShowConsumables
	// passes on only what it has found there.
	const ConsumableStatus &consumable = *FindIndex(Tables().ConsumableStatusList, Index);
	SetText(Find(kDetails), "Group_Consumable/Text_Description", ConsumableEffect(consumable, LevelOfConsumable(Index)));
}

void FleetPicker::ShowShips(int fleet) const
{
	const Obj cards = Find(kDetails)->Find("Scroll View/Content");
	for(int place = 0; const std::string &id : FleetAt(fleet).ShipList) {
		// Place 0 is the carrier's and uses another frame. It is compared here, before the next
		// line counts on.
		const bool isCarrier = place == 0;
		const Obj slot = cards->Find(Numbered(place++)), card = slot->Find("Group_Ship");
		const Ref<O_CalculateShip> ship = CalculationOf(id);
		card->SetActive(ship != nullptr);
		Show(slot, "Group_Empty", !ship);
		if(!ship)
			continue;
		if(isCarrier)
			CarrierFrameSetting(card->Find("CarrierSlot"), *ship, *ship->m_PossessionShip, false);
		else
			ShipFrameSetting(card->Find("ShipSlot"), *ship, *ship->m_PossessionShip, false);
		// The hull's full value stands on both sides of the text, so these cards do not tell of
		// damage.
		const int durability = ship->m_ShipSpecStatus->Hull.Survivability;
		SetText(card, "Text_Health", OutOf(durability, durability));
	}
}
