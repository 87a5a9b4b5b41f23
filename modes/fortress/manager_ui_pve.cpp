/*
 * Fills and drives the fortress mode's screen: it lists the stages, shows the chosen difficulty
 * with its reward, starts a level and later shows how it ended. A choice flows one way: Refresh
 * sorts the table and picks a stage, Stage_Select draws the list, and ShowDifficulty settles
 * Current_BattlePve, which the panels, the map popup, the exchange and the level then read. So a
 * stage must have been shown before any of those run. Stage_BattleResult reads the running level's
 * state, and the level ends afterwards, in Stage_BattleEnd or Abandon. The objects at the top hook
 * the screen into the lobby's modes, back button and return from battle.
 */
#include "modes/fortress/manager_ui_pve.h"

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_partners.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/manager_audio.h"
#include "core/kit/on_tap.h"
#include "core/kit/tween_ui.h"
#include "core/records/in_force.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"
#include "lobby/equipment/cards.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/window_clock.h"
#include "modes/fortress/level.h"
#include "modes/fortress/manager_fortress.h"
#include "modes/sortie/sortie_mode.h"
#include "rules/ranked.h"
#include "specs/equipment_spec.h"
#include "specs/ship_spec.h"

COMPONENT(Manager_UI_PVE)
HANDLERS(Manager_UI_PVE, Difficulty_Select, MapInfo_Open, MapInfo_Close, Stage_Purchase, Stage_Reward, Stage_Battle,
         Stage_BattleEnd, PVE_Backbutton, PVE_HomeButton)

