// The fleet that goes into a battle, the damage that it carries from one to the next, and what it learns there.

#include <numeric>

#include "battle/control/battle_info_ingame.h"
#include "battle/control/battle_partners.h"
#include "battle/units/unit_control.h"
#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "engine/data/format.h"
#include "engine/data/json.h"
#include "rules/battle_earnings.h"
#include "rules/fleet.h"
#include "rules/resources.h"
#include "specs/ship_spec.h"

namespace {

constexpr int kGridRows = 7, kGridColumns = 9;

// The field is a parameter, so one search serves both Legion and Controlable. Null when no group
// matches.
template<class Value>
Ref<StageLevel_GroupInfo> FirstGroup(const StageLevelStatus &stage, Value StageLevel_GroupInfo::*field, Value value)
{
	const auto found = std::ranges::find(stage.FleetInfo, value, field);
	return found == stage.FleetInfo.end() ? nullptr : *found;
}

// A ship that a layout gives the player. A carrier comes with her usual aircraft.
Ref<PossessionShip> LendShip(const std::string &id, const std::string &index, int level)
{
	const Ref<O_ShipSpecStatus> &spec = FindIndex(Tables().ShipSpecStatusList, index);
	if(!spec)
		throw DataError("there is no ship " + index);
	auto ship = std::make_shared<PossessionShip>(id, index, level);
	// The shorter list sets the count: three aircraft in the spec and two places on the ship copy
	// two.
	if(ship->Category == "CV")
		std::copy_n(spec->FlightDeck.Aircraft.begin(), std::min(spec->FlightDeck.Aircraft.size(), ship->EquipList.size()),
		            ship->EquipList.begin());
	return ship;
}

} // namespace

// Fills two parallel lists in order of first appearance: ships with synergies A, B, A give {A, B}
// and {2, 1}. Empty slots and ships without a spec are left out.
void CountSynergies(const Records<PossessionShip> &ships, std::vector<std::string> &synergies, std::vector<int> &stacks)
{
	synergies.clear();
	stacks.clear();
	for(const Ref<PossessionShip> &ship : ships) {
		const Ref<O_ShipSpecStatus> spec = ship ? FindIndex(Tables().ShipSpecStatusList, ship->Index) : nullptr;
		if(!spec)
			continue;
		const size_t place = size_t(std::ranges::find(synergies, spec->SynergyIndex) - synergies.begin());
		if(place == synergies.size()) {
			synergies.push_back(spec->SynergyIndex);
			stacks.push_back(0);
		}
		stacks[place]++;
	}
}

// --- Before the battle

void BattleInfo_Ingame::SetFleet(int fleetNum, bool main)
{
	// A negative number asks for the fleet of the layout. Either branch sets FleetNum, FleetData
	// and the ship list, on which all the steps below depend.
	if(fleetNum < 0)
		SetLevelFleet();
	else
		SetOwnFleet(fleetNum, main);

	// With several carriers in the fleet, the tactics of the last one stay. A lent carrier has no
	// stored tactics, so she gets a fresh set.
	FleetCVTactics = nullptr;
	for(const Ref<PossessionShip> &ship : FleetShipList)
		if(ship && ship->Category == "CV") {
			ship->Tactics = "Custom";
			FleetCVTactics =
			        FleetNum < 0 ? std::make_shared<CVTacticsData>() : FindIndex(Player().CVTacticsDataList, ship->InstanceId);
		}
	// One entry for each slot, empty ones too, since SetFleetResultHP and Refresh_Fleet look up by
	// slot number.
	FleetHullStressDelta.assign(FleetShipList.size(), 0);
	for(size_t slot = 0; slot < std::min(FleetShipList.size(), FleetMain_HP.size()); slot++)
		if(!FleetShipList[slot]) // the fleet before this one may have had a ship there
			FleetMain_HP[slot] = 0;
	FleetShipExp.assign(FleetShipList.size(), 0);
	FleetCrewExp.assign(FleetCrewList.size(), 0);
	CountSynergies(FleetShipList, FleetSynergyList, FleetSynergeStack);
	SetFleetConsumable();
	SetFleetPremium();
}

