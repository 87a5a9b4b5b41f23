// Walks every table: what points somewhere must arrive, what is read by position must be long
// enough, what has a name must say it in every language, and what has guns must be able to fire.

#include <gtest/gtest.h>

#include <set>

#include "tests/content/delivered.h"
#include "tools/tables/plans.h"
#include "tools/tables/workbench.h"

namespace {

// gtest builds a fresh fixture for each test, while the tables behind it are shared by the whole
// run. A test must therefore not change them, or later tests would see the change.
class TablesTest : public testing::Test {
protected:
	// The static is built on the first call and kept until the process ends, so the delivery is
	// loaded once however many tests run.
	static Delivered &All()
	{
		static Delivered all;
		return all;
	}
	GameTables &T = All().Tables;
	// Unlike the shared tables, this lives only as long as one test.
	RecordsInForce m_InForce{All().Tables, All().Player};

	// Fields are pointers to string members of the row. The pack unfolds into a braced list, so
	// two fields give {row.a, row.b} and each key is looked up in turn. An empty key counts as
	// having no text and passes.
	template<class Row, class... Fields>
	void ExpectTexts(const Records<Row> &rows, Fields... fields)
	{
		// Without this, a table that came out with no rows would pass, since the loop below would
		// check nothing.
		EXPECT_FALSE(rows.empty());
		for(const auto &row : rows)
			for(const std::string &key : {(*row).*fields...})
				EXPECT_TRUE(key.empty() || All().HasText(key)) << "no text " << key;
	}
	// Takes loose keys, and unlike the overload for rows it accepts an empty list. A braced call
	// such as ExpectTexts({a, b}) lands here, because Row can't be deduced from braces.
	void ExpectTexts(const std::vector<std::string> &keys)
	{
		for(const std::string &key : keys)
			EXPECT_TRUE(key.empty() || All().HasText(key)) << "no text " << key;
	}

