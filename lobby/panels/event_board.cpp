/*
 * Fills and drives the event window: a notice, and an event side whose tabs show attendance, the
 * boost and the running limited event with its detail popups. A tap first goes to a rule function
 * that accepts or refuses it; on success the write is queued and the page drawn again from the
 * records. Event_Start leads to Event_TypeClick, which sets the current limited event before
 * Event_EventTypeClick draws a page. That event and the inner tab are kept in Lobby(), so the
 * clock callback ShowTimes and the popups read the same choice.
 */
#include "lobby/panels/event_board.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "backend/notice.h"
#include "battle/control/battle_partners.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/kit/on_tap.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "lobby/panels/reward_tiles.h"
#include "rules/event_rewards.h"

COMPONENT(EventBoard)
HANDLERS(EventBoard, Event_Start, Event_TypeClick, Event_EventTypeClick, Event_BoostDirect, Event_AttendanceClick,
         Event_DetailClick)

namespace {

constexpr int kRows = 10, kRules = 3;
constexpr float kBarLength = 3872, kMarkerHeight = 12;
constexpr float kPurchasePause = 1.3f;
constexpr int kGreetedLevel = 3;
// These names are also parts of object and window names, such as "Group_PointAcc" and
// "Popup_PointAcc". An event of a type not listed here gets no page group and no popup.
constexpr const char *kEventTypes[] = {"PointAcc", "PointStore", "ObjPick"};

Obj Window() { return Lobby().RT_Event->Find("Image_Popup"); }
Obj Events() { return Window()->Find("Group_Event"); }
Obj EventTab(const std::string &name) { return Events()->Find("Group_Type/" + name); }
// Dereferenced without a check, so the event table must hold the attendance record before anything
// here is drawn.
const EventStatus_Basic &Attendance() { return *FindIndex(Tables().Event.EventStatusList, kAttendance); }

// "20260501" as "2026-05-01"
std::string WithDashes(const std::string &day) { return day.substr(0, 4) + "-" + day.substr(4, 2) + "-" + day.substr(6); }

// Writes all the rule lines, not just those the event has: with two rules the third line is
// blanked, so no text of an earlier event stays behind.
void ShowRules(const Obj &root, const std::string &before, const char *after, const EventStatus_Basic &event)
{
	for(int line = 0; line < kRules; line++)
		SetText(root, before + Numbered(line) + after,
		        line < std::ssize(event.Rule) ? LocalizationText(event.Rule[size_t(line)]) : "");
}

// Gives the window of a detail popup.
Obj ShowDetailTitle(const EventStatus_Basic &event)
{
	const Obj window = Lobby().Find("Popup_" + event.EventType + "/Image_Popup");
	// Both dates need at least six characters, since substr throws when its start lies past the
	// end of the string.
	SetText(window, "Image_TopBG/Text_Date", WithDashes(event.StartDate) + " ~ " + WithDashes(event.EndDate));
	SetText(window, "Image_TopBG/Text_Name", LocalizationText(event.Name));
	return window;
}

// Draws a tile for each day from the attendance record. It keeps no state, so it can be called
// again after a claim or whenever the records change.
void ShowAttendance()
{
	const Obj board = Events()->Find("Group_Attendance");
	const EventStatus_Basic &event = Attendance();
	SetText(board, "Image_TopBG/Text_Count", OutOf(AttendedDays(), kAttendanceDays));
	for(int day = 0; day < kAttendanceDays; day++) {
		const Obj slot = board->Find("Image_BG/" + Numbered(day));
		// The list may be shorter than the month of tiles, so it is read only within its bounds.
		// The tile then shows only if the material table knows the key.
		const std::string material = day < std::ssize(event.RewardIndex) ? event.RewardIndex[size_t(day)] : "";
		slot->SetActive(FindIndex(Tables().MaterialStatusList, material) != nullptr);
		if(!slot->IsActiveSelf())
			continue;
		SetText(slot, "Text_Num", Format(day + 1));
		ShowMaterialIcon(slot, "Image_BG/Image_Icon", material);
		SetText(slot, "Image_BG/Text_Count", Format(Nearest(event.RewardCount, day), "n0"));
		Show(slot, "Image_BG/Image_CurrentFrame", CanAttend(day));
		// Days count from zero: after three attended days the tiles 0, 1 and 2 are covered, and
		// tile 3 is the next one.
		Show(slot, "Image_Cover", day < AttendedDays());
	}
}

// Shows the first boost whose number matches the one in the server's refresh data. If none
// matches, the texts and picture stay as they were.
void ShowBoost()
{
	const Obj group = Events()->Find("Group_Boost");
	for(const Ref<EventStatus_Boost> &boost : Tables().Event.BoostEventStatusList)
		if(boost->Number == Tables().ServerRefreshData.EventBuffNum) {
			SetText(group, "Image_Effect/Text", LocalizationText(boost->Name));
			// A value of 20 reads "20%" when Calculate contains "Per", and plain "20" otherwise.
			SetText(group, "Image_Effect/Text_Value",
			        Format(boost->Value) + (boost->Calculate.find("Per") != std::string::npos ? "%" : ""));
			SetPicture(group, "Image_BG", "ui_event", boost->Resource);
			break;
		}
}

// While no event runs its tab takes no touches.
void ShowLimitEventTab(const Ref<EventStatus_Basic> &event)
{
	const Obj tab = EventTab("LimitEvent");
	DrawTab(tab, event ? TabLook::Unselected : TabLook::Locked);
	tab->Get<Image>()->SetTouchable(event != nullptr);
	// The test of event comes first so that a null one is never read. The dot stays until
	// Event_LimitEventRefresh enters the event's index in the daily list.
	Show(tab, "Image_RedDot", event && !Player().LimitData.DailyLimit.LimitList.Contains(event->Index));
}

void ShowBoostTime(DateTime now)
{
	// The boost runs for kBoostDays from EventBuffLastTime. At zero seconds or less the page is
	// covered, and the cover lifts again if the refresh data brings a later time.
	const double left = Tables().ServerRefreshData.EventBuffLastTime.AddDays(kBoostDays).SecondsSince(now);
	SetText(Events(), "Group_Boost/Image_TopBG/Text_Time", LongClock(left));
	Show(Events(), "Group_Boost/Image_Cover", left <= 0);
}

// An event that ends while it is on show takes its store and its page with it, and first whatever lies above them.
void ShowEventTime(const EventStatus_Basic &event, DateTime now)
{
	const double left = EventEnd(event).SecondsSince(now);
	SetText(Events(), "Group_LimitEvent/Group_" + event.EventType + "/Image_TopBG/Text_Time", LongClock(left));
	if(left > 0)
		return;
	// With the detail popup open, this call only goes back. The page itself is left for a later
	// tick, which finds the popup closed and moves to the attendance.
	if(IsWindowOpen(event.EventType))
		Lobby().BackButton();
	else
		Screen<EventBoard>()->Event_EventTypeClick(EventTab("Attendance"));
}

// Called by the window clock. Only the page on show has its remaining time written, while the
// limited event's tab is looked after whichever page is open.
void ShowTimes()
{
	const Obj tab = Lobby().RT_Event_EventTypeSelect;
	const DateTime now = World::Get().Clock.UtcNow();
	if(tab == EventTab("Boost"))
		ShowBoostTime(now);
	else if(tab == EventTab("LimitEvent") && Lobby().CurrentLimitEvent)
		ShowEventTime(*Lobby().CurrentLimitEvent, now);
	// This only ever locks the tab. An event that begins while the board is open gets its tab
	// unlocked by the next Event_TypeClick to the event side.
	if(!RunningEvent(now))
		ShowLimitEventTab(nullptr);
}

// A reward on the bar of points.
void ShowThreshold(const Obj &row, const EventStatus_Basic &event, int place)
{
	// The reward lists are read at the same place without a bounds check, so each must reach as
	// far as the rows the caller shows.
	const std::string &index = event.RewardIndex[size_t(place)];
	const bool isShip = event.RewardType[size_t(place)] == "Warship";
	Show(row, "Material", !isShip);
	Show(row, "Warship", isShip);
	const Obj tile = row->Find(isShip ? "Warship" : "Material");
	if(isShip) {
		auto names = [&](const char *word) { return index.find(word) != index.npos; };
		// The order matters: "BattleShip" is tried before "Cruiser", and a name with neither word
		// counts as "DD".
		SetText(tile, "Text_Type", StaticFunction::GetShipCategory(names("BattleShip") ? "BB" : names("Cruiser") ? "CL" : "DD"));
		SetText(tile, "Text", ShipNameOf(index));
	} else
		ShowRewardToLookAt(tile, index, event.RewardCount[size_t(place)]);
	// The taken mark is tied to the threshold: a reward recorded as taken is not marked so while
	// the points stand below it.
	const bool isReached = EventPoints(event) >= event.RewardPoint[size_t(place)];
	ShowClaim(tile, isReached, isReached && IsRewardTaken(event.Index, place));
}

// Gives the one of the row's two groups that shows.
Obj ShowOffer(const Obj &row, const EventStatus_Basic &event, int place)
{
	const std::string &index = event.RewardIndex[size_t(place)];
	// Here whatever is not "Material" is drawn as a ship, while the bar of points tests for
	// "Warship" and draws the rest as materials.
	const bool isMaterial = event.RewardType[size_t(place)] == "Material";
	Show(row, "Group_Material", isMaterial);
	Show(row, "Group_Ship", !isMaterial);
	const Obj group = row->Find(isMaterial ? "Group_Material" : "Group_Ship");
	if(isMaterial) {
		ShowRewardToLookAt(group->Find("Material"), index, event.RewardCount[size_t(place)]);
		SetText(group, "Text", MaterialName(*FindIndex(Tables().MaterialStatusList, index)));
	} else {
		SetText(group, "Text_Type", LocalizationText("UI_Menu_Shipyard_01_Rules_Chart_02"));
		SetText(group, "Text_Name", ShipNameOf(index));
	}
	const std::string price = Format(Nearest(event.RewardPoint, place), "n0") + " (" +
	                          OutOf(TimesBought(event, place), Nearest(event.RewardLimitCount, place)) + ")";
	// Both faces get the same price, because which of them is shown is settled only afterwards, by
	// whether the offer can be bought.
	SetText(group, "Image_Active/Text", price);
	SetText(group, "Image_Inactive/Text", price);
	ShowFaces(group, CanBuyForPoints(event, place));
	return group;
}

// Until the day's reward is taken, the board opens on its notice when the player comes into port.
Routine Greet(Manager_UI &frame)
{
	const DialogDirector *director = DialogDirector::Present();
	// No director means that no tutorial holds the board back. When any condition fails,
	// isFirstPopup is left as it is, so a later run may still greet.
	if(!EventBoard::OpensByItself || !frame.isFirstPopup || Player().PlayerData.Level < kGreetedLevel ||
	   (director && director->IsTutorialStart()))
		co_return;
	frame.isFirstPopup = false;
	frame.LobbyButtonClick("Sub_Event");
	// Event_Start selects the event side, so the switch to the notice has to come after the window
	// is opened.
	Screen<EventBoard>()->Event_TypeClick(Window()->Find("Image_TopBG/Notice"));
}

// Does nothing without a board or with its window closed. The store is redrawn only while open,
// since its refresh dereferences the current limited event.
void RedrawOpenBoard()
{
	if(!Screen<EventBoard>() || !IsWindowOpen("Event"))
		return;
	ShowAttendance();
	if(IsWindowOpen("PointStore"))
		Screen<EventBoard>()->Event_PointStoreRefresh();
}

// The board is looked up when the callback runs; nothing can be captured here, as these objects
// are built during static initialisation.
const FacilityScreen s_Screen("Event", {.start = [] { Screen<EventBoard>()->Event_Start(); }});
const LobbyTask s_Greeting(130, Greet);
const WindowClock s_Clock("Event", ShowTimes);
const TrueRecordsView s_TrueRecords(RedrawOpenBoard);
const BackRow s_Board(0, "Event", {.closes = "Popup_Event"});
const BackRow s_PointAcc(80, "PointAcc", {.closes = "Popup_PointAcc"});
const BackRow s_PointStore(81, "PointStore", {.closes = "Popup_PointStore", .topBar = false});
const BackRow s_ObjPick(82, "ObjPick", {.closes = "Popup_ObjPick"});

} // namespace

