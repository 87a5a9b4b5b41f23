/*
 * Carries out orders for the laboratory and the factory on the player's records, with prices and
 * yields worked out from the tables, the buildings' levels, war efforts and running boosts. Orders
 * that cost something check first and pay last, so a refused one leaves the records alone; only
 * then do levels, goods and counters move. Plates are drawn in one step and booked in another,
 * which checks the draw before it takes it. An analysis holds its ship until both its time and its
 * result have come, then gives the ship up.
 */
#include "rules/workshops.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/account.h"
#include "rules/account_level.h"
#include "rules/dockyard.h"
#include "rules/events.h"
#include "rules/items.h"
#include "rules/war_effort.h"
#include "specs/values.h"

namespace {

constexpr int kPlateBoost = 12, kConsumableBoost = 13;
constexpr int kPlateExperience = 8, kConsumableExperience = 10; // a unit
constexpr int kMostUnits = 99999;                               // also of what costs nothing

LabData &Lab() { return Player().BuildingData.LabData; }
const LabStatus &LabTable() { return Tables().BuildingStatus.LabStatus; }
const FactoryStatus &FactoryTable() { return Tables().BuildingStatus.FactoryStatus; }
float AtFactoryLevel(const std::vector<float> &list) { return Nearest(list, Player().BuildingData.FactoryData.Level); }

// The laboratory's reduction is rounded in the player's favour.
int Reduced(int price)
{
	// Floor takes a negative number away from zero: with a reduction of 5, a price of 50 gives
	// -2.5, then -3, and so 47.
	return price + int(std::floor(float(-(price * Nearest(LabTable().ConsumableReduce, Lab().Level))) * 0.01f));
}

int Boosted(int number, int price, DateTime utcNow)
{
	const EventStatus_Boost *boost = RunningBoost(number, utcNow);
	return boost ? StaticFunction::CalculateValue(boost->Calculate, float(price), boost->Value) : price;
}

// The best comes first; the least takes what is left.
size_t DrawOf(const FactoryOdds &odds)
{
	// With odds of 70, 20 and 10, a roll of 5 picks place 2, one of 25 place 1 and one of 45 place
	// 0.
	const float roll = float(random::Range(0, 10000)) * 0.01f;
	return roll < odds[2] ? 2 : roll < odds[2] + odds[1] ? 1 : 0;
}

// Bounds a draw that was made elsewhere: 3 units must come to between 18 and 30 plates, all of
// known grades. Negative counts are refused, or they could hide a surplus in another grade.
bool CouldBeDrawn(int units, const OrderedMap<int> &plates)
{
	// Wider than the counts, so that large ones can't overflow the sum before it is compared.
	int64_t total = 0;
	for(const auto &[grade, count] : plates) {
		if(count < 0 || std::ranges::find(kPlateGrades, grade) == kPlateGrades.end())
			return false;
		total += count;
	}
	return total >= kPlateBatches.front() * units && total <= kPlateBatches.back() * units;
}

// Goes by units and not by pieces: 3 units of plates give 24 experience, whatever was drawn.
void CountProduction(const char *eventPoint, const char *counter, int units, int experience, DateTime utcNow)
{
	StaticFunction::EventPointCalculate(eventPoint, units, utcNow);
	Player().AnalyticsStatus[counter] += units;
	AddAccountExperience(experience * units);
}

} // namespace

// --- The laboratory

int LevelOfConsumable(const std::string &index) { return std::max(Lab().ConsumableLevel.Get(index), 1); }

Price ConsumableLevelPrice(const ConsumableStatus &consumable)
{
	const int level = LevelOfConsumable(consumable.Index);
	auto price = [&](float factor, const std::vector<int> &base) {
		// The research fund adds its share to the reduced cost, rounded down: a fund of 10 on a
		// cost of 95 adds 9 and makes 104.
		const int cost = Reduced(int(std::floor(factor * float(Nearest(base, level)))));
		return level >= kTopConsumableLevel ? 0 : cost + int(std::floor(WarEffortValue(kResearchFund) * 0.01f * float(cost)));
	};
	return {{kBooks, price(consumable.BookFactor, LabTable().ResearchBook)},
	        {kPrium, price(consumable.PriumFactor, LabTable().ResearchPrium)},
	        {kLenium, price(consumable.LeniumFactor, LabTable().ResearchLenium)}};
}

bool RaiseConsumable(const std::string &index, DateTime utcNow)
{
	const Ref<ConsumableStatus> &consumable = FindIndex(Tables().ConsumableStatusList, index);
	const int level = LevelOfConsumable(index);
	// The row must be known before its price is asked for, and Pay stands last so that no failed
	// check costs anything.
	if(!consumable || level >= kTopConsumableLevel || !Pay(ConsumableLevelPrice(*consumable), utcNow))
		return false;
	Lab().ConsumableLevel[index] = level + 1;
	Player().AnalyticsStatus["ConsumableLevelUpCount"]++;
	return true;
}

int AnalysisSeconds(int grade)
{
	constexpr int kShortest = 1800; // doubles with each grade
	// Grade 2 takes 1800 << 1 = 3600 seconds, grade 5 takes 28800; grades outside 2 to 5 get the
	// shortest time.
	return grade >= 2 && grade <= 5 ? kShortest << (grade - 1) : kShortest;
}

Records<ModernizationStatus> AnalysisCandidates(std::string_view category)
{
	// A copy of the list, so that the erasing leaves the table whole.
	Records<ModernizationStatus> modules = Tables().ModernizationStatusList;
	std::erase_if(modules, [&](const Ref<ModernizationStatus> &module) { return module->From != category; });
	return modules;
}

