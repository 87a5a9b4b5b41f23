/*
 * Checks and carries out changes to what ships, the academy and modules hold. Parts, crews and
 * modules share one template, `Fit`, which is told by a `Fitting` where the items and slots are
 * and by a callback what kind an item is. Each item also names its ship, so a change has to keep
 * both sides in step. Aircraft go by type instead and have a path of their own. Everything is
 * checked before the first record is touched, and a ship whose slots or module values changed is
 * recalculated last.
 */
#include "rules/fitting.h"

#include <set>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/fleet.h"
#include "rules/items.h"
#include "specs/aircraft_spec.h"
#include "specs/calculate_ship.h"
#include "specs/equipment_spec.h"
#include "specs/ship_list.h"

namespace {

// A consumed module with an effect of 5 leaves a mod worth 0.5.
constexpr float kModShare = 0.1f;

// One kind of item that sits in slots.
template<class Item>
struct Fitting {
	// The members point at the player's list, the ship's slots and the item's note of its bearer,
	// so one routine serves three kinds of item.
	Records<Item> &Owned;
	SlotList PossessionShip::*Slots;
	std::string Item::*ShipId;
	const char *Empty; // for a slot, and for the ship of an item that is free
};

// `kindOf` names what a ship carries only one of, and is empty for an item that she can't carry.
template<class Item, class KindOf>
bool Fit(const Fitting<Item> &fitting, const Ref<PossessionShip> &ship, const SlotList &slots, int open, KindOf kindOf)
{
	SlotList &present = (*ship).*fitting.Slots;
	if(IsOnEscort(*ship) || slots.size() != present.size())
		return false;
	Records<Item> items;
	std::set<std::string> kinds;
	for(size_t i = 0; i < slots.size(); i++) {
		if(slots[i] == fitting.Empty)
			continue;
		const Ref<Item> &item = FindInstance(fitting.Owned, slots[i]);
		const std::string kind = item ? kindOf(*item) : "";
		// A slot beyond `open` still takes an item if it is filled now. With `open` at 2, a filled
		// third slot may be swapped, but once emptied it stays shut.
		const bool isOpen = int(i) < open || present[i] != fitting.Empty;
		// The insertion fails for a kind that is already aboard. An unknown id has an empty kind
		// and is refused here too.
		if(!isOpen || kind.empty() || !kinds.insert(kind).second)
			return false;
		items.push_back(item);
	}

	const SlotList wanted = slots; // `slots` may be her own list
	// All she carries is released first. An item that stays or only changes its slot is claimed
	// again below, and one that is not in the new list remains free.
	for(const std::string &id : present)
		if(const Ref<Item> &item = FindInstance(fitting.Owned, id))
			(*item).*fitting.ShipId = fitting.Empty;
	// If `slots` is her own list, it is wiped here; from now on only `wanted` holds the request.
	present.assign(present.size(), fitting.Empty);
	for(const Ref<Item> &item : items) {
		TakeOff(*item);
		(*item).*fitting.ShipId = ship->InstanceId;
	}
	present = wanted;
	RecalculateShip(ship);
	return true;
}

bool CanFly(const O_ShipSpecStatus &carrier, const std::string &index)
{
	// The country has to match in either case. Beyond that, the type must be on the carrier's own
	// list or among the player's aircraft.
	const Ref<O_AircraftSpecStatus> &aircraft = FindIndex(Tables().AircraftSpecStatusList, index);
	return aircraft && aircraft->Country == carrier.Country &&
	       (std::ranges::count(carrier.FlightDeck.Aircraft, index) > 0 || FindIndex(Player().AircraftList, index));
}

} // namespace

bool IsOnEscort(const PossessionShip &ship) { return ship.Fleet != 0 && StaticFunction::isEscortFleet(ship.Fleet - 1); }

bool CanCarry(const std::string &shipCategory, const O_PartStatus &part)
{
	// Categories other than these three, such as "CV", may carry any part.
	return shipCategory == "BB" ? part.EquipBB : shipCategory == "CL" ? part.EquipCL : shipCategory != "DD" || part.EquipDD;
}

bool CanCarry(const std::string &shipCategory, const ModernizationStatus &module)
{
	return module.Equip == "All" || module.Equip == shipCategory;
}

bool FitParts(const std::string &shipId, const SlotList &slots)
{
	const Ref<PossessionShip> ship = FindInstance(Player().ShipList, shipId);
	// Dereferences `ship` unchecked, which holds because `Fit` runs it only after the test for a
	// ship below. The kind is the equipment type, so two different parts of one type can't be
	// aboard together.
	auto typeOf = [&](const PossessionPart &part) {
		const Ref<O_PartStatus> &row = FindIndex(Tables().PartStatusList, part.Index);
		return row && CanCarry(ship->Category, *row) ? row->EquipmentType : "";
	};
	return ship && Fit<PossessionPart>({Player().PartList, &PossessionShip::EquipList, &PossessionPart::EquipShipID, "0"}, ship,
	                                   slots, ship->EquipMax, typeOf);
}

