// Red dots tell the player that something waits; banners advertise the events that run.

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/kit/manager_bundle_data.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_dots.h"
#include "rules/events.h"
#include "rules/fleet.h"

namespace {

// Inclusive: at a count of 19 the banner still shows, at 20 it is gone.
constexpr int kTaskForceSteps = 19; // the banner goes when the event counts more
constexpr int kFlagshipRewards = 10;

DateTime Now() { return World::Get().Clock.UtcNow(); }

bool IsFlagshipBannerShown(const Manager_Playfab &back, const EventInfomation &event)
{
	// The player must have the 1-5 battle counted at least once, and ten rewards still pass while
	// eleven hide the banner.
	if(back.AnalyticsStatus.Get("BattleFront(1-5)") < 1 || int(event.RewardList.size()) > kFlagshipRewards)
		return false;
	// The ship that the player chose for it may be gone.
	return event.RewardDic.empty() || FindInstance(back.ShipList, event.RewardDic.begin()->first);
}

} // namespace

// Stands apart from RedDotSetting so that the mailbox can set its own dot without working out all
// the others.
void ShowMailDot() { Show(Lobby().RT_Lobby, "Group_Right/Mail/Image_RedDot", !Player().MailDataList.empty()); }

void Manager_UI::RedDotSetting()
{
	Manager_Playfab &back = *Manager_Playfab::Instance();

	// Null when no boost runs; the banner is then only hidden, and its text and picture keep their
	// last values.
	const EventStatus_Boost *boost = RunningBoost(back.ServerRefreshData.EventBuffNum, Now());
	Obj banner = RT_Lobby->Find("Group_Left/Group/BoostEvent");
	banner->SetActive(boost != nullptr);
	if(boost) {
		banner->Find<Text>("Image_BG/Text_Description")->SetText(LocalizationText(boost->Name + "_Short", boost->Value));
		banner->Find<Image>("Image_Boost")->SetSprite(Manager_BundleData::Instance()->GetImage("ui_event", boost->Resource));
	}
	// Both must hold: the 1-3 battle counted at least once, and the event's own count not past its
	// last step.
	bool hasTaskForce = back.AnalyticsStatus.Get("BattleFront(1-3)") >= 1 &&
	                    back.PlayerData.PlayerEventList.Get("TaskForce") <= kTaskForceSteps;
	RT_Lobby->Find("Group_Left/Group/Retention_00")->SetActive(hasTaskForce);

	const EventInfomation &flagship = EventRecord("Flagship");
	banner = RT_Lobby->Find("Group_Left/Group/Retention_01");
	banner->Find<Text>("Image_BG/Text_Description")
	        ->SetText(LocalizationText("UI_Menu_Event_Retention_01_Banner", flagship.RewardList.size()));
	banner->SetActive(IsFlagshipBannerShown(back, flagship));

	// The dots that screens announced come first, then those that the frame works out itself.
	LobbyDots::RefreshAll();
	Event_ReddotSetting();
	Quest_ReddotSetting();
	ShowMailDot();

	const TrainStationData &station = back.BuildingData.TrainStationData;
	// A train counts as running when it is not empty, whatever else its record says.
	const auto isRunning = [](const Ref<TrainData> &train) { return !StaticFunction::isEmptyTrain(train.get()); };
	// The flag adds to the slots as a number: with two trains running, three slots and premium
	// set, the text gets 2 and 4.
	RT_Lobby->Find<Text>("Group_Center/Train/Image_Train/Text")
	        ->SetText(LocalizationText("UI_Menu_Train_Available", std::ranges::count_if(station.TrainList, isRunning),
	                                   station.TrainSlot + station.isPremium));
}

// A limited event asks to be looked at once a day, and the day's attendance to be collected.
void Manager_UI::Event_ReddotSetting()
{
	const Manager_Playfab &back = *Manager_Playfab::Instance();
	const Records<EventStatus_Basic> &events = back.Event.EventStatusList;
	const auto &seen = back.LimitData.DailyLimit.LimitList;
	bool waits = false;
	for(size_t i = 1; i < events.size(); i++) // the first is the attendance
		if(IsEventRunning(*events[i], Now()))
			waits = !seen.Contains(events[i]->Index);
	// The loop left the attendance out, so it is tested here by its own index. Its |= can light
	// the dot but not put it out.
	waits |= !seen.Contains("Event_001");
	// The lobby button and the tab on the event board get the same answer, so they cannot
	// disagree.
	Show(RT_Lobby, "Group_Right/Event/Image_RedDot", waits);
	Show(RT_Event, "Image_Popup/Image_TopBG/Event/Image_RedDot", waits);
}

// Lights the quest dots in two passes over different lists: the player's own quests, measured by
// counters, then the rewards for points, measured by the day's or the week's total. Both passes
// share the claimed test and the three flags, which are written to the screen only at the end.
void Manager_UI::Quest_ReddotSetting()
{
	const Manager_Playfab &back = *Manager_Playfab::Instance();
	const auto &daily = back.LimitData.DailyLimit.LimitList, &weekly = back.LimitData.WeeklyLimit.LimitList;
	// Only daily and weekly quests can count as claimed here; for other types this is false.
	auto isClaimed = [&](const std::string &type, const std::string &index) {
		return (type == "Daily" && daily.Contains(index)) || (type == "Weekly" && weekly.Contains(index));
	};
	bool any = false, anyDaily = false, anyWeekly = false;
	// Other types light the lobby's dot alone, as they have no tab dot here.
	auto light = [&](const std::string &type) {
		any = true;
		anyDaily |= type == "Daily";
		anyWeekly |= type == "Weekly";
	};

	for(const Ref<QuestData> &quest : back.QuestDataList) {
		const Ref<QuestStatus> &definition = FindIndex(back.QuestStatusList, quest->Index);
		const int *counter = back.AnalyticsStatus.Find(quest->Condition);
		// Progress counts from where the counter stood at the quest's start: a counter at 12 with
		// a start of 5 gives 7, enough for a value of 7. A condition never counted gives 0.
		int progress = counter ? *counter - quest->StartValue : 0;
		// The definition is tested first because the table may lack the quest's index.
		if(definition && !isClaimed(quest->Type, quest->Index) && progress >= definition->Value)
			light(definition->Type);
	}
	// Rewards for the day's and the week's points have no description.
	for(const Ref<QuestStatus> &reward : back.QuestStatusList) {
		// Types other than daily get the weekly points too, which does no harm: the next test
		// drops all but daily and weekly.
		int points = reward->Type == "Daily" ? back.PlayerData.Quest_DailyPoint : back.PlayerData.Quest_WeeklyPoint;
		bool isPointReward = (reward->Type == "Daily" || reward->Type == "Weekly") && reward->Description.empty();
		if(isPointReward && !isClaimed(reward->Type, reward->Index) && reward->Value <= points)
			light(reward->Type);
	}
	Show(RT_Lobby, "Group_Quest/Image_RedDot", any);
	Show(&GetObject(), "Popup_Quest/Image_Popup/Image_TopBG/Daily/Image_RedDot", anyDaily);
	Show(&GetObject(), "Popup_Quest/Image_Popup/Image_TopBG/Weekly/Image_RedDot", anyWeekly);
}
