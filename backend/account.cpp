// Services of the account that many screens share.

#include "backend/manager_playfab.h"
#include "backend/queued_function.h"
#include "core/records/goods.h"
#include "engine/data/format.h"
#include "lobby/frame/manager_ui.h"
#include "rules/account.h"
#include "rules/account_level.h"
#include "rules/common_writes.h"
#include "rules/resources.h"
#include "services/storage_permission.h"

// Queues no write of its own: the back end works the level out from what brought the experience.
bool Manager_Playfab::AccountLevelUp(int Exp)
{
	// The level has to be read before the experience goes in: ShowAccountExperience recognises a
	// level-up only by comparing this value with PlayerData.Level afterwards.
	const int before = PlayerData.Level;
	AddAccountExperience(Exp);
	return ShowAccountExperience(before);
}

// Returns true only when the level rose, but redraws the lobby either way. Several levels gained
// at once make a single popup and a single analytics event: from 4 to 6 the popup names twice
// kDiamondsPerLevel.
bool Manager_Playfab::ShowAccountExperience(int levelBefore)
{
	if(Handle<Manager_UI> lobby = Manager_UI::Instance()) {
		lobby->PlayerRefresh();
		lobby->ResourceRefresh();
	}
	if(PlayerData.Level <= levelBefore)
		return false;
	ShowLevelUp(levelBefore, (PlayerData.Level - levelBefore) * kDiamondsPerLevel);
	Firebase_PlayerLevelUp(PlayerData.Level);
	return true;
}

std::string Manager_Playfab::NumberChange(int Count)
{
	constexpr int kMillion = 1000000;
	// Rounds up to whole thousands: 1000001 becomes 1001 and a "K", while 999999 is still written
	// out. The sum is made in 64 bits because adding 999 could overflow an int near its limit.
	return Count < kMillion ? Format(Count, "n0") : Format((int64_t(Count) + 999) / 1000, "n0") + "K";
}

bool Manager_Playfab::TimerGroupCaculate(std::string_view TimerName) const
{
	return IsTimerGroupRunning(TimerName, World::Get().Clock.UtcNow());
}

// From the end of the load to the sign-out.
Routine Manager_Playfab::ResourceRechargeCalculator()
{
	for(;; co_await NextFrame())
		if(!isGamePause && !IsDayTurning(FunctionStack) &&
		   World::Get().Clock.UtcNow() >= BuildingData.NavalCommandData.ResourceChargeTime.AddHours(1))
			DeliverSupplies();
}

void Manager_Playfab::DeliverSupplies()
{
	const DateTime now = WriteTime();
	const SupplyDelivery delivery = DueSupplies(now);
	// The lobby books each amount through its own ResourceChange; elsewhere the stack is raised
	// and the event reported right here.
	for(int amount : delivery.Amounts)
		if(Manager_UI::Instance())
			Manager_UI::Instance()->ResourceChange(kSupplies, amount, true, false);
		else {
			ResourceStack(kSupplies).Count += amount;
			Firebase_GetResource("Recharge", kSupplies, amount);
		}
	DateTime &charged = BuildingData.NavalCommandData.ResourceChargeTime;
	// Moves on by the hours delivered, not to the present, so a begun hour still counts. With 2
	// hours delivered at 12:40 on a clock from 10:00, it now stands at 12:00.
	charged = charged.AddHours(delivery.Hours);
	QueueWrite(kSupplyWrite, {{"Count", delivery.Hours}, {"EndTime", now}});
}

// Turns the limits on the device alone, without the back end.
void Manager_Playfab::LimitChange()
{
	const DateTime now = World::Get().Clock.UtcNow();
	auto turn = [now](LimitForm &limit, int days) {
		// Whole days, cut down to whole periods. Ten days on the weekly limit give 10 / 7 * 7 = 7,
		// so LastCheckTime moves one week and the other three days count towards the next. Less
		// than one period, or a clock that stands before the last check, changes nothing.
		int passed = int(now.SecondsSince(limit.LastCheckTime) / 86400) / days * days;
		if(passed <= 0)
			return;
		Log(std::to_string(passed));
		limit.LimitList.Clear();
		limit.LastCheckTime = limit.LastCheckTime.AddDays(passed);
	};
	turn(LimitData.DailyLimit, 1);
	turn(LimitData.WeeklyLimit, 7);
	const DateTime month = LimitData.MonthlyLimit.LastCheckTime;
	Log("LimitMonth : " + std::to_string(month.Month()) + " / CurrentMonth : " + std::to_string(now.Month()));
	if(int months = (now.Year() - month.Year()) * 12 + now.Month() - month.Month())
		Log(std::to_string(months));
}

// For buttons: "SettingPermission" opens the phone's settings, "TestCheck" asks for what is missing.
void Manager_Playfab::PermissionControlExample(std::string ButtonType)
{
	// In any state other than Refused or MayAsk, "TestCheck" does nothing.
	const StoragePermission storage = GetStoragePermission();
	if(ButtonType == "SettingPermission" || (ButtonType == "TestCheck" && storage == StoragePermission::Refused))
		OpenAppSettings();
	else if(ButtonType == "TestCheck" && storage == StoragePermission::MayAsk)
		AskForStorage();
}
