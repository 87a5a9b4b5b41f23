// The quests' three boards: the day's and the week's with their chests, and the one for ads.

#include "backend/answer_views.h"
#include "backend/manager_ad.h"
#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/kit/on_tap.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/scroll.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/input_hold.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/window_clock.h"
#include "lobby/panels/reward_tiles.h"
#include "rules/common_writes.h"
#include "rules/quests.h"

// Draws the quest boards and pays out what is claimed on them. The lobby's RT_Quest_TypeSelect
// holds the selected tab, whose name decides the rows, the icons and the time to the reset. Quests
// and chests are claimed on the device first, through Claim, which queues the write. An ad quest
// goes the other way: QuestAds notes its index and starts the ad, and CreditAd claims it once the
// back end has answered.
class QuestBoard : public Component {
public:
	void QuestOpen();
	void Quest_TypeClick(Obj Target);
	void QuestRefresh(); // the selected board
	void QuestConfirm(Obj Target);
	void QuestRewardClick(Obj Target);
	void QuestAds(Obj Target);

private:
	std::optional<QuestGoods> Claim(const QuestStatus &quest); // see ClaimQuest
};

COMPONENT(QuestBoard)
HANDLERS(QuestBoard, QuestOpen, Quest_TypeClick, QuestConfirm, QuestRewardClick)

