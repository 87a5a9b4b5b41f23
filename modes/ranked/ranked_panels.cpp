// The panels before and after a season's play, and the rewards.

#include "modes/ranked/ranked_panels.h"

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/kit/gain_effect.h"
#include "core/kit/tween_ui.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/prices.h"
#include "modes/ranked/awaited_writes.h"
#include "specs/ship_spec.h"

namespace {

constexpr int kPlacementBattles = 3;
constexpr int kTiers = 5, kTopRank = 7;
constexpr float kColumnGap = 8;

const BattlePvp &Table() { return Tables().BattlePvp; }
PvpInfo &State() { return Player().PvpInfoData; }

// Copies of the first child are made as they are needed, and kept.
Obj ChildAt(const Obj &parent, int place)
{
	// Child 0 is the pattern, so the parent must have one. The count is read after the clone has
	// joined, so a clone's number is its place: with one child, place 2 adds numbers 1 and 2.
	while(parent->ChildCount() <= place)
		Clone(parent->GetChild(0), parent)->SetName(Numbered(parent->ChildCount() - 1));
	return parent->GetChild(place);
}

// The row centres its slots by itself.
void ShowRewardRow(const Obj &row, const OrderedMap<int> &rewards)
{
	// Slots are kept between calls, so a longer list shown earlier would leave its tail visible.
	for(const Obj &slot : row->Children())
		slot->SetActive(false);
	for(int place = 0; const auto &[index, count] : rewards)
		if(const Ref<MaterialStatus> &material = FindIndex(Tables().MaterialStatusList, index)) {
			// The place moves on for known materials alone, so an unknown one leaves no gap.
			const Obj slot = ChildAt(row, place++);
			slot->SetActive(true);
			ShowGoods(slot, index, Format(count, "n0"));
			SetText(slot, "Name", MaterialName(*material));
		}
}

void Celebrate(const Obj &rewards)
{
	PlaySound("SFX_Acquired");
	for(const Handle<GainEffect> &effect : rewards->GetAllBelow<GainEffect>())
		effect->Play();
}

void ShowRank(const Obj &block, int rankMain, int rankSub, std::string points)
{
	block->Find<Image>("Icon")->SetSprite(Table().GetRankIcon(rankMain));
	SetText(block, "Rank", Table().GetRankTierName(rankMain, rankSub));
	SetText(block, "Point", std::move(points));
}

void ShowLadderRow(const Obj &block, int number)
{
	const BattlePvp_RankUp &row = Table().GetRankRow(number);
	ShowRank(block, row.RankMain, row.RankSub, LocalizationText("UI_Menu_PvP_Season_Battle_CurrentPoints", row.Score));
}

void ShowRankColumn(const Obj &column, int first)
{
	// Rows run downwards from the best: `first` is the rank's tier 1, and first + 4 its lowest
	// tier.
	const BattlePvp_RankUp &top = Table().GetRankRow(first);
	// From the score of the rank's lowest tier to one point below the lowest tier of the rank
	// above. For first = 5 that is row 9 to row 4: scores of 2000 and 3000 would give 2000 to
	// 2999. The top rank has no rank above it, and first - 1 would be -1, hence the open range.
	const std::string range = top.RankMain >= kTopRank ? Format(top.Score, "n0") + "+"
	                                                   : Format(Table().GetRankRow(first + kTiers - 1).Score, "n0") + " ~ " +
	                                                             Format(Table().GetRankRow(first - 1).Score - 1, "n0");
	column->Find<Image>("Icon")->SetSprite(Table().GetRankIcon(top.RankMain));
	SetText(column, "Tier", Table().GetRankMain(top.RankMain));
	SetText(column, "Point", LocalizationText("UI_Menu_PvP_Season_Point", range));
	ShowGoods(column->Find("RankUpReward"), top.RankUpRewardIndex, Format(top.RankUpRewardValue));
	for(int tier = 1; tier <= kTiers; tier++) {
		const Obj line = column->Find(Format(tier));
		const BattlePvp_RankUp &row = Table().GetRankRow(first + tier - 1);
		SetText(line, "Name", Table().GetRankSub(top.RankMain, tier));
		for(size_t i = 0; const char *name : {"Reward01", "Reward02"}) {
			Show(line, name, i < row.SeasonRewardIndex.size());
			// A row may carry fewer than two rewards, and its spare slot was hidden above; the
			// value list must be as long as the index list, or at() throws.
			if(i < row.SeasonRewardIndex.size())
				ShowGoods(line->Find(name), row.SeasonRewardIndex[i], Format(row.SeasonRewardValue.at(i), "n0"));
			i++;
		}
	}
}

} // namespace

