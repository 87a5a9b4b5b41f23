// Walks the texts of all layouts, hidden ones included: each must have room in every language.

#include <gtest/gtest.h>

#include "core/game.h"
#include "core/texts/text_components.h"
#include "core/texts/texts.h"
#include "engine/draw/device.h"
#include "engine/tree/tree.h"
#include "engine/ui/layout_groups.h"
#include "tests/content/delivered.h"

// Loads scenes at a fixed screen size, fills them with the texts of each language and asks each
// text whether it has room. The first test takes the texts where the layouts have them; the second
// puts one dialog line after another into a single panel. In both, the language is set first,
// because texts and fonts follow it, and the tree is arranged last, just before the measuring.
TEST(LayoutTexts, HaveRoomInSixLanguages)
{
	Delivered delivered;
	SetScreenSize(1280, 720); // others show more
	int seen = 0;
	for(const std::string &scene : ListScenes()) {
		if(scene.starts_with("Gallery") || scene == "Managers")
			continue;
		World world;
		world.LoadScene(scene);
		world.Frame();
		const RecordsInForce signedIn(delivered.Tables, delivered.Player); // the title's own client has no texts yet
		for(const char *language : {"Kor", "Eng", "Jpn", "Rus", "Deu", "ChnT"}) {
			delivered.Player.OptionData.m_Language = language;
			for(const Obj &root : world.AllRoots()) {
				std::vector<Handle<Text>> texts;
				for(const auto &key : root->GetAllBelow<Orvendale::LocalizationText>(true)) {
					key->LocalizationRefresh();
					// A label without a key shows nothing from the tables; its null handle is
					// passed over below.
					texts.push_back(key->Key.empty() ? nullptr : key->Get<Text>());
				}
				for(const auto &key : root->GetAllBelow<Orvendale::UI_OpeningLocalizedKey>(true)) {
					key->SetText();
					texts.push_back(key->Get<Text>());
				}
				// The language has changed since the scene was loaded, so the fonts have to be
				// picked again by hand.
				for(const auto &font : root->GetAllBelow<Orvendale::TextFontChanger>(true))
					font->OnCreated();
				// No frame runs between two languages, so the new sizes must be worked out here.
				ArrangeNow(*root);
				for(const Handle<Text> &text : texts)
					EXPECT_TRUE(!text || text->HasRoom()) << text->GetObject().GetPath() << ": " << text->GetText();
				seen += int(texts.size());
			}
		}
	}
	EXPECT_GT(seen, 0);
}

TEST(LayoutTexts, TheSpeakersPanelHoldsEveryLine)
{
	Delivered delivered;
	SetScreenSize(1280, 720);
	World world;
	world.LoadScene("OpeningScene");
	world.Frame();
	const RecordsInForce signedIn(delivered.Tables, delivered.Player);
	const std::vector<Obj> roots = world.AllRoots();
	const Obj overlay = *std::ranges::find(roots, "Manager_Dialog", [](const Obj &root) { return root->GetName(); });
	const Handle<Text> line = overlay->Find<Text>("Group_Dialog/Image_Dialog/Text_Dialog");
	for(const char *language : {"Kor", "Eng", "Jpn", "Rus", "Deu", "ChnT"}) {
		delivered.Player.OptionData.m_Language = language;
		// Once for each language is enough, as the lines below change only the text.
		Orvendale::FontChange(overlay);
		// Speakers' names share the prefix of the lines but aren't lines themselves.
		for(const Ref<LocalizingData> &row : delivered.Tables.LocalizingDataList)
			if(row->Key.starts_with("Dialog_") && !row->Key.starts_with("Dialog_Name")) {
				line->SetText(LocalizationText(row->Key));
				ArrangeNow(*overlay);
				EXPECT_TRUE(line->HasRoom()) << row->Key << ": " << line->GetText();
			}
	}
}
