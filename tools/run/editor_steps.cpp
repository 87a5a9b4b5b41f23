// A step for the level editor, where the wheel would zoom the sea while it scrolls a list:
//
//     row LevelList 1_5_Normal_2     brings the row with that text into view, and taps it

#include "core/game.h"
#include "engine/journey/player.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"

namespace {

const JourneyStep row("row", 2, 2, [](JourneyPlayer &player, const JourneyWords &words) {
	const std::string path = words[0] + "/Scrollbar";
	player.AwaitReachable(path);
	const Obj view = FindShown(path), content = view->Find("Content");
	for(const Obj &button : content->Children()) {
		const Handle<Text> label = button->GetBelow<Text>();
		if(!label || label->GetText() != words[1] || button->Get<CanvasGroup>()->GetAlpha() == 0)
			continue;
		const float hidden = content->Layout()->GetHeight() - view->Layout()->GetHeight();
		if(hidden > 0)
			view->Get<ScrollRect>()->SetNormalisedPosition({0, Clamp01(1 + button->GetLocalPosition().y / hidden)});
		player.Frame();
		return player.Tap(TouchPoint(*button));
	}
	throw JourneyFailed("no row has that text");
});

} // namespace
