/*
 * Places elements by their edges on a screen of 1280 x 720 and compares the rectangles that come
 * out, whose y counts upwards from the lower left. The fixture sets the screen size before it
 * makes the world and the canvas, Element gives a new object a LayoutRect, and ExpectNear allows
 * for rounding. Rectangles can be read right after an edge, a size or a parent changes. Layout
 * groups, fitters and the canvas's scale do their work in a frame, so those tests call
 * world.Frame() or ArrangeNow before they look.
 */
#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/draw/device.h"
#include "engine/tree/tree.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

class LayoutTest : public testing::Test {
protected:
	// In the destructor, so that the size is put back also when a check has ended the test early.
	~LayoutTest() override { SetScreenSize(1280, 720); }

	Obj Element(Object *parent, LayoutEdges edges, const char *name = "Element")
	{
		Obj element = NewObject(name, parent);
		element->Add<LayoutRect>()->SetEdges(edges);
		return element;
	}

	struct Start {
		Start() { SetScreenSize(1280, 720); }
	} start; // before the canvas is made
	World world;
	Obj root = NewObject("Screen");
	Handle<Canvas> canvas = root->Add<Canvas>();
};

void ExpectNear(Vec2 a, Vec2 b)
{
	EXPECT_NEAR(a.x, b.x, 0.01f);
	EXPECT_NEAR(a.y, b.y, 0.01f);
}

TEST_F(LayoutTest, EdgesPlaceAnElementAsWritten)
{
	struct Case {
		LayoutEdges edges;
		Rect expected; // on a screen of 1280 x 720
	};
	// An element with one edge and a size keeps that distance: right 20 and w 64 give x = 1280 -
	// 20 - 64 = 1196. Two edges make the size: 1280 - 640 - 16 = 624. Without an edge it is
	// centred and x and y shift it, y upwards: 335 - 5 = 330. With neither edge nor size it fills
	// the screen. The pivot of "0,1" moves nothing: y stays 360 - 50 = 310.
	const Case cases[] = {
	        {{}, {0, 0, 1280, 720}},
	        {{.right = "20", .top = "10", .w = "64", .h = "40"}, {1196, 670, 64, 40}},
	        {{.left = "0", .right = "0", .top = "0", .h = "72"}, {0, 648, 1280, 72}},
	        {{.w = "900", .h = "560"}, {190, 80, 900, 560}},
	        {{.w = "100", .h = "50", .x = "30", .y = "-5"}, {620, 330, 100, 50}},
	        {{.left = "50%", .right = "16"}, {640, 0, 624, 720}},
	        {{.left = "25%+8", .w = "100", .h = "100", .pivot = "0,1"}, {328, 310, 100, 100}},
	        {{.left = "10", .w = "50%"}, {10, 0, 640, 720}},
	};
	for(const Case &each : cases) {
		Rect found = Element(root, each.edges)->Layout()->GetScreenRect();
		ExpectNear(found.Min(), each.expected.Min());
		ExpectNear(found.Size(), each.expected.Size());
	}
}

TEST_F(LayoutTest, WhoUsesACardNamesOnlyWhatDiffers)
{
	Obj card = Element(root, {.w = "200", .h = "50"});
	// Only the right edge is named, so the size stays and x becomes 1280 - 10 - 200 = 1070.
	card->Layout()->SetEdges({.right = "10"});
	ExpectNear(card->Layout()->GetScreenRect().Min(), {1070, 335});
	ExpectNear(card->Layout()->GetSize(), {200, 50});
	// Two opposite edges overrule the width from before, 1280 - 20 = 1260, while the height of 50
	// stays.
	card->Layout()->SetEdges({.left = "10", .right = "10"});
	ExpectNear(card->Layout()->GetSize(), {1260, 50});
}

