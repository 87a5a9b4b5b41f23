/*
 * Turns the source plans' written forms into values and names that table makers can use.
 * ParseGoods splits one amount of goods, and AddGoods runs it over a list to fill the two parallel
 * columns that tables keep. The name helpers take indices counted from 0, and the rows at the end
 * list the fields of the plan structs.
 */
#include "tools/tables/plans.h"

#include "engine/data/json.h"

Goods ParseGoods(const std::string &text)
{
	size_t space = text.find(' ');
	// The first space must have digits alone before it and something after it, so "20
	// Resource_002" passes with space at 2, while " 5", "x 5" and "20 " are refused. Without a
	// space, find gives npos, which is no less than size() - 1 even for an empty text, where that
	// wraps around.
	if(space == 0 || space >= text.size() - 1 || text.find_first_not_of("0123456789") != space)
		throw DataError("not an amount of goods: \"" + text + "\"");
	return {text.substr(space + 1), std::stoi(text)};
}

void AddGoods(const std::vector<std::string> &texts, std::vector<std::string> &indices, std::vector<int> &counts)
{
	// Both lists are appended to, never cleared. The text is parsed before either push, so a
	// malformed one throws while they still have as many entries as each other.
	for(const std::string &text : texts) {
		const Goods goods = ParseGoods(text);
		indices.push_back(goods.Index);
		counts.push_back(goods.Count);
	}
}

std::string EscortMap(size_t chapter) { return "Escort_" + std::to_string(chapter + 1); }

std::string EscortStage(size_t chapter)
{
	const std::array routes{"Atlantic", "Pacific", "Philippines", "Caribbean", "Mediterranean"};
	// The order of the routes is that of the chapters: 0 gives "SupplyRoute_Atlantic". From 5 on,
	// at() throws std::out_of_range.
	return std::string("SupplyRoute_") + routes.at(chapter);
}

// Pads but never cuts: 7 gives "07", 12 gives "12" and 100 stays "100".
std::string TwoDigits(size_t number) { return (number < 10 ? "0" : "") + std::to_string(number); }

// The names must match the members in plans.h. Goods has no row, since plans hold it as text for
// ParseGoods.
RECORD(GhostPlan, Type, Models)
RECORD(InstallationPlan, Index, Category, Size, Survivability, Armor, Calibre, Barrels, Turrets, AntiAir, Aircraft, Ship)
RECORD(AircraftPlan, Country, Type, Grade, Name, Knots, Npc)
RECORD(PartPlan, Index, Fits, Effects)
RECORD(ModulePlan, From, Equip, Effect)
RECORD(CrewPlan, Effects, With)
RECORD(CommanderSkillPlan, Effect, For, Line, Per)
RECORD(CommanderPlan, Type, Country, Rank, Resource, Price, Battles, Skills)
RECORD(WearPlan, Name, Model, Effect, Resource, Price)
RECORD(CustomizationPlan, Schemes, Signals, Flags)
RECORD(BonusPlan, Name, Effect, For, Amount, Steps)
RECORD(BonusesPlan, Synergies, Consumables, WarEfforts)
RECORD(CarrierYardPlan, ConditionLevel, BuildTime, BuildPrice, Rewards)
RECORD(EmblemPlan, Category, Name, Resource, Counter, Price)
RECORD(QuestPlan, Counter, Goal, Anchors)
RECORD(QuestChestPlan, Anchors, Goods)
RECORD(QuestBoardPlan, Quests, Chests)
RECORD(QuestsPlan, Daily, Weekly, Ads)
RECORD(StoreRowPlan, Material, Offers)
RECORD(StoreCarrierPlan, Model, Price, Bonus)
RECORD(StorePlan, Resources, Daily, Carriers)
RECORD(SeasonRewardPlan, Goods, Points, Limit)
RECORD(SeasonPlan, Name, Type, Days, Points, Rewards)
RECORD(EventsPlan, Attendance, Flagship, Seasons, Boosts)
RECORD(FrontStagePlan, Level, Route, Sea, Mission, Fleets, OnTheWay)
RECORD(FrontChapterPlan, Navies, Stages)
RECORD(FrontsPlan, Routes, Chapters)
RECORD(DailyPlan, Name, Time, Targets, Reward, Basic, Bonus, BonusAmounts)
RECORD(BermudaPlan, Level, Grades, Ship, Crew, Container, Key, Diamonds)
RECORD(EscortStagePlan, Level, Time, Risk, Experience, Goods)
RECORD(EscortPlan, Sea, Raiders, Stages)
RECORD(ModesPlan, Daily, Bermuda, BermudaSeas, BermudaFleets, Escort, Ranked)
RECORD(TutorialPlan, Number, Scene, Reward)
