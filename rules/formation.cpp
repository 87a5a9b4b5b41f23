/*
 * Changes who sails in a fleet and where, and first works out line-ups for a new choice of ships.
 * `Formation_ShipPositionSet` only proposes places; `ChangeFleetShips` checks a line-up with
 * `IsSound` before it writes. Membership is stored twice, in the fleet and in the ship or
 * commander, so each change updates both sides, including the fleet that someone is taken from.
 * Fleet positions count from 0, but the number in a ship's or commander's record counts from 1,
 * with 0 for none.
 */
#include "rules/formation.h"

#include "core/records/empty_slot.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/records/lookup.h"
#include "rules/fleet.h"
#include "rules/items.h"

using StaticFunction::isEscortFleet;

namespace {

// Both coordinates of a slot without a ship hold this, and `IsSound` insists on it.
constexpr int kNowhere = -1;

FleetData *FleetAt(int fleet)
{
	const Records<FleetData> &fleets = Player().FleetDataList;
	// Null for a position out of range lets callers pass a record's number less 1 without a test:
	// 0 becomes -1 and finds nothing.
	return fleet >= 0 && fleet < int(fleets.size()) ? fleets[size_t(fleet)].get() : nullptr;
}

// `number` counts from 1, as in a ship's or a commander's record.
bool IsAwayOnEscort(int number) { return number > 0 && isEscortFleet(number - 1); }

void PlaceAnywhere(FleetLineup &lineup, int slot)
{
	// Tries the highest column first in each row. If no cell fits, the slot keeps its -1 and
	// `IsSound` will refuse the line-up.
	for(int y = 0; y < kGridRows; y++)
		for(int x = kGridColumns - 1; x >= 0; x--)
			if(lineup.Fits(slot, x, y))
				return lineup.Place(slot, x, y);
}

bool IsSound(const FleetLineup &lineup, int number)
{
	constexpr size_t kSlots = FleetData::kSlots;
	if(lineup.ShipList.size() != kSlots || lineup.ShipPosition_X.size() != kSlots || lineup.ShipPosition_Y.size() != kSlots)
		return false;
	std::vector<std::string> kinds;
	for(size_t slot = 0; slot < kSlots; slot++) {
		const std::string &id = lineup.ShipList[slot];
		const int x = lineup.ShipPosition_X[slot], y = lineup.ShipPosition_Y[slot];
		if(id == kEmptySlot) {
			if(x != kNowhere || y != kNowhere)
				return false;
			continue;
		}
		const Ref<PossessionShip> &ship = FindInstance(slot == 0 ? Player().CarrierList : Player().ShipList, id);
		// Comparing by type also catches the same ship entered twice.
		if(!ship || std::ranges::count(kinds, ship->Index) || !lineup.Fits(int(slot), x, y))
			return false;
		// These bars apply to newcomers only. A ship who is in this fleet already may stay though
		// it is on escort or she is under analysis.
		if(ship->Fleet != number && (IsAwayOnEscort(ship->Fleet) || id == Player().BuildingData.LabData.AnalysisShipID))
			return false;
		kinds.push_back(ship->Index);
	}
	return true;
}

} // namespace

int FleetLineup::Length(int slot) const
{
	const Ref<PossessionShip> &ship = FindShip(ShipList[size_t(slot)]);
	const std::string category = ship ? ship->Category : "";
	// Any other category, and an id that finds no ship, takes 3 cells.
	return category == "CV" ? 5 : category == "BB" ? 4 : category == "DD" ? 2 : 3;
}

bool FleetLineup::Fits(int slot, int x, int y) const
{
	const int length = Length(slot);
	// A ship of length 5 covers her bow's column and the four below it, so her bow can't stand
	// lower than column 4.
	if(x < length - 1 || x >= kGridColumns || y < 0 || y >= kGridRows)
		return false;
	for(size_t other = 0; other < ShipList.size(); other++) {
		// A ship not yet placed has row -1, which no valid `y` equals, so she blocks nothing.
		if(int(other) == slot || ShipList[other] == kEmptySlot || ShipPosition_Y[other] != y)
			continue;
		const int bow = ShipPosition_X[other];
		// With `x` at 5 and a length of 3 this ship covers columns 3 to 5. Another of length 2 is
		// clear with her bow at 7, as 7 is not below 5 + 2, but collides at 6, where she would
		// cover 5 and 6.
		if(bow > x - length && bow < x + Length(int(other)))
			return false;
	}
	return true;
}

void FleetLineup::Place(int slot, int x, int y)
{
	ShipPosition_X[size_t(slot)] = x;
	ShipPosition_Y[size_t(slot)] = y;
}

