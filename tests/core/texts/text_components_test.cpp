/*
 * Runs text components on a small canvas, frame by frame, against records the test controls. The
 * fixture puts its own tables and player in force, so adding a row or changing m_Language is seen
 * by the components. Two tests let World::Frame drive the component, while the font test calls
 * FontChange directly.
 */
#include "core/texts/text_components.h"

#include <gtest/gtest.h>

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/ui/canvas.h"

using Orvendale::LocalizationText;
using Orvendale::UI_OpeningLocalizedKey;

namespace {

class TextComponentsTest : public ::testing::Test {
protected:
	GameTables tables;
	PlayerRecords player;
	// Must stay below tables and player: members are built in this order and destroyed in reverse,
	// so the records outlive the object that refers to them.
	RecordsInForce inForce{tables, player};
	World world;
	Obj canvas = NewObject("Canvas");
	Handle<Text> text;
	void SetUp() override
	{
		canvas->Add<Canvas>();
		text = NewObject("Text", canvas)->Add<Text>();
	}
};

} // namespace

TEST_F(TextComponentsTest, TextsWaitForTheirTable)
{
	text->SetText("...");
	text->GetObject().Add<LocalizationText>()->Key = "Sea";
	world.Frame();
	world.Frame();
	// With no table the text is left as it was, and the component keeps trying in later frames
	// instead of giving up after the first.
	EXPECT_EQ(text->GetText(), "...");
	tables.LocalizingDataList.push_back(std::make_shared<LocalizingData>(LocalizingData{"Sea", "바다", "sea", "", "", "", ""}));
	world.Frame();
	EXPECT_EQ(text->GetText(), "sea");
}

TEST_F(TextComponentsTest, TitleTextsAreSetOncePerLanguage)
{
	player.OptionData.m_Language = "Eng";
	Handle<UI_OpeningLocalizedKey> key = text->GetObject().Add<UI_OpeningLocalizedKey>();
	key->m_Key = "Start_Download_Button_Quit";
	world.Frame();
	EXPECT_EQ(text->GetText(), "Quit");
	key->SetText("other");
	// The language has not changed since the first setting, so this second call has no effect. A
	// new language lets the next call through.
	EXPECT_EQ(text->GetText(), "Quit");
	player.OptionData.m_Language = "Deu";
	key->SetText();
	EXPECT_EQ(text->GetText(), "Beenden");
}

TEST_F(TextComponentsTest, FontsFollowTheLanguage)
{
	player.OptionData.m_Language = "Jpn";
	text->SetFont(Font::Load("NotoSansDisplay-Bold"));
	Obj hidden = NewObject("Hidden", canvas);
	// An inactive object must be reached as well, or it would appear later in the wrong font.
	hidden->SetActive(false);
	Handle<Text> plain = hidden->Add<Text>();
	Orvendale::FontChange(canvas);
	// A bold text stays bold: the font is replaced by the bold one of the new language.
	EXPECT_EQ(text->GetFont(), BoldFont());
	EXPECT_EQ(text->GetFont()->GetName(), "NotoSansCJKkr-Bold");
	hidden->SetActive(true);
	EXPECT_EQ(plain->GetFont(), RegularFont());
	EXPECT_EQ(BoldFont("Rus")->GetName(), "NotoSansDisplay-Bold");
}
