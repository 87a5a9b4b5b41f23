/*
 * Checks what the home screen shows for a given account: counters, prices, building models and
 * labels, red dots, and the clocks that close events and renew daily limits. Tests change the
 * player's records directly, then call the frame's refresh method or let a frame pass, and read
 * the result from the object tree. A changed record does not by itself prove anything on screen,
 * so the refresh has to come between the change and the check.
 */
#include "core/helpers/static_function.h"
#include "core/records/lookup.h"
#include "engine/data/format.h"
#include "engine/draw/camera.h"
#include "engine/draw/device.h"
#include "engine/tree/tree.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"
#include "lobby/frame/resource_view.h"
#include "rules/account.h"
#include "rules/resources.h"
#include "tests/lobby/lobby_run.h"

using LobbyHomeTest = LobbyRun;

namespace {

// A counter of some other screen.
Obj s_Counter;
// The view is given a function instead of the counter itself, because it is constructed before any
// test has built one.
const ResourceView s_View("Resource_101", [] { return s_Counter; });

} // namespace

TEST_F(LobbyHomeTest, StoresRefuseOnlyWhenTheyOverflow)
{
	s_Counter = BuildCard("scenes/main/cards/counter", frame->RT_Lobby, {{"bar", "true"}});
	int cap = StorageCap("Resource_101");
	MaterialData &stone = ResourceStack("Resource_101");
	stone.Count = cap;
	// A store that is exactly full still accepts 300 and ends above its cap. The same call is then
	// refused, because the store is already over; only the last argument set to true gets a
	// further 300 in.
	frame->ResourceChange("Resource_101", 300, true, false);
	EXPECT_EQ(stone.Count, cap + 300);
	frame->ResourceChange("Resource_101", 300, true, false);
	EXPECT_EQ(stone.Count, cap + 300);
	frame->ResourceChange("Resource_101", 300, true, true);
	EXPECT_EQ(stone.Count, cap + 600);
	// One change must reach both the top bar and the counter registered through s_View, each in
	// red because the store is over its cap.
	for(const Obj &counter : {frame->Find("Top/Group_Resource/Image_Stone"), s_Counter}) {
		EXPECT_EQ(counter->Find<Text>("Text")->GetText(), player.NumberChange(cap + 600));
		EXPECT_EQ(counter->Find<Image>("Image_FG")->GetColor(), StaticFunction::GetColor("Red", 0.6f));
	}

	// The codes between the underscores are matched whole: GoldPaint brings up its own counter and
	// not the one for Gold.
	frame->ResourceSetting("Diamond_GoldPaint");
	EXPECT_TRUE(IsShown("Top/Group_Resource/Image_GoldPaint"));
	EXPECT_FALSE(IsShown("Top/Group_Resource/Image_Gold"));
}

TEST_F(LobbyHomeTest, TheTopBarShowsWhatTheAccountHas)
{
	const std::string gold = TextOf("Top/Group_Resource/Image_Gold/Text");
	// The counter drops at once, before any answer has come.
	frame->ResourceChange("Resource_001", -5, true, false);
	EXPECT_NE(TextOf("Top/Group_Resource/Image_Gold/Text"), gold);
	// Assigning the list replaces whatever was waiting, so this refused write is the only one
	// sent.
	player.SendDataList = {std::make_shared<SendData>(SendData{"Quest", "Ads_Quest", {}})}; // says too little: refused
	player.ImmediateSendData = true;
	ASSERT_TRUE(RunUntil([&] { return player.SendDataList.empty() && player.FunctionStack.empty(); }));
	// The refusal brings back the gold from before the change, and the counter has to follow
	// without another call.
	EXPECT_EQ(TextOf("Top/Group_Resource/Image_Gold/Text"), gold);

	// Exactly the experience that the present level requires is enough to rise, and the label must
	// follow.
	player.AccountLevelUp(StaticFunction::GetAccountRequireExp(player.PlayerData.Level));
	EXPECT_EQ(TextOf("Top/Group_Player/Text_Level"), "Lv." + std::to_string(player.PlayerData.Level));
}

TEST_F(LobbyHomeTest, APriceNeedsAtLeastOneInStock)
{
	Obj price = BuildCard("ui/card/price", frame->RT_Lobby);
	// Owning 0 for a cost of 0 counts as unable to pay, although 0 covers 0. Otherwise an exact
	// match is enough: 180 for 180 passes and 179 does not.
	for(auto [owned, cost, canPay] : {std::tuple(0, 0, false), {180, 180, true}, {179, 180, false}}) {
		ResourceStack("Resource_002").Count = owned;
		EXPECT_EQ(frame->ResourceConditionSet(price, "Resource_002", cost), canPay) << owned << " for " << cost;
		EXPECT_EQ(price->Find("Image_Check")->IsActive(), canPay);
		EXPECT_EQ(price->Find("Image_Fail")->IsActive(), !canPay);
	}
}

