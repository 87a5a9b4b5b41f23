// The events that screens report, each with its own name and parameters. On the development
// title nothing is reported.

#include "backend/manager_playfab.h"
#include "services/analytics.h"

namespace {

constexpr const char *kDevelopmentTitle = "kelvarin-dev";
// The analytics service's own names.
constexpr const char *kTutorialBegin = "tutorial_begin", *kTutorialComplete = "tutorial_complete", *kLevelEnd = "level_end",
                     *kLevelUp = "level_up", *kEarnCurrency = "earn_currency", *kSpendCurrency = "spend_currency";

} // namespace

void Manager_Playfab::Report(const std::string &event, std::initializer_list<AnalyticsParameter> parameters) const
{
	if(!ServerLock(kDevelopmentTitle))
		LogAnalytics(event, parameters);
}

void Manager_Playfab::Firebase_SetUserId(const std::string &Uid)
{
	if(!ServerLock(kDevelopmentTitle))
		SetAnalyticsUser(Uid);
}
void Manager_Playfab::Firebase_CustomEvent(const std::string &Type, const std::string &) { Report(Type); }
void Manager_Playfab::Firebase_TutorialEvent(const std::string &Type, bool isStart)
{
	Report(isStart ? kTutorialBegin : kTutorialComplete, {{"level_name", Type}});
}
void Manager_Playfab::Firebase_BattleResult(const std::string &Index, bool isWin)
{
	Report(kLevelEnd, {{"level_name", Index}, {"success", isWin ? "True" : "False"}});
}
void Manager_Playfab::Firebase_GetBattleStar(int Value) { Report(kLevelUp, {{"level", Value}, {"character", "BattleStar"}}); }
void Manager_Playfab::Firebase_PlayerLevelUp(int Level) { Report(kLevelUp, {{"level", Level}, {"character", "Account"}}); }
void Manager_Playfab::Firebase_BuildingLevelUp(const std::string &Type, int Level)
{
	Report(kLevelUp, {{"level", Level}, {"character", Type}});
}
void Manager_Playfab::Firebase_GetShip(const std::string &GetType, int Grade)
{
	Report("GetHighGradeShip", {{"GetType", GetType}, {"Grade", Grade}});
}
void Manager_Playfab::Firebase_GetResource(const std::string &Content, const std::string &ResourceIndex, int Value)
{
	Report(kEarnCurrency, {{"item_name", Content}, {"currency_name", ResourceIndex}, {"value", Value}});
}
void Manager_Playfab::Firebase_ConsumeResource(const std::string &Content, const std::string &ResourceIndex, int Value)
{
	Report(kSpendCurrency, {{"item_name", Content}, {"currency_name", ResourceIndex}, {"value", Value}});
}
void Manager_Playfab::Firebase_ResourceProductPurchaseEvent(const StorePackageStatus &storePackageStatus)
{
	Report("ResourceItemPurchase", {{"item_id", storePackageStatus.Index}, {"price", storePackageStatus.DiamondPrice}});
}
void Manager_Playfab::Firebase_DailyProductPurchaseEvent(const DailyItemData &dailyItemData)
{
	Report("DailyItemPurchase", {{"item_id", dailyItemData.Index}, {"price", dailyItemData.Price}});
}
