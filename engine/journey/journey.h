#pragma once
// Plays the game as a person would, from a written journey: one step a line, on a clock that
// it drives itself with frames of 1/30 s, through the same input and hit test as a player.
//
//     start account=veteran language=Kor         what the options mean is the game's affair
//     include lobby                              the steps of shared/lobby.steps, beside the journey or above it
//     tap "Manager_UI/Lobby/Top/Option"          waits until the hit test at its place returns it or its child
//     tap "Next" until "Result"                  again and again, whenever it can be reached
//     hold "Card" 1.5         hover "Card"
//     drag ".../000" ".../Grid/23"               drag @50%,50% +200,0 right: by a distance, with another button
//     scroll ".../List" -3                       notches of the wheel
//     pinch @50%,50% 2                           two fingers spread to twice their distance
//     finger down "Card"      finger to @9,9     finger up @9,9: a drag with other steps in between
//     type ".../InputField" "Nelson"             write "son": more, wherever the caret is
//     key Escape      press W      release W
//     find ".../List" "Fletcher"                 scrolls until a row with that text is in view
//     see "Popup_Option"      gone "Popup_Option"    of the world's objects: what reaches into the picture
//     enabled "Confirm"       disabled "Confirm"
//     text ".../Text_ID" "AB12"                  contains; `reads` wants the whole text
//     number ".../Gold" >= 1500                  the first number of its text; = != < <= > >=
//     wait 2.5
//     within 600 see "Result"                    a step waits up to 20 s of real game time, or this long
//     error "no such node"                       expects an error in the log; any other one ends the journey
//     excuse "no such node"                      lets such errors pass from here on, until `excuse ""`
//     service network off
//     advance 8h                                 moves the calendar
//     frames uneven 7    frames even             as on a busy machine, with stalls that the seed decides, until `even`
//     restart            kill                    closes the game, or ends it without warning, and starts it again
//     picture title.png                          fails when a text on it is cut off
//
// A path may start below any root and end at any depth; "..." stands for any objects between, and
// "[Fletcher]" for a child that shows this text. One that fits two shown elements is an error. An
// element is shown when it is active, on the screen and not faded out. Wherever something is touched,
// a place may stand for the path: @640,360 or @50%,50% on the screen, from its lower left, and
// @12,0,-30 in the world. On a phone a finger does what the mouse does elsewhere.
// The game adds steps of its own: see player.h.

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

// Ends the journey that is being played before its next frame, as a failure. A signal may bring it about.
void StopJourney();

// The shown element that a path means; none when there is none. Throws JourneyFailed when several fit.
Obj FindShown(std::string_view path);

// Whether a person would see it. Of the world's objects: active, and not behind the camera.
bool IsShown(const Object &object);
// Where a finger would touch it.
Vec2 TouchPoint(const Object &object);

} // namespace engine
