/*
 * Covers three helpers of the screen: the frame rate display, the fitting of children into the
 * safe area, and the list that reuses a few rows for many records. The fixture fixes the screen at
 * 1280 x 720, and the expected anchors and row counts are worked out from that size.
 */
#include "core/kit/infinite_scroll.h"
#include "core/kit/screen.h"

#include <gtest/gtest.h>

#include "engine/draw/device.h"

namespace {

class ScreenTest : public ::testing::Test {
protected:
	~ScreenTest() override { SetScreenSize(1280, 720); }
	struct Start {
		Start() { SetScreenSize(1280, 720); }
	} start;
	World world;
	Obj canvas = NewObject("Canvas");
	void SetUp() override { canvas->Add<Canvas>(); }

	Obj Element(const char *name, Object *parent)
	{
		Obj element = NewObject(name, parent);
		element->Add<LayoutRect>();
		return element;
	}
};

} // namespace

TEST_F(ScreenTest, TheFrameRateIsMeasuredAllTheTime)
{
	Handle<UI_ScreenStatus> status = Element("Status", canvas)->Add<UI_ScreenStatus>();
	Handle<Text> text = status->GetObject().Add<Text>();
	status->Init();
	// These are 2.5 seconds at 48 frames each. The text stays disabled, which shows that measuring
	// does not depend on the display.
	for(int i = 0; i < 120; ++i)
		world.Frame(1.0 / 48);
	EXPECT_NEAR(status->GetFPS(), 48, 2);
	EXPECT_FALSE(text->IsEnabled());
	status->m_ViewScreenLog = status->m_CheckResolution = true;
	world.Frame();
	EXPECT_TRUE(text->IsEnabled());
	EXPECT_NE(text->GetText().find(" - Resolution : 1280 x 720"), std::string::npos);
}

TEST_F(ScreenTest, ChildrenKeepToTheSafeArea)
{
	Obj panel = Element("Panel", canvas), background = Element("Image_BG", canvas), ignored = Element("Sea", canvas);
	canvas->Add<UI_ScreenSafeArea>()->IgnoreName = {"Sea"};
	world.Frame();
	const Vec4 &safe = GetScreen().safeArea;
	// Anchors are fractions of the screen. The area holds its corner in x and y and its size in z
	// and w, hence the sums for the far corner.
	EXPECT_EQ(panel->Layout()->GetAnchorMin(), Vec2(safe.x / 1280, safe.y / 720));
	EXPECT_EQ(panel->Layout()->GetAnchorMax(), Vec2((safe.x + safe.z) / 1280, (safe.y + safe.w) / 720));
	// The background keeps its default anchors though it is not on the ignore list.
	EXPECT_EQ(background->Layout()->GetAnchorMin(), Vec2(0.5f));
	EXPECT_EQ(ignored->Layout()->GetAnchorMin(), Vec2(0.5f));
}

TEST_F(ScreenTest, ALongListMakesFewRows)
{
	Obj view = Element("View", canvas), content = Element("Content", view), row = Element("Row", content);
	content->Layout()->SetPivot({0, 1});
	row->Add<Item>()->m_Text = Element("Text", row)->Add<Text>();
	Handle<InfiniteScroll> list = content->Add<InfiniteScroll>();
	list->m_ItemBase = row;
	list->scrollRect = view->Add<ScrollRect>();
	list->listData.resize(100);
	list->ListStart();
	// The division is a whole one: 3 + 3 makes six rows for a hundred records.
	ASSERT_EQ(list->m_itemList.size(), 720u / 200 + 3);
	// Each record takes 210, after a margin of 10.
	EXPECT_EQ(content->Layout()->GetHeight(), 10 + 210 * 100);

	auto scrollTo = [&](float y) {
		content->Layout()->SetAnchoredPosition({0, y});
		list->valueChange();
	};
	scrollTo(210 * 5);
	// Record 5 is at the top edge, but the first row holds record 3, two further up. Texts count
	// from 1, hence "4".
	EXPECT_EQ(list->m_itemList[0]->Get<Item>()->m_Text->GetText().substr(0, 4), "4 - ");
	EXPECT_EQ(list->m_itemList[0]->Layout()->GetAnchoredPosition(), Vec2(10, -10 - 210 * 3));
	scrollTo(210 * 99);
	// Starting two rows above record 99, six rows reach past the last record, so the final one has
	// nothing to show.
	EXPECT_FALSE(list->m_itemList.back()->Get<Item>()->m_Text->GetObject().IsActiveSelf());
	scrollTo(0);
	EXPECT_EQ(list->m_itemList[0]->GetName(), "0");
	EXPECT_EQ(list->m_itemList[0]->Get<Item>()->m_Text->GetText().substr(0, 4), "1 - ");
}
