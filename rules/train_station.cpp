#include "rules/train_station.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/events.h"
#include "rules/fleet.h"
#include "rules/war_effort.h"
#include "specs/values.h"

namespace {

constexpr int kPremiumEntry = 11, kCargoBoost = 14;

struct Goods {
	const char *Index;
	std::vector<int> TrainStationStatus::*Base;
};
constexpr Goods kCargoes[][2] = {{{kGold, &TrainStationStatus::Gold}, {kSupplies, &TrainStationStatus::Material}},
                                 {{kPrium, &TrainStationStatus::Prium}, {kLenium, &TrainStationStatus::Lenium}},
                                 {{kStone, &TrainStationStatus::Stone}, {kWood, &TrainStationStatus::Wood}}};

TrainStationData &Station() { return Player().BuildingData.TrainStationData; }
const TrainStationStatus &Table() { return Tables().BuildingStatus.TrainStationStatus; }

void SetRun(int line, const TrainData &run) { Station().TrainList.at(size_t(line)) = std::make_shared<TrainData>(run); }

} // namespace

int CargoOf(std::string_view type)
{
	return int(std::find(kCargoTypes.begin(), kCargoTypes.end() - 1, type) - kCargoTypes.begin());
}

int TimeStepOf(int seconds) { return int(std::find(kTrainTimes.begin(), kTrainTimes.end() - 1, seconds) - kTrainTimes.begin()); }

bool IsLineOpen(int line)
{
	return size_t(line) < Station().TrainList.size() &&
	       (line == kPremiumTrainLine ? Station().isPremium : line < Station().TrainSlot);
}

const TrainData *RunOf(int line)
{
	const TrainData *run = IsLineOpen(line) ? Station().TrainList[size_t(line)].get() : nullptr;
	return StaticFunction::isEmptyTrain(run) ? nullptr : run;
}

bool HasArrived(const TrainData &run, DateTime utcNow) { return utcNow.SecondsSince(run.StartTime) >= run.Time; }

Price NextLinePrice() { return {{kDiamonds, Nearest(Table().UnlockPrice, Station().TrainSlot - 1)}}; }

bool UnlockLine(DateTime utcNow)
{
	if(Station().TrainSlot >= kPremiumTrainLine || !Pay(NextLinePrice(), utcNow))
		return false;
	Station().TrainSlot++;
	return true;
}

Price PlainCargo(int line, const TrainData &run)
{
	const float factor = Nearest(Table().TimeFactor, TimeStepOf(run.Time)), bonus = WarEffortValue(kRightOfWay) * 0.01f;
	auto load = [&](const Goods &goods, float share) {
		const int base = Nearest(Table().*goods.Base, line == kPremiumTrainLine ? kPremiumEntry : Station().Level);
		const float amount = std::ceil(factor * (share * float(base)));
		return ResourcePrice{goods.Index, int(amount + std::ceil(bonus * amount))};
	};
	const auto &pair = kCargoes[CargoOf(run.Type)];
	return {load(pair[0], 1 - run.Ratio), load(pair[1], run.Ratio)};
}

Price ArrivedCargo(int line, const TrainData &run, bool isAds, DateTime utcNow)
{
	Price cargo = PlainCargo(line, run);
	for(ResourcePrice &goods : cargo) {
		if(const EventStatus_Boost *boost = RunningBoost(kCargoBoost, utcNow))
			goods.Count = StaticFunction::CalculateValue(boost->Calculate, float(goods.Count), boost->Value);
		goods.Count *= isAds ? kTrainAdFactor : 1;
	}
	return cargo;
}

bool HasRoomForCargo(const TrainData &run)
{
	auto hasRoom = [](const Goods &goods) { return ResourceCount(goods.Index) < StorageCap(goods.Index); };
	const auto &pair = kCargoes[CargoOf(run.Type)];
	return (run.Ratio == 1 || hasRoom(pair[0])) && (run.Ratio == 0 || hasRoom(pair[1]));
}

bool StartRun(int line, const TrainData &run)
{
	const bool isOffered = run.Type == kCargoTypes[size_t(CargoOf(run.Type))] && std::ranges::count(kTrainTimes, run.Time) &&
	                       run.Ratio >= 0 && run.Ratio <= 1;
	if(!isOffered || !IsLineOpen(line) || RunOf(line))
		return false;
	SetRun(line, run);
	return true;
}

bool UnloadRun(int line, bool isAds, bool isRestart, DateTime utcNow)
{
	const TrainData *run = RunOf(line);
	if(!run || !HasArrived(*run, utcNow))
		return false;
	for(const ResourcePrice &goods : ArrivedCargo(line, *run, isAds, utcNow))
		if(goods.Count != 0)
			ChangeResource(ResourceStack(goods.Index), goods.Count, true, utcNow);
	SetRun(line, isRestart ? TrainData{run->Type, utcNow, run->Time, run->Ratio} : TrainData());
	Player().AnalyticsStatus["TrainCount"]++;
	return true;
}

bool CancelRun(int line)
{
	if(!RunOf(line))
		return false;
	SetRun(line, {});
	return true;
}
