// Whoever taps, drags and types at random finds no fault and no dead end.

#include <gtest/gtest.h>

#include <random>

#include "engine/core/log.h"
#include "engine/draw/device.h"
#include "engine/input/input.h"
#include "tools/run/game_run.h"

using namespace engine;

namespace {

// Makes one random action per call. The fixed seed gives the same sequence in each run, so a frame
// that fails can be reached again. m_Held remembers which fingers are down, so that touches begin
// and end in turn.
class Fidget {
public:
	void Act()
	{
		// The size is read anew in each call, since an earlier action may have resized the screen.
		Vec2 place(Roll(GetScreen().width), Roll(GetScreen().height));
		int finger = Roll(3);
		switch(Roll(8)) {
		case 0:
		case 1:
			input::InjectMouse(place, true);
			return input::InjectMouse(place, false);
		case 2:
			return input::InjectMouse(place, Roll(2));
		case 3:
			return input::InjectMouseMove(place);
		case 4:
			return input::InjectWheel({0, Roll(5) - 2});
		case 5:
			input::InjectTouch(finger, place, m_Held[finger] ? TouchPhase::Ended : TouchPhase::Began);
			m_Held[finger] = !m_Held[finger];
			return;
		case 6:
			return input::InjectTouch(finger, place, TouchPhase::Moved);
		case 7:
			// Nine times in ten it types, else it resizes the screen to 1000-2399 by 700-1099.
			return Roll(10) ? input::InjectText("Ab1") : SetScreenSize(1000 + Roll(1400), 700 + Roll(400));
		}
	}

	void LetGo()
	{
		for(int finger = 0; finger < 3; finger++)
			input::InjectTouch(finger, {}, TouchPhase::Ended);
		input::InjectMouse({}, false);
	}

private:
	// The remainder is taken unsigned, so the result is 0 to end - 1; end must not be 0.
	int Roll(int end) { return int(m_Random() % unsigned(end)); }
	std::mt19937 m_Random{7};
	bool m_Held[3] = {};
};

} // namespace

TEST(RandomInput, LeavesTheGameAsPlayableAsBefore)
{
	JourneyRuns runs;
	PlayJourney("start account=veteran time=2026-05-01T12:00 screen=1280x720\n"
	            "tap Sequence/Login/Account/SignIn\n"
	            "within 60 see Manager_UI/Lobby",
	            "the way in", &runs, ".");
	const int errors = ErrorCount();
	World &world = World::Get();
	Fidget fidget;
	for(int frame = 0; frame < 3000; frame++) {
		fidget.Act();
		world.Frame(1.0 / 30);
		ASSERT_EQ(ErrorCount(), errors) << "in frame " << frame << ": " << LastError();
	}
	// A finger or button still down would mix with the Escape presses.
	fidget.LetGo();

	// The way back leads to the question whether to leave, or to the title if the player has signed out.
	bool isOut = false;
	for(int step = 0; step < 20 && !isOut; step++) {
		input::InjectKey(Key::Escape, true);
		input::InjectKey(Key::Escape, false);
		world.Run(1);
		isOut = FindShown("Popup_GameExitPopup") || FindShown("Sequence/Login/Account/SignIn");
	}
	EXPECT_TRUE(isOut);
	// The random run may have left another size behind.
	SetScreenSize(1280, 720);
}
