// The panel on which a season is played, and its popups.

#include "backend/manager_playfab.h"
#include "core/kit/elements.h"
#include "core/records/goods.h"
#include "core/texts/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/resource_view.h"
#include "modes/ranked/awaited_writes.h"
#include "modes/ranked/manager_ui_pvp.h"
#include "rules/ranked.h"
#include "rules/resources.h"

namespace {

// The last step differs from the others: its row offers several goods, so the track draws none for
// it and a popup lists them.
constexpr int kStreakSteps = int(std::size(PvpInfo::kStreakSteps)), kLastStep = kStreakSteps - 1;
constexpr int kLastStepChoices = 5, kBoardRows = 50;
constexpr float kDimmed = 0.6f;
constexpr double kTickSeconds = 0.1;
constexpr std::pair<const char *, MainCategory> kShipCounts[] = {{"Fleet/CV_Count", MainCategory::CV},
                                                                 {"Fleet/BB_Count", MainCategory::BB},
                                                                 {"Fleet/CA_Count", MainCategory::CL},
                                                                 {"Fleet/DD_Count", MainCategory::DD}};

const BattlePvp &Table() { return Tables().BattlePvp; }
PvpInfo &State() { return Player().PvpInfoData; }

// A battle and a search each cost one, and the slots are about to change while a search is awaited.
bool CanSpendBattle() { return State().GetBattleActive() && !IsAwaited(kRankedSearch); }

// A number past the end counts as not waiting, and so does a negative one, which the cast turns
// into a huge index.
bool Waits(const std::vector<bool> &flags, int number) { return size_t(number) < flags.size() && flags[size_t(number)]; }

// Even a defeat brings points against somebody far above.
std::string Signed(int points) { return (points > 0 ? "+" : "") + Format(points); }

// Named by the wins the step asks for, not by its index. The track is drawn and a pressed button
// is traced back to its step through this same name.
std::string StepName(int step) { return "Reward" + Numbered(PvpInfo::kStreakSteps[step]); }

const BattlePvp_WinStreak &StreakRow(int step) { return *Table().WinStreak.at(size_t(step)); }

// --- Cards, in a slot or on a board

void ShowUser(const Obj &row, const PvpOpponentStatus &card)
{
	row->Find<Image>("User/Icon")->SetSprite(card.GetPlayerIcon());
	row->Find<Image>("User/Frame")->SetSprite(card.GetPlayerFrame());
	SetText(row, "User/Name", card.PlayerName);
}

// The score comes as finished text because a board row and a slot format it differently.
void ShowFleet(const Obj &row, const PvpOpponentStatus &card, std::string battleScore)
{
	SetText(row, "Fleet/BattleScoreValue", std::move(battleScore));
	SetText(row, "Fleet/WinRateValue",
	        LocalizationText("UI_Menu_PvP_Season_Lobby_WR") + Format(card.GetWinRate() * 100, "n0") + "%");
	for(const auto &[path, category] : kShipCounts)
		SetText(row, path, Format(card.FleetInfo.GetFleetCategoryCount(category)));
}

// Without a card the row stays in the list but is blank: no pictures, and a dash in its texts.
void ShowBoardRow(const Obj &row, int season, const PvpOpponentStatus *card)
{
	// Set both ways, since the list uses its cells again: a blank row may get a cell that last
	// showed a player, and the reverse.
	for(const char *picture : {"Rank/Icon", "User/Icon", "User/Frame", "Fleet"})
		Show(row, picture, card != nullptr);
	if(!card) {
		for(const Handle<Text> &text : row->GetAllBelow<Text>(true))
			text->SetText("-");
		return;
	}
	SetText(row, "Ranking", card->GetRanking());
	// Icon and tier name are looked up for the season of the board, while a slot asks with the
	// card alone.
	row->Find<Image>("Rank/Icon")->SetSprite(Table().GetRankIcon(season, card->RankMain));
	SetText(row, "Rank/Tier", Table().GetRankTierName(season, card->RankMain, card->RankSub));
	ShowUser(row, *card);
	ShowFleet(row, *card, Format(card->GetBattleScore(), "n0"));
	SetText(row, "Score", LocalizationText("UI_Menu_PvP_Season_Battle_CurrentPoints", Format(card->RankScore, "n0")));
}

// A due button stays visible when no battle can be spent, but it is dimmed and dead. That is the
// state at the last refresh, so the press handler asks CanSpendBattle again.
void ShowChallenge(const Obj &button, bool isDue)
{
	button->SetActive(isDue);
	button->Get<CanvasGroup>()->SetAlpha(CanSpendBattle() ? 1 : kDimmed);
	button->Get<CanvasGroup>()->SetInteractable(CanSpendBattle());
}

void ShowOpponent(const Obj &slot, int number)
{
	const PvpInfo &state = State();
	// The card is used at once, so the number must be that of a slot which has an opponent.
	const Ref<PvpOpponentStatus> card = state.GetOpponent(number);
	// A bot shows neither rank nor user. Those blocks are hidden and left unfilled, while fleet,
	// reward and buttons are drawn for both kinds.
	Show(slot, "Bot", card->GetBotCheck());
	Show(slot, "Rank", !card->GetBotCheck());
	Show(slot, "User", !card->GetBotCheck());
	if(!card->GetBotCheck()) {
		Show(slot, "Rank/Icon", !Table().IsPreseason());
		slot->Find<Image>("Rank/Icon")->SetSprite(Table().GetRankIcon(*card));
		SetText(slot, "Rank/Tier", Table().IsPreseason() ? PointsText(card->RankScore) : Table().GetRankTierName(*card));
		ShowUser(slot, *card);
	}
	ShowFleet(slot, *card, Format(card->GetBattleScore()));
	ShowGoods(slot->Find("Reward"), Table().Opponent.RewardIndex, Format(Table().Opponent.RewardValue, "n0"));

	// A slot without an entry gets an empty type, which matches none of the cases below, so its
	// marks and both buttons are hidden.
	const std::string type = size_t(number) < state.OpponentBattleType.size() ? state.OpponentBattleType[size_t(number)] : "";
	const bool waits = Waits(state.OpponentBattleRewardCheck, number);
	// A win whose flag still waits offers the claim button; once the flag is down, or if there is
	// none, the reward shows as taken. A defeat shows the lost mark and Rechallenge instead.
	Show(slot, "Reward/Active", type == "Win" && waits);
	Show(slot, "Reward/Get", type == "Win" && !waits);
	Show(slot, "Reward/Lose", type == "Lose");
	Show(slot, "Win", type == "Win");
	ShowChallenge(slot->Find("Challenge"), type == "Challenge");
	ShowChallenge(slot->Find("Rechallenge"), type == "Lose");
	SetText(slot, "Challenge/Point",
	        LocalizationText("UI_Menu_PvP_Season_Lobby_ChallengePoints",
	                         Signed(state.GetOpponentBattleResultPoint(number, ObjectiveResultType::Success)),
	                         Signed(state.GetOpponentBattleResultPoint(number, ObjectiveResultType::Fail))));
}

// --- The player's own standing

void ShowOwnRank(const Obj &block)
{
	constexpr float kRounding = 0.001f; // or 53 points of a hundred would read 52
	const PvpOpponentStatus &card = State().Player;
	const Obj rank = block->Find(Table().IsPreseason() ? "Preseason" : "Season");
	Show(block, "Preseason", Table().IsPreseason());
	Show(block, "Season", !Table().IsPreseason());
	SetText(rank, "WinRateValue", card.GetWinRate_Rate_WinBattleCount());
	// In preseason only the win rate and the points are shown; tier, progress and ranking are
	// filled for a season alone.
	if(Table().IsPreseason())
		return SetText(rank, "Score", PointsText(card.RankScore));
	const float progress = std::clamp(card.GetRankScoreProgressRate(), 0.f, 1.f);
	rank->Find<Image>("Icon")->SetSprite(Table().GetRankIcon(card));
	SetText(rank, "Season", Table().GetSeason());
	SetText(rank, "Tier", Table().GetRankTierName(card));
	SetFill(rank, "Progress/ValueBar", progress);
	// The cast cuts off decimals, so the small addition lifts 52.999996 to 53. It is too small to
	// disturb the ends: a full rate gives 100.001 and reads 100, while 0.999 still reads 99.
	SetText(rank, "Progress/Value", Format(int(progress * 100 + kRounding)) + " / 100 (" + Format(card.RankScore, "n0") + ")");
	// A ranking of 0 means that there is none to show.
	SetText(rank, "RankingValue", card.Ranking > 0 ? card.GetRanking() : "-");
}

void ShowStreak(const Obj &track)
{
	const PvpInfo &state = State();
	SetText(track, "Count", LocalizationText("UI_Menu_PvP_Season_Lobby_Button_WinStreak", state.WinStreak));
	SetFill(track, "Progress/ValueBar", state.WinStreak, PvpInfo::kStreakSteps[kLastStep]);
	for(int step = 0; step < kStreakSteps; step++) {
		const Obj reward = track->Find(StepName(step));
		// Both marks need the step to be reached, so a flag alone shows nothing. If a step asked
		// for 3 wins, a streak of 2 would show neither mark; a streak of 3 shows Active while the
		// flag waits and Get afterwards.
		const bool isReached = state.WinStreak >= PvpInfo::kStreakSteps[step], waits = Waits(state.WinStreakRewardCheck, step);
		if(step < kLastStep)
			ShowGoods(reward, StreakRow(step).RewardIndex.at(0), Format(StreakRow(step).RewardValue.at(0)));
		Show(reward, "Active", isReached && waits);
		Show(reward, "Get", isReached && !waits);
	}
}

void ShowLastStepChoices(const Obj &popup)
{
	const BattlePvp_WinStreak &row = StreakRow(kLastStep);
	for(size_t i = 0; i < kLastStepChoices; i++) {
		const Obj item = popup->Find("Frame/Reward" + Numbered(int(i) + 1));
		// Items beyond the row's list are hidden. The item's own switch is asked below, because
		// the popup around it may still be closed while it is being filled.
		item->SetActive(i < row.RewardIndex.size());
		if(item->IsActiveSelf())
			ShowGoods(item, row.RewardIndex[i], Format(row.RewardValue.at(i)));
	}
}

} // namespace

