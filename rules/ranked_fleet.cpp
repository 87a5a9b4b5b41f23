// Fleets as they fight ranked and fortress battles: the picture of one of the player's, and the
// computer's, made from that or from a list of ship types.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "engine/data/copy.h"
#include "rules/fleet.h"
#include "rules/formation.h"
#include "specs/calculate_ship.h"

namespace {

// Where the computer puts its ships: each on a row of its own, from one of the first four on.
constexpr int kBotColumns = 6, kBotFirstRows = 4;
constexpr int kBotLevelsBelow = 5, kBotLevelsAbove = 4;

// Keeps the order of the ids but skips those not owned, so a position in the result need not match
// one in the list.
template<class T>
Records<T> FindAll(const Records<T> &owned, const std::vector<std::string> &ids)
{
	Records<T> found;
	for(const std::string &id : ids)
		if(const Ref<T> &item = FindInstance(owned, id))
			found.push_back(item);
	return found;
}

// Aircraft of her own nation, one type for each squadron that she can direct.
void DrawAircraft(PossessionShip &carrier)
{
	// Without a spec no type is collected, and the empty list keeps the loop below from reading
	// the spec. Types are drawn with repetition, so a squadron can appear twice.
	const auto &spec = FindIndex(Tables().ShipSpecStatusList, carrier.Index);
	std::vector<std::string> types;
	for(const auto &aircraft : Tables().AircraftSpecStatusList)
		if(spec && aircraft->Dictionary && aircraft->Country == spec->Country)
			types.push_back(aircraft->Index);
	carrier.EquipList.clear();
	for(int slot = 0; !types.empty() && slot < spec->FlightDeck.AirControlCapacity; slot++)
		carrier.EquipList.push_back(types[size_t(random::Range(0, int(types.size())))]);
}

// The hulls that a computer fleet can still take, by class. None is used twice.
class HullPools {
public:
	HullPools()
	{
		// Only hulls marked for the dictionary and of the four classes below go in.
		for(const auto &spec : Tables().ShipSpecStatusList)
			if(const auto pool = m_Pools.find(spec->Category); pool != m_Pools.end() && spec->Dictionary)
				pool->second.push_back(spec->Index);
	}

	// A ship for whose class there is none stays what she is.
	void Exchange(PossessionShip &ship)
	{
		const auto pool = m_Pools.find(ship.Category);
		if(pool == m_Pools.end() || pool->second.empty())
			return;
		// The name is copied out before the erase, which makes the iterator invalid.
		const auto drawn = pool->second.begin() + random::Range(0, int(pool->second.size()));
		ship.Index = *drawn;
		pool->second.erase(drawn);
	}

private:
	std::map<std::string, std::vector<std::string>> m_Pools{{"CV", {}}, {"BB", {}}, {"CA", {}}, {"DD", {}}};
};

// The computer has no commander, no perks and no consumables.
void DropAdvantages(PvpFleetInfo &fleet)
{
	fleet.WarEffortList.clear();
	fleet.ConsumableList.clear();
	fleet.ConsumableLevel.clear();
	fleet.CommanderData = {};
}

} // namespace

PvpShipInfo::PvpShipInfo(const Ref<PossessionShip> &ship) : ShipData(ship)
{
	if(!ship)
		return;
	// Ship, crew and parts are still the player's own objects here; only the modernizations are
	// copied. Whoever wants to change the picture has to deep-copy it first, as the card's
	// SetFleet does.
	CrewData = FindAll(Player().CrewList, ship->CrewList);
	// A carrier's EquipList names aircraft types, not parts the player owns, so there is nothing
	// to look up.
	if(ship->Category == "CV")
		return;
	PartsData = FindAll(Player().PartList, ship->EquipList);
	ModernizationData = DeepCopy(FindAll(Player().ModernizationList, ship->ModernizationList));
}

PvpFleetInfo::PvpFleetInfo(int fleetNum)
{
	const PlayerRecords &player = Player();
	// A number without a fleet leaves everything at its defaults, which is how a card gets an
	// empty fleet.
	if(fleetNum < 0 || fleetNum >= int(player.FleetDataList.size()) || !player.FleetDataList[size_t(fleetNum)])
		return;
	FleetNum = fleetNum;
	BattleScore = StaticFunction::FleetTotalBattleScore(fleetNum);
	WarEffortList = player.BuildingData.NavalCommandData.WarEffortList;
	FleetData = *player.FleetDataList[size_t(fleetNum)];
	// Both lists grow together, so a level stands at the same position as its consumable. One
	// missing from the table is left out of both, and one without a stored level counts as level
	// 1.
	for(const std::string &consumable : FleetData.ConsumableList)
		if(FindIndex(Tables().ConsumableStatusList, consumable)) {
			ConsumableList.push_back(consumable);
			ConsumableLevel.push_back(player.BuildingData.LabData.ConsumableLevel.Get(consumable, 1));
		}
	if(const auto &commander = FindIndex(player.CommanderDataList, FleetData.Commander))
		CommanderData = *commander;
	for(const Ref<PossessionShip> &ship : ShipsOf(FleetData))
		ShipInfo.push_back(std::make_shared<PvpShipInfo>(ship));
}

