/*
 * Plays clips on a small tree, a root with one child named Arm, through the three players:
 * Animation, Animator and Timeline. A test advances the world by fixed steps and then reads the
 * arm's angle or counts the calls that reached a Stage component. The clips find the arm by its
 * name below the object that holds the player, so the names in the tracks and in the tree must
 * agree.
 */
#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/motion/animation.h"
#include "engine/motion/timeline.h"

namespace {

using namespace engine;

struct Stage : Component {
	int calls = 0;
	void Call() { calls++; }
	// Stops the timeline on the same object, so a clip can end its own run from inside one of its
	// calls.
	void Halt() { Get<Timeline>()->Stop(); }
};

struct Moving : testing::Test {
	World world;
	Obj root = NewObject("Root"), arm = NewObject("Arm", root);
	// The arm turns evenly from 0 to 90 degrees about y, so angle divided by 90 is the fraction of
	// the clip that has run. The end key is passed as text, apart from the length, so the two can
	// differ.
	static MotionClip Turn(float length, std::string end)
	{
		MotionClip clip{"Turn", length, false, {{"Arm", "rotation", "0: 0 0 0; " + end + ": 0 90 0", MotionEase::Linear}}, {}};
		return clip;
	}
};

} // namespace

// Makes Call and Halt reachable by text, as in the clip call "Stage.Call".
COMPONENT(Stage)
HANDLERS(Stage, Call, Halt)

TEST_F(Moving, SmoothTracksStayWithinTheirKeys)
{
	// The keys at 1 and 2 are both at height 1. A smooth curve that carried its upward speed
	// through the first of them would swing above 1 between the two.
	Motion rise({"Rise", 3, false, {{"Arm", "position", "0: 0 0 0; 1: 0 1 0; 2: 0 1 0; 3: 0 0 0"}}, {}}, *root);
	for(float time = 0; time <= 3; time += 0.05f) {
		rise.Apply(time);
		EXPECT_LE(arm->GetLocalPosition().y, 1.0001f);
	}
	rise.Apply(0.5f);
	EXPECT_NEAR(arm->GetLocalPosition().y, 0.5f, 0.01f);
}

TEST_F(Moving, ClipsRunAtTheirSpeedAndCallOnceARound)
{
	Handle<Animation> animation = root->Add<Animation>();
	Handle<Stage> stage = root->Add<Stage>();
	MotionClip clip = Turn(2, "2");
	clip.loop = true;
	clip.calls = {{1, "Stage.Call", ""}};
	animation->clips = {clip};
	EXPECT_FLOAT_EQ(animation->GetLength("Turn"), 2);
	animation->SetSpeed("Turn", 0.5f);
	animation->Play("Turn");
	// At half speed 2 seconds move the clip by 1 of its 2 seconds, hence 45 degrees. After 8.1
	// seconds in all the clip has run 4.05 seconds, or two rounds, and has passed its call at 1
	// twice.
	world.Run(2, 0.1);
	EXPECT_NEAR(arm->GetLocalEuler().y, 45, 0.5f);
	world.Run(6.1, 0.1);
	EXPECT_EQ(stage->calls, 2);
	animation->SetSpeed("Turn", 0);
	float angle = arm->GetLocalEuler().y;
	world.Run(1, 0.1);
	EXPECT_FLOAT_EQ(arm->GetLocalEuler().y, angle);
}

TEST_F(Moving, TheStateMachineFollowsItsParameters)
{
	Handle<Animation> animation = root->Add<Animation>();
	animation->clips = {Turn(1, "1")};
	animation->clips.push_back({"Rest", 1, true, {}, {}});
	Handle<Animator> animator = root->Add<Animator>();
	animator->states = {{"Idle", "Rest", 1}, {"Sink", "Turn", 1}, {"Gone", "Rest", 1}};
	// Turn lasts 1 second, so 0.2 seconds after the parameter is set the state is still Sink, and
	// 1.2 seconds later the machine has moved on to Gone. Rest has no tracks, so the arm keeps its
	// 90 degrees.
	animator->steps = {{"Idle", "Sink", "SunkAnimID", 2}, {"Sink", "Gone", "", 1}};
	world.Run(0.5);
	animator->SetInteger("SunkAnimID", 2);
	world.Run(0.2);
	EXPECT_EQ(animator->GetState(), "Sink");
	world.Run(1.2);
	EXPECT_EQ(animator->GetState(), "Gone");
	EXPECT_NEAR(arm->GetLocalEuler().y, 90, 0.1f);
}

