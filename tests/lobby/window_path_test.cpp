/*
 * Follows the lobby's window path, a string such as Lobby_TestYard_TestChart, through opening,
 * going back, going home, popups and faulty screens. Test rows and screens are registered as
 * globals and found by their names, so a press of a button takes the same way as for a real
 * window. The tests let time pass after a press, because fades run meanwhile and input is locked
 * until they end.
 */
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility_screen.h"
#include "tests/lobby/lobby_run.h"

namespace {

// Close overwrites it and ShowAgain appends to it, so the text also shows that closing came before
// opening.
std::string s_Closed; // what the back action closed last

template<int name>
Routine Close(BackAction &)
{
	s_Closed = name == 0 ? "inner" : "outer";
	co_return;
}

Routine ShowAgain(BackAction &)
{
	s_Closed += ", and what was below it is back";
	co_return;
}

// The longer name contains the shorter one: the order of the rows decides.
const BackRow s_Outer(302, "TestChart", {.topBar = false, .closing = Close<1>, .opening = ShowAgain});
// Has the smaller number though it is defined second. A path that ends in InnerTestChart contains
// TestChart too and has to be handled here.
const BackRow s_Inner(301, "InnerTestChart", {.closing = Close<0>});
// Refuses the change before it happens, so the path stays as it was.
const BackRow s_Kept(303, "TestKept", {.before = [](BackAction &action) { action.isNotChange = true; }});

Routine FadeAway() { co_await Seconds(0.15); }
// The start adds its name to the path: Lobby becomes Lobby_TestYard.
const FacilityScreen s_Screen("TestYard", {.start = [] { Manager_UI::Instance()->WindowChange(true, "TestYard", true); },
                                           .end = [] { return FadeAway(); }});
// Throws before the path is changed, for the test of a window that cannot open.
const FacilityScreen s_Broken("TestWreck",
                              {.start = [] { throw std::runtime_error("it cannot open"); }, .end = [] { return FadeAway(); }});

class WindowPathTest : public LobbyRun {
protected:
	// Sets the path by hand, so a window need not be open to be left. It presses back, waits until
	// the fades must be over, checks that neither the routine nor the input lock is left behind,
	// and returns the new path.
	std::string Back(const std::string &path)
	{
		frame->CurrentWindow = path;
		frame->BackButton();
		Pass(0.6);
		EXPECT_FALSE(frame->BackButtonRoutine);
		EXPECT_FALSE(frame->IsInputLocked());
		return frame->CurrentWindow;
	}
};

} // namespace

TEST_F(WindowPathTest, TheWayBackEndsAtTheExitQuestion)
{
	frame->LobbyButtonClick("TestYard");
	Pass(0.5);
	EXPECT_EQ(frame->CurrentWindow, "Lobby_TestYard");
	EXPECT_FALSE(frame->RT_Lobby->IsActive());

	EXPECT_EQ(Back("Lobby_TestYard_InnerTestChart"), "Lobby_TestYard");
	EXPECT_EQ(s_Closed, "inner");
	EXPECT_EQ(Back("Lobby_TestYard_TestChart"), "Lobby_TestYard");
	EXPECT_EQ(s_Closed, "outer, and what was below it is back");
	EXPECT_EQ(Back("Lobby_TestYard_TestKept"), "Lobby_TestYard_TestKept");
	// A name without a row still loses its last part.
	EXPECT_EQ(Back("Lobby_TestYard_Unheard"), "Lobby_TestYard");
	// A path that doesn't begin at the lobby leads home and not to Elsewhere.
	EXPECT_EQ(Back("Elsewhere_TestYard"), "Lobby");

	// Hidden first, so that it can be visible afterwards only through the way back.
	frame->RT_Lobby->SetActive(false);
	EXPECT_EQ(Back("Lobby_TestYard"), "Lobby");
	EXPECT_TRUE(frame->RT_Lobby->IsActive());
	EXPECT_EQ(Back("Lobby"), "Lobby_GameExitPopup");
	EXPECT_TRUE(IsShown("Popup_GameExitPopup"));
	EXPECT_EQ(Back("Lobby_GameExitPopup"), "Lobby");
	EXPECT_FALSE(IsShown("Popup_GameExitPopup"));
}

TEST_F(WindowPathTest, NothingStartsWhileAPanelFades)
{
	Obj panel = frame->Find("Popup_GameExitPopup");
	frame->StartRoutine(frame->UIObjStartPresentation(panel));
	// Both presses fall into the fade and must be dropped, not kept for later; the same press
	// works once the fade has ended.
	frame->BackButton();
	frame->HomeButton();
	EXPECT_FALSE(frame->BackButtonRoutine);
	EXPECT_EQ(frame->CurrentWindow, "Lobby");
	Pass(0.3);
	EXPECT_EQ(panel->Get<CanvasGroup>()->GetAlpha(), 1);
	EXPECT_EQ(Back("Lobby"), "Lobby_GameExitPopup");
	frame->HomeButton();
	Pass(0.6);
	EXPECT_EQ(frame->CurrentWindow, "Lobby");
}

