// What the screens never offer and the back end must refuse, and the limits of each rule.

#include <gtest/gtest.h>

#include "rules/aircraft_research.h"
#include "rules/carrier_build.h"
#include "rules/fitting.h"
#include "rules/growth.h"
#include "rules/items.h"
#include "rules/materials.h"
#include "specs/ship_list.h"
#include "tests/content/delivered.h"

namespace {

// Every rule here takes the time as an argument, so a test moves the clock by passing kNow plus
// some seconds and nothing depends on the day it runs.
const DateTime kNow = DateTime::Of(2026, 5, 1, 12);

// Each helper adds one item to the player and returns a reference to it. The lists hold pointers,
// so the reference outlives later additions to the list, but not the removal of the item itself.
// Tests therefore copy an id before a call that uses the item up.
struct EquipmentRules : testing::Test, Delivered {
	World world;

	PossessionShip &Ship(const std::string &index, int completeness)
	{
		const Ref<PossessionShip> ship = MakeShip(index, completeness);
		AddShip(ship);
		return *ship;
	}
	PossessionPart &Part(const std::string &index, int grade = 1)
	{
		// Part, Crew and Module rely on the add functions putting the new item at the end of the
		// list, where back() picks it up.
		AddPart(MakePart(index, grade, kNow));
		return *Player.PartList.back();
	}
	PossessionCrew &Crew(const std::string &index)
	{
		AddCrew(MakeCrew(index));
		return *Player.CrewList.back();
	}
	ModernizationData &Module(const std::string &index, int grade)
	{
		AddModule(MakeModule(index, grade));
		return *Player.ModernizationList.back();
	}
	// Sets the count and does not add to it, so a test can call it again to return to a known
	// stock.
	void Stock(const char *material, int count) { ResourceStack(material).Count = count; }
	const MaterialStatus &Material(const char *index) { return *FindIndex(Tables.MaterialStatusList, index); }
	// Reads the calculated figures and not the ship's own record, so a change here shows that a
	// rule also refreshed the calculation.
	static auto Damage(const PossessionShip &ship) { return CalculationOf(ship.InstanceId)->m_ShipSpecStatus->MainGun.Damage; }
	int Counter(const char *name) { return Player.AnalyticsStatus.Get(name); }
};

} // namespace

TEST_F(EquipmentRules, SlotsTakeOnlyWhatTheShipCanCarry)
{
	PossessionShip &ship = Ship("BattleShip_jp_Nagato", 2), &carrier = Ship("Carrier_us_Langley", 1);
	const std::string gun = Part("MainGun_001").InstanceId, otherGun = Part("MainGun_002").InstanceId,
	                  torpedo = Part("Torpedo_001").InstanceId, armor = Part("Armor_001").InstanceId;
	// Refused in turn are two main guns, one gun in two slots, a torpedo on this battleship, armor
	// in the third slot, an id nobody owns, and a list shorter than the four slots.
	const SlotList refused[] = {{gun, otherGun, "0", "0"}, {gun, gun, "0", "0"},        {torpedo, "0", "0", "0"},
	                            {gun, "0", armor, "0"},    {"nobody's", "0", "0", "0"}, {gun}};
	for(const SlotList &slots : refused)
		EXPECT_FALSE(FitParts(ship.InstanceId, slots)) << ToJson(slots);
	// A refusal must leave the ship as she was. The armor refused in the third slot is then taken
	// in the second, so it was the slot that was wrong and not the part.
	EXPECT_EQ(ship.EquipList, SlotList(4, "0"));
	EXPECT_TRUE(FitParts(ship.InstanceId, {gun, armor, "0", "0"}));

	const std::string crew = Crew("Crew_001").InstanceId;
	// The next test puts the same crew into the first slot of a battleship. Here the second slot
	// is what fails on the battleship, and the ship herself is what fails on the carrier.
	EXPECT_FALSE(FitCrews(ship.InstanceId, {"0", crew}));
	EXPECT_FALSE(FitCrews(carrier.InstanceId, {crew, "0"}));

	SlotList deck(6, "0");
	for(const char *stranger : {"Aircraft_JP_F_1", "Aircraft_US_F_2"}) {
		deck[0] = stranger;
		EXPECT_FALSE(LoadAircraft(carrier.InstanceId, deck)) << stranger;
	}
	// A deck names types and not single aircraft, so one type may fill two slots. The same type in
	// the sixth slot makes the whole deck refused on this carrier.
	deck[0] = deck[1] = "Aircraft_US_F_1";
	EXPECT_TRUE(LoadAircraft(carrier.InstanceId, deck));
	deck[5] = deck[0];
	EXPECT_FALSE(LoadAircraft(carrier.InstanceId, deck));

	// Empty module slots are written as "" and there are five of them, unlike parts and crews,
	// whose empty slots are "0".
	const SlotList modules{Module("Modernization_001", 1).InstanceId, "", "", "", ""};
	EXPECT_TRUE(FitModules(ship.InstanceId, modules));
	EXPECT_EQ(ship.ModernizationList, modules);

	// A ship counts her fleet from one, with 0 for none, while an escort counts from zero. Both
	// values here mean the first fleet, and a ship at sea may not even be stripped of her parts.
	ship.Fleet = 1;
	const auto convoy = std::make_shared<EscortData>(1, 1);
	convoy->Fleet = 0;
	convoy->StartTime = kNow;
	Player.BuildingData.PortData.EscortList.push_back(convoy);
	EXPECT_FALSE(FitParts(ship.InstanceId, SlotList(4, "0")));
}

