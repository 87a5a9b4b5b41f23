/*
 * Plays touches, mouse, wheel and keys into a small interface and checks who answers, in which
 * order and how often. Input is injected first and takes effect in the next world.Frame(), where
 * the interface finds the element under the pointer and calls its listeners or drag callbacks.
 * These write to the shared list s_Calls, which TakeCalls hands over and empties, so each check
 * sees what has happened since the one before. Lists, sliders and pages are checked by where their
 * content or value ends up.
 */
#include <gtest/gtest.h>
#include <SDL.h>

#include "engine/core/world.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"
#include "engine/tree/tree.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"

using namespace engine;

// What was called, in order. Shared by all tests, so the fixture's constructor clears it.
static std::vector<std::string> s_Calls;

// What a game's screen would be: handlers bound by name.
class PointerScreen : public Component {
public:
	void Open(int page) { s_Calls.push_back("Open " + std::to_string(page)); }
	void Take(Obj element) { s_Calls.push_back("Take " + element->GetName()); }
	void Press(Handle<Button> part) { s_Calls.push_back("Press " + part->GetObject().GetName()); }
	void Say(std::string text) { s_Calls.push_back("Say " + text); }
	void Volume(float value) { s_Calls.push_back("Volume " + std::to_string(RoundToInt(value * 100))); }
};
COMPONENT(PointerScreen)
HANDLERS(PointerScreen, Open, Take, Press, Say, Volume)

// A second screen on the same object, reached by the first one's name.
class PointerSideScreen : public Component {
public:
	// Called as PointerScreen.Mail_Start below: a name that the first screen doesn't have is
	// looked for on the other components of the object.
	void Mail_Start() { s_Calls.push_back("Mail"); }
	// Both screens have an Open, so here the class before the dot has to decide.
	void Open(int) { s_Calls.push_back("The side screen opens"); }
	void Remove(Obj element) { Destroy(element); }
};
COMPONENT(PointerSideScreen)
HANDLERS(PointerSideScreen, Mail_Start, Open, Remove)

class PointerCard : public Component {
public:
	void OnBeginDrag(PointerEvent &) override { s_Calls.push_back(GetName() + " begins"); }
	// The card stays right under the pointer, so it would hide the cells from it if the search for
	// them did not pass over the dragged object.
	void OnDrag(PointerEvent &event) override { GetObject().SetPosition({event.position, 0}); }
	void OnEndDrag(PointerEvent &) override { s_Calls.push_back(GetName() + " ends"); }
};
COMPONENT(PointerCard)

class PointerCell : public Component {
public:
	void OnPointerEnter(PointerEvent &event) override
	{
		s_Calls.push_back(GetName() + (event.dragging ? " entered by " + event.dragged->GetName() : " entered"));
	}
	void OnDrop(PointerEvent &) override { s_Calls.push_back(GetName() + " takes the drop"); }
};
COMPONENT(PointerCell)

namespace {

class PointerTest : public testing::Test {
protected:
	PointerTest()
	{
		s_Calls.clear();
		SetDragThreshold(10); // the game's lists, which other tests make, choose it by the screen
		root->Add<Canvas>();
		root->Add<PointerScreen>();
		root->Add<PointerSideScreen>();
	}

	// 100 x 100, its middle at that point of the screen.
	template<class T>
	Handle<T> Make(const char *name, Vec2 middle, Object *parent = nullptr)
	{
		Obj element = NewObject(name, parent ? parent : root.get());
		element->Add<Image>();
		element->SetPosition({middle, 0});
		// T may be Image, which the element already has.
		return element->GetOrAdd<T>();
	}

	// The press and the release get a frame each. On return the world is still in the frame of the
	// release, which the tests of PointerUp rely on.
	void Tap(Vec2 position, int finger = 0)
	{
		input::InjectTouch(finger, position, TouchPhase::Began);
		world.Frame();
		input::InjectTouch(finger, position, TouchPhase::Ended);
		world.Frame();
	}

	std::vector<std::string> TakeCalls() { return std::exchange(s_Calls, {}); }
	using Calls = std::vector<std::string>;

