// The limits of the production rules, and what the screens never offer and the back end must refuse.

#include <gtest/gtest.h>

#include "rules/dockyard.h"
#include "rules/items.h"
#include "rules/train_station.h"
#include "rules/workshops.h"
#include "tests/content/delivered.h"

namespace {

const DateTime kNow = DateTime::Of(2026, 5, 1, 12);

// The world is a member, so each test starts with one of its own, and changes to tables or stocks
// do not reach the next test.
struct ProductionRules : testing::Test, Delivered {
	World world;
};

TEST_F(ProductionRules, ADockIsChargedByTheTimeLeftAndGivesOnce)
{
	Player.BuildingData.DockyardData.SlotDataList.resize(1);
	// The job ends 1000 seconds after kNow. Finishing it at once costs more than the 2 in stock,
	// but with 384 seconds left it costs 1.
	SetDockJob(0, {"Part", "MainGun_001", 1, kNow.AddSeconds(1000), kNow});
	ResourceStack("Resource_002").Count = 2;
	EXPECT_FALSE(FinishDockJob(0, "Part", kNow));
	// A dock that builds a part has no overhaul to cancel.
	EXPECT_FALSE(CancelOverhaul(0));
	EXPECT_TRUE(FinishDockJob(0, "Part", kNow.AddSeconds(616)));
	EXPECT_EQ(ResourceCount("Resource_002"), 1);
	// The job was cleared when it paid out, so asking again gives nothing, even long after its
	// end.
	EXPECT_FALSE(FinishDockJob(0, "Part", kNow.AddDays(1)));
}

TEST_F(ProductionRules, AShipIsDismantledOnceAndNotWhileLocked)
{
	const Ref<PossessionShip> ship = MakeShip("Destroyer_us_Fletcher");
	AddShip(ship);
	EXPECT_FALSE(Dismantle("Ship", {ship->InstanceId, ship->InstanceId}, kNow));
	ship->isLock = true;
	EXPECT_FALSE(Dismantle("Ship", {ship->InstanceId}, kNow));
	ship->isLock = false;
	DisassembleResource &yield =
	        *FindBy(Tables.BuildingStatus.DockyardStatus.DisassembleResourceList, &DisassembleResource::Type, "Ship");
	// One entry per grade in each list. A ship of grade 2 gives the second of each: 2 wrecks, 20
	// gold and 7 of Resource_201.
	yield = {"Ship", {1, 2, 3, 4, 5}, {10, 20, 30, 40, 50}, {6, 7, 8, 9, 10}};
	ship->Grade = 2;
	EXPECT_TRUE(Dismantle("Ship", {ship->InstanceId}, kNow));
	EXPECT_EQ(std::tuple(ResourceCount("Wreck_001"), ResourceCount("Resource_001"), ResourceCount("Resource_201")),
	          std::tuple(2, 20, 7));
	EXPECT_FALSE(FindShip(ship->InstanceId));
}

TEST_F(ProductionRules, OnlyOfferedRunsStartAndOnlyArrivedOnesUnload)
{
	TrainStationData &station = Player.BuildingData.TrainStationData;
	station.TrainList.resize(4);
	station.TrainSlot = 1;
	Tables.BuildingStatus.TrainStationStatus.Gold = {999};
	const TrainData run{"GoldMaterial", kNow, 7200, 0.5f};
	// One line is open, so only index 0 may start a run. The run itself is sound, which leaves the
	// line as the reason for the refusal.
	EXPECT_FALSE(StartRun(1, run) || StartRun(kPremiumTrainLine, run) || StartRun(-1, run));
	// Here the line is right, but a duration of 1 second and a share of -3 are not on offer.
	EXPECT_FALSE(StartRun(0, {"Other", kNow, 1, 0.5f}) || StartRun(0, {"Other", kNow, 7200, -3}));
	Tables.BuildingStatus.TrainStationStatus.UnlockPrice = {100, 250};
	// The first line needs no price, so with one line open the next costs the first entry.
	EXPECT_EQ(NextLinePrice()[0].Count, 100);
	ASSERT_TRUE(StartRun(0, run));
	EXPECT_FALSE(UnloadRun(0, true, false, kNow.AddSeconds(7199)));
	ResourceStack("Resource_001").Count = 0;
	EXPECT_TRUE(UnloadRun(0, true, false, kNow.AddSeconds(7200)));
	// Half of 999 is 499.5, which is rounded to 500 and then tripled. Tripling first would give
	// 1499.
	EXPECT_EQ(ResourceCount("Resource_001"), 1500);
}

TEST_F(ProductionRules, PlatesStayWithinWhatCanBeDrawn)
{
	// The stores hold the exact price of two units, so a third cannot be paid.
	for(const ResourcePrice &part : PlatePrice(2, kNow))
		ResourceStack(part.Index).Count = part.Count;
	auto produce = [](const char *grade, int count, int units) {
		OrderedMap<int> plates;
		plates[grade] = count;
		return ProducePlates(units, plates, kNow);
	};
	// For two units 21 plates are too many and 11 too few, and Resource_002 is no plate at all.
	EXPECT_FALSE(produce("Plate_003", 21, 2) || produce("Plate_003", 11, 2) || produce("Resource_002", 12, 2));
	EXPECT_FALSE(produce("Plate_003", 0, 0) || produce("Plate_003", 18, 3));
	EXPECT_TRUE(produce("Plate_003", 20, 2));
	EXPECT_EQ(ResourceCount("Plate_003"), 20);
	// Experience goes by the units, 8 for each, and not by the 20 plates drawn.
	EXPECT_EQ(Player.PlayerData.Experience, 2 * 8);
}

TEST_F(ProductionRules, AShipAndAConsumablesNextLevelHaveTheirOwnPrices)
{
	BuildingStatus &table = Tables.BuildingStatus;
	ProduceResource &ship = *FindBy(table.DockyardStatus.ProduceResource, &ProduceResource::Type, "Ship");
	ship.Stone = 10;
	ship.Wood = 20;
	ship.Gold = 30;
	const Price price = BuildPrice("Ship");
	// The order is part of the contract: stone, wood, gold. Other code reads the gold as the third
	// entry.
	EXPECT_EQ(std::tuple(price[0].Count, price[1].Count, price[2].Count), std::tuple(10, 20, 30));

	table.LabStatus.ResearchBook = {0, 100, 300};
	ConsumableStatus shells;
	shells.Index = "Consumable_001";
	shells.BookFactor = 1;
	// The present level is the index into the table, so level 1 pays the second entry, 100.
	for(const auto &[level, books] : {std::pair(1, 100), {2, 300}}) {
		Player.BuildingData.LabData.ConsumableLevel[shells.Index] = level;
		EXPECT_EQ(ConsumableLevelPrice(shells)[0].Count, books) << level;
	}
}

TEST_F(ProductionRules, APartIsDrawnByTheOddsOfItsOwnType)
{
	using Odds = std::vector<float> PartPercentageStatus::*;
	PartPercentageStatus &odds = Tables.BuildingStatus.DockyardStatus.PartPercentageStatus;
	// Pairs each type with a pointer to its own column of odds, because the names of the two do
	// not always agree.
	for(const auto &[type, own] : {std::pair<const char *, Odds>("MainGun", &PartPercentageStatus::MainCannon),
	                               {"SecondaryGun", &PartPercentageStatus::SubCannon},
	                               {"Torpedo", &PartPercentageStatus::Torpedo},
	                               {"AAGun", &PartPercentageStatus::AntiAir},
	                               {"Armor", &PartPercentageStatus::Armor},
	                               {"Module", &PartPercentageStatus::Module}}) {
		// With all other odds cleared, only grade 2 of this type can be drawn, so a random draw
		// has a certain result.
		odds = {};
		odds.*own = {0, 1};
		const DrawnPart part = DrawPart();
		EXPECT_EQ(FindIndex(Tables.PartStatusList, part.Index)->EquipmentType, type);
		EXPECT_EQ(part.Grade, 2);
	}
}

TEST_F(ProductionRules, AnAnalysisTakesTwiceAsLongForEachGrade)
{
	// 30 minutes, doubled for each grade above the first: grade 5 takes 30 * 16 = 480.
	for(const auto &[grade, minutes] : {std::pair(1, 30), {2, 60}, {3, 120}, {5, 480}})
		EXPECT_EQ(AnalysisSeconds(grade), minutes * 60) << grade;
}

TEST_F(ProductionRules, FiveShipsForDiamondsCostFiveTimesOne)
{
	Player.PlayerData.ShipInventory = 5;
	const int price = Tables.BuildingStatus.DockyardStatus.QuickProducePrice;
	// Six times the price pays for five ships and then one more, down to exactly 0.
	ResourceStack("Resource_002").Count = 6 * price;
	for(const auto &[ships, left] : {std::pair(5, price), std::pair(1, 0)}) {
		EXPECT_TRUE(PayEmergency(ships, kNow));
		EXPECT_EQ(ResourceCount("Resource_002"), left);
	}
}

TEST_F(ProductionRules, ARichPlayerStaysRich)
{
	MaterialData &gold = ResourceStack("Resource_001");
	// Adding 1000 would pass the largest int, and signed overflow is undefined, so the sum has to
	// stop at the maximum.
	gold.Count = std::numeric_limits<int>::max() - 47;
	EXPECT_TRUE(ChangeResource(gold, 1000, true, kNow));
	EXPECT_EQ(gold.Count, std::numeric_limits<int>::max());
}

// The tables are set to round figures, so that each effect can be told from the others.
struct ProductionBonuses : ProductionRules {
	ProductionBonuses()
	{
		BuildingStatus &table = Tables.BuildingStatus;
		for(const Ref<ProduceResource> &row : table.DockyardStatus.ProduceResource) {
			row->Gold = 1000;
			row->Time = 3600;
		}
		table.DockyardStatus.OverhaulTime = {3600};
		table.DockyardStatus.OverhaulFactor = {1.5f, 1, 0.5f};
		table.TrainStationStatus.Gold = {100};
		table.FactoryStatus.PlatePriceWood = 60;
		table.FactoryStatus.ConsumablePrice = 150;
		table.FactoryStatus.First = {10};
		table.LabStatus.ConsumableReduce = {7};
		table.LabStatus.ConsumableCount = {5};
		table.LabStatus.ResearchBook = {200};
		consumable.BookFactor = 1;
		battleship.Category = "BB";
		ResourceStack("Resource_001").Count = 1200;
	}
	void Boost(int number, float percent)
	{
		// A boost does not count at the very second it starts, so it is started one second early
		// to be at work at kNow. Every other boost is set to 0 to keep it out of the figures.
		Tables.ServerRefreshData.EventBuffNum = number;
		Tables.ServerRefreshData.EventBuffLastTime = kNow.AddSeconds(-1);
		for(const Ref<EventStatus_Boost> &boost : Tables.Event.BoostEventStatusList)
			boost->Value = boost->Number == number ? percent : 0;
	}
	void Research(const char *perk, float value)
	{
		// Replaces the list, so that only one perk is at work at a time.
		Player.BuildingData.NavalCommandData.WarEffortList = {perk};
		FindIndex(Tables.WarEffortStatusList, perk)->Value = value;
	}
	// All that boosts and perks can change.
	std::map<std::string, int> Figures(DateTime time) const
	{
		return {{"ship time", BuildSeconds("Ship", time)},
		        {"part time", BuildSeconds("Part", time)},
		        {"build gold", BuildPrice("Part")[2].Count},
		        {"overhaul time", OverhaulSeconds(battleship, time)},
		        {"cargo shown", PlainCargo(0, allGold)[0].Count},
		        {"cargo tripled", ArrivedCargo(0, allGold, true, time)[0].Count},
		        {"books", ConsumableLevelPrice(consumable)[0].Count},
		        {"plate wood", PlatePrice(2, time)[1].Count},
		        {"best plates", int(PlateGradeOdds()[2])},
		        {"consumable gold", ConsumablePrice(1, time).Count},
		        {"consumable units", MostConsumableUnits(time)},
		        {"consumables", ConsumableYield(3)}};
	}
	std::map<std::string, int> PlainBut(std::map<std::string, int> changed) const
	{
		// insert leaves keys that are already there, so the changed figures win and the plain ones
		// fill the rest. 186 is 200 books less 7 percent. 139 is 150 gold less 7 percent, cut down
		// from 139.5, and 1200 gold buy 8 such units.
		changed.insert({{"ship time", 3600},
		                {"part time", 3600},
		                {"build gold", 1000},
		                {"overhaul time", 5400},
		                {"cargo shown", 100},
		                {"cargo tripled", 300},
		                {"books", 186},
		                {"plate wood", 120},
		                {"best plates", 10},
		                {"consumable gold", 139},
		                {"consumable units", 8},
		                {"consumables", 15}});
		return changed;
	}

