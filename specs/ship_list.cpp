#include "specs/ship_list.h"

#include <climits>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "specs/calculate_ship.h"

namespace {

// The strongest ship lies at the quay in the paint that she wears. Carriers don't lie there alone.
void TakeLook(const std::string &instanceId)
{
	PlayerRecords &player = Player();
	for(const auto &ship : player.CalculateShipList) {
		if(player.ShipList.empty() || ship->m_PossessionShip->InstanceId != instanceId)
			continue;
		const std::string &paint = ship->m_PossessionShip->EquipCamouflage;
		const auto &row = FindIndex(Tables().CamouflageStatusList, paint);
		bool plain = paint == "Default" || !row;
		player.HighScoreShipCamouflage = plain ? ship->m_ShipSpecStatus->ObjectResourceIndex : row->ShipResourceIndex;
		return;
	}
}

void CalculateShip(const Ref<PossessionShip> &ship)
{
	if(!FindIndex(Tables().ShipSpecStatusList, ship->Index))
		return Log("Ship " + ship->InstanceId + " is of the unknown type " + ship->Index);
	auto calculated = std::make_shared<O_CalculateShip>();
	calculated->SetData(ship);
	PlayerRecords &player = Player();
	player.CalculateShipList.push_back(calculated);
	if(calculated->m_BattleScore > player.HighScore) {
		player.HighScore = calculated->m_BattleScore;
		player.HighScoreShip = ship->InstanceId;
	}
}

} // namespace

void CalculateShips()
{
	PlayerRecords &player = Player();
	player.CalculateShipList.clear();
	player.HighScore = INT_MIN;
	for(const auto *list : {&player.ShipList, &player.CarrierList})
		for(const auto &ship : *list)
			CalculateShip(ship);
	TakeLook(player.HighScoreShip);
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