	struct Start {
		Start() { SetScreenSize(1280, 720); }
	} start; // before the canvas is made
	World world;
	Obj root = NewObject("Screen");
};

TEST_F(PointerTest, HandlersAreFoundByNameWithTheirArguments)
{
	Handle<Button> button = Make<Button>("Buy", {100, 100});
	// A semicolon or bracket within quotes belongs to the text, so the fourth entry makes two
	// calls and not three. 003 reaches a text argument with its zeros. An unknown name calls
	// nothing. In the last entry the second handler runs although the first has destroyed the
	// element, and as all entries share that button, this one has to stay last.
	const std::pair<const char *, Calls> cases[] = {
	        {"PointerScreen.Open(3)", {"Open 3"}},
	        {"PointerScreen.Take(self)", {"Take Buy"}},
	        {"PointerScreen.Press(self)", {"Press Buy"}},
	        {"PointerScreen.Say(\"a;b)\"); PointerScreen.Mail_Start", {"Say a;b)", "Mail"}},
	        {"PointerScreen.Nothing", {}},
	        {"PointerSideScreen.Open(3)", {"The side screen opens"}},
	        {"PointerScreen.Say(003)", {"Say 003"}},
	        {"PointerSideScreen.Remove(self); PointerScreen.Open(1)", {"Open 1"}},
	};
	for(const auto &[handlers, calls] : cases) {
		CallHandlers(handlers, button->GetObject());
		EXPECT_EQ(TakeCalls(), calls) << handlers;
	}
}

TEST_F(PointerTest, AClickRunsASnapshotOfTheListeners)
{
	Handle<Button> button = Make<Button>("Button", {100, 100});
	// The first listener empties the list, adds another and hides the button, all during the
	// click. The second is still called, since the click works on the list as it was; the late one
	// waits for the next click.
	button->AddListener({[&] {
		s_Calls.push_back("first");
		button->RemoveAllListeners();
		button->AddListener({[] { s_Calls.push_back("late"); }});
		button->GetObject().SetActive(false);
	}});
	button->AddListener({[] { s_Calls.push_back("second"); }});
	Tap({100, 100});
	EXPECT_EQ(TakeCalls(), (Calls{"first", "second"}));
	button->GetObject().SetActive(true);
	Tap({100, 100});
	EXPECT_EQ(TakeCalls(), (Calls{"late"}));
}

TEST_F(PointerTest, OnlyWhatTakesTouchesAnswers)
{
	Handle<Button> button = Make<Button>("Button", {100, 100});
	button->AddListener({[] { s_Calls.push_back("click"); }});
	Handle<Image> above = Make<Image>("Above", {100, 100});
	auto expectClicks = [&](size_t clicks, const char *why) {
		Tap({100, 100});
		EXPECT_EQ(TakeCalls().size(), clicks) << why;
	};
	expectClicks(0, "covered");
	above->SetTouchable(false);
	expectClicks(1, "the cover lets touches through");
	// Takes touches again, so that the next step tests alpha alone.
	above->SetTouchable(true);
	Handle<CanvasGroup> group = above->GetObject().Add<CanvasGroup>();
	group->SetAlpha(0);
	expectClicks(0, "what cannot be seen takes touches all the same");
	// The cover stays open to touches from here on, so the zeros that follow come from the
	// receiver, the button and its group.
	group->SetReceivesTouches(false);
	expectClicks(1, "the group lets touches through");
	root->Get<TouchReceiver>()->SetEnabled(false);
	expectClicks(0, "locked");
	root->Get<TouchReceiver>()->SetEnabled(true);
	button->SetInteractable(false);
	expectClicks(0, "not interactable");
	button->SetInteractable(true);
	root->Add<CanvasGroup>()->SetInteractable(false);
	expectClicks(0, "not interactable by its group");
}

TEST_F(PointerTest, OnlyFingersAndTheLeftButtonPress)
{
	Make<Button>("Button", {100, 100})->AddListener({[] { s_Calls.push_back("click"); }});
	// The last argument is the mouse button; without it the left one is meant.
	input::InjectMouse({100, 100}, true, 1);
	input::InjectMouse({100, 100}, false, 1);
	world.Run(0.1);
	EXPECT_EQ(TakeCalls(), Calls{});
	input::InjectMouse({100, 100}, true);
	input::Inject({input::Event::KeyRepeat, int(Key::A), {}, {}}); // a key that is held doesn't take the mouse away
	input::InjectMouse({100, 100}, false);
	world.Run(0.1);
	EXPECT_EQ(TakeCalls(), Calls{"click"});

	// A finger that leaves and comes back within one frame taps twice.
	input::InjectTouch(0, {100, 100}, TouchPhase::Began);
	world.Frame();
	input::InjectTouch(0, {100, 100}, TouchPhase::Ended);
	input::InjectTouch(0, {100, 100}, TouchPhase::Began);
	world.Frame();
	input::InjectTouch(0, {100, 100}, TouchPhase::Ended);
	world.Frame();
	EXPECT_EQ(TakeCalls(), (Calls{"click", "click"}));
}

TEST_F(PointerTest, ADoubleClickPressesNothingThatItsFirstHalfBroughtToLight)
{
	Obj beneath = Make<Button>("Beneath", {100, 100})->GetHost(), popup = NewObject("Popup", root);
	Obj confirm = Make<Button>("Confirm", {100, 100}, popup)->GetHost();
	beneath->Get<Button>()->AddListener([] { s_Calls.push_back("beneath"); });
	confirm->Get<Button>()->AddListener([&] {
		s_Calls.push_back("confirm");
		popup->SetActive(false);
	});
	auto press = [&](Vec2 place, bool isFinger, bool isDown, double frame = 1.0 / 30) {
		isFinger ? input::InjectTouch(0, place, isDown ? TouchPhase::Began : TouchPhase::Ended)
		         : input::InjectMouse(place, isDown);
		world.Frame(frame);
	};
	// second is the place of the second press, pause the time before it, and counts tells whether
	// it may press what the popup had covered. The mouse is held to a smaller distance than a
	// finger: 15 aside is a new click for the mouse but still a double tap for a finger. In the
	// last case the frame takes 3 seconds, and that time must not count as a pause.
	const struct {
		const char *why;
		Vec2 second;
		bool isFinger;
		double pause, frame;
		bool counts;
	} cases[] = {{"a double click", {104, 100}, false, 0.2, 0.03, false},
	             {"a second click", {104, 100}, false, 0.4, 0.03, true},
	             {"a click beside it", {115, 100}, false, 0.1, 0.03, true},
	             {"a double tap", {115, 100}, true, 0.2, 0.03, false},
	             {"a tap beside it", {140, 100}, true, 0.1, 0.03, true},
	             {"a double click while the game loads", {100, 100}, false, 0, 3, false}};
	for(const auto &test : cases) {
		popup->SetActive(true);
		// Puts enough time between the cases that no press counts as the second half of the last
		// one.
		world.Run(1);
		press({100, 100}, test.isFinger, true);
		press({100, 100}, test.isFinger, false);
		world.Run(test.pause);
		// HitTest already passes over what a quick second press must not reach, before anything is
		// pressed.
		EXPECT_EQ(HitTest(test.second) == beneath, test.counts) << test.why;
		press(test.second, test.isFinger, true, test.frame);
		EXPECT_EQ(beneath->Get<Button>()->IsPressed(), test.counts) << test.why;
		press(test.second, test.isFinger, false);
		EXPECT_EQ(TakeCalls(), test.counts ? Calls({"confirm", "beneath"}) : Calls{"confirm"}) << test.why;
	}
}

TEST_F(PointerTest, AQuickSecondTapCountsOnWhatLayThereBefore)
{
	Handle<Button> ship = Make<Button>("Ship", {100, 100}), other = Make<Button>("Other", {200, 100});
	Handle<Button> mark = Make<Button>("Mark", {0, 0});
	mark->GetObject().Layout()->SetSize({40, 40});
	// Stands for a game that answers an order with a mark on the spot, which then lies under the
	// second tap.
	auto order = [&](Vec2 place) {
		mark->GetObject().SetPosition({place, 0});
		mark->GetObject().SetActive(true);
	};
	ship->AddListener([&] {
		s_Calls.push_back("ship");
		order({125, 100});
	});
	other->AddListener([] { s_Calls.push_back("other"); });
	mark->AddListener([] { s_Calls.push_back("mark"); });
	// The ship covers x from 50 to 150 and the other 150 to 250, both y from 50 to 150. The mark
	// is 40 wide, so at 125 it reaches from 105 to 145. A second tap at 115 hits this new mark and
	// does nothing, while 152 hits the other ship, which was there before. In the fourth case the
	// mark starts at y = 145, so 143 is still the ship. After a turn of the wheel the new mark
	// counts.
	const struct {
		const char *why;
		Vec2 first, second;
		bool scrolls;
		Calls calls;
	} cases[] = {{"a neighbour", {148, 100}, {152, 100}, false, {"ship", "other"}},
	             {"a mark that has come over a part of the ship", {100, 100}, {115, 100}, false, {"ship"}},
	             {"a mark that has come over the sea", {100, 165}, {100, 160}, false, {}},
	             {"a ship beside it", {100, 165}, {100, 143}, false, {"ship"}},
	             {"a mark that the wheel has brought", {100, 100}, {115, 100}, true, {"ship", "mark"}}};
	for(const auto &test : cases) {
		mark->GetObject().SetActive(false);
		world.Run(1);
		Tap(test.first);
		// No button took the first tap, so it went to the world, which is reported and answered
		// with a mark as a game would do.
		if(s_Calls.empty()) {
			NoteWorldClick(0, test.first);
			order(test.first);
		}
		if(test.scrolls)
			input::InjectWheel({0, 1});
		Tap(test.second);
		EXPECT_EQ(TakeCalls(), test.calls) << test.why;
	}
}

TEST_F(PointerTest, QuickClicksGoOnAndADragBeginsRightAfterOne)
{
	Handle<Slider> slider = Make<Slider>("Slider", {100, 100});
	auto add = [&] { return Make<Button>("Row", {100, 100}); };
	// Each click destroys its row and puts a new one in the same place, until the third, which
	// adds none. The fourth tap would then reach the slider that has just come to light, and set
	// it to 0.5 if it counted.
	std::function<void()> replace = [&] {
		s_Calls.push_back("click");
		Destroy(root->Find("Row"));
		if(s_Calls.size() < 3)
			add()->AddListener(replace);
	};
	add()->AddListener(replace);
	for(int i = 0; i < 4; i++)
		Tap({100, 100});
	EXPECT_EQ(TakeCalls(), Calls(3, "click")) << "each time on a new row";
	EXPECT_EQ(slider->GetValue(), 0);
	input::InjectTouch(0, {100, 100}, TouchPhase::Began);
	world.Frame();
	input::InjectTouch(0, {125, 100}, TouchPhase::Moved);
	world.Frame();
	// A drag begins all the same, right after the tap that didn't count: (125 - 50) / 100 = 0.75.
	EXPECT_FLOAT_EQ(slider->GetValue(), 0.75f);
}

TEST_F(PointerTest, ADraggedCardLetsTheCellsBeneathItSeeThePointer)
{
	Make<PointerCell>("11", {300, 100});
	Make<PointerCell>("21", {500, 100});
	Make<PointerCard>("Ship", {100, 100});
	input::InjectMouse({100, 100}, true);
	world.Frame();
	input::InjectMouseMove({104, 100}); // not far enough
	world.Frame();
	EXPECT_EQ(TakeCalls(), Calls{});
	// 290 and 310 lie on the same cell, which is entered once. 500 lies on the next.
	for(float x : {290.f, 310.f, 500.f}) {
		input::InjectMouseMove({x, 100});
		world.Frame();
	}
	EXPECT_TRUE(IsPointerOverInterface());
	input::InjectMouse({500, 100}, false);
	world.Frame();
	// The cell gets the drop before the card learns that its drag has ended.
	EXPECT_EQ(TakeCalls(), (Calls{"Ship begins", "11 entered by Ship", "21 entered by Ship", "21 takes the drop", "Ship ends"}));
}

TEST_F(PointerTest, AnotherWindowInFrontEndsADragAndClicksNothing)
{
	auto loseFocus = [&] {
		SDL_Event event{};
		event.type = SDL_WINDOWEVENT;
		event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
		input::InjectFromWindow(event, {1280, 720}, {1280, 720});
		world.Frame();
	};
	Handle<Button> button = Make<Button>("Button", {700, 100});
	button->AddListener({[] { s_Calls.push_back("click"); }});
	input::InjectMouse({700, 100}, true);
	input::InjectMouse({700, 100}, true, 1);
	// The press and the loss of focus fall into one frame. The press still holds for that frame,
	// and is let go in the next without a click.
	loseFocus();
	EXPECT_TRUE(button->IsPressed() && input::MouseHeld(1)) << "no press is too short";
	world.Frame();
	EXPECT_FALSE(button->IsPressed() || input::MouseHeld(0) || input::MouseHeld(1));
	// The buttons were let go when the focus went, so a late report must not make a second
	// release.
	input::InjectMouse({700, 100}, false); // it may be reported after all
	world.Frame();
	EXPECT_FALSE(input::MouseUp(0));
	EXPECT_EQ(TakeCalls(), Calls{});

	Make<PointerCell>("11", {300, 100});
	Make<PointerCard>("Ship", {100, 100});
	input::InjectMouse({100, 100}, true);
	world.Frame();
	input::InjectMouseMove({300, 100});
	world.Frame();
	loseFocus();
	// The drag ends, but the cell under the card takes no drop.
	EXPECT_EQ(TakeCalls(), (Calls{"Ship begins", "11 entered by Ship", "Ship ends"}));
}

TEST_F(PointerTest, AFingerIsOverTheInterfaceUntilTheFrameInWhichItLeft)
{
	Make<Button>("Button", {100, 100});
	Tap({100, 100});
	EXPECT_TRUE(input::PointerUp() && IsPointerOverInterface(0)); // or the world behind would take the tap
	world.Frame();
	EXPECT_FALSE(IsPointerOverInterface(0));
	// Nothing lies at this place; the canvas itself doesn't count as interface.
	Tap({600, 600});
	EXPECT_FALSE(IsPointerOverInterface(0));
}

TEST_F(PointerTest, TheOrderOfCanvasesAndChildrenDecidesWhatIsOnTop)
{
	Make<Image>("Low", {100, 100});
	Make<Image>("High", {100, 100});
	Obj other = NewObject("Other");
	other->Add<Canvas>()->SetOrder(-1);
	Make<Image>("Behind", {100, 100}, other);
	Obj nested = NewObject("Nested", root);
	nested->Add<Canvas>();
	Make<Image>("Inside", {100, 100}, nested);
	auto topmost = [&] { return HitTest({100, 100})->GetName(); };
	EXPECT_EQ(topmost(), "Inside");
	// A canvas inside another is drawn at its place among the siblings, so as the first it goes
	// beneath Low and High.
	nested->SetAsFirstSibling();
	EXPECT_EQ(topmost(), "High");
	root->Find("High")->SetAsFirstSibling();
	EXPECT_EQ(topmost(), "Low");
	// An order of its own lifts the nested canvas out of its place among the siblings.
	nested->Get<Canvas>()->SetOrder(5);
	EXPECT_EQ(topmost(), "Inside");
	nested->Get<Canvas>()->SetEnabled(false);
	EXPECT_EQ(topmost(), "Low");
	other->Get<Canvas>()->SetOrder(1);
	EXPECT_EQ(topmost(), "Behind");
	// Hidden and shown again, a canvas is back in its place.
	other->Get<Canvas>()->SetOrder(0);
	root->SetActive(false);
	root->SetActive(true);
	EXPECT_EQ(topmost(), "Behind");
}

TEST_F(PointerTest, ASliderFiresOnRealChangesOnly)
{
	Handle<Slider> slider = Make<Slider>("Slider", {100, 100});
	slider->AddListener({[&] { s_Calls.push_back(std::to_string(RoundToInt(slider->GetValue() * 100))); }});
	// The second 0.5 changes nothing and is silent. 7 is cut to the maximum of 1, and the lower
	// maximum then pulls the value to 0.8. A wider range leaves the value alone, so the last two
	// calls are silent as well.
	slider->SetValue(0.5f);
	slider->SetValue(0.5f);
	slider->SetValue(7);
	slider->SetMax(0.8f);
	slider->SetMax(2);
	slider->SetMin(0);
	EXPECT_EQ(TakeCalls(), (Calls{"50", "100", "80"}));
	slider->SetMax(1);
	// The slider reaches from 50 to 150, so 75 is a quarter of the way.
	Tap({75, 100});
	EXPECT_EQ(TakeCalls(), (Calls{"25"}));
}

TEST_F(PointerTest, ASliderFollowsItsHandleWhereverThatIsTaken)
{
	Obj element = BuildTree(R"(<o use="ui/slider" value="0.5" w="236"/>)", root); // a track of 200
	Handle<Slider> slider = element->Get<Slider>();
	EXPECT_EQ(element->Find("Track/Handle")->Layout()->GetScreenRect().Center(), Vec2(640, 360));
	// 15 beside the middle of the handle. A slider that jumped to the pointer would show (655 -
	// 540) / 200 = 0.575.
	input::InjectMouse({655, 360}, true);
	world.Frame();
	EXPECT_EQ(slider->GetValue(), 0.5f);
	input::InjectMouseMove({675, 360});
	world.Frame();
	// 20 of a track of 200 add 0.1, wherever on the handle the press was.
	EXPECT_FLOAT_EQ(slider->GetValue(), 0.6f);
}

TEST_F(PointerTest, AnOpenListReachesOutOfTheViewAroundIt)
{
	Obj view = BuildTree(R"(<o w="300" h="60"> <Mask/> <ScrollRect/>
		<o name="Content"> <o name="Choice" use="ui/dropdown" options="a;b;c"/> </o> </o>)",
	                     root);
	Obj choice = view->Find("Content/Choice");
	choice->Get<Dropdown>()->Open();
	Obj last = choice->Find("Dropdown List/View/Content/Item 2");
	// The copy is made while the original is open, and must not take over that state.
	EXPECT_FALSE(Clone(choice, root)->Get<Dropdown>()->IsOpen());
	// The item lies outside the view's 60 units, where the mask would cut it and keep touches
	// away.
	Tap(last->Layout()->GetScreenRect().Center());
	EXPECT_EQ(choice->Get<Dropdown>()->GetValue(), 2);
}

