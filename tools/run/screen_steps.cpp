// Steps of a journey that open what another screen would open, so that a popup can be played on its own:
//
//     call "Manager_UI.AdsStart(Recruit)"     handlers as a layout names them
//     info Part MainGun_001          the quick info of a Ship, Aircraft, Part, Crew or Material at its best
//     present BattleShip_us_Iowa     the entrance of a new ship
//     receive Empty modules 5        as if an answer had brought the player's newest ships, parts, crews or modules

#include "backend/answer_views.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/journey/player.h"
#include "engine/ui/listeners.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/equipment/ship_presentation.h"
#include "lobby/frame/manager_ui.h"

namespace {

Manager_UI &AwaitLobby(JourneyPlayer &player)
{
	player.Await("the lobby takes no touches", [] { return Manager_UI::Instance() && !Manager_UI::Instance()->IsInputLocked(); });
	return *Manager_UI::Instance();
}

const JourneyStep call("call", 1, 1, [](JourneyPlayer &player, const JourneyWords &words) {
	CallHandlers(words[0], AwaitLobby(player).GetObject());
	player.Frame();
});

const JourneyStep info("info", 2, 2, [](JourneyPlayer &player, const JourneyWords &words) {
	AwaitLobby(player);
	const std::string &kind = words[0], &index = words[1];
	if(kind == "Ship")
		Ship_SimpleInfomation(index, 100, 5);
	else if(kind == "Aircraft")
		Aircraft_SimpleInfomation(index);
	else if(kind == "Part")
		Part_SimpleInfomation(index, 5, 10, 5);
	else if(kind == "Module")
		Modernization_SimpleInfomation(index, 5);
	else if(kind == "Crew")
		Crew_SimpleInfomation(index);
	else if(kind == "Material")
		Material_SimpleInfomation(index);
	else
		throw JourneyFailed("there is no quick info of a " + kind);
	player.Frame();
});

const JourneyStep present("present", 1, 1, [](JourneyPlayer &player, const JourneyWords &words) {
	AwaitLobby(player).Get<ShipPresentation>()->ShipPresentationStart(words[0]);
	player.Frame();
});

const JourneyStep receive("receive", 3, 3, [](JourneyPlayer &player, const JourneyWords &words) {
	AwaitLobby(player);
	auto newest = [&]<class T>(const char *kind, const Records<T> &owned) {
		const size_t count = words[1] == kind ? std::min(size_t(ToNumber(words[2])), owned.size()) : 0;
		return Records<T>(owned.end() - std::ptrdiff_t(count), owned.end());
	};
	const ReceivedItems items{newest("ships", Player().ShipList), newest("parts", Player().PartList),
	                          newest("crews", Player().CrewList), newest("modules", Player().ModernizationList)};
	if(items.IsEmpty())
		throw JourneyFailed("the player has no " + words[1]);
	ReceivedView::Run(items, words[0]);
	player.Frame();
});

} // namespace
