#include "lobby/frame/lobby.h"

#include "backend/game_client.h"
#include "core/texts/texts.h"

bool IsWindowOpen(std::string_view window) { return std::ranges::count(Lobby().WindowSegments(), window) > 0; }

void AddWindow(const std::string &window, bool topBar)
{
	if(!IsWindowOpen(window))
		Lobby().WindowChange(true, window, topBar);
}

void DropWindow(bool topBar)
{
	const std::string &path = Lobby().CurrentWindow;
	Lobby().WindowChange(false, path.substr(0, path.rfind('_')), topBar);
}

// The back action takes one name off the path when it ends, whichever is the last by then.
void CloseQuestionAnd(Obj popup)
{
	Lobby().BackButton();
	DropWindow();
	Lobby().StartRoutine(Lobby().UIObjEndPresentation(popup));
}

void Toast(const char *key) { Client().AlarmPopup(key); }

void Toast(const char *key, const std::string &value)
{
	Client().StartRoutine(Client()._AlarmPopup(LocalizationText(key, value), {0, 0, 0, 0}));
}