Ref<PossessionShip> PvpFleetInfo::GetShip(int slot) const
{
	if(slot < 0 || slot >= int(ShipInfo.size()) || !ShipInfo[size_t(slot)])
		return nullptr;
	const Ref<PossessionShip> &ship = ShipInfo[size_t(slot)]->ShipData;
	// A ship without a class counts as an empty slot. The loops over ShipInfo go through here, so
	// they agree on which slots are filled.
	return ship && !ship->Category.empty() ? ship : nullptr;
}

int PvpFleetInfo::GetFleetCategoryCount(MainCategory category) const
{
	int count = 0;
	for(int slot = 0; slot < int(ShipInfo.size()); slot++)
		if(const auto ship = GetShip(slot))
			count += ship->Category == EnumName(category);
	return count;
}

// The rounded average of the ships, the carrier included. Levels of 0 are left out: 30, 0 and 40
// give 35. An empty fleet gives 0 without a division.
int PvpFleetInfo::GetFleetStandardLevel() const
{
	int sum = 0, count = 0;
	for(int slot = 0; slot < int(ShipInfo.size()); slot++)
		if(const auto ship = GetShip(slot); ship && ship->Level != 0) {
			sum += ship->Level;
			count++;
		}
	return sum < 1 ? sum : RoundToInt(float(sum) / float(count));
}

int PvpFleetInfo::SetOpponentBattleScore() const
{
	int sum = 0;
	for(int slot = 0; slot < int(ShipInfo.size()); slot++)
		if(GetShip(slot)) {
			O_CalculateShip ship;
			ship.SetGameData(*this, slot, {}, {}, 1);
			sum += ship.GetShipBattleScore();
		}
	return sum;
}

// Changes the ships in place, so the fleet must already be a deep copy. The slots and classes of
// the original fleet stay; hulls, levels and positions are new.
void PvpFleetInfo::SetFleet_Bot(bool placement, int standardLevel)
{
	DropAdvantages(*this);
	HullPools hulls;
	const int firstRow = random::Range(0, kBotFirstRows);
	for(size_t slot = 0; slot < ShipInfo.size(); slot++) {
		const Ref<PossessionShip> ship = GetShip(int(slot));
		if(!ship) {
			ShipInfo[slot] = nullptr;
			continue;
		}
		ship->EquipCamouflage = "Default";
		ship->EquipSignal.clear();
		ship->EquipFlag.clear();
		FleetData.ShipPosition_X.at(slot) = random::Range(0, kBotColumns);
		// Rows wrap round at the end of the grid: with first row 3 and 7 positions, slot 3 stands
		// on row 6 and slot 4 on row 0.
		FleetData.ShipPosition_Y.at(slot) = (firstRow + int(slot)) % int(FleetData.ShipPosition_Y.size());
		// The upper bound of Range is not included, so the spread runs from 5 below to 4 above.
		ship->Level = standardLevel + (placement ? 0 : random::Range(-kBotLevelsBelow, kBotLevelsAbove + 1));
		// The hull must be exchanged before the aircraft are drawn, because their nation is that
		// of the new hull.
		hulls.Exchange(*ship);
		if(ship->Category == "CV")
			DrawAircraft(*ship);
	}
	// Comes last, since the score is worked out from the ships as they now are.
	BattleScore = SetOpponentBattleScore();
}

// Builds the fleet from nothing but the type names: each ship uses its type as its id too and has
// exactly the given level.
void PvpFleetInfo::SetFleet_Bot(int standardLevel, const std::vector<std::string> &fleetList)
{
	DropAdvantages(*this);
	ShipInfo.clear();
	FleetData = {};
	FleetData.ShipList = fleetList;
	const int firstRow = random::Range(0, kBotFirstRows);
	for(const std::string &index : fleetList) {
		const auto ship = std::make_shared<PossessionShip>(index, index, standardLevel);
		FleetData.ShipPosition_X.push_back(random::Range(0, kBotColumns));
		// ShipInfo doesn't hold this ship yet, so its size is her slot. Adding her first would
		// shift every row by one.
		FleetData.ShipPosition_Y.push_back((firstRow + int(ShipInfo.size())) % kGridRows);
		// The entry shares the ship, so aircraft drawn afterwards show up in it too.
		ShipInfo.push_back(std::make_shared<PvpShipInfo>(ship));
		if(ship->Category == "CV")
			DrawAircraft(*ship);
	}
	BattleScore = SetOpponentBattleScore();
}