// Drops the remembered tab before the click, so that Event_TypeClick makes a real switch and draws
// the page anew even if the same tab was chosen last time.
void EventBoard::Event_Start()
{
	Lobby().OpenPopup("Event", Lobby().RT_Event);
	DropTab(Window(), RT_Event_TypeSelect);
	Event_TypeClick(Window()->Find("Image_TopBG/Event"));
}

// Switches between the notice and the event side. The notice returns early and leaves the inner
// tabs alone; the event side starts over at the attendance each time it is chosen.
void EventBoard::Event_TypeClick(Obj Target)
{
	if(!SwitchTab(Window(), RT_Event_TypeSelect, Target))
		return;
	const Handle<UI_Notice> notice = Window()->Find<UI_Notice>("Group_Notice");
	if(Target->GetName() == "Notice")
		return notice->OpenInfo();
	notice->CloseInfo();
	DropTab(Events(), Lobby().RT_Event_EventTypeSelect);
	// Set before any inner tab is drawn, because the tab's look, the clock and the detail popups
	// all depend on it.
	Lobby().CurrentLimitEvent = RunningEvent(WriteTime());
	ShowLimitEventTab(Lobby().CurrentLimitEvent);
	Event_EventTypeClick(EventTab("Attendance"));
}

// Chooses the page by the tab's object name, and any name but the first two leads to the limited
// event. When SwitchTab refuses, nothing is redrawn.
void EventBoard::Event_EventTypeClick(Obj Target)
{
	if(!SwitchTab(Events(), Lobby().RT_Event_EventTypeSelect, Target))
		return;
	if(Target->GetName() == "Attendance")
		ShowAttendance();
	else if(Target->GetName() == "Boost")
		ShowBoost();
	else
		Event_LimitEventRefresh();
}