TEST_F(LayoutTest, LocalAndAnchoredPositionAreOneValue)
{
	Obj card = Element(root, {.left = "100", .bottom = "50", .w = "20", .h = "10"});
	LayoutRect &layout = *card->Layout();
	// Anchored positions run from the corner that the edges name to the element's middle, 100 + 20
	// / 2 = 110. Local ones run from the parent's middle, hence the 640 and 360 taken off below.
	ExpectNear(layout.GetAnchoredPosition(), {110, 55});
	ExpectNear(card->GetLocalPosition(), {110 - 640, 55 - 360});
	card->SetLocalPosition({0, 0, 0});
	ExpectNear(layout.GetAnchoredPosition(), {640, 360});
	layout.SetAnchoredPosition({0.1f, 0.7f});
	// Compared without tolerance: a value worked out again from the local position could lose its
	// last digits by way of 640.
	EXPECT_EQ(layout.GetAnchoredPosition(), Vec2(0.1f, 0.7f)); // exactly what was set

	// Offsets and size delta follow each other.
	Obj fill = Element(root, {.left = "10", .right = "30", .top = "7", .bottom = "5"});
	ExpectNear(fill->Layout()->GetOffsetMin(), {10, 5});
	ExpectNear(fill->Layout()->GetOffsetMax(), {-30, -7});
	// The lower left corner stays where it is and the size gives way: 1280 - 10 - 40 = 1230 and
	// 720 - 5 = 715.
	fill->Layout()->SetOffsetMax({-40, 0});
	ExpectNear(fill->Layout()->GetOffsetMin(), {10, 5});
	ExpectNear(fill->Layout()->GetSize(), {1230, 715});
}

TEST_F(LayoutTest, ChildrenFollowTheirParentAtOnce)
{
	Obj panel = Element(root, {.w = "400", .h = "200"});
	Obj corner = Element(panel, {.right = "0", .top = "0", .w = "10", .h = "10"});
	Obj inner = Element(Element(panel, {.left = "10", .right = "10"}), {.w = "50%"});
	// The panel grows around its middle, so its upper right corner comes to 640 + 300 and 360 +
	// 150. The inner element has half of 600 - 20, which is 290. No frame runs before these are
	// read.
	panel->Layout()->SetSizeDelta({600, 300});
	ExpectNear(corner->Layout()->GetScreenRect().Max(), {940, 510});
	EXPECT_FLOAT_EQ(inner->Layout()->GetWidth(), 290);

	// A clone keeps its anchored place below another parent; one that is moved in place keeps its place on the screen.
	Obj other = Element(root, {.left = "0", .bottom = "0", .w = "100", .h = "100"});
	Obj copy = Clone(corner, other);
	ExpectNear(copy->Layout()->GetScreenRect().Max(), {100, 100});
	Rect before = corner->Layout()->GetScreenRect();
	corner->SetParent(other);
	ExpectNear(corner->Layout()->GetScreenRect().Min(), before.Min());
	// With false, the place on the screen is not kept.
	corner->SetParent(panel, false);
	ExpectNear(corner->GetLocalPosition(), {0, 0});
}

TEST_F(LayoutTest, TheScaleMatchesHeightOnlyOnWideScreens)
{
	struct Case {
		int width, height;
		Vec2 units;
	};
	// The scale is the smaller of width / 1280 and height / 720. 2400 x 1080 gives 1.5 and so 1600
	// units across; 1024 x 768 gives 0.8 and so 960 units down. The canvas is thus never smaller
	// than 1280 x 720 units.
	for(const Case &each : {Case{2400, 1080, {1600, 720}}, Case{1024, 768, {1280, 960}}, Case{1920, 1080, {1280, 720}}}) {
		SetScreenSize(each.width, each.height);
		world.Frame();
		ExpectNear(canvas->Layout().GetSize(), each.units);
		// The size above is in units, this rectangle in pixels.
		Rect whole = canvas->Layout().GetScreenRect();
		ExpectNear(whole.Min(), {0, 0});
		ExpectNear(whole.Size(), {each.width, each.height});
	}
}

TEST_F(LayoutTest, GroupsPlaceActiveChildrenInOrder)
{
	Obj column = Element(root, {.left = "0", .top = "0", .w = "200", .h = "300"});
	column->Add<VerticalGroup>();
	Obj first = Element(column, {.w = "200", .h = "40"}), hidden = Element(column, {.w = "200", .h = "70"});
	Obj last = Element(column, {.w = "200", .h = "40"});
	hidden->SetActive(false);
	world.Frame();
	ExpectNear(first->Layout()->GetScreenRect().Min(), {0, 680});
	// The hidden child takes no room: 720 - 40 - 40 = 640. With its 70 it would be 570.
	ExpectNear(last->Layout()->GetScreenRect().Min(), {0, 640});
	last->SetAsFirstSibling();
	// Arranges the column without waiting for the next frame.
	ArrangeNow(*column);
	ExpectNear(last->Layout()->GetScreenRect().Min(), {0, 680});
}

