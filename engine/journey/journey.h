#pragma once
// Plays the game as a person would, from a written journey: one step a line, on a clock that
// it drives itself with frames of 1/30 s, through the same input and hit test as a player.
//
//     start account=veteran language=Kor         what the options mean is the game's affair
//     tap "Manager_UI/Lobby/Top/Option"          waits until the hit test at its place returns it or its child
//     see "Popup_Option"      gone "Popup_Option"
//     text ".../Text_ID/Text" "AB12"             contains; "..." stands for any objects between
//     type ".../InputField" "Nelson"
//     drag ".../000" ".../Grid/23"
//     scroll ".../List" -3                       notches of the wheel
//     key Escape
//     wait 2.5
//     within 600 see "Result"                    a step waits up to 20 s of real game time, or this long
//     error "no such node"                       expects an error in the log; any other one ends the journey
//     service network off
//     advance 8h                                 moves the calendar
//     restart            kill                    closes the game, or ends it without warning, and starts it again
//     picture title.png                          fails when a text on it is cut off
//
// A path may start below any root and end at any depth; one that fits two shown elements is an
// error. An element is shown when it is active, on the screen and not faded out. On a phone a
// finger does what the mouse does elsewhere.

#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/object.h"

namespace engine {

using JourneyOptions = std::vector<std::pair<std::string, std::string>>;

// The game behind a journey.
class JourneyGame {
public:
	virtual ~JourneyGame() = default;
	virtual void Start(const JourneyOptions &options) = 0;
	virtual void Restart(bool withWarning) = 0;
	// False when there is no such service or setting.
	virtual bool SwitchService(std::string_view name, std::string_view setting) = 0;
};

struct JourneyFailed : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Throws JourneyFailed at the first step that fails; the message names it. Pictures go into
// that folder. A run without a game begins in the world there is and knows no `start`.
void PlayJourney(std::string_view journey, std::string_view source, JourneyGame *game, const std::string &pictureFolder);

// The shown element that a path means; none when there is none. Throws JourneyFailed when several fit.
Obj FindShown(std::string_view path);

} // namespace engine