void EventBoard::Event_BoostDirect()
{
	Event_Start();
	// Event_Start has just landed on the attendance, so this second switch has to follow it.
	Event_EventTypeClick(EventTab("Boost"));
}

// The tapped tile's number is the day, counted from zero. A day that Attend refuses shows what its
// reward is instead of claiming it.
void EventBoard::Event_AttendanceClick(Obj Target)
{
	const int day = NumberOf(Target);
	// One time serves both the rule check and the queued write, so the two cannot disagree about
	// the moment of the claim.
	const DateTime now = WriteTime();
	if(!Attend(day, now))
		return Material_SimpleInfomation(Attendance().RewardIndex.at(size_t(day)));
	QueueWrite(kAttendanceWrite, {{"Slot", day}, {"Time", now}});
	PlaySound("SFX_Acquired");
	Toast("UI_Menu_Mail_Notice");
	ShowMailDot();
	ShowAttendance();
	Lobby().Event_ReddotSetting();
}

// Looks up the running event again, as it may have ended or changed since the tab was drawn. With
// none running, all the groups are hidden and the rest is skipped.
void EventBoard::Event_LimitEventRefresh()
{
	const Ref<EventStatus_Basic> event = Lobby().CurrentLimitEvent = RunningEvent(WriteTime());
	for(const std::string type : kEventTypes)
		Show(Events(), "Group_LimitEvent/Group_" + type, event && event->EventType == type);
	if(!event)
		return;
	Player().LimitData.DailyLimit.LimitList[event->Index] = 0; // seen today, which only this device knows
	// Follows the entry in the daily list, so the lobby's dots are worked out with this event
	// already counted as seen.
	Lobby().Event_ReddotSetting();
	Show(EventTab("LimitEvent"), "Image_RedDot", false);

	const Obj group = Events()->Find("Group_LimitEvent/Group_" + event->EventType);
	if(event->EventType != "ObjPick")
		ShowRules(group, "Image_Rule", "/Text", *event);
	SetPicture(group, "Image_BG", "ui_event", event->ImageResource);
	SetText(group, "Image_Content/Text_Date",
	        LocalizationText("UI_Menu_Event_LimitedTime_PointAcc_Duration", WithDashes(event->StartDate),
	                         WithDashes(event->EndDate)));
	SetText(group, "Image_Content/Text_Name", LocalizationText(event->Name));
	SetText(group, "Image_Content/Text_Description", LocalizationText(event->Description));
	SetText(group, "Image_Point/Text", Format(EventPoints(*event), "n0"));
}

