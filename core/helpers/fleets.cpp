// Rules that several screens share about the player's fleets. A slot is empty when it holds
// a single sign, the "0".

#include <charconv>
#include <cmath>

#include "core/helpers/static_function.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"

namespace Orvendale {
namespace {

// Adds up a fleet's levels, operation radius and sortie cost, and answers whether it is empty, in
// overhaul, on escort or able to cover a route. The sums go through ShipsOf, which turns slot
// entries into ship records, so empty slots and ids without a record add nothing. PerkValue feeds
// war efforts into radius and cost. Nothing is kept between calls.
constexpr int kSupplyBoost = 10; // the number of the boost event that changes what a sortie costs
constexpr double kBoostSeconds = 259200;
constexpr int kBaseRadius = 2;

bool IsEmptySlot(const std::string &slot) { return slot.size() <= 1; }

// Null for a number outside the list, negative ones included, so callers must test the result.
const FleetData *FleetAt(int fleet)
{
	const Records<FleetData> &fleets = Player().FleetDataList;
	return fleet >= 0 && fleet < int(fleets.size()) ? fleets[size_t(fleet)].get() : nullptr;
}

// The fleet's ships in the order of their slots; slot 0 is the carrier's.
std::vector<const PossessionShip *> ShipsOf(int fleet)
{
	std::vector<const PossessionShip *> ships;
	const FleetData *data = FleetAt(fleet);
	for(size_t slot = 0; data && slot < data->ShipList.size(); ++slot) {
		if(IsEmptySlot(data->ShipList[slot]))
			continue;
		// Slot 0 is looked up only among the carriers, later slots only among the ships; an id
		// found in neither place is dropped.
		for(const Ref<PossessionShip> &ship : slot == 0 ? Player().CarrierList : Player().ShipList)
			if(ship->InstanceId == data->ShipList[slot]) {
				ships.push_back(ship.get());
				break;
			}
	}
	return ships;
}

// What a war effort is worth; 0 while the player does not have it.
float PerkValue(std::string_view index)
{
	const std::vector<std::string> &owned = Player().BuildingData.NavalCommandData.WarEffortList;
	if(std::find(owned.begin(), owned.end(), index) == owned.end())
		return 0;
	for(const Ref<WarEffortStatus> &perk : Tables().WarEffortStatusList)
		if(perk->Index == index)
			return perk->Value;
	return 0;
}

// Prices start at grade 1, so grade 3 reads entry 2. An unknown category or a grade outside the
// list costs 0.
int SortiePrice(const PossessionShip &ship)
{
	for(const Ref<ValueContainer> &price : Tables().ShipTable.BattlePrice)
		if(price->Type == ship.Category)
			return ship.Grade >= 1 && ship.Grade <= int(price->Price.size()) ? price->Price[size_t(ship.Grade - 1)] : 0;
	return 0;
}

} // namespace

int StaticFunction::FleetTotalLevel(int Fleet)
{
	int level = 0;
	for(const PossessionShip *ship : ShipsOf(Fleet))
		level += ship->Level;
	return level;
}

int StaticFunction::FleetTotalOperationRadius(int Fleet)
{
	const std::vector<int> &radii = Tables().ShipTable.OperationRadius;
	int sum = 0, count = 0;
	for(const PossessionShip *ship : ShipsOf(Fleet)) {
		// The table's order is CV, BB, CL, then all the rest. A missing entry counts as 0, but its
		// ship still enters the average.
		size_t kind = ship->Category == "CV" ? 0 : ship->Category == "BB" ? 1 : ship->Category == "CL" ? 2 : 3;
		sum += kind < radii.size() ? radii[kind] : 0;
		++count;
	}
	int bonus = int(PerkValue("WarEffort_104"));
	// Without ships the sum is 0, which avoids dividing by a count of 0. Radii 3 and 4 average
	// 3.5, round to 4 and give 6 before the bonus.
	return (sum ? int(std::round(double(sum) / count)) : 0) + bonus + kBaseRadius;
}

int StaticFunction::FleetTotalMaterial(int Fleet, DateTime utcNow)
{
	float perk = PerkValue("WarEffort_103") * 0.01f, total = 0;
	for(const PossessionShip *ship : ShipsOf(Fleet))
		total += float(SortiePrice(*ship)) * (1 + perk);

	const ServerRefreshData &server = Tables().ServerRefreshData;
	// The boost runs for three days, both ends excluded, and works on the total after the perk,
	// before the rounding.
	double running = utcNow.SecondsSince(server.EventBuffLastTime);
	if(server.EventBuffNum == kSupplyBoost && running > 0 && running < kBoostSeconds)
		for(const Ref<EventStatus_Boost> &boost : Tables().Event.BoostEventStatusList)
			if(boost->Number == server.EventBuffNum) {
				total = float(CalculateValue(boost->Calculate, total, boost->Value));
				break;
			}
	return int(std::round(total));
}

bool StaticFunction::isEmptyFleet(const FleetData &fleetData)
{
	return std::all_of(fleetData.ShipList.begin(), fleetData.ShipList.end(), IsEmptySlot);
}

bool StaticFunction::isOverhaulFleet(int Fleet)
{
	const FleetData *fleet = FleetAt(Fleet);
	if(!fleet)
		return false;
	// Without the empty-slot test, a dock holding "0" would match an empty slot of the fleet.
	for(const Ref<DockyardSlotData> &dock : Player().BuildingData.DockyardData.SlotDataList)
		if(dock && dock->Type == "Overhaul" && !IsEmptySlot(dock->Index) &&
		   std::find(fleet->ShipList.begin(), fleet->ShipList.end(), dock->Index) != fleet->ShipList.end())
			return true;
	return false;
}

bool StaticFunction::isEscortFleet(int Fleet)
{
	const Records<EscortData> &escorts = Player().BuildingData.PortData.EscortList;
	return std::any_of(escorts.begin(), escorts.end(),
	                   [Fleet](const Ref<EscortData> &escort) { return escort && escort->Fleet == Fleet; });
}

bool StaticFunction::isRouteRange(std::string_view Route, int OR)
{
	while(!Route.empty()) {
		size_t end = std::min(Route.find('+'), Route.size());
		std::string_view leg = Route.substr(0, end);
		leg.remove_prefix(std::min(leg.find_first_not_of(' '), leg.size()));
		int length = 0;
		// from_chars skips no spaces, hence the trim above. A leg without a number stays at 0;
		// with OR 4, "3+5" fails at 5.
		std::from_chars(leg.data(), leg.data() + leg.size(), length);
		if(length > OR)
			return false;
		Route.remove_prefix(std::min(end + 1, Route.size()));
	}
	return true;
}

} // namespace Orvendale
