/*
 * Checks what the player gets to see and how his input is read. The first tests call the framing,
 * the weighted choice and the course prediction directly. The input tests inject mouse or finger
 * events into a small world and read the signals right after a frame, since a tap is reported for
 * one frame and then gone. The BattleCamera tests launch a whole battle, drive its camera by
 * modes, orders and clicks, and let time pass before they look, because the camera needs some to
 * arrive.
 */
#include "battle/control/cam_controller.h"
#include "battle/control/camera_automation.h"
#include "battle/control/legion_aircraft_squadron_info.h"
#include "battle/control/prediction_status.h"
#include "battle/control/util_control_camera.h"
#include "battle/control/util_control_input.h"
#include "battle/effects/custom_ocean.h"
#include "battle/units/aircraft/unit_control_aircraft.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"
#include "engine/sound/source.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "tests/battle/control/battle_run.h"

#ifdef __SANITIZE_ADDRESS__
// The sanitizer calls these two functions at each malloc and free, which lets a test further down
// count allocations.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void *, size_t),
                                                         void (*)(const volatile void *));
#endif

namespace {

// Variadic, so that the expected point can be one vector or its numbers with commas between them.
// A coordinate that isn't a number fails as well, since any comparison with NaN is false.
#define EXPECT_AT(point, ...) EXPECT_LT(glm::distance(Vec3(point), Vec3(__VA_ARGS__)), 0.05f)

TEST(Framing, HoldsAllPointsWithTheirPaddings)
{
	EditControl paddings; // 30 above and below
	paddings.m_PaddingLeft = 15;
	paddings.m_PaddingRight = 45;
	const Quat north = Euler(0, 0, 0);
	const Vec3 one[] = {{0, 0, 0}}, abreast[] = {{-100, 0, 0}, {100, 0, 0}}, staggered[] = {{0, 0, 500}, {0, 0, 0}};
	// {1, 0.5f} is how far the picture reaches sideways and upwards per unit of distance. One
	// point with its paddings spans -15 to 45, so the middle is 15. The 30 to each side need a
	// distance of 30, but the 30 upwards need 30 / 0.5 = 60, and the greater one holds.
	EXPECT_AT(TargetPositionAndRotation(one, north, {1, 0.5f}, paddings).Position, 15, 0, -60);
	// Now the width decides: -115 to 145 is 130 to each side of 15.
	EXPECT_AT(TargetPositionAndRotation(abreast, north, {1, 0.5f}, paddings).Position, 15, 0, -130);
	// The nearer point sets the distance; the one 500 farther off fits in anyway.
	EXPECT_AT(TargetPositionAndRotation(staggered, north, {1, 0.5f}, paddings).Position, 15, 0, -60);
	// Looking straight down, the same 60 become height.
	EXPECT_AT(TargetPositionAndRotation(one, Euler(90, 0, 0), {1, 0.5f}, paddings).Position, 15, 60, 0);
}

TEST(Automation, NeverRepeatsAChoiceWhileAnotherHasWeight)
{
	const float sides[] = {70, 20, 10}, onlyOne[] = {0, 0, 1, 0}, none[] = {0, 0, 0};
	int counts[3] = {};
	for(int draw = 0; draw < 3000; draw++)
		counts[CameraAutomation::Select(sides, 0)]++;
	// The last choice, 0, is left out, and the others share 3000 draws by 20 to 10, which gives
	// 2000 and 1000. The standard deviation is about 26, so a correct draw practically can't miss
	// by 200.
	EXPECT_EQ(counts[0], 0);
	EXPECT_NEAR(counts[1], 2000, 200);
	// The only one that has weight may be repeated. Where nothing has weight and nothing was
	// chosen before, the answer is -1.
	EXPECT_EQ(CameraAutomation::Select(onlyOne, 2), 2);
	EXPECT_EQ(CameraAutomation::Select(none, -1), -1);
}

TEST(Prediction, FollowsTheTurningCircle)
{
	World world;
	const Obj ship = NewObject("Ship"), marker = NewObject("Marker");
	PredictionStatus course(ship, {0, 1, 2}, 20, 3, 0, 0, 0, 0, 10);
	// All rates are zero here, which must not end in a division by zero. The sum is finite only if
	// both values are.
	EXPECT_TRUE(std::isfinite(course.m_MaxSteeringRadius + course.m_NeedTurnTime)) << "without a rudder";
	for(float side : {1.f, -1.f}) {
		course.SetData(9 * side, side, 9, 10, 10, MoveAxis::Forward, TurnAxis::Neutral);
		// Ten seconds make a quarter of a circle with radius 100 about a centre 100 abeam: she
		// ends 100 abeam and 100 ahead, and her bow points to the side. The second round mirrors
		// it.
		EXPECT_AT(course.TimePredictionLocal(10, false), 100 * side, 0, 100);
		EXPECT_AT(course.WorldMaxSteeringCenter(), 100 * side, 0, 0);
		course.TimePrediction(*marker, 10);
		EXPECT_AT(marker->Forward(), side, 0, 0);
	}
	// After no time at all she is where she was, so what remains is the middle of her body, which
	// the flag adds.
	EXPECT_AT(course.TimePredictionLocal(0, true), 0, 1, 2);
	// The stern lies half of the length 20 behind the middle at 2: 2 - 10 = -8.
	EXPECT_AT(course.BodyVolume(false), 0, 1, -8);
	// The check is wider than the hull: 21 is 19 ahead of the middle and still within 20, and the
	// height of 50 doesn't matter. Abeam, 3.1 is just beyond 3.
	EXPECT_TRUE(course.BodyVolumeCheck({0, 50, 21}));
	EXPECT_FALSE(course.BodyVolumeCheck({3.1f, 1, 2}));
	EXPECT_AT(LegionUnitGroupInfo::SetFleetFormationDelta({10, 0, 10}, kZero, kRight, -kForward), -10, 0, 10);
}

TEST(BattleInput, TellsTapsFromDragsAndPinches)
{
	// A dead zone is 0.3 of the screen's dpi. The cases show that the tolerance shrinks with time:
	// after one frame a slip of 0.95 is still a click, after eight, about 0.27 seconds, 0.2 is
	// already a drag.
	struct Case {
		const char *what;
		bool finger;
		float slip; // in dead zones
		int frames;
		bool isTap;
	};
	for(const Case &gesture : {Case{"a click", false, 0.95f, 1, true},
	                           {"a drag", false, 1.05f, 1, false},
	                           {"a slow click", false, 0.1f, 8, true},
	                           {"a short drag", false, 0.2f, 8, false},
	                           {"a resting finger", true, 0, 8, true},
	                           {"a finger that moves late", true, 0.1f, 8, false}}) {
		// A world for each gesture, so that no click is taken for the second half of the one
		// before.
		World world;
		const Handle<UtilControl_Input> signals = NewObject("Input")->Add<UtilControl_Input>();
		const Vec2 start{100, 100}, end = start + Vec2(gesture.slip * 0.3f * GetScreen().dpi, 0);
		world.Frame();
		gesture.finger ? input::InjectTouch(0, start, TouchPhase::Began) : input::InjectMouse(start, true);
		world.Run(gesture.frames / 30.);
		if(end != start)
			gesture.finger ? input::InjectTouch(0, end, TouchPhase::Moved) : input::InjectMouseMove(end);
		world.Frame();
		// The whole way was covered within this one frame, so the frame's delta is all of it.
		EXPECT_AT(signals->m_InputTargetDelta, end - start, 0) << gesture.what;
		gesture.finger ? input::InjectTouch(0, end, TouchPhase::Ended) : input::InjectMouse(end, false);
		world.Frame();
		EXPECT_EQ(signals->m_InputTargetPoint, gesture.isTap ? Vec3(end, 0) : UtilControl_Input::kNoTouch) << gesture.what;
	}

	World world;
	const Handle<UtilControl_Input> signals = NewObject("Input")->Add<UtilControl_Input>();
	// The first finger will come down on this plate, the second beside it.
	const Obj canvas = NewObject("Canvas"), plate = NewObject("Plate", canvas);
	canvas->Add<Canvas>();
	plate->Add<Image>();
	plate->SetPosition({500, 300, 0});
	// Both fingers move before the frame runs, so that the frame sees one change of their distance
	// and not two.
	auto touch = [&](float first, float second, TouchPhase phase) {
		input::InjectTouch(0, {first, 300}, phase);
		input::InjectTouch(1, {second, 300}, phase);
		world.Frame();
	};
	world.Frame();
	input::InjectTouch(0, {500, 300}, TouchPhase::Began);
	world.Frame();
	input::InjectTouch(1, {600, 300}, TouchPhase::Began);
	world.Frame();
	touch(300, 800, TouchPhase::Moved);
	// The fingers were 100 apart and are now 500.
	EXPECT_EQ(signals->m_InputTargetZoomDelta, 400);
	input::InjectTouch(0, {300, 300}, TouchPhase::Ended);
	world.Frame();
	input::InjectTouch(1, {802, 300}, TouchPhase::Moved);
	world.Frame();
	EXPECT_FALSE(signals->m_InputSlipped) << "the finger that leaves last is no drag";
	EXPECT_AT(signals->m_InputTargetDelta, 2, 0, 0) << "but moves the view, also when the other one stood on a plate";
}

TEST(BattleInput, AFingerThatRestsDoesNotStopTheMouse)
{
	World world;
	const Handle<UtilControl_Input> signals = NewObject("Input")->Add<UtilControl_Input>();
	input::InjectTouch(0, {900, 100}, TouchPhase::Began);
	world.Frame();
	input::InjectMouse({100, 100}, true);
	world.Frame();
	input::InjectMouse({100, 100}, false);
	world.Frame();
	EXPECT_EQ(signals->m_InputTargetPoint, Vec3(100, 100, 0));
	EXPECT_EQ(input::PointerPosition(), Vec2(100, 100));
	input::InjectWheel({0, 1});
	world.Frame();
	EXPECT_GT(signals->m_InputTargetZoomDelta, 0);
	input::InjectTouch(0, {900, 100}, TouchPhase::Ended);
	world.Frame();
	// A finger that rests and is lifted would be a tap by itself, but not after the mouse has been
	// used meanwhile.
	EXPECT_EQ(signals->m_InputTargetPoint, UtilControl_Input::kNoTouch);
}

// One that closes when it is clicked, and lies over the sea.
class BattleMessage : public testing::Test {
protected:
	BattleMessage()
	{
		canvas->Add<Canvas>();
		message->Add<Image>();
		message->SetPosition({kPlace, 0});
		message->Add<Button>()->AddListener([this] {
			clicks++;
			message->SetActive(false);
		});
		world.Frame();
	}
	bool IsTap() const { return signals->m_InputTargetPoint != UtilControl_Input::kNoTouch; }
	// Press and release get a frame each, and the answer is that of the release.
	bool IsTap(Vec2 point)
	{
		input::InjectMouse(point, true);
		world.Frame();
		input::InjectMouse(point, false);
		world.Frame();
		return IsTap();
	}

