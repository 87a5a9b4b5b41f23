/*
 * Works out what a material can be traded for or what opening it costs, from the tables and the
 * player's stock. The Of functions only describe a Trade and its limit; MakeTrade then pays and
 * credits it. A Trade left empty has a limit of 0, so MakeTrade refuses it.
 */
#include "rules/materials.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"

namespace {

constexpr ResourcePrice kStoneLot{kStone, 100}, kWoodLot{kWood, 125}; // are worth the same
constexpr std::string_view kDrawings[] = {kPartDrawings, kShipDrawings, kMasterDrawings};

int RoomFor(std::string_view index) { return std::max(StorageCap(index) - ResourceCount(index), 0); }

} // namespace

Trade Trade::Times(int count) const
{
	Trade all = *this;
	for(Price *goods : {&all.Spends, &all.Gains})
		for(ResourcePrice &part : *goods)
			part.Count *= count;
	return all;
}

Trade UpgradeOf(const MaterialStatus &material)
{
	// Also keeps a count of 0 from becoming a divisor below.
	if(material.ComposeIndex.empty() || material.ComposeCount < 1)
		return {};
	const PartTable &fees = Tables().PartTable;
	return {{{kGold, material.Index == kPlateGrades[0] ? fees.CtoBPrice : fees.BtoAPrice},
	         {material.Index, material.ComposeCount}},
	        {{material.ComposeIndex, 1}},
	        ResourceCount(material.Index) / material.ComposeCount};
}

// The last wreck may fill the stores a little beyond their room.
Trade BreakUpOf(const MaterialStatus &material)
{
	if(material.Index != kWreck || material.UseableCount < 1)
		return {};
	const DockyardStatus &yields = Tables().BuildingStatus.DockyardStatus;
	Trade trade{{{kWreck, 1}},
	            {{kStoneLot.Index, yields.WreckStone}, {kWoodLot.Index, yields.WreckWood}},
	            ResourceCount(kWreck) / material.UseableCount};
	for(const ResourcePrice &gain : trade.Gains)
		if(gain.Count > 0)
			trade.Most = std::min(trade.Most, (RoomFor(gain.Index) + gain.Count - 1) / gain.Count);
	return trade;
}

Trade ExchangeOf(const MaterialStatus &material)
{
	for(const auto &[given, taken] : {std::pair(kStoneLot, kWoodLot), std::pair(kWoodLot, kStoneLot)})
		if(material.Index == given.Index)
			return {{given}, {taken}, std::min(ResourceCount(given.Index) / given.Count, RoomFor(taken.Index) / taken.Count)};
	return {};
}

bool MakeTrade(const Trade &trade, int count, DateTime utcNow)
{
	if(count < 1 || count > trade.Most)
		return false;
	const Trade all = trade.Times(count);
	// Payment comes before any gain, so a failed one credits nothing.
	if(!Pay(all.Spends, utcNow))
		return false;
	for(const ResourcePrice &gain : all.Gains)
		ChangeResource(ResourceStack(gain.Index), gain.Count, false, utcNow);
	return true;
}

bool NeedsKey(const MaterialStatus &material) { return !material.Interaction.empty() && material.Interaction != "Useable"; }

Price OpeningPrice(const MaterialStatus &material, bool isAds)
{
	// A locked box takes as many keys as boxes; with an ad, only the boxes.
	const ResourcePrice itself{material.Index, material.UseableCount};
	if(NeedsKey(material))
		return isAds ? Price{itself} : Price{itself, {material.Interaction, material.UseableCount}};
	return !isAds && std::ranges::count(kDrawings, material.Index) > 0 ? Price{itself} : Price{};
}