TEST_F(EquipmentRules, AnItemIsTakenFromWhereItStillServes)
{
	PossessionShip &first = Ship("BattleShip_jp_Nagato", 1), &second = Ship("BattleShip_jp_Kongo", 1);
	PossessionPart &gun = Part("MainGun_002", 5);
	const auto bare = Damage(first);
	ASSERT_TRUE(FitParts(first.InstanceId, {gun.InstanceId, "0", "0", "0"}));
	EXPECT_GT(Damage(first), bare);
	// The second ship asks for exactly what the first one carries. The part moves over, and the
	// first ship is emptied and recalculated although the call never named her.
	ASSERT_TRUE(FitParts(second.InstanceId, first.EquipList));
	EXPECT_EQ(first.EquipList[0], "0");
	EXPECT_EQ(Damage(first), bare);
	// Her own write comes last, and leaves the part where it is now.
	ASSERT_TRUE(FitParts(first.InstanceId, SlotList(4, "0")));
	EXPECT_EQ(gun.EquipShipID, second.InstanceId);

	Player.BuildingData.AcademyData.Level = 1;
	const std::string crew = Crew("Crew_001").InstanceId;
	// A crew serves in one place at a time, and the latest wish wins: training takes it off the
	// ship, and fitting it to the other ship takes it out of training.
	ASSERT_TRUE(FitCrews(first.InstanceId, {crew, "0"}));
	ASSERT_TRUE(SetTraining({crew}));
	EXPECT_EQ(first.CrewList[0], "0");
	ASSERT_TRUE(FitCrews(second.InstanceId, {crew, "0"}));
	EXPECT_TRUE(Player.BuildingData.AcademyData.TrainingList.empty());
	EXPECT_FALSE(SetTraining({crew, crew}));
}

