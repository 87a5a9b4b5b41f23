// When the store's daily goods change, and the red dots that tell of them and of free parts.

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "engine/ui/text.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/window_clock.h"

namespace {

constexpr double kGoodsMinutes = 1430; // ten minutes before the day's limits turn

void ShowStoreTimes()
{
	Obj daily = FacilityScreen::FindPart("Store", "Group_Daily");
	if(!daily || !daily->IsActive())
		return;
	DateTime next = Manager_Playfab::Instance()->LimitData.DailyLimit.LastCheckTime.AddMinutes(kGoodsMinutes);
	daily->Find<Text>("Text_Timer")->SetText(DayClock(next.SecondsSince(World::Get().Clock.UtcNow())));

	const double wait = Player().PlayerData.StorePartAdsTime.SecondsSince(World::Get().Clock.UtcNow());
	const Obj ad = daily->Find("Group_PartAds");
	ShowFaces(ad, wait <= 0);
	Show(ad, "Image_RedDot", wait <= 0);
	SetText(ad, "Image_Inactive/Text", PlainClock(wait));
}

void ShowStoreDots()
{
	const Manager_Playfab &player = *Manager_Playfab::Instance();
	bool isNew = !player.LimitData.DailyLimit.LimitList.Contains("DailyProduct"); // not looked at today
	bool isPartReady = player.PlayerData.StorePartAdsTime <= World::Get().Clock.UtcNow();
	Manager_UI::Instance()->RT_Lobby->Find("Group_Right/Store/Image_RedDot")->SetActive(isNew || isPartReady);
	if(Obj tab = FacilityScreen::FindPart("Store", "Group_Type/Daily/Image_RedDot"))
		tab->SetActive(isNew);
}

const WindowClock storeTimes("Lobby_Store", &ShowStoreTimes);
const LobbyDots storeDots(&ShowStoreDots);

} // namespace