// LevelStatus must be set before this, as the leader is written into its controllable group. That
// is the battle's own copy, so the tables don't change.
void BattleInfo_Ingame::SetOwnFleet(int fleetNum, bool main)
{
	const Records<::FleetData> &fleets = Player().FleetDataList;
	if(size_t(fleetNum) >= fleets.size() || !fleets[size_t(fleetNum)])
		throw DataError("there is no fleet " + std::to_string(fleetNum));
	FleetNum = fleetNum;
	FleetMain = main;
	FleetData = fleets[size_t(fleetNum)];
	FleetShipList = ShipsOf(*FleetData);
	FleetCrewList = CrewsOf(FleetShipList);

	// Stays -1 when the flagship is in none of the slots.
	FleetLeaderNum = -1;
	for(size_t slot = 0; slot < FleetData->ShipList.size(); slot++)
		if(FleetData->ShipList[slot] == FleetData->FlagShipID)
			FleetLeaderNum = int(slot);
	if(const Ref<StageLevel_GroupInfo> own = FirstGroup(*LevelStatus, &StageLevel_GroupInfo::Controlable, true))
		own->LeaderNum = FleetLeaderNum;
}

// Ships come from the first allied group, the leader from the first controllable one, which may be
// a different group. Without an allied group it throws, without a controllable one the leader is
// -1.
void BattleInfo_Ingame::SetLevelFleet()
{
	const Ref<StageLevel_GroupInfo> ally = FirstGroup(*LevelStatus, &StageLevel_GroupInfo::Legion, Legion::Ally);
	const Ref<StageLevel_GroupInfo> own = FirstGroup(*LevelStatus, &StageLevel_GroupInfo::Controlable, true);
	if(!ally)
		throw DataError("the layout has no group for the player");
	FleetNum = -1;
	FleetMain = false;
	FleetLeaderNum = own ? own->LeaderNum : -1;
	FleetCrewList.clear();
	FleetShipList.assign(::FleetData::kSlots, nullptr);

	FleetData = std::make_shared<::FleetData>(::FleetData::MakeEmpty());
	::FleetData &fleet = *FleetData;
	// Lent ships get ids made from their slot, so slot 2 becomes "Ship02". Range leaves out its
	// upper bound, so X falls in 0 to 6 and Y in 0 to 8.
	for(size_t slot = 0; slot < std::min(ally->Member.size(), FleetShipList.size()); slot++) {
		fleet.ShipList[slot] = "Ship" + Format(slot, "00");
		fleet.ShipPosition_X[slot] = random::Range(0, kGridRows);
		fleet.ShipPosition_Y[slot] = random::Range(0, kGridColumns);
		FleetShipList[slot] = LendShip(fleet.ShipList[slot], ally->Member[slot], LevelStatus->Level);
	}
	fleet.FlagShipID = fleet.ShipList[0];
	fleet.Commander = "";
	fleet.CustomTactics = *Tables().TacticsStatusList.at(0);
	// One step does two things: the first tactics' own index becomes FormationTactics, and the
	// copy in CustomTactics is renamed "Custom".
	fleet.FormationTactics = std::exchange(fleet.CustomTactics.Index, "Custom");
}

