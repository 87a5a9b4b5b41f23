// A step of a journey that does what a button with these handlers would, without the way to that button:
//
//     call "Manager_UI.BuildingStatusInfomationSetting(Lab)"

#include "engine/journey/player.h"
#include "engine/ui/listeners.h"
#include "lobby/frame/manager_ui.h"

namespace {

const JourneyStep s_Call("call", 1, 1, [](JourneyPlayer &, const JourneyWords &words) {
	if(!Manager_UI::Instance())
		throw JourneyFailed("the lobby is not there");
	CallHandlers(words[0], Manager_UI::Instance()->GetObject());
});

} // namespace