TEST_F(EquipmentRules, APartGrowsToItsTopAndItsShipWithIt)
{
	PossessionShip &ship = Ship("BattleShip_jp_Nagato", 1);
	PossessionPart &gun = Part("MainGun_002"), &food = Part("Armor_001", 5);
	// Feeding removes this part from the player, so its id is copied now and the reference must
	// not be used afterwards.
	const std::string foodId = food.InstanceId;
	gun.Level = 8;
	food.Level = kTopPartLevel;
	ASSERT_TRUE(FitParts(ship.InstanceId, {gun.InstanceId, "0", "0", "0"}));
	const auto before = Damage(ship);

	// Experience for a grade 5 part, one entry per level. Level 3 reads the third entry, 40, and
	// the top level reads the last, 9999. GrowthOf only foretells this and leaves the food in
	// place.
	FindBy(Tables.PartTable.Exp, &ValueContainer::Type, "5")->Price = {10, 20, 40, 80, 160, 320, 640, 1280, 2560, 9999};
	for(const auto &[level, gained] : {std::pair(1, 10), {3, 40}, {kTopPartLevel, 9999}}) {
		food.Level = level;
		EXPECT_EQ(GrowthOf(gun, {foodId}).Gained, gained);
	}
	EXPECT_FALSE(FeedPart(gun.InstanceId, {foodId}, kNow)) << "no gold";
	// One feeding costs 100, so with 250 in stock the next refusals come from the food itself:
	// listed twice, the part fed to itself, or locked.
	Stock("Resource_001", 250);
	EXPECT_FALSE(FeedPart(gun.InstanceId, {foodId, foodId}, kNow));
	EXPECT_FALSE(FeedPart(gun.InstanceId, {gun.InstanceId}, kNow));
	food.isLock = true;
	EXPECT_FALSE(FeedPart(gun.InstanceId, {foodId}, kNow));
	food.isLock = false;

	ASSERT_TRUE(FeedPart(gun.InstanceId, {foodId}, kNow));
	// From level 8, 9999 points lead far past the top. The level stops at 10 and the surplus is
	// dropped, not kept as experience.
	EXPECT_EQ(std::pair(gun.Level, gun.Experience), std::pair(10, 0));
	EXPECT_EQ(ResourceCount("Resource_001"), 150);
	// Counts levels gained, 8 to 10, and not feedings, while the achievement for level 10 is noted
	// once.
	EXPECT_EQ(Counter("PartLevelUpCount"), 2);
	EXPECT_EQ(Counter("AchievePartLevel(10)"), 1);
	EXPECT_FALSE(FindInstance(Player.PartList, foodId));
	EXPECT_GT(Damage(ship), before);

	// Resource_203 is still lacking. The price has to be checked as a whole before the first
	// material is taken, or the plates would be gone without an improvement.
	Stock("Plate_001", 9999);
	Stock("Resource_202", 99999);
	EXPECT_FALSE(ImprovePart(gun.InstanceId, kNow));
	EXPECT_EQ(ResourceCount("Plate_001"), 9999) << "nothing is paid while anything is lacking";
	Stock("Resource_203", 99999);
	// The loop would also end when a material ran out, so the stocks must be large enough for the
	// top level to be what stops it.
	while(ImprovePart(gun.InstanceId, kNow)) {
	}
	EXPECT_EQ(gun.EnhanceLevel, kTopEnhancement);
}

TEST_F(EquipmentRules, BetterPartsAreImprovedWithBetterPlates)
{
	std::string plates;
	// The last digit of the plate's index is collected for each grade: grades 1 and 2 use
	// Plate_001, grades 3 and 4 Plate_002, grade 5 Plate_003.
	for(int grade = 1; grade <= 5; grade++)
		plates += ImprovementPrice(Part("MainGun_001", grade))[0].Index.back();
	EXPECT_EQ(plates, "11223");
}

TEST_F(EquipmentRules, FoodBeyondTheTopIsTakenAndLost)
{
	Tables.ExpTable.FoodResourceExp[0] = 25;
	FindIndex(Tables.WarEffortStatusList, "WarEffort_008")->Value = 10;
	Player.BuildingData.NavalCommandData.WarEffortList = {"WarEffort_008"};
	Stock("Resource_302", 10);
	// 25 and a tenth more is 27.5, which counts as 28. For 85 points three helpings give 84, so a
	// fourth is needed. 1000 points would need 36, but only the 10 in stock are offered.
	EXPECT_EQ(FoodExperience("Resource_302"), 28);
	EXPECT_EQ(HelpingsFor("Resource_302", 85), 4);
	EXPECT_EQ(HelpingsFor("Resource_302", 1000), 10);

	Stock("Resource_002", 99999);
	ASSERT_TRUE(RecruitCommander("Commander_001", kNow));
	EXPECT_FALSE(RecruitCommander("Commander_001", kNow));
	CommanderData &commander = *Player.CommanderDataList[0];
	commander.Proficiency = 99;
	// One point short of the next level, so that the first helping is enough to reach proficiency
	// 100.
	commander.Experience = ExperienceNeeded(commander) - 1;
	// None, fewer than none, one more than the stock of 10, and a resource that is no food.
	for(auto [food, count] : {std::pair{"Resource_302", 0}, {"Resource_302", -1}, {"Resource_302", 11}, {"Resource_002", 1}})
		EXPECT_FALSE(FeedCommander(commander.Index, food, count, kNow)) << food << count;
	ASSERT_TRUE(FeedCommander(commander.Index, "Resource_302", 3, kNow));
	// Feeding at the top is accepted and the food is spent, yet experience stays 0 and the
	// achievement is not counted a second time.
	EXPECT_TRUE(FeedCommander(commander.Index, "Resource_302", 1, kNow));
	EXPECT_EQ(std::pair(commander.Proficiency, commander.Experience), std::pair(100, 0));
	EXPECT_EQ(Counter("AchieveCommanderProficiency(100)"), 1);
}