	ConsumableStatus consumable;
	PossessionShip battleship;
	const TrainData allGold{"GoldMaterial", kNow, 7200, 0};
};

TEST_F(ProductionBonuses, ABoostChangesItsOwnFiguresForThreeDays)
{
	const std::tuple<int, float, std::map<std::string, int>> boosts[] = {
	        {7, -20, {{"ship time", 2880}}},
	        {8, -20, {{"part time", 2880}}},
	        {9, -50, {{"overhaul time", 2700}}},
	        {12, -50, {{"plate wood", 60}}},
	        {13, 100, {{"consumable gold", 278}, {"consumable units", 4}}},
	        {14, 50, {{"cargo tripled", 450}}}};
	for(const auto &[number, percent, changed] : boosts) {
		Boost(number, percent);
		const DateTime start = Tables.ServerRefreshData.EventBuffLastTime, end = start.AddDays(3);
		// The boost holds strictly between its two limits: it counts in the last second, but
		// neither at the start nor at the end itself.
		EXPECT_EQ(Figures(end.AddSeconds(-1)), PlainBut(changed)) << number;
		EXPECT_EQ(Figures(start), PlainBut({})) << number;
		EXPECT_EQ(Figures(end), PlainBut({})) << number;
	}
}

TEST_F(ProductionBonuses, APerkChangesItsOwnFiguresAndComesBeforeTheBoost)
{
	// Perks work in different ways. Some add a plain amount, such as 100 gold or 600 seconds less,
	// others a percentage: 186 books less a tenth are 167. Of 2.7 more consumables 2 count, so
	// three units give 3 * 7 = 21.
	const std::tuple<const char *, float, std::map<std::string, int>> perks[] = {
	        {"WarEffort_000", -100, {{"build gold", 900}}},
	        {"WarEffort_001", 7, {{"cargo shown", 107}, {"cargo tripled", 321}}}, // double precision would add 8
	        {"WarEffort_002", -10, {{"books", 167}}},
	        {"WarEffort_004", 2.7f, {{"consumables", 21}}},
	        {"WarEffort_009", 20, {{"best plates", 12}}},
	        {"WarEffort_108", -600, {{"overhaul time", 4800}}}};
	for(const auto &[perk, value, changed] : perks) {
		Research(perk, value);
		EXPECT_EQ(Figures(kNow), PlainBut(changed)) << perk;
	}
	// The last perk of the list is still at work, so it must stay last. 5400 - 600 = 4800, and
	// half of that is 2400. With the boost first it would be 2100.
	Boost(9, -50);
	EXPECT_EQ(OverhaulSeconds(battleship, kNow), 2400);
}

TEST_F(ProductionBonuses, AnOverhaulGoesByTheClass)
{
	PossessionShip ship;
	// The base of 3600 seconds is multiplied by 1.5 for a battleship, 1 for a cruiser and 0.5 for
	// a destroyer.
	for(const auto &[category, seconds] : {std::pair("BB", 5400), {"CL", 3600}, {"DD", 1800}}) {
		ship.Category = category;
		EXPECT_EQ(OverhaulSeconds(ship, kNow), seconds) << category;
	}
}

} // namespace
