// What reaches the picture, pixel by pixel.

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/draw/mesh.h"
#include "engine/draw/renderer.h"
#include "engine/motion/clip.h"
#include "engine/text/utf8.h"
#include "engine/tree/tree.h"
#include "engine/ui/atlas.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

class InterfaceDrawing : public testing::Test {
protected:
	struct Start {
		Start()
		{
			SetScreenSize(320, 180);
			isOpen = Device::Open({.width = 320, .height = 180, .window = false});
		}
		~Start()
		{
			Device::Close();
			SetScreenSize(1280, 720);
		}
		bool isOpen;
	} start; // before the world is made, after it has ended
	World world;
	Obj root = NewObject("Screen");
	Handle<Canvas> canvas = root->Add<Canvas>();

	// A skip in SetUp keeps the test's body from running, so no test asks for a device that did
	// not open.
	void SetUp() override
	{
		if(!start.isOpen)
			GTEST_SKIP() << "nothing can be drawn here";
	}

	// Edges are units of a screen of 1280 x 720: four a pixel.
	Handle<Image> Make(LayoutEdges edges, Color color, const char *picture = "", Object *parent = nullptr)
	{
		Handle<Image> image = NewObject("Image", parent ? parent : root.get())->Add<Image>();
		image->Layout().SetEdges(edges);
		image->SetSprite(FindSprite(picture));
		image->SetColor(color);
		return image;
	}

	// Red, green and blue of a pixel counted from the upper left.
	std::string At(int x, int y)
	{
		// Each call runs a whole frame first, so a change made just before is in the picture, and
		// two calls in a row are two frames apart.
		world.Frame();
		std::vector<uint8_t> pixels = Device::Get()->Picture().Read();
		// Four bytes a pixel, row after row from the top: (160, 90) starts at byte (90 * 320 +
		// 160) * 4 = 115840.
		const uint8_t *pixel = &pixels[size_t(y * 320 + x) * 4];
		char text[16];
		std::snprintf(text, sizeof text, "%02x%02x%02x", pixel[0], pixel[1], pixel[2]);
		return text;
	}
};

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1};