namespace {

using StaticFunction::Black, StaticFunction::Blue, StaticFunction::Gray, StaticFunction::Red, StaticFunction::White;

constexpr const char *kWindow = "PVE", *kMapInfo = "StageInfo/Popup_MapInfo";
constexpr float kFade = Manager_UI::kFade, kEntryStep = 152;
// The table holds one stage as this many rows in succession. Code that walks stages steps by it
// and takes the first row of a group for title, schedule and purchase, so the order of the rows
// matters.
constexpr size_t kDifficulties = 3;
constexpr int kRewardGrade = 5, kResultFleets = 3;
// Where the player owns a badge as a material, the top bar counts that.
constexpr std::pair<const char *, const char *> kBadges[] = {
        {"Gold", "Badge_001"}, {"Silver", "Badge_002"}, {"Bronze", "Badge_003"}};

// Dereferences the instance unchecked, so callers that may run before the screen exists have to
// test Instance() first, as the back claim below does.
Manager_UI_PVE &Stages() { return *Manager_UI_PVE::Instance(); }
Records<BattlePve> &Rows() { return Tables().BattlePveList; }

// --- The screen's place in the lobby

const SortieMode mode(kWindow, {.open = [] { Stages().Open(""); },
                                .close = [] { Stages().Close(); },
                                .isEmpty = [] { return Stages().EventEmpty(); }});
const BackRow backRow(65, kWindow, {.opening = [](BackAction &) { return BackToSortie(&mode); }});

// A level has a way back of its own. Messages and lessons come before it.
const BackClaim staysOpen(1, [] {
	// With a lobby present, the claim holds only while this window is the last segment. Without
	// one, as after a naval battle, the level can still be running, so the claim goes on to look
	// at it.
	if(!Manager_UI_PVE::Instance() || (Manager_UI::Instance() && Lobby().WindowSegments().back() != kWindow))
		return false;
	// Read before MapInfo_Close, which clears that very flag. Otherwise a press that merely closed
	// the map would count as unhandled and close the window too.
	const bool showsMap = Stages().Find("Sequence")->Find(kMapInfo)->IsActiveSelf();
	Stages().MapInfo_Close();
	if(Stages().CurrentLevel)
		Hexmarch::Fortress().BackKey();
	return showsMap || bool(Stages().CurrentLevel);
});

const BattleReturn afterBattle({BattleType::PVE}, [](BattleType) { return ReturnToMode(&mode); });

std::string Period(const BattlePve &row)
{
	return row.ScheduleStart.Format("yyyy-MM-dd") + " ~ " + row.ScheduleEnd.Format("yyyy-MM-dd");
}

// A free stage shows its period. One that is over hides the period and shows either that it was
// bought or that it has to be.
void ShowAccess(const Obj &group, const BattlePve &row, bool isPurchased)
{
	const bool isOver = ScheduleType(row) == StageSchedule::Close;
	SetText(group, "Title", LocalizationText(row.Title));
	SetText(group, "Schedule", Period(row));
	Show(group, "Schedule", !isOver);
	Show(group, "Purchased", isOver && isPurchased);
	Show(group, "PurchaseRequired", isOver && !isPurchased);
}

// The type decides which slot is visible, but apart from ships the index decides which is filled:
// parts are searched first, then modernizations. An index found in neither is logged and leaves
// the slot's old content in place.
void ShowRewardCard(const Obj &cards, const BattlePve::BattlePve_Reward &reward)
{
	Show(cards, "PartSlot", reward.Type == "Part");
	Show(cards, "ModernizeSlot", reward.Type == "Module");
	Show(cards, "ShipSlot", reward.Type == "Ship");
	if(reward.Type == "Ship")
		ShipFrameSetting(cards->Find("ShipSlot"), reward.Index);
	else if(const Ref<O_PartStatus> &part = FindIndex(Tables().PartStatusList, reward.Index))
		PartFrameSetting(cards->Find("PartSlot"), *part, kRewardGrade);
	else if(const Ref<ModernizationStatus> &modernization = FindIndex(Tables().ModernizationStatusList, reward.Index))
		ModernizeFrameSetting(cards->Find("ModernizeSlot"), *modernization, nullptr, kRewardGrade);
	else
		LogSlip("a fortress stage offers the unknown reward " + reward.Index);
}

// Needs a fleet with at least one ship afloat, because the picture is that of the first one. The
// row supplies the base experience from which the fleet works out its own share.
void ShowFleet(const Obj &group, const UnitSpecStatus_PVE &fleet, const BattlePve &row)
{
	SetPicture(group, "Ship", "ui_ship", fleet.ShipsAfloat().front()->ResourceIndex);
	SetText(group, "Unit/Name", fleet.GetName());
	SetText(group, "BattleScore/Text_Value", Format(fleet.GetBattleScore(), "n0"));
	SetText(group, "Armor/Text_Value", Format(fleet.GetArmor(), "n0"));
	SetText(group, "ShipEXP/Text_Value", Format(fleet.GetShipExp(row.ShipExp.Fleet), "n0"));
	SetText(group, "CrewEXP/Text_Value", Format(fleet.GetCrewExp(row.CrewExp.Fleet), "n0"));
}

void SetTouchable(CanvasGroup &group, bool isTouchable)
{
	group.SetInteractable(isTouchable);
	group.SetReceivesTouches(isTouchable);
}

} // namespace

// --- Coming and going

void Manager_UI_PVE::OnCreated()
{
	// When registration fails, m_Root and m_Tickets stay null and the screen is not announced.
	if(!Register(Lives::ThroughScenes))
		return;
	Announce(this);
	m_Root = Find("Sequence");
	m_Tickets = m_Root->Find("StageInfo/AvailableCount");
	Close();
}

void Manager_UI_PVE::OnStep()
{
	if(m_Tickets->IsActive())
		ShowTickets();
}

void Manager_UI_PVE::Open(const std::string &type)
{
	// The id is stored on every opening, but progress is dropped only when an earlier, different
	// player is known. Going from "" to "A" keeps it; going from "A" to "B" clears it along with
	// the selected stage, so Refresh falls back to the first in the list.
	if(const std::string last = std::exchange(m_PlayerId, Player().m_PlayfabID); !last.empty() && last != m_PlayerId) {
		PveInfo = {};
		Current_Stage.clear();
	}
	m_Root->SetActive(true);
	// The result panel and the others exclude each other: "Result" leaves StageResult alone on
	// view, and any other type shows everything but that.
	for(const Obj &panel : m_Root->Children())
		panel->SetActive((panel->GetName() == "StageResult") == (type == "Result"));
	if(type != "Result")
		Refresh(0);
	Get<TweenUI>()->SetTweenAlpha(m_Root->Get<CanvasGroup>(), true, 0, 1, 0, kFade);
}