void EventBoard::Event_DetailClick()
{
	PlaySound();
	const std::string type = Lobby().CurrentLimitEvent ? Lobby().CurrentLimitEvent->EventType : "";
	// The tap still sounds, but a type outside kEventTypes opens no window.
	if(!std::ranges::count(kEventTypes, type))
		return;
	Lobby().OpenPopup(type, Lobby().Find("Popup_" + type));
	if(type == "PointAcc")
		Event_PointAccRefresh();
	else if(type == "PointStore")
		Event_PointStoreRefresh();
}

// Each reward stands where the bar reaches its threshold, and the view opens at the player's points.
void EventBoard::Event_PointAccRefresh()
{
	// Callers must make sure that an event is current. Event_DetailClick does so by checking its
	// type first.
	const EventStatus_Basic &event = *Lobby().CurrentLimitEvent;
	const Obj content = ShowDetailTitle(event)->Find("Group_Content"), view = content->Find("Image_BG/Scroll View");
	const Obj bar = view->Find("Content/Image_FG");
	const std::string points = Format(EventPoints(event), "n0");
	// Counts the filled types and then takes them as the first places, so empty entries may stand
	// only at the end of the list.
	const int total = int(std::ranges::count_if(event.RewardType, [](const std::string &type) { return !type.empty(); }));
	// The last threshold is the full length of the bar. The floor of 1 keeps the divisions below
	// from dividing by zero.
	const float last = float(std::max(Nearest(event.RewardPoint, total - 1), 1));
	for(int place = 0; place < kRows; place++) {
		const Obj row = view->Find("Content/" + Numbered(place));
		row->SetActive(place < total);
		// Surplus rows are hidden before this, and skipped so that the event's lists are not read
		// past their last reward.
		if(place >= total)
			continue;
		const int threshold = event.RewardPoint.at(size_t(place));
		SetText(row, "Text_Value", Format(threshold, "n0") + " (" + Format(place + 1) + "/" + Format(total) + ")");
		// With a last threshold of 2000, a reward at 500 stands 500 / 2000 * 3872 = 968 to the
		// right of the bar's own position.
		row->SetLocalPosition({bar->GetLocalPosition().x + float(threshold) / last * kBarLength, row->GetLocalPosition().y, 0});
		ShowThreshold(row, event, place);
	}
	// Clamped, so 3000 points against a last threshold of 2000 give a full bar, and the marker and
	// the scroll position stop at its end.
	const float fill = Clamp01(float(EventPoints(event)) / last);
	SetFill(bar, "", fill);
	bar->Find("Image_Current")->SetLocalPosition({fill * kBarLength, kMarkerHeight, 0});
	SetText(bar, "Image_Current/Text", points);
	SetText(content, "Image_BG/Image_Point/Text", points);
	view->Get<ScrollRect>()->SetNormalisedPosition({fill, 1});
	ShowRules(content, "Text_Rule", "", event);
}

