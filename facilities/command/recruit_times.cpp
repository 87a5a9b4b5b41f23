// The academy's clocks: the next recruit, and the ad that brings one sooner.

#include "backend/manager_ad.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "core/texts/texts.h"
#include "facilities/command/manager_academy.h"
#include "lobby/frame/known_elements.h"
#include "lobby/frame/lobby_task.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"
#include "rules/countdowns.h"

namespace {

// The ad's button is only ever switched on here; the screen switches it off when it is used.
void ShowRecruit(Manager_Academy &screen, KnownElements &at)
{
	const DateTime now = World::Get().Clock.UtcNow();
	const double left = RecruitSecondsLeft(now), untilAd = Player().BuildingData.AcademyData.RecruitAdsTime.SecondsSince(now);
	SetText(at("Group_Recruit/Group_Time/Text_Time"), "", DayClock(left) + " " + LocalizationText("Text_Left"));
	SetText(at("Group_Recruit/Group_Empty/Group_Ads/Image_Inactive/Text"), "", LongClock(untilAd));
	if(left <= 0) {
		if(at("Group_Recruit/Group_Empty/Image_Inactive")->IsActiveSelf())
			screen.Academy_RecruitRefresh(); // the next recruit has come beneath the player's eyes
		return;
	}
	if(untilAd > 0 || !Manager_Ad::Instance() || !Manager_Ad::Instance()->isAdsReady("Recruit"))
		return;
	at("Group_Recruit/Group_Empty/Group_Ads/Image_Active")->SetActive(true);
	at("Group_Recruit/Group_Empty/Group_Ads/Image_Inactive")->SetActive(false);
}

Routine AcademyCalculator(Handle<Manager_Academy> screen)
{
	if(!screen)
		co_return;
	for(KnownElements at(screen->RT_Academy);; co_await NextFrame())
		if(LobbyTask::MayDraw("Lobby_Academy"))
			ShowRecruit(*screen, at);
}

const LobbyTask recruits(20, [](Manager_UI &frame) { return AcademyCalculator(frame.Get<Manager_Academy>()); });

} // namespace
