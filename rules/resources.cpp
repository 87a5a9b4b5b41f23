#include "rules/resources.h"

#include <limits>

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/account.h"
#include "rules/events.h"
#include "rules/war_effort.h"
#include "specs/values.h"

namespace {

constexpr double kHour = 3600;
constexpr int kSupplyBoost = 6; // the boost event for deliveries

struct Resource {
	std::string_view Index;
	const char *Statistics; // its counters are "Get" and "Consume" with this name
	const char *EventPoint; // what spending it counts as in events
};
constexpr Resource kResources[] = {
        {kGold, "Gold", "Use_Gold"},
        {kDiamonds, "Diamond", ""},
        {kSupplies, "", "Use_Supplies"},
        {kTestReports, "TestReport", "Use_TestReport"},
        {kPrium, "Prium", ""},
        {kLenium, "Lenium", ""},
        {kBooks, "DrillBook", "Use_Manual"},
        {kFoods[0], "", "Use_Food_01"},
        {kFoods[1], "", "Use_Food_02"},
        {kFoods[2], "", "Use_Food_03"},
        {kFoods[3], "", "Use_Food_04"},
        {kFoods[4], "", "Use_Food_05"},
        {kGoldPaint, "", "Use_GoldPaint"},
        {kSilverPaint, "", "Use_SilverPaint"},
};

Resource Describe(std::string_view index)
{
	for(const Resource &resource : kResources)
		if(resource.Index == index)
			return resource;
	return {index, "", ""};
}

int HourlySupplies()
{
	const int level = Player().BuildingData.NavalCommandData.Level;
	return Nearest(Tables().BuildingStatus.NavalCommandStatus.MaterialPerHour, level) + int(WarEffortValue(kSupplyLine));
}

} // namespace

MaterialData &ResourceStack(std::string_view index)
{
	if(const auto &stack = FindIndex(Player().MaterialList, index))
		return *stack;
	auto &added = Player().MaterialList.emplace_back(std::make_shared<MaterialData>());
	added->Index = index;
	return *added;
}

int ResourceCount(std::string_view index)
{
	const auto &stack = FindIndex(Player().MaterialList, index);
	return stack ? stack->Count : 0;
}

int StorageCap(std::string_view index)
{
	const PortStatus &port = Tables().BuildingStatus.PortStatus;
	int level = Player().BuildingData.PortData.Level;
	if(index == kSupplies)
		return Nearest(port.MaterialStorage, level);
	if(index == kStone || index == kWood)
		return Nearest(port.StoneWoodStorage, level);
	return std::numeric_limits<int>::max();
}

bool ChangeResource(MaterialData &stack, int count, bool isNoLimit, DateTime utcNow)
{
	if(!isNoLimit && count > 0 && stack.Count > StorageCap(stack.Index))
		return false;
	constexpr int64_t kMost = std::numeric_limits<int>::max();
	stack.Count = int(std::clamp(int64_t(stack.Count) + count, -kMost, kMost)); // a full purse stays full
	const Resource resource = Describe(stack.Index);
	if(*resource.Statistics)
		Player().AnalyticsStatus[std::string(count < 0 ? "Consume" : "Get") + resource.Statistics] += std::abs(count);
	if(count < 0)
		StaticFunction::EventPointCalculate(resource.EventPoint, -count, utcNow);
	return true;
}

int SuppliesPerHour(DateTime utcNow)
{
	int amount = HourlySupplies();
	const EventStatus_Boost *boost = RunningBoost(kSupplyBoost, utcNow);
	return boost ? StaticFunction::CalculateValue(boost->Calculate, float(amount), boost->Value) : amount;
}

SupplyDelivery DueSupplies(DateTime utcNow)
{
	DateTime start = Player().BuildingData.NavalCommandData.ResourceChargeTime;
	SupplyDelivery delivery;
	delivery.Hours = int(utcNow.SecondsSince(start) / kHour);
	int amount = HourlySupplies(), stock = ResourceCount(kSupplies);
	const int cap = StorageCap(kSupplies);
	const EventStatus_Boost *boost = RunningBoost(kSupplyBoost, utcNow);
	for(int hour = 0; hour < delivery.Hours && stock < cap && amount > 0; hour++) {
		if(boost && start.AddHours(hour) > Tables().ServerRefreshData.EventBuffLastTime) {
			amount = StaticFunction::CalculateValue(boost->Calculate, float(amount), boost->Value);
			boost = nullptr; // from here on every hour brings the boosted amount
		}
		delivery.Amounts.push_back(amount);
		stock += amount;
	}
	return delivery;
}