TEST_F(LobbyHomeTest, LabelsStayOverTheirBuildingsWhenTheWindowChangesItsShape)
{
	const engine::Screen before = GetScreen();
	// The height stays the same while the width changes, so the shape of the view changes and not
	// just its scale.
	for(Vec2 size : {Vec2(1600, 720), Vec2(960, 720)}) {
		SetScreenSize(int(size.x), int(size.y));
		Pass(0.1);
		for(auto [label, anchor] : {std::pair("Port", "Storagy/UI"), {"Dockyard", "Shipyard/Shipyard_Level01"}}) {
			// The building's place is projected through the harbour's own camera and must fall
			// within half a pixel of the label's position.
			Vec3 seen = frame->NavalBase->GetBelow<Camera>(true)->WorldToScreen(frame->NavalBase->Find(anchor)->GetPosition());
			Vec3 place = frame->RT_Lobby->Find("Group_Center")->Find(label)->GetPosition();
			EXPECT_LT(glm::distance(Vec2(seen), Vec2(place)), 0.5f) << label << " at " << size.x;
			EXPECT_TRUE(seen.x > 0 && seen.x < size.x);
		}
	}
	// The screen size is not part of this test's world, so it is put back for the tests that
	// follow.
	SetScreenSize(before.width, before.height);
}

TEST_F(LobbyHomeTest, BuildingsShowTheirLevel)
{
	BuildingData &buildings = player.BuildingData;
	// The levels are picked to cover the cases: command 8 shows the third model, factory 3 the
	// first and train station 7 the second, while a lab at level 0 has neither model nor label.
	buildings.NavalCommandData.Level = 8;
	buildings.PortData.Level = 8;
	buildings.LabData.Level = 0;
	buildings.FactoryData.Level = 3;
	buildings.TrainStationData.Level = 7;
	// A start time marks the academy as being upgraded, so the building site and the timer take
	// the place of its level model.
	buildings.AcademyData.LevelUpStartTime = m_Now;
	frame->LobbyUIOBjSetting();

	auto model = [this](const char *path) { return frame->NavalBase->Find(path)->IsActive(); };
	EXPECT_TRUE(model("HQ/HQ_Level03"));
	EXPECT_FALSE(model("Lab/Lab_Level01") || IsShown("Lobby/Group_Center/Lab"));
	EXPECT_TRUE(model("Factory/Factory_Level01") && model("Train/Train_Level02") && model("Train/Train_Level02_Train"));
	EXPECT_TRUE(model("Academy/Academy_Upgrade") && IsShown("Lobby/Group_Center/Academy/Group_Timer"));
	EXPECT_FALSE(model("Academy/Academy_Level03"));
	EXPECT_FALSE(IsShown("Lobby/Group_Center/Port/Image_BG/Image_LevelUp")); // nothing outranks the command
	// The factory at 3 is below the command's 8 and may rise; the port, already at 8, may not.
	EXPECT_TRUE(IsShown("Lobby/Group_Center/Factory/Image_BG/Image_LevelUp"));
	EXPECT_TRUE(IsShown("Lobby/Group_Center/Command/Image_BG/Image_LevelUp"));
}

TEST_F(LobbyHomeTest, ThePerkForSuppliesShowsOnTheWayHome)
{
	const char *const label = "Lobby/Group_Center/Command/Image_RechargeResource/Text";
	// The perk is taken out first, so that the text read as before is surely the one without it.
	std::erase(player.BuildingData.NavalCommandData.WarEffortList, "WarEffort_006");
	frame->LobbyUIOBjSetting();
	const std::string before = TextOf(label);
	player.BuildingData.NavalCommandData.WarEffortList.push_back("WarEffort_006");
	// Nothing else redraws the label here; the routine that plays on the way home has to do it.
	frame->StartRoutine(frame->Lobby_StartPresentation());
	EXPECT_NE(TextOf(label), before);
	EXPECT_NE(TextOf(label).find(Format(SuppliesPerHour(World::Get().Clock.UtcNow()), "n0")), std::string::npos);
}

