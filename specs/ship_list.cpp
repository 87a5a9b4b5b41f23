#include "specs/ship_list.h"

#include <climits>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "specs/calculate_ship.h"

namespace {

// The name of the model that the ship wears its paint on.
std::string ModelOf(const O_CalculateShip &ship)
{
	const std::string &paint = ship.m_PossessionShip->EquipCamouflage;
	const auto &row = FindIndex(Tables().CamouflageStatusList, paint);
	return paint == "Default" || !row ? ship.m_ShipSpecStatus->ObjectResourceIndex : row->ShipResourceIndex;
}

} // namespace

void CalculateShips()
{
	PlayerRecords &player = Player();
	player.CalculateShipList.clear();
	player.HighScore = INT_MIN;
	const O_CalculateShip *best = nullptr;
	for(const auto *list : {&player.ShipList, &player.CarrierList})
		for(const auto &ship : *list) {
			if(!FindIndex(Tables().ShipSpecStatusList, ship->Index)) {
				Log("Ship " + ship->InstanceId + " is of the unknown type " + ship->Index);
				continue;
			}
			auto calculated = std::make_shared<O_CalculateShip>();
			calculated->SetData(ship);
			player.CalculateShipList.push_back(calculated);
			if(calculated->m_BattleScore > player.HighScore) {
				player.HighScore = calculated->m_BattleScore;
				best = calculated.get();
			}
		}
	if(best) {
		player.HighScoreShip = best->m_PossessionShip->InstanceId;
		player.HighScoreShipCamouflage = ModelOf(*best);
	}
}

void RenameUnits()
{
	auto rename = [](auto &units) {
		for(const auto &unit : units) {
			unit->Name = LocalizingText(unit->NameIndex);
			unit->Description = LocalizingText(unit->DescriptionIndex);
		}
	};
	rename(Tables().ShipSpecStatusList);
	rename(Tables().AircraftSpecStatusList);
	CalculateShips();
}