// The ship presentation skips by stopping all cuts in a row: each report starts the next one.
TEST_F(Moving, AStopRequestReportsBeforeItReturns)
{
	Handle<Stage> listener = root->Add<Stage>();
	std::vector<Handle<Timeline>> cuts;
	size_t current = 0;
	for(int i = 0; i < 3; i++) {
		cuts.push_back(NewObject("Cut", root)->Add<Timeline>());
		cuts.back()->clip.length = 5;
		cuts.back()->OnStopped(listener, [&](Timeline &) {
			if(++current < cuts.size())
				cuts[current]->Play();
		});
	}
	cuts[0]->Play();
	// Stopping cut 0 runs its report, which plays cut 1 before the loop comes to it, and so on. If
	// the report waited for the next frame, cut 1 would not be playing yet when it is stopped and
	// the chain would end there.
	for(Handle<Timeline> &cut : cuts)
		cut->Stop();
	EXPECT_EQ(current, 3u);
	EXPECT_FALSE(cuts[2]->IsPlaying());
	cuts[2]->Stop(); // nothing plays: nothing to report
	EXPECT_EQ(current, 3u);
}

TEST_F(Moving, ATimelineOnRealTimeIgnoresAPauseAndReportsItsEnd)
{
	Handle<Stage> listener = root->Add<Stage>();
	Handle<Timeline> timeline = root->Add<Timeline>();
	timeline->clip = Turn(1, "1");
	timeline->realTime = true;
	int started = 0, stopped = 0;
	timeline->OnPlayed(listener, [&](Timeline &) { started++; });
	timeline->OnStopped(listener, [&](Timeline &) { stopped++; });
	timeline->Play();
	timeline->Play();
	// Game time almost stands still, but the 15 frames add up to 1.5 seconds of real time, more
	// than the clip's 1 second. The second Play while it runs must not report a second start.
	world.Clock.TimeScale = 0.0001f;
	for(int i = 0; i < 15; i++)
		world.Frame(0.1);
	EXPECT_EQ(started, 1);
	EXPECT_EQ(stopped, 1);
	EXPECT_NEAR(arm->GetLocalEuler().y, 90, 0.1f);
	// A report is bound to the listener's life: once the listener is gone, Play no longer reaches
	// the counter.
	Destroy(listener);
	timeline->Play();
	timeline->Stop();
	EXPECT_EQ(started, 1);
}

TEST_F(Moving, ATimelinesCallsKeepToItsRun)
{
	const struct {
		const char *what;
		bool loop;
		std::vector<MotionCall> calls;
		int made;
	} cases[] = {{"at time 0 of every round", true, {{0, "Stage.Call", ""}}, 3},
	             {"past the last key", false, {{2, "Stage.Call", ""}}, 1},
	             {"none after a stop in the same frame", false, {{0.51f, "Stage.Halt", ""}, {0.52f, "Stage.Call", ""}}, 0}};
	for(const auto &each : cases) {
		Obj object = NewObject("Cut");
		NewObject("Arm", object);
		Handle<Stage> stage = object->Add<Stage>();
		Handle<Timeline> timeline = object->Add<Timeline>();
		// With length 0 the keys and calls give the length. The last key is at 1, so in 2.5
		// seconds rounds begin at 0, 1 and 2, which makes three calls; a call at 2 is still
		// reached. The calls at 0.51 and 0.52 fall into one frame of 0.1 seconds, and the stop in
		// the first must hold back the second.
		timeline->clip = Turn(0, "1");
		timeline->clip.loop = each.loop;
		timeline->clip.calls = each.calls;
		timeline->Play();
		world.Run(2.5, 0.1);
		EXPECT_EQ(stage->calls, each.made) << each.what;
	}
}

TEST_F(Moving, TheCopyOfAPlayingTimelineLeavesTheOriginalAlone)
{
	Handle<Timeline> timeline = root->Add<Timeline>();
	timeline->clip = Turn(1, "1");
	int reports = 0;
	timeline->OnStopped(timeline, [&](Timeline &) { reports++; });
	timeline->Play();
	Obj copy = Clone(root);
	// The original stops before any frame has passed, so its arm stays at 0. The copy then runs to
	// its end, moves the arm below itself, and must not report to the original's listener.
	timeline->Stop();
	copy->Get<Timeline>()->Play();
	world.Run(1.5);
	EXPECT_EQ(reports, 1);
	EXPECT_FLOAT_EQ(arm->GetLocalEuler().y, 0);
	EXPECT_NEAR(copy->Find("Arm")->GetLocalEuler().y, 90, 0.1f);
}

TEST_F(Moving, ASteepPitchStaysWhenItIsReadAndWrittenBack)
{
	arm->SetEuler({85, 30, 0});
	// Near 90 degrees of pitch the angles are badly conditioned, and a small error in each round
	// trip would add up over 5000 of them.
	for(int i = 0; i < 5000; i++)
		arm->SetEuler(arm->GetEuler());
	EXPECT_NEAR(arm->GetEuler().x, 85, 0.05f);
}
