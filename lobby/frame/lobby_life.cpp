// The frame's life: made with the lobby scene, laid out after every load into it, and what it
// looks after in every frame.

#include "backend/manager_playfab.h"
#include "backend/queued_function.h"
#include "core/texts/text_components.h"
#include "engine/draw/environment.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/listeners.h"
#include "lobby/frame/home_buildings.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"

COMPONENT(Manager_UI, graphicRaycasters, RT_Lobby, RT_Mail, RT_Event, BGObj, NavalBase, ShipContainer, isTutorial)
HANDLERS(Manager_UI, BackButton, HomeButton, LobbyButtonClick, GameExit, AdsStart, LinkButton, Navigation, DiamondGo, Skip)

namespace {

constexpr double kDay = 86400;
constexpr float kDetailInLobby = 6;

// What the player claimed or bought meanwhile would be yesterday's, and be refused.
Routine AwaitNewDay()
{
	const InputHold hold;
	co_await While([] {
		const Handle<Manager_Playfab> &back = Manager_Playfab::Instance();
		return back && IsDayTurning(back->FunctionStack);
	});
}

} // namespace

void Manager_UI::OnCreated()
{
	if(!Register(Lives::WithScene))
		return;
	if(NavalBase)
		FitHarbour(*NavalBase);
	Orvendale::FontChange(&GetObject());
	GetDrawQuality().detailBias = kDetailInLobby;
	isMainSceneLoaded = true;
}

void Manager_UI::OnStep()
{
	if(World::Get().ActiveScene().GetName() != "MainScene")
		return;
	if(input::KeyDown(Key::Escape))
		BackButton();
	Handle<Manager_Playfab> back = Manager_Playfab::Instance();
	if(!back || !back->m_LoginSequenceComplete)
		return;
	if(CurrentWindow == "Lobby") {
		DailyLimitCheck();
		LobbyDots::RefreshTimed();
	}
	WindowClock::RefreshAll(CurrentWindow);
}

// Once a day the back end is asked to turn the player's limits. The local time moves on by a
// whole day at once, so that the question is put only once.
void Manager_UI::DailyLimitCheck()
{
	Manager_Playfab &back = *Manager_Playfab::Instance();
	DateTime &lastCheck = back.LimitData.DailyLimit.LastCheckTime;
	if(isLimitCheck || World::Get().Clock.UtcNow().SecondsSince(lastCheck) < kDay)
		return;
	lastCheck = lastCheck.AddSeconds(kDay);
	isLimitCheck = true;
	back.SetCloudScript("LimitCheck");
	StartRoutine(AwaitNewDay());
}

void Manager_UI::LobbySetting()
{
	Manager_Playfab &back = *Manager_Playfab::Instance();
	if(!back.m_LoginSequenceComplete)
		return;
	ResourceRefresh();
	GetObject().SetActive(true);
	CurrentWindow = "Lobby";
	TopBarSetting();
	LobbyUIOBjSetting();
	if(!Find("Top")->IsActiveSelf())
		TopBarEnable(true);
	// What waits to be sent goes now, without making the player wait for it.
	back.isImmediatePresentation = false;
	back.ImmediateSendData = true;
	if(!RT_Lobby->IsActiveSelf())
		StartRoutine(Lobby_StartPresentation());
	LobbyTask::StartAll(*this);
}