void Popup_LeaderBoardUI::Refresh(const PvpLeaderboardStatus &leaderboard) const
{
	const Handle<RecyclingList> list = m_Root->Find<RecyclingList>("Scroll View");
	// The filler holds its own copy of the board, as the list calls it again whenever scrolling
	// brings up a row. Later changes to the board therefore need another Refresh.
	list->SetFiller([leaderboard](Obj cell, int row) {
		if(row >= 0)
			ShowBoardRow(cell, leaderboard.Season,
			             size_t(row) < leaderboard.List.size() ? leaderboard.List[size_t(row)].get() : nullptr);
	});
	list->ClearCells();
	// The count is fixed, so a short board is padded: with 30 entries, rows 30 to 49 get no card
	// and show dashes.
	list->SetCount(kBoardRows);
	list->Refill();
}

// --- The panel

void MainUI::Init(Obj root)
{
	FadeGroup::Init(root);
	// The popups are siblings of the panel, not its children, so they are looked up from the
	// parent.
	const Obj screen = root->GetParent();
	m_BattleCountRefill_Popup.Init(screen->Find("Popup_BattleCountRefill"));
	m_OpponentRefind_Popup.Init(screen->Find("Popup_OpponentRefind"));
	m_WinStreakReward_Popup.Init(screen->Find("Popup_WinStreakReward"));
	m_SeasonReward_Popup.Init(screen->Find("Popup_SeasonReward"));
	m_PreseasonReward_Popup.Init(screen->Find("Popup_PreseasonReward"));
	m_Leaderboard_Popup.Init(screen->Find("Popup_Leaderboard"));
	m_Leaderboard_Popup_Top50.Init(screen->Find("Popup_Leaderboard/Frame/Top50"));
	m_Leaderboard_Popup_HOF.Init(screen->Find("Popup_Leaderboard/Frame/HOF"));
	// Kept because Tick writes to it many times a second.
	m_Schedule_TimeCurrent = root->Find("Schedule/TimeCurrent");
}

