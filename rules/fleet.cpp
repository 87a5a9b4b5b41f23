/*
 * Answers questions about fleets from the records in force and changes none of them. The totals
 * walk a fleet's slots, look up the ships or their calculated values and add up; war effort perks
 * and a running boost are worked in where they apply. The predicates tell whether a fleet is
 * empty, under overhaul or on escort, and whether a route is within reach. The fleet number given
 * to a total must exist.
 */
#include "rules/fleet.h"

#include <charconv>

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/events.h"
#include "rules/items.h"
#include "rules/war_effort.h"
#include "specs/calculate_ship.h"
#include "specs/values.h"

namespace {

constexpr int kBaseRadius = 2;
constexpr int kSupplyBoost = 10; // number of the boost event that changes what a sortie costs

// Goes by length alone: "0" is empty, as is any other id of one character.
bool IsEmptySlot(const std::string &slot) { return slot.size() == 1; }

// `at` throws for a position outside the list, negative ones included.
const FleetData &FleetAt(int fleet) { return *Player().FleetDataList.at(size_t(fleet)); }

// Calls `use` with each ship of the fleet that the player owns. The first slot is the carriers'.
template<class F>
void ForEachShip(int fleet, F &&use)
{
	const std::vector<std::string> &slots = FleetAt(fleet).ShipList;
	for(size_t i = 0; i < slots.size(); i++)
		if(!IsEmptySlot(slots[i]))
			if(const auto &ship = FindInstance(i == 0 ? Player().CarrierList : Player().ShipList, slots[i]))
				use(*ship);
}

// The class's place in tables that list carriers, battleships, cruisers and all others.
int ClassPlace(const std::string &category) { return category == "CV" ? 0 : category == "BB" ? 1 : category == "CL" ? 2 : 3; }

} // namespace

Records<PossessionShip> ShipsOf(const FleetData &fleet)
{
	Records<PossessionShip> ships;
	// Each slot adds an entry, null or not, so positions in the result match those in the fleet.
	for(const std::string &id : fleet.ShipList) {
		const Ref<PossessionShip> &ship = FindShip(id);
		ships.push_back(ship && FindIndex(Tables().ShipSpecStatusList, ship->Index) ? ship : nullptr);
	}
	return ships;
}

int StaticFunction::FleetTotalLevel(int Fleet)
{
	int sum = 0;
	ForEachShip(Fleet, [&](const PossessionShip &ship) { sum += ship.Level; });
	return sum;
}

int StaticFunction::FleetTotalOperationRadius(int Fleet)
{
	int sum = 0, count = 0;
	ForEachShip(Fleet, [&](const PossessionShip &ship) {
		sum += Nearest(Tables().ShipTable.OperationRadius, ClassPlace(ship.Category));
		count++;
	});
	// The test for zero also keeps a fleet without ships from dividing by zero. Radii of 4, 5 and
	// 5 average 4.67, which rounds to 5; the base of 2 makes it 7 before the perk.
	int average = sum == 0 ? 0 : int(std::round(double(sum) / count));
	return average + int(WarEffortValue(kForwardBase)) + kBaseRadius;
}

int StaticFunction::FleetTotalBattleScore(int Fleet)
{
	int sum = 0;
	for(const std::string &slot : FleetAt(Fleet).ShipList) {
		if(IsEmptySlot(slot))
			continue;
		const O_CalculateShip *found = nullptr;
		for(const auto &calculated : Player().CalculateShipList) {
			if(calculated->m_PossessionShip->InstanceId == slot) {
				found = calculated.get();
				break;
			}
			// The first match by type is only kept in reserve. The search goes on, because a later
			// entry with the very id takes precedence.
			if(!found && calculated->m_PossessionShip->Index == slot)
				found = calculated.get(); // carriers may stand in their slot by type
		}
		sum += found ? found->m_BattleScore : 0;
	}
	return sum;
}

int StaticFunction::FleetTotalMaterial(int Fleet, DateTime utcNow)
{
	float perk = WarEffortValue(kEconomicalSteaming) * 0.01f;
	float total = 0;
	ForEachShip(Fleet, [&](const PossessionShip &ship) {
		for(const auto &row : Tables().ShipTable.BattlePrice)
			if(row->Type == ship.Category) {
				// The perk is a percentage added to the price: at -10, a price of 50 would become
				// 45. Ships whose category has no row add nothing.
				total += float(Nearest(row->Price, ship.Grade - 1)) * (1 + perk);
				break;
			}
	});
	// The boost works on the sum rather than on each ship, and rounding waits until after it, so
	// fractions aren't lost ship by ship.
	if(const EventStatus_Boost *boost = RunningBoost(kSupplyBoost, utcNow))
		total = float(CalculateValue(boost->Calculate, total, boost->Value));
	return int(std::round(total));
}

bool StaticFunction::isEmptyFleet(const FleetData &fleetData)
{
	return std::all_of(fleetData.ShipList.begin(), fleetData.ShipList.end(), IsEmptySlot);
}

bool StaticFunction::AllFleetEmpty()
{
	const auto &fleets = Player().FleetDataList;
	// A missing fleet record counts as empty.
	return std::all_of(fleets.begin(), fleets.end(), [](const Ref<FleetData> &fleet) { return !fleet || isEmptyFleet(*fleet); });
}

bool StaticFunction::isOverhaulFleet(int Fleet)
{
	for(const std::string &slot : FleetAt(Fleet).ShipList)
		for(const auto &dock : Player().BuildingData.DockyardData.SlotDataList)
			if(!IsEmptySlot(slot) && dock && dock->Type == "Overhaul" && dock->Index == slot)
				return true;
	return false;
}

bool StaticFunction::isEscortFleet(int Fleet)
{
	const auto &escorts = Player().BuildingData.PortData.EscortList;
	// Escorts name fleets from 0, whereas a ship's own `Fleet` counts from 1, so callers that hold
	// a ship subtract 1.
	return std::any_of(escorts.begin(), escorts.end(), [&](const Ref<EscortData> &escort) { return escort->Fleet == Fleet; });
}

bool StaticFunction::isRouteRange(std::string_view Route, int OR)
{
	// Takes one leg per round. With "3 + 5 + 4" and a radius of 4, the 3 passes and the 5 ends it
	// with false. A leg without a number stays 0 and passes, as does an empty route.
	while(!Route.empty()) {
		size_t end = std::min(Route.find('+'), Route.size());
		size_t start = std::min(Route.find_first_not_of(' '), end);
		int leg = 0;
		std::from_chars(Route.data() + start, Route.data() + end, leg);
		if(leg > OR)
			return false;
		// The last leg has no plus behind it; the minimum keeps the cut within the text.
		Route.remove_prefix(std::min(end + 1, Route.size()));
	}
	return true;
}

bool StaticFunction::isEmptyTrain(const TrainData *trainData) { return !trainData || trainData->Type.empty(); }
bool StaticFunction::isEmptyDrydock(const DockyardSlotData *dockyardSlotData)
{
	return !dockyardSlotData || dockyardSlotData->Type.empty();
}