	static constexpr Vec2 kPlace{640, 360};
	// The order of these members matters: the world must stand before objects are made in it, and
	// the canvas before the message that hangs on it.
	World world;
	const Handle<UtilControl_Input> signals = NewObject("Input")->Add<UtilControl_Input>();
	const Obj canvas = NewObject("Canvas"), message = NewObject("Message", canvas);
	int clicks = 0;
};

TEST_F(BattleMessage, ADoubleClickOnItIsNoTapAtTheSea)
{
	EXPECT_FALSE(IsTap(kPlace));
	// The first click has closed the message, so this one meets the open sea, but it is still the
	// second half of a double click. A place 15 pixels away or half a second of waiting makes it a
	// tap again.
	EXPECT_FALSE(IsTap(kPlace));
	EXPECT_TRUE(IsTap(kPlace + Vec2(15, 0))) << "beside it";
	world.Run(0.5);
	EXPECT_TRUE(IsTap(kPlace));
}

// Whoever finds that the view didn't move drags on from where he has come to.
TEST_F(BattleMessage, WhereADragThatBeganOnItEndsTheSeaAnswersAtOnce)
{
	const Vec2 end = kPlace + Vec2(0, 200);
	input::InjectMouse(kPlace, true);
	world.Frame();
	input::InjectMouseMove(end);
	world.Frame();
	input::InjectMouse(end, false);
	world.Frame();
	EXPECT_FALSE(IsTap());
	// The wait holds for the place where the press met the message, not for the place of the
	// release.
	EXPECT_TRUE(IsTap(end));
}

TEST_F(BattleMessage, ADoubleClickAtTheSeaThatBringsItDoesNotPressIt)
{
	message->SetActive(false);
	EXPECT_TRUE(IsTap(kPlace));
	message->SetActive(true);
	// The message has come up under the pointer between two clicks. The second is swallowed
	// altogether: it neither presses the button nor reaches the sea.
	EXPECT_FALSE(IsTap(kPlace));
	EXPECT_EQ(clicks, 0);
	// One of the four clicks presses and so closes the message; those after it come too soon to
	// count as taps at the sea.
	for(int i = 0; i < 4; i++) {
		EXPECT_FALSE(IsTap(kPlace));
		world.Run(0.15);
	}
	EXPECT_EQ(clicks, 1) << "whoever goes on clicking has seen it";
}

TEST_F(BattleMessage, ADoubleClickThatCameWholeWhileTheGameStoodStillIsOne)
{
	for(const bool isFinger : {false, true}) {
		auto countTaps = [&] {
			// All four events wait in the queue before a frame runs, as after a stall. The frames
			// then last a third of a second each, and still the two clicks must be known as a
			// double click.
			for(const bool isDown : {true, false, true, false})
				isFinger ? input::InjectTouch(0, kPlace, isDown ? TouchPhase::Began : TouchPhase::Ended)
				         : input::InjectMouse(kPlace, isDown);
			int taps = 0;
			for(int frame = 0; frame < 4; frame++) {
				world.Frame(1 / 3.);
				// Asked after each frame, as the two taps are reported in different ones.
				taps += IsTap();
			}
			return taps;
		};
		message->SetActive(true);
		EXPECT_EQ(countTaps(), 0);
		world.Run(1);
		// The message was closed by the first round, so both clicks now reach the sea.
		EXPECT_EQ(countTaps(), 2);
		world.Run(1);
	}
}

TEST(FreeCamera, FliesByKeysAndTurnsByADrag)
{
	World world;
	const Obj eye = NewObject("Eye");
	eye->Add<CamController>();
	input::InjectKey(Key::W, true);
	input::InjectMouse({100, 100}, true);
	world.Run(1);
	EXPECT_NEAR(eye->GetPosition().z, 10, 0.4);
	input::InjectMouseMove({130, 130});
	world.Frame();
	// Scaled by 100, so that the tolerance of 0.05 becomes one of about 0.03 degrees.
	EXPECT_AT(eye->Forward() * 100.f, Euler(-7, 7, 0) * kForward * 100.f);
}

// It has only the free camera, which the lessons lead about.
TEST(FirstBattle, ReturnsToThePlayersFleetAndStaysWithIt)
{
	JourneyRuns runs;
	auto play = [&](const char *steps) { PlayJourney(steps, "the first battle", &runs, ""); };
	play("start account=captain scene=MainScene time=2026-05-01T12:00\n"
	     "within 60 hover Lobby/Battle\n"
	     "battle Battlefront_1_0 -1\n"
	     "within 120 heed until shown Group_Box/.../FX_UI_GuideTouch_Square\n"
	     "tap Image_Box\n"
	     "wait 3");
	EXPECT_TRUE(ShowsOwnShip());
	play("within 200 heed until shown FX_UI_GuideFocus_Circle\n"
	     "see Image_Dialog/Image_Next\n"
	     "tap Group_Dialog\n"
	     "tap Group_Dialog\n"
	     "gone Manager_Dialog");
	// The ships are meant to last through the two minutes that follow, which run in the longest
	// frames the clock takes to keep the test short.
	Manager_Game::Instance()->m_EditControl.m_IsSink = false;
	World::Get().Run(120, Clock::kLongestFrame);
	EXPECT_TRUE(ShowsOwnShip());
}

// Stands in a battle whose camera has had 0.6 seconds to settle. The camera pointer doesn't own
// anything: a test that launches another battle must fetch it again.
class BattleCamera : public BattleRun {
protected:
	BattleCamera()
	{
		Fight("Battlefront_1_3");
		camera = Game().m_CamControl.get();
		Pass(0.6);
	}
	Vec3 OnScreen(Vec3 point) const { return camera->m_Camera->WorldToScreen(Level(point)); }
	// From high above small ships are meant to be seen.
	bool IsMoreThanASpeck(const UnitControl &unit) const
	{
		constexpr float kHigh = 40, kLengths = 6;
		const PredictionStatus &hull = *unit.UC_Ship->m_PredictionStatus;
		// A ship partly outside the picture counts by her bow, her middle or her stern. With a
		// length of 20 each may be up to 120 away, unless the camera is higher than 40.
		const Vec3 points[] = {hull.BodyVolume(true), hull.BodyCenterWorld(), hull.BodyVolume(false)};
		return std::ranges::any_of(points, [&](Vec3 point) {
			return camera->ViewCheck(point) &&
			       (camera->m_CamPos.y > kHigh || glm::distance(camera->m_CamPos, point) < kLengths * hull.m_Length);
		});
	}
	// In this layout 3 is still one of the player's ships and 4 is an enemy, which the test of the
	// taps relies on.
	static const Ref<UnitControl> &Unit(size_t number) { return Game().m_StageLevelUnit.at(number); }

