// When the day's and the week's quests begin anew.

#include "backend/manager_playfab.h"
#include "core/texts/texts.h"
#include "engine/ui/text.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"

namespace {

// The chosen tab's object name picks both the limit and the text that is written. "Weekly" counts
// seven days from its last check, while any other tab counts one day from the daily check. Tabs
// besides "Weekly" and "Daily" write into Group_Ads.
void ShowQuestTimes()
{
	Manager_UI &frame = *Manager_UI::Instance();
	if(!frame.RT_Quest_TypeSelect)
		return;
	const std::string &tab = frame.RT_Quest_TypeSelect->GetName();
	const LimitData &limits = Manager_Playfab::Instance()->LimitData;
	DateTime next = tab == "Weekly" ? limits.WeeklyLimit.LastCheckTime.AddDays(7) : limits.DailyLimit.LastCheckTime.AddDays(1);
	frame.Find("Popup_Quest/Image_Popup")
	        ->Find<Text>(tab == "Weekly" || tab == "Daily" ? "Group_Quest/Text_LeftTime" : "Group_Ads/Text_LeftTime")
	        ->SetText(LocalizationText("UI_Quest_Reset") + " : " + LongClock(next.SecondsSince(World::Get().Clock.UtcNow())));
}

const WindowClock questTimes("Lobby_Quest", &ShowQuestTimes);

} // namespace
