/*
 * Modes add themselves to one list as they are constructed and are looked up there by window name.
 * Entering opens the mode's screen while the sortie window fades away; the way back closes that
 * screen, waits for a fade and starts the window anew.
 */
#include "modes/sortie/sortie_mode.h"

#include "lobby/frame/lobby.h"
#include "modes/sortie/manager_battle.h"

namespace {

std::vector<const SortieMode *> &Modes()
{
	// A static inside a function is built at its first use, so modes in other files can join
	// during static initialisation in whatever order.
	static std::vector<const SortieMode *> modes;
	return modes;
}

} // namespace

SortieMode::SortieMode(const char *window, Calls calls) : Window(window), Call(calls) { Modes().push_back(this); }

const SortieMode &SortieMode::Named(std::string_view window)
{
	const auto found = std::ranges::find(Modes(), window, &SortieMode::Window);
	if(found == Modes().end())
		throw std::invalid_argument("no mode is called '" + std::string(window) + "'");
	return **found;
}

void EnterMode(const SortieMode &mode)
{
	Lobby().TopBarEnable(false);
	AddWindow(mode.Window, false);
	mode.Call.open();
	Lobby().StartRoutine(Manager_Battle::Instance()->Battle_EndPresentation());
}

Routine BackToSortie(const SortieMode *mode)
{
	mode->Call.close();
	co_await Seconds(Manager_UI::kFade);
	Lobby().TopBarEnable(true);
	Manager_Battle::Instance()->Battle_Start(false);
	co_await Seconds(Manager_UI::kFade);
}

Routine ReturnToMode(const SortieMode *mode)
{
	AddWindow("Battle", true);
	AddWindow(mode->Window, false);
	Manager_Battle::Instance()->ShowBackdrop();
	Lobby().TopBarEnable(false);
	co_await Lobby().Lobby_EndPresentation();
	mode->Call.open();
}
