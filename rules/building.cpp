/*
 * Runs a level-up in two steps: the start takes the price and stamps the time, the finish charges
 * diamonds for what is left and adds the level. Both work through BuildingOf, whose result refers
 * into the player's record, so writing to its fields changes the record itself. Nothing counts
 * down: the time left follows from the stamp and the caller's clock.
 */
#include "rules/building.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/account_level.h"
#include "rules/price.h"

namespace {

constexpr int kExperience = 100; // of the account, for each level

const BuildingLevelUp &Table() { return Tables().BuildingStatus.NavalCommandStatus.BuildingLevelUp; }

template<class Data>
BuildingLevel LevelOf(Data &data)
{
	return {data.Level, data.LevelUpStartTime};
}

// New fleets are empty, and so are new docks until the dockyard opens; what is there stays.
void OpenFleetsAndDocks(std::string_view type, int level)
{
	PlayerRecords &player = Player();
	if(type == "NavalCommand")
		while(int(player.FleetDataList.size()) < Nearest(Tables().BuildingStatus.NavalCommandStatus.FleetLimit, level))
			player.FleetDataList.push_back(std::make_shared<FleetData>(FleetData::MakeEmpty()));
	if(type == "Dockyard") {
		auto &docks = player.BuildingData.DockyardData.SlotDataList;
		// The larger number wins because a plain resize would cut docks off: 4 docks stay 4 when
		// the table says 3.
		docks.resize(std::max(docks.size(), size_t(Nearest(Tables().BuildingStatus.DockyardStatus.Slot, level))));
	}
}

} // namespace

bool IsBuilding(std::string_view type)
{
	constexpr std::string_view buildings[] = {"NavalCommand", "Port", "TrainStation", "Factory", "Dockyard", "Academy", "Lab"};
	return std::find(std::begin(buildings), std::end(buildings), type) != std::end(buildings);
}

BuildingLevel BuildingOf(std::string_view type)
{
	BuildingData &data = Player().BuildingData;
	if(type == "Port")
		return LevelOf(data.PortData);
	if(type == "TrainStation")
		return LevelOf(data.TrainStationData);
	if(type == "Factory")
		return LevelOf(data.FactoryData);
	if(type == "Dockyard")
		return LevelOf(data.DockyardData);
	if(type == "Academy")
		return LevelOf(data.AcademyData);
	if(type == "Lab")
		return LevelOf(data.LabData);
	// A name that matches nothing above ends here as well, so start and finish must ask IsBuilding
	// first or an unknown type would raise the naval command.
	return LevelOf(data.NavalCommandData);
}

Price BuildingLevelUpPrice(int level)
{
	return {{kStone, Nearest(Table().Stone, level)},
	        {kWood, Nearest(Table().Wood, level)},
	        {kGold, Nearest(Table().Gold, level)}};
}

int BuildingLevelUpSeconds(int level) { return Nearest(Table().Time, level); }

bool MayRaiseBuilding(std::string_view type)
{
	BuildingLevel building = BuildingOf(type);
	const NavalCommandData &command = Player().BuildingData.NavalCommandData;
	if(building.IsRising() || building.Level < 1 || building.Level >= kTopBuildingLevel)
		return false;
	// A command at level 3 needs 45 stars. Another building at level 3 may rise under a command at
	// level 4, not under one at level 3.
	return type == "NavalCommand" ? command.BattleStar >= command.Level * kStarsPerLevel : building.Level < command.Level;
}

double BuildingSecondsLeft(std::string_view type, DateTime utcNow)
{
	BuildingLevel building = BuildingOf(type);
	return BuildingLevelUpSeconds(building.Level) - utcNow.SecondsSince(building.LevelUpStartTime);
}

int BuildingQuickPrice(std::string_view type, DateTime utcNow)
{
	int level = BuildingOf(type).Level;
	float time = float(BuildingLevelUpSeconds(level));
	float left = std::min(float(BuildingSecondsLeft(type, utcNow)), time); // more, under a clock that was set back
	// With 150 of 600 seconds left and 40 diamonds for the whole, this gives 10. The fraction is
	// dropped, so the very last seconds can be free already; an overdue level-up would come out
	// negative and is raised to 0.
	return time > 0 ? std::max(FloorToInt(left / time * float(Nearest(Table().QuickDiamond, level))), 0) : 0;
}

void RaiseBuilding(std::string_view type)
{
	BuildingLevel building = BuildingOf(type);
	building.Level++;
	building.LevelUpStartTime = {};
	OpenFleetsAndDocks(type, building.Level);
}

bool StartBuildingLevelUp(std::string_view type, DateTime utcNow)
{
	// Pay stands last because it takes the goods: a refusal by the other checks must cost nothing.
	if(!IsBuilding(type) || !MayRaiseBuilding(type) || !Pay(BuildingLevelUpPrice(BuildingOf(type).Level), utcNow))
		return false;
	BuildingOf(type).LevelUpStartTime = utcNow;
	return true;
}

bool FinishBuildingLevelUp(std::string_view type, DateTime utcNow)
{
	if(!IsBuilding(type) || !BuildingOf(type).IsRising())
		return false;
	// Has to come before RaiseBuilding, which clears the stamp and moves the level on which the
	// price rests.
	if(const int price = BuildingQuickPrice(type, utcNow); price > 0 && !Pay({{kDiamonds, price}}, utcNow))
		return false;
	RaiseBuilding(type);
	AddAccountExperience(kExperience);
	return true;
}
