/*
 * Keeps one calculation for each owned ship of a known type and notes the strongest in the
 * player's records. CalculateShips goes through both lists of ships, while RecalculateShip and
 * ForgetShip touch a single one. All three end in FindStrongest, as any change can move the first
 * place. Calculations are found by the InstanceId of their ship and are used again rather than
 * replaced.
 */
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
void FindStrongest()
{
	PlayerRecords &player = Player();
	const O_CalculateShip *strongest = nullptr;
	for(const auto &calculated : player.CalculateShipList)
		if(!strongest || calculated->m_BattleScore > strongest->m_BattleScore)
			strongest = calculated.get();
	// Without any calculation the score is INT_MIN, and the ship and paint noted earlier stay as
	// they were.
	player.HighScore = strongest ? strongest->m_BattleScore : INT_MIN;
	if(!strongest)
		return;
	player.HighScoreShip = strongest->m_PossessionShip->InstanceId;
	if(player.ShipList.empty())
		return;
	const std::string &paint = strongest->m_PossessionShip->EquipCamouflage;
	const auto &row = FindIndex(Tables().CamouflageStatusList, paint);
	// A paint that the table doesn't know is treated like "Default": the ship shows her own model.
	const bool plain = paint == "Default" || !row;
	player.HighScoreShipCamouflage = plain ? strongest->m_ShipSpecStatus->ObjectResourceIndex : row->ShipResourceIndex;
}

void AddCalculation(const Ref<PossessionShip> &ship, Ref<O_CalculateShip> held)
{
	if(!FindIndex(Tables().ShipSpecStatusList, ship->Index))
		return Log("Ship " + ship->InstanceId + " is of the unknown type " + ship->Index);
	Player().CalculateShipList.emplace_back(held ? held : std::make_shared<O_CalculateShip>())->SetData(ship);
}

} // namespace

void CalculateShips()
{
	PlayerRecords &player = Player();
	std::unordered_map<std::string, Ref<O_CalculateShip>> held;
	// The list is emptied first and the map keeps the old calculations alive. Those that no owned
	// ship claims go with the map.
	for(const auto &calculated : std::exchange(player.CalculateShipList, {}))
		held[calculated->m_PossessionShip->InstanceId] = calculated;
	// For a new ship the map yields an empty pointer, and AddCalculation makes a fresh
	// calculation.
	for(const auto *list : {&player.ShipList, &player.CarrierList})
		for(const auto &ship : *list)
			AddCalculation(ship, std::move(held[ship->InstanceId]));
	FindStrongest();
}

void RecalculateShip(const Ref<PossessionShip> &ship)
{
	if(const Ref<O_CalculateShip> calculated = CalculationOf(ship->InstanceId))
		calculated->SetData(ship);
	else
		AddCalculation(ship, nullptr);
	FindStrongest();
}

void ForgetShip(std::string_view instanceId)
{
	// CalculationOf returns a pointer of its own, so the value compared stays put while the list
	// shifts.
	std::erase(Player().CalculateShipList, CalculationOf(instanceId));
	FindStrongest();
}

Ref<O_CalculateShip> CalculationOf(std::string_view instanceId)
{
	for(const auto &calculated : Player().CalculateShipList)
		if(calculated->m_PossessionShip->InstanceId == instanceId)
			return calculated;
	return nullptr;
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
	// The tables have the new names now; the calculations get theirs by being set again.
	CalculateShips();
}
