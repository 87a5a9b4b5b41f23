// Whatever changes a ship names a stat that there is: a slip in a name would silently change nothing.

#include <gtest/gtest.h>

#include "core/helpers/static_function.h"
#include "tests/content/delivered.h"

namespace {

bool IsOneOf(std::string_view word, std::initializer_list<std::string_view> words)
{
	return std::find(words.begin(), words.end(), word) != words.end();
}

bool IsStat(StatBlocks blocks, std::string_view category, std::string_view type)
{
	// The category must name a block and the type a stat within that same block; a stat found
	// under another category does not count.
	return std::any_of(blocks.begin(), blocks.end(),
	                   [&](const StatBlock &block) { return block.name == category && FindStat(block.stats, type); });
}

void ExpectEffect(const std::string &owner, std::string_view category, std::string_view type)
{
	// Rewards and experience are no stats of a ship, so their words are listed here. Anything else
	// must be a stat of a ship or of an aircraft, and a new kind of reward has to be added to this
	// list to pass.
	bool reward = category == "Reward" && IsOneOf(type, {"WarshipEXP", "CrewEXP", "Gold", "Prium", "Lenium", "WreckChance"});
	bool experience = category == "EXP" && IsOneOf(type, {"WarshipEXP", "CrewEXP", "All"});
	EXPECT_TRUE(reward || experience || IsStat(O_ShipSpecStatus::Blocks(), category, type) ||
	            IsStat(O_AircraftSpecStatus::Blocks(), category, type))
	        << owner << " changes " << category << "." << type;
}

// What has no text of its own is named by its stat; a part's or a paint's line may be empty.
void ExpectNamedEffect(const std::string &owner, std::string_view category, std::string_view type)
{
	if(category.empty())
		return;
	ExpectEffect(owner, category, type);
	// With no text and a value of 0, only the name made from the stat can fill the description. A
	// blank at the end gives away that a part of the name is missing.
	std::string name = StaticFunction::PartEffectDescription(category, type, "", 0);
	EXPECT_FALSE(name.empty() || name.ends_with(' ')) << owner << ": no name for " << category << "." << type;
}

} // namespace

TEST(EffectsTest, NameStatsThatThereAre)
{
	Delivered all;
	const GameTables &tables = all.Tables;
	for(const auto &part : tables.PartStatusList) {
		// The four lists are read by a common index, so their equal length is asserted before the
		// loop that uses it.
		for(size_t lines : {part->Category.size(), part->Type.size(), part->Value.size(), part->IncreaseValue.size()})
			ASSERT_EQ(lines, 3u) << part->Index;
		for(size_t i = 0; i < part->Category.size(); i++)
			ExpectNamedEffect(part->Index, part->Category[i], part->Type[i]);
	}
	for(const auto &crew : tables.CrewStatusList) {
		// Each skill needs one value and one term value: three skills make six in all.
		ASSERT_EQ(crew->SkillValue.size() + crew->SkillTermValue.size(), 2 * crew->SkillCategory.size()) << crew->Index;
		for(size_t i = 0; i < crew->SkillCategory.size(); i++) {
			ExpectEffect(crew->Index, crew->SkillCategory[i], crew->SkillType[i]);
			// A term value of 0 means that the skill has no second effect, so whatever names stand
			// beside it are not checked.
			if(crew->SkillTermValue[i] != 0)
				ExpectEffect(crew->Index, crew->SkillTermCategory[i], crew->SkillTermType[i]);
		}
	}
	for(const auto &commander : tables.CommanderStatusList)
		for(size_t i = 0; i < commander->SkillCategory.size(); i++) {
			ExpectEffect(commander->Index, commander->SkillCategory[i], commander->SkillType[i]);
			// The skill's line, target and term are plain words, not stats. An empty word is
			// accepted for each of them.
			EXPECT_TRUE(IsOneOf(commander->SkillTargetLine[i], {"", "Front", "Mid", "Back"})) << commander->Index;
			EXPECT_TRUE(
			        IsOneOf(commander->SkillTarget[i], {"", "AL", "BB", "CL", "DD", "CV", "UA", "FG", "AA", "FA", "TB", "DB"}))
			        << commander->Index;
			EXPECT_TRUE(IsOneOf(commander->SkillTerm[i], {"", "AL", "FG", "EL", "ED"})) << commander->Index;
		}
	for(const auto &module : tables.ModernizationStatusList)
		ExpectNamedEffect(module->Index, module->Category, module->Type);
	for(const auto &synergy : tables.SynergyStatusList)
		ExpectEffect(synergy->Index, synergy->Category, synergy->Type);
	for(const auto &consumable : tables.ConsumableStatusList)
		ExpectEffect(consumable->Index, consumable->MainType, consumable->SubType);
	// Research without a category changes no stat and is left out; with one, it has to name a real
	// stat.
	for(const auto &research : tables.WarEffortStatusList)
		if(!research->Category.empty())
			ExpectEffect(research->Index, research->Category, research->Type);
	// Camouflage, flags and signals share one kind of record, so one loop serves all three;
	// pointers keep the tables from being copied.
	for(const auto *list : {&tables.CamouflageStatusList, &tables.FlagStatusList, &tables.SignalStatusList})
		for(const auto &paint : *list)
			ExpectNamedEffect(paint->Index, paint->Category, paint->Type);
}

TEST(EffectsTest, SquadronsCanFightAtLevelOne)
{
	Delivered all;
	for(const auto &carrier : all.Tables.ShipSpecStatusList) {
		O_CalculateShip ship;
		// Only ships with a flight deck are calculated, with ones for all the levels. The others
		// stay without data and have no squadrons to check.
		if(carrier->FlightDeck.UseCheck)
			ship.SetData(carrier->Index, 1, 1, 1, 1);
		for(const auto &squadron : ship.m_SquadronSpecStatus) {
			EXPECT_GT(squadron->Fuselage.Survivability, 0) << squadron->Index;
			// A squadron has one role or another, so a single one of the three damages above zero
			// is enough.
			EXPECT_GT(squadron->Fighter.Damage + squadron->TorpedoBomber.Damage + squadron->DiveBomber.Damage, 0)
			        << squadron->Index;
		}
	}
}