TEST_F(PointerTest, SignalsLastOneFrameAndNoTapIsTooShort)
{
	input::InjectMouse({10, 10}, true);
	input::InjectMouse({10, 10}, false);
	input::InjectKey(Key::Escape, true);
	input::InjectKey(Key::Escape, false);
	world.Frame();
	// The press and the release were injected together, but the release is held back for a later
	// frame. Otherwise the press would never be seen as held.
	EXPECT_TRUE(input::PointerDown() && input::PointerHeld() && !input::PointerUp());
	int downs = 0, ups = 0;
	for(int frame = 0; frame < 4; frame++) {
		world.Frame();
		EXPECT_FALSE(input::PointerDown());
		// Escape came after the mouse in the queue, so its press must turn up within these frames
		// and not in the one before.
		downs += input::KeyDown(Key::Escape);
		ups += input::PointerUp();
	}
	EXPECT_EQ(downs, 1);
	EXPECT_EQ(ups, 1);
	EXPECT_FALSE(input::KeyHeld(Key::Escape));
}

TEST_F(PointerTest, PhysicsStepsReadMovementOnce)
{
	class Turner : public Component {
	public:
		float turned = 0;
		int steps = 0;
		void OnPhysicsStep() override { turned += input::MouseDelta().x, steps++; }
	};
	auto turner = NewObject("turner")->Add<Turner>();
	world.Frame(0.05);
	// Long frames run several steps and the short ones may run none. The movement of a frame must
	// reach the steps once in all: 4 * 10 = 40 at the end. Counted in every step it would be more,
	// and lost in frames without a step it would be less.
	for(double frame : {0.05, 0.001, 0.001, 0.03}) { // with several steps and with none
		input::InjectMouseMove(input::MousePosition() + Vec2(10, 0));
		world.Frame(frame);
		EXPECT_EQ(input::MouseDelta().x, 10);
	}
	EXPECT_GT(turner->steps, 4);
	EXPECT_EQ(turner->turned, 40);
}