	UtilControl_Camera *camera = nullptr;
};

TEST_F(BattleCamera, FollowsAShipUntilSheSinksAndThenLooksAtTheRest)
{
	camera->SetExploreModeTarget(Unit(0)->UC_Ship);
	// Asking again for the ship already followed lets her go, so the camera is back in Panning.
	camera->SetExploreModeTarget(Unit(0)->UC_Ship);
	EXPECT_EQ(camera->GetCamModePlayType(), CamModePlayType::Panning);
	camera->SetExploreModeTarget(Unit(1)->UC_Ship);
	Pass(1);
	EXPECT_LT(glm::distance(camera->m_CamPos, Unit(1)->GetCurrentPos()), 30);
	Sink(*Unit(1));
	Pass(1);
	EXPECT_EQ(camera->GetCamModePlayType(), CamModePlayType::Panning);
	EXPECT_TRUE(ShowsOwnShip());
	// The free camera keeps 200 from the point it looks at, also after it took over from a sunk
	// ship.
	EXPECT_NEAR(glm::distance(camera->m_CamPos, camera->GetCamRootPoint()), 200, 0.1);
}

TEST_F(BattleCamera, TheFreeCameraSailsWithTheFleetUntilItIsDragged)
{
	Game().m_EditControl.m_IsSink = false;
	World::Get().Run(120, Clock::kLongestFrame);
	EXPECT_TRUE(ShowsOwnShip());

	auto slip = [](float pixels) {
		const Vec2 start{1000, 430};
		input::InjectMouse(start, true);
		World::Get().Frame(kFrame);
		input::InjectMouseMove(start + Vec2(pixels, 0));
		World::Get().Frame(kFrame);
		input::InjectMouse(start + Vec2(pixels, 0), false);
		World::Get().Frame(kFrame);
	};
	// Measured at the point looked at. Five seconds move it by more than half a unit if the camera
	// still sails with the fleet.
	auto sails = [this] {
		const Vec3 before = camera->GetCamRootPoint();
		World::Get().Run(5, 0.25);
		return glm::distance(camera->GetCamRootPoint(), before) > 0.5f;
	};
	slip(5);
	EXPECT_TRUE(sails()) << "a trembling click is no drag";
	// From here the player has chosen his place, and the camera must stay there.
	slip(200);
	EXPECT_FALSE(sails());
}

TEST_F(BattleCamera, TheFreeCameraOpensOnTheSelectedShipAndGlidesWhenTheFleetsMiddleMoves)
{
	camera->SetCamModePlayType(CamModePlayType::Command);
	camera->SetSelectUnit_Main(Unit(2));
	Pass(0.2);
	camera->SetCamModePlayType(CamModePlayType::Panning);
	Pass(kFrame);
	EXPECT_LT(glm::distance(camera->GetCamRootPoint(), Level(Unit(2)->GetCurrentPos())), 1);
	const Vec3 before = camera->GetCamRootPoint();
	Sink(*Unit(2));
	Pass(kFrame);
	// Her loss moves the middle of the fleet at once, but the view may cover only a small part of
	// that way in a single frame.
	EXPECT_LT(glm::distance(camera->GetCamRootPoint(), before), 5);
	Pass(5);
	EXPECT_TRUE(ShowsOwnShip());
}

TEST_F(BattleCamera, TheFreeCameraIsOverItsCompanyAgainWhenThatComesBackFromTheRim)
{
	camera->SetCamModePlayType(CamModePlayType::Command);
	camera->SetSelectUnit_Main(Unit(0));
	Pass(kFrame);
	camera->SetCamModePlayType(CamModePlayType::Panning);
	// First she is put near the rim, then back inside. Whatever distance the camera kept from her
	// out there must not remain.
	for(const float x : {490.f, 300.f}) {
		Unit(0)->UC_Ship->GetObject().SetPosition({x, 0, 0});
		Pass(5);
	}
	EXPECT_LT(glm::distance(camera->GetCamRootPoint(), Level(Unit(0)->GetCurrentPos())), 5);
}

TEST_F(BattleCamera, TheCommandViewShowsEveryShipAndListensAtItsCentre)
{
	camera->SetCamModePlayType(CamModePlayType::Command);
	// The change to this view takes time; after only 0.2 seconds the mode is set, but the picture
	// may still be moving.
	Pass(2.2);
	for(const Ref<UnitControl> &unit : Game().m_StageLevelUnit)
		EXPECT_TRUE(camera->ViewCheck(unit->GetCurrentPos()));
	// ViewPoint gives the middle of the picture as zero, so the listener must be above it.
	EXPECT_AT(camera->ViewPoint(Level(SoundListener::Current()->GetObject().GetPosition())), 0, 0, 0);

	const Vec3 outside = camera->m_Camera->ViewportToWorld({2, 1.25f, 100});
	EXPECT_AT(camera->ViewPoint(outside), 3, 0.5f, 0);
	// Fixed holds a point that is outside at the edge, which is 1, however far out it lies.
	camera->m_ViewOutType = UtilControl_Camera::ViewOutType::Fixed;
	EXPECT_AT(camera->ViewPoint(outside), 1, 1, 0);
	// So far off the screen there is no point of the sea to be found, and kNoPoint says so.
	EXPECT_EQ(camera->GetInputSurfacePoint({640, 5000, 0}), kNoPoint);
}

#ifdef __SANITIZE_ADDRESS__
TEST_F(BattleCamera, AFrameOfTheControllerAndTheCommandViewAllocatesNothing)
{
	// Static, because a lambda passed as a plain function can't capture, and thread_local, so that
	// allocations of other threads don't count.
	static thread_local int allocations = 0;
	ASSERT_TRUE(__sanitizer_install_malloc_and_free_hooks([](const volatile void *, size_t) { allocations++; },
	                                                      [](const volatile void *) {}));
	camera->SetCamModePlayType(CamModePlayType::Command);
	// Lets the containers grow to their size before counting starts.
	Pass(0.2);
	const int before = allocations;
	// Called directly instead of by a frame of the world, whose other components may allocate.
	Game().OnStep();
	camera->Step();
	Game().GetObjectiveInfo(false);
	EXPECT_EQ(allocations, before);
}
#endif

TEST_F(BattleCamera, ATapSelectsOrOrdersAndADoubleTapCancels)
{
	camera->SetCamModePlayType(CamModePlayType::Command);
	Pass(2.2);
	const Ref<UnitControl> &own = Unit(3), &enemy = Unit(4);
	// Takes a point on the screen. With nobody selected a tap on a ship selects her, whichever
	// side she is on.
	camera->SetManualModePoint(OnScreen(enemy->GetCurrentPos()));
	camera->SetManualModePoint(OnScreen(kZero));
	EXPECT_EQ(camera->GetSelectUnit_Main(), enemy);
	EXPECT_EQ(enemy->UC_Ship->m_ManualTarget_Point, kNoPoint) << "the enemy takes no orders";
	camera->SetManualModePoint(OnScreen(enemy->GetCurrentPos()));
	EXPECT_FALSE(camera->GetSelectUnit_Main()) << "tapped again she is let go";
	camera->SetManualModePoint(OnScreen(own->GetCurrentPos()));
	// With an own ship selected, a tap on an enemy is an order to attack her.
	camera->SetManualModePoint(OnScreen(enemy->GetCurrentPos()));
	EXPECT_EQ(own->UC_Ship->m_ManualTarget_UC, enemy.get());

	camera->SetManualModePoint(OnScreen({100, 0, 495}));
	EXPECT_NEAR(own->UC_Ship->m_ManualTarget_Point.x, 100, 10);
	// The order is pulled back from the rim at 500 by her turning circle, which leaves her room to
	// turn.
	EXPECT_NEAR(own->UC_Ship->m_ManualTarget_Point.z, 500 - own->UC_Ship->m_PredictionStatus->m_MaxSteeringRadius, 0.1f);

	// Now an order waits until no second tap can follow, hence the half second before it is looked
	// at.
	camera->doubleTabSelectCancle = true;
	camera->SetManualModePoint(OnScreen({20, 0, -20}));
	Pass(0.5);
	EXPECT_LT(glm::distance(own->UC_Ship->m_ManualTarget_Point, Vec3(20, 0, -20)), 10);
	camera->SetManualModePoint(OnScreen({-80, 0, 0}));
	Pass(0.2);
	camera->SetManualModePoint(OnScreen({-80, 0, 0}));
	Pass(0.5);
	EXPECT_FALSE(camera->GetSelectUnit_Main());
	// Neither of the two taps at -80 became an order: her target is still the one at 20.
	EXPECT_GT(own->UC_Ship->m_ManualTarget_Point.x, 0);
}

TEST_F(BattleCamera, AClickOnTheFollowedShipLetsHerGo)
{
	for(const CamModePlayType before : {CamModePlayType::Panning, CamModePlayType::Command}) {
		camera->SetCamModePlayType(before);
		camera->SetSelectUnit_Main(Unit(0));
		camera->SetExploreModeTarget(Unit(0)->UC_Ship);
		Pass(0.5);
		// Her stern is clicked because a plate above it would catch the click before it reached
		// the ship.
		const Vec2 stern(OnScreen(Unit(0)->UC_Ship->m_PredictionStatus->BodyVolume(false)));
		ASSERT_FALSE(HitTest(stern)) << "her plate lies there";
		for(bool isDown : {true, false})
			input::InjectMouse(stern, isDown);
		Pass(0.5);
		EXPECT_EQ(camera->GetCamModePlayType(), before);
		EXPECT_FALSE(camera->GetSelectUnit_Main());
	}
}

TEST_F(BattleCamera, AskedForAircraftAutomationFliesBehindASquadron)
{
	Fight("Battlefront_1_3", 0); // with her carrier
	// The launch has replaced the battle, and with it the camera the fixture had fetched.
	camera = Game().m_CamControl.get();
	CameraAutomation automation(*camera);
	automation.m_AutomationModeFocus = CamModeFocusType::PlaneFocus;
	auto isBehindOne = [&] {
		// The condition itself moves the automation on, one step each time RunUntil asks. The long
		// limit leaves the carrier time to launch.
		automation.Step(true);
		return std::ranges::any_of(Game().m_GroupSquadron, [&](const auto &squadron) {
			return squadron->Legion == Legion::Ally && squadron->GetLiveMember() &&
			       glm::distance(camera->m_Cam->GetPosition(), squadron->Member[0]->currentPoint) < 20;
		});
	};
	EXPECT_TRUE(RunUntil(isBehindOne, 120));
}

TEST_F(BattleCamera, AutomationKeepsAShipInThePictureWhileTheListsShrink)
{
	Game().m_EditControl.m_IsSink = false;
	for(const Ref<UnitControl> &unit : Game().m_StageLevelUnit)
		unit->Survivability /= 2;
	camera->SetCamModePlayType(CamModePlayType::Automation);
	constexpr int kLooks = 200;
	int withShip = 0;
	for(int look = 0; look < kLooks; look++) {
		// Halfway through, two ships are marked as done, so the automation has to choose from
		// fewer while it runs.
		if(look == kLooks / 2)
			Unit(2)->ObjectiveComplete = Unit(3)->ObjectiveComplete = true;
		World::Get().Frame(1); // the battle moves on by an eighth of that
		// The camera must stay above the water at each look, while a ship may be missing in fewer
		// than one look in twenty.
		ASSERT_GT(camera->m_CamPos.y, 0.5f);
		withShip += std::ranges::any_of(Game().m_StageLevelUnit, [this](const auto &unit) { return IsMoreThanASpeck(*unit); });
	}
	EXPECT_GT(withShip, kLooks * 95 / 100);
	EXPECT_TRUE(Custom_Ocean::isCameraAutomatic);

	Game().GamePauseControl(true);
	Pass(kFrame);
	const Vec3 paused = camera->m_CamPos;
	Pass(1);
	EXPECT_AT(camera->m_CamPos, paused);
}

} // namespace
