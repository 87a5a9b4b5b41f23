/*
 * Drives the ranked screen as a small state machine. Opening it, and some of its buttons, ask
 * SwitchInfo for a panel; that starts one routine, which waits for a running search, settles the
 * player's state when asked, fades out the panel on show, and then redraws and opens the next.
 * SwitchInfo_Last names the panel on show and steers Redraw and OnStep, while m_Switch holds the
 * routine so that a later switch, or closing the screen, can stop it. Settling has to come before
 * the panel is chosen, because it can change whether placement is still due.
 */
#include "modes/ranked/manager_ui_pvp.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_partners.h"
#include "core/kit/elements.h"
#include "core/records/goods.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/resource_view.h"
#include "modes/ranked/awaited_writes.h"
#include "modes/sortie/fleet_picker.h"
#include "modes/sortie/sortie_mode.h"
#include "rules/ranked.h"

COMPONENT(Manager_UI_PVP)
HANDLERS(Manager_UI_PVP, Info_Join, Placement_BattleStart, Placement_Claim, Main_Schedule_Switch, Main_Rank_Switch,
         Main_Opponent_SelectOpponent, Main_WinStreak_SelectWinStreakReward, Main_WinStreak_Popup_Select)
HANDLERS(Manager_UI_PVP, Popup_SwitchFleet, End_Rank_Switch, End_Claim, End_Close, Popup_Reward_Close, PVP_Backbutton,
         PVP_HomeButton)

namespace {

using enum ObjectiveResultType;

constexpr const char *kWindow = "PVP";
constexpr float kFade = Manager_UI::kFade;

Manager_UI_PVP &Ranked() { return *Manager_UI_PVP::Instance(); }
const BattlePvp &Table() { return Tables().BattlePvp; }
PvpInfo &State() { return Player().PvpInfoData; }

// --- The screen's place in the lobby

const SortieMode mode(kWindow, {.open = [] { Ranked().Open(); }, .close = [] { Ranked().Close(); }});
const BackRow row(65, kWindow, {.opening = [](BackAction &) { return BackToSortie(&mode); }});
const BattleReturn afterBattle({BattleType::PVP}, [](BattleType) { return ReturnToMode(&mode); });

const ResourceView diamonds(kDiamonds,
                            [] { return Manager_UI_PVP::Instance() ? Ranked().Find("Sequence/Top/Image_Diamond") : nullptr; });

const TrueRecordsView trueRecords([] {
	if(Manager_UI_PVP::Instance())
		Ranked().Redraw();
});

// --- Settling the state

// Strain on a hull changes neither.
std::vector<std::pair<std::string, int>> ShipsAndLevels(const PvpFleetInfo &fleet)
{
	std::vector<std::pair<std::string, int>> ships;
	for(int slot = 0; slot < int(fleet.ShipInfo.size()); slot++)
		if(const Ref<PossessionShip> ship = fleet.GetShip(slot))
			ships.emplace_back(ship->Index, ship->Level);
	// Sorting leaves the slots out of the comparison: the same ships in another order are no
	// change, while one ship going from level 9 to 10 is.
	std::ranges::sort(ships);
	return ships;
}

// The card shows the fleet as she is today, and the computer's are made after her. False when she has no warship any more.
bool RenewSnapshot()
{
	PvpOpponentStatus &card = State().Player;
	const int fleet = card.FleetInfo.FleetNum;
	if(!CanFightRanked(fleet))
		return false;
	// Has to be taken before SetFleet writes over the card; compared afterwards, it keeps the
	// present opponents when no ship or level has changed.
	const auto before = ShipsAndLevels(card.FleetInfo);
	card.SetFleet(fleet);
	if(ShipsAndLevels(card.FleetInfo) != before)
		AddComputerOpponents(Computer::Anew);
	return true;
}

Routine SettleRunningSeason()
{
	// exchange sets the flag and returns its old value, so the very first visit takes this branch
	// once and skips both other cases.
	if(!std::exchange(Player().PvpInfoInit, true))
		State().SetData_First();
	else if(Table().NewSeasonCheck())
		State().SetData_NewSeason();
	else {
		co_await PvpInfo::SetBattleResult_CurrentRanking(Checking);
		// RenewSnapshot returns before it changes anything when the registered fleet cannot fight,
		// so the card falls back to what SetFleet takes by default, and the opponents have to be
		// made anew here.
		if(!RenewSnapshot()) {
			State().Player.SetFleet();
			AddComputerOpponents(Computer::Anew);
			Toast("UI_Menu_PvP_SquadronChanged");
		}
	}
	State().RequestResistData();
}

// The reward of the season that has just ended waits for its button; that of an older one is paid with the rest.
Routine SettleEndedSeason()
{
	const bool isOlder = Table().NewSeasonCheck();
	if(!Player().PvpInfoInit || (isOlder && !State().GetSeasonRewardCheck()))
		co_return;
	if(!isOlder) {
		co_await PvpInfo::SetBattleResult_CurrentRanking(Checking);
		RenewSnapshot();
		State().RequestResistData();
	}
	State().SetOpponentReward();
	State().SetWinStreakReward(Fail);
	if(isOlder)
		State().SetSeasonReward(true);
	Manager_Playfab::Instance()->ImmediateSendData = true;
	co_await While([] { return IsAwaited(kRankedSlotReward); }); // all claims share one name
}

bool IsPlacementDue()
{
	// Both flags count: with the battles done but the reward unpaid, the placement panel still
	// opens once to pay it, and from then on the main panel takes its place.
	return !Table().IsPreseason() && !(State().Player.PlacementComplete && State().Player.PlacementCompleteReward);
}

} // namespace

