/*
 * Handles the player's icons and the tree of perks, both of which are bought with resources and
 * then kept as indexes in the player's records. The tree is read by group and tier through PerkAt,
 * on which the search for a perk's tier and the price of the next one rest. Both purchases make
 * every other check before they pay, so a refusal costs nothing. NavalCommand_WarEffortCalculate
 * then applies a researched perk to a value.
 */
#include "rules/naval_command.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "specs/ship_list.h"

namespace {

constexpr int kStarsPerTier = 15, kGroups = int(std::size(kPerkGroups));

const WarEffort &Tree() { return Tables().BuildingStatus.NavalCommandStatus.WarEffort; }

// -1 for a perk that is not in the tree.
int TierOf(const std::string &index)
{
	for(int tier = 0; tier < kPerkTiers; tier++)
		for(int group = 0; group < kGroups; group++)
			if(const Ref<WarEffortStatus> perk = PerkAt(group, tier); perk && perk->Index == index)
				return tier;
	return -1;
}

} // namespace

PlayerIcon::PlayerIcon(const std::string &stored)
{
	// The stored form is the frame, a slash and the emblem. Without a slash the whole string is
	// the frame.
	const size_t slash = stored.find('/');
	Frame = stored.substr(0, slash);
	if(slash != std::string::npos)
		Emblem = stored.substr(slash + 1);
}

bool IsEmblem(std::string_view index) { return index.find("Emblem") != std::string_view::npos; }

bool OwnsIcon(const std::string &index) { return std::ranges::count(Player().PlayerData.EmblemList, index) > 0; }

bool PlayerIconConditionCheck(const PlayerEmblemStatus &row)
{
	// Find gives a null pointer for an unknown counter, which counts as not reached. An icon with
	// a price needs no counter at all.
	const int *counter = Player().AnalyticsStatus.Find(row.UnlockConditionIndex);
	return !row.ResourceIndex.empty() || (counter && *counter >= row.UnlockConditionValue);
}

Price IconPrice(const PlayerEmblemStatus &row)
{
	return row.ResourceIndex.empty() ? Price{} : Price{{row.ResourceIndex, row.ResourcePrice}};
}

bool BuyIcon(const std::string &index, DateTime utcNow)
{
	const Ref<PlayerEmblemStatus> &row = FindIndex(Tables().PlayerEmblemStatusList, index);
	if(!row || OwnsIcon(index) || !PlayerIconConditionCheck(*row) || !Pay(IconPrice(*row), utcNow))
		return false;
	Player().PlayerData.EmblemList.push_back(index);
	return true;
}

bool WearIcon(const PlayerIcon &icon)
{
	// Checks the kind as well as the ownership, so a frame and an emblem in each other's place are
	// refused.
	if(!OwnsIcon(icon.Frame) || IsEmblem(icon.Frame) || !OwnsIcon(icon.Emblem) || !IsEmblem(icon.Emblem))
		return false;
	Player().m_PlayerIcon = icon.Stored();
	return true;
}

Ref<WarEffortStatus> PerkAt(int group, int tier)
{
	// Any group other than 0 and 1 reads the Technology list. A tier past the end of its list
	// gives an empty Ref.
	const std::vector<std::string> &perks = group == 0 ? Tree().Policy : group == 1 ? Tree().Strategy : Tree().Technology;
	const size_t place = size_t(tier) + 1; // the lists begin with an unused entry
	return place < perks.size() ? FindIndex(Tables().WarEffortStatusList, perks[place]) : nullptr;
}

// Tiers count from 0: the first needs 15 stars, the third 45.
int StarsForTier(int tier) { return kStarsPerTier * (tier + 1); }

bool IsResearched(const std::string &index)
{
	return std::ranges::count(Player().BuildingData.NavalCommandData.WarEffortList, index) > 0;
}

ResourcePrice NextPerkPrice(int tier)
{
	// The price depends on how many perks of the same tier are researched, whichever they are: the
	// first costs books, the later ones diamonds.
	int researched = 0;
	for(int group = 0; group < kGroups; group++)
		if(const Ref<WarEffortStatus> perk = PerkAt(group, tier))
			researched += IsResearched(perk->Index);
	if(researched == 0)
		return {kBooks, Nearest(Tree().Price, tier)};
	return {kDiamonds, Nearest(researched == 1 ? Tree().SecondPrice : Tree().ThirdPrice, tier)};
}

bool ResearchPerk(const std::string &index, DateTime utcNow)
{
	NavalCommandData &command = Player().BuildingData.NavalCommandData;
	const int tier = TierOf(index);
	// The stars are a threshold and are not spent. Pay stands last, as it is the only condition
	// that changes anything.
	if(tier < 0 || command.BattleStar < StarsForTier(tier) || IsResearched(index) || !Pay({NextPerkPrice(tier)}, utcNow))
		return false;
	command.WarEffortList.push_back(index);
	CalculateShips(); // many perks strengthen them
	return true;
}

float NavalCommand_WarEffortCalculate(const std::string &Index, float OriginValue)
{
	const Ref<WarEffortStatus> &perk = FindIndex(Tables().WarEffortStatusList, Index);
	if(!perk || !IsResearched(Index))
		return OriginValue;
	if(perk->Calculate == "Int_Plus" || perk->Calculate == "Float_Plus")
		return perk->Value + OriginValue;
	if(perk->Calculate == "Int_Minus" || perk->Calculate == "Float_Minus")
		return OriginValue - perk->Value;
	// The value is a percentage to add: 10 on an original 200 gives 10 * 200 * 0.01 + 200 = 220.
	return perk->Calculate == "Per_Multiply" ? perk->Value * OriginValue * 0.01f + OriginValue : 0;
}
