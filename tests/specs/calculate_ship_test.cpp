/*
 * Runs O_CalculateShip over small accounts and compares the finished specification with sums that
 * can be done by hand. A base of 100 passes through layers such as parts, paint, crew, commander
 * and research, each a list of lines that count or not by place, target and term. The calculator
 * finds tables, player and any running battle through shared state, so the account must exist
 * before SetData is called. Later tests cover battles, enemies, ranked snapshots and the battle
 * score, which is worked out from a finished specification.
 */
#include "specs/calculate_ship.h"

#include <gtest/gtest.h>

#include "tests/specs/account.h"

namespace {

constexpr const char *kPercent = "Per_Multiply";

// Uses a new calculator for each call, so no layer is left over from an earlier one.
int Survivability(const Ref<PossessionShip> &ship)
{
	O_CalculateShip calculated;
	calculated.SetData(ship);
	return calculated.m_ShipSpecStatus->Hull.Survivability;
}

// One gun and one tube more, whose shots do 100 damage as well.
void ArmFully(O_ShipSpecStatus &type)
{
	SecondaryGunSpec guns;
	TorpedoSpec tubes;
	guns.Size = tubes.Size = {15};
	guns.Damage = tubes.Damage = {100};
	type.SecondaryGun = O_SecondaryGunSpec(guns);
	type.Torpedo = O_TorpedoSpec(tubes);
}

// The order is main gun, secondary gun, torpedo, anti-aircraft gun. at() throws on an empty list,
// so the type must have gone through ArmFully.
std::vector<int> DamageOf(const O_ShipSpecStatus &ship)
{
	return {ship.MainGun.Damage.at(0), ship.SecondaryGun.Damage.at(0), ship.Torpedo.Damage.at(0), ship.AAGun.Damage};
}

} // namespace

TEST(CalculateShip, PercentagesAddUpInALayerAndCompoundAcrossLayers)
{
	TestAccount account;
	account.AddType("BB_1", "BB");
	account.Add(account.tables.CamouflageStatusList, account.Paint("Camo", "Hull", "Survivability", kPercent, 10));
	auto ship = account.AddShip("BB_1");
	account.Equip(*ship, "Hull", "Survivability", kPercent, 10);
	EXPECT_EQ(Survivability(ship), 110);
	// Paint is a layer of its own: 100 x 1.1 x 1.1 = 121. Two parts share one layer, so below 10
	// and 10 add up to 20 % and give 120.
	ship->EquipCamouflage = "Camo";
	EXPECT_EQ(Survivability(ship), 121);
	ship->EquipCamouflage = "Default";
	account.Equip(*ship, "Hull", "Survivability", kPercent, 10);
	EXPECT_EQ(Survivability(ship), 120);
}

TEST(CalculateShip, WholeNumbersDropTheirFractionAfterEachLayer)
{
	TestAccount account;
	account.AddType("BB_1", "BB").Hull.Deception = 100;
	account.Add(account.tables.FlagStatusList, account.Paint("Flag", "Hull", "Survivability", kPercent, 10));
	account.Add(account.tables.SignalStatusList, account.Paint("Signal", "Hull", "Deception", kPercent, 10));
	auto ship = account.AddShip("BB_1");
	ship->EquipFlag = "Flag";
	ship->EquipSignal = "Signal";
	account.Equip(*ship, "Hull", "Survivability", "Float_Plus", 5);
	account.Equip(*ship, "Hull", "Deception", "Float_Plus", 5);
	O_CalculateShip calculated;
	calculated.SetData(ship);
	// Survivability is a whole number and loses the half. Deception keeps it, and so shows the
	// order: parts come before the signal, (100 + 5) x 1.1 = 115.5, where the reverse would give
	// 115.
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.Survivability, 115);
	EXPECT_FLOAT_EQ(calculated.m_ShipSpecStatus->Hull.Deception, 115.5f);
}