TEST_F(EquipmentRules, AModIsATenthOfTheModuleGivenUp)
{
	ModernizationData &module = Module("Modernization_001", 1);
	const std::string consumed = Module("Modernization_002", 3).InstanceId;
	FindIndex(Tables.ModernizationStatusList, "Modernization_002")->Grade = {2, 4, 6, 8, 10};
	module.ModList[0]->isLock = true;
	// Refused are a mod that is locked, an index of 3, and a module given up for its own mod.
	EXPECT_FALSE(ChangeMod(module.InstanceId, 0, consumed));
	EXPECT_FALSE(ChangeMod(module.InstanceId, 3, consumed));
	EXPECT_FALSE(ChangeMod(module.InstanceId, 1, module.InstanceId));
	ASSERT_TRUE(ChangeMod(module.InstanceId, 1, consumed));
	// The mod takes the grade of the module given up, 3. The third entry of its table is 6, and a
	// tenth of that is 0.6.
	EXPECT_EQ(module.ModList[1]->Grade, 3);
	EXPECT_FLOAT_EQ(module.ModList[1]->Value, 0.6f);
	EXPECT_EQ(Player.ModernizationList.size(), 1u);
	module.isLock = true;
	EXPECT_FALSE(DiscardModule(module.InstanceId));
}

TEST_F(EquipmentRules, ResearchGoesInItsOrder)
{
	for(auto [grade, count, chance] : {std::tuple{2, 1, 0.88f}, {3, 10, 2.75f}, {5, 100, 7.02f}, {5, 1000, 49.67f}})
		EXPECT_FLOAT_EQ(TestFlightChance(grade, count), chance);

	const std::string type = "Aircraft_US_F_2";
	// The stores hold ten times each price, so that the refusals below come from the order of the
	// steps and not from want of material.
	for(const ResourcePrice &price : ResearchPrices(type))
		ResourceStack(price.Index).Count = 10 * price.Count;
	EXPECT_FALSE(PayResearchStage(type, kNow)) << "without the type below";
	Player.AircraftList.push_back(std::make_shared<AircraftData>(AircraftData{"Aircraft_US_F_1"}));
	// Even a lucky flight is refused before the earlier stages are paid.
	EXPECT_FALSE(FlyTest(type, 1, true, kNow));
	while(PayResearchStage(type, kNow)) {
	}
	ASSERT_EQ(ResearchOf(type).ResearchProgress, kTestFlightStage);
	AircraftResearchData &research = *FindIndex(Player.BuildingData.LabData.AirCraftResearchDataList, type);
	// A copy of the state before any flight. It is written back after the lucky flight, so the
	// same research can be tried again without luck.
	const AircraftResearchData untested = research;
	ASSERT_TRUE(FlyTest(type, 1, true, kNow));
	EXPECT_EQ(research.ResearchProgress, kResearchStages) << "luck spares all further flights";
	research = untested;

	const int certain = MostTestMaterial(type);
	EXPECT_FALSE(FlyTest(type, 0, true, kNow));
	// True means that the flight took place, not that it succeeded. Material adds up over flights:
	// after certain - 1 only one more is accepted, 2 would overshoot, and that last one completes
	// the research without luck.
	ASSERT_TRUE(FlyTest(type, certain - 1, false, kNow));
	EXPECT_FALSE(TakeIntoService(type));
	EXPECT_FALSE(FlyTest(type, 2, false, kNow));
	ASSERT_TRUE(FlyTest(type, 1, false, kNow));
	ASSERT_TRUE(TakeIntoService(type));
	EXPECT_FALSE(PayResearchStage(type, kNow)) << "it is in service";
}

