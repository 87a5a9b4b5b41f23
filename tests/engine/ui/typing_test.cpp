// A line of text, edited as a player does it.

#include <gtest/gtest.h>
#include <SDL.h>

#include "engine/core/world.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"
#include "engine/platform/platform.h"
#include "engine/tree/tree.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

// Puts one input field with a limit of 40 on a 1280 by 720 screen. Injected input takes effect in
// the next world.Frame(), so a check needs a frame between the input and itself. The tests read
// field for the text that is entered and label for what is shown of it.
class TypingTest : public testing::Test {
protected:
	// A letter in square brackets is a key: "ab[Left]c".
	void Type(std::string_view keys)
	{
		while(!keys.empty()) {
			// Zero stands for plain text. In "ab[Left]c" the first round finds the bracket at 2
			// and injects "ab", the second finds the closing one at 5 and presses Left. The third
			// finds none: end + 1 is then npos, substr takes the rest, and min keeps remove_prefix
			// inside the view.
			size_t end = keys[0] == '[' ? keys.find(']') : 0;
			if(end) {
				Press(FindKey(keys.substr(1, end - 1)));
			} else {
				end = keys.find('[') - 1;
				input::InjectText(std::string(keys.substr(0, end + 1)));
			}
			keys.remove_prefix(std::min(end + 1, keys.size()));
		}
		// Text after the last key has had no frame yet. Type("") is therefore just one frame.
		world.Frame();
	}
	void Press(Key key)
	{
		input::InjectKey(key, true);
		world.Frame();
		// The release waits for the next frame, so KeyDown still reports the key right after
		// Press.
		input::InjectKey(key, false);
	}
	void With(Key modifier, std::string_view keys)
	{
		input::InjectKey(modifier, true);
		Type(keys);
		input::InjectKey(modifier, false);
		world.Frame();
	}
	void Touch(float x, bool down)
	{
		input::InjectMouse({x, 360}, down);
		world.Frame();
	}

	// Members are built in the order of their declaration: this one stands first so that the
	// screen has its size before the world and the tree exist.
	struct Start {
		Start() { SetScreenSize(1280, 720); }
	} start;
	World world;
	Obj root = BuildTree(R"(<o> <Canvas/> <o name="Name" use="ui/input" limit="40"/> </o>)");
	Handle<InputField> field = root->Find("Name")->Get<InputField>();
	Handle<Text> label = root->Find("Name/Text")->Get<Text>();
};

TEST_F(TypingTest, KeysEditAtTheCaret)
{
	field->Focus();
	// Backspace takes 독 as a whole, though it is three bytes in UTF-8. Keys that would lead past
	// either end do nothing, tabs and line breaks are dropped, and markup stays plain text.
	const std::pair<const char *, const char *> cases[] = {
	        {"Nélson제독[Backspace]", "Nélson제"},   {"ac[Left]b", "abc"},      {"abc[Home][Delete]x[End]y", "xbcy"},
	        {"abc[Home][Backspace][Left]x", "xabc"}, {"a\tb\n[Right]c", "abc"}, {"<color=red>", "<color=red>"},
	};
	for(const auto &[keys, text] : cases) {
		field->SetText("");
		Type(keys);
		EXPECT_EQ(field->GetText(), text) << keys;
		EXPECT_EQ(label->GetText(), text) << keys;
	}
}

TEST_F(TypingTest, WhatIsSelectedIsReplacedCutAndPasted)
{
	field->Focus();
	field->SetText("Iron Duke");
	// SetText leaves the caret at the end, so four steps back with Shift cover "Duke".
	With(Key::Shift, "[Left][Left][Left][Left]");
	EXPECT_EQ(field->GetSelection(), "Duke");
	With(Key::Control, "[X]");
	EXPECT_EQ(GetClipboard(), "Duke");
	Type("[Home]");
	With(Key::Control, "[V]");
	EXPECT_EQ(field->GetText(), "DukeIron ");
	With(Key::Control, "[A]");
	Type("Hood");
	EXPECT_EQ(field->GetText(), "Hood");

	// Only as much as there is room for, and what stood there stays.
	SetClipboard(std::string(60, 'x'));
	Type("[Left]");
	With(Key::Control, "[V]");
	// The limit of 40 less the four letters of "Hood" leaves room for 36.
	EXPECT_EQ(field->GetText(), "Hoo" + std::string(36, 'x') + "d");
}

// A Russian keyboard has "м" at the V and types it with Control, too.
TEST_F(TypingTest, ShortcutsWorkOnKeyboardsWithoutLatinLetters)
{
	// Sends presses without releases, so Control stays held to the end of the test.
	auto press = [&](SDL_Keycode symbol, SDL_Scancode place) {
		SDL_Event event{};
		event.type = SDL_KEYDOWN;
		event.key.keysym.sym = symbol;
		event.key.keysym.scancode = place;
		input::InjectFromWindow(event, {1280, 720}, {1280, 720});
	};
	field->Focus();
	SetClipboard("Hood");
	press(SDLK_LCTRL, SDL_SCANCODE_LCTRL);
	press(0x43c, SDL_SCANCODE_V);
	Type("м");
	EXPECT_EQ(field->GetText(), "Hood");
	press(SDLK_v, SDL_SCANCODE_PERIOD); // other layouts have their letters elsewhere
	press(0xe7, SDL_SCANCODE_SEMICOLON);
	// Of these three presses only the first pastes: a v counts wherever it lies, while a Latin w
	// at the place of V stays a w.
	press(SDLK_w, SDL_SCANCODE_V);
	Type("");
	EXPECT_EQ(field->GetText(), "HoodHood");

	// The right Alt key arrives with Control on some systems: what it types is no command.
	press(SDLK_RALT, SDL_SCANCODE_RALT);
	// Taken as Control+A this would select everything, and the next letter would replace it all.
	press(SDLK_a, SDL_SCANCODE_A);
	Type("ą");
	EXPECT_EQ(field->GetText(), "HoodHoodą");
}