TEST_F(LobbyHomeTest, RedDotsTellWhatWaits)
{
	auto dot = [this](const char *button) { return IsShown("Lobby/" + std::string(button) + "/Image_RedDot"); };
	auto &seen = player.LimitData.DailyLimit.LimitList;
	DateTime now = World::Get().Clock.UtcNow();

	// Every source of a dot is silenced first, so that each dot seen later comes from what is set
	// up after this.
	player.MailDataList.clear();
	player.QuestDataList.clear();
	player.PlayerData.Quest_DailyPoint = player.PlayerData.Quest_WeeklyPoint = 0;
	player.BuildingData.AcademyData.RecruitTime = now;
	// The daily limit list doubles as the record of what was seen: an event with an entry there no
	// longer raises a dot.
	for(const Ref<EventStatus_Basic> &event : player.Event.EventStatusList)
		seen[event->Index] = 1;
	seen["Event_001"] = 1;
	frame->RedDotSetting();
	EXPECT_FALSE(dot("Group_Right/Mail") || dot("Group_Right/Event") || dot("Group_Quest") || dot("Group_Center/Academy"));

	seen.Remove("Event_001");
	player.MailDataList.push_back(std::make_shared<MailData>());
	player.BuildingData.AcademyData.RecruitTime = now.AddDays(-30);
	const Ref<QuestStatus> &quest = *std::find_if(player.QuestStatusList.begin(), player.QuestStatusList.end(), [](auto &status) {
		return status->Type == "Daily" && !status->Description.empty();
	});
	auto taken = std::make_shared<QuestData>();
	taken->Index = quest->Index;
	taken->Type = "Daily";
	taken->Condition = "TestCounter";
	// Progress is counted from StartValue. With the counter at 5 plus the quest's value, the
	// progress is exactly the value, which completes the quest.
	taken->StartValue = 5;
	player.QuestDataList.push_back(taken);
	player.AnalyticsStatus["TestCounter"] = 5 + quest->Value;
	frame->RedDotSetting();
	EXPECT_TRUE(dot("Group_Right/Mail") && dot("Group_Right/Event") && dot("Group_Quest") && dot("Group_Center/Academy"));
	// An entry under the quest's own index means that its reward was taken today, so the dot goes
	// out although the quest is still complete.
	seen[quest->Index] = 1;
	frame->Quest_ReddotSetting();
	EXPECT_FALSE(dot("Group_Quest"));

	// Step 19 still shows the button and step 20 ends it.
	for(auto [steps, shown] : {std::pair(19, true), {20, false}}) {
		player.AnalyticsStatus["BattleFront(1-3)"] = 1;
		player.PlayerData.PlayerEventList["TaskForce"] = steps;
		frame->RedDotSetting();
		EXPECT_EQ(IsShown("Lobby/Group_Left/Group/Retention_00"), shown);
	}
	// The boost lasts three days from its last start: at 2.9 it shows, at exactly 3.0 it is over.
	for(auto [days, shown] : {std::pair(2.9, true), {3.0, false}}) {
		player.ServerRefreshData.EventBuffNum = player.Event.BoostEventStatusList[0]->Number;
		player.ServerRefreshData.EventBuffLastTime = World::Get().Clock.UtcNow().AddDays(-days);
		frame->RedDotSetting();
		EXPECT_EQ(IsShown("Lobby/Group_Left/Group/BoostEvent"), shown);
	}
}

TEST_F(LobbyHomeTest, TheDaysLimitsAreAskedForOnce)
{
	// The last check was 30 hours ago. It moves on by 24 hours and not to the present, so it ends
	// up 6 hours back and the hour of the daily change is kept.
	DateTime last = World::Get().Clock.UtcNow().AddHours(-30);
	player.LimitData.DailyLimit.LastCheckTime = last;
	// In any window but the lobby itself the check waits, even when it is due.
	frame->CurrentWindow = "Lobby_Dockyard";
	m_World->Frame();
	EXPECT_FALSE(frame->isLimitCheck);
	frame->CurrentWindow = "Lobby";
	m_World->Frame();
	EXPECT_TRUE(frame->isLimitCheck);
	EXPECT_EQ(player.LimitData.DailyLimit.LastCheckTime, last.AddHours(24));
	// Input stays locked until the answer is in, which the last line waits for.
	EXPECT_TRUE(frame->IsInputLocked());
	EXPECT_TRUE(RunUntil([this] { return !frame->isLimitCheck && !frame->IsInputLocked(); }));
}

// The event board as far as its clocks need it.
TEST_F(LobbyHomeTest, TheEventTabClosesWhenNoListedEventRuns)
{
	frame->RT_Event = BuildTree(R"(<o name="Event"><o name="Image_Popup"><o name="Group_Event">
		<o name="Group_Type"> <o name="Attendance"/> <o name="LimitEvent"> <Image/> <o name="Image_RedDot"/> <o name="Text"> <Text/> </o> </o> </o>
		<o name="Group_Boost"><o name="Image_TopBG"><o name="Text_Time"> <Text/> </o></o></o>
		</o></o></o>)",
	                            frame->RT_Lobby);
	Obj tab = frame->RT_Event->Find("Image_Popup/Group_Event/Group_Type/LimitEvent");
	auto event = [](const char *start, const char *end) {
		auto made = std::make_shared<EventStatus_Basic>();
		made->StartDate = start;
		made->EndDate = end;
		return made;
	};
	Records<EventStatus_Basic> &events = player.Event.EventStatusList;
	// Only the third event keeps the tab open. The others have no dates, lie in the past or lie
	// ahead, and none of them counts as running.
	events = {event("", ""), event("20260101", "20260102"), event("20260430", "20260501"), event("20270101", "20270102")};
	frame->CurrentWindow = "Lobby_Event";
	frame->RT_Event_EventTypeSelect = frame->RT_Event->Find("Image_Popup/Group_Event/Group_Boost");
	m_World->Frame();
	EXPECT_TRUE(tab->Get<Image>()->IsTouchable());
	// Moving the end back by one day closes the event, and the next frame must notice it without a
	// refresh being called.
	events[2]->EndDate = "20260430";
	m_World->Frame();
	EXPECT_FALSE(tab->Get<Image>()->IsTouchable());
	EXPECT_FALSE(tab->Find("Image_RedDot")->IsActiveSelf());
}
