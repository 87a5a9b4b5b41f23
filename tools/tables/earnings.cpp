// What players earn, buy and collect: materials, emblems, quests, store offers, events.

#include "core/records/catalogue.h"
#include "core/records/events.h"
#include "core/records/owned.h"
#include "tools/tables/plans.h"
#include "tools/tables/workbench.h"

namespace {

// Takes the materials from their plan, adds one for each consumable, and only then numbers the
// whole list, so that the sort order runs through both.
std::string Materials(Workbench &bench)
{
	auto materials = bench.Read<std::vector<MaterialStatus>>("materials.json");
	for(MaterialStatus &material : materials) {
		material.Name = "Material_Name_" + material.Index;
		material.Description = "Material_Description_" + material.Index;
	}
	// A consumable is made, stored and mailed like any material.
	for(size_t number = 1; number <= bench.Read<BonusesPlan>("bonuses.json").Consumables.size(); ++number) {
		MaterialStatus material;
		// Must give the same index as Consumables in equipment.cpp, which counts the same plan
		// from 1: the first is "Consumable_001" in both tables.
		material.Index = "Consumable_0" + TwoDigits(number);
		material.Type = "Consumable";
		material.Name = "Consumable_Name_0" + TwoDigits(number);
		material.Description = "Material_Description_Consumable";
		material.Grade = 2;
		materials.push_back(material);
	}
	// The order of the plan is the order of the table, beginning at 1, and consumables come last.
	for(size_t i = 0; i < materials.size(); ++i) {
		materials[i].SortOrder = int(i) + 1;
		materials[i].ImageResource = materials[i].Image_Large = materials[i].Index;
	}
	return ToJson(materials);
}
const TableMaker materials("MaterialStatus", Materials);

std::string Emblems(Workbench &bench)
{
	// An emblem's number begins with its category's.
	const std::vector<std::string> categories = {"Frame", "Fleet",        "Veteran", "Beast",
	                                             "Event", "NationalFlag", "Pattern", "ShipType"};
	// A category that has not been met yet starts at 0, so each counts its own emblems from 00.
	std::map<std::string, size_t> counts;
	std::vector<PlayerEmblemStatus> emblems;
	for(const EmblemPlan &plan : bench.Read<std::vector<EmblemPlan>>("emblems.json")) {
		auto category = std::find(categories.begin(), categories.end(), plan.Category);
		// A misspelt category stops the build here, before its position is used as a number.
		if(category == categories.end())
			throw DataError("no emblems are listed under " + plan.Category);
		bool frame = category == categories.begin();
		// The number depends on the emblem's place among those of its category: one put in the
		// middle of the plan shifts the indexes of those after it.
		std::string number = TwoDigits(counts[plan.Category]++);
		PlayerEmblemStatus emblem;
		// The first emblem of Veteran, at position 2, becomes "Emblem_0200". Frames leave the
		// category number out: "Frame_00".
		emblem.Index = frame ? "Frame_" + number : "Emblem_" + TwoDigits(size_t(category - categories.begin())) + number;
		emblem.Name = "Emblem_Name_" + plan.Category + "_" + plan.Name;
		emblem.Description = "Emblem_Description_" + plan.Category;
		emblem.Category = plan.Category;
		// Flags of nations are told apart by name alone; the other categories carry the number
		// before the name.
		emblem.EmblemIndex = (frame ? "Emblem_" : "Emblem_Category_") + plan.Category + "_" +
		                     (plan.Category == "NationalFlag" ? "" : number + "_") + plan.Name;
		// One price in the plan serves two ends. With a counter it is the value that the counter
		// must reach; without one it is what the emblem costs.
		emblem.ResourceIndex = plan.Resource;
		(plan.Counter.empty() ? emblem.ResourcePrice : emblem.UnlockConditionValue) = plan.Price;
		emblem.UnlockConditionIndex = plan.Counter;
		// A counter wins over a price. With neither, the emblem counts as owned from the start.
		emblem.UnlockConditionDescriptionIndex = "Emblem_Condition_" + (!plan.Counter.empty() ? plan.Counter
		                                                                : plan.Price          ? "Price"
		                                                                                      : "Owned");
		emblems.push_back(emblem);
	}
	return ToJson(emblems);
}
const TableMaker emblems("PlayerEmblemStatus", Emblems);

// Adds a board's quests and then its chests. The type is the prefix of every index and also names
// the counter that fills the chests, so "Daily" chests wait for "DailyAnchor".
void AddQuestBoard(std::vector<QuestStatus> &quests, const std::string &type, const QuestBoardPlan &board)
{
	size_t number = 1;
	for(const QuestPlan &plan : board.Quests) {
		QuestStatus quest;
		quest.Index = type + "_" + TwoDigits(number++);
		quest.Type = type;
		quest.Description = "Quest_" + plan.Counter;
		quest.Condition = plan.Counter;
		quest.Value = plan.Goal;
		// A quest pays in anchors alone; the two empty places keep the lists three long, as they
		// are for chests.
		quest.RewardIndex = {"Anchor", "", ""};
		quest.RewardCount = {plan.Anchors, 0, 0};
		quests.push_back(quest);
	}
	// Chests count from 1 again. Their indexes have "_Chest_" in them, so they can't clash with
	// the quests.
	number = 1;
	for(const QuestChestPlan &plan : board.Chests) {
		QuestStatus chest;
		chest.Index = type + "_Chest_" + TwoDigits(number++);
		chest.Type = type;
		chest.Condition = type + "Anchor";
		chest.Value = plan.Anchors;
		AddGoods(plan.Goods, chest.RewardIndex, chest.RewardCount);
		// Fills up to three rewards, but would also cut off a fourth without a word.
		chest.RewardIndex.resize(3);
		chest.RewardCount.resize(3);
		quests.push_back(chest);
	}
}

std::string Quests(Workbench &bench)
{
	auto plan = bench.Read<QuestsPlan>("quests.json");
	std::vector<QuestStatus> quests;
	AddQuestBoard(quests, "Daily", plan.Daily);
	AddQuestBoard(quests, "Weekly", plan.Weekly);
	// Ads have no condition or goal, and their reward lists stay as long as their goods.
	for(size_t number = 1; number <= plan.Ads.size(); ++number) {
		QuestStatus quest;
		quest.Index = "Ads_" + TwoDigits(number);
		quest.Type = "Ads";
		quest.Description = "Quest_" + quest.Index;
		AddGoods(plan.Ads[number - 1], quest.RewardIndex, quest.RewardCount);
		quests.push_back(quest);
	}
	return ToJson(quests);
}
const TableMaker quests("QuestStatus", Quests);

std::string Store(Workbench &bench)
{
	auto plan = bench.Read<StorePlan>("store.json");
	std::vector<StorePackageStatus> packages;
	// Each offer is a pair, the amount first and the price in diamonds second; at() throws if one
	// is left out. Offers are numbered by their place in the row.
	for(const auto &[type, row] : plan.Resources)
		for(size_t number = 1; number <= row.Offers.size(); ++number) {
			StorePackageStatus package;
			package.Index = "Package_" + type + "_" + TwoDigits(number);
			package.PackageType = "Resource";
			package.PackageSubType = type;
			package.Name = "Store_Name_" + type;
			package.Description = "Store_Description";
			package.ResourceIndex = "Store_" + type + "_" + TwoDigits(number);
			package.BaseComponentIndex = {row.Material};
			package.BaseComponentCount = {row.Offers[number - 1].at(0)};
			package.DiamondPrice = row.Offers[number - 1].at(1);
			packages.push_back(package);
		}
	// The index holds only the material, so two daily offers of the same one would share an index
	// even if their amounts differ.
	for(const auto &[text, price] : plan.Daily) {
		const Goods goods = ParseGoods(text);
		StorePackageStatus package;
		package.Index = "Daily_" + goods.Index;
		package.PackageType = "Daily";
		package.Name = "Material_Name_" + goods.Index;
		package.Description = "Store_Description";
		package.BaseComponentIndex = {goods.Index};
		package.BaseComponentCount = {goods.Count};
		package.DiamondPrice = price;
		packages.push_back(package);
	}
	for(const StoreCarrierPlan &carrier : plan.Carriers) {
		constexpr size_t kComponents = 8; // the carrier and seven more
		// The plan knows the carrier by her model, while the package hands her out by her index.
		const ShipPlan &ship = bench.ShipByModel(carrier.Model);
		StorePackageStatus package;
		package.Index = "Package_" + carrier.Model;
		package.PackageType = "Premium";
		package.PackageSubType = ship.Nation == "us" ? "CV_US" : "CV_JP";
		package.Name = "Ship_Name_" + carrier.Model;
		package.Description = "Store_Name_Premium";
		package.PurchaseLimitCount = 1;
		package.DiamondPrice = carrier.Price;
		package.BaseComponentIndex = {ship.Index()};
		package.BaseComponentCount = {1};
		// The bonus is added behind the ship, so the carrier herself stays the first component.
		// The lists are then filled to eight with "null" and 0, and anything beyond eight is lost.
		AddGoods(carrier.Bonus, package.BaseComponentIndex, package.BaseComponentCount);
		package.BaseComponentIndex.resize(kComponents, "null");
		package.BaseComponentCount.resize(kComponents);
		packages.push_back(package);
	}
	return ToJson(packages);
}
const TableMaker store("StorePackageStatusList", Store);

// The back end puts the running year in place of this one.
const std::string kEveryYear = "2000";

// Makes one run of a season. A plan with several spans of days gives one event for each, alike but
// for dates and index.
EventStatus_Basic Season(const Workbench &bench, const SeasonPlan &plan, const std::string &days)
{
	EventStatus_Basic event;
	// Days are two groups of four digits with one character between them: "1001-1031" gives
	// "20001001" and "20001031".
	event.StartDate = kEveryYear + days.substr(0, 4);
	event.EndDate = kEveryYear + days.substr(5);
	// The start date keeps several runs of one season apart, so two runs can't begin on the same
	// day.
	event.Index = "Event_" + plan.Name + "_" + event.StartDate;
	event.EventType = plan.Type;
	event.Name = "Event_" + plan.Name + "_Name";
	event.Description = "Event_" + plan.Name + "_Description";
	event.ImageResource = "Event_" + plan.Name;
	event.Rule = {"Event_Rule_Battle", "Event_Rule_" + plan.Name, plan.Type == "PointAcc" ? "Event_Rule_Mail" : "Event_Rule_End"};
	// The condition and value at the same position belong together, as do the entries of the five
	// reward lists below.
	for(const auto &[condition, points] : plan.Points) {
		event.PointCondition.push_back(condition);
		event.PointValue.push_back(points);
	}
	for(const SeasonRewardPlan &reward : plan.Rewards) {
		// Each reward is added alone, so that back() on the next line is the index just added and
		// its type can be told.
		AddGoods({reward.Goods}, event.RewardIndex, event.RewardCount);
		event.RewardType.push_back(bench.HasShip(event.RewardIndex.back()) ? "Warship" : "Material");
		event.RewardPoint.push_back(reward.Points);
		event.RewardLimitCount.push_back(reward.Limit);
	}
	return event;
}

// Makes an event without dates, points or limits. Its rewards are all of type Material, so a ship
// among the goods would get the wrong type.
EventStatus_Basic Standing(const std::string &index, const std::string &name, const std::vector<std::string> &goods)
{
	EventStatus_Basic event;
	event.Index = index;
	event.EventType = name;
	event.Name = "Event_" + name + "_Name";
	event.Description = "Event_" + name + "_Description";
	event.ImageResource = "Event_" + name;
	event.RewardType.assign(goods.size(), "Material");
	AddGoods(goods, event.RewardIndex, event.RewardCount);
	return event;
}

std::string Events(Workbench &bench)
{
	auto plan = bench.Read<EventsPlan>("events.json");
	EventStatus events;
	auto add = [&](EventStatus_Basic event) {
		events.EventStatusList.push_back(std::make_shared<EventStatus_Basic>(std::move(event)));
	};
	add(Standing("Event_001", "Attendance", plan.Attendance)); // the first entry is never a limited event
	add(Standing("Flagship", "Flagship", plan.Flagship));
	for(const SeasonPlan &season : plan.Seasons)
		for(const std::string &days : season.Days)
			add(Season(bench, season, days));
	for(const auto &[number, percent] : plan.Boosts) {
		auto boost = std::make_shared<EventStatus_Boost>();
		// The plan's key is text, and stoi throws if it doesn't begin with a number. The names
		// come from the number: "7" gives the same ones as "07".
		boost->Number = std::stoi(number);
		boost->Name = boost->Description = boost->Resource = "Event_Boost_" + TwoDigits(size_t(boost->Number));
		boost->Calculate = "Per_Multiply";
		boost->Value = percent;
		events.BoostEventStatusList.push_back(boost);
	}
	return ToJson(events);
}
const TableMaker events("EventStatus", Events);
const TableMaker refresh("ServerRefreshData", Written<ServerRefreshData>("ServerRefreshData.json"));

} // namespace
