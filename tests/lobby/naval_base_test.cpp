/*
 * Checks the harbour scene on a small hand-built tree: how bright its two lights are at a given
 * hour, and which ship model is docked. The controller runs on customTime instead of the system
 * clock, so each hour can be set and refreshed in turn.
 */
#include "lobby/harbour/naval_base.h"

#include <gtest/gtest.h>

#include "core/kit/manager_bundle_data.h"
#include "engine/draw/environment.h"
#include "engine/tree/tree.h"

TEST(NavalBase, LightsFollowTheHour)
{
	World world;
	NewObject("Manager_BundleData")->Add<Manager_BundleData>();
	Obj port = BuildTree(R"(<o name="NavalBase">
		<o name="NavalBase_Light"> <Light/> </o>
		<o name="DockedShip"> <o name="Directional Light"> <Light/> </o> <o name="Render_Ship"/> <o name="Stage"> <o name="Cut"/> </o> </o>
		<NavalBase_Controller useSystemTime="false" redTime="#ff0000" whiteTime="#ffffff" blueTime="#0000ff" darkTime="#000000"/> </o>)");
	Handle<NavalBase_Controller> harbour = port->Get<NavalBase_Controller>();
	// The rows are the first and last hours of four spans, 0 to 5, 6 to 11, 12 to 17 and 18 to 23,
	// so an error at either end of a span shows.
	struct {
		float hour, base, ship;
	} const kHours[] = {{0, 0.1625f, 1.575f},     {5, 0.975f, 3.2f},      {6, 0.56875f, 0.96875f}, {11, 0.975f, 1.375f},
	                    {12, 1.09375f, 1.49375f}, {17, 0.5625f, 0.9625f}, {18, 1.225f, 1.16875f},  {23, 0.6f, 0.7f}};
	for(auto [hour, base, ship] : kHours) {
		harbour->customTime = hour;
		harbour->Refresh();
		world.Frame();
		EXPECT_NEAR(port->Find<Light>("NavalBase_Light")->intensity, base, 1e-4f) << hour;
		EXPECT_NEAR(port->Find<Light>("DockedShip/Directional Light")->intensity, ship, 1e-4f) << hour;
	}
	// At 23 the lights keep the colour that they had at 17.
	EXPECT_EQ(port->Find<Light>("NavalBase_Light")->color, (Color{0, 0, 1, 1}));

	// A name that cannot be shown hides the picture of the ship.
	harbour->FlagShipChange("Nameless");
	EXPECT_FALSE(port->Find("DockedShip/Render_Ship")->IsActive());
	harbour->FlagShipChange("DD_us_Fletcher");
	EXPECT_TRUE(port->Find("DockedShip/Render_Ship")->IsActive());
	harbour->FlagShipChange("DD_us_Nobody");
	// Changing to a ship without a model must still put the previous one away.
	EXPECT_FALSE(port->Find("DockedShip/Stage/Cut/DD_us_Fletcher")->IsActive());
}
