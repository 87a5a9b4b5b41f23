// Which windows are open: one text, the names joined by "_", beginning with "Lobby". The
// lobby's buttons add to it, the home button sets it back; for the way back see back_action.cpp.

#include "backend/manager_ad.h"
#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "core/kit/manager_audio.h"
#include "core/kit/tweens.h"
#include "engine/platform/platform.h"
#include "engine/ui/canvas.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/lobby.h"

namespace {

// The small screens beside the harbour open from this account level on.
constexpr int kSideScreenLevel = 3;

// A screen that fails as it opens gives the home back.
Routine StartScreen(const FacilityScreen *screen)
{
	// A failed start shows only as a higher error count, so the count is taken before and compared
	// after.
	const int errors = ErrorCount();
	Guarded(screen->Name.c_str(), screen->Call.start);
	if(ErrorCount() == errors)
		co_return;
	// Half-opened content is switched off first; then the background and the path go back to what
	// home expects.
	if(const Obj root = FacilityScreen::Root(screen->Name))
		root->SetActive(false);
	Manager_UI &frame = *Manager_UI::Instance();
	frame.BackGroundUseEnd();
	frame.WindowChange(false, "Lobby", true);
	// A screen with an end of its own took the home's place, so the home has to be brought in
	// again.
	if(screen->Call.end)
		co_await frame.Lobby_StartPresentation();
}

} // namespace

void Manager_UI::WindowChange(bool isAdd, const std::string &Window, bool TopSetting)
{
	// Adding "Store" to "Lobby" gives "Lobby_Store"; otherwise the given text replaces the whole
	// path.
	CurrentWindow = isAdd ? CurrentWindow + "_" + Window : Window;
	if(TopSetting)
		TopBarSetting();
}

// "Lobby_Store" gives "Lobby" and "Store". Even an empty path gives one empty segment, so the
// first and last can always be read. A window name must hold no underscore, or it counts as two
// windows.
std::vector<std::string> Manager_UI::WindowSegments() const
{
	std::vector<std::string> segments;
	for(size_t start = 0; start <= CurrentWindow.size();) {
		size_t end = std::min(CurrentWindow.find('_', start), CurrentWindow.size());
		segments.push_back(CurrentWindow.substr(start, end - start));
		start = end + 1;
	}
	return segments;
}

void Manager_UI::OpenPopup(const std::string &Window, Obj Popup)
{
	// Keeps a second click from adding the name to the path twice.
	if(Popup->IsActiveSelf())
		return;
	WindowChange(true, Window, false);
	BackRow::NoteOpened(Window, Popup);
	StartRoutine(UIObjStartPresentation(Popup));
}

// --- The lobby's buttons.

void Manager_UI::LobbyButtonClick(std::string Name)
{
	// "Sub_Mail" hands on "Mail". A name with "Sub" but no underscore is handed on whole, because
	// npos + 1 wraps to 0.
	if(Name.find("Sub") != Name.npos)
		StartRoutine(_LobbySubButtonClick(Name.substr(Name.find('_') + 1)));
	else
		StartRoutine(_LobbyButtonClick(Name));
}

Routine Manager_UI::_LobbyButtonClick(std::string Name)
{
	const FacilityScreen *screen = &FacilityScreen::Named(Name);
	const InputHold hold;
	// The home has left before the screen starts, and the hold keeps input off until both are
	// done.
	co_await Lobby_EndPresentation();
	co_await StartScreen(screen);
	co_await NextFrame();
}

Routine Manager_UI::_LobbySubButtonClick(std::string Name)
{
	if(Name == "Mail" || Name == "Event")
		Manager_Audio::Instance()->SoundOneShot("Button_Normal");
	// Tested before anything is held or hidden, so a player of level 2 gets only the toast and the
	// lobby stays as it was.
	if(Manager_Playfab::Instance()->PlayerData.Level < kSideScreenLevel) {
		Toast("UI_Menu_Unlock_AccountLevel", std::to_string(kSideScreenLevel));
		co_return;
	}
	// The button's name differs from the screen's here; the others are the same.
	const FacilityScreen *screen = &FacilityScreen::Named(Name == "Shop" ? "Store" : Name);
	const InputHold hold;
	if(screen->Call.end) // it takes the lobby home's place
		co_await Lobby_EndPresentation();
	co_await StartScreen(screen);
	co_await Seconds(kFade);
}

// --- The way home, in one step.

void Manager_UI::HomeButton() { StartRoutine(_HomeButton()); }

Routine Manager_UI::_HomeButton()
{
	// Has to come before this routine takes a hold of its own, so that only locks from elsewhere
	// count.
	if(Manager_Playfab::Instance()->isCall || IsInputLocked())
		co_return;
	const InputHold hold;
	Manager_Audio::Instance()->SoundOneShot("Button_Normal");
	std::vector<std::string> path = WindowSegments();
	// Only the second segment names a facility screen. Null, at home or for an unknown name, skips
	// the leaving and just resets the path.
	const FacilityScreen *screen = path.size() > 1 ? FacilityScreen::Find(path[1]) : nullptr;
	if(screen && screen->Call.end) {
		// Runs to its end before the screen starts to leave; the leaving and the home's return are
		// then handed over together.
		if(screen->Call.beforeHome)
			co_await screen->Call.beforeHome();
		co_await Presentation_End_Start(screen->Call.end(), Lobby_StartPresentation());
	}
	BackGroundUseEnd();
	WindowChange(false, "Lobby", true);
}

// --- Small buttons of the frame.

void Manager_UI::GameExit() { Manager_UI_Loading::Instance()->QuitControl(); }

void Manager_UI::AdsStart(std::string Type)
{
	Handle<Manager_Ad> ads = Manager_Ad::Instance();
	if(Manager_Playfab::Instance()->TimerGroupCaculate("AdsSkip"))
		ads->SKipAds();
	else
		ads->StartAd(Type);
}

void Manager_UI::LinkButton(std::string Link) { OpenLink(Link); }

// Where a button means to lead; it only lets a frame pass.
void Manager_UI::Navigation(std::string Target)
{
	auto pass = []() -> Routine { co_await NextFrame(); };
	if(Target != "None")
		StartRoutine(pass());
}

Routine Manager_UI::DiamondNeedStart()
{
	const InputHold hold;
	// The name goes onto the path without touching the top bar; _DiamondGo takes it off again.
	WindowChange(true, "DiamondNeed", false);
	Obj popup = Find("DiamondNeedPopup");
	popup->SetActive(true);
	if(Handle<TweenMove> move = popup->GetBelow<TweenMove>(true))
		move->TweenMoveStart();
	TweenAlpha(popup->Get<CanvasGroup>(), 0, 1, kFade);
	co_await Seconds(kFade);
}

// Hands the routine back without starting it here; _DiamondGo awaits it.
Routine Manager_UI::DiamondNeedEnd() { return UIObjEndPresentation(Find("DiamondNeedPopup")); }

void Manager_UI::DiamondGo() { StartRoutine(_DiamondGo()); }

Routine Manager_UI::_DiamondGo()
{
	const InputHold hold;
	co_await DiamondNeedEnd();
	// Checked after the wait, since the name may already be gone by then.
	// "Lobby_Store_DiamondNeed" becomes "Lobby_Store"; cutting without the check could remove
	// another window.
	if(WindowSegments().back() == "DiamondNeed")
		WindowChange(false, CurrentWindow.substr(0, CurrentWindow.rfind('_')), false);
}