	// Goods are materials, or ships where a whole ship can be had.
	void ExpectGoods(const std::vector<std::string> &goods, const std::vector<int> &counts, bool ships = false)
	{
		// Goods and counts belong together by position, so a missing count would shift or drop an
		// amount.
		EXPECT_EQ(goods.size(), counts.size());
		// Both an empty index and "null" stand for no goods. Ships pass only where the caller
		// allows them.
		for(const std::string &index : goods)
			EXPECT_TRUE(index.empty() || index == "null" || FindIndex(T.MaterialStatusList, index) ||
			            (ships && FindIndex(T.ShipSpecStatusList, index)))
			        << index << " is nothing that can be given";
	}
	// Stricter than ExpectGoods: an empty index passes, but "null" doesn't.
	void ExpectMaterial(const std::string &index)
	{
		EXPECT_TRUE(index.empty() || FindIndex(T.MaterialStatusList, index)) << index;
	}
};

// Callers have to name Row, as in Count<TacticsStatus>(...), because a lambda can't be matched
// against std::function while Row is still being deduced.
template<class Row>
int Count(const Records<Row> &rows, const std::function<bool(const Row &)> &fits)
{
	return int(std::count_if(rows.begin(), rows.end(), [&](const Ref<Row> &row) { return fits(*row); }));
}

// --- Texts

TEST_F(TablesTest, EveryNameIsSaidInSixLanguages)
{
	// The count runs on through the whole process, so only the difference across the load matters.
	int before = ErrorCount();
	// The texts go into tables of their own, which leaves the shared ones as they were.
	GameTables again;
	LoadTexts(All().TitleData, again); // logs an error for each text that a language lacks
	EXPECT_EQ(ErrorCount(), before) << LastError();
	// Catches a text that is there but blank in one of the six languages.
	for(const auto &row : again.LocalizingDataList)
		for(const std::string &text : {row->Kor, row->Eng, row->Jpn, row->Rus, row->Deu, row->ChnT})
			EXPECT_FALSE(text.empty()) << row->Key;

	ExpectTexts(T.ShipSpecStatusList, &O_ShipSpecStatus::NameIndex, &O_ShipSpecStatus::DescriptionIndex);
	ExpectTexts(T.MaterialStatusList, &MaterialStatus::Name, &MaterialStatus::Description);
	ExpectTexts(T.ConsumableStatusList, &ConsumableStatus::Name, &ConsumableStatus::Description);
	ExpectTexts(T.CommanderStatusList, &CommanderStatus::Name, &CommanderStatus::Background);
	ExpectTexts(T.ModernizationStatusList, &ModernizationStatus::NameIndex);
	ExpectTexts(T.SynergyStatusList, &SynergyStatus::NameIndex, &SynergyStatus::DescriptionIndex);
	ExpectTexts(T.WarEffortStatusList, &WarEffortStatus::NameIndex, &WarEffortStatus::Description);
	ExpectTexts(T.TacticsStatusList, &TacticsStatus::Name, &TacticsStatus::Description);
	// Camouflages, flags and signals share one row type, so a single loop over pointers covers the
	// three tables without copying them.
	for(const auto *wear : {&T.CamouflageStatusList, &T.FlagStatusList, &T.SignalStatusList})
		ExpectTexts(*wear, &CamouflageStatus::NameIndex, &CamouflageStatus::DescriptionIndex);
	ExpectTexts(T.PlayerEmblemStatusList, &PlayerEmblemStatus::Name, &PlayerEmblemStatus::Description,
	            &PlayerEmblemStatus::UnlockConditionDescriptionIndex);
	ExpectTexts(T.BattleFrontList, &O_BattleFront::Name, &O_BattleFront::Description, &O_BattleFront::Objective);
	ExpectTexts(T.BattleDailyList, &O_BattleDaily::Name, &O_BattleDaily::Description);
	ExpectTexts(T.BattleBermudaList, &O_BattleDaily::Name, &O_BattleDaily::Description);
	ExpectTexts(T.EscortStatusList, &EscortStatus::Name, &EscortStatus::Description);
	ExpectTexts(T.QuestStatusList, &QuestStatus::Description);
	ExpectTexts(T.StorePackageStatusList, &StorePackageStatus::Name, &StorePackageStatus::Description);
	ExpectTexts(T.TutorialStatusList, &TutorialStatus::Name, &TutorialStatus::StartDescription, &TutorialStatus::EndDescription);
	// Going through the overload for rows also demands that each scene has at least one line.
	for(const auto &scene : T.DialogTableList)
		ExpectTexts(scene->DialogList, &DialogStatus::DialogText, &DialogStatus::CharacterName);
	for(const auto &commander : T.CommanderStatusList) {
		ExpectTexts(commander->SkillName);
		ExpectTexts(commander->SkillDescription);
	}
	for(const auto &event : T.Event.EventStatusList)
		ExpectTexts({event->Name, event->Description});
	// A boost needs two texts: with the name "X", both "X" and "X_Short" must exist.
	for(const auto &boost : T.Event.BoostEventStatusList)
		ExpectTexts({boost->Name, boost->Name + "_Short"});
	for(const auto &daily : T.BattleDailyList)
		ExpectTexts({daily->DailyReward.Total, daily->DailyReward.BasicTargetInfo, daily->DailyReward.BasicObjectCount,
		             daily->DailyReward.BonusTargetInfo, daily->DailyReward.BonusObjectCount});
}

// Samples a few finished texts word for word. After the opening word the text goes on in small
// letters, except where the language itself wants a capital, as German does for the noun
// "Reichweite".
TEST_F(TablesTest, ComposedEffectsNameTheirStatOnceAndRunOnInSmallLetters)
{
	auto line = [&](const char *key) { return *T.LocalizingIndex.Find(T.LocalizingDataList, key); };
	EXPECT_EQ(line("Effect_MainGun_Range").Eng, "Main guns: range");
	EXPECT_EQ(line("Effect_MainGun_Range").Rus, "Главный калибр: дальность");
	EXPECT_EQ(line("Effect_MainGun_Range").Deu, "Hauptgeschütze: Reichweite");
	// The key names the torpedo twice, as group and within the stat, but the text may say it only
	// once.
	EXPECT_EQ(line("Effect_Torpedo_TorpedoSpeed_Percent").Eng, "Torpedo speed +#1%");
	EXPECT_EQ(line("Effect_EXP_WarshipEXP_Percent").Eng, "Campaign ship experience +#1%");
}

TEST_F(TablesTest, EveryPictureIsDrawn)
{
	// Builds the path from bundle and name: "ui_part" and "X" become "ui/ui_part/X.svg". An empty
	// name asks for no picture and passes.
	auto drawn = [](const std::string &bundle, const std::string &name) {
		EXPECT_TRUE(name.empty() || HasResource("ui/" + bundle + "/" + name + ".svg"))
		        << "no picture " << name << " in " << bundle;
	};
	for(const auto &material : T.MaterialStatusList)
		drawn("ui_material", material->ImageResource);
	for(const auto &crew : T.CrewStatusList) {
		drawn("ui_commander_crew", crew->Resource);
		for(const std::string &skill : crew->SkillResource)
			drawn("ui_commander_crew", skill);
	}
	// Commanders take their portraits and skill pictures from the same bundle as the crew.
	for(const auto &commander : T.CommanderStatusList) {
		drawn("ui_commander_crew", commander->Resource);
		for(const std::string &skill : commander->SkillResource)
			drawn("ui_commander_crew", skill);
	}
	for(const auto &part : T.PartStatusList)
		drawn("ui_part", part->Resource);
	for(const auto &module : T.ModernizationStatusList)
		drawn("ui_modernization", module->Resource);
	for(const auto &synergy : T.SynergyStatusList)
		drawn("ui_synergy", synergy->Resource);
	for(const auto &effort : T.WarEffortStatusList)
		drawn("ui_wareffort", effort->Resource);
	for(const auto &emblem : T.PlayerEmblemStatusList)
		drawn("ui_player", emblem->EmblemIndex);
	for(const auto &package : T.StorePackageStatusList)
		drawn("ui_store", package->ResourceIndex);
	for(const auto &event : T.Event.EventStatusList)
		drawn("ui_event", event->ImageResource);
	for(const auto &boost : T.Event.BoostEventStatusList)
		drawn("ui_event", boost->Resource);
	for(const auto &front : T.BattleFrontList)
		drawn("ui_stage", front->Background);
	for(const auto &escort : T.EscortStatusList)
		drawn("ui_stage", escort->BackGroundResource);
	for(const auto &tutorial : T.TutorialStatusList)
		drawn("ui_tutorial", tutorial->Image);
	// Either side of a dialogue line may be left without a portrait.
	for(const auto &scene : T.DialogTableList)
		for(const auto &line : scene->DialogList)
			for(const std::string &portrait : {line->CharacterLeft, line->CharacterRight})
				drawn("ui_dialog", portrait);
}

// --- Ships and what they carry

TEST_F(TablesTest, EveryNationHasItsShips)
{
	// The least number of ships for each nation in each of three classes, so seven nations give 21
	// checks. More ships are welcome.
	const std::pair<const char *, int> least[] = {{"BB", 2}, {"CL", 3}, {"DD", 3}};
	for(const char *nation : {"de", "fr", "jp", "kr", "ru", "uk", "us"})
		for(auto [category, wanted] : least) {
			std::string start = std::string(category) + "_" + nation + "_";
			int found = Count<O_ShipSpecStatus>(T.ShipSpecStatusList, [&](const O_ShipSpecStatus &ship) {
				// rfind with position 0 can match only at the very start, which makes this a
				// prefix test: "BB_de_" finds the German battleships and nothing that merely
				// contains those letters.
				return ship.ObjectResourceIndex.rfind(start, 0) == 0;
			});
			EXPECT_GE(found, wanted) << start;
		}
	// The variable last starts again at 0 for each ghost, so grade 1 must score above zero and
	// every further grade must beat the one before.
	for(const char *ghost : {"DD_Ghost_00", "CL_Ghost_00", "BB_Ghost_00"})
		for(int grade = 1, last = 0; grade <= 5; ++grade) {
			// The grade is appended to the stem: "DD_Ghost_00" and 3 give "DD_Ghost_003".
			std::string index = ghost + std::to_string(grade);
			// ASSERT ends the test here, so no score is calculated for a ship that isn't in the
			// table.
			ASSERT_TRUE(FindIndex(T.ShipSpecStatusList, index)) << index;
			O_CalculateShip ship;
			ship.SetData(index, 50, 1, 1, 1);
			EXPECT_GT(ship.GetShipBattleScore(), last) << index;
			last = ship.GetShipBattleScore();
		}
	// These classes need no ship per nation, just one ship anywhere in the table.
	for(const char *category : {"CV", "SS", "TV", "AT", "TA", "OA", "CG", "FT", "AF"})
		EXPECT_GT(Count<O_ShipSpecStatus>(T.ShipSpecStatusList,
		                                  [&](const O_ShipSpecStatus &ship) { return ship.Category == category; }),
		          0)
		        << category;
}

// What a gun needs for a shot, with every kind of gun of the ship.
template<class Guns>
void ExpectToFire(const Guns &guns, const std::string &name)
{
	// A ship that doesn't carry this weapon has nothing to prove.
	if(!guns.UseCheck)
		return;
	// The loops below run over Damage, so an empty list would let an armed ship pass unchecked.
	EXPECT_FALSE(guns.Damage.empty()) << name;
	// The lists run in parallel: position 0 describes the first kind of gun in each of them.
	// Damage sets the length that the others must match.
	for(size_t list :
	    {guns.Size.size(), guns.Barrel.size(), guns.Turret.size(), guns.RoundPerMin.size(), guns.EffectResourceIndex.size()})
		EXPECT_EQ(list, guns.Damage.size()) << name;
	for(size_t kind = 0; kind < guns.Damage.size(); ++kind) {
		EXPECT_GT(guns.Damage[kind], 0) << name;
		EXPECT_GT(guns.RoundPerMin[kind], 0) << name;
		// The product is above zero only if there are both turrets and barrels in them, so 3
		// turrets with 0 barrels fail.
		EXPECT_GT(guns.Turret[kind] * guns.Barrel[kind], 0) << name;
		EXPECT_TRUE(FindIndex(Tables().UnitEffect, guns.EffectResourceIndex[kind]))
		        << name << ": " << guns.EffectResourceIndex[kind];
	}
}

TEST_F(TablesTest, EveryWeaponCanFireAtEveryLevel)
{
	// Each pairing of ship and level gets a new O_CalculateShip, so nothing carries over from one
	// level to the next.
	for(const auto &entry : T.ShipSpecStatusList)
		for(int level : {1, 50, 100}) {
			O_CalculateShip ship;
			// Index and level enter here, so this has to come before the values are read from
			// m_ShipSpecStatus.
			ship.SetData(entry->Index, level, 1, 1, 1);
			const O_ShipSpecStatus &spec = *ship.m_ShipSpecStatus;
			const std::string name = entry->Index + " at level " + std::to_string(level);
			EXPECT_GT(spec.Hull.Survivability, 0) << name;
			EXPECT_TRUE(FindIndex(T.UnitEffect, spec.Hull.EffectResourceIndex)) << name;
			ExpectToFire(spec.MainGun, name);
			ExpectToFire(spec.SecondaryGun, name);
			ExpectToFire(spec.Torpedo, name);
			// Main guns have further needs: range, turning speed and a ResourceIndex entry for
			// each kind.
			if(spec.MainGun.UseCheck) {
				EXPECT_GT(spec.MainGun.Range, 0) << name;
				EXPECT_GT(spec.MainGun.RotationSpeed, 0) << name;
				EXPECT_EQ(spec.MainGun.ResourceIndex.size(), spec.MainGun.Damage.size()) << name;
			}
			EXPECT_TRUE(!spec.SecondaryGun.UseCheck || spec.SecondaryGun.Range > 0) << name;
			// The check for UseCheck sits in the loop condition, so a ship without torpedoes makes
			// no pass. Taking the smaller of range and speed demands that both are above zero, and
			// at() throws if either list is shorter than Damage.
			for(size_t kind = 0; spec.Torpedo.UseCheck && kind < spec.Torpedo.Damage.size(); ++kind)
				EXPECT_GT(std::min(spec.Torpedo.Range.at(kind), spec.Torpedo.TorpedoSpeed.at(kind)), 0) << name;
			// These weapons hold single values instead of lists, so ExpectToFire doesn't fit them.
			// The auto parameter lets one lambda serve both types.
			auto fires = [](const auto &gun) {
				return !gun.UseCheck || (gun.Range > 0 && gun.RoundPerMin > 0 && gun.Damage > 0);
			};
			EXPECT_TRUE(fires(spec.AAGun)) << name;
			EXPECT_TRUE(fires(spec.DepthCharge)) << name;
			for(const std::string &aircraft : spec.FlightDeck.Aircraft)
				EXPECT_TRUE(FindIndex(T.AircraftSpecStatusList, aircraft)) << name << ": " << aircraft;
		}
}

TEST_F(TablesTest, BattleScoresRankShipsSensibly)
{
	// Grade by grade, the average ship of a class grows stronger.
	for(const char *category : {"BB", "CL", "DD", "CV"}) {
		int last = 0;
		for(int grade = 1; grade <= 5; ++grade) {
			int sum = 0, count = 0;
			for(const auto &entry : T.ShipSpecStatusList) {
				// Only ships with Dictionary set count towards the average.
				if(entry->Category != category || entry->Grade != grade || !entry->Dictionary)
					continue;
				O_CalculateShip ship;
				// All ships are compared at level 50 with equal settings, so the difference comes
				// from the ships themselves.
				ship.SetData(entry->Index, 50, 1, 1, 1);
				sum += ship.GetShipBattleScore();
				count++;
			}
			// Guards the division below, which has no meaning without ships in this grade.
			ASSERT_GT(count, 0) << category << grade;
			// Whole-number division drops the remainder, so a rise from 100.2 to 100.9 is 100
			// against 100 and fails. Grades have to differ by a clear point.
			EXPECT_GT(sum / count, last) << category << grade;
			last = sum / count;
		}
	}
}

// Any carrier can fly them, so a new type has to be worth its research.
TEST_F(TablesTest, NoAircraftIsWorseThanThatOfTheGradeBefore)
{
	// Compares each aircraft with all those of lower grade in its own country and category, not
	// just with the grade directly below. Grade 4 is held against 3, 2 and 1.
	for(const auto &aircraft : T.AircraftSpecStatusList)
		for(const auto &older : T.AircraftSpecStatusList) {
			if(older->Country != aircraft->Country || older->Category != aircraft->Category || older->Grade >= aircraft->Grade)
				continue;
			// Equal values pass, so a stat may stand still from one grade to the next but not
			// fall. The first entry is spelled out as std::pair to give the braced ones their
			// type.
			for(auto [block, stat] : {std::pair("Fuselage", "MaxSpeed"),
			                          {"Fuselage", "Survivability"},
			                          {"Fighter", "Damage"},
			                          {"TorpedoBomber", "Damage"},
			                          {"DiveBomber", "Damage"}})
				EXPECT_GE(aircraft->GetStatus(block, stat), older->GetStatus(block, stat)) << aircraft->Index << " " << stat;
		}
}

// At half the range of her guns, where normal orders keep her, a battleship gets through a belt like her own,
// and needs more than a broadside or two to sink such a ship, but not a whole battle.
TEST_F(TablesTest, BattleshipsCanFightTheirEquals)
{
	constexpr float kRangeShare = 0.5f;
	for(const auto &ship : T.ShipSpecStatusList) {
		if(ship->Category != "BB")
			continue;
		// Armour is tested against the first kind of main gun only, while the broadside below adds
		// up every kind.
		const O_MainGunSpec &gun = ship->MainGun;
		// Shells that fall at an angle meet more steel. The fall angle is taken to grow evenly
		// with range: a largest angle of 30 degrees gives 15 at half range, and a belt of 300 then
		// counts as 300 / cos(15°), about 311.
		float belt = float(ship->Hull.BeltArmor) / std::cos(gun.MaxFallAngle[0] * kRangeShare * kDegToRad);
		// The factor falls evenly from rate + 1 at the muzzle to the bare rate at full range. With
		// a rate of 0.6 it is 1.1 at half range, so a penetration of 300 counts as 330.
		EXPECT_GT(float(gun.Penetration[0]) * (gun.PenetrationRate[0] + 1 - kRangeShare), belt) << ship->Index;
		int broadside = 0;
		for(size_t kind = 0; kind < gun.Damage.size(); ++kind)
			broadside += gun.Damage[kind] * gun.Barrel[kind] * gun.Turret[kind];
		// With damage 100, 3 barrels and 3 turrets a broadside is 900, and the ship must have more
		// than 1800 and less than 6300 survivability.
		EXPECT_GT(ship->Hull.Survivability, 2 * broadside) << ship->Index;
		EXPECT_LT(ship->Hull.Survivability, 7 * broadside) << ship->Index;
	}
}

TEST_F(TablesTest, EquipmentPointsToWhatThereIs)
{
	for(const auto &wear : T.CamouflageStatusList) {
		ExpectMaterial(wear->ResourceIndex);
		EXPECT_TRUE(wear->ShipIndex.empty() || FindIndex(T.ShipSpecStatusList, wear->ShipIndex)) << wear->Index;
	}
	for(const auto &commander : T.CommanderStatusList) {
		ExpectMaterial(commander->UnlockResource);
		// A commander has four skills, each described by the same position in all eight lists.
		for(size_t list : {commander->SkillName.size(), commander->SkillDescription.size(), commander->SkillTarget.size(),
		                   commander->SkillCategory.size(), commander->SkillType.size(), commander->SkillCalculateType.size(),
		                   commander->SkillValue.size(), commander->SkillTerm.size()})
			EXPECT_EQ(list, 4u) << commander->Index;
		EXPECT_EQ(commander->MajorBattle.size(), 3u) << commander->Index;
		ExpectTexts(commander->MajorBattle);
	}
	for(const auto &module : T.ModernizationStatusList)
		EXPECT_EQ(module->Grade.size(), 5u) << module->Index;
	for(const auto &synergy : T.SynergyStatusList)
		EXPECT_GE(synergy->Value.size(), 3u) << synergy->Index;
	// An upper limit on the whole table, unlike the other sizes here, which are exact or lower
	// limits.
	EXPECT_LE(T.ConsumableStatusList.size(), 20u);
	for(const auto &consumable : T.ConsumableStatusList) {
		// A consumable is looked up among the materials under its own index, so both tables must
		// use the same one.
		ExpectMaterial(consumable->Index);
		EXPECT_GE(consumable->Value.size(), 10u) << consumable->Index;
	}
	for(const auto &ship : T.ShipSpecStatusList)
		EXPECT_TRUE(ship->SynergyIndex.empty() || FindIndex(T.SynergyStatusList, ship->SynergyIndex)) << ship->Index;
	for(const char *category : {"Warship", "Squadron"})
		EXPECT_GT(Count<TacticsStatus>(T.TacticsStatusList,
		                               [&](const TacticsStatus &tactic) { return tactic.Category == category; }),
		          0);
	// The tactics that a newly made empty fleet carries must exist too.
	EXPECT_TRUE(FindIndex(T.TacticsStatusList, FleetData::MakeEmpty().FormationTactics));
}

// --- The port

TEST_F(TablesTest, FacilitiesHaveAnEntryForEveryLevel)
{
	// The level is the position in the list, so levels 0 to 10 need 11 entries.
	constexpr size_t kLevels = 11; // from "not yet open" to level 10
	const BuildingStatus &port = T.BuildingStatus;
	for(const auto *list :
	    {&port.NavalCommandStatus.FleetLimit, &port.NavalCommandStatus.MaterialPerHour, &port.PortStatus.MaterialStorage,
	     &port.PortStatus.StoneWoodStorage, &port.DockyardStatus.OverhaulTime, &port.DockyardStatus.Slot,
	     &port.AcademyStatus.RecruitTime, &port.AcademyStatus.BaseProficiency, &port.AcademyStatus.TrainingSlot,
	     &port.AcademyStatus.TrainingExperience, &port.NavalCommandStatus.BuildingLevelUp.Gold,
	     &port.NavalCommandStatus.BuildingLevelUp.Time})
		EXPECT_GE(list->size(), kLevels);
	for(const auto *cargo : {&port.TrainStationStatus.Gold, &port.TrainStationStatus.Wood})
		EXPECT_EQ(cargo->size(), kLevels + 1); // the last is the premium line's
	// A branch may contain empty places, but a filled one must name a real war effort.
	for(const auto *branch : {&port.NavalCommandStatus.WarEffort.Policy, &port.NavalCommandStatus.WarEffort.Strategy,
	                          &port.NavalCommandStatus.WarEffort.Technology})
		for(const std::string &effort : *branch)
			EXPECT_TRUE(effort.empty() || FindIndex(T.WarEffortStatusList, effort)) << effort;
	EXPECT_EQ(T.WarEffortStatusList.size(), 30u);

	// Position 100 is read next, which takes 101 entries.
	ASSERT_GE(T.ExpTable.Ship.size(), 101u);
	EXPECT_GT(T.ExpTable.Ship[100], 0);
	EXPECT_EQ(T.ExpTable.Crew.size(), 92u);
	for(const auto &carrier : T.CarrierBuildStatusList) {
		EXPECT_TRUE(FindIndex(T.ShipSpecStatusList, carrier->Index)) << carrier->Index;
		// Here "null" means that no other ship is required first.
		EXPECT_TRUE(carrier->ConditionIndex == "null" || FindIndex(T.ShipSpecStatusList, carrier->ConditionIndex))
		        << carrier->Index;
		ExpectGoods(carrier->RewardIndex, carrier->RewardCount);
	}
}

TEST_F(TablesTest, RewardsAndOffersCanBeDelivered)
{
	for(const auto &material : T.MaterialStatusList) {
		ExpectMaterial(material->ComposeIndex);
		// Interaction holds either the word "Useable" or the index of another material.
		if(material->Interaction != "Useable")
			ExpectMaterial(material->Interaction);
	}
	for(const char *board : {"Daily", "Weekly"}) {
		// The counters start afresh for each board, as daily and weekly anchors are not added
		// together.
		int listed = 0, chests = 0, anchors = 0, highest = 0;
		for(const auto &quest : T.QuestStatusList) {
			if(quest->Type != board)
				continue;
			ASSERT_EQ(quest->RewardIndex.size(), 3u) << quest->Index;
			// Chests and ordinary quests share one table. A row without a description is a chest,
			// and exactly those rows must have a condition that mentions anchors.
			bool chest = quest->Description.empty();
			EXPECT_EQ(chest, quest->Condition.find("Anchor") != std::string::npos) << quest->Index;
			(chest ? chests : listed)++;
			// For a chest, Value is the number of anchors that opens it. For an ordinary quest,
			// the first reward count is the number of anchors it pays.
			if(chest) {
				ExpectGoods(quest->RewardIndex, quest->RewardCount);
				highest = std::max(highest, quest->Value);
			} else
				anchors += quest->RewardCount[0];
		}
		EXPECT_LE(listed, 14) << board;
		EXPECT_EQ(chests, 5) << board;
		// All quests of a board together must pay for its dearest chest. If that needs 100
		// anchors, a sum of 100 is just enough and 99 fails.
		EXPECT_GE(anchors, highest) << "the last chest of the board can't be reached: " << board;
	}
	for(const auto &package : T.StorePackageStatusList)
		ExpectGoods(package->BaseComponentIndex, package->BaseComponentCount, true);
	for(const auto &event : T.Event.EventStatusList)
		ExpectGoods(event->RewardIndex, event->RewardCount, true);
	// The next check relies on this event standing first.
	ASSERT_EQ(T.Event.EventStatusList.front()->Index, "Event_001");
	EXPECT_EQ(T.Event.EventStatusList.front()->RewardIndex.size(), 28u);
	EXPECT_EQ(FindIndex(T.Event.EventStatusList, "Flagship")->RewardIndex.size(), 11u);
	for(const auto &escort : T.EscortStatusList)
		ExpectGoods(escort->RewardIndex, escort->RewardValue);
	for(const auto &emblem : T.PlayerEmblemStatusList)
		ExpectMaterial(emblem->ResourceIndex);
	EXPECT_TRUE(FindIndex(T.ShipSpecStatusList, T.ServerRefreshData.NormaPackageShip));
}

TEST_F(TablesTest, WhatDesignersWriteIsWhatPlayersPayAndReach)
{
	const Workbench bench;
	for(const auto &[type, row] : bench.Read<StorePlan>("store.json").Resources)
		for(size_t number = 0; number < row.Offers.size(); number++) {
			// Offers are counted from 0 but named from 1 with two digits, so the first offer ends
			// in "_01".
			const std::string index = "Package_" + type + "_" + TwoDigits(number + 1);
			const StorePackageStatus &package = *FindIndex(T.StorePackageStatusList, index);
			// An offer is written as amount, then price. Comparing whole vectors also fails an
			// offer that has more or fewer than two numbers.
			EXPECT_EQ((std::vector{package.BaseComponentCount[0], package.DiamondPrice}), row.Offers[number]) << index;
		}
	const auto yard = bench.Read<CarrierYardPlan>("carriers.json");
	for(const auto &carrier : T.CarrierBuildStatusList) {
		// Grades start at 1 and the plan's lists at 0, so a carrier of grade 3 reads position 2.
		const size_t grade = size_t(FindIndex(T.ShipSpecStatusList, carrier->Index)->Grade - 1);
		EXPECT_EQ(std::pair(carrier->BuildPrice, carrier->BuildTime), std::pair(yard.BuildPrice[grade], yard.BuildTime[grade]));
	}
	// The tenth is rounded down: 155 experience adds 15.
	for(const auto &depth : T.BattleBermudaList) // each further battle of a run adds a tenth
		EXPECT_EQ(std::pair(depth->ShipAdditionalExp, depth->CrewAdditionalExp),
		          std::pair(depth->ShipExp / 10, depth->CrewExp / 10));
	const auto quests = bench.Read<QuestsPlan>("quests.json");
	// Compares only the first quest of each board with its plan.
	for(const auto &[board, plan] : {std::pair("Daily_01", &quests.Daily), {"Weekly_01", &quests.Weekly}}) {
		const QuestStatus &first = *FindIndex(T.QuestStatusList, board);
		EXPECT_EQ(std::pair(first.Value, first.RewardCount[0]), std::pair(plan->Quests[0].Goal, plan->Quests[0].Anchors));
	}
}

// Between two seasons lies only the day for the results.
TEST_F(TablesTest, RankedSeasonsFollowEachOtherUntilTheCenturyEnds)
{
	const Records<BattlePvp_Schedule> &seasons = T.BattlePvp.Schedule;
	// Starts at 1 because each season is checked against its predecessor. One that ends on the
	// 10th must be followed by one that starts on the 11th, with neither gap nor overlap.
	for(size_t next = 1; next < seasons.size(); next++)
		EXPECT_EQ(seasons[next - 1]->End.AddDays(1), seasons[next]->Start) << next;
	EXPECT_LT(seasons.front()->Start, DateTime::Of(2026, 1, 1));
	EXPECT_GT(seasons.back()->End, DateTime::Of(2099, 12, 1));
}

TEST_F(TablesTest, TheRankLadderHoldsItsRules)
{
	const auto &ladder = T.BattlePvp.RankUp;
	ASSERT_FALSE(ladder.empty());
	// The ladder runs from the top down. Rows with a ranking share the score of the row above and
	// differ by a growing ranking number; the others must have a strictly lower score, so no two
	// of them are reached at the same points.
	for(size_t row = 1; row < ladder.size(); ++row)
		if(ladder[row]->Ranking > 0) { // the leaderboard tells the highest rows apart
			EXPECT_EQ(ladder[row]->Score, ladder[row - 1]->Score);
			EXPECT_GT(ladder[row]->Ranking, ladder[row - 1]->Ranking);
		} else
			EXPECT_LT(ladder[row]->Score, ladder[row - 1]->Score);
	// The lowest row asks for nothing, so every player from 0 points up has a place.
	EXPECT_EQ(ladder.back()->Score, 0);
	EXPECT_EQ(ladder.back()->Ranking, 0);
	// There must be exactly one such row, as two would leave the choice open.
	EXPECT_EQ(Count<BattlePvp_RankUp>(ladder, [](const BattlePvp_RankUp &row) { return row.FirstBatchLevel == 1; }), 1);
	// Climbing means moving to a smaller row number: from row 3 a player lands on row 0, while
	// from row 2 there would be no row to land on.
	for(size_t row = 0; row < 3; ++row)
		EXPECT_EQ(ladder[row]->FirstBatchLevel, 0) << "placement climbs three rows";
	for(const auto &row : ladder)
		ExpectGoods(row->SeasonRewardIndex, row->SeasonRewardValue);
	ASSERT_EQ(T.BattlePvp.WinStreak.size(), 4u);
	for(const auto &streak : T.BattlePvp.WinStreak)
		ExpectGoods(streak->RewardIndex, streak->RewardValue);
	for(const auto &map : T.BattlePvp.LevelStatus)
		EXPECT_TRUE(FindIndex(T.StageLevelStatusList, map->Level)) << map->Level;
}

// --- The story

TEST_F(TablesTest, TutorialsHaveTheLinesThatTheirStepsShow)
{
	// The least number of lines for each tutorial. A scene may have more, but with fewer a step
	// would have no line to show.
	const std::pair<const char *, size_t> lines[] = {{"001", 14}, {"002", 14}, {"003", 20}, {"004", 14}, {"005", 18},
	                                                 {"006", 15}, {"007", 20}, {"008", 11}, {"009", 15}, {"010", 15}};
	for(auto [number, wanted] : lines) {
		const auto &tutorial = FindIndex(T.TutorialStatusList, std::string("Tutorial_") + number);
		// The scene is found through the tutorial, so the test must stop here if there is none.
		ASSERT_TRUE(tutorial) << number;
		const auto &scene = FindIndex(T.DialogTableList, tutorial->DialogIndex);
		ASSERT_TRUE(scene) << number;
		EXPECT_GE(scene->DialogList.size(), wanted) << number;
	}
	for(const auto &tutorial : T.TutorialStatusList) {
		EXPECT_TRUE(FindIndex(T.DialogTableList, tutorial->DialogIndex)) << tutorial->Index;
		// Reads as "if the reward is a material, it must exist"; the check for warships below
		// works the same way.
		EXPECT_TRUE(tutorial->RewardType != "Material" || FindIndex(T.MaterialStatusList, tutorial->RewardIndex))
		        << tutorial->Index;
		EXPECT_TRUE(tutorial->RewardType != "Warship" || FindIndex(T.ShipSpecStatusList, tutorial->RewardIndex))
		        << tutorial->Index;
	}
	for(const std::string &scene : T.BattleFrontList.front()->DialogIndex)
		EXPECT_TRUE(FindIndex(T.DialogTableList, scene)) << scene;
	EXPECT_GE(FindIndex(T.DialogTableList, "01000204")->DialogList.size(), 16u);
}

} // namespace