// --- Shared pieces

void FadeGroup::Init(Obj root)
{
	m_Root = root;
	SetOpen(false);
}

bool FadeGroup::IsOpen() const { return m_Root->Get<CanvasGroup>()->IsInteractable(); }

void FadeGroup::SetOpen(bool isOpen)
{
	const Handle<CanvasGroup> group = m_Root->Get<CanvasGroup>();
	group->SetAlpha(isOpen ? 1 : 0);
	group->SetInteractable(isOpen);
	group->SetReceivesTouches(isOpen);
}

void FadeGroup::Fade(bool isOpen)
{
	// Lets Open and Close be repeated: ClosePanels calls Close on all four panels, and those
	// already closed do not flash.
	if(isOpen == IsOpen())
		return;
	// Input changes at once and the alpha follows by tween, so a panel on its way out takes no
	// more touches and IsOpen is already false.
	SetOpen(isOpen);
	const float target = isOpen ? 1 : 0;
	m_Root->GetAbove<TweenUI>()->SetTweenAlpha(m_Root->Get<CanvasGroup>(), true, 1 - target, target, 0, Manager_UI::kFade);
}

void ShowGoods(const Obj &slot, const std::string &material, std::string count)
{
	ShowMaterialIcon(slot, "Icon", material);
	SetText(slot, "Count", std::move(count));
}

void ShowSeasonRewards(const Obj &scroll)
{
	const Obj content = scroll->Find("Content");
	// Five rows make a column, so 35 rows give 7; rows short of a full rank are left out.
	const int columns = int(Table().RankUp.size()) / kTiers;
	const Vec2 origin = content->GetChild(0)->Layout()->GetAnchoredPosition();
	const float step = content->GetChild(0)->Layout()->GetWidth() + kColumnGap;
	// With a column 200 wide the step is 208, and three columns make 3 * 208 + 8 = 632.
	content->Layout()->SetSize({float(columns) * step + kColumnGap, content->Layout()->GetHeight()});
	for(int place = 0; place < columns; place++) {
		const Obj column = ChildAt(content, place);
		// Counted from the first column, which moves by 0 and so keeps its place however often
		// this is drawn.
		column->Layout()->SetAnchoredPosition(origin + Vec2(float(place) * step, 0));
		ShowRankColumn(column, place * kTiers);
	}
}

std::string PointsText(int score) { return LocalizationText("UI_Menu_PvP_Season_Point", Format(score, "n0")); }

std::string FleetText()
{
	// Fleets count from 0, but the player reads them from 1.
	return LocalizationText("UI_Menu_PvP_Season_Lobby_LeaderSquad", State().Player.FleetInfo.FleetNum + 1);
}

// --- Before the season

void InfoUI::Refresh() const
{
	SetText(m_Root, "Type", Table().GetSeason());
	SetText(m_Root, "Schedule/Time", Table().GetSchedule());
	SetText(m_Root, "Rules/Description", Table().GetRule());
	Show(m_Root, "Rewards/Preseason", Table().IsPreseason());
	Show(m_Root, "Rewards/Season", !Table().IsPreseason());
	if(!Table().IsPreseason())
		ShowSeasonRewards(m_Root->Find("Rewards/Season/Scroll View"));
}