void Manager_UI_PVP::OnCreated()
{
	if(!Register(Lives::WithScene))
		return;
	const Obj root = Find("Sequence");
	m_Group.Init(&GetObject());
	m_Info.Init(root->Find("Info"));
	m_Placement.Init(root->Find("Placement"));
	m_Main.Init(root->Find("Main"));
	m_End.Init(root->Find("End"));
	m_Popup_Reward.Init(root->Find("Popup_Reward"));
	m_Popup_SelectFleet = root->Find("Popup_FleetSelect");
}

void Manager_UI_PVP::OnStep()
{
	if(!Manager_Playfab::Instance() || !Manager_Playfab::Instance()->m_LoginSequenceComplete)
		return;
	Tables().BattlePvp.Refresh();
	if(SwitchInfo_Last != Panel::Init)
		m_Popup_Reward.RefreshReward_Check();
	if(SwitchInfo_Last == Panel::Main)
		m_Main.Tick();
}

// --- Coming and going

void Manager_UI_PVP::Open()
{
	Lobby().ResourceRefresh();
	m_Group.Open();
	// The info panel is passed over when InfoSkip is set and the stored season is the current one.
	// Placement is asked for even when it is long done, as _SwitchInfo turns that into Main.
	const bool knowsSeason = Player().PvpInfoInit && !Table().NewSeasonCheck() && State().InfoSkip;
	SwitchInfo(Table().SeasonEndCheck() ? Panel::End : knowsSeason ? Panel::Placement : Panel::Info, true);
}

void Manager_UI_PVP::Close()
{
	// First of all, or a routine still waiting would open a panel on the closed screen.
	StopSwitch();
	m_Group.Close();
	ClosePanels();
	// The back key leaves from beneath any popup, which would lie over the next visit.
	m_Main.ClosePopups();
	m_Main.CloseTables();
	// The base's Close fades without the sound that Popup_RewardUI::Close plays.
	m_Popup_Reward.FadeGroup::Close();
	m_Popup_SelectFleet->SetActive(false);
	// Init makes Redraw and OnStep leave the panels alone until the next visit.
	SwitchInfo_Last = Panel::Init;
	CreditPendingRewards();
}