TEST_F(EquipmentRules, ACarrierMailsEachRewardOnce)
{
	CarrierBuildStatus &carrier = *FindIndex(Tables.CarrierBuildStatusList, "Carrier_jp_Hosho");
	carrier.BuildTime = 1000;
	Stock("Resource_001", 9999999);
	Stock("Plate_001", 50);
	Ship("Carrier_us_Langley", 1);
	EXPECT_FALSE(StartCarrier("Carrier_us_Langley", kNow)) << "she is owned";
	EXPECT_FALSE(StartCarrier("Carrier_us_Ranger", kNow)) << "the one before her is at level 1";
	const CarrierBuildStatus &next = *FindIndex(Tables.CarrierBuildStatusList, "Carrier_us_Ranger");
	FindShip("Carrier_us_Langley")->Level = next.ConditionLevel;
	EXPECT_TRUE(MayBuildCarrier(next));
	ASSERT_TRUE(StartCarrier(carrier.Index, kNow));
	EXPECT_FALSE(StartCarrier(carrier.Index, kNow));

	// The first reward is due after a tenth of the building time, 100 of 1000 seconds. Asking
	// again later is refused because it has been taken.
	EXPECT_FALSE(TakeCarrierReward(0, kNow.AddSeconds(99)));
	EXPECT_TRUE(TakeCarrierReward(0, kNow.AddSeconds(100)));
	EXPECT_FALSE(TakeCarrierReward(0, kNow.AddSeconds(200)));
	EXPECT_FALSE(SpeedUpCarrier("Frontline", 1, kNow));
	// 1000 seconds at 120 each are 8.3 plates, so the ninth is still useful, and the 50 in stock
	// do not raise the limit.
	EXPECT_EQ(MostCarrierMaterial("Plate_001", kNow), 9); // of 120 seconds each
	EXPECT_FALSE(LaunchCarrier(kNow));
	ASSERT_TRUE(SpeedUpCarrier("Plate_001", 9, kNow));
	ASSERT_TRUE(LaunchCarrier(kNow));

	// The first reward was mailed when it was taken, and the launch mails only the others, so the
	// total is exact. New mail goes to the front, hence the first reward is found last.
	ASSERT_EQ(Player.MailDataList.size(), size_t(kCarrierRewards));
	for(size_t slot = 0; slot < kCarrierRewards; slot++)
		EXPECT_EQ(Player.MailDataList[kCarrierRewards - 1 - slot]->ItemCount, carrier.RewardCount[slot]);
	EXPECT_FALSE(LaunchCarrier(kNow));
}

TEST_F(EquipmentRules, TradesKeepToTheStores)
{
	const int cap = StorageCap("Resource_101");
	struct Case {
		Trade (*Of)(const MaterialStatus &);
		const char *Material;
		int Stone, Wood, Most;
	};
	// Stores stand right at a limit. With room for a single unit of stone a wreck may still be
	// broken up once, but not when the store is already over its cap. Eight plates give two
	// upgrades of Plate_001 and none of Plate_003.
	const Case cases[] = {{ExchangeOf, "Resource_101", 199, cap - 125, 1},
	                      {ExchangeOf, "Resource_102", cap - 99, 125, 0},
	                      {BreakUpOf, "Wreck_001", cap - 1, 0, 1},
	                      {BreakUpOf, "Wreck_001", cap + 500, 0, 0},
	                      {UpgradeOf, "Plate_001", 0, 0, 2},
	                      {UpgradeOf, "Plate_003", 0, 0, 0}};
	for(const Case &each : cases) {
		// An accepted trade spends from these stocks, so all of them are set anew for each case.
		for(auto [material, count] : {std::pair{"Resource_101", each.Stone},
		                              {"Resource_102", each.Wood},
		                              {"Resource_001", 99999},
		                              {"Wreck_001", 50},
		                              {"Plate_001", 8},
		                              {"Plate_003", 8}})
			Stock(material, count);
		const Trade trade = each.Of(Material(each.Material));
		EXPECT_EQ(trade.Most, each.Most) << each.Material;
		EXPECT_FALSE(MakeTrade(trade, each.Most + 1, kNow));
		EXPECT_FALSE(MakeTrade(trade, -1, kNow));
		// Where nothing can be traded, Most is 0, and a trade of zero is refused like one of -1.
		EXPECT_EQ(MakeTrade(trade, each.Most, kNow), each.Most > 0);
	}
	Tables.PartTable.CtoBPrice = 100;
	Tables.PartTable.BtoAPrice = 300;
	// Two different figures show that each plate reads its own price: Plate_001 the first,
	// Plate_002 the second.
	EXPECT_EQ(UpgradeOf(Material("Plate_001")).Spends[0].Count, 100);
	EXPECT_EQ(UpgradeOf(Material("Plate_002")).Spends[0].Count, 300);
	EXPECT_TRUE(OpeningPrice(Material("Resource_502"), true).empty()) << "an ad opens only boxes";
	// An empty price is how the rule says that a material cannot be opened. It does not mean free.
	EXPECT_TRUE(OpeningPrice(Material("Resource_001"), false).empty());
}
