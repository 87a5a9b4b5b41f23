// Rewards for watched ads. What an ad is worth is known here; the game's number may only be smaller.

#include "core/records/game_tables.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "rules/items.h"
#include "rules/common_writes.h"
#include "rules/quests.h"
#include "services/embedded/write_handler.h"

namespace {

constexpr float kRecruitHours = 4, kOverhaulHours = 8, kStorePartHours = 8;
constexpr int kStoreParts = 5;

// The told hours count up to `most`: with a limit of 4, a told 10 gives 4, a told 2 stays 2 and a
// told -3 gives 0.
float Hours(const WriteCall &write, float most) { return std::clamp(write.Real("Value"), 0.f, most); }

const WriteHandler quest(kQuestAdWrite, [](WriteCall &write) {
	const auto &quest = FindIndex(Tables().QuestStatusList, write.Text("TargetIndex"));
	write.Require(quest && ClaimAdQuest(*quest, write.Now), "no quest with an ad, or taken already today");
	write.CountAd("QeustAdsView");
});

const WriteHandler recruit(kRecruitAdWrite, [](WriteCall &write) {
	AcademyData &academy = write.Player.BuildingData.AcademyData;
	const DateTime watched = write.Time("AdsTime");
	// RecruitAdsTime is when the next ad may count. An ad watched at 12:00 sets it to 16:00, so
	// one told for 15:00 is refused.
	write.Require(academy.RecruitAdsTime <= watched, "the next ad isn't due");
	// Moving the time back shortens the wait by the granted hours; the gap between ads below is
	// the full four hours whatever was granted.
	academy.RecruitTime = academy.RecruitTime.AddHours(-Hours(write, kRecruitHours));
	academy.RecruitAdsTime = watched.AddHours(kRecruitHours);
	write.CountAd("AcademyAdsView");
});

const WriteHandler overhaul(kOverhaulAdWrite, [](WriteCall &write) {
	auto &slots = write.Player.BuildingData.DockyardData.SlotDataList;
	// A negative number becomes a huge size_t, so the one comparison with the size refuses it too.
	// That comparison must come before the slot is read.
	const size_t slot = size_t(write.Number("Slot"));
	write.Require(slot < slots.size() && slots[slot] && slots[slot]->Type == "Overhaul", "no overhaul is in that dock");
	slots[slot]->EndTime = slots[slot]->EndTime.AddHours(-Hours(write, kOverhaulHours));
	write.CountAd("OverhaulAdsView");
	write.Send(&PlayerRecords::BuildingData);
});

const WriteHandler storePart(kStorePartAdWrite, [](WriteCall &write) {
	const DateTime watched = write.Time("Time");
	write.Require(write.Player.PlayerData.StorePartAdsTime <= watched, "the next ad isn't due");
	write.Player.PlayerData.StorePartAdsTime = watched.AddHours(kStorePartHours);
	write.CountAd("StorePartAdsView");
	// A told 9 gives five parts, a told 2 gives two, and zero or less gives none.
	for(int i = std::min(write.Number("Count"), kStoreParts); i > 0; i--) {
		// The parts are drawn here, so the device learns of them through the answer that GivePart
		// fills.
		const DrawnPart part = DrawPart("", {1, 1, 1}); // of the three lowest grades
		write.GivePart(MakePart(part.Index, part.Grade, write.Now));
	}
});

} // namespace
