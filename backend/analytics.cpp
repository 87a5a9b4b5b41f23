// The events that screens report, each with its own name and parameters.

#include "backend/manager_playfab.h"
#include "services/analytics.h"

namespace {

// The analytics service's own names.
constexpr const char *kTutorialBegin = "tutorial_begin", *kTutorialComplete = "tutorial_complete", *kLevelEnd = "level_end",
                     *kLevelUp = "level_up", *kEarnCurrency = "earn_currency", *kSpendCurrency = "spend_currency";

} // namespace

void Manager_Playfab::Firebase_SetUserId(const std::string &Uid) { SetAnalyticsUser(Uid); }
// Only the name is sent; the second argument is dropped.
void Manager_Playfab::Firebase_CustomEvent(const std::string &Type, const std::string &) { LogAnalytics(Type); }
void Manager_Playfab::Firebase_TutorialEvent(const std::string &Type, bool isStart)
{
	// The tutorial's name goes under "level_name", the same parameter that carries the battle in
	// Firebase_BattleResult.
	LogAnalytics(isStart ? kTutorialBegin : kTutorialComplete, {{"level_name", Type}});
}
void Manager_Playfab::Firebase_BattleResult(const std::string &Index, bool isWin)
{
	// The result is sent as the text "True" or "False", not as a number.
	LogAnalytics(kLevelEnd, {{"level_name", Index}, {"success", isWin ? "True" : "False"}});
}
void Manager_Playfab::Firebase_GetBattleStar(int Value)
{
	// Battle stars, the account and buildings share one event; "character" is what tells them
	// apart, so its values must stay distinct.
	LogAnalytics(kLevelUp, {{"level", Value}, {"character", "BattleStar"}});
}
// ShowAccountExperience calls this once with the level reached, even when several were gained.
void Manager_Playfab::Firebase_PlayerLevelUp(int Level) { LogAnalytics(kLevelUp, {{"level", Level}, {"character", "Account"}}); }
void Manager_Playfab::Firebase_BuildingLevelUp(const std::string &Type, int Level)
{
	LogAnalytics(kLevelUp, {{"level", Level}, {"character", Type}});
}
void Manager_Playfab::Firebase_GetShip(const std::string &GetType, int Grade)
{
	// Sends whatever grade it is given; which ships count as high grade is up to the caller.
	LogAnalytics("GetHighGradeShip", {{"GetType", GetType}, {"Grade", Grade}});
}
void Manager_Playfab::Firebase_GetResource(const std::string &Content, const std::string &ResourceIndex, int Value)
{
	// DeliverSupplies reports its supplies here itself only when there is no lobby.
	LogAnalytics(kEarnCurrency, {{"item_name", Content}, {"currency_name", ResourceIndex}, {"value", Value}});
}
void Manager_Playfab::Firebase_ConsumeResource(const std::string &Content, const std::string &ResourceIndex, int Value)
{
	// The value is sent as it comes, with no change of sign.
	LogAnalytics(kSpendCurrency, {{"item_name", Content}, {"currency_name", ResourceIndex}, {"value", Value}});
}
void Manager_Playfab::Firebase_ResourceProductPurchaseEvent(const StorePackageStatus &storePackageStatus)
{
	// The price is the one in diamonds.
	LogAnalytics("ResourceItemPurchase", {{"item_id", storePackageStatus.Index}, {"price", storePackageStatus.DiamondPrice}});
}
void Manager_Playfab::Firebase_DailyProductPurchaseEvent(const DailyItemData &dailyItemData)
{
	// Unlike the currency events, this one does not say in which currency the price is.
	LogAnalytics("DailyItemPurchase", {{"item_id", dailyItemData.Index}, {"price", dailyItemData.Price}});
}