TEST(CalculateShip, LinesCountForTheirPlaceAndTarget)
{
	TestAccount account;
	account.AddType("BB_1", "BB");
	auto ship = account.AddShip("BB_1");
	FleetData fleet = FleetData::MakeEmpty();
	fleet.ShipList[1] = fleet.FlagShipID = ship->InstanceId;
	fleet.Commander = "C";
	account.Add(account.player.CommanderDataList, CommanderData{"C", 1, 30, 0});
	CommanderStatus commander;
	commander.Index = "C";
	commander.SkillTargetLine = {"Front", "", "", ""};
	commander.SkillTarget = {"FG", "BB", "", "DD"};
	commander.SkillCategory.assign(4, "Hull");
	commander.SkillType.assign(4, "Survivability");
	commander.SkillCalculateType.assign(4, "Float_Plus");
	// One power of ten for each skill, so the total shows which of them counted.
	commander.SkillValue = {1, 10, 100, 1000};
	commander.SkillTerm.assign(4, "");
	commander.SkillTermTarget.assign(4, "");
	account.Add(account.tables.CommanderStatusList, commander);

	// Column 6 lies in the front line: 100 + 1 + 10 x 0.3 = 104. Column 5 is still in the middle,
	// so the first skill drops out and 103 remains.
	auto survivability = [&](int column) {
		fleet.ShipPosition_X[1] = column;
		O_CalculateShip calculated;
		// The overload below takes a fleet and a position but no ship, so the ship is set
		// beforehand.
		calculated.m_PossessionShip = ship;
		calculated.SetData(fleet, 1, {}, {}, {}, {});
		return calculated.m_ShipSpecStatus->Hull.Survivability;
	};
	// The second skill at 30 %, no third skill yet, the fourth for other ships.
	EXPECT_EQ(survivability(6), 104);
	EXPECT_EQ(survivability(5), 103);
}

TEST(CalculateShip, AFormationHasThreeLinesOfThreeColumns)
{
	for(const auto &[line, wanted] :
	    {std::pair("Back", "111000000"), {"Mid", "000111000"}, {"Front", "000000111"}, {"", "111111111"}}) {
		// Each digit of the wanted text stands for one column, counted from 0. A line without a
		// name holds for all nine.
		O_ModuleValue::BuffData buff;
		buff.Line = line;
		std::string columns;
		for(int column = 0; column < 9; column++)
			columns += buff.GetBuffLineCheck(column) ? '1' : '0';
		EXPECT_EQ(columns, wanted) << line;
	}
}

TEST(CalculateShip, EachConsumableCountsAtItsOwnLevel)
{
	TestAccount account;
	account.AddType("BB_1", "BB");
	for(const char *index : {"First", "Second"}) {
		ConsumableStatus &row = account.Add(account.tables.ConsumableStatusList, ConsumableStatus{});
		row.Index = index;
		row.MainType = "Hull";
		row.SubType = "Survivability";
		row.CalType = "Float_Plus";
		row.Value = {1, 10, 100};
	}
	O_CalculateShip calculated;
	calculated.m_PossessionShip = account.AddShip("BB_1");
	// Names and levels are paired by position, and levels count from 1: First at level 1 gives 1,
	// Second at level 3 gives 100.
	calculated.SetData(FleetData::MakeEmpty(), 1, {"First", "Second"}, {1, 3}, {}, {});
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.Survivability, 100 + 1 + 100);
}

