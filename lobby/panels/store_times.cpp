// When the store's daily goods change.

#include "backend/manager_playfab.h"
#include "engine/ui/text.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/window_clock.h"

namespace {

constexpr double kGoodsMinutes = 1430; // ten minutes before the day's limits turn

void ShowStoreTimes()
{
	Obj daily = FacilityScreen::FindPart("Store", "Group_Daily");
	if(!daily || !daily->IsActive())
		return;
	DateTime next = Manager_Playfab::Instance()->LimitData.DailyLimit.LastCheckTime.AddMinutes(kGoodsMinutes);
	daily->Find("Text_Timer")->Get<Text>()->SetText(DayClock(next.SecondsSince(World::Get().Clock.UtcNow())));
}

const WindowClock storeTimes("Lobby_Store", &ShowStoreTimes);

} // namespace
