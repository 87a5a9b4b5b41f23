/*
 * Checks the helpers that turn grades, effects and tactics into colours and words. Effect names
 * come from the text files, which the fixture loads into its own tables before each test, so the
 * expected wording follows those files.
 */
#include "core/helpers/static_function.h"

#include <gtest/gtest.h>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/text_files.h"

namespace {

class StaticFunctionTest : public ::testing::Test {
protected:
	GameTables tables;
	PlayerRecords player;
	// Members are built in the order they are declared and destroyed in reverse, so this must stay
	// below the two it refers to.
	RecordsInForce inForce{tables, player};

	void SetUp() override
	{
		for(auto &[key, text] : ReadTextFiles("texts"))
			tables.LocalizingDataList.push_back(std::make_shared<LocalizingData>(
			        LocalizingData{key, text.Kor, text.Eng, text.Jpn, text.Rus, text.Deu, text.ChnT}));
	}
};

} // namespace

TEST_F(StaticFunctionTest, ColoursAndGrades)
{
	EXPECT_EQ(StaticFunction::GetColor("Red", 0.5f), (Color{0.8627451f, 0.145098f, 0.0627451f, 0.5f}));
	// An unknown colour name gives the default colour and ignores the alpha.
	EXPECT_EQ(StaticFunction::GetColor("Yellow", 0.5f), Color());
	EXPECT_EQ(StaticFunction::GetCompletenessColor(3), StaticFunction::m_Rare);
	EXPECT_EQ(StaticFunction::GetCompleteness(5), "Masterpiece");
	// 1000 + 900 + 90 + 4 gives M, CM, XC and IV.
	EXPECT_EQ(StaticFunction::ToRoman(1994), "MCMXCIV");
	EXPECT_EQ(StaticFunction::ToRoman(0), "");
}

TEST_F(StaticFunctionTest, EffectsAreNamedWithTheirAmount)
{
	EXPECT_EQ(StaticFunction::PartEffectDescription("Hull", "BeltArmor", "Per_Multiply", 5), "Hull belt armour +5%");
	// An amount of 0 leaves only the name.
	EXPECT_EQ(StaticFunction::PartEffectDescription("Hull", "BeltArmor", "Per_Multiply", 0), "Hull belt armour");
	// The fraction is kept.
	EXPECT_EQ(StaticFunction::PartEffectDescription("Reward", "Gold", "Int_Minus", 2.5f), "Campaign gold -2.5");
	EXPECT_EQ(StaticFunction::GetTacticsPriority(5), "Far");
	EXPECT_EQ(StaticFunction::GetTacticsPriority(6), "-");
	EXPECT_EQ(StaticFunction::GetTacticsPriority(-1), "-");
	EXPECT_EQ(StaticFunction::GetTacticsShipTypeString("CV", "Description"), "");
	EXPECT_EQ(StaticFunction::GetTacticsShipTypeString("XX", "Description"), "-");
}
