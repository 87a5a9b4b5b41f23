/*
 * Prepares a fleet for a run of battles and keeps her ships' durability between them. SetFleetSpec
 * rebuilds everything from the player's records: first the consumables and synergies, then each
 * ship's figures, which depend on both. SetFleetSurvivability rebuilds in the same way after a
 * battle and then puts the damage back. The slot lists run parallel to the fleet's ship list, so
 * an empty slot keeps its place.
 */
#include "modes/sortie/battle_fleet_info.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/resources.h"
#include "rules/war_effort.h"
#include "specs/calculate_ship.h"
#include "specs/ship_spec.h"

namespace {

// The two lists are filled together and share their positions. An item without a researched level
// counts as level 1.
void TakeConsumables(Battle_FleetInfo &fleet)
{
	fleet.ConsumableIndex.clear();
	fleet.ConsumableLevel.clear();
	for(const std::string &index : fleet.FleetData->ConsumableList)
		if(ResourceCount(index) > 0) {
			fleet.ConsumableIndex.push_back(index);
			fleet.ConsumableLevel.push_back(Player().BuildingData.LabData.ConsumableLevel.Get(index, 1));
		}
}

void CountSynergy(Battle_FleetInfo &fleet, const std::string &synergy)
{
	// A synergy not met before gives the position past the end, and a new entry is added there.
	// Ships of A, B and A end as A with 2 and B with 1.
	size_t place = size_t(std::ranges::find(fleet.SynergyIndex, synergy) - fleet.SynergyIndex.begin());
	if(place == fleet.SynergyIndex.size()) {
		fleet.SynergyIndex.push_back(synergy);
		fleet.SynergyCount.push_back(0);
	}
	fleet.SynergyCount[place]++;
}

void TakeShips(Battle_FleetInfo &fleet)
{
	fleet.ObjectSpec.clear();
	fleet.SynergyIndex.clear();
	fleet.SynergyCount.clear();
	for(const std::string &id : fleet.FleetData->ShipList) {
		// The entry is added before the ship is looked up, so a slot without a known ship still
		// takes its place, as null.
		Ref<O_CalculateShip> &calculation = fleet.ObjectSpec.emplace_back();
		Ref<PossessionShip> ship = FindInstance(Player().ShipList, id);
		if(!ship)
			ship = FindInstance(Player().CarrierList, id);
		const Ref<O_ShipSpecStatus> type = ship ? FindIndex(Tables().ShipSpecStatusList, ship->Index) : nullptr;
		if(!type)
			continue;
		calculation = std::make_shared<O_CalculateShip>();
		calculation->m_PossessionShip = ship;
		CountSynergy(fleet, type->SynergyIndex);
	}
}

} // namespace

void Battle_FleetInfo::SetFleetSpec(int fleetNum)
{
	FleetData = Player().FleetDataList.at(size_t(fleetNum));
	FleetNum = fleetNum;
	TakeConsumables(*this);
	TakeShips(*this);
	Survivability_Max.assign(ObjectSpec.size(), 0);
	for(size_t slot = 0; slot < ObjectSpec.size(); slot++)
		if(const Ref<O_CalculateShip> &ship = ObjectSpec[slot]) {
			// Needs the finished synergy counts, so it can't move into the loop of TakeShips.
			ship->SetData(*FleetData, int(slot), ConsumableIndex, ConsumableLevel, SynergyIndex, SynergyCount);
			Survivability_Max[slot] = ship->m_ShipSpecStatus->Hull.Survivability;
		}
	Survivability_Current = Survivability_Max;
}

void Battle_FleetInfo::SetFleetSurvivability(int fleetNum, std::span<const int> currentSurvivability)
{
	if(fleetNum != FleetNum || !FleetData)
		return;
	// Copied first, because SetFleetSpec overwrites the maximums and sets every ship to full.
	const std::vector<int> oldMax = Survivability_Max;
	SetFleetSpec(fleetNum);
	const size_t slots = std::min({oldMax.size(), Survivability_Max.size(), currentSurvivability.size()});
	for(size_t slot = 0; slot < slots; slot++) {
		const int newMax = Survivability_Max[slot], old = oldMax[slot], left = currentSurvivability[slot];
		// With an unchanged maximum the number is taken as it is. Otherwise the share is kept: 400
		// left of 1000 becomes 440 of 1100. An undamaged ship stays at the new full value.
		if(newMax == old)
			Survivability_Current[slot] = left;
		else if(left != old && old > 0)
			Survivability_Current[slot] = RoundToInt(float(newMax) * float(left) / float(old));
	}
}

int Battle_FleetInfo::GetFleetSurvivability(int fleetNum, int shipNum) const
{
	// The cast turns a negative ship number into a huge one, which fails the same test.
	const bool isHeld = fleetNum == FleetNum && size_t(shipNum) < Survivability_Current.size();
	return isHeld ? Survivability_Current[size_t(shipNum)] : -1;
}

void Battle_FleetInfo::SetBattleFront_WarEffort()
{
	const float share = WarEffortValue(kRepairShip) * 0.01f;
	for(size_t slot = 0; slot < Survivability_Current.size(); slot++) {
		int &left = Survivability_Current[slot];
		const int full = Survivability_Max[slot];
		// A ship at 0 is not brought back. The share is taken of the damage, not of the maximum:
		// at 10 percent, 600 of 1000 gains 40.
		if(left > 0)
			left = std::clamp(left + RoundToInt(share * float(std::clamp(full - left, 0, full))), 0, full);
	}
}
