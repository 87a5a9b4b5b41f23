/*
 * Drives a World by hand, frame by frame, and checks when components are called, when handles turn
 * empty and how far routines get. The helper components leave their traces in statics and public
 * fields, which the tests compare with exact values. A started routine runs inside StartRoutine up
 * to its first wait and goes on during later frames, so the expected numbers come from counting
 * waits. Destroying has two stages: handles and lookups lose the object at once, but its parent
 * goes on counting it until the next Frame.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/world.h"

using namespace engine;

namespace {

// Shared by all Diarists in the order of their calls, so one comparison checks both what was
// called and when.
std::vector<std::string> s_Diary;

class Diarist : public Component {
public:
	int Number = 0;
	Handle<Object> Target;
	std::vector<Handle<Diarist>> Friends;
	void OnCreated() override { s_Diary.push_back(GetName() + " created"); }
	void OnEnabled() override { s_Diary.push_back(GetName() + " enabled"); }
	void OnFirstRun() override { s_Diary.push_back(GetName() + " first"); }
	void OnStep() override { s_Diary.push_back(GetName() + " step"); }
	void OnDisabled() override { s_Diary.push_back(GetName() + " disabled"); }
	void OnDestroyed() override { s_Diary.push_back(GetName() + " destroyed"); }
};

// A host for routines that add to Steps, so that the sum tells which parts of them have run. The
// amounts 1, 10 and 100 differ to keep the parts apart.
class Panel : public Component {
public:
	RoutineHandle Guard;
	bool Unlocked = false;
	int Steps = 0;

	Routine CloseAndUnlock()
	{
		// This hides the host of the running routine. The code goes on to the next co_await all
		// the same, so Unlocked is set before StartRoutine returns.
		GetObject().SetActive(false);
		Unlocked = true;
		co_await NextFrame();
		Steps = 100; // never reached: the host is hidden
	}
	Routine EndsAtOnce()
	{
		Steps++;
		// Without a co_return or co_await this would be no coroutine. With no wait in it, it is
		// over before StartRoutine returns.
		co_return;
	}
	Routine Count(int times)
	{
		for(int i = 0; i < times; i++) {
			Steps++;
			// Waits after the last step, too: Count(3) makes one step at the start and one in each
			// of the next two frames, and ends in the third.
			co_await NextFrame();
		}
	}
	Routine StartsSuccessor()
	{
		// Guard is set here while the caller is still inside its own StartRoutine, whose result
		// goes into the same field afterwards.
		Guard = StartRoutine(Count(3));
		co_await NextFrame();
	}
	Routine Nested()
	{
		co_await EndsAtOnce();
		co_await Count(2);
		Steps += 10;
	}
	Routine Turn;
	Routine TurnsAnew()
	{
		// Replaces the routine that is running at this moment. It may still run to its next wait,
		// so the 10 is added, and Count(3) begins only with the next Advance.
		Turn = Count(3);
		Steps += 10;
		co_await NextFrame();
		Steps += 100; // never reached: another has its place
	}
	Routine Fails()
	{
		co_await NextFrame();
		// Going through an empty handle is an error on purpose: it must be logged once and end the
		// routine.
		Handle<Panel>()->Steps++;
	}
};

// Comes to the front when it is shown, and still has something to say when it goes.
class Popup : public Component {
public:
	static inline Handle<Popup> s_Last;
	static inline int s_Words = 0;
	// Changes the order of the siblings while the parent is still going through them.
	void OnEnabled() override { GetObject().SetAsLastSibling(); }
	void OnDisabled() override
	{
		// Both lines are meant to be awkward: they take a handle to an object on its way out and
		// start a routine on it. The first word is said inside the call, the second would need
		// another frame.
		s_Last = this;
		StartRoutine(LastWords());
	}
	Routine LastWords()
	{
		s_Words++;
		co_await NextFrame();
		s_Words++;
	}
};

// A last spark, put out at once by whoever goes out with it.
class Spark : public Component {
public:
	static inline int s_Alive = 0;
	Spark() { s_Alive++; }
	~Spark() override { s_Alive--; }
};
class Firework : public Component {
public:
	void OnDestroyed() override
	{
		// Gives the dying object a new child in its last callback, and destroys it there as well.
		// s_Alive shows whether the spark is really deleted.
		Obj spark = NewObject("spark", &GetObject());
		spark->Add<Spark>();
		Destroy(spark.get());
	}
};

// The count of errors runs on through the whole program, so only the difference since construction
// says anything about a test.
struct Errors {
	Errors() : before(ErrorCount()) {}
	int New() const { return ErrorCount() - before; }
	int before;
};

class WorldTest : public testing::Test {
protected:
	WorldTest()
	{
		// The statics outlive each test, so the next one would otherwise find the entries of the
		// last.
		s_Diary.clear();
		Popup::s_Words = 0;
	}
	World world;
};

} // namespace

TEST_F(WorldTest, ComponentLivesThroughItsCallbacksInOrder)
{
	Obj object = NewSleepingObject("a");
	object->Add<Diarist>();
	EXPECT_TRUE(s_Diary.empty()) << "nothing runs while the object is being built";
	WakeUp(object);
	world.Frame();
	object->SetActive(false);
	world.Frame();
	object->SetActive(true);
	world.Frame();
	Destroy(object.get());
	// The handle is empty right after Destroy, before the next frame.
	EXPECT_FALSE(object);
	world.Frame();
	// "first" comes once in a lifetime: after the second "enabled" the steps go on directly. An
	// object that is active when it is destroyed is disabled first.
	EXPECT_EQ(s_Diary, (std::vector<std::string>{"a created", "a enabled", "a first", "a step", "a disabled", "a enabled",
	                                             "a step", "a disabled", "a destroyed"}));
}

TEST_F(WorldTest, WhatIsDestroyedSaysGoodbyeOnceAndLeavesNothingBehind)
{
	Obj parent = NewObject("parent"), child = NewObject("child", parent);
	child->Add<Diarist>();
	child->Add<Popup>();
	s_Diary.clear();
	Destroy(child.get());
	Destroy(parent.get());
	world.Frame();
	EXPECT_EQ(s_Diary, (std::vector<std::string>{"child disabled", "child destroyed"}));
	// Several newcomers give the place of the destroyed Popup a chance to be taken again, which is
	// when a stale handle would show.
	for(int i = 0; i < 4; i++)
		NewObject("next")->Add<Diarist>();
	EXPECT_FALSE(Popup::s_Last) << "a handle taken on the way out must not see who comes next";
	world.Frame();
	EXPECT_EQ(Popup::s_Words, 1);
	EXPECT_EQ(world.Routines.Count(), 0);

	// Whoever still works on an object in the frame of its end leaves nothing behind either.
	Object *gone = NewObject("gone");
	// A plain pointer, because a handle would be empty from here on. The object itself must last
	// until the next frame, as it still gets a child.
	Destroy(gone);
	auto late = NewObject("late", gone)->Add<Panel>();
	late->StartRoutine(late->Count(100));
	world.Frame();
	EXPECT_EQ(world.Routines.Count(), 0);

	Obj last = NewObject("last");
	last->Add<Firework>();
	Destroy(last.get());
	world.Frame();
	EXPECT_EQ(Spark::s_Alive, 0);
}

TEST_F(WorldTest, SiblingsThatMoveWhileTheyAreShownAreAllShown)
{
	Obj parent = NewObject("parent");
	parent->SetActive(false);
	for(const char *name : {"a", "b", "c"})
		NewObject(name, parent)->Add<Popup>();
	// Each popup moves to the end as it is enabled. A plain walk by index would turn a, b, c into
	// b, c, a after the first, go on with c and miss b.
	parent->SetActive(true);
	for(const Obj &child : parent->Children())
		EXPECT_TRUE(child->Get<Popup>()->IsActive()) << child->GetName();
}

TEST_F(WorldTest, FindSeesInactiveChildrenAndSkipsDestroyedOnes)
{
	Obj root = NewObject("root");
	NewObject("Scroll View", root); // of the same name, without the child
	Obj second = NewObject("Scroll View", root);
	Obj leaf = NewObject("00", second);
	second->SetActive(false);
	// The first "Scroll View" has no "00", so the search must go back and try the second one of
	// that name.
	EXPECT_EQ(root->Find("Scroll View/00"), leaf);
	EXPECT_EQ(root->Find("Scroll View/00/"), leaf);
	EXPECT_EQ(root->Find(""), root);
	EXPECT_EQ(world.Find("root/Scroll View/00"), leaf);
	EXPECT_EQ(root->TryFind("Scroll View/01"), nullptr);
	EXPECT_EQ(world.FindName("00"), nullptr) << "by its name alone only what is active";
	second->SetActive(true);
	EXPECT_EQ(world.FindName("00"), leaf);

	// A loop over indices stays whole while it destroys what it visits.
	for(int i = 0; i < root->ChildCount(); i++)
		Destroy(root->GetChild(i).get());
	// The loop reached both children because ChildCount still includes destroyed ones. If it fell
	// to 1 after the first, i = 1 would end the loop and leave the second alive.
	EXPECT_EQ(root->TryFind("Scroll View"), nullptr);
	EXPECT_TRUE(root->Children().empty());
	Obj fresh = NewObject("Scroll View", root);
	EXPECT_EQ(root->Find("Scroll View"), fresh);
	world.Frame();
	// Only the frame takes the two destroyed children out of the count, and the fresh one remains.
	EXPECT_EQ(root->ChildCount(), 1);
}

TEST_F(WorldTest, CloneKeepsLiveValuesAndPointsInside)
{
	Obj outside = NewObject("outside");
	Obj original = NewObject("ship");
	Obj turret = NewObject("turret", original);
	auto diarist = original->Add<Diarist>();
	diarist->Number = 7;
	diarist->Target = turret;
	// One friend inside the cloned tree, one outside and one empty: the copy must point to its own
	// turret, to the same outside object and to nothing.
	diarist->Friends = {turret->Add<Diarist>(), outside->Add<Diarist>(), {}};
	turret->SetLocalEuler({0, 90, 0});

	Obj copy = Clone(original);
	auto copied = copy->Get<Diarist>();
	EXPECT_EQ(copy->GetName(), "ship");
	EXPECT_EQ(copied->Number, 7);
	EXPECT_EQ(copied->Target, copy->Find("turret"));
	EXPECT_EQ(copied->Friends[0], copy->Find("turret")->Get<Diarist>());
	EXPECT_EQ(copied->Friends[1], outside->Get<Diarist>());
	EXPECT_EQ(copied->Friends[2], nullptr);
	EXPECT_EQ(diarist->Target, turret) << "the original keeps its own";
	EXPECT_NEAR(copy->Find("turret")->GetEuler().y, 90, 1e-3);
}

TEST_F(WorldTest, PoseSurvivesReparentingAndEulerIsStable)
{
	Obj parent = NewObject("parent");
	parent->SetPose({10, 0, 5}, Euler(0, 90, 0));
	parent->SetLocalScale({2, 2, 2});
	Obj child = NewObject("child");
	child->SetPose({1, 2, 3}, Euler(10, 20, 30));
	// Keeps the place in the world, although the parent is turned, moved and twice as large.
	child->SetParent(parent);
	EXPECT_NEAR(glm::distance(child->GetPosition(), Vec3(1, 2, 3)), 0, 1e-4);
	Vec3 angles = child->GetEuler();
	for(int i = 0; i < 50; i++) {
		// Angles read and written back fifty times must not drift, even with a parent that is
		// turned.
		child->SetEuler(child->GetEuler());
		parent->Rotate({0, 0, 0});
	}
	EXPECT_NEAR(glm::distance(child->GetEuler(), angles), 0, 1e-2);
	EXPECT_NEAR(glm::distance(angles, Vec3(10, 20, 30)), 0, 1e-2);
	// With false the child does not keep its place in the world but ends up at the origin.
	child->SetParent(nullptr, false);
	EXPECT_EQ(child->GetPosition(), kZero);
	// Yaw 90 turns forward to the right in a left-handed world.
	EXPECT_NEAR(glm::distance(Euler(0, 90, 0) * kForward, kRight), 0, 1e-5);
}

TEST_F(WorldTest, SceneChangeEndsWhatLivedThereButNotWhatIsKept)
{
	Handle<Diarist> manager = NewObject("manager")->Add<Diarist>();
	Obj kept = NewObject("kept");
	Obj inner = NewObject("inner", kept);
	world.Keep(kept);
	kept->SetParent(nullptr); // hangs where it hung
	auto load = world.LoadSceneAsync("MainScene");
	// Loading then stops at 0.9, however many frames pass, and the old scene lives on until
	// activation is allowed.
	load->AllowActivation = false;
	for(int i = 0; i < 10; i++)
		world.Frame();
	EXPECT_FLOAT_EQ(load->Progress(), 0.9f);
	EXPECT_TRUE(manager);
	load->AllowActivation = true;
	world.Frame();
	EXPECT_TRUE(load->IsDone());
	EXPECT_EQ(world.ActiveScene().GetName(), "MainScene");
	EXPECT_FALSE(manager);
	// Keep covers the children as well, and the SetParent(nullptr) above has not undone it.
	EXPECT_EQ(world.Find("kept/inner"), inner);
}

// --- Routines.

TEST_F(WorldTest, StartedRoutineRunsToItsFirstWaitAndAGuardIsNeverStale)
{
	auto panel = NewObject("panel")->Add<Panel>();
	panel->Guard = panel->StartRoutine(panel->EndsAtOnce());
	EXPECT_EQ(panel->Steps, 1);
	EXPECT_FALSE(panel->Guard) << "it has ended inside the call";

	// The result of this call is assigned after StartsSuccessor has set Guard, yet Guard must
	// follow the successor. Steps goes from 1 to 2 in the call, to 3 and 4 in the next frames, and
	// the third frame ends Count(3).
	panel->Guard = panel->StartRoutine(panel->StartsSuccessor());
	EXPECT_EQ(panel->Steps, 2);
	world.Frame();
	EXPECT_EQ(panel->Steps, 3);
	EXPECT_TRUE(panel->Guard) << "the successor still runs in the field";
	world.Frame();
	world.Frame();
	EXPECT_FALSE(panel->Guard);

	// In a list every handle keeps to its routine.
	std::vector<RoutineHandle> waiting;
	for(int i = 0; i < 3; i++)
		waiting.push_back(panel->StartRoutine(panel->Count(100)));
	// Swapping and erasing assign handles to one another. Here each must simply take over the
	// other's routine, or a stop would hit the wrong one and the count would not reach 0.
	std::swap(waiting[0], waiting[2]);
	panel->StopRoutine(waiting[0]);
	waiting.erase(waiting.begin());
	panel->StopRoutine(waiting[0]);
	panel->StopRoutine(waiting[1]);
	EXPECT_EQ(world.Routines.Count(), 0);
}

TEST_F(WorldTest, RoutineThatHidesItsHostRunsOnToItsNextWait)
{
	auto panel = NewObject("panel")->Add<Panel>();
	RoutineHandle closing = panel->StartRoutine(panel->CloseAndUnlock());
	EXPECT_TRUE(panel->Unlocked);
	EXPECT_FALSE(closing);
	// One started on an object that is already hidden runs.
	RoutineHandle hidden = panel->StartRoutine(panel->Count(2));
	world.Frame();
	EXPECT_EQ(panel->Steps, 2);
	world.Frame();
	EXPECT_FALSE(hidden);
	// Both steps are from Count(2), one at the start and one in the first frame. The 100 of
	// CloseAndUnlock would show here.
	EXPECT_EQ(panel->Steps, 2);
}

TEST_F(WorldTest, RoutineEndsWithTheObjectWhoseMethodItIs)
{
	auto host = NewObject("manager")->Add<Panel>();
	auto owner = NewObject("popup")->Add<Panel>();
	RoutineHandle routine = host->StartRoutine(owner->Count(100));
	world.Frame();
	EXPECT_TRUE(routine);
	// The host stays alive: the routine must end because the Panel whose members it uses is gone.
	Destroy(&owner->GetObject());
	EXPECT_FALSE(routine);
	world.Frame(); // must not resume on freed memory
	world.Frame();
	EXPECT_EQ(world.Routines.Count(), 0);
}

TEST_F(WorldTest, NestedWaitsStopsAndErrors)
{
	auto panel = NewObject("panel")->Add<Panel>();
	panel->StartRoutine(panel->Nested());
	// One step from EndsAtOnce and one from Count(2), both inside the call. The next frame makes
	// it 3, and the one after ends Count and adds the 10.
	EXPECT_EQ(panel->Steps, 2);
	world.Frame();
	world.Frame();
	EXPECT_EQ(panel->Steps, 13) << "goes on in the frame in which the inner one ends";

	// What it awaits is a part of it and stops with it.
	RoutineHandle outer = panel->StartRoutine(panel->Nested());
	// Nested is waiting inside Count(2) here, so two routines would have to go.
	panel->StopRoutine(outer);
	EXPECT_EQ(world.Routines.Count(), 0);

	// A routine that waits for one that is stopped is released.
	RoutineHandle inner = panel->StartRoutine(panel->Count(100));
	bool released = false;
	// What the routine needs comes in as parameters, which a coroutine copies into its frame.
	// Captures would stay in the lambda object and be lost with it.
	auto waits = [](RoutineHandle inner, bool *released) -> Routine {
		co_await EndOf{inner};
		*released = true;
	};
	panel->StartRoutine(waits(inner, &released));
	panel->StopRoutine(inner);
	world.Frame();
	EXPECT_TRUE(released);

	Errors errors;
	// The message is expected and ignored. The check goes by ErrorCount.
	SetLogSink([](LogLevel, const std::string &) {});
	panel->StartRoutine(panel->Fails());
	world.Frame();
	world.Frame();
	SetLogSink(nullptr);
	EXPECT_EQ(errors.New(), 1);
	EXPECT_EQ(world.Routines.Count(), 0);
}

TEST_F(WorldTest, WaitsFollowTheirClocks)
{
	auto panel = NewObject("panel")->Add<Panel>();
	std::string ends;
	auto game = [](std::string *ends) -> Routine {
		co_await Seconds(0.5);
		*ends += "g";
	};
	auto real = [](std::string *ends) -> Routine {
		co_await RealSeconds(0.5);
		*ends += "r";
	};
	auto late = [](std::string *ends) -> Routine {
		co_await EndOfFrame();
		*ends += "e";
		co_await EndOfFrame();
		*ends += "e";
	};
	// Game time almost stands still: six frames of 0.1 bring it 0.00006 seconds, while real time
	// passes the half second.
	world.Clock.TimeScale = 0.0001f;
	panel->StartRoutine(game(&ends));
	panel->StartRoutine(real(&ends));
	panel->StartRoutine(late(&ends));
	world.Frame(0.1);
	EXPECT_EQ(ends, "e");
	for(int i = 0; i < 5; i++)
		world.Frame(0.1);
	EXPECT_EQ(ends, "eer");
	world.Clock.TimeScale = 1;
	// Six frames instead of five, because five times 0.1 may fall just short of 0.5 in floating
	// point.
	for(int i = 0; i < 6; i++)
		world.Frame(0.1);
	EXPECT_EQ(ends, "eerg");
}

TEST_F(WorldTest, RoutineDrivenByHandTakesOneWaitAnAdvance)
{
	auto panel = NewObject("unit")->Add<Panel>();
	Routine steps = panel->Nested();
	// Creating a routine runs none of it. Each Advance then goes to the next wait, and one after
	// the end changes nothing.
	EXPECT_EQ(panel->Steps, 0);
	steps.Advance();
	EXPECT_EQ(panel->Steps, 2);
	steps.Advance();
	EXPECT_EQ(panel->Steps, 3);
	steps.Advance();
	EXPECT_EQ(panel->Steps, 13);
	EXPECT_TRUE(steps.IsDone());
	steps.Advance();
	EXPECT_EQ(panel->Steps, 13);

	// One may put its successor in its own place.
	panel->Steps = 0;
	panel->Turn = panel->TurnsAnew();
	panel->Turn.Advance();
	EXPECT_EQ(panel->Steps, 10);
	panel->Turn.Advance();
	EXPECT_EQ(panel->Steps, 11);
}

namespace {

class Searcher : public Component {
public:
	bool Found = false;
	// Looks for the child at the very moment the parent is told, so Found stays false if the
	// children come later.
	void OnEnabled() override { Found = bool(GetObject().GetBelow<Diarist>()); }
};

// Not a component, so there is no object to end its routines with. Being a shared_from_this type
// lets a routine of its own hold on to it.
struct Squadron : std::enable_shared_from_this<Squadron> {
	int Legs = 0;
	Routine Fly(int *landed)
	{
		co_await NextFrame();
		*landed = ++Legs;
	}
};

} // namespace

COMPONENT(Searcher)

TEST(Activation, ChildrenAreActiveWhenTheirParentHearsOfIt)
{
	World world;
	Obj parent = NewObject("Parent");
	parent->SetActive(false);
	Handle<Searcher> searcher = parent->Add<Searcher>();
	NewObject("Child", parent)->Add<Diarist>();
	parent->SetActive(true);
	EXPECT_TRUE(searcher->Found);
}

TEST(RecordRoutines, KeepTheirRecordAlive)
{
	World world;
	auto squadron = std::make_shared<Squadron>();
	const std::weak_ptr<Squadron> watched = squadron;
	int landed = 0;
	NewObject("Host")->Add<Searcher>()->StartRoutine(squadron->Fly(&landed));
	// Drops the test's only owner while Fly is waiting. Fly still has to raise Legs, so the
	// routine must keep the record until it ends, and no longer.
	squadron.reset();
	EXPECT_FALSE(watched.expired());
	world.Run(0.1);
	EXPECT_EQ(landed, 1);
	EXPECT_TRUE(watched.expired());
}