TEST_F(PointerTest, AListKeepsObjectsOnlyForRowsInView)
{
	Obj view = NewObject("ScrollView", root);
	view->Add<LayoutRect>()->SetEdges({.w = "200", .h = "300"});
	NewObject("Content", view)->Add<LayoutRect>();
	Obj cell = NewObject("Cell", view);
	cell->Add<LayoutRect>()->SetEdges({.w = "200", .h = "92"});
	cell->Add<Image>();
	Handle<RecyclingList> list = view->Add<RecyclingList>();
	list->SetCell(cell);
	int shown = 0;
	// A negative number gives a cell back, a number from 0 up asks for that row. Counting both
	// ways leaves in shown the cells in use.
	list->SetFiller([&](Obj row, int number) {
		shown += number < 0 ? -1 : 1;
		if(number < 0)
			return Destroy(row);
		EXPECT_EQ(std::stoi(row->GetName()), number);
	});

	list->SetCount(1000);
	list->Refill();
	// Rows of 92 in a view of 300: three whole ones and a part of the fourth.
	EXPECT_EQ(shown, 4);
	EXPECT_TRUE(view->Find("Content/003"));
	input::InjectMouse({640, 300}, true);
	world.Frame();
	// Pulled up by 160, more than the height of a row, so the first one leaves and its cell is
	// given back.
	input::InjectMouseMove({640, 460});
	world.Frame();
	EXPECT_FALSE(view->TryFind("Content/000"));
	EXPECT_TRUE(view->TryFind("Content/004"));
	EXPECT_LE(shown, 5);

	list->Refill(999);
	EXPECT_TRUE(view->TryFind("Content/999"));
	// 0 is the lower end and 1 the upper.
	EXPECT_NEAR(list->GetNormalisedPosition().y, 0, 0.001f);
	list->SetCount(2);
	list->Refill();
	EXPECT_EQ(shown, 2);
	list->ClearCells();
	EXPECT_EQ(shown, 0);
}

