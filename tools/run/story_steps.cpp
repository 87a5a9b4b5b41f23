// The step of a player who does as told:
//
//     heed until "Lobby/Battle"                    hears out whoever talks, touches what is pointed at and puts notices
//                                                  away, until nobody talks and that control has been free for a moment
//     heed "Sail" "GameStart" until "Close"        and meanwhile taps these whenever they can be reached
//     heed until shown "Popup_Tutorial"            only until that shows, in the middle of a lesson as well
//
// It passes over what depends on luck or on the tables: how many battles a route has, when the account's level rises.

#include "core/game.h"
#include "engine/journey/player.h"

namespace {

constexpr double kTapInterval = 0.3, kMoment = 1.5; // a tutorial that is due has begun by then
constexpr double kLull = 10, kIdleInterval = 2;     // a search of the screen costs more than a frame of a battle

constexpr const char *kCalls[] = {
        "Group_Box/Image_Box",      "Group_Circle/Image_Circle",          "Manager_Dialog/Group_Dialog",
        "Manager_Dialog/NoClickUI", "Popup_ShipPresentation/Image_Close", "Popup_AccountLevelUp/Image_Popup/Image_Close"};

bool TapFirstFree(JourneyPlayer &player, const JourneyWords &controls)
{
	Vec2 point{0};
	std::string blocker;
	const auto isFree = [&](const std::string &path) { return JourneyPlayer::CanReach(path, point, blocker); };
	if(std::ranges::none_of(controls, isFree))
		return false;
	player.Tap(point);
	return true;
}

void Heed(JourneyPlayer &player, const JourneyWords &words)
{
	const auto until = std::ranges::find(words, "until");
	const bool isSight = words.end() - until == 3 && until[1] == "shown";
	if(!isSight && words.end() - until != 2)
		throw JourneyFailed("it has to end in 'until' and a path");
	JourneyWords controls(std::begin(kCalls), std::end(kCalls));
	controls.insert(controls.end(), words.begin(), until);

	const Clock &clock = World::Get().Clock;
	double nextLook = 0, freeSince = clock.RealTime(), lastTap = freeSince;
	std::string blocker = "it is not shown";
	const bool arrives = player.Becomes([&] {
		if(clock.RealTime() < nextLook)
			return false;
		nextLook = clock.RealTime() + (clock.RealTime() > lastTap + kLull ? kIdleInterval : kTapInterval);
		if(isSight && FindShown(words.back()))
			return true;
		if(Vec2 point; !isSight && JourneyPlayer::CanReach(words.back(), point, blocker))
			return clock.RealTime() >= freeSince + kMoment;
		if(TapFirstFree(player, controls))
			lastTap = clock.RealTime();
		freeSince = clock.RealTime();
		return false;
	});
	if(!arrives)
		throw JourneyFailed(blocker);
}

const JourneyStep s_Heed("heed", 2, 12, Heed);

} // namespace
