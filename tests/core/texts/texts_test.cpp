/*
 * Covers the way from a key to the text a player reads: the language picks the column, then
 * placeholders such as #1 take the values. The fixture's tables and player are in force during a
 * test, so rows and language can be changed between calls. Number grouping and the texts used
 * before sign-in depend on the language too. The last test reads the game's real text files.
 */
#include "core/texts/texts.h"

#include <gtest/gtest.h>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/text_files.h"
#include "engine/core/log.h"
#include "engine/platform/platform.h"

namespace {

class TextsTest : public ::testing::Test {
protected:
	GameTables tables;
	PlayerRecords player;
	RecordsInForce inForce{tables, player};

	void Add(const char *key, const char *english, const char *korean = "")
	{
		// The record holds Korean before English, the reverse of this function's parameters. The
		// other columns stay empty.
		tables.LocalizingDataList.push_back(
		        std::make_shared<LocalizingData>(LocalizingData{key, korean, english, "", "", "", ""}));
	}
};

} // namespace

TEST_F(TextsTest, PlaceholdersTakeTheValues)
{
	Add("Level", "Lv. #1");
	Add("Turned", "#2/#1");
	Add("Odd", "##1 #5 #x #");
	Add("Four", "#1 #2 #3 #4");
	EXPECT_EQ(LocalizationText("Level", 12.f), "Lv. 12");
	EXPECT_EQ(LocalizationText("Level", "12"), "Lv. 12");
	EXPECT_EQ(LocalizationText("Level", 1.5f), "Lv. 1.5");
	// A float cannot hold 123456789 exactly, so whole numbers must not be turned into one on the
	// way.
	EXPECT_EQ(LocalizationText("Level", 123456789), "Lv. 123456789");
	// A placeholder within reach but without a value becomes empty.
	EXPECT_EQ(LocalizationText("Turned", "a"), "/a");
	EXPECT_EQ(LocalizationText("Odd", "a"), "#a #5 #x #");
	// Missing numbers become 0, up to #4. With texts, as in the next line, #3 becomes empty and #4
	// stays as it is written.
	EXPECT_EQ(LocalizationText("Four", 1.f, 2.f), "1 2 0 0");
	EXPECT_EQ(LocalizationText("Four", "a", "b"), "a b  #4");
	// An unknown key comes back as it is, and its own #1 is not replaced.
	EXPECT_EQ(LocalizationText("No key #1", "a"), "No key #1");
}

TEST_F(TextsTest, TheLanguageChoosesTheColumn)
{
	Add("Sea", "sea", "바다");
	EXPECT_EQ(LocalizationText("Sea"), "sea");
	player.OptionData.m_Language = "Kor";
	EXPECT_EQ(LocalizationText("Sea"), "바다");
	player.OptionData.m_Language = "Chn_T";
	// The column for this language is empty, so the English text is used.
	EXPECT_EQ(LocalizationText("Sea"), "sea");

	std::string language = "Kor";
	// The first call reports a change and remembers the language, so the same call reports none
	// the second time.
	EXPECT_TRUE(RefreshLanguage(language, language));
	EXPECT_FALSE(RefreshLanguage(language, language));
	EXPECT_TRUE(RefreshLanguage(language, ""));

	// A new table under way is found at once.
	tables.LocalizingDataList.clear();
	Add("Sea", "ocean");
	EXPECT_EQ(LocalizationText("Sea"), "ocean");
}

TEST_F(TextsTest, AGroupSignIsNeverTheLanguagesDecimalSign)
{
	// U+202F is a narrow no-break space, which keeps the number on one line. German and Russian
	// use it where a point or comma could be read as a decimal sign.
	const std::pair<const char *, const char *> cases[] = {
	        {"Deu", "1\u202F234\u202F567"}, {"Eng", "1,234,567"}, {"Rus", "1\u202F234\u202F567"}, {"Kor", "1,234,567"}};
	for(auto [language, grouped] : cases) {
		player.OptionData.m_Language = language;
		EXPECT_EQ(engine::Format(1234567, "n0"), grouped);
		EXPECT_EQ(engine::Format(1234.5f), "1234.5"); // plain numbers are stored and sent
	}
}

TEST_F(TextsTest, BeforeTheSignInTheSystemDecides)
{
	// The system language is global, so it is kept here and put back at the end.
	std::string before = SystemLanguage();
	const std::pair<const char *, const char *> languages[] = {
	        {"ko", "Kor"}, {"de", "Deu"}, {"zh-TW", "ChnT"}, {"zh-CN", "Eng"}, {"fr", "Eng"}};
	for(auto [system, language] : languages) {
		SetSystemLanguage(system);
		EXPECT_EQ(CurrentLanguage(), language);
	}
	SetSystemLanguage("de");
	// The tables are empty in this test, so this text cannot come from them.
	EXPECT_EQ(LocalizationText_Local("Start_Download_SizeValue", "4.5"), "Größe: 4.5 MB");
	EXPECT_EQ(LocalizationText_Local("No such key", "4.5"), "No such key");
	SetSystemLanguage(before);
}

TEST(TextFiles, TheGamesOwnAreWhole)
{
	// Earlier tests may have logged errors, so the count is compared with its value before
	// reading, not with zero.
	int errors = ErrorCount();
	EXPECT_FALSE(ReadTextFiles("texts").empty());
	EXPECT_FALSE(ReadTextFiles("scenes/opening/texts").empty());
	EXPECT_EQ(ErrorCount(), errors) << LastError();
}