// Draws the whole panel from the player's state. Nothing here watches that state, so whatever
// changes it must call this afterwards.
void MainUI::Refresh()
{
	const PvpInfo &state = State();
	SetText(m_Root, "Schedule/Time", Table().GetSeason() + " : " + Table().GetSchedule());
	SetText(m_Root, "Schedule/BattleCount", OutOf(state.BattleCount, PvpInfo::kBattleLimit));
	Show(m_Root, "Schedule/Refind", state.GetBattleActive());
	ShowOwnRank(m_Root->Find("Rank"));
	SetText(m_Root, "Opponents/SelectSquadron/Text", FleetText());
	SetText(m_Root, "Opponents/SelectSquadron/BattleScore/Text", Format(state.Player.GetBattleScore()));
	for(int slot = 0; slot < kOpponentSlots; slot++)
		ShowOpponent(m_Root->Find("Opponents/Slots/" + Numbered(slot)), slot);
	ShowStreak(m_Root->Find("WinStreakReward"));
}

void MainUI::Tick()
{
	const double now = World::Get().Clock.RealTime();
	if(now < m_NextTick)
		return;
	// Counted from now, not from the time that was due: after a pause of three seconds there is
	// one tick, not thirty to catch up.
	m_NextTick = now + kTickSeconds;
	m_Schedule_TimeCurrent->Get<Text>()->SetText(State().RefreshBattleCount());
	// The full redraw is kept for the ticks on which the state reports a change; otherwise only
	// the text above is renewed.
	if(State().SetData_RefreshBattleCount())
		Refresh();
}