void Manager_UI_PVE::Close()
{
	// The popup sits deeper than the panels that Open switches, so its own flag would survive and
	// it would be showing at the next opening.
	MapInfo_Close();
	m_Root->SetActive(false);
}

void Manager_UI_PVE::Abandon()
{
	EndLevel();
	Close();
}

void Manager_UI_PVE::PVE_Backbutton() { Lobby().BackButton(); }

void Manager_UI_PVE::PVE_HomeButton() { Lobby().HomeButton(); }

// --- The stages

// The table isn't one of the back end's: it is packaged with the game.
void Manager_UI_PVE::SortEvents()
{
	// Loaded at the first need and kept. The schedules are set once, right after loading, since
	// the sorting below depends on them.
	if(Rows().empty()) {
		Rows() = FromJsonFile<Records<BattlePve>>(ResourcePath("fortress/stages.json"));
		for(const Ref<BattlePve> &row : Rows())
			SetSchedule(*row);
	}
	// Two passes put the free stages before those that are over; a stage with any other schedule
	// is left out. With nine rows whose stages are over, free and over, the result is 3, 0, 6. An
	// incomplete group at the end is skipped: with seven rows, 6 + 3 exceeds 7.
	sort_Event.clear();
	for(const StageSchedule schedule : {StageSchedule::Free, StageSchedule::Close})
		for(size_t first = 0; first + kDifficulties <= Rows().size(); first += kDifficulties)
			if(ScheduleType(*Rows()[first]) == schedule)
				sort_Event.push_back(first);
}

bool Manager_UI_PVE::EventEmpty()
{
	// Sorts anew on each call, and Refresh relies on this for an up-to-date list.
	SortEvents();
	return sort_Event.empty();
}

void Manager_UI_PVE::Refresh(int difficulty)
{
	if(EventEmpty())
		return;
	// Forgets the seconds last shown, so the ticket texts are written again even if the countdown
	// stands still, as it does at 0 when the tickets are full.
	m_ShownSeconds = -1;
	ShowBadges();
	Stage_Select(Current_Stage.empty() ? Rows()[sort_Event.front()]->Title : Current_Stage, difficulty);
}

void Manager_UI_PVE::ShowTickets()
{
	PveInfo.Refresh();
	const double left =
	        PveInfo.Ticket < ::PveInfo::kTickets ? PveInfo.NextChargeTime.SecondsSince(World::Get().Clock.UtcNow()) : 0;
	// Runs every step while the counter is on view, but writes only when the whole second changes:
	// 61.9 and 61.2 both count as 61.
	if(std::exchange(m_ShownSeconds, int(left)) == int(left))
		return;
	SetText(m_Tickets, "Count", LocalizationText("Fortress_Tickets", PveInfo.Ticket, ::PveInfo::kTickets));
	SetText(m_Tickets, "Time", DayClock(left));
}

void Manager_UI_PVE::ShowBadges()
{
	for(const auto &[badge, material] : kBadges) {
		const Obj counter = m_Root->Find(std::string("Top/Image_") + badge + "Badge");
		const Ref<MaterialData> &owned = FindIndex(Player().MaterialList, material);
		const int count = owned ? owned->Count : PveInfo.Badges[badge];
		SetText(counter, "Text", Manager_Playfab::NumberChange(count));
		SetFill(counter, "Image_FG", count, ::PveInfo::kBadgeLimit);
		SetColor(counter, "Image_FG", (count >= ::PveInfo::kBadgeLimit ? Red : White).WithAlpha(0.6f));
	}
}

void Manager_UI_PVE::Stage_Select(const std::string &stage, int difficulty)
{
	Current_Stage = stage;
	const Obj slot = m_Root->Find("StageList/Scroll View/Content/Slot");
	// Entries are cloned as the list grows and then reused; they are never destroyed. The current
	// count gives the place of a new one, so the third lies 2 * 152 = 304 below the slot.
	while(stageButtonList.size() < sort_Event.size()) {
		const Obj entry = Clone(slot, slot->GetParent());
		entry->SetName(Numbered(int(stageButtonList.size())));
		entry->Layout()->SetAnchoredPosition(slot->Layout()->GetAnchoredPosition() -
		                                     Vec2(0, kEntryStep * float(stageButtonList.size())));
		stageButtonList.push_back(entry);
	}
	// The content is as tall as its visible entries, so five stages need 760.
	slot->GetParent()->Layout()->SetSize({slot->Layout()->GetWidth(), kEntryStep * float(sort_Event.size())});
	// Entries belong to places in the list, not to stages. They are filled anew each time because
	// the order may have changed, and surplus ones are hidden.
	for(size_t i = 0; i < stageButtonList.size(); i++) {
		stageButtonList[i]->SetActive(i < sort_Event.size());
		if(i < sort_Event.size())
			ShowEntry(stageButtonList[i], sort_Event[i]);
	}
	ShowDifficulty(difficulty);
}

