// The ads whose rewards need no screen: recruits, spare parts and quests.

#include "backend/manager_ad.h"
#include "backend/manager_playfab.h"
#include "core/kit/manager_audio.h"
#include "engine/data/format.h"
#include "lobby/frame/manager_ui.h"

namespace {

DateTime Now() { return World::Get().Clock.UtcNow(); }

void Write(const char *dataType, const char *actionType, OrderedMap<std::string> value)
{
	Manager_Playfab &player = *Manager_Playfab::Instance();
	player.SendDataList.push_back(std::make_shared<SendData>(SendData{dataType, actionType, std::move(value)}));
	player.ImmediateSendData = true;
}

const AdSlot recruit(
        "Recruit", 4, "AcademyAdsView", [](const std::string &window) { return window == "Lobby_Academy"; },
        [](double hours) {
	        AcademyData &academy = Manager_Playfab::Instance()->BuildingData.AcademyData;
	        academy.RecruitTime = academy.RecruitTime.AddHours(-hours);
	        academy.RecruitAdsTime = Now().AddHours(hours);
	        Write("Academy", "Ads_Recruit",
	              {{"Value", Format(hours)}, {"AdsTime", Now().ToString()}, {"RefreshTarget", "Recruit"}});
        });

const AdSlot storePart(
        "StorePart", 5, "StorePartAdsView", [](const std::string &window) { return window == "Lobby_Store"; },
        [](double count) {
	        constexpr double kHoursToNext = 8;
	        Manager_Playfab::Instance()->PlayerData.StorePartAdsTime = Now().AddHours(kHoursToNext);
	        Write("Ads", "StorePart", {{"Count", Format(count)}, {"Time", Now().ToString()}, {"RefreshTarget", "StorePart"}});
        });

const AdSlot quest(
        "QuestComplete", 1, "QeustAdsView", [](const std::string &window) { return window == "Lobby_Quest"; },
        [](double) {
	        Manager_Audio::Instance()->SoundOneShot("SFX_Acquired");
	        Write("Quest", "Ads_Quest", {{"TargetIndex", Manager_UI::Instance()->QuestAdsIndex}, {"RefreshTarget", "Quest"}});
        });

} // namespace
