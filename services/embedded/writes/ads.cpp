// Rewards for watched ads. What an ad is worth is known here; the game's number may only be smaller.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "rules/account.h"
#include "services/embedded/write_handler.h"
#include "specs/equipment_spec.h"

namespace {

constexpr float kRecruitHours = 4, kOverhaulHours = 8, kStorePartHours = 8;
constexpr int kStoreParts = 5, kBestStorePart = 3;

void CountAd(const WriteCall &write, const char *slot)
{
	write.Player.AnalyticsStatus["AdsComplete"]++;
	write.Player.AnalyticsStatus[slot]++;
}

float Hours(const WriteCall &write, float most) { return std::clamp(write.Real("Value"), 0.f, most); }

const WriteHandler quest("Quest", "Ads_Quest", [](WriteCall &write) {
	const auto &quest = FindIndex(Tables().QuestStatusList, write.Text("TargetIndex"));
	write.Require(quest && quest->Type == "Ads", "no quest with an ad");
	int &taken = write.Player.LimitData.DailyLimit.LimitList[quest->Index];
	write.Require(taken == 0, "taken already today");
	taken++;
	CountAd(write, "QeustAdsView");
	for(size_t i = 0; i < std::min(quest->RewardIndex.size(), quest->RewardCount.size()); i++)
		if(!quest->RewardIndex[i].empty())
			write.Gain(quest->RewardIndex[i], quest->RewardCount[i], true);
});

const WriteHandler recruit("Academy", "Ads_Recruit", [](WriteCall &write) {
	AcademyData &academy = write.Player.BuildingData.AcademyData;
	const DateTime watched = write.Time("AdsTime");
	write.Require(academy.RecruitAdsTime <= watched, "the next ad isn't due");
	academy.RecruitTime = academy.RecruitTime.AddHours(-Hours(write, kRecruitHours));
	academy.RecruitAdsTime = watched.AddHours(kRecruitHours);
	CountAd(write, "AcademyAdsView");
});

const WriteHandler overhaul("Dockyard", "Ads_Overhaul", [](WriteCall &write) {
	auto &slots = write.Player.BuildingData.DockyardData.SlotDataList;
	const size_t slot = size_t(write.Number("Slot"));
	write.Require(slot < slots.size() && slots[slot] && !slots[slot]->Type.empty(), "nothing is in that dock");
	slots[slot]->EndTime = slots[slot]->EndTime.AddHours(-Hours(write, kOverhaulHours));
	CountAd(write, "OverhaulAdsView");
	write.Answer.Sent.push_back("BuildingData");
});

const WriteHandler storePart("Ads", "StorePart", [](WriteCall &write) {
	const DateTime watched = write.Time("Time");
	write.Require(write.Player.PlayerData.StorePartAdsTime <= watched, "the next ad isn't due");
	write.Player.PlayerData.StorePartAdsTime = watched.AddHours(kStorePartHours);
	CountAd(write, "StorePartAdsView");
	const auto &kinds = Tables().PartStatusList;
	for(int i = std::min(write.Number("Count"), kStoreParts); i > 0 && !kinds.empty(); i--) {
		const auto &kind = kinds[size_t(random::Range(0, int(kinds.size())))];
		auto part = std::make_shared<PossessionPart>();
		part->InstanceId = StaticFunction::GenerateGUID("Part");
		part->Index = kind->Index;
		part->Category = kind->EquipmentType;
		part->Grade = random::Range(1, kBestStorePart + 1);
		part->Level = 1;
		part->EquipShipID.assign(1, '0'); // on no ship
		part->PurchaseDate = part->LastUpdateDate = write.Now;
		write.GivePart(part);
	}
});

} // namespace