namespace {

constexpr int kQuestRows = 14, kChests = 5, kChestGoods = 3, kAdRows = 6, kAdGoods = 2;
constexpr int kAnchorsPerSegment = 20;
constexpr const char *kAdSlot = "QuestComplete";

Obj Window() { return Lobby().Find("Popup_Quest/Image_Popup"); }
// Needs a selected tab, as the name is read through it; QuestRefresh and ShowTimeToReset test for
// one before they call this.
const std::string &Board() { return Lobby().RT_Quest_TypeSelect->GetName(); }
const char *AnchorIcon() { return Board() == "Daily" ? "Icon_Anchor" : "Icon_GoldAnchor"; }
const char *ChestIcon() { return Board() == "Daily" ? "UI_IMG_Resource_Cargo_Small" : "UI_IMG_Resource_Cargo"; }

// Of the elements named `prefix` and a number, as many show as there are rows.
template<class Draw>
void ShowRows(const Obj &root, const std::string &prefix, int places, const Records<QuestStatus> &rows, Draw draw)
{
	// Elements without a row are hidden, and rows beyond `places` aren't drawn. The name's number
	// is the place in the records, which the tap handlers read back.
	for(int place = 0; place < places; place++) {
		const Obj element = root->Find(prefix + Numbered(place));
		element->SetActive(place < std::ssize(rows));
		if(element->IsActiveSelf())
			draw(element, *rows[size_t(place)]);
	}
}

void ShowRewards(const Obj &root, const std::string &prefix, int places, const QuestStatus &quest)
{
	const QuestGoods goods = GoodsOf(quest);
	for(int place = 0; place < places; place++) {
		const Obj tile = root->Find(prefix + Numbered(place));
		tile->SetActive(place < std::ssize(goods.Indexes));
		if(tile->IsActiveSelf())
			ShowRewardToLookAt(tile, goods.Indexes[size_t(place)], goods.Counts[size_t(place)]);
	}
}

void ShowChest(const Obj &tile, const QuestStatus &chest)
{
	SetPicture(tile, "Image_Icon", "ui_material", ChestIcon());
	SetText(tile, "Text", Format(chest.Value, "n0"));
	// The line covers the last 20 anchors before the chest: one at 60 with 50 reached lacks 10 and
	// fills 10 of 20. Progress beyond the chest counts as nothing lacking, so the line stays at 20
	// of 20.
	SetFill(tile, "Image_LineFG", kAnchorsPerSegment - std::max(0, chest.Value - QuestProgress(chest)), kAnchorsPerSegment);
	ShowClaim(tile, CanClaimQuest(chest), IsQuestClaimed(chest));
}

void ShowQuest(const Obj &row, const QuestStatus &quest)
{
	// Held between 0 and the goal, so 7 of 5 reads as 5/5.
	const int progress = std::clamp(QuestProgress(quest), 0, quest.Value);
	SetText(row, "Text", LocalizationText(quest.Description));
	SetText(row, "Text_Value", Format(progress, "n0") + "/" + Format(quest.Value, "n0"));
	SetFill(row, "Image_FG", progress, quest.Value);
	SetPicture(row, "Material/Image_Icon", "ui_general", AnchorIcon());
	SetText(row, "Material/Text", Format(Nearest(quest.RewardCount, 0), "n0"));
	ShowClaim(row->Find("Material"), CanClaimQuest(quest), IsQuestClaimed(quest));
}

void ShowAdQuest(const Obj &row, const QuestStatus &quest)
{
	const bool isReady = Manager_Ad::Instance() && Manager_Ad::Instance()->isAdsReady(kAdSlot);
	SetText(row, "Text", LocalizationText(quest.Description));
	ShowRewards(row, "Reward", kAdGoods, quest);
	// The button goes inactive when no ad is ready as well as when the quest is claimed, but the
	// cover marks only a claimed one.
	ShowFaces(row->Find("Group_Ads"), isReady && !IsQuestClaimed(quest));
	Show(row, "Image_Cover", IsQuestClaimed(quest));
	OnTap(row, "Group_Ads/Image_Active", [row] { Screen<QuestBoard>()->QuestAds(row); });
}

void ShowGained(const QuestGoods &goods) { MaterialResultSetting(goods.Indexes, goods.Counts); }

// The board may be closing.
Routine ShowGainedByAd(QuestGoods goods)
{
	// The routine has its own copy of the goods, because CreditAd has returned by the time the
	// windows come to rest.
	co_await While(AreWindowsMoving);
	ShowGained(goods);
}

// The back end has paid for the ad; now the device does.
void CreditAd(const std::string &)
{
	Manager_Playfab &player = *Manager_Playfab::Instance();
	// Settled before the quest is looked up, so the credit doesn't stay open when there is no
	// quest to claim.
	player.SettleCredit(kAdSlot);
	// The answer's text isn't used; the quest is the one whose index QuestAds left in the lobby.
	const Ref<QuestStatus> quest = Screen<QuestBoard>() ? FindIndex(player.QuestStatusList, Lobby().QuestAdsIndex) : nullptr;
	if(!quest) {
		player.RecordsInDoubt = true; // the lobby that knew the quest is gone
		return;
	}
	// The gain is shown only if the claim is accepted, while resources and board are redrawn
	// either way.
	if(ClaimAdQuest(*quest, WriteTime()))
		Lobby().StartRoutine(ShowGainedByAd(GoodsOf(*quest)));
	Lobby().ResourceRefresh();
	Screen<QuestBoard>()->QuestRefresh();
}

void ShowTimeToReset()
{
	if(!Lobby().RT_Quest_TypeSelect)
		return;
	const LimitData &limits = Player().LimitData;
	// Counted from the last check, seven days for the weekly board and one day for the others, so
	// the ads board resets with the day's.
	const DateTime reset =
	        Board() == "Weekly" ? limits.WeeklyLimit.LastCheckTime.AddDays(7) : limits.DailyLimit.LastCheckTime.AddDays(1);
	SetText(Window(), Board() == "Ads" ? "Group_Ads/Text_LeftTime" : "Group_Quest/Text_LeftTime",
	        LocalizationText("UI_Quest_Reset") + " : " + LongClock(reset.SecondsSince(World::Get().Clock.UtcNow())));
}

const WindowClock s_Clock("Lobby_Quest", ShowTimeToReset);
const RefreshTarget s_AdPaid(60, "Quest", CreditAd);
const TrueRecordsView s_TrueRecords([] {
	// While the answer for an ad is still awaited, the credit is left for CreditAd to settle.
	if(!Manager_Playfab::Instance()->IsAwaitingAnswer(kQuestAdWrite))
		Manager_Playfab::Instance()->SettleCredit(kAdSlot);
	if(Screen<QuestBoard>())
		Screen<QuestBoard>()->QuestRefresh();
});
const BackRow s_Board(0, "Quest", {.closes = "Popup_Quest"});
const BackRow s_Preview(5, "QuestReward", {.closes = "Popup_QuestReward", .topBar = false});

} // namespace

void QuestBoard::QuestOpen()
{
	// Cleared so that Quest_TypeClick sees a switch and draws the board even if Daily was selected
	// when the popup was last open.
	Lobby().RT_Quest_TypeSelect = nullptr;
	Lobby().OpenPopup("Quest", Find("Popup_Quest"));
	Lobby().Quest_ReddotSetting();
	Quest_TypeClick(Window()->Find("Image_TopBG/Daily"));
}