void MainUI::Opponent_SelectSlotButton(const Obj &button)
{
	if(button->GetName() == "Active") {
		// The claim button lies two levels below its slot, under Reward, while the challenge
		// buttons lie directly in it. The slot's name carries its number.
		State().SetOpponentReward(NumberOf(button->GetParent()->GetParent()));
		Refresh();
	} else if(CanSpendBattle())
		Manager_UI_PVP::Instance()->StartBattle(NumberOf(button->GetParent()));
}

void MainUI::Select_WinStreakRewardButton(const Obj &button)
{
	// A press on anything but a claim button opens or closes the list of the last step's choices,
	// which is filled beforehand.
	if(button->GetName() != "Active") {
		PlaySound();
		ShowLastStepChoices(m_WinStreakReward_Popup.m_Root);
		return m_WinStreakReward_Popup.Toggle();
	}
	// The step is found by comparing names; if none matches, nothing is claimed and the panel is
	// merely redrawn.
	for(int step = 0; step < kStreakSteps; step++)
		if(button->GetParent()->GetName() == StepName(step))
			State().SetWinStreakReward(step);
	Refresh();
}

// --- Its popups

void MainUI::Select_WinStreak_Popup_Select(const Obj &button) const
{
	PlaySound();
	const std::vector<std::string> &choices = StreakRow(kLastStep).RewardIndex;
	// Item names count from 1 and the choices from 0, so Reward 1 stands for choices[0], just as
	// ShowLastStepChoices lays them out.
	for(size_t i = 0; i < choices.size(); i++)
		if(button->GetParent()->GetName() == "Reward" + Numbered(int(i) + 1))
			Material_SimpleInfomation(choices[i]);
}

void MainUI::ClosePopups()
{
	m_BattleCountRefill_Popup.Close();
	m_OpponentRefind_Popup.Close();
	m_WinStreakReward_Popup.Close();
}

void MainUI::CloseTables()
{
	m_SeasonReward_Popup.Close();
	m_PreseasonReward_Popup.Close();
	m_Leaderboard_Popup.Close();
}

