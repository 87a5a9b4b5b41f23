/*
 * Takes a carrier from order to launch on the dockyard record, which holds her index, the time she
 * will be done and the reward slots already taken. Progress is not stored: seconds left, percent
 * and the state of each reward are worked out from the end time, so material speeds her up just by
 * moving that time forward. Launching settles the open rewards and then empties the record for the
 * next order.
 */
#include "rules/carrier_build.h"

#include "core/records/game_tables.h"
#include "core/records/goods.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/records/player_records.h"
#include "rules/mail.h"

namespace {

DockyardData &Dockyard() { return Player().BuildingData.DockyardData; }

void MailReward(const CarrierBuildStatus &carrier, int slot, DateTime utcNow)
{
	SendMail({"", "UI_Menu_Mail_GetReward", "UI_Menu_Mail_Description_03", carrier.Index}, "Material",
	         Nearest(carrier.RewardIndex, slot), Nearest(carrier.RewardCount, slot), utcNow);
}

} // namespace

bool MayBuildCarrier(const CarrierBuildStatus &carrier)
{
	const Ref<PossessionShip> &before = FindIndex(Player().CarrierList, carrier.ConditionIndex);
	// The text "null" marks a carrier that needs no other before her; otherwise the one named must
	// be owned and have the level.
	return !FindIndex(Player().CarrierList, carrier.Index) &&
	       (carrier.ConditionIndex == "null" || (before && before->Level >= carrier.ConditionLevel));
}

Price CarrierPrice(const CarrierBuildStatus &carrier) { return {{kGold, carrier.BuildPrice}}; }

bool StartCarrier(const std::string &index, DateTime utcNow)
{
	const Ref<CarrierBuildStatus> &carrier = FindIndex(Tables().CarrierBuildStatusList, index);
	// Payment is the last condition, so an occupied slip or a carrier not yet allowed costs
	// nothing.
	if(!carrier || CarrierOnSlip() || !MayBuildCarrier(*carrier) || !Pay(CarrierPrice(*carrier), utcNow))
		return false;
	Dockyard().CarrierBuildIndex = index;
	Dockyard().CarrierBuildEndTime = utcNow.AddSeconds(carrier->BuildTime);
	Dockyard().CarrierBuildRewardSlot.clear();
	return true;
}

const Ref<CarrierBuildStatus> &CarrierOnSlip()
{
	return FindIndex(Tables().CarrierBuildStatusList, Dockyard().CarrierBuildIndex);
}

double CarrierSecondsLeft(DateTime utcNow) { return Dockyard().CarrierBuildEndTime.SecondsSince(utcNow); }

float CarrierPercent(DateTime utcNow)
{
	if(!CarrierOnSlip())
		return 0;
	// At least 1, to keep the division below defined for a build time of 0.
	const double whole = std::max(CarrierOnSlip()->BuildTime, 1);
	const float done = float(std::clamp((whole - CarrierSecondsLeft(utcNow)) / whole, 0.0, 1.0));
	// Rounded to hundredths of a percent: 1200 of 3600 seconds done is 0.33333, then 3333, then
	// 33.33.
	return float(RoundToInt(done * 10000)) / 100;
}

int CarrierSecondsPerUnit(const std::string &material)
{
	const DockyardStatus &table = Tables().BuildingStatus.DockyardStatus;
	const auto found = std::ranges::find(table.CarrierResourceIndex, material);
	if(found == table.CarrierResourceIndex.end() || !FindIndex(Tables().MaterialStatusList, material))
		return 0;
	// The two lists of the table run in parallel, so the material's place in the first picks its
	// seconds in the second.
	return Nearest(table.CarrierResourceCount, int(found - table.CarrierResourceIndex.begin()));
}

int MostCarrierMaterial(const std::string &material, DateTime utcNow)
{
	const int each = CarrierSecondsPerUnit(material);
	if(each <= 0 || !CarrierOnSlip())
		return 0;
	// Rounded up so that the units cover the rest: 250 seconds at 60 each take 5, if the player
	// has them.
	return std::min(ResourceCount(material), int(std::ceil(std::max(CarrierSecondsLeft(utcNow), 0.0) / each)));
}

bool SpeedUpCarrier(const std::string &material, int count, DateTime utcNow)
{
	const int each = CarrierSecondsPerUnit(material);
	if(!CarrierOnSlip() || each <= 0 || count < 1 || !Pay({{material, count}}, utcNow))
		return false;
	// The end may land in the past; the seconds left then turn negative, which counts as done, and
	// the percent stops at 100.
	Dockyard().CarrierBuildEndTime = Dockyard().CarrierBuildEndTime.AddSeconds(-double(count) * each);
	return true;
}

CarrierReward CarrierRewardState(int slot, DateTime utcNow)
{
	constexpr int kStep = 10; // percent
	// Slot 0 opens at 10 percent and slot 8 at 90. An empty slip has 0 percent, so no slot gets
	// past this line without a carrier, and TakeCarrierReward may rely on one.
	if(slot < 0 || slot >= kCarrierRewards || CarrierPercent(utcNow) < float(kStep * (slot + 1)))
		return CarrierReward::Ahead;
	return std::ranges::count(Dockyard().CarrierBuildRewardSlot, slot) > 0 ? CarrierReward::Taken : CarrierReward::Reached;
}

bool TakeCarrierReward(int slot, DateTime utcNow)
{
	if(CarrierRewardState(slot, utcNow) != CarrierReward::Reached)
		return false;
	MailReward(*CarrierOnSlip(), slot, utcNow);
	Dockyard().CarrierBuildRewardSlot.push_back(slot);
	return true;
}

bool LaunchCarrier(DateTime utcNow)
{
	if(!CarrierOnSlip() || CarrierSecondsLeft(utcNow) > 0)
		return false;
	// Must run before the slip is cleared, since the rewards are read from the carrier on it. She
	// is at 100 percent here, so each slot is reached, and those already taken are refused without
	// a second mail.
	for(int slot = 0; slot < kCarrierRewards; slot++)
		TakeCarrierReward(slot, utcNow);
	DockyardData &dockyard = Dockyard();
	CVTacticsData &orders = *Player().CVTacticsDataList.emplace_back(std::make_shared<CVTacticsData>());
	orders.Index = dockyard.CarrierBuildIndex;
	orders.FighterTarget = {"Irrelevant"};
	dockyard.CompleteCarrierDateList[dockyard.CarrierBuildIndex] = utcNow;
	dockyard.CarrierBuildIndex.clear();
	dockyard.CarrierBuildEndTime = {};
	dockyard.CarrierBuildRewardSlot.clear();
	return true;
}
