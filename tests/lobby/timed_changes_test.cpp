/*
 * Checks the changes that Manager_UI spreads over time: fades, counted numbers, typed text and
 * shaking. Each test starts one on a bare object and moves the world's clock by hand, so the
 * result depends on the frame lengths given and not on the machine.
 */
#include <gtest/gtest.h>

#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "lobby/frame/manager_ui.h"

namespace {

class TimedChangesTest : public testing::Test {
protected:
	World world;
	Handle<Manager_UI> frame = NewObject("Manager_UI")->Add<Manager_UI>();
	Handle<Text> text = NewObject("Text")->Add<Text>();
	Handle<CanvasGroup> group = NewObject("Group")->Add<CanvasGroup>();
};

} // namespace

TEST_F(TimedChangesTest, FadesEndOnTheirTarget)
{
	frame->TweenAlpha(group, 0, 1, 0.15f);
	// Seven frames make 0.161 s, just past the fade's 0.15 s; six would make 0.138 s.
	for(int i = 0; i < 7; i++)
		world.Frame(0.023);
	EXPECT_EQ(group->GetAlpha(), 1);
	world.Frame();
	EXPECT_EQ(world.Routines.Count(), 0);

	frame->TweenAlpha(group, 1, 0.25f, 0);
	EXPECT_EQ(group->GetAlpha(), 0.25f);
	// The skip is given while nothing runs and holds for what is started before the next frame:
	// the 100 s fade and the count below end at once.
	frame->Skip();
	frame->TweenAlpha(group, 0, 1, 100);
	EXPECT_EQ(group->GetAlpha(), 1);

	text->SetText("untouched");
	frame->NumberCounting(text, "", 5, 5, 1);
	// From 5 to 5 there is nothing to count, so the text isn't written at all.
	EXPECT_EQ(text->GetText(), "untouched");
	frame->NumberCounting(text, "", 0, 123456789, 1);
	EXPECT_EQ(text->GetText(), "123,456,789");
}

TEST_F(TimedChangesTest, TypingKeepsColourRunsWhole)
{
	const std::string open = "<color=#FFCC00>", close = "</color>", whole = "a/b " + open + "cd e" + close + "ü";
	std::vector<std::string> shown;
	frame->TextEffect(text, whole, 1000);
	for(int i = 0; i < 12; i++) {
		// Frames that change nothing add no entry, so the list holds the steps and not their
		// timing.
		if(shown.empty() || shown.back() != text->GetText())
			shown.push_back(text->GetText());
		world.Frame(0.1);
	}
	// The closing tag is there from the first coloured letter on, a space comes together with the
	// letter after it, and the two bytes of ü arrive as one step.
	EXPECT_EQ(shown, (std::vector<std::string>{"a", "a/", "a/b", "a/b " + open + "c" + close, "a/b " + open + "cd" + close,
	                                           "a/b " + open + "cd e" + close, whole}));

	frame->TextEffect(text, whole, 1000);
	world.Frame(0.1);
	frame->Skip();
	world.Frame(0.1);
	EXPECT_EQ(text->GetText(), whole);
	// A skip left set would cut the next effect short as well.
	EXPECT_FALSE(frame->m_isSkip);
}

TEST_F(TimedChangesTest, ShakingEndsWhereItBegan)
{
	Obj element = NewObject("Element");
	element->SetLocalPosition({3, 4, 5});
	frame->ShakeUI(element, 10, 0.05f, 0.3f);
	EXPECT_NE(element->GetLocalPosition(), Vec3(3, 4, 5));
	world.Run(0.5);
	EXPECT_EQ(element->GetLocalPosition(), Vec3(3, 4, 5));
}
