/*
 * Opens the lobby's panels for mail, options, events, reviews and quests the way the scene does,
 * and checks what they show and which writes they queue. Handlers are called by name or buttons
 * are clicked by path, and the results are read from the panel's texts, the player's records and
 * SendDataList. Where an animation plays, time has to pass before the next step.
 */
#include "backend/answer_views.h"
#include "backend/manager_ad.h"
#include "engine/data/json.h"
#include "engine/draw/environment.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"
#include "rules/common_writes.h"
#include "rules/event_rewards.h"
#include "rules/mail.h"
#include "rules/resources.h"
#include "tests/lobby/lobby_run.h"

namespace {

class Panels : public LobbyRun {
protected:
	// Takes the handler as text, with any argument in brackets, as in Option_Graphic(2).
	void Call(const std::string &handler) { CallHandlers("Manager_UI." + handler, frame->GetObject()); }
	void Press(const std::string &path) { frame->Find<Button>(path)->Click(); }
	size_t OptionWrites() const
	{
		return size_t(
		        std::ranges::count_if(player.SendDataList, [](const auto &write) { return kOptionsWrite.Matches(*write); }));
	}
	const std::string rows = "Popup_Mail/Image_Popup/ScrollView/Viewport";
};

TEST_F(Panels, ThreeHundredMailsShareAScreenfulOfCells)
{
	for(int count = 1; count <= 300; count++)
		SendMail({}, "Material", "Resource_001", count, WriteTime());
	Call("Mail_Start");
	const Handle<RecyclingList> list = frame->Find<RecyclingList>("Popup_Mail/Image_Popup/ScrollView");
	for(int step = 100; step >= 0; step--) {
		list->SetNormalisedPosition({0, float(step) / 100});
		m_World->Frame();
	}
	// The mails carry the counts 1 to 300 in the order they were sent. Row 299 shows 1, so the
	// newest comes first and the scroll has reached the oldest.
	EXPECT_EQ(TextOf(rows + "/299/Image_BG/Group_Material/Text"), "1");
	EXPECT_LE(frame->Find(rows)->ChildCount(), 8);
}

TEST_F(Panels, AnExpiredMailIsShownWholeAndStays)
{
	SendMail({}, "Material", "Resource_001", 77, WriteTime());
	// The mail just sent is first in the list, so it is also row 000 below.
	player.MailDataList[0]->LimitTime = WriteTime().AddHours(-1);
	const size_t mails = player.MailDataList.size();
	Pass(2);
	Call("Mail_Start");
	EXPECT_EQ(TextOf(rows + "/000/Image_TopBG/Text_RemainTime"), "0:00:00");
	EXPECT_EQ(TextOf(rows + "/000/Image_BG/Group_Material/Text"), "77");
	// With no call under way, the click cannot be turned down for being too early, so the mail
	// stays because it has expired.
	ASSERT_TRUE(player.CurFunctionName.empty());
	Press(rows + "/000/Image_BG/Group_Material");
	EXPECT_EQ(player.MailDataList.size(), mails);
}

TEST_F(Panels, DrawingTheOptionsQueuesNothingAndAllChangesShareOneWrite)
{
	// A volume other than the default gives Option_Default something to change.
	player.OptionData.MusicVolume = 30;
	Call("Option_Start");
	Press("Popup_Option/Image_Popup/Image_TopBG/Performance");
	// Filling the controls with the present values must not count as the player changing them.
	EXPECT_EQ(OptionWrites(), 0u);
	Call("Option_Default");
	EXPECT_EQ(player.OptionData.MusicVolume, 100);
	EXPECT_EQ(OptionWrites(), 1u);
	Call("Option_Graphic(2)");
	Call("Option_PostProcessing(true)");
	ASSERT_EQ(OptionWrites(), 1u);
	// The one waiting write carries the options as they are after the last change, not as they
	// were when it was queued.
	EXPECT_EQ(WaitingWrite(kOptionsWrite)->Value["OptionData"], ToJson(player.OptionData));

	ASSERT_EQ(GetDrawQuality().level, 2);
	Call("Option_Default");
	EXPECT_EQ(GetDrawQuality().level, player.OptionData.GraphicQuality);
	// The default must differ from 2, or the check above would hold even if nothing had been
	// applied.
	EXPECT_NE(player.OptionData.GraphicQuality, 2);
}

TEST_F(Panels, AnEventOfThingsToPickHasItsPageAndItsPopup)
{
	const std::string events = "Popup_Event/Image_Popup/Group_Event/", page = events + "Group_LimitEvent/Group_ObjPick";
	EventStatus_Basic &event = *RunningEvent(WriteTime());
	event.EventType = "ObjPick";
	player.PlayerData.PlayerEventList[event.Index] = 1234;
	Call("Event_Start");
	Press(events + "Group_Type/LimitEvent");
	Pass(0.3);
	EXPECT_TRUE(IsShown(page) && !IsShown(events + "Group_LimitEvent/Group_PointAcc"));
	EXPECT_EQ(TextOf(page + "/Image_Point/Text"), "1,234");
	// The time left is counted in whole hours, without days: 491 hours are more than 20 days.
	EXPECT_TRUE(TextOf(page + "/Image_TopBG/Text_Time").starts_with("491:59:"));
	Press(page + "/Detail");
	Pass(0.3);
	EXPECT_EQ(frame->CurrentWindow, "Lobby_Event_ObjPick");
	// Back closes only the popup; the event page beneath it stays open.
	frame->BackButton();
	Pass(0.5);
	EXPECT_TRUE(IsShown(page) && !IsShown("Popup_ObjPick"));
}

// The page is a setting, and there is none yet.
TEST_F(Panels, FiveStarsPromiseAReviewOnlyWhereThereIsAPageForIt)
{
	const std::string button = "ReviewPopup/Image_Popup/Image_Review/Text", asks = TextOf(button);
	Call("ReviewStarClick(5)");
	Call("ReviewClick");
	EXPECT_EQ(TextOf(button), asks);
	// The component is found by its type name and its field is set through the type's record, so
	// the test needs no header for it.
	for(const Handle<Component> &component : World::Get().FindComponents<Component>())
		if(const RecordType *fields = component->GetType().fields; component->GetType().name == "ReviewPrompt")
			*static_cast<std::string *>(fields->Find("StorePage")->In(component.get())) = "https://kelvarin.example";
	Call("ReviewClick");
	EXPECT_EQ(TextOf(button), "Write a review");
}

TEST_F(Panels, AnAdIsCreditedOnceADay)
{
	const int gold = ResourceCount("Resource_001");
	frame->QuestAdsIndex = "Ads_01";
	// The same answer arrives twice, but the reward of 1500 is added once.
	RefreshTarget::Run("Quest");
	RefreshTarget::Run("Quest");
	EXPECT_EQ(ResourceCount("Resource_001"), gold + 1500);
}

TEST_F(Panels, WhoeverMaySkipAdsGetsTheQuestsRewardWithoutOne)
{
	NewObject("Manager_Ad")->Add<Manager_Ad>();
	// The timer has an hour left to run, which is what gives the right to skip.
	player.TimerGroupList.push_back(std::make_shared<TimerGroup>(TimerGroup{"AdsSkip", "", "Limit", WriteTime().AddHours(1)}));
	Call("QuestOpen");
	Press("Popup_Quest/Image_Popup/Image_TopBG/Ads");
	Pass(0.3);
	Press("Popup_Quest/Image_Popup/Group_Ads/00/Group_Ads/Image_Active");
	// The write for the reward is queued right after the click, with no ad started.
	EXPECT_TRUE(WaitingWrite(kQuestAdWrite));
	EXPECT_FALSE(Manager_Ad::Instance()->isAds);
}

} // namespace