TEST(CalculateShip, CrewsGrowWithAStatAndASecondSkillComesWithExperience)
{
	TestAccount account;
	account.AddType("BB_1", "BB");
	auto ship = account.AddShip("BB_1");
	CrewStatus row;
	row.Index = "Crew";
	row.SkillCategory = {"Hull", "Hull"};
	row.SkillType = {"Survivability", "BeltArmor"};
	row.SkillCalculate = {"Float_Plus", "Float_Plus"};
	row.SkillValue = {100, 100};
	row.SkillTermCategory = {"Hull", ""};
	row.SkillTermType = {"DeckArmor", ""};
	// The first skill asks for 200 DeckArmor and the ship has 100, so half of it counts. The
	// second has no such term.
	row.SkillTermValue = {200, 0};
	account.Add(account.tables.CrewStatusList, O_CrewStatus(row));
	PossessionCrew &crew = account.Add(account.player.CrewList, PossessionCrew("Crew", "Id"));
	ship->CrewList[1] = "Id";
	O_CalculateShip calculated;
	// 100 x 0.09 x 0.5 = 4.5, of which 4 remains.
	crew.Proficiency = 9;
	calculated.SetData(ship);
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.Survivability, 104);
	crew.Proficiency = 50;
	calculated.SetData(ship);
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.Survivability, 125); // half the skill, half the armour
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.BeltArmor, 100);
	// The second skill gave nothing at 50; at 75 it adds 100 x 0.75.
	crew.Proficiency = 75;
	calculated.SetData(ship);
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.BeltArmor, 175);
}

TEST(CalculateShip, ModulesConsumablesAndSynergies)
{
	TestAccount account;
	account.tables.ModernizationStatusList.push_back(std::make_shared<ModernizationStatus>());
	ModernizationStatus &table = *account.tables.ModernizationStatusList[0];
	table.Index = "M";
	table.Grade = {10, 20};
	ModernizationData module;
	module.Index = "M";
	module.Grade = 2;
	// The empty entry must be skipped without adding a line.
	module.ModList = {nullptr, std::make_shared<ModernizationModData>()};
	module.ModList[1]->Value = 3;
	auto values = [](const O_ModuleValue &layer) {
		std::vector<float> values;
		for(const auto &line : layer.BuffList)
			values.push_back(line.Value);
		return values;
	};
	O_ModuleValue modules;
	modules.SetData(module);
	// SetData appends, so the list keeps 20 and 3 from the first call. Grade 0 gives no value from
	// the table, and just the extra 3 is added.
	module.Grade = 0; // keeps its extra line
	modules.SetData(module);
	EXPECT_EQ(values(modules), (std::vector<float>{20, 3, 3}));

	ConsumableStatus consumable;
	consumable.Value = {5, 6};
	O_ModuleValue consumables;
	// Levels outside the table are held to its ends: 0 counts as 1, and 9 as the last level, 2.
	for(int level : {0, 1, 2, 9})
		consumables.SetData(consumable, level);
	EXPECT_EQ(values(consumables), (std::vector<float>{5, 5, 6, 6}));

	SynergyStatus synergy;
	synergy.Value = {1, 2, 3};
	O_ModuleValue synergies;
	// Seven stacks yield six lines, so one size gives nothing, and each value serves two sizes in
	// a row.
	for(int stack : {1, 2, 3, 4, 5, 6, 7})
		synergies.SetData(synergy, stack);
	EXPECT_EQ(values(synergies), (std::vector<float>{1, 1, 2, 2, 3, 3}));
}

TEST(CalculateShip, TrialModulesAreDrawnFromTheTable)
{
	TestAccount account;
	account.AddType("BB_1", "BB");
	ModernizationStatus row;
	row.Index = "M";
	row.Grade = {1, 2, 3};
	account.Add(account.tables.ModernizationStatusList, row);
	O_CalculateShip calculated;
	calculated.TestModernization = true;
	size_t most = 0;
	// The draw is random, so it is repeated until the largest outcome is as good as certain to
	// turn up. Since the most is 6, lines do not pile up from one SetData to the next.
	for(int draw = 0; draw < 200; draw++) {
		calculated.SetData(account.AddShip("BB_1"));
		for(const auto &line : calculated.mv_Modernization.BuffList)
			EXPECT_EQ(line.Value, 3);
		most = std::max(most, calculated.mv_Modernization.BuffList.size());
	}
	EXPECT_EQ(most, 6u); // two modules with two more lines each
}