// Those for experience are not wasted outside the campaign, where they do nothing.
void BattleInfo_Ingame::SetFleetConsumable()
{
	// Cleared before the test for the editor, so that a trial there starts with no consumables
	// rather than the last battle's.
	FleetConsumableList.clear();
	FleetConsumableLevel.clear();
	if(LevelEditor::Present())
		return;
	for(const std::string &index : FleetData->ConsumableList) {
		const Ref<ConsumableStatus> &consumable = FindIndex(Tables().ConsumableStatusList, index);
		// Left out are items that the tables don't know, that have run out, or that give
		// experience outside the campaign. The two lists grow together, so a place in one fits the
		// other.
		if(!consumable || ResourceCount(index) <= 0 || (consumable->MainType == "EXP" && BattleType != ::BattleType::BattleFront))
			continue;
		FleetConsumableList.push_back(index);
		FleetConsumableLevel.push_back(Player().BuildingData.LabData.ConsumableLevel.Get(index, 1));
	}
}

// A premium carrier counts once, not twice.
void BattleInfo_Ingame::SetFleetPremium()
{
	FleetPremiumCount = int(std::ranges::count_if(FleetShipList, [](const Ref<PossessionShip> &ship) {
		const Ref<O_ShipSpecStatus> spec = ship ? FindIndex(Tables().ShipSpecStatusList, ship->Index) : nullptr;
		return spec && (spec->Premium || ship->Category == "CV");
	}));
}

// --- Damage that is carried

int BattleInfo_Ingame::GetFleetHP(int num, int value)
{
	// Elsewhere nothing is carried: the caller's value comes back and FleetMain_HP isn't touched.
	if(!FleetMain || (BattleType != ::BattleType::BattleFront && BattleType != ::BattleType::Bermuda))
		return value;
	const SortieDirector *sortie = SortieDirector::Present();
	// Negative means that nothing is recorded. With a value of 900, a carried 350 gives 350, a
	// carried 0 stays 0, and -1 gives 900.
	const int carried = sortie ? sortie->GetFleetSurvivability(FleetNum, num) : -1;
	return FleetMain_HP.at(size_t(num)) = carried < 0 ? value : carried;
}

void BattleInfo_Ingame::SetFleetResultHP(int num, const UnitControl &unit)
{
	if(FleetMain)
		FleetMain_HP.at(size_t(num)) = unit.Survivability;
	const float stress = unit.GetHullStress();
	// Refresh_Fleet passes this on to the ship, where a NaN would spoil each later sum, so it is
	// stored as 0.
	FleetHullStressDelta.at(size_t(num)) = std::isnan(stress) ? 0 : stress;
}

// A fleet that only cleared a shortcut leaves the sortie's own as it was.
void BattleInfo_Ingame::HandBackSurvivability() const
{
	if(SortieDirector *sortie = SortieDirector::Present(); sortie && FleetMain)
		sortie->SetFleetSurvivability(FleetNum, FleetMain_HP);
}

// --- Growth

void BattleInfo_Ingame::Refresh_Fleet()
{
	// Hull stress is settled whether the battle was won or lost. Experience comes only with a win;
	// after a defeat the lists keep the zeros from SetFleet.
	for(size_t slot = 0; slot < FleetShipList.size(); slot++)
		if(const Ref<PossessionShip> &ship = FleetShipList[slot]) {
			ship->HullStressRefresh(FleetHullStressDelta[slot]);
			ship->HullStress = AsTold(ship->HullStress);
			ship->LevelUp(0);
		}
	if(!IsWon())
		return;
	const FleetGrowth growth = GrowFleet(Deeds(), *FleetData, RewardSpec);
	FleetShipExp = growth.ShipExp;
	FleetCrewExp = growth.CrewExp;
	// The totals add up the lists set just above, so those must be filled first. A second call
	// after the same win would add the same sums again.
	TotalShipExp += GetCurrentTotalShipExp();
	TotalCrewExp += GetCurrentTotalCrewExp();
}

// Reduce starts from zero, so an empty fleet gives 0.
int BattleInfo_Ingame::GetCurrentTotalShipExp() const { return std::reduce(FleetShipExp.begin(), FleetShipExp.end()); }

int BattleInfo_Ingame::GetCurrentTotalCrewExp() const { return std::reduce(FleetCrewExp.begin(), FleetCrewExp.end()); }