void QuestBoard::Quest_TypeClick(Obj Target)
{
	PlaySound();
	// Stores the new tab and compares the old one in one step. A tap on the selected board ends
	// here, without a redraw.
	if(std::exchange(Lobby().RT_Quest_TypeSelect, Target) == Target)
		return;
	for(const char *board : {"Daily", "Weekly", "Ads"})
		DrawTab(Target->GetParent()->Find(board), Board() == board ? TabLook::Selected : TabLook::Unselected);
	QuestRefresh();
	// The scroll position is set only on a change of board, so the redraw after a claim leaves the
	// list where the player had it.
	Window()->Find<ScrollRect>("Group_Quest/Scroll View")->SetNormalisedPosition({0, 1});
}

void QuestBoard::QuestRefresh()
{
	// True records can ask for a redraw before any board has been selected.
	if(!Lobby().RT_Quest_TypeSelect)
		return;
	const Obj quests = Window()->Find("Group_Quest"), ads = Window()->Find("Group_Ads");
	ads->SetActive(Board() == "Ads");
	quests->SetActive(Board() != "Ads");
	// The ads board has its own group and shows neither anchors nor chests, so it is finished
	// here.
	if(Board() == "Ads")
		return ShowRows(ads, "", kAdRows, QuestsOf("Ads"), ShowAdQuest);
	SetPicture(quests, "Image_Point/Image_Icon", "ui_general", AnchorIcon());
	SetText(quests, "Image_Point/Text", Format(AnchorsOf(Board()), "n0"));
	ShowRows(quests, "Reward_", kChests, ChestsOf(Board()), ShowChest);
	ShowRows(quests, "Scroll View/Content/", kQuestRows, QuestsOf(Board()), ShowQuest);
}

std::optional<QuestGoods> QuestBoard::Claim(const QuestStatus &quest)
{
	const std::optional<QuestGoods> arrived = ClaimQuest(quest, WriteTime());
	if(!arrived)
		return arrived;
	// The claim counts even if only part of the goods arrived: two out of three bring up the
	// notice, and the write is queued all the same.
	if(arrived->Indexes.size() < GoodsOf(quest).Indexes.size())
		Toast("UI_Menu_Mail_Full_Notice");
	QueueWrite(kQuestWrite, {{"Type", quest.Type}, {"TargetIndex", quest.Index}});
	PlaySound("SFX_Acquired");
	Lobby().ResourceRefresh();
	Lobby().Quest_ReddotSetting();
	QuestRefresh();
	return arrived;
}

void QuestBoard::QuestConfirm(Obj Target)
{
	// The row's number is its place in the same list that ShowRows drew from, and at() throws if
	// it is out of range.
	if(Claim(*QuestsOf(Board()).at(size_t(NumberOf(Target)))))
		Target->Find<GainEffect>("Material/FX_UI_AcquireResource")->Play();
}

// A chest that can't be opened shows what it holds.
void QuestBoard::QuestRewardClick(Obj Target)
{
	const std::string &name = Target->GetName();
	// The place follows the underscore in the tile's name: a name ending in "_03" gives 3.
	const Ref<QuestStatus> chest = ChestsOf(Board()).at(std::stoul(name.substr(name.find('_') + 1)));
	if(const std::optional<QuestGoods> arrived = Claim(*chest))
		return ShowGained(*arrived);
	PlaySound();
	const Obj preview = Find("Popup_QuestReward");
	SetPicture(preview, "Image_Popup/Image_Icon", "ui_material", ChestIcon());
	ShowRewards(preview, "Image_Popup/Group_Slot/", kChestGoods, *chest);
	Lobby().OpenPopup("QuestReward", preview);
}

void QuestBoard::QuestAds(Obj Target)
{
	const Ref<QuestStatus> quest = QuestsOf("Ads").at(size_t(NumberOf(Target)));
	// A second ad before the first one's answer would overwrite QuestAdsIndex, and CreditAd would
	// then claim the wrong quest.
	if(IsQuestClaimed(*quest) || Manager_Playfab::Instance()->IsAwaitingAnswer(kQuestAdWrite))
		return;
	// Noted before the ad starts, because CreditAd has no other way to learn which quest was
	// meant.
	Lobby().QuestAdsIndex = quest->Index;
	Lobby().AdsStart(kAdSlot);
}