// A carrier's empty crew slots are locked.
bool FitCrews(const std::string &shipId, const SlotList &slots)
{
	const Ref<PossessionShip> ship = FindShip(shipId);
	return ship &&
	       Fit<PossessionCrew>({Player().CrewList, &PossessionShip::CrewList, &PossessionCrew::EquipShipID, "0"}, ship, slots,
	                           ship->Category == "CV" ? 0 : ship->CrewMax, [](const PossessionCrew &crew) { return crew.Index; });
}

bool FitModules(const std::string &shipId, const SlotList &slots)
{
	// Here the kind is the module's index, and the ship's `Completeness` is the number of open
	// slots.
	const Ref<PossessionShip> ship = FindInstance(Player().ShipList, shipId);
	auto indexOf = [&](const ModernizationData &module) {
		const Ref<ModernizationStatus> &row = FindIndex(Tables().ModernizationStatusList, module.Index);
		return row && CanCarry(ship->Category, *row) ? module.Index : "";
	};
	if(!ship)
		return false;
	return Fit<ModernizationData>(
	        {Player().ModernizationList, &PossessionShip::ModernizationList, &ModernizationData::EquipShipId, ""}, ship, slots,
	        ship->Completeness, indexOf);
}

// Slots hold types, so nothing is taken from anywhere and one type may fill them all.
bool LoadAircraft(const std::string &carrierId, const SlotList &slots)
{
	const Ref<PossessionShip> carrier = FindInstance(Player().CarrierList, carrierId);
	const Ref<O_CalculateShip> calculated = CalculationOf(carrierId);
	if(!carrier || !calculated || IsOnEscort(*carrier) || slots.size() != carrier->EquipList.size())
		return false;
	const O_ShipSpecStatus &spec = *calculated->m_ShipSpecStatus;
	for(size_t i = 0; i < slots.size(); i++) {
		// Only slots that change are tested. Aircraft already in place may stay even if the
		// carrier could not load them anew, and "0" is accepted in any slot.
		const bool isNew = slots[i] != "0" && slots[i] != carrier->EquipList[i];
		if(isNew && (int(i) >= spec.FlightDeck.AirControlCapacity || !CanFly(spec, slots[i])))
			return false;
	}
	carrier->EquipList = slots;
	RecalculateShip(carrier);
	return true;
}

int TrainingPlaces()
{
	return Nearest(Tables().BuildingStatus.AcademyStatus.TrainingSlot, Player().BuildingData.AcademyData.Level);
}

bool SetTraining(const std::vector<std::string> &crewIds)
{
	auto isOwnedOnce = [&](const std::string &id) {
		return FindInstance(Player().CrewList, id) && std::ranges::count(crewIds, id) == 1;
	};
	// An empty list passes and clears the academy. An id given twice is refused.
	if(int(crewIds.size()) > TrainingPlaces() || !std::ranges::all_of(crewIds, isOwnedOnce))
		return false;
	std::vector<std::string> wanted = crewIds; // which may be the academy's own list
	for(const std::string &id : wanted)
		TakeOff(*FindInstance(Player().CrewList, id));
	// Stored after the loop, as a whole: anyone who trained before and is not named has left.
	Player().BuildingData.AcademyData.TrainingList = std::move(wanted);
	return true;
}

float ModuleEffect(const ModernizationData &module)
{
	const Ref<ModernizationStatus> &row = FindIndex(Tables().ModernizationStatusList, module.Index);
	// Grades count from 1 and the table from 0. A module whose type is unknown has no effect.
	return row ? Nearest(row->Grade, module.Grade - 1) : 0;
}

ModernizationModData *FindMod(const std::string &moduleId, int slot)
{
	const Ref<ModernizationData> &module = FindInstance(Player().ModernizationList, moduleId);
	// A negative slot becomes a huge number in the cast, so it answers null like one past the end.
	return module && size_t(slot) < module->ModList.size() ? module->ModList[size_t(slot)].get() : nullptr;
}

bool ChangeMod(const std::string &moduleId, int slot, const std::string &consumedId)
{
	ModernizationModData *mod = FindMod(moduleId, slot);
	const Ref<ModernizationData> consumed = FindInstance(Player().ModernizationList, consumedId);
	// A module can't be consumed by itself, and a lock on either the mod or the consumed module
	// forbids the change.
	if(!mod || mod->isLock || !consumed || consumed->isLock || consumedId == moduleId)
		return false;
	const Ref<ModernizationStatus> &row = FindIndex(Tables().ModernizationStatusList, consumed->Index);
	if(!row)
		return false;
	*mod = {false, consumed->Grade, row->Category, row->Type, row->ValueType, ModuleEffect(*consumed) * kModShare};
	// The module goes only after its grade and effect have been read into the mod.
	RemoveModule(consumedId);
	// The bearer is looked up afresh, since the removal has changed the list.
	if(const Ref<PossessionShip> &ship = FindShip(FindInstance(Player().ModernizationList, moduleId)->EquipShipId))
		RecalculateShip(ship);
	return true;
}

bool DiscardModule(const std::string &id)
{
	const Ref<ModernizationData> &module = FindInstance(Player().ModernizationList, id);
	if(!module || module->isLock)
		return false;
	RemoveModule(id);
	return true;
}