TEST_F(PointerTest, AReusedCellKeepsNothingOfItsLastRow)
{
	Obj view = BuildTree(R"(<o name="View" w="200" h="300"> <RecyclingList cell="Cell"/>
		<o name="Cell" w="200" h="92"> <Image/> <Button/> </o> <o name="Content"/> </o>)",
	                     root);
	Handle<RecyclingList> list = view->Get<RecyclingList>();
	// Does nothing when a cell is given back, so cells aren't destroyed and can serve again. The
	// listener is added anew each time, so one left over from the first round would show as a
	// second call on a click.
	list->SetFiller([](Obj cell, int row) {
		if(row >= 0)
			cell->Get<Button>()->AddListener([row] { s_Calls.push_back("Row " + std::to_string(row)); });
	});
	for(int count : {3, 1}) {
		list->ClearCells();
		list->SetCount(count);
		list->Refill();
	}
	ASSERT_EQ(view->Find("Content/000"), list->GetCell(0));
	EXPECT_FALSE(view->TryFind("Content/002"));
	list->GetCell(0)->Get<Button>()->Click();
	EXPECT_EQ(TakeCalls(), Calls{"Row 0"});
}

TEST_F(PointerTest, AListFollowsItsViewAndWhoeverMovesIt)
{
	Obj view = BuildTree(R"(<o left="0" w="50%" h="400" pivot="0,0.5"> <RecyclingList cell="Cell" gap="0 0"/> <o name="Content"/>
		<o name="Cell" scale="0.5" left="0" right="0" h="200"> <Image/> </o> </o>)",
	                     root);
	Handle<RecyclingList> list = view->Get<RecyclingList>();
	list->SetFiller([](Obj, int) {});
	list->SetCount(100);
	list->Refill();
	auto expectRow = [&](const char *row, Rect place) {
		world.Frame();
		Rect found = view->Find("Content")->Find(row)->Layout()->GetScreenRect();
		EXPECT_EQ(found, place) << row << " at " << found.x << ' ' << found.y << ", " << found.width << " x " << found.height;
	};
	// The view reaches from y = 160 to 560. Cells of 200 at half scale are 100 high, so row 3
	// starts at 560 - 4 * 100 = 160, and the width is half of 640.
	expectRow("003", {0, 160, 320, 100});
	view->Layout()->SetSize({1000, 600});
	expectRow("005", {0, 60, 500, 100});
	// Moved from outside, without a drag: 5000 are fifty rows, so row 50 is at the top, from 560
	// to 660.
	list->GetContent()->SetAnchoredPosition({0, 5000});
	expectRow("050", {0, 560, 500, 100});
}

