// The ads whose rewards need no screen: recruits, spare parts and quests.

#include "backend/manager_ad.h"
#include "backend/send_at_once.h"
#include "core/kit/manager_audio.h"
#include "engine/data/format.h"
#include "lobby/frame/manager_ui.h"
#include "rules/common_writes.h"

namespace {

const AdSlot recruit(
        "Recruit", 4, "AcademyAdsView", [](const std::string &window) { return window == "Lobby_Academy"; },
        [](double hours) {
	        AcademyData &academy = Manager_Playfab::Instance()->BuildingData.AcademyData;
	        // With 4 hours, a recruit due at 18:00 is due at 14:00, and RecruitAdsTime is set 4
	        // hours ahead of now.
	        academy.RecruitTime = academy.RecruitTime.AddHours(-hours);
	        academy.RecruitAdsTime = WriteTime().AddHours(hours);
	        // AdsTime carries the present moment, not the later time just stored in
	        // RecruitAdsTime.
	        SendAtOnce(kRecruitAdWrite, {{"Value", Format(hours)}, {"AdsTime", WriteTime()}, {"RefreshTarget", "Recruit"}});
        });

const AdSlot storePart(
        "StorePart", 5, "StorePartAdsView", [](const std::string &window) { return window == "Lobby_Store"; },
        [](double count) {
	        constexpr double kHoursToNext = 8;
	        // The device stores when the wait of 8 hours ends; the write carries the present time.
	        // No part is added here.
	        Manager_Playfab::Instance()->PlayerData.StorePartAdsTime = WriteTime().AddHours(kHoursToNext);
	        SendAtOnce(kStorePartAdWrite, {{"Count", Format(count)}, {"Time", WriteTime()}, {"RefreshTarget", "StorePart"}});
        });

const AdSlot quest(
        "QuestComplete", 1, "QeustAdsView", [](const std::string &window) { return window == "Lobby_Quest"; },
        [](double) {
	        Manager_Audio::Instance()->SoundOneShot("SFX_Acquired");
	        // While a credit is owed, ShouldRecordsAgree returns false, so the gap until the
	        // answer isn't taken for a fault.
	        Manager_Playfab::Instance()->OweCredit("QuestComplete"); // until the answer
	        // The quest is the one the lobby holds in QuestAdsIndex, so this reward needs the
	        // lobby to be there.
	        SendAtOnce(kQuestAdWrite, {{"TargetIndex", Manager_UI::Instance()->QuestAdsIndex}, {"RefreshTarget", "Quest"}});
        });

} // namespace