void Manager_UI_PVP::PVP_Backbutton() { Lobby().BackButton(); }

void Manager_UI_PVP::PVP_HomeButton() { Lobby().HomeButton(); }

// The way in may still have the input locked, and the back action would be lost.
Routine Manager_UI_PVP::Leave()
{
	co_await NextFrame();
	co_await While([] { return Lobby().IsInputLocked(); });
	PVP_Backbutton();
}

// --- The panels

void Manager_UI_PVP::SwitchInfo(Panel info, bool needInit)
{
	StopSwitch();
	m_Switch = StartRoutine(_SwitchInfo(info, needInit));
}

// It may have been asking for the ranking, and the next battle's result would wait for that.
void Manager_UI_PVP::StopSwitch()
{
	StopRoutine(m_Switch);
	State().CurrentRankingStay = false;
}

Routine Manager_UI_PVP::_SwitchInfo(Panel info, bool needInit)
{
	// A state that was registered during a search would undo it.
	co_await While([] { return IsAwaited(kRankedSearch); });
	// The fleet is checked just while the season runs, since an ended one can be settled and
	// claimed without ships.
	const bool hasEnded = Table().SeasonEndCheck(), lacksFleet = !hasEnded && !HasFleetToFight();
	if(lacksFleet)
		Toast("UI_Menu_PvP_NoSquadron");
	if(lacksFleet || Table().Pause) {
		co_await Leave();
		co_return;
	}
	if(needInit && hasEnded)
		co_await SettleEndedSeason();
	else if(needInit)
		co_await SettleRunningSeason();

	if(SwitchInfo_Last != Panel::Init) {
		PlaySound();
		ClosePanels();
		co_await RealSeconds(kFade);
	}
	if(info == Panel::Placement && State().OpponentEmptyCheck()) {
		State().OpponentRefind(0);
		co_await While([] { return IsAwaited(kRankedSearch); });
	}
	// After a battle no reward is celebrated behind the loading panel.
	co_await While([] { return Manager_UI_Loading::Instance()->m_SceneType == SceneType::Loading; });
	// Decided last, since settling may have changed the placement flags. Info_Join can thus ask
	// for Placement without knowing whether it is due.
	OpenPanel(info == Panel::Placement && !IsPlacementDue() ? Panel::Main : info);
}

void Manager_UI_PVP::ClosePanels()
{
	for(FadeGroup *panel : std::initializer_list<FadeGroup *>{&m_Info, &m_Placement, &m_Main, &m_End})
		panel->Close();
}

void Manager_UI_PVP::OpenPanel(Panel panel)
{
	// Has to be set before Redraw, which picks the panel by it.
	SwitchInfo_Last = panel;
	Redraw();
	// In the order of Panel, whose value is the index: Info is 1, End is 4. Entry 0 just fills the
	// place of Init.
	FadeGroup *const groups[] = {&m_Group, &m_Info, &m_Placement, &m_Main, &m_End};
	groups[int(panel)]->Open();
	if(panel == Panel::Placement && State().Player.PlacementComplete)
		m_Placement.PayReward();
}

void Manager_UI_PVP::Redraw()
{
	switch(SwitchInfo_Last) {
	case Panel::Init:
		return;
	case Panel::Info:
		return m_Info.Refresh();
	case Panel::Placement:
		return m_Placement.Refresh();
	case Panel::Main:
		return m_Main.Refresh();
	case Panel::End:
		return m_End.Refresh();
	}
}

// True when the button comes too late. Whoever has stayed until the next season began is shown that one.
bool Manager_UI_PVP::SeasonEnd()
{
	if(Table().SeasonEndCheck())
		SwitchInfo(Panel::End, true);
	else if(Table().NewSeasonCheck())
		SwitchInfo(Panel::Info, true);
	else
		return false;
	return true;
}

// --- Buttons