void Manager_UI_PVE::ShowEntry(const Obj &entry, size_t firstRow)
{
	const BattlePve &stage = *Rows()[firstRow];
	const bool isFree = ScheduleType(stage) == StageSchedule::Free, isPurchased = PveInfo.PurchaseCheck(stage);
	const bool isSelected = stage.Title == Current_Stage;
	int exhausted = 0;
	for(size_t i = 0; i < kDifficulties; i++) {
		const BattlePve &row = *Rows()[firstRow + i];
		// Counts the difficulties whose exchanges are used up; with two of the three at their
		// limit, the entry's result reads two out of three.
		exhausted += PveInfo.Exchanges(row) == ExchangeLimit(row);
		SetText(entry, "Bottom/" + row.Difficulty + "/Value", OutOf(PveInfo.Exchanges(row), ExchangeLimit(row)),
		        isFree        ? White
		        : isPurchased ? Blue
		                      : Red);
	}
	const Obj top = entry->Find("Top");
	ShowAccess(top, stage, isPurchased);
	SetText(top, "Result", OutOf(exhausted, int(kDifficulties)));
	SetColor(top, "", (isSelected ? White : Black).WithAlpha(0.9f));
	for(const char *text : {"Title", "Schedule", "Purchased", "PurchaseRequired", "Result"})
		SetColor(top, text, isSelected ? Black : isFree || isPurchased ? White : Gray);
	// The title is captured by value: the tap comes long after this call, and by then the place
	// may hold another stage.
	OnTap(entry, "", {this, [this, title = stage.Title] {
		                  PlaySound();
		                  Stage_Select(title, 0);
	                  }});
}

void Manager_UI_PVE::Difficulty_Select(int difficulty)
{
	PlaySound();
	ShowDifficulty(difficulty);
}

void Manager_UI_PVE::ShowDifficulty(int difficulty)
{
	// Silent, because Refresh comes through here as well as the player's tap. The stage needs a
	// row whose difficulty bears the chosen name, since both panels below read the row picked in
	// this loop.
	Current_DifficultyType = difficulty;
	const Obj panel = m_Root->Find("StageInfo");
	for(const Ref<BattlePve> &row : Rows()) {
		if(row->Title != Current_Stage)
			continue;
		const bool isChosen = row->Difficulty == EnumName(DifficultyType(difficulty));
		DrawTab(panel->Find(row->Difficulty), isChosen ? TabLook::Selected : TabLook::Unselected);
		if(isChosen)
			Current_BattlePve = row;
	}
	ShowInfo(panel);
	ShowReward(panel->Find("Reward"));
}

void Manager_UI_PVE::ShowInfo(const Obj &panel)
{
	const BattlePve &row = *Current_BattlePve;
	const bool isFree = ScheduleType(row) == StageSchedule::Free, isPurchased = PveInfo.PurchaseCheck(row);
	SetPicture(panel, "Map", "ui_pve", row.Map.ResourceSmall);
	ShowAccess(panel->Find("Info"), row, isPurchased);
	SetText(panel, "Info/Level/Text_Value", row.EnemyLevel);
	SetText(panel, "Info/Description", LocalizationText(row.Description));
	// The three conditions exclude each other, so exactly one of the play buttons is visible.
	Show(panel, "Play/Battle_Free", isFree);
	Show(panel, "Play/Battle_Purchased", !isFree && isPurchased);
	Show(panel, "Play/Purchase", !isFree && !isPurchased);
}