TEST_F(LayoutTest, AFittedPanelFollowsTheTextInIt)
{
	Obj panel = Element(root, {.left = "0", .top = "0", .w = "10", .h = "10"});
	panel->Add<HorizontalGroup>();
	panel->Add<SizeFitter>();
	Obj label = Element(panel, {.w = "1", .h = "30"});
	Handle<Text> text = label->Add<Text>();
	// The width passes from the text to the label by this fitter and on to the panel by the
	// panel's own. Both must happen in one frame, from the inside out. The widths of 1 and 10
	// above are there to be replaced.
	label->Add<SizeFitter>();
	text->SetText("Fleet");
	world.Frame();
	EXPECT_FLOAT_EQ(panel->Layout()->GetWidth(), text->GetPreferredWidth());
	float before = panel->Layout()->GetWidth();
	text->SetText("Fleet of the Admiral");
	world.Frame();
	EXPECT_GT(panel->Layout()->GetWidth(), before);
	EXPECT_FLOAT_EQ(panel->Layout()->GetWidth(), text->GetPreferredWidth());
}

// The column's width wraps the text, whose height makes the column: all of it in the first frame.
TEST_F(LayoutTest, AColumnOfTextsGrowsDownFromItsTop)
{
	Obj column = BuildTree(R"(<o left="0" top="0" w="300" h="10"> <VerticalGroup fill="true"/> <SizeFitter across="false"/>
		<o w="50"> <Text size="20" text="Far more than what would fit on a line that is three hundred wide"/> <SizeFitter across="false"/> </o>
		<o name="Last" w="50" h="30"/> </o>)",
	                       root);
	world.Frame();
	// The text takes two lines of 20 * 1.2 = 24 at the column's width. At its own 50 it would take
	// more and push this element down.
	ExpectNear(column->Find("Last")->Layout()->GetScreenRect().Min(), {0, 720 - 2 * 24 - 30});
	ExpectNear(column->Layout()->GetScreenRect().Max(), {300, 720});
}

// Screens and the widgets that follow ships write everything again in every frame.
TEST_F(LayoutTest, WhatIsWrittenAgainChangesNothing)
{
	Obj panel = Element(root, {.w = "400", .h = "200"}), label = Element(panel, {.w = "100", .h = "30"});
	Handle<CanvasGroup> group = panel->Add<CanvasGroup>();
	Handle<Text> text = label->Add<Text>();
	Handle<RawImage> picture = Element(panel, {.w = "50", .h = "50"})->Add<RawImage>();
	// Returns the interface's count of changes after writing, so two calls can be compared.
	auto write = [&] {
		canvas->SetOrder(3);
		panel->SetParent(root);
		panel->SetPosition({300, 200, 0});
		panel->Layout()->SetSizeDelta({300, 100});
		group->SetAlpha(0.5f);
		group->SetInteractable(false);
		group->SetReceivesTouches(false);
		text->SetText("Fleet");
		text->SetFont(Font::Load("NotoSansDisplay-Bold"));
		text->SetFontSize(20);
		text->SetAlign(Align::Center);
		text->SetBestFit(10, 20);
		picture->SetSprite(FindSprite("ui_general/Box"));
		return Interface::Get().CountChanges();
	};
	write();
	world.Frame();
	// The round before the frame sets the values and this one gives the count to compare with, so
	// a difference can come only from the last round, which writes nothing new.
	unsigned before = write();
	EXPECT_EQ(write(), before);
}

TEST_F(LayoutTest, PreferredSizeIsRightAtOnce)
{
	Handle<Text> text = NewObject("Text", root)->Add<Text>();
	text->SetText("Lv 1");
	float narrow = text->GetPreferredWidth();
	text->SetText("Lv 12");
	EXPECT_GT(text->GetPreferredWidth(), narrow);
	text->SetText("<color=#FF0000>Lv 12</color>");
	// Tags are not letters and must add no width.
	float tagged = text->GetPreferredWidth();
	text->SetText("Lv 12");
	EXPECT_FLOAT_EQ(tagged, text->GetPreferredWidth());

	// An element that takes its preferred width shows the text on one line.
	text->Layout().SetSize({text->GetPreferredWidth(), 100});
	// One line of the default size. Had rounding made the width a trace too small, the text would
	// wrap and be two lines high.
	EXPECT_FLOAT_EQ(text->GetPreferredHeight(), 24 * 1.2f);
}

} // namespace