TEST_F(PointerTest, AListLeavesToTheOneAroundItWhatItCannotDo)
{
	Obj page = BuildTree(R"(<o w="400" h="400"> <ScrollRect/> <o name="Content" left="0" right="0" top="0" h="1000">
		<o name="Row" left="0" right="0" top="100" h="200"> <ScrollRect across="true" down="false"/>
		<o name="Content" left="0" top="0" bottom="0" w="900"/> </o> </o> </o>)",
	                     root);
	LayoutRect &down = *page->Find("Content")->Layout(), &across = *page->Find("Content/Row/Content")->Layout();
	auto drag = [&](Vec2 way) {
		Vec2 before(across.GetScreenRect().x, down.GetScreenRect().y);
		input::InjectMouse({640, 360}, true);
		input::InjectMouseMove(Vec2(640, 360) + way);
		world.Frame();
		Vec2 moved = Vec2(across.GetScreenRect().x, down.GetScreenRect().y) - before;
		// The pointer is held until the list has stopped, so that letting go flicks nothing on
		// into the next measurement.
		world.Run(1); // until it rests
		input::InjectMouse(Vec2(640, 360) + way, false);
		world.Frame();
		return moved;
	};
	// The drag goes wholly to one list, by its longer part: the row takes the -50 and drops the
	// 20, and the page takes the 40 and drops the 10.
	EXPECT_EQ(drag({-50, 20}), Vec2(-50, 0));
	EXPECT_EQ(drag({10, 40}), Vec2(0, 40));
	auto roll = [&](Vec2 notches) {
		Vec2 before(across.GetScreenRect().x, down.GetScreenRect().y);
		input::InjectWheel(notches);
		world.Run(1);
		// The wheel lets a list glide to its place, so what it has moved is rounded.
		return glm::round(Vec2(across.GetScreenRect().x, down.GetScreenRect().y) - before);
	};
	EXPECT_EQ(roll({0, -1}), Vec2(0, 80));
	EXPECT_EQ(roll({1, 0}), Vec2(-80, 0)) << "further to the right";
	page->Get<ScrollRect>()->SetEnabled(false);
	EXPECT_EQ(roll({0, 1}), Vec2(80, 0)) << "a row with nothing around it follows the wheel that everybody has";
}

