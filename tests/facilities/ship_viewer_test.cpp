/*
 * Drives the ship viewer with injected mouse, wheel and touch input, and reads the outcome from
 * the camera, the particle systems and the page. The fixture opens the collection, clicks the
 * first warship and takes the viewer and its camera, so a test begins with the page open. The
 * helpers run a frame between injections, so that a press, a move and a release are met one after
 * another. Page buttons are pressed by handler name, and waits of 0.6 seconds let a transition
 * end.
 */
#include "engine/draw/camera.h"
#include "engine/effects/particles.h"
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "engine/ui/listeners.h"
#include "facilities/command/manager_dictionary.h"
#include "tests/lobby/lobby_run.h"

namespace {

constexpr Vec2 kOpenSea{640, 420};

// On the page of the book's first battleship.
class ShipViewer : public LobbyRun {
protected:
	ShipViewer()
	{
		frame->LobbyButtonClick("Collection");
		Pass(0.5);
		Open();
		viewer = Manager_Dictionary::Instance();
		camera = viewer->mainCam->Get<Camera>();
	}
	void Open()
	{
		frame->Find<Button>("Collection/Group_Warship/ScrollView/Content/000")->Click();
		Pass(0.6);
	}
	void Show(const std::string &model)
	{
		viewer->shipName = model;
		viewer->ShipChange();
		Pass(0.6);
	}
	void PressAim() { CallHandlers("Manager_Collection.Collection_AimMode", frame->GetObject()); }
	// Positions are counted from the start, so 30 frames of 40 pixels end 1200 pixels away, and
	// the release falls on the last point moved to. With no frames the loop is skipped and a press
	// and release on one spot remain, which is how Tap uses it.
	void Drag(Vec2 step, int frames)
	{
		input::InjectMouse(kOpenSea, true);
		for(int i = 1; i <= frames; i++) {
			Pass(kFrame);
			input::InjectMouseMove(kOpenSea + step * float(i));
		}
		Pass(kFrame);
		input::InjectMouse(kOpenSea + step * float(frames), false);
		Pass(kFrame);
	}
	void Tap() { Drag({0, 0}, 0); }
	// Both fingers keep the same distance from kOpenSea: 100 apart puts them at x 590 and 690,
	// 1200 apart at 40 and 1240.
	void Pinch(float from, float to)
	{
		for(const auto &[apart, phase] : {std::pair{from, TouchPhase::Began}, {to, TouchPhase::Moved}, {to, TouchPhase::Ended}}) {
			input::InjectTouch(0, kOpenSea - Vec2(apart / 2, 0), phase);
			input::InjectTouch(1, kOpenSea + Vec2(apart / 2, 0), phase);
			Pass(kFrame);
		}
	}
	int ShellsInFlight() const
	{
		int shells = 0;
		// Only systems whose particles hit water count as shells; other effects below the
		// container add nothing.
		for(const Handle<ParticleSystem> &system : viewer->Find("Ship_Container")->GetAllBelow<ParticleSystem>())
			shells += system->hits == ParticleHits::Water ? system->Count() : 0;
		return shells;
	}

	Handle<Manager_Dictionary> viewer;
	Handle<Camera> camera;
};

} // namespace

TEST_F(ShipViewer, MouseAndFingersTurnAndZoomWithinLimits)
{
	auto height = [&] { return -viewer->mainCam->Forward().y; }; // the sine of the angle from which she is seen
	EXPECT_NEAR(height(), std::sin(20 * kDegToRad), 0.02f);
	Drag({0, -40}, 30);
	EXPECT_NEAR(height(), 1, 0.02f);
	Drag({0, 40}, 30);
	EXPECT_NEAR(height(), std::sin(10 * kDegToRad), 0.02f);

	// The steps build on one another: 100 and -100 notches run into the wheel's limits of 15 and
	// 65 degrees.
	for(const auto &[notches, view] : {std::pair{2.f, 55.f}, {100, 15}, {-100, 65}}) {
		input::InjectWheel({0, notches});
		Pass(kFrame);
		EXPECT_FLOAT_EQ(camera->fieldOfView, view);
	}
	// A pinch stops earlier than the wheel, at 20 and 60 degrees.
	Pinch(100, 1200);
	EXPECT_EQ(camera->fieldOfView, 20);
	Pinch(1200, 100);
	EXPECT_EQ(camera->fieldOfView, 60);

	Pass(1);
	CallHandlers("Manager_Collection.Collection_DetailStatus", frame->GetObject());
	// The comparison below is exact, so the camera must have come to rest before this is taken.
	const Vec3 before = viewer->camCenter->Forward();
	Drag({40, 0}, 5);
	EXPECT_EQ(viewer->camCenter->Forward(), before) << "drags belong to the table of numbers";
}

