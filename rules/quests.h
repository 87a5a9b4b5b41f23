#pragma once
// The boards "Daily" and "Weekly" have quests, which earn anchors, and chests, which anchors open. On the board "Ads"
// a quest is done by watching one. Each can be claimed once in its period. Works on the records in force.

#include <optional>

#include "rules/writes.h"

constexpr WriteKind kQuestWrite{"Quest", "QuestConfirm"}; // "Type", "TargetIndex"

Records<QuestStatus> QuestsOf(std::string_view board);
Records<QuestStatus> ChestsOf(std::string_view board);
int &AnchorsOf(std::string_view board);

// How far its counter has risen in this period; for a chest, its board's anchors.
int QuestProgress(const QuestStatus &quest);
bool IsQuestClaimed(const QuestStatus &quest);
bool CanClaimQuest(const QuestStatus &quest);

// Its rewards but the anchors.
struct QuestGoods {
	std::vector<std::string> Indexes;
	std::vector<int> Counts;
};
QuestGoods GoodsOf(const QuestStatus &quest);

// Answers with the goods that arrived, or with nothing for a quest that can't be claimed. Stone, wood and supplies are
// lost while their store is above its cap.
std::optional<QuestGoods> ClaimQuest(const QuestStatus &quest, DateTime utcNow);
// After its ad; no cap holds these rewards back.
bool ClaimAdQuest(const QuestStatus &quest, DateTime utcNow);