FleetLineup Formation_ShipPositionSet(const FleetData &fleet, const std::vector<std::string> &ships)
{
	FleetLineup lineup{ships, std::vector(ships.size(), kNowhere), std::vector(ships.size(), kNowhere)};
	auto takeOver = [&](size_t slot, size_t former) {
		// An id that was not in the fleet gives a position past the end, and an empty former slot
		// gives -1; neither places the ship.
		if(former < fleet.ShipList.size() && lineup.Fits(int(slot), fleet.ShipPosition_X[former], fleet.ShipPosition_Y[former]))
			lineup.Place(int(slot), fleet.ShipPosition_X[former], fleet.ShipPosition_Y[former]);
	};
	auto forEachUnplaced = [&](auto place) {
		for(size_t slot = 0; slot < ships.size(); slot++)
			if(ships[slot] != kEmptySlot && lineup.ShipPosition_Y[slot] == kNowhere)
				place(slot);
	};
	// Ships who stay go first, so that no newcomer takes their cells. Replacements come next, and
	// the rest fill what is left. Each pass skips those already placed.
	forEachUnplaced([&](size_t slot) {
		takeOver(slot, size_t(std::ranges::find(fleet.ShipList, ships[slot]) - fleet.ShipList.begin()));
	});
	forEachUnplaced([&](size_t slot) { takeOver(slot, slot); });
	forEachUnplaced([&](size_t slot) { PlaceAnywhere(lineup, int(slot)); });
	return lineup;
}

bool ChangeFleetShips(int fleet, const FleetLineup &lineup)
{
	FleetData *record = FleetAt(fleet);
	if(!record || !IsSound(lineup, fleet + 1) || (isEscortFleet(fleet) && lineup.ShipList != record->ShipList))
		return false;

	// One who leaves may have been named flagship of her next fleet already, so only this fleet lets go of her.
	const std::string flagship = record->FlagShipID;
	// Everyone is signed off before the new line-up signs on, so one who stays has no fleet when
	// `LeaveFleet` is called for her.
	for(const std::string &id : record->ShipList)
		if(const Ref<PossessionShip> &ship = FindShip(id))
			ship->Fleet = 0;
	for(const std::string &id : lineup.ShipList)
		if(const Ref<PossessionShip> &ship = FindShip(id)) {
			LeaveFleet(*ship);
			ship->Fleet = fleet + 1;
		}
	record->ShipList = lineup.ShipList;
	record->ShipPosition_X = lineup.ShipPosition_X;
	record->ShipPosition_Y = lineup.ShipPosition_Y;
	// The flagship is taken from the copy made before the changes and kept only if she is still in
	// the list.
	record->FlagShipID = std::ranges::count(lineup.ShipList, flagship) ? flagship : "";
	return true;
}

bool ChangeFlagShip(int fleet, const std::string &shipId)
{
	FleetData *record = FleetAt(fleet);
	if(!record || (!shipId.empty() && !FindShip(shipId)))
		return false;
	record->FlagShipID = shipId;
	return true;
}

bool ChangeConsumables(int fleet, const std::vector<std::string> &consumables)
{
	auto isAllowed = [&](const std::string &index) {
		return index == kEmptySlot ||
		       (FindIndex(Tables().ConsumableStatusList, index) && std::ranges::count(consumables, index) == 1);
	};
	FleetData *record = FleetAt(fleet);
	if(!record || consumables.size() != FleetData::kConsumables || !std::ranges::all_of(consumables, isAllowed) ||
	   (isEscortFleet(fleet) && consumables != record->ConsumableList))
		return false;
	record->ConsumableList = consumables;
	return true;
}

bool ChangeCommander(int fleet, const std::string &index)
{
	FleetData *record = FleetAt(fleet);
	// Naming the present commander again succeeds even on escort, as nothing would change.
	if(record && record->Commander == index)
		return true;
	const Ref<CommanderData> &next = FindIndex(Player().CommanderDataList, index);
	if(!record || isEscortFleet(fleet) || (!index.empty() && (!next || IsAwayOnEscort(next->Fleet))))
		return false;

	// The former commander is released first, then the new one is removed from the fleet he led,
	// so that no two fleets name him.
	if(const Ref<CommanderData> &former = FindIndex(Player().CommanderDataList, record->Commander))
		former->Fleet = 0;
	if(next) {
		if(FleetData *left = FleetAt(next->Fleet - 1))
			left->Commander.clear();
		next->Fleet = fleet + 1;
	}
	record->Commander = index;
	return true;
}
