#pragma once
// What the naval command sells: emblems and frames for the player's picture, and the perks of the war effort.
// Works on the records in force. What is not allowed or too dear answers false and changes nothing.

#include "core/records/catalogue.h"
#include "rules/price.h"
#include "rules/writes.h"

constexpr WriteKind kIconPurchaseWrite{"NavalCommand", "IconPurchase"}; // "EmblemIndex"
constexpr WriteKind kIconChangeWrite{"NavalCommand", "IconChange"};     // "EmblemString"
constexpr WriteKind kWarEffortWrite{"NavalCommand", "WarEffort"};       // "TargetIndex", "TargetTier", "StartTime"

// --- The player's picture, stored as "frame/emblem"
struct PlayerIcon {
	std::string Frame, Emblem;

	explicit PlayerIcon(const std::string &stored);
	std::string Stored() const { return Frame + "/" + Emblem; }
};
bool IsEmblem(std::string_view index); // else a frame
bool OwnsIcon(const std::string &index);
bool PlayerIconConditionCheck(const PlayerEmblemStatus &row); // one with a price has no condition
Price IconPrice(const PlayerEmblemStatus &row);
bool BuyIcon(const std::string &index, DateTime utcNow);
bool WearIcon(const PlayerIcon &icon);

// --- Perks
constexpr int kPerkTiers = 10;
constexpr const char *kPerkGroups[] = {"Policy", "Strategy", "Technology"};

Ref<WarEffortStatus> PerkAt(int group, int tier); // none where the tree has a gap
int StarsForTier(int tier);
bool IsResearched(const std::string &index);
ResourcePrice NextPerkPrice(int tier); // books for a tier's first, diamonds for the others
bool ResearchPerk(const std::string &index, DateTime utcNow);
float NavalCommand_WarEffortCalculate(const std::string &Index, float OriginValue);
