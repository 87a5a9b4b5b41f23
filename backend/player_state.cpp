// From the stored texts to the records in memory, and what is worked out from them.

#include <limits>

#include "backend/manager_playfab.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "services/player_data.h"
#include "specs/calculate_ship.h"
#include "specs/ship_spec.h"

// Every record that the data holds, in the order of the data: some set what others read.
void Manager_Playfab::ReadRecords(const DataMap &data)
{
	for(const auto &[key, json] : data) {
		const StoredRecord *record = FindRecord(key);
		if(!record)
			continue;
		ReadRecord(*record, *this, json);
		std::string_view name = record->Key;
		if(name == "Terms")
			OptionData.NightNoti = m_Terms.Value03;
		else if(name == "PvpInfo")
			PvpInfoInit = true;
	}
	if(OptionData.m_Language.empty())
		OptionData.m_Language = DefaultLanguage();
	m_OptionDataComplete = true;
	CalculateShips();
}

void Manager_Playfab::CalculateShips()
{
	CalculateShipList.clear();
	HighScore = std::numeric_limits<int>::min();
	for(const auto *list : {&ShipList, &CarrierList})
		for(const Ref<PossessionShip> &ship : *list)
			CalculateShip(ship);

	// The best ship lies at the quay, in the look that it wears.
	const auto &best = std::find_if(CalculateShipList.begin(), CalculateShipList.end(),
	                                [this](const auto &ship) { return ship->m_PossessionShip->InstanceId == HighScoreShip; });
	if(ShipList.empty() || best == CalculateShipList.end())
		return;
	const std::string &camouflage = (*best)->m_PossessionShip->EquipCamouflage;
	if(const auto &look = FindIndex(CamouflageStatusList, camouflage))
		HighScoreShipCamouflage = look->ShipResourceIndex;
	else if((*best)->m_ShipSpecStatus)
		HighScoreShipCamouflage = (*best)->m_ShipSpecStatus->ObjectResourceIndex;
}

void Manager_Playfab::CalculateShip(const Ref<PossessionShip> &ship)
{
	auto calculated = std::make_shared<O_CalculateShip>();
	calculated->SetData(ship);
	CalculateShipList.push_back(calculated);
	if(calculated->GetShipBattleScore() > HighScore) {
		HighScore = calculated->GetShipBattleScore();
		HighScoreShip = ship->InstanceId;
	}
}