TEST(CalculateShip, BattlesDecideWhatResearchAndCommandersGive)
{
	TestAccount account;
	account.AddType("BB_1", "BB");
	auto ship = account.AddShip("BB_1");
	for(const char *index : {"WarEffort_106", "WarEffort_107", "WarEffort_101"}) {
		WarEffortStatus row;
		row.Index = index;
		row.Category = "Hull";
		row.Type = "Survivability";
		// Character 12 is the last digit of the index. The values 1, 10 and 100 show in the total
		// which research counted: 101 always has its 1, 106 adds 10 at the battle front, and 107
		// adds 100 in an escort.
		row.Value = index[12] == '1' ? 1 : index[12] == '6' ? 10 : 100;
		account.Add(account.tables.WarEffortStatusList, row);
		account.player.BuildingData.NavalCommandData.WarEffortList.push_back(index);
	}
	EXPECT_EQ(Survivability(ship), 101);
	O_ModuleValue::BuffData line;
	line.Term = "EL";
	EXPECT_EQ(line.GetBuffTermCheck(), 1);
	{
		TestBattle battle(BattleType::BattleFront);
		battle.enemies = 7;
		EXPECT_EQ(Survivability(ship), 111);
		EXPECT_EQ(line.GetBuffTermCheck(), 7);
		// Hides the running battle while it lives, so the result is that of peace although seven
		// enemies are still there.
		WithoutBattle backEnd;
		EXPECT_EQ(Survivability(ship), 101);
	}
	TestBattle battle(BattleType::Escort);
	EXPECT_EQ(Survivability(ship), 201);
}

TEST(CalculateShip, StrainWeakensArmourAndWeaponsInBattle)
{
	TestAccount account;
	O_ShipSpecStatus &type = account.AddType("BB_1", "BB");
	ArmFully(type);
	auto ship = account.AddShip("BB_1", 99);
	ship->HullStress = 50;
	O_CalculateShip calculated;
	calculated.SetData(ship);
	// Each call starts again from the table's type, so strain does not build up over repeated
	// calls.
	auto armour = [&] {
		calculated.SetShipSpec_Ingame(type);
		return calculated.m_ShipSpecStatus->Hull.BeltArmor;
	};
	EXPECT_EQ(armour(), 100); // nobody fights
	{
		TestBattle ranked(BattleType::PVP);
		EXPECT_EQ(armour(), 100);
	}
	TestBattle battle(BattleType::BattleFront);
	// Held on to in order to show that a new specification is put in place and the old one is not
	// changed.
	Ref<O_ShipSpecStatus> earlier = calculated.m_ShipSpecStatus;
	EXPECT_EQ(armour(), 90);
	EXPECT_EQ(DamageOf(*calculated.m_ShipSpecStatus), (std::vector{90, 90, 90, 90}));
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.Survivability, 100);
	EXPECT_EQ(earlier->Hull.BeltArmor, 100); // whoever holds it keeps it
}

TEST(CalculateShip, EnemiesTakeTheirStagesRates)
{
	TestAccount account;
	O_ShipSpecStatus &carrier = account.AddType("CV_1", "CV");
	// Gone has no row in the table and is passed over, so the squadrons take turns between the
	// other two.
	carrier.FlightDeck.Aircraft = {"F_1", "Gone", "T_1"};
	ArmFully(carrier);
	account.AddAircraft("F_1", "F");
	account.AddAircraft("T_1", "T");
	O_CalculateShip enemy;
	enemy.SetData("CV_1", 99, 1.5f, 0.5f, 1);
	EXPECT_EQ(enemy.m_ShipSpecStatus->Hull.Survivability, 150);
	// The rate of 0.5 reaches guns and torpedoes but leaves anti-aircraft damage at 100.
	EXPECT_EQ(DamageOf(*enemy.m_ShipSpecStatus), (std::vector{50, 50, 50, 100}));
	std::string squadrons;
	for(const auto &squadron : enemy.m_SquadronSpecStatus)
		squadrons += squadron->Category;
	EXPECT_EQ(squadrons, "FTFTF");
	// Twice levelled by a ship of grade 3: 1.04 times each.
	EXPECT_EQ(enemy.m_SquadronSpecStatus[0]->Fuselage.Survivability, 1081);

	// Converting to game units must not alter the score: it is kept from before, while the range
	// goes from 10 to 20000.
	int score = enemy.m_BattleScore;
	enemy.SetGameData("CV_1", 99, 1.5f, 0.5f, 2);
	EXPECT_EQ(enemy.m_BattleScore, score);
	EXPECT_EQ(enemy.m_ShipSpecStatus->MainGun.Range, 20000);
	EXPECT_GT(enemy.m_SquadronSpecStatus[0]->Fuselage.m_CruiseSpeed, 0);
}