void Manager_UI_PVP::Info_Join()
{
	if(!m_Switch && !SeasonEnd())
		SwitchInfo(Panel::Placement, true);
}

// The battle takes a copy of its opponent, so the slot is only borrowed: its own is still there after placement.
void Manager_UI_PVP::Placement_BattleStart()
{
	if(SeasonEnd())
		return;
	// The slot follows the wins: after two it is 2, so the list must hold at least three cards.
	const int slot = State().Player.WinCount;
	Records<PvpOpponentStatus> &cards = Player().PvpInfo_Opponent;
	const Records<PvpOpponentStatus> own = cards;
	cards.resize(std::max(cards.size(), size_t(slot) + 1));
	// A new card takes the place in the list; writing into the old one would change it in `own` as
	// well, which shares the pointers.
	cards[size_t(slot)] = std::make_shared<PvpOpponentStatus>();
	cards[size_t(slot)]->SetData_Placemet();
	StartBattle(slot);
	cards = own;
}

void Manager_UI_PVP::StartBattle(int slot)
{
	PlaySound();
	State().SetBattleStart(slot);
	if(Manager_UI_Loading::Instance()->SetLevelStart_PVP(0, State().Player.FleetInfo.FleetNum))
		Close();
	else
		Redraw();
}

void Manager_UI_PVP::Placement_Claim()
{
	// Pays nothing: OpenPanel has done so when the panel opened, and the state is settled, hence
	// no needInit.
	if(!m_Switch && !SeasonEnd())
		SwitchInfo(Panel::Main, false);
}

void Manager_UI_PVP::Main_Schedule_Switch(std::string type)
{
	if(SeasonEnd())
		m_Main.ClosePopups();
	else
		StartRoutine(m_Main.Schedule_Switch(std::move(type)));
}

// No season check, as the end panel's tables come this way too and SeasonEnd would restart the
// switch instead of opening them.
void Manager_UI_PVP::Main_Rank_Switch(std::string type) { StartRoutine(m_Main.Rank_Switch(std::move(type))); }

void Manager_UI_PVP::Main_Opponent_SelectOpponent(Obj button)
{
	if(!SeasonEnd())
		m_Main.Opponent_SelectSlotButton(button);
}

void Manager_UI_PVP::Main_WinStreak_SelectWinStreakReward(Obj button)
{
	if(SeasonEnd())
		m_Main.ClosePopups();
	else
		m_Main.Select_WinStreakRewardButton(button);
}

void Manager_UI_PVP::Main_WinStreak_Popup_Select(Obj button)
{
	if(SeasonEnd())
		m_Main.ClosePopups();
	else
		m_Main.Select_WinStreak_Popup_Select(button);
}

// --- The fleet

void Manager_UI_PVP::Popup_SwitchFleet()
{
	PlaySound();
	// An open popup closes at any time; a closed one stays so during a search, since confirming a
	// fleet registers the state.
	const bool opens = !m_Popup_SelectFleet->IsActiveSelf() && !IsAwaited(kRankedSearch);
	m_Popup_SelectFleet->SetActive(opens);
	if(opens)
		m_Popup_SelectFleet->Get<FleetPicker>()->SelectFleetRefresh({.Terms = [](const Obj &, int) { return true; },
		                                                             .Confirm = {this, [this] { Popup_SelectFleetConfirm(); }},
		                                                             .AsSnapshot = true,
		                                                             .Chosen = State().Player.FleetInfo.FleetNum});
}

void Manager_UI_PVP::Popup_SelectFleetConfirm()
{
	const int fleet = m_Popup_SelectFleet->Get<FleetPicker>()->ChosenFleet();
	Popup_SwitchFleet();
	if(!CanFightRanked(fleet))
		return;
	// The card comes first because the computer's opponents are made after its fleet. They are
	// renewed even if the same fleet is confirmed.
	State().Player.SetFleet(fleet);
	State().RequestResistData();
	AddComputerOpponents(Computer::Anew);
	Redraw();
}