TEST_F(TypingTest, AnInputMethodTakesItsWordWithControl)
{
	field->Focus();
	input::Inject({input::Event::Composition, 0, Vec2(0), "かん"});
	// With Control held, text is otherwise dropped, like the "м" above. Here a composition is
	// open, so the text is its result and must go in.
	With(Key::Control, "艦");
	EXPECT_EQ(field->GetText(), "艦");
}

TEST_F(TypingTest, TapsSetTheCaretAndDragsSelect)
{
	field->SetText("Warspite");
	float left = label->Layout().GetScreenRect().x;
	std::vector<float> edges = MeasureLetters("Warspite", label->GetStyle());
	// One pixel past the third letter is still nearest to the gap between "War" and "spite".
	Touch(left + edges[3] + 1, true);
	Touch(left + edges[3] + 1, false);
	ASSERT_TRUE(field->HasFocus());
	Type("-");
	EXPECT_EQ(field->GetText(), "War-spite");
	// The edges were measured without the dash, but it stands behind "War", so the first three
	// still hold. The button stays down during the move, which makes it a drag.
	Touch(left + 1, true);
	input::InjectMouseMove({left + edges[3] + 1, 360});
	world.Frame();
	Touch(left + edges[3] + 1, false);
	EXPECT_EQ(field->GetSelection(), "War");
	Touch(1200, true);
	EXPECT_FALSE(field->HasFocus());
	Type("x");
	EXPECT_EQ(field->GetText(), "War-spite");
}

TEST_F(TypingTest, AnInputMethodShowsItsWordBeforeItIsDone)
{
	field->Focus();
	field->SetText("함");
	input::Inject({input::Event::Composition, 0, Vec2(0), "ㄷ"});
	Type("[Backspace][Escape]"); // the input method's own
	// The label shows the open composition behind the text, while GetText holds only what is
	// committed.
	EXPECT_EQ(label->GetText(), "함ㄷ");
	EXPECT_EQ(field->GetText(), "함");
	Type("대");
	EXPECT_EQ(label->GetText(), "함대");
	EXPECT_TRUE(field->HasFocus());
}

// The window's own event has room for ten Japanese letters.
TEST_F(TypingTest, ALongWordOfAnInputMethodArrivesWhole)
{
	// Eleven letters of three bytes make 33, and SDL's plain editing event holds 32 with the
	// closing zero.
	const std::string word = "れんごうかんたいしれい";
	field->Focus();
	SDL_Event event{};
	event.editExt.type = SDL_TEXTEDITING_EXT;
	// Whoever handles this event releases its text with SDL_free, so the text must come from SDL's
	// allocator.
	event.editExt.text = SDL_strdup(word.c_str());
	EXPECT_TRUE(input::InjectFromWindow(event, {1280, 720}, {1280, 720}));
	world.Frame();
	EXPECT_EQ(label->GetText(), word);
}

TEST_F(TypingTest, ALongTextFollowsTheCaret)
{
	field->Focus();
	Type("The quick brown fox jumps over the lazy");
	EXPECT_TRUE(label->GetText().ends_with("lazy"));
	EXPECT_LE(label->GetPreferredWidth(), label->Layout().GetWidth() + 0.1f);
	Type("[Home]");
	EXPECT_TRUE(label->GetText().starts_with("The"));
}

// A text that the button takes ends the typing; after a refusal one can go on.
TEST_F(TypingTest, ReturnPressesTheButtonOnceAndLeavesARefusedTextOpen)
{
	Obj page = BuildTree(
	        R"(<o> <Canvas/> <o name="Name" use="ui/input" confirm="Confirm"/> <o name="Confirm" use="ui/button"/> </o>)");
	const Handle<InputField> name = page->Find("Name")->Get<InputField>();
	const Obj button = page->Find("Confirm");
	int presses = 0;
	button->Get<Button>()->AddListener({[&] {
		presses++;
		// Hiding itself is how the button takes a text: it refuses "Nel" and accepts "Nelson".
		button->SetActive(name->GetText() != "Nelson");
	}});
	name->Focus();
	Type("Nel[Enter]");
	// Enter held down must not press the button again, so presses stays at 1.
	input::Inject({input::Event::KeyRepeat, int(Key::Enter), Vec2(0), ""});
	Type("son");
	EXPECT_EQ(name->GetText(), "Nelson");
	EXPECT_EQ(presses, 1);
	Type("[Enter]");
	EXPECT_EQ(presses, 2);
	EXPECT_FALSE(name->HasFocus());
}

TEST_F(TypingTest, KeysTypedIntoAFieldReachNobodyElse)
{
	field->Focus();
	input::InjectKey(Key::Escape, true);
	world.Frame();
	EXPECT_FALSE(field->HasFocus());
	EXPECT_FALSE(input::KeyDown(Key::Escape));
	input::InjectKey(Key::Escape, false);
	Press(Key::Escape);
	EXPECT_TRUE(input::KeyDown(Key::Escape));
}

} // namespace