TEST_F(PointerTest, OneFingerMovesAList)
{
	Obj view =
	        BuildTree(R"(<o w="300" h="300"> <ScrollRect/> <o name="Content" left="0" right="0" top="0" h="900"/> </o>)", root);
	Make<Button>("Row", {640, 360}, view->Find("Content"))->AddListener({[] { s_Calls.push_back("click"); }});
	auto move = [&](int finger, float y, TouchPhase phase) {
		input::InjectTouch(finger, {640, y}, phase);
		world.Frame();
		return view->Find("Content")->Layout()->GetScreenRect().y;
	};
	move(0, 360, TouchPhase::Began);
	// This move is past the drag threshold, so the list now belongs to finger 0. The place is
	// measured from here, and the second finger must not change it.
	float start = move(0, 380, TouchPhase::Moved);
	move(1, 390, TouchPhase::Began);
	EXPECT_EQ(move(1, 350, TouchPhase::Moved), start);
	EXPECT_EQ(move(1, 390, TouchPhase::Ended), start);
	EXPECT_EQ(move(0, 390, TouchPhase::Moved), start + 10);
	EXPECT_EQ(TakeCalls(), Calls{});
}

TEST_F(PointerTest, AScrollBarShowsAndMovesItsView)
{
	Obj frame = BuildTree(
	        R"(<o w="200" h="300"> <o name="View"> <ScrollRect/> <o name="Content" left="0" right="0" top="0" h="600"/> </o>
		<o name="Bar" use="ui/scroll_bar" view="View" right="0"/> </o>)",
	        root);
	Handle<ScrollRect> view = frame->Find("View")->Get<ScrollRect>();
	Obj handle = frame->Find("Bar/Handle");
	world.Frame();
	// The content is twice as high as the view, so the handle takes half of 300, and it stands at
	// the top since the list does.
	EXPECT_EQ(handle->Layout()->GetScreenRect(), (Rect{730, 360, 10, 150}));
	input::InjectMouse({735, 400}, true);
	world.Frame();
	input::InjectMouseMove({735, 325});
	world.Frame();
	// The handle has 300 - 150 = 150 to travel, and 75 of it are half.
	EXPECT_NEAR(view->GetNormalisedPosition().y, 0.5f, 0.001f);
	view->GetContent()->SetSize({200, 200});
	world.Frame();
	// The content now fits into the view, so there is nothing to scroll and the handle hides.
	EXPECT_FALSE(handle->IsActive());
}