void EventBoard::Event_PointStoreRefresh()
{
	const EventStatus_Basic &event = *Lobby().CurrentLimitEvent;
	const Obj window = ShowDetailTitle(event), content = window->Find("Group_Content");
	SetPicture(content, "Image_BG", "ui_event", event.ImageResource);
	SetText(content, "Image_Point/Text", Format(EventPoints(event), "n0"));
	// The page beneath the popup shows the same points, and a purchase lowers them while it is
	// open, so both are written here.
	SetText(Events(), "Group_LimitEvent/Group_PointStore/Image_Point/Text", Format(EventPoints(event), "n0"));
	for(int place = 0; place < kRows; place++) {
		const Obj row = content->Find("Scroll View/Content/" + Numbered(place));
		// Each row is judged by itself, so unlike on the bar, an empty type may stand between two
		// offers.
		row->SetActive(place < std::ssize(event.RewardType) && !event.RewardType[size_t(place)].empty());
		// ShowOffer hands back the visible group, so the tap lands on the face the player sees.
		// The place is captured by value because the loop variable is gone by then.
		if(row->IsActiveSelf())
			OnTap(ShowOffer(row, event, place), "Image_Active", [this, place] { Event_PointStorePurchase(place); });
	}
	ShowRules(window, "Text_Rule", "", event);
}

// BuyForPoints decides; on a refusal nothing is sent, played or redrawn. The write names the event
// and the slot, with the same time that the rule was given.
void EventBoard::Event_PointStorePurchase(int Num)
{
	const Ref<EventStatus_Basic> event = Lobby().CurrentLimitEvent;
	const DateTime now = WriteTime();
	if(!event || !BuyForPoints(*event, Num, now))
		return;
	QueueWrite(kPointPurchaseWrite, {{"TargetIndex", event->Index}, {"TargetSlot", Num}, {"Time", now}});
	const Obj popup = Lobby().Find("Popup_PointStore");
	PlaySound("Button_Purchase");
	popup->Find<GainEffect>("Image_Popup/Group_Content/Scroll View/Content/" + Numbered(Num) + "/FX_UI_StorePurchase_Daily")
	        ->Play();
	Toast("UI_Menu_Event_Retention_00_Notice");
	ShowMailDot();
	Show(popup, "Image_Cover");
	StartRoutine(Lobby().UIObjEndPresentation(popup->Find("Image_Cover"), kPurchasePause));
	// Comes after the purchase is recorded, so that the points, the times bought and the faces of
	// all offers are brought up to date together.
	Event_PointStoreRefresh();
}