TEST_F(WindowPathTest, InputIsLockedUntilTheLastOfTwoFadesHasEnded)
{
	frame->StartRoutine(frame->UIObjStartPresentation(frame->Find("Popup_GameExitPopup"), 0.2f));
	frame->StartRoutine(frame->UIObjEndPresentation(frame->RT_Lobby, 1));
	// At 0.5 s the fade of 0.2 s is over and the one of 1 s is not. The first to end must not open
	// the lock for both.
	Pass(0.5);
	EXPECT_TRUE(frame->IsInputLocked());
	Pass(0.7);
	EXPECT_FALSE(frame->IsInputLocked());
}

TEST_F(WindowPathTest, APopupThatIsOpenIsNotOpenedAgain)
{
	for(int i = 0; i < 2; i++) {
		frame->OpenPopup("GameExitPopup", frame->Find("Popup_GameExitPopup"));
		// The second round finds the popup in the path already and must not add its name again.
		EXPECT_EQ(frame->CurrentWindow, "Lobby_GameExitPopup");
		Pass(0.3);
	}
	EXPECT_TRUE(IsShown("Popup_GameExitPopup"));
}

TEST_F(WindowPathTest, SideScreensOpenFromTheThirdLevelOn)
{
	player.PlayerData.Level = 2;
	frame->LobbyButtonClick("Sub_TestYard");
	Pass(0.5);
	EXPECT_EQ(frame->CurrentWindow, "Lobby");
	EXPECT_TRUE(frame->RT_Lobby->IsActive());
	player.PlayerData.Level = 3;
	// The prefix Sub_ does not become part of the path.
	frame->LobbyButtonClick("Sub_TestYard");
	Pass(0.5);
	EXPECT_EQ(frame->CurrentWindow, "Lobby_TestYard");
	EXPECT_FALSE(frame->RT_Lobby->IsActive());
}

TEST_F(WindowPathTest, TheTopBarFollowsTheLastRequest)
{
	Obj bar = frame->Find("Top");
	frame->TopBarEnable(false);
	// Short enough to leave the bar half faded, so the next request meets a fade that is still
	// running. The older one must not hide the bar at its end.
	Pass(0.07);
	EXPECT_GT(bar->Get<CanvasGroup>()->GetAlpha(), 0);
	frame->TopBarEnable(true);
	Pass(0.5);
	EXPECT_TRUE(bar->IsActive());
	EXPECT_EQ(bar->Get<CanvasGroup>()->GetAlpha(), 1);
	frame->TopBarEnable(false);
	Pass(0.5);
	EXPECT_FALSE(bar->IsActive());

	frame->WindowChange(false, "Lobby_Port", true);
	EXPECT_EQ(TextOf("Top/Group_Back/Text_BuildingLevel"), "Lv 9");
	EXPECT_TRUE(frame->Find("Top/Group_Back/Image_BuildingInfo")->IsActiveSelf());
	frame->WindowChange(false, "Lobby_Formation", true);
	EXPECT_EQ(TextOf("Top/Group_Back/Text_BuildingLevel"), "");
	EXPECT_FALSE(frame->Find("Top/Group_Back/Image_BuildingInfo")->IsActiveSelf());
}

TEST_F(WindowPathTest, AFaultyWindowIsAnErrorAndLeavesTheHomeUsable)
{
	// The tests compare with the count at the start, since errors may have been counted before.
	const int errors = ErrorCount();
	frame->LobbyButtonClick("TestWreck");
	Pass(1);
	EXPECT_EQ(ErrorCount(), errors + 1);
	EXPECT_TRUE(frame->RT_Lobby->IsActive());
	EXPECT_FALSE(frame->IsInputLocked());

	// A popup for which no row exists. Leaving it adds one error to the count, but it is closed
	// and the path returns to the lobby all the same.
	Obj popup = BuildTree(R"(<o name="Rowless" active="false"> <CanvasGroup/> <Image/> </o>)", &frame->GetObject());
	frame->OpenPopup("Rowless", popup);
	Pass(0.5);
	EXPECT_EQ(Back(frame->CurrentWindow), "Lobby");
	EXPECT_EQ(ErrorCount(), errors + 2);
	EXPECT_FALSE(popup->IsActive());
}

TEST_F(WindowPathTest, TheLockReachesACanvasThatAScreenBrings)
{
	BuildTree(R"(<o name="Own"> <Canvas order="900"/> <TouchReceiver/> <Image/> </o>)", &frame->GetObject());
	Pass(0.1);
	EXPECT_TRUE(HitTest({640, 360}) == frame->Find("Own"));
	// False is the value that blocks. The canvas was added after the frame was built, and the lock
	// has to cover it too.
	frame->ClickBlock(false);
	EXPECT_FALSE(HitTest({640, 360}) == frame->Find("Own"));
}