TEST_F(InterfaceDrawing, ADimTextGetsAnEdgeFromItsShadowAndInkNone)
{
	Make({}, kGreen);
	const Handle<Text> text =
	        BuildTree(R"(<o> <Text text="I" size="400" align="Center" shadow="#00000080"/> </o>)", root.get())->Get<Text>();
	// What lies just before and just behind the letter's stem, along a line through it.
	auto sides = [&](Color color, const std::string &stem) {
		text->SetColor(color);
		// Both walks start in the middle of the stem and stop at the first pixel of another
		// colour. That one may be a blend of letter and ground, so the one beyond it is read.
		int left = 160, right = 160;
		while(At(left, 90) == stem)
			left--;
		while(At(right, 90) == stem)
			right++;
		return At(left - 1, 90) + " " + At(right + 1, 90);
	};
	// Red gets black on both sides. White keeps a plain shadow on its right alone, where black of
	// alpha 0x80 leaves 255 - 128 = 127 of the green, which is 7f. Black shows neither.
	EXPECT_EQ(sides(kRed, "ff0000"), "000000 000000");
	EXPECT_EQ(sides(Color(), "ffffff"), "00ff00 007f00");
	EXPECT_EQ(sides({0, 0, 0, 1}, "000000"), "00ff00 00ff00");
}

TEST_F(InterfaceDrawing, ATextKeepsItsFirstLettersWhenItsLastFillTheAtlas)
{
	const char *const huge = R"(<o> <Text size="1600" align="Center" color="#ff0000" overflowX="true" overflowY="true"/> </o>)";
	const Handle<Text> text = BuildTree(huge, root.get())->Get<Text>();
	text->SetText("I");
	ASSERT_EQ(At(160, 90), "ff0000");
	const std::vector<uint8_t> alone = Device::Get()->Picture().Read();
	// Huge letters, new each time, on lines far out of sight.
	char32_t ideograph = 0x9000;
	for(const int generation = Atlas::Get().Generation(); Atlas::Get().Generation() == generation;) {
		std::string others;
		for(int i = 0; i < 8; i++)
			AppendCodePoint(others, ideograph++);
		text->SetText("\n\nI\n\n" + others);
		world.Frame();
		ASSERT_TRUE(Device::Get()->Picture().Read() == alone);
	}
}

TEST_F(InterfaceDrawing, TurnedEdgesAreSmooth)
{
	// 160 units are 40 pixels, so the image covers the columns 140 to 179.
	Handle<Image> image = Make({.w = "160", .h = "160"}, kRed);
	EXPECT_EQ(At(179, 90), "ff0000");
	// Turned by this angle, the right edge meets the middle row at 20 / cos(26.57°) = 22.4 pixels
	// from the centre, within column 182.
	image->GetObject().SetLocalEuler({0, 0, 26.57f});
	EXPECT_EQ(At(180, 90), "ff0000");
	std::string edge = At(182, 90); // which it crosses at a third
	// Comparing text works as comparing numbers here: both have six lower-case hex digits, and red
	// comes first.
	EXPECT_TRUE(edge > "300000" && edge < "b00000") << edge;
	EXPECT_EQ(At(184, 90), "000000");
}

TEST_F(InterfaceDrawing, NothingIsDrawnBeneathAnOpaquePageUntilItLetsSomethingThrough)
{
	auto camera = NewObject("Eye")->Add<Camera>();
	camera->clear = ClearMode::Color;
	camera->background = kGreen;
	auto box = NewObject("Box")->Add<MeshRenderer>();
	box->mesh = "Box";
	box->GetObject().SetPosition({0, 0, 10});
	Handle<Image> page = Make({.left = "0", .right = "0", .top = "0", .bottom = "0"}, kRed);
	world.Run(0.5);
	EXPECT_EQ(At(2, 2), "ff0000");
	// One call is the page alone; the box behind it must not cost another.
	EXPECT_EQ(Device::Get()->DrawCalls(), 1);

	page->SetColor(kRed.WithAlpha(0.6f));
	// Red is 0.6 * 255 = 153, or 99, and the green behind it 0.4 * 255 = 102, or 66.
	EXPECT_EQ(At(2, 2), "996600");
	page->SetColor(kRed);
	// 40 units free the ten leftmost columns, so the pixel at 2 shows the camera's background.
	page->Layout().SetEdges({.left = "40", .right = "0", .top = "0", .bottom = "0"});
	EXPECT_EQ(At(2, 2), "00ff00");
}

TEST_F(InterfaceDrawing, ManyPortraitsComeOverSeveralFramesButAllAtOnceForALonePicture)
{
	AddPictureMaker("faces", {10, 10}, [](const std::string &) -> DrawPixels {
		return [](int width, int height) { return std::vector<uint8_t>(size_t(width * height) * 4, 255); };
	});
	// Twelve images lie on top of each other and the last has the colour, so the middle of the
	// screen tells whether the last portrait has come. Names differ between the rounds, so nothing
	// made before can be used again.
	auto addTwelve = [&](const std::string &name, Color color) {
		for(int i = 0; i < 12; i++)
			Make({.w = "80", .h = "80"}, i == 11 ? color : Color(), ("faces/" + name + std::to_string(i)).c_str());
	};
	addTwelve("first", kRed);
	EXPECT_EQ(At(160, 90), "ff0000");
	world.Run(0.2);
	addTwelve("later", kGreen);
	// White means that some of the later portraits already cover the red one, while the twelfth,
	// the green one, is still to come.
	EXPECT_EQ(At(160, 90), "ffffff");
	world.Run(0.2);
	EXPECT_EQ(At(160, 90), "00ff00");
}

TEST_F(InterfaceDrawing, PicturesShowInTheFirstFrame)
{
	int errors = ErrorCount();
	// The image is 100 pixels wide and high. No frame has run before the first look, so a picture
	// that came later would be missed.
	Make({.left = "0", .top = "0", .w = "400", .h = "400"}, kRed, "ui_general/Box");
	EXPECT_EQ(At(50, 50), "ff0000");
	EXPECT_EQ(At(110, 50), "000000");
	EXPECT_NE(At(0, 0), "ff0000"); // its corner is round
	EXPECT_EQ(ErrorCount(), errors) << LastError();
}

TEST_F(InterfaceDrawing, EveryKindOfChangeIsSeen)
{
	Handle<Image> image = Make({.left = "0", .top = "0", .w = "400", .h = "400"}, kRed);
	EXPECT_EQ(At(50, 50), "ff0000");
	image->SetColor(kGreen);
	EXPECT_EQ(At(50, 50), "00ff00");
	// A quarter of 100 pixels doesn't reach the middle.
	image->SetFill(0.25f);
	EXPECT_EQ(At(50, 50), "000000");
	image->SetFill(1);
	Handle<CanvasGroup> group = root->Add<CanvasGroup>();
	group->SetAlpha(0.5f);
	EXPECT_EQ(At(50, 50), "008000");
	// The motion sets alpha by the property's name; at time 0 its curve gives 0.
	Motion({"Fade", 1, false, {{"", "CanvasGroup.alpha", "0: 0; 1: 1"}}, {}}, *root).Apply(0);
	EXPECT_EQ(At(50, 50), "000000");
	group->SetAlpha(1);
	// Positions count pixels, where edges count units: the image now covers the columns 200 to
	// 299.
	image->GetObject().Translate({200, 0, 0});
	EXPECT_EQ(At(50, 50), "000000");
	EXPECT_EQ(At(250, 50), "00ff00");
	Make({}, kRed);
	EXPECT_EQ(At(250, 50), "ff0000");
	image->GetObject().SetAsLastSibling();
	EXPECT_EQ(At(250, 50), "00ff00");
	canvas->SetEnabled(false);
	EXPECT_EQ(At(250, 50), "000000");
}

TEST_F(InterfaceDrawing, MasksCutWhatSticksOutAlsoWhenItIsTurned)
{
	// The view is wholly transparent, yet its rectangle of 100 pixels still cuts what is inside.
	Handle<Image> view = Make({.left = "0", .top = "0", .w = "400", .h = "400"}, {0, 0, 0, 0});
	view->GetObject().Add<Mask>();
	Handle<Image> inside = Make({.w = "1000", .h = "200"}, kRed, "", &view->GetObject());
	EXPECT_EQ(At(50, 50), "ff0000");
	EXPECT_EQ(At(110, 50), "000000");
	// The band is 50 pixels thick and now runs from the lower left to the upper right. (95, 5)
	// lies on its middle line, (5, 5) about 64 pixels off it.
	inside->GetObject().SetLocalEuler({0, 0, 45});
	EXPECT_EQ(At(95, 5), "ff0000");
	EXPECT_EQ(At(104, 50), "000000");
	EXPECT_EQ(At(5, 5), "000000");
}

// As the sparks of a button are under the window that opens over it.
TEST_F(InterfaceDrawing, MeshesLieAmongTheElements)
{
	Make({}, kGreen);
	Obj mesh = NewObject("Mesh", root);
	mesh->Add<MeshRenderer>()->SetMesh(Mesh::Find("Box"));
	mesh->SetPosition({160, 90, 0});
	mesh->SetLocalScale(Vec3(400));
	// The mesh's shade isn't known beforehand, so it is kept, and the later looks are compared
	// with it.
	std::string shown = At(160, 90);
	EXPECT_NE(shown, "00ff00");
	Handle<Image> above = Make({}, kRed);
	EXPECT_EQ(At(160, 90), "ff0000");
	above->GetObject().SetAsFirstSibling();
	EXPECT_EQ(At(160, 90), shown);
	root->Add<CanvasGroup>()->SetAlpha(0);
	EXPECT_NE(At(160, 90), shown);
}

TEST_F(InterfaceDrawing, TextIsDrawnInItsColour)
{
	Handle<Text> text = NewObject("Text", root)->Add<Text>();
	text->Layout().SetEdges({});
	text->SetFontSize(400);
	text->SetAlign(Align::Center);
	text->SetText("■");
	text->SetColor(kGreen);
	EXPECT_EQ(At(160, 95), "00ff00");
	// The tag replaces the text's colour. Multiplied with the green that is still set, red would
	// come out black.
	text->SetText("<color=#FF0000>■</color>");
	EXPECT_EQ(At(160, 95), "ff0000");
}

// Names in the world take room in the atlas, too, while the interface lies still.
TEST_F(InterfaceDrawing, AnAtlasThatStartsOverIsPaintedAnew)
{
	Handle<Text> text = NewObject("Text", root)->Add<Text>();
	text->Layout().SetEdges({});
	text->SetFontSize(400);
	text->SetAlign(Align::Center);
	text->SetText("■");
	ASSERT_EQ(At(160, 95), "ffffff");
	const int before = Atlas::Get().Generation();
	// The text itself isn't touched here. Only the new generation can tell the interface that the
	// letter's place in the atlas is no longer valid.
	for(char32_t letter = 'A'; Atlas::Get().Generation() == before; letter++)
		Atlas::Get().Glyph(0, letter, 400);
	EXPECT_EQ(At(160, 95), "ffffff");
}

} // namespace
