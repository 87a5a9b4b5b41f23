// Walks the texts of all layouts, hidden ones included: each must have room in every language.

#include <gtest/gtest.h>

#include "core/game.h"
#include "core/texts/text_components.h"
#include "engine/draw/device.h"
#include "engine/tree/tree.h"
#include "engine/ui/layout_groups.h"
#include "tests/content/delivered.h"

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
					texts.push_back(key->Key.empty() ? nullptr : key->Get<Text>());
				}
				for(const auto &key : root->GetAllBelow<Orvendale::UI_OpeningLocalizedKey>(true)) {
					key->SetText();
					texts.push_back(key->Get<Text>());
				}
				for(const auto &font : root->GetAllBelow<Orvendale::TextFontChanger>(true))
					font->OnCreated();
				ArrangeNow(*root);
				for(const Handle<Text> &text : texts)
					EXPECT_TRUE(!text || text->HasRoom()) << text->GetObject().GetPath() << ": " << text->GetText();
				seen += int(texts.size());
			}
		}
	}
	EXPECT_GT(seen, 0);
}