void PlacementUI::Refresh() const
{
	PvpOpponentStatus &card = State().Player;
	const Obj check = m_Root->Find("Check"), result = m_Root->Find("Result");
	check->SetActive(!card.PlacementComplete);
	result->SetActive(card.PlacementComplete);
	if(card.PlacementComplete) {
		ShowRank(result->Find("StartingRank"), card.RankMain, card.RankSub, Format(card.RankScore, "n0"));
		return ShowGoods(result->Find("RankReward/RankUpReward"), card.GetRankRow().RankUpRewardIndex,
		                 Format(card.GetPlacementReward()));
	}
	// Row numbers fall as ranks rise, so each win moves the start one row up. With RankMaxNum 34
	// and two wins that is row 32, and one more win would lead to row 31, shown as the bonus.
	ShowLadderRow(check->Find("StartingRank"), card.RankMaxNum - card.WinCount);
	ShowLadderRow(check->Find("BonusRank"), card.RankMaxNum - card.WinCount - 1);
	SetText(check, "SelectSquadron/Text", FleetText());
	SetText(check, "Join/BattleScore/Value", Format(card.GetBattleScore()));
	SetText(check, "Join/BattleCount",
	        LocalizationText("UI_Menu_PvP_Season_Placement_Battle", kPlacementBattles - card.BattleCount));
}

// It has no write of its own: the back end pays when it finds the card's flag set.
void PlacementUI::PayReward() const
{
	PvpOpponentStatus &card = State().Player;
	// The old flag decides and the new one is set in the same step, so reopening the panel pays
	// nothing more. It has to be set before RequestResistData, which registers the state.
	if(std::exchange(card.PlacementCompleteReward, true))
		return;
	Celebrate(m_Root->Find("Result"));
	State().RequestResistData();
	Manager_UI::Instance()->ResourceChange(Table().GetRankRow(0).RankUpRewardIndex, card.GetPlacementReward(), true, false);
}

// --- After it

void EndUI::Refresh() const
{
	const PvpOpponentStatus &card = State().Player;
	const bool hasPlayed = Player().PvpInfoInit && State().GetSeasonPlayCheck();
	SetText(m_Root, "Type", Table().GetSeason());
	Show(m_Root, "NoneRecord", !hasPlayed);
	Show(m_Root, "Record", hasPlayed);
	Show(m_Root, "Reward", hasPlayed);
	Show(m_Root, "Preseason", hasPlayed && Table().IsPreseason());
	Show(m_Root, "Season", hasPlayed && !Table().IsPreseason());
	Show(m_Root, "Claim", hasPlayed && !State().SeasonRewardClaim);
	if(!hasPlayed)
		return;
	const auto &bestShip = FindIndex(Tables().ShipSpecStatusList, card.BestShip);
	SetText(m_Root, "Record/WinRateValue", card.GetWinRate_Rate_WinBattleCount());
	SetText(m_Root, "Record/MVPTarget", bestShip ? LocalizationText(bestShip->NameIndex) : "-");
	SetText(m_Root, "Preseason/Score", PointsText(card.RankScore));
	SetText(m_Root, "Season/Score", PointsText(card.RankScore));
	SetText(m_Root, "Season/Tier", Table().GetRankTierName(card));
	m_Root->Find<Image>("Season/Icon")->SetSprite(Table().GetRankIcon(card));
	ShowRewardRow(m_Root->Find("Reward"), State().GetSeasonReward());
}

void EndUI::Claim() const
{
	Celebrate(m_Root->Find("Reward"));
	// false marks the claim by button; SettleEndedSeason passes true for an older season.
	State().SetSeasonReward(false);
	Show(m_Root, "Claim", false);
}

// --- Rewards

void Popup_RewardUI::RefreshReward_Check()
{
	PvpInfo &state = State();
	// Asked every step while a panel is on show, so it leaves early when nothing is pending.
	if(state.GetRefresh_RewardListCount() == 0)
		return;
	const bool isRankUp = state.GetRefresh_RewardType() == "RankUp";
	SetText(m_Root, "Frame/Top/Text_Title",
	        LocalizationText(isRankUp ? "UI_Menu_PvP_Season_RankUpReward" : "UI_Menu_PvP_Season_Rewards"));
	// The list is read before CreditPendingRewards settles it.
	ShowRewardRow(m_Root->Find("Frame/Rewards"), state.GetRefresh_RewardList());
	CreditPendingRewards();
	Open();
	Celebrate(m_Root);
}

void Popup_RewardUI::Close()
{
	// Hides FadeGroup::Close and adds the sound; Manager_UI_PVP::Close calls the base and stays
	// silent.
	PlaySound();
	FadeGroup::Close();
}