TEST_F(ShipViewer, OnlyATapFiresAndEveryBarrelHitsNearTheAimPoint)
{
	Show("BB_us_Iowa_Dazzle");
	Show("BB_us_Iowa_Dazzle"); // her turrets turn faster now
	PressAim();
	Pass(2.5);
	Tap();
	EXPECT_EQ(ShellsInFlight(), 0) << "still loading";
	Pass(1);
	// Both gestures end in a release, one after 36 pixels and one with two fingers, and neither
	// may count as a tap.
	Drag({0, -6}, 6);
	Pinch(100, 100);
	EXPECT_EQ(ShellsInFlight(), 0);

	Pass(14);
	const Ray view = camera->ScreenRay(Vec2(camera->PixelRect().z, camera->PixelRect().w) / 2.f);
	// Solves origin.y + t * direction.y = 0 for the point on the water. From a height of 10 with
	// direction.y at -0.5, t is 20.
	const Vec3 target = view.At(-view.origin.y / view.direction.y);
	Tap();
	Pass(kFrame);
	EXPECT_EQ(ShellsInFlight(), 9);
	ASSERT_TRUE(RunUntil([&] { return ShellsInFlight() == 0; }, 3));
	const ParticleSystem &foam = *viewer->Find<ParticleSystem>("Splash_BB/Ring");
	ASSERT_EQ(foam.Count(), 9);
	for(int i = 0; i < foam.Count(); i++)
		EXPECT_LT(glm::distance(foam.GetPosition(i), target), 0.2f * glm::length(target)) << i;
}

TEST_F(ShipViewer, PageAndViewerStayInStepThroughTransitions)
{
	const std::string panel = "Collection/Group_ShipInfomation/Group_Normal";
	auto isAiming = [&] { return viewer->aimUI->Get<CanvasGroup>()->GetAlpha() == 1; };
	PressAim();
	Pass(0.2);
	// This press comes during the change begun by the first and must be ignored, or aiming would
	// be off again below.
	PressAim();
	Pass(0.6);
	EXPECT_TRUE(isAiming() && !IsShown(panel));

	PressAim();
	frame->BackButton();
	Pass(0.3);
	EXPECT_FALSE(viewer->IsInTransition());
	EXPECT_FALSE(camera->IsActive());
	Open();
	EXPECT_TRUE(!isAiming() && IsShown(panel));
}

TEST_F(ShipViewer, SignalFlagsGoWithTheShipThatIsShown)
{
	auto isHoisted = [&](const std::string &model) {
		const Obj point = viewer->Find("Ship_Container/" + model + "/Signal/Pos1");
		return point->ChildCount() > 0;
	};
	viewer->shipFlagName = "Signal_03";
	Show("BB_us_Iowa");
	EXPECT_TRUE(isHoisted("BB_us_Iowa"));
	// The Iowa stays under the container when another ship is shown, so her flag has to be taken
	// down.
	Show("DD_us_Fletcher");
	EXPECT_TRUE(!isHoisted("BB_us_Iowa") && isHoisted("DD_us_Fletcher"));
	viewer->shipFlagName = "None";
	Show("DD_us_Fletcher");
	EXPECT_FALSE(isHoisted("DD_us_Fletcher"));
}

// From her quarter, where the viewer begins, and with the distance settled.
TEST_F(ShipViewer, TheShortestAndTheLongestShipFillThePicture)
{
	for(const char *model : {"DD_de_Moewe", "CV_us_Midway", "BB_jp_Yamato"}) {
		Show(model);
		Pass(2);
		const Obj ship = viewer->Find("Ship_Container")->Find(model);
		// Viewport x runs from 0 at the left to 1 at the right: 0.1 to 0.7 would pass, with a
		// length of 0.6.
		const float stern = camera->WorldToViewport(ship->Find("Pos_WakeB")->GetPosition()).x,
		            bow = camera->WorldToViewport(ship->Find("Pos_WakeF")->GetPosition()).x;
		EXPECT_TRUE(stern > 0.05f && bow < 0.9f && bow - stern > 0.55f) << model << ": " << stern << " to " << bow;
	}
}

TEST_F(ShipViewer, DragsTurnHerWhileTheTableOfNumbersIsHidden)
{
	auto tap = [&](const char *handler) { CallHandlers(std::string("Manager_UI.") + handler, frame->GetObject()); };
	tap("Collection_DetailStatus");
	EXPECT_TRUE(viewer->isUIDrag);
	tap("Collection_WarshipUIEnable(false)");
	const Quat before = viewer->camCenter->GetRotation();
	Drag({20, 0}, 8);
	EXPECT_NE(viewer->camCenter->GetRotation(), before);
	viewer->isMove = false;
	tap("Collection_WarshipUIEnable(true)");
	EXPECT_TRUE(viewer->isUIDrag) << "the table is there again, and scrolls";
}