bool StartAnalysis(const std::string &shipId, DateTime utcNow)
{
	// A ship ID in the record marks the laboratory as taken until FinishAnalysis clears it, so one
	// ship is analysed at a time.
	if(!Lab().AnalysisShipID.empty() || !MayGiveUp(shipId))
		return false;
	Lab().AnalysisShipID = shipId;
	Lab().AnalysisEndTime = utcNow.AddSeconds(AnalysisSeconds(FindShip(shipId)->Grade));
	return true;
}

// The end time itself counts as over. FinishAnalysis empties the result, so the same analysis
// can't be finished twice.
bool IsAnalysisDone(DateTime utcNow) { return !Lab().AnalysisResultIndex.empty() && Lab().AnalysisEndTime <= utcNow; }

bool HasRoomForModule() { return int(Player().ModernizationList.size()) < Player().PlayerData.ModernizationInventory; }

bool FinishAnalysis(DateTime utcNow)
{
	if(!IsAnalysisDone(utcNow) || !HasRoomForModule())
		return false;
	// The ID is emptied before RemoveShip runs, which thus finds the laboratory already without
	// this ship.
	RemoveShip(std::exchange(Lab().AnalysisShipID, ""));
	Lab().AnalysisResultIndex.clear();
	Lab().AnalysisRsultGrade = 0;
	Lab().AnalysisEndTime = {};
	Player().AnalyticsStatus["ProduceModernizationCount"]++;
	return true;
}

// --- The factory

FactoryOdds PlateGradeOdds()
{
	// The furnaces raise the odds in proportion, not by points: odds of 10 with a value of 20
	// become 12.
	auto raised = [](float odds) { return odds + odds * WarEffortValue(kNewFurnaces) * 0.01f; };
	const float first = raised(AtFactoryLevel(FactoryTable().First)), second = raised(AtFactoryLevel(FactoryTable().Second));
	// The lowest grade gets the remainder, so the three sum to 100; the order must stay that of
	// kPlateGrades, since DrawOf answers with a place in it.
	return {100 - first - second, second, first};
}

FactoryOdds PlateBatchOdds()
{
	const float ten = AtFactoryLevel(FactoryTable().TenPlate), eight = AtFactoryLevel(FactoryTable().EightPlate);
	return {100 - eight - ten, eight, ten};
}

Price PlatePrice(int units, DateTime utcNow)
{
	const FactoryStatus &table = FactoryTable();
	return {{kStone, units * Boosted(kPlateBoost, table.PlatePriceStone, utcNow)},
	        {kWood, units * Boosted(kPlateBoost, table.PlatePriceWood, utcNow)},
	        {kSupplies, units * Boosted(kPlateBoost, table.PlatePriceMaterial, utcNow)}};
}

// What costs nothing would divide by zero, so it gets the upper limit instead. With 1000 in store
// and a price of 300, the answer is 3.
int AffordableUnits(const ResourcePrice &unit)
{
	return unit.Count > 0 ? std::min(ResourceCount(unit.Index) / unit.Count, kMostUnits) : kMostUnits;
}

OrderedMap<int> DrawPlates(int units)
{
	const FactoryOdds grades = PlateGradeOdds(), batches = PlateBatchOdds();
	OrderedMap<int> plates;
	// Each unit draws its grade and its batch separately, and batches of one grade add up under
	// one key.
	for(int unit = 0; unit < units; unit++) {
		const char *grade = kPlateGrades[DrawOf(grades)];
		plates[grade] += kPlateBatches[DrawOf(batches)];
	}
	return plates;
}

bool ProducePlates(int units, const OrderedMap<int> &plates, DateTime utcNow)
{
	// The limit on units comes before CouldBeDrawn, whose products with the batch sizes then stay
	// small.
	if(units < 1 || units > kMostUnits || !CouldBeDrawn(units, plates) || !Pay(PlatePrice(units, utcNow), utcNow))
		return false;
	for(const auto &[grade, count] : plates)
		ChangeResource(ResourceStack(grade), count, false, utcNow);
	CountProduction("Factory_Steel", "FactoryProducePlate", units, kPlateExperience, utcNow);
	return true;
}

ResourcePrice ConsumablePrice(int units, DateTime utcNow)
{
	return {kGold, units * Boosted(kConsumableBoost, Reduced(FactoryTable().ConsumablePrice), utcNow)};
}

int MostConsumableUnits(DateTime utcNow)
{
	return AffordableUnits({kGold, Boosted(kConsumableBoost, FactoryTable().ConsumablePrice, utcNow)});
}

int ConsumableYield(int units)
{
	// A laboratory at level 0 yields as at level 1. The night shift counts for each unit: 5 units
	// of 3 with a value of 1 make 20.
	return units * (Nearest(LabTable().ConsumableCount, std::max(Lab().Level, 1)) + int(WarEffortValue(kNightShift)));
}

bool ProduceConsumables(const std::string &index, int units, DateTime utcNow)
{
	if(units < 1 || units > kMostUnits || !FindIndex(Tables().ConsumableStatusList, index) ||
	   !Pay({ConsumablePrice(units, utcNow)}, utcNow))
		return false;
	ChangeResource(ResourceStack(index), ConsumableYield(units), false, utcNow);
	CountProduction("Factory_Consumable", "FactoryProduceConsumable", units, kConsumableExperience, utcNow);
	return true;
}
