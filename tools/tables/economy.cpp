// Facilities, prices and experience.

#include <cmath>

#include "core/records/catalogue.h"
#include "core/records/facility_tables.h"
#include "core/records/unit_spec.h"
#include "tools/tables/plans.h"
#include "tools/tables/workbench.h"

namespace {

const TableMaker buildings("BuildingStatus", Written<BuildingStatus>("BuildingStatus.json"));
const TableMaker ships("ShipTable", Written<ShipTable>("ShipTable.json"));
const TableMaker parts("PartTable", Written<PartTable>("PartTable.json"));
const TableMaker effects("UnitEffect", Written<std::vector<UnitEffect>>("UnitEffect.json"));

// Experience for the next step, in round numbers that players can follow.
int Step(float base, float power, int step)
{
	// Needs below 1000 are rounded to tens and the rest to hundreds. With base 20 and power 1.3,
	// step 20 needs 982.6 and gives 980, and step 21 needs 1046.9 and gives 1000.
	float need = base * std::pow(float(step), power);
	float round = need < 1000 ? 10.0f : 100.0f;
	return int(std::lround(need / round) * round);
}

std::string Experience(Workbench &)
{
	constexpr int kShipLevels = 100, kPartLevels = 10, kFirstProficiency = 9, kProficiencies = 100;
	ExpTable table;
	// With this zero in front, the entry at position n is that of level n.
	table.Ship.push_back(0); // ships begin at level 1
	for(int level = 1; level <= kShipLevels; ++level)
		table.Ship.push_back(Step(20, 1.3f, level));
	// There is no zero in front here: the first entry belongs to proficiency 9 and is computed as
	// step 1.
	for(int proficiency = kFirstProficiency; proficiency <= kProficiencies; ++proficiency)
		table.Crew.push_back(Step(12, 1.25f, proficiency - kFirstProficiency + 1));
	for(int grade = 1; grade <= 5; ++grade) {
		auto row = std::make_shared<ValueContainer>();
		row->Type = std::to_string(grade);
		row->Price.push_back(0);
		// Each grade starts from 1.7 times the base of the one before: 60, 102, 173.4. Its first
		// level then costs 60, 100 and 170.
		for(int level = 1; level <= kPartLevels; ++level)
			row->Price.push_back(Step(60 * std::pow(1.7f, float(grade - 1)), 1.3f, level));
		table.Part.push_back(row);
	}
	table.FoodResourceExp = {20, 60, 180, 540, 1600};
	return ToJson(table);
}
const TableMaker experience("ExpTable", Experience);

std::string Carriers(Workbench &bench)
{
	auto yard = bench.Read<CarrierYardPlan>("carriers.json");
	std::vector<CarrierBuildStatus> carriers;
	for(const ShipPlan &ship : bench.Ships()) {
		// Premium carriers are not built, so they must not stand in the chain of conditions
		// either.
		if(ship.Type != "CV" || ship.Premium)
			continue;
		size_t grade = size_t(ship.Grade - 1);
		CarrierBuildStatus carrier;
		carrier.Index = ship.Index();
		carrier.Country = ship.Nation == "us" ? "US" : "JP";
		// A carrier depends on the one added just before her. The ships must therefore come nation
		// by nation with grades rising, and each nation must begin at grade 1; otherwise she would
		// wait for a foreign carrier, or back() would be called on an empty list.
		carrier.ConditionIndex = ship.Grade == 1 ? "null" : carriers.back().Index;
		carrier.ConditionLevel = yard.ConditionLevel.at(grade);
		carrier.BuildTime = yard.BuildTime.at(grade);
		carrier.BuildPrice = yard.BuildPrice.at(grade);
		for(const ValueContainer &reward : yard.Rewards) {
			carrier.RewardIndex.push_back(reward.Type);
			// Every reward needs a count for each grade in use; at() throws when a row is too
			// short.
			carrier.RewardCount.push_back(reward.Price.at(grade));
		}
		carriers.push_back(carrier);
	}
	return ToJson(carriers);
}
const TableMaker carriers("CarrierBuildStatus", Carriers);

} // namespace
