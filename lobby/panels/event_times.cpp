// The event board keeps up with the calendar: how long a boost and a limited event still run,
// and what happens to the board when the event on show is over.

#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "engine/ui/graphic.h"
#include "engine/ui/listeners.h"
#include "engine/ui/text.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"
#include "rules/events.h"

namespace {

constexpr const char *kTabs = "Image_Popup/Group_Event/Group_Type/";

bool IsAnyEventRunning(DateTime now)
{
	const Records<EventStatus_Basic> &events = Manager_Playfab::Instance()->Event.EventStatusList;
	// For a filled list !events.empty() adds 1 and skips the first record; for an empty one it
	// adds 0, so the start never passes the end.
	return std::any_of(events.begin() + !events.empty(), events.end(), // the first is the attendance
	                   [now](const Ref<EventStatus_Basic> &event) { return IsEventRunning(*event, now); });
}

// Greys the tab out and stops its touches. Nothing in this callback opens it again.
void CloseTab(const Obj &tab)
{
	tab->Find("Image_RedDot")->SetActive(false);
	Handle<Image> image = tab->Get<Image>();
	image->SetTouchable(false);
	image->SetColor(StaticFunction::GetColor("DarkGray", 0.6f));
	tab->Find<Text>("Text")->SetColor(StaticFunction::GetColor("Gray", 1));
}

// Run by the window clock, and returns at once while the lobby has no event window.
void ShowEventTimes()
{
	Manager_UI &frame = *Manager_UI::Instance();
	if(!frame.RT_Event)
		return;
	DateTime now = World::Get().Clock.UtcNow();
	Object &board = *frame.RT_Event;
	if(!IsAnyEventRunning(now))
		CloseTab(board.Find(std::string(kTabs) + "LimitEvent"));

	// Stays empty while no tab is chosen, which makes both comparisons below fail.
	const std::string tab = frame.RT_Event_EventTypeSelect ? frame.RT_Event_EventTypeSelect->GetName() : "";
	if(tab == "Boost") {
		DateTime end = Manager_Playfab::Instance()->ServerRefreshData.EventBuffLastTime.AddDays(kBoostDays);
		board.Find<Text>("Image_Popup/Group_Event/Group_Boost/Image_TopBG/Text_Time")->SetText(LongClock(end.SecondsSince(now)));
	}
	if(tab != "LimitEvent" || !frame.CurrentLimitEvent)
		return;
	// Measured from the event that the lobby holds as current, which need not be one still
	// running.
	double left = EventEnd(*frame.CurrentLimitEvent).SecondsSince(now);
	board.Find<Text>("Image_Popup/Group_Event/Group_LimitEvent/Group_" + frame.CurrentLimitEvent->EventType +
	                 "/Image_TopBG/Text_Time")
	        ->SetText(LongClock(left));
	if(left > 0)
		return;
	// The store lies above the page, so it is closed before the page under it changes to the
	// attendance.
	if(frame.CurrentWindow.find("PointStore") != std::string::npos)
		frame.BackButton();
	CallHandlers("Manager_UI.Event_EventTypeClick(self)", *board.Find(std::string(kTabs) + "Attendance"));
}

const WindowClock eventTimes("Event", &ShowEventTimes);

} // namespace
