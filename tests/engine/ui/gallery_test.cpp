// The gallery of elements, played as a person would.

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/draw/device.h"
#include "engine/journey/journey.h"
#include "engine/tree/tree.h"
#include "engine/ui/controls.h"

using namespace engine;

TEST(InterfaceGallery, EveryControlAnswersToTouchAndKeys)
{
	SetScreenSize(2400, 1080);
	World world;
	int errors = ErrorCount();
	world.LoadScene("GalleryInterface");
	world.Frame();
	// Stops here if the scene reported errors, as the journey's steps would then fail for reasons
	// that hide the first one.
	ASSERT_EQ(ErrorCount(), errors) << LastError();

	Obj controls = world.Find("Gallery/Controls");
	// A step that doesn't hold throws JourneyFailed, which ends the test. Night loses its mark by
	// a tap and Fog gains one, so both directions of a switch are played.
	PlayJourney(R"(
		type "Controls/Name" "Nelson"
		text "Controls/Name/Text" "Nelson"
		gone "Controls/Name/Placeholder"
		tap "Controls/Night"
		gone "Controls/Night/Box/Mark"
		tap "Controls/Fog"
		see "Controls/Fog/Box/Mark"
		tap "Controls/Grade"
		tap "Controls/Grade/Dropdown List/View/Content/Item 2"
		text "Controls/Grade/Text" "Battleships"
		gone "Controls/Grade/Dropdown List"
		drag "Controls/Music" "Controls/Title"
	)",
	            "gallery", nullptr, ".");
	// The title that the drag ends on gives no exact value, so a range is checked.
	EXPECT_GT(controls->Find("Music")->Get<Slider>()->GetValue(), 0.3f);
	EXPECT_LT(controls->Find("Music")->Get<Slider>()->GetValue(), 0.6f);
	SetScreenSize(1280, 720);
}

TEST(Journey, SeesOnlyWhatIsShown)
{
	SetScreenSize(1280, 720);
	World world;
	Obj screen = NewObject("Screen");
	Handle<Canvas> canvas = screen->Add<Canvas>();
	Handle<CanvasGroup> group = screen->Add<CanvasGroup>();
	Obj panel = BuildTree(R"(<o name="Panel" w="100" h="100"> <Image/> </o>)", screen);
	EXPECT_EQ(FindShown("Panel"), panel);
	canvas->SetEnabled(false);
	EXPECT_FALSE(FindShown("Panel"));
	canvas->SetEnabled(true);
	group->SetAlpha(0);
	EXPECT_FALSE(FindShown("Panel"));
	// The parent's alpha is still 0, so the panel shows only because its own group leaves the
	// parents out.
	panel->Add<CanvasGroup>()->SetIgnoresParents(true);
	EXPECT_EQ(FindShown("Panel"), panel);
	// 2000 to the side is beyond a screen 1280 wide, though nothing hides the panel.
	panel->SetLocalPosition({2000, 0, 0});
	EXPECT_FALSE(FindShown("Panel"));
}

TEST(Journey, AStepThatDoesNotHoldFails)
{
	SetScreenSize(1280, 720);
	World world;
	world.LoadScene("GallerySteps");
	world.Frame();
	// This step is true and shows that Gold can be read in the scene, so the false steps about it
	// below fail for what they claim and not because the scene is missing.
	EXPECT_NO_THROW(PlayJourney("reads Gold 1,150", "test", nullptr, "."));
	for(const char *step : {"reads Gold 5", "number Gold = 150", "number Gold about 1150", "enabled Locked", "disabled Count",
	                        "see Astern", "see Abeam", "see Gold twice", "tap Count until Nothing", "tap @0,0,-50",
	                        "include nothing", "find Ships Nobody", "drag Count +5,5 left"})
		EXPECT_THROW(PlayJourney(std::string("within 1 ") + step, "test", nullptr, "."), JourneyFailed) << step;
}