TEST(CalculateShip, SnapshotsBringTheirOwnParts)
{
	TestAccount account;
	account.AddType("BB_1", "BB");
	auto ship = account.AddShip("BB_1");
	account.Equip(*ship, "Hull", "Survivability", "", 10);
	PvpFleetInfo fleet;
	fleet.FleetData = FleetData::MakeEmpty();
	fleet.FleetData.FlagShipID = fleet.FleetData.ShipList[0] = ship->InstanceId;
	fleet.ShipInfo.push_back(std::make_shared<PvpShipInfo>());
	fleet.ShipInfo[0]->ShipData = ship;
	fleet.ShipInfo[0]->PartsData = {account.player.PartList[0], nullptr};
	// The player's own list is emptied, so the 10 can come from the snapshot alone.
	account.player.PartList.clear();
	O_CalculateShip calculated;
	calculated.SetData(fleet, 0, {}, {});
	EXPECT_TRUE(calculated.m_Leader);
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.Survivability, 110);
	ship->Category = "CV";
	calculated.SetData(fleet, 0, {}, {});
	EXPECT_EQ(calculated.m_ShipSpecStatus->Hull.Survivability, 100);
}

TEST(BattleScore, EachScoreFollowsItsShares)
{
	TestAccount account;
	O_ShipSpecStatus spec;
	EXPECT_EQ(CalBattleScore::Score_Gun(spec) + CalBattleScore::Score_Torpedo(spec) + CalBattleScore::Score_AA(spec, 100), 0);
	spec.Hull.Maneuverability = 1000;
	spec.Hull.Deception = 1000;
	EXPECT_EQ(CalBattleScore::Score_Speed(spec), 52);
	spec.Hull.Survivability = 390000;
	EXPECT_EQ(CalBattleScore::Score_Durability(spec), 100);

	// A specification made from nothing has its blocks switched off, so UseCheck is set by hand
	// before the guns can score.
	spec.MainGun.UseCheck = true;
	spec.MainGun.Size = {20, 15};
	spec.MainGun.Damage = {5000, 5000};
	spec.MainGun.Barrel = {2, 2};
	spec.MainGun.Turret = {3, 3};
	spec.MainGun.RoundPerMin = spec.MainGun.Precision = {0, 0};
	spec.MainGun.Penetration = {0, 0};
	// A sixth of 100 is 16.7, and 0.4 of that is 6.7, which is rounded to 7 and not cut to 6.
	EXPECT_EQ(CalBattleScore::Score_Gun(spec), 7); // 0.4 of a sixth

	spec.FlightDeck.UseCheck = true;
	std::vector<Ref<O_AircraftSpecStatus>> squadrons;
	for(int grade : {3, 3, 4}) {
		squadrons.push_back(std::make_shared<O_AircraftSpecStatus>());
		squadrons.back()->Grade = grade;
	}
	EXPECT_EQ(CalBattleScore::Score_Aircraft(spec, squadrons), 10); // tier 3 of 5
	EXPECT_EQ(CalBattleScore::Score_Aircraft(spec, {}), 0);

	spec.AAGun = O_AAGunSpec({3, 50, 500, 50, ""});
	EXPECT_EQ(CalBattleScore::Score_AA(spec, 100), 100);
	EXPECT_EQ(CalBattleScore::Score_AA(spec, 50), 50);
}
