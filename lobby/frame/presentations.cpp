// Panels that come and go with a fade, and the lock on input while they do.

#include "backend/manager_playfab.h"
#include "engine/ui/canvas.h"
#include "lobby/frame/home_buildings.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/prices.h"

namespace {

// Counts the holds alive at once, so that overlapping fades release the input only when the last
// has ended.
int s_Holds = 0;

} // namespace

InputHold::InputHold()
{
	// Counted even without a lobby, so that the destructor's decrement always has its match.
	s_Holds++;
	if(Manager_UI::Instance())
		Manager_UI::Instance()->ClickBlock(false);
}

InputHold::~InputHold()
{
	// The count must drop first: ClickBlock(true) does nothing while a hold is left, and would
	// otherwise take this one for a living hold.
	s_Holds--;
	if(Manager_UI::Instance())
		Manager_UI::Instance()->ClickBlock(true);
}

void Manager_UI::ClickBlock(bool isClick)
{
	// Only releasing is refused here; locking goes through at any time.
	if(isClick && s_Holds > 0)
		return;
	for(const Handle<TouchReceiver> &receiver : graphicRaycasters)
		if(receiver)
			receiver->SetEnabled(isClick);
}

bool Manager_UI::IsInputLocked() const
{
	Handle<TouchReceiver> receiver = Get<TouchReceiver>();
	return receiver && !receiver->IsEnabled();
}

bool AreWindowsMoving()
{
	const Manager_UI &lobby = *Manager_UI::Instance();
	return lobby.BackButtonRoutine.IsRunning() || lobby.IsInputLocked();
}

void Manager_UI::BackGroundUseStart()
{
	if(IgnoreBackGround)
		IgnoreBackGround = false;
	else
		BGObj->SetActive(true);
}

void Manager_UI::BackGroundUseEnd() { BGObj->SetActive(false); }

Routine Manager_UI::UIObjStartPresentation(Obj Target, float Timer)
{
	// Lives in the routine's frame, so input stays locked until the fade is over. Inside
	// Presentation_End_Start the count goes from 1 to 2 and back to 1, and nothing is released in
	// between.
	const InputHold hold;
	Target->SetActive(true);
	if(Handle<CanvasGroup> group = Target->Get<CanvasGroup>())
		TweenAlpha(group, 0, 1, Timer);
	co_await Seconds(Timer);
}

Routine Manager_UI::UIObjEndPresentation(Obj Target, float Timer)
{
	const InputHold hold;
	if(Handle<CanvasGroup> group = Target->Get<CanvasGroup>())
		TweenAlpha(group, 1, 0, Timer);
	co_await Seconds(Timer);
	// The panel may have been destroyed during the wait.
	if(Target)
		Target->SetActive(false);
}

Routine Manager_UI::Lobby_StartPresentation()
{
	const InputHold hold;
	RT_Lobby->SetActive(true);
	TweenAlpha(RT_Lobby->Get<CanvasGroup>(), 0, 1, kFade);
	ShowSupplyRate(*RT_Lobby);
	RedDotSetting();
	co_await Seconds(kFade);
	ResourceSetting(kHomeCounters);
}

Routine Manager_UI::Lobby_EndPresentation()
{
	const InputHold hold;
	TweenAlpha(RT_Lobby->Get<CanvasGroup>(), 1, 0, kFade);
	co_await Seconds(kFade);
	RT_Lobby->SetActive(false);
}

Routine Manager_UI::Presentation_End_Start(Routine end, Routine start)
{
	// Spans both routines and the wait between them, which leaves no frame in which a touch gets
	// through.
	const InputHold hold;
	co_await std::move(end);
	co_await While([] { return Manager_Playfab::Instance() && Manager_Playfab::Instance()->ServerRunCheck(); });
	co_await std::move(start);
	co_await EndOfFrame();
}
