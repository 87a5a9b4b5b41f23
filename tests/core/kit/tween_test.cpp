/*
 * Steps tweens through fixed frames of an eighth of a second and compares values on the way and at
 * the end. One fixture serves the tweens started by call, the component that moves its own object,
 * and the one that plays curves on single axes. The count of running routines shows whether a
 * tween has ended or was never started.
 */
#include "core/kit/tween_ui.h"
#include "core/kit/tweens.h"

#include <gtest/gtest.h>

#include "engine/input/input.h"

namespace {

class TweenTest : public ::testing::Test {
protected:
	World world;
	Obj object = NewObject("Panel");
	Handle<TweenUI> tween = NewObject("Tween")->Add<TweenUI>();

	// Half a second in four frames.
	void HalfSecond()
	{
		for(int i = 0; i < 4; ++i)
			world.Frame(0.125);
	}
};

} // namespace

TEST_F(TweenTest, FadesRunOnRealTime)
{
	Handle<CanvasGroup> group = object->Add<CanvasGroup>();
	// Game time almost stands still, so only real time can carry the fade forward.
	world.Clock.TimeScale = 0.0001f;
	// The fade goes from 0 to 1, after a delay of 0.5 seconds, within 1 second.
	tween->SetTweenAlpha(group, true, 0, 1, 0.5f, 1);
	EXPECT_EQ(group->GetAlpha(), 0);
	HalfSecond();
	EXPECT_FLOAT_EQ(group->GetAlpha(), 0.125f); // the frame in which the delay ends counts
	HalfSecond();
	EXPECT_FLOAT_EQ(group->GetAlpha(), 0.625f);
	// By now 1.125 seconds of the fade have passed, and the value has to stop at 1.
	HalfSecond();
	EXPECT_EQ(group->GetAlpha(), 1);
	EXPECT_EQ(world.Routines.Count(), 0);
}

TEST_F(TweenTest, WithoutTimesTheTargetIsThereAtOnce)
{
	Handle<Image> image = object->Add<Image>();
	image->SetColor({0.1f, 0.2f, 0.3f, 1});
	tween->SetTweenAlpha(image, true, 1, 0.5f, 0, 0);
	// Only the alpha changes; the colour keeps its other channels.
	EXPECT_EQ(image->GetColor(), (Color{0.1f, 0.2f, 0.3f, 0.5f}));
	EXPECT_EQ(world.Routines.Count(), 0);
}

TEST_F(TweenTest, SwitchesTurnAtTheEnd)
{
	tween->SetTweenActive(object, true, false, true, 1, 0);
	EXPECT_FALSE(object->IsActiveSelf());
	HalfSecond();
	EXPECT_FALSE(object->IsActiveSelf());
	HalfSecond();
	EXPECT_TRUE(object->IsActiveSelf());
}

TEST_F(TweenTest, LettingGoOfThePointerSkips)
{
	tween->SetTweenPos(object, true, Vec3(0), Vec3(100, 0, 0), 0, 10, true);
	HalfSecond();
	// Half of one second out of ten brings it to 5 of 100.
	EXPECT_FLOAT_EQ(object->GetLocalPosition().x, 5);
	input::InjectMouse({5, 5}, true);
	world.Frame();
	// The release makes it jump to the end, more than nine seconds early.
	input::InjectMouse({5, 5}, false);
	world.Frame();
	EXPECT_EQ(object->GetLocalPosition(), Vec3(100, 0, 0));
	EXPECT_EQ(TweenUI::SetSplitValue(-1500), "-1,500");
}

TEST_F(TweenTest, ATargetThatIsGoneEndsItsTween)
{
	tween->SetTweenSize(object, true, Vec3(1), Vec3(2), 0, 10);
	// The tween must notice that its target has gone, and not run on for ten seconds.
	Destroy(object);
	HalfSecond();
	EXPECT_EQ(world.Routines.Count(), 0);
	// Neither does one that was never there bring the game down.
	EXPECT_THROW(tween->SetTweenAlpha(Handle<Image>(), true, 0, 1, 0, 1), NoneError);
	EXPECT_THROW(tween->SetTweenSize(Obj(), true, Vec2(0), Vec2(1), 0, 1), NoneError);
}

TEST_F(TweenTest, MovesGoThereAndBack)
{
	Handle<TweenMove> move = object->Add<TweenMove>();
	move->m_End = {100, 0, 0};
	move->m_Time = 2;
	move->PingPong = true;
	move->TweenMoveStart();
	move->TweenMoveStart(); // one at a time
	EXPECT_EQ(world.Routines.Count(), 1);
	// The time of 2 seconds covers both ways, so the far end is reached after 1 second and the
	// start again after 2.
	HalfSecond();
	EXPECT_FLOAT_EQ(object->GetLocalPosition().x, 50);
	HalfSecond();
	EXPECT_FLOAT_EQ(object->GetLocalPosition().x, 100);
	for(int i = 0; i < 3; ++i)
		HalfSecond();
	EXPECT_FLOAT_EQ(object->GetLocalPosition().x, 0);
	EXPECT_FALSE(move->m_isPlay);

	object->SetActive(false);
	// On an inactive object the start is ignored and the move does not count as playing.
	move->TweenMoveStart();
	EXPECT_FALSE(move->m_isPlay);
}

TEST_F(TweenTest, AxisCurvesLieOverThePose)
{
	object->SetLocalPosition({1, 2, 3});
	Obj parent = NewObject("Parent");
	// Under an inactive parent the control cannot start before its curves are filled in.
	parent->SetActive(false);
	object->SetParent(parent, false);
	object->SetLocalPosition({1, 2, 3});
	Handle<TweenControl> control = object->Add<TweenControl>();
	control->TweenControls.resize(3);
	control->TweenControls[0] = {.playType = TweenControl::TweenPlayType::PosAxisY, .to = 10, .time = 1};
	control->TweenControls[1] = {.playType = TweenControl::TweenPlayType::PosAxisX, .to = 4, .time = 0}; // no division
	control->TweenControls[2] = {.use = false, .playType = TweenControl::TweenPlayType::PosAxisZ, .to = 10, .time = 1};
	parent->SetActive(true);
	for(int i = 0; i < 3; ++i)
		HalfSecond();
	// Curves add to the pose: 1 + 4 and 2 + 10, while z stays at 3 because its curve is not in
	// use.
	EXPECT_EQ(object->GetLocalPosition(), Vec3(5, 12, 3));
}
