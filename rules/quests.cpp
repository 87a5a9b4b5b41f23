/*
 * Lists quests and chests, measures their progress and pays their rewards. One table holds both
 * kinds: a row whose condition names an anchor is a chest. Progress comes from the player's
 * counters or the board's anchors, and CanClaimQuest compares it with the row's value. Reward then
 * writes the mark, adds the anchors and hands out the goods. Ad quests skip the progress check but
 * share the mark and the payout.
 */
#include "rules/quests.h"

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/resources.h"

namespace {

bool IsAnchor(const std::string &name) { return name.find("Anchor") != name.npos; }

Records<QuestStatus> RowsOf(std::string_view board, bool chests)
{
	Records<QuestStatus> rows;
	for(const Ref<QuestStatus> &row : Tables().QuestStatusList)
		if(row->Type == board && IsAnchor(row->Condition) == chests)
			rows.push_back(row);
	return rows;
}

OrderedMap<int> &MarksOf(const QuestStatus &quest)
{
	// Boards other than "Weekly", "Ads" among them, keep their marks in the daily list.
	LimitData &limits = Player().LimitData;
	return (quest.Type == "Weekly" ? limits.WeeklyLimit : limits.DailyLimit).LimitList;
}

QuestGoods Reward(const QuestStatus &quest, bool isNoLimit, DateTime utcNow)
{
	// The mark doesn't depend on the goods: it stays even when ChangeResource refuses some of
	// them.
	MarksOf(quest)[quest.Index] = 1;
	for(size_t i = 0; i < std::min(quest.RewardIndex.size(), quest.RewardCount.size()); i++)
		if(IsAnchor(quest.RewardIndex[i]))
			AnchorsOf(quest.Type) += quest.RewardCount[i];
	QuestGoods arrived;
	const QuestGoods goods = GoodsOf(quest);
	for(size_t i = 0; i < goods.Indexes.size(); i++)
		if(ChangeResource(ResourceStack(goods.Indexes[i]), goods.Counts[i], isNoLimit, utcNow)) {
			arrived.Indexes.push_back(goods.Indexes[i]);
			arrived.Counts.push_back(goods.Counts[i]);
		}
	return arrived;
}

} // namespace

Records<QuestStatus> QuestsOf(std::string_view board) { return RowsOf(board, false); }
Records<QuestStatus> ChestsOf(std::string_view board) { return RowsOf(board, true); }

int &AnchorsOf(std::string_view board)
{
	PlayerData &data = Player().PlayerData;
	return board == "Daily" ? data.Quest_DailyPoint : data.Quest_WeeklyPoint;
}

int QuestProgress(const QuestStatus &quest)
{
	if(IsAnchor(quest.Condition))
		return AnchorsOf(quest.Type);
	const Ref<QuestData> &active = FindIndex(Player().QuestDataList, quest.Index);
	// Counters run on across periods, so the value at the quest's start is taken off: 17 now and
	// 12 then is a progress of 5. Without an active entry or a counter it is 0.
	const int *counter = active ? Player().AnalyticsStatus.Find(active->Condition) : nullptr;
	return counter ? *counter - active->StartValue : 0;
}

bool IsQuestClaimed(const QuestStatus &quest) { return MarksOf(quest).Contains(quest.Index); }

bool CanClaimQuest(const QuestStatus &quest)
{
	// Ad quests are kept out here, so that ClaimAdQuest is their one way to a reward.
	return quest.Type != "Ads" && !IsQuestClaimed(quest) && QuestProgress(quest) >= quest.Value;
}

QuestGoods GoodsOf(const QuestStatus &quest)
{
	QuestGoods goods;
	for(size_t i = 0; i < std::min(quest.RewardIndex.size(), quest.RewardCount.size()); i++)
		if(!quest.RewardIndex[i].empty() && !IsAnchor(quest.RewardIndex[i])) {
			goods.Indexes.push_back(quest.RewardIndex[i]);
			goods.Counts.push_back(quest.RewardCount[i]);
		}
	return goods;
}

std::optional<QuestGoods> ClaimQuest(const QuestStatus &quest, DateTime utcNow)
{
	return CanClaimQuest(quest) ? std::optional(Reward(quest, false, utcNow)) : std::nullopt;
}

bool ClaimAdQuest(const QuestStatus &quest, DateTime utcNow)
{
	if(quest.Type != "Ads" || IsQuestClaimed(quest))
		return false;
	Reward(quest, true, utcNow);
	return true;
}
