#include "rules/store.h"

#include <random>

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/mail.h"
#include "rules/price.h"

namespace {

OrderedMap<int> &DailyMarks() { return Player().LimitData.DailyLimit.LimitList; }
std::string BoughtMark(int slot) { return "StoreDaily_" + std::to_string(slot); }

} // namespace

Records<StorePackageStatus> PackagesOf(std::string_view subType)
{
	Records<StorePackageStatus> packages;
	for(const Ref<StorePackageStatus> &package : Tables().StorePackageStatusList)
		if(package->PackageType == "Resource" && package->PackageSubType == subType)
			packages.push_back(package);
	return packages;
}

bool BuyPackage(const StorePackageStatus &package, DateTime utcNow)
{
	if(package.PackageType != "Resource" || !Pay({{kDiamonds, package.DiamondPrice}}, utcNow))
		return false;
	for(size_t i = 0; i < package.BaseComponentIndex.size(); i++)
		if(package.BaseComponentIndex[i] != "null")
			SendMail({"Package", package.Name, package.Description, package.Index}, "Material", package.BaseComponentIndex[i],
			         package.BaseComponentCount.at(i), utcNow);
	return true;
}

Ref<DailyItemData> DailyItem(int slot)
{
	const Records<DailyItemData> &items = Player().PlayerData.StoreDailyItemList;
	const Ref<DailyItemData> item = size_t(slot) < items.size() ? items[size_t(slot)] : nullptr;
	return item && FindIndex(Tables().MaterialStatusList, item->Index) ? item : nullptr;
}

bool IsDailyItemBought(int slot) { return DailyMarks().Contains(BoughtMark(slot)); }

bool BuyDailyItem(int slot, DateTime utcNow)
{
	const Ref<DailyItemData> item = DailyItem(slot);
	if(!item || IsDailyItemBought(slot) || !Pay({{kDiamonds, item->Price}}, utcNow))
		return false;
	const MaterialStatus &material = *FindIndex(Tables().MaterialStatusList, item->Index);
	SendMail({"Package", material.Name, material.Description, item->Index}, "Material", item->Index, item->Count, utcNow);
	DailyMarks()[BoughtMark(slot)] = 1;
	return true;
}

bool SeeDailyGoods() { return std::exchange(DailyMarks()[kDailyGoodsMark], 1) == 0; }

void RenewDailyGoods(DateTime utcNow)
{
	Records<DailyItemData> goods;
	for(const Ref<StorePackageStatus> &offer : Tables().StorePackageStatusList)
		if(offer->PackageType == "Daily")
			goods.push_back(std::make_shared<DailyItemData>(
			        DailyItemData{offer->BaseComponentIndex.at(0), offer->BaseComponentCount.at(0), offer->DiamondPrice}));
	const std::string occasion = Player().m_PlayfabID + utcNow.Format("yyyyMMdd");
	std::seed_seq seed(occasion.begin(), occasion.end());
	std::shuffle(goods.begin(), goods.end(), std::mt19937(seed));
	goods.resize(std::min<size_t>(goods.size(), kDailySlots));
	Player().PlayerData.StoreDailyItemList = goods;
}
