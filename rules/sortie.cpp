#include "rules/sortie.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/player_records.h"
#include "engine/data/format.h"
#include "rules/price.h"
#include "rules/resources.h"

std::string CampaignStage::Key() const { return Format(Chapter, "00") + "_" + Format(Stage, "00"); }
std::string CampaignStage::Name() const { return Format(Chapter + 1) + "-" + Format(Stage + 1); }
std::string CampaignStage::Index() const { return "Battlefront_" + Format(Chapter + 1) + "_" + Format(Stage + 1); }
int CampaignStage::Stars() const { return Player().BattleData.BattleStar.Get(Key()); }
bool CampaignStage::IsCleared() const { return Player().AnalyticsStatus.Get("BattleFront(" + Name() + ")") > 0; }

CampaignStage ReachedStage()
{
	CampaignStage reached;
	if(std::sscanf(Player().BattleData.CurrentStage.c_str(), "%4d_%4d", &reached.Chapter, &reached.Stage) != 2)
		return {};
	return std::max(reached, {});
}

CampaignStage LastOpenStage() { return std::min(ReachedStage(), kLastStage); }

std::string FirstRewardKey(CampaignStage stage, int slot)
{
	return Format(stage.Chapter, "00") + Format(stage.Stage, "00") + Format(slot, "00");
}

bool IsFirstRewardTaken(std::string_view key) { return std::ranges::count(Player().BattleData.GetFirstReward, key) > 0; }

std::optional<FirstReward> TakeFirstReward(std::string_view key, DateTime utcNow)
{
	if(key.size() != 6 || key.find_first_not_of("0123456789") != key.npos || IsFirstRewardTaken(key))
		return {};
	auto number = [&](size_t place) { return (key[place] - '0') * 10 + (key[place + 1] - '0'); };
	const int slot = number(4);
	if(slot >= std::min(CampaignStage{number(0), number(2)}.Stars(), CampaignStage::kStars))
		return {};
	const FirstReward reward = kFirstRewards[slot];
	Player().BattleData.GetFirstReward.emplace_back(key);
	ChangeResource(ResourceStack(reward.Index), reward.Count, false, utcNow);
	return reward;
}

bool SpendSupplies(int count, SupplyUse use, DateTime utcNow)
{
	if(count < 0 || ResourceCount(kSupplies) < count)
		return false;
	MaterialData &supplies = ResourceStack(kSupplies);
	if(use == SupplyUse::Departure)
		ChangeResource(supplies, -count, false, utcNow);
	else
		supplies.Count -= count;
	return true;
}

bool UnlockBermuda(int level, DateTime utcNow)
{
	const Records<O_BattleDaily> &depths = Tables().BattleBermudaList;
	if(level != Player().PlayerData.BermudaLevel + 1 || size_t(level) >= depths.size())
		return false;
	if(!Pay({{kDiamonds, depths[size_t(level)]->UnlockDiamond}}, utcNow))
		return false;
	Player().PlayerData.BermudaLevel = level;
	return true;
}