void Manager_UI_PVE::ShowReward(const Obj &panel)
{
	const BattlePve &row = *Current_BattlePve;
	const int done = PveInfo.Exchanges(row), limit = ExchangeLimit(row), held = PveInfo.Badges[row.Reward.CostType];
	// Sold out presupposes an open stage: at 3 of 3 exchanges an open one is sold out, while a
	// closed one asks for the purchase instead. The inactive button covers what is neither
	// exchangeable nor sold out, such as 1 of 3 with too few badges.
	const bool isSoldOut = PveInfo.IsOpen(row) && done >= limit, canExchange = PveInfo.CanExchange(row);
	ShowRewardCard(panel->Find("Type"), row.Reward);
	Show(panel, "Type/PurchaseRequired", !PveInfo.IsOpen(row));
	Show(panel, "Type/SoldOut", isSoldOut);
	SetPicture(panel, "Cost/Icon", "ui_pve", "UI_IMG_Resource_Badge_" + row.Reward.CostType);
	SetText(panel, "Cost/Value", Format(held, "n0"));
	SetText(panel, "Cost/Cost", Format(row.Reward.CostValue, "n0"));
	Show(panel, "Cost/Possible", held >= row.Reward.CostValue);
	Show(panel, "Cost/Impossible", held < row.Reward.CostValue);
	Show(panel, "Exchange", canExchange);
	Show(panel, "Exchange_Deactive", !canExchange && !isSoldOut);
	Show(panel, "SoldOut", isSoldOut);
	SetText(panel, "Exchange/Text", LocalizationText("Fortress_Exchange", done, limit));
	SetText(panel, "Exchange_Deactive/Text", LocalizationText("Fortress_Exchange", done, limit));
	SetText(panel, "SoldOut/Text", LocalizationText("Fortress_SoldOut_Count", done, limit));
}

void Manager_UI_PVE::MapInfo_Open()
{
	const BattlePve &row = *Current_BattlePve;
	const Obj popup = m_Root->Find(kMapInfo), panel = popup->Find("Image_Popup");
	PlaySound();
	popup->SetActive(true);
	SetText(panel, "Image_TopBG/Text", LocalizationText(row.Title));
	SetText(panel, "Objective",
	        LocalizationText("Fortress_Objective_" + row.Objective.Type) + " / " + Format(row.Objective.Value));
	SetText(panel, "Description", LocalizationText(row.Description));
	// Closing the popup merely hides it, so the previous drawing is still there and has to go
	// before the next is put in its place.
	if(MapInfo)
		Destroy(MapInfo.get());
	MapInfo = Hexmarch::DrawBoard(Hexmarch::FindBoard(row.Map.ResourceInfo), *panel->Find("Map"));
}

void Manager_UI_PVE::MapInfo_Close()
{
	// Close and the back claim call this whether or not the popup is open; the check keeps them
	// from making a sound for nothing.
	if(m_Root->Find(kMapInfo)->IsActiveSelf())
		PlaySound();
	Show(m_Root, kMapInfo, false);
}

void Manager_UI_PVE::Stage_Purchase()
{
	PlaySound();
	// Recorded under the title, not under a difficulty. The refresh that follows passes the
	// current difficulty so that the player's tab stays selected.
	PveInfo.Stages[Current_Stage].Purchase = true;
	Refresh(Current_DifficultyType);
}

void Manager_UI_PVE::Stage_Reward()
{
	PlaySound();
	PveInfo.GetReward(*Current_BattlePve);
	Refresh(Current_DifficultyType);
}

// --- A game

// There is no level for a player who has nothing to deploy.
void Manager_UI_PVE::Stage_Battle()
{
	if(!HasFleetToFight())
		return Toast("UI_Menu_PvP_NoSquadron");
	// The routine sets CurrentLevel before its first wait, and a further tap does nothing as long
	// as that level exists.
	if(!CurrentLevel)
		StartRoutine(_Stage_Battle());
}

