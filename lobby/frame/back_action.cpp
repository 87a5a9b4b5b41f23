// The way back: closes the topmost window, undoes what it left half done, and shortens the
// path. Each screen brings the rows of its own windows (back_row.h).

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/kit/manager_audio.h"
#include "engine/ui/canvas.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/manager_ui.h"

namespace {

// Popups of the back-end manager lie on its own canvas.
Routine CloseBackEndPopup(const char *path)
{
	return Manager_UI::Instance()->UIObjEndPresentation(Manager_Playfab::Instance()->Find(path));
}

Routine CloseAccountLevelUp(BackAction &) { return CloseBackEndPopup("UI/Popup_AccountLevelUp"); }

const BackRow s_OverLobby(0, "AccountLevelUp", {.closing = CloseAccountLevelUp});
const BackRow s_AccountLevelUp(1, "AccountLevelUp", {.closing = CloseAccountLevelUp});
const BackRow s_DiamondNeedOverLobby(0, "DiamondNeed", {.closes = "DiamondNeedPopup"});
const BackRow s_DiamondNeed(84, "DiamondNeed", {.closes = "DiamondNeedPopup", .topBar = false});
const BackRow s_Synergy(79, "SynergyPopup",
                        {.topBar = false, .closing = [](BackAction &) { return CloseBackEndPopup("UI/Popup_SynergyStatus"); }});

// "Lobby_Port_Mail" gives "Lobby_Port"; a path without an underscore comes back whole, since npos
// takes everything.
std::string WithoutLast(const std::string &path) { return path.substr(0, path.rfind('_')); }

std::map<std::string, Obj> s_OpenedPopups; // by window

// A facility that lay beneath a popup when the true records came shows them once it is free again.
Handle<Manager_UI> s_HidesOldRecords;
const TrueRecordsView s_TrueRecords([] {
	const Handle<Manager_UI> &lobby = Manager_UI::Instance();
	// Only a path of three or more segments has a popup over a facility; a shorter one clears a
	// reminder left from before.
	s_HidesOldRecords = lobby && lobby->WindowSegments().size() > 2 ? lobby : nullptr;
});

Routine CloseWithoutRow(std::string window)
{
	LogError("no row of the back action closes '" + window + "'");
	// For a window that was never noted, the lookup adds an empty entry and no fade runs;
	// _BackButton shortens the path all the same.
	if(Obj popup = s_OpenedPopups[window])
		co_await Manager_UI::Instance()->UIObjEndPresentation(popup);
}

} // namespace

void BackRow::NoteOpened(const std::string &window, Obj popup) { s_OpenedPopups[window] = popup; }

void Manager_UI::BackButton()
{
	// While the last routine is still stored, another press starts nothing. The claims are asked
	// first, so they get even such a press.
	if(!BackClaim::IsTaken() && !TaskForceRoutine && !BackButtonRoutine)
		BackButtonRoutine = StartRoutine(_BackButton());
}

Routine Manager_UI::_BackButton()
{
	if(IsInputLocked())
		co_return;
	// Lives in the coroutine, so it lasts through the waits below until the routine ends.
	const InputHold hold;
	Manager_Audio::Instance()->SoundOneShot("Button_Normal");

	BackAction action;
	action.Path = WindowSegments();
	// Only the second of exactly two segments is looked up as a facility. One without an `end`
	// falls through to the rows.
	const FacilityScreen *facility = action.Path.size() == 2 ? FacilityScreen::Find(action.Path[1]) : nullptr;
	if(CurrentWindow == "Lobby")
		co_await GameExitStartPresentation();
	else if(action.Path.size() == 2 && action.Path[0] != "Lobby")
		WindowChange(false, "Lobby", true);
	else if(action.Path.size() == 2 && action.Path[1] == "GameExitPopup") {
		co_await GameExitEndPresentation();
		WindowChange(false, "Lobby", true);
	} else if(facility && facility->Call.end) {
		co_await Presentation_End_Start(facility->Call.end(), Lobby_StartPresentation());
		WindowChange(false, "Lobby", true);
	} else if(action.Path.size() >= 2) {
		if(const BackRow *row = BackRow::Find(action))
			co_await CloseWindow(*row, action);
		else
			co_await CloseWithoutRow(action.Path.back());
		// A step of the row may have set isNotChange to keep the path, or changed isRefresh.
		if(!action.isNotChange)
			WindowChange(false, WithoutLast(CurrentWindow), action.isRefresh);
		// The segments are read again because the path may just have been shortened: from three
		// down to two, the facility lies free.
		if(s_HidesOldRecords && WindowSegments().size() == 2)
			TrueRecordsView::Run();
	}
	co_await NextFrame();
	BackButtonRoutine = nullptr;
}

Routine Manager_UI::CloseWindow(const BackRow &row, BackAction &action)
{
	// Set before any step runs, so that a step can still overrule it.
	action.isRefresh = row.Step.topBar;
	if(row.Step.before)
		row.Step.before(action);
	Routine closing, opening;
	if(row.Step.closing)
		closing = row.Step.closing(action);
	else if(!row.Step.closes.empty())
		closing = UIObjEndPresentation(Find(row.Step.closes));
	if(row.Step.opening)
		opening = row.Step.opening(action);
	// Both routines are handed over together; a row that has neither goes straight on to `after`.
	if(closing || opening)
		co_await Presentation_End_Start(std::move(closing), std::move(opening));
	if(row.Step.after)
		row.Step.after(action);
}

// --- Leaving the game.

Routine Manager_UI::GameExitStartPresentation()
{
	// Without this check, asking again while the prompt is on the path would add it twice.
	if(CurrentWindow.find("GameExitPopup") == CurrentWindow.npos)
		WindowChange(true, "GameExitPopup", false);
	return UIObjStartPresentation(Find("Popup_GameExitPopup"));
}

Routine Manager_UI::GameExitEndPresentation() { return UIObjEndPresentation(Find("Popup_GameExitPopup")); }