void MainUI::ShowRefill()
{
	const Obj frame = m_BattleCountRefill_Popup.m_Root->Find("Frame");
	// Having exactly the price is enough. Otherwise the popup still opens and shows the price, but
	// without its Yes button.
	const bool canPay = ResourceCount(kDiamonds) >= PvpInfo::kRefillPrice;
	ResourceView::DrawPrice(*frame->Find("ResourceFrame"), kDiamonds, PvpInfo::kRefillPrice, canPay);
	Show(frame, "Yes", canPay);
}

// The type is passed by value so that the coroutine's frame owns the text, whatever the caller
// does with its own.
Routine MainUI::Schedule_Switch(std::string type)
{
	PlaySound();
	if(type == "Refill") {
		ShowRefill();
		m_BattleCountRefill_Popup.Toggle();
	} else if(type == "Refill_Yes") {
		State().BattleCountRefill();
		m_BattleCountRefill_Popup.Close();
		Refresh();
	} else if(type == "Refind" && (m_OpponentRefind_Popup.IsOpen() || CanSpendBattle()))
		m_OpponentRefind_Popup.Toggle();
	else if(type == "Refind_Yes") {
		// The popup may have been open for a while, so whether a battle can be spent is asked
		// again, after closing it in either case.
		m_OpponentRefind_Popup.Close();
		if(!CanSpendBattle())
			co_return;
		State().OpponentRefind(1);
		// Drawn twice on purpose: while the search is awaited CanSpendBattle is false and the
		// challenge buttons go dim; after the wait the slots are drawn as they then stand.
		Refresh();
		co_await While([] { return IsAwaited(kRankedSearch); });
		Refresh();
	}
}

// Only switches between the two boards; their rows must have been filled by Refresh before. It
// plays the sound itself, so callers leave that out.
void MainUI::ShowBoard(bool isTop50)
{
	PlaySound();
	DrawTab(m_Leaderboard_Popup.m_Root->Find("Frame/Top/Top50"), isTop50 ? TabLook::Selected : TabLook::Unselected);
	DrawTab(m_Leaderboard_Popup.m_Root->Find("Frame/Top/HOF"), isTop50 ? TabLook::Unselected : TabLook::Selected);
	m_Leaderboard_Popup_Top50.SetOpen(isTop50);
	m_Leaderboard_Popup_HOF.SetOpen(!isTop50);
}

Routine MainUI::Rank_Switch(std::string type)
{
	if(type == "SeasonReward") {
		// The table that does not fit the current kind of season is forced shut, and the fitting
		// one is toggled.
		PlaySound();
		(Table().IsPreseason() ? m_SeasonReward_Popup : m_PreseasonReward_Popup).SetOpen(false);
		(Table().IsPreseason() ? m_PreseasonReward_Popup : m_SeasonReward_Popup).Toggle();
		// Asked after the toggle, so the rewards are drawn on opening and not on closing.
		if(m_SeasonReward_Popup.IsOpen())
			ShowSeasonRewards(m_SeasonReward_Popup.m_Root->Find("Frame/Scroll View"));
	} else if(type != "Leaderboard")
		ShowBoard(type == "Top50");
	else if(m_Leaderboard_Popup.IsOpen()) {
		PlaySound();
		m_Leaderboard_Popup.Close();
	} else if(!IsAwaited(kRankedBoards)) {
		// The Top50 board's check decides for both boards. If no new data is due, nothing is
		// queued and the wait below ends at once. A further press during the wait does nothing, as
		// the branch is entered only when no answer is awaited.
		if(Player().PvpLeaderboard_Top50.RefreshCheck())
			QueueAwaited(kRankedBoards, {}, Sending::AtOnce);
		co_await While([] { return IsAwaited(kRankedBoards); });
		if(!Manager_UI_PVP::Instance()->IsOpen()) // it would lie over the next visit
			co_return;
		// Both boards are filled before the popup opens, so changing tabs later needs no request.
		// It opens on Top50 each time.
		m_Leaderboard_Popup_Top50.Refresh(Player().PvpLeaderboard_Top50);
		m_Leaderboard_Popup_HOF.Refresh(Player().PvpLeaderboard_HOF);
		ShowBoard(true);
		m_Leaderboard_Popup.Open();
	}
}