TEST_F(PointerTest, AFlickedListDriftsAndComesToRestAtItsEnd)
{
	Obj view = NewObject("View", root);
	view->Add<LayoutRect>()->SetEdges({.w = "200", .h = "300"});
	Obj content = NewObject("Content", view);
	content->Add<LayoutRect>()->SetEdges({.left = "0", .right = "0", .top = "0", .h = "500"});
	Handle<ScrollRect> scroll = view->Add<ScrollRect>();
	Handle<Button> button = Make<Button>("Row", {640, 300}, content);
	button->AddListener({[] { s_Calls.push_back("click"); }});
	input::InjectMouse({640, 300}, true);
	world.Frame();
	EXPECT_TRUE(button->IsPressed());
	// 20 a frame, which gives the list speed when it is let go. Once the drag begins, the row
	// loses its press, so the release is no click.
	for(float y = 300; y <= 380; y += 20) {
		input::InjectMouseMove({640, y});
		world.Frame();
	}
	EXPECT_FALSE(button->IsPressed());
	input::InjectMouse({640, 380}, false);
	world.Frame();
	EXPECT_EQ(TakeCalls(), Calls{});
	EXPECT_GT(scroll->GetVelocity().y, 100);
	float left = scroll->GetNormalisedPosition().y;
	// Long enough for the drift to run out at the lower end, where both the place and the speed
	// must settle exactly.
	world.Run(5);
	EXPECT_LT(scroll->GetNormalisedPosition().y, left);
	EXPECT_NEAR(scroll->GetNormalisedPosition().y, 0, 0.001f);
	EXPECT_EQ(scroll->GetVelocity(), Vec2(0));
}

TEST_F(PointerTest, PagesComeToRestInTheMiddleOfTheirView)
{
	Obj view = NewObject("View", root);
	view->Add<LayoutRect>()->SetEdges({.w = "300", .h = "200"});
	Obj content = NewObject("Content", view);
	content->Add<LayoutRect>()->SetEdges({.left = "0", .w = "900", .h = "200"});
	for(const char *left : {"0", "300", "600"})
		NewObject("Page", content)->Add<LayoutRect>()->SetEdges({.left = left, .w = "300"});
	// An inactive child is no page, so 2 stays the last.
	NewObject("Hidden", content)->SetActive(false);
	Handle<ScrollSnap> pages = view->Add<ScrollSnap>();
	pages->SetDirections(true, false);
	// The same way in fewer frames is a faster pull, which decides between a flick and a slow
	// drag.
	auto drag = [&](float way, int frames) {
		input::InjectMouse({640, 360}, true);
		world.Frame();
		for(int i = 1; i <= frames; i++) {
			input::InjectMouseMove({640 + way * float(i) / float(frames), 360});
			world.Frame();
		}
		input::InjectMouse({640 + way, 360}, false);
		world.Run(2);
	};
	drag(-90, 3); // a flick turns one page, however short
	EXPECT_EQ(pages->GetPage(), 1);
	// The view starts at 640 - 150 = 490, and page 1 lies 300 into the content.
	EXPECT_NEAR(content->Layout()->GetScreenRect().x, 640 - 450, 0.6f);
	drag(-90, 60); // a slow pull that goes less than half way comes back
	EXPECT_EQ(pages->GetPage(), 1);
	drag(-200, 60);
	EXPECT_EQ(pages->GetPage(), 2);
	drag(-90, 3);
	EXPECT_EQ(pages->GetPage(), 2);
	input::InjectWheel({0, 1});
	world.Run(1);
	EXPECT_EQ(pages->GetPage(), 1);
	pages->SetPage(0, true);
	// Read without a frame in between, as true moves the page at once.
	EXPECT_NEAR(content->Layout()->GetScreenRect().x, 640 - 150, 0.6f);
}

TEST_F(PointerTest, ACoverLetsOnlyItsHoleBeTouched)
{
	Handle<Button> button = Make<Button>("Button", {640, 360});
	Handle<Cover> cover = Make<Cover>("Cover", {640, 360});
	// Make gives the cover an Image, which would take touches over the whole square, hole
	// included.
	Destroy(cover->GetObject().Get<Image>());
	EXPECT_EQ(HitTest({640, 360}), button->GetHost());
	EXPECT_EQ(HitTest({700, 360}), cover->GetHost());
	// Far outside the cover's own square of 100, which is the hole; everything around it is
	// covered.
	EXPECT_EQ(HitTest({20, 700}), cover->GetHost());
}

} // namespace