Routine Manager_UI_PVE::_Stage_Battle()
{
	PlaySound();
	// The enemy level is kept as text and must begin with a number, or std::stoi throws.
	CurrentLevel = Hexmarch::BuildLevel(Hexmarch::FindBoard(Current_BattlePve->StageLevel),
	                                    DifficultyType(Current_DifficultyType), std::stoi(Current_BattlePve->EnemyLevel));
	const Handle<CanvasGroup> cover = Find<CanvasGroup>("LoadGame");
	// The cover takes the touches before it can be seen, so nothing beneath it can be tapped
	// during the fade. They are released last, once it has faded out again.
	SetTouchable(*cover, true);
	Get<TweenUI>()->SetTweenAlpha(cover, true, 0, 1, 0, kCoverTime);
	co_await RealSeconds(kCoverTime);
	// Waits for the level's canvas to become active. The level may be gone by then, so it is
	// tested first: that ends the wait and keeps Fortress() from being asked without one.
	while(CurrentLevel && !Hexmarch::Fortress().m_CanvasRoot->IsActive())
		co_await NextFrame();
	// Done while the cover is opaque, so the change from the stages to the level isn't seen.
	Close();
	Get<TweenUI>()->SetTweenAlpha(cover, true, 1, 0, 0, kCoverTime);
	co_await RealSeconds(kCoverTime);
	SetTouchable(*cover, false);
}

// The fleets are shown as the player's records have them, at full strength.
void Manager_UI_PVE::Stage_BattleResult(ObjectiveResultType result)
{
	// Has to run while the level still exists, because Turn() reads from its manager.
	const BattlePve &row = *Current_BattlePve;
	const TurnUnitStatus &turn = Hexmarch::Turn();
	const Obj panel = m_Root->Find("StageResult/Panel");
	const bool isWon = result == ObjectiveResultType::Success;
	for(const std::string part : {"", "Help"}) {
		Show(panel, part + "Victory", isWon);
		Show(panel, part + "Defeat", !isWon);
	}
	SetText(panel, "Title", LocalizationText(row.Title));
	SetPicture(panel, "Map", "ui_pve", row.Map.ResourceSmall);
	int shipExp = 0, crewExp = 0;
	// Goes through the three places of the panel. A place without a fleet shows its berth instead
	// and adds nothing to the totals; with two fleets deployed, the third place does so.
	for(size_t place = 0; place < kResultFleets; place++) {
		const Obj group = panel->Find("Fleet" + Numbered(int(place) + 1));
		const bool isDeployed = place < turn.PlayFleet.size();
		group->SetActive(isDeployed);
		Show(panel, "Berth" + Numbered(int(place) + 1), !isDeployed);
		if(!isDeployed)
			continue;
		const UnitSpecStatus_PVE fleet(0, 0, PvpFleetInfo(turn.PlayFleet[place]), MapUnitType::Fleet);
		shipExp += fleet.GetShipExp(row.ShipExp.Fleet);
		crewExp += fleet.GetCrewExp(row.CrewExp.Fleet);
		ShowFleet(group, fleet, row);
	}
	SetText(panel, "Info/Difficulty/Text_Value", LocalizationText("UI_Menu_Departure_" + row.Difficulty));
	SetText(panel, "Info/BattleTime/Text_Value", turn.GetPlayTime_Text());
	SetText(panel, "Info/ShipEXP/Text_Value", Format(shipExp, "n0"));
	SetText(panel, "Info/CrewEXP/Text_Value", Format(crewExp, "n0"));
	SetText(panel, "Info/EarnedSP/Text_Value", turn.GetSP_Text());
	SetText(panel, "Info/RemainingSP/Text_Value", turn.GetSP_Text());
	// Comes last, when the panel is filled. Opening as "Result" skips Refresh, so the stage and
	// difficulty just played stay selected.
	Open("Result");
}

// After a naval battle the lobby is gone; it opens this screen again once it has been loaded.
void Manager_UI_PVE::Stage_BattleEnd()
{
	if(!CurrentLevel)
		return;
	PlaySound();
	EndLevel();
	// Without a lobby there is nothing to show the stages in, so loading takes over and the music
	// and the opening below are skipped.
	if(!Manager_UI::Instance())
		return Manager_UI_Loading::Instance()->SetLevelEnd(0);
	Manager_Audio::Instance()->SetBGMType(Manager_Audio::BGM_Type::Main);
	Open("");
}

void Manager_UI_PVE::EndLevel()
{
	// Abandon may come without a level, and then there is no manager to ask.
	if(CurrentLevel)
		Hexmarch::Fortress().Leave();
}
