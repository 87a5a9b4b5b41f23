// The foggy sea: up to three fleets are lined up in the lobby, then fight one battle after another until none can go
// on. Between two battles the window shows their chart and starts the next one by itself.

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "battle/control/battle_info_ingame.h"
#include "core/kit/elements.h"
#include "core/kit/tweens.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/canvas.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "modes/sortie/battle_entry.h"
#include "modes/sortie/manager_battle.h"
#include "modes/sortie/sortie_parts.h"
#include "rules/fleet.h"
#include "rules/resources.h"

namespace {

using namespace StaticFunction;

constexpr int kFleets = 3;
constexpr int kChartPoints = 3;
constexpr float kMoveTime = 1, kNoticeTime = 1.3f;

Obj Preparation() { return Lobby().Find("Popup_Bermuda/Image_Popup/Group_Infomation"); }
// Reads the record that Battle_BermudaStart creates, so it may be used only once a run has begun.
BattleInfo_Ingame &Run() { return *Manager_UI_Loading::Instance()->BI_Ingame; }
int LastDepth() { return int(Tables().BattleBermudaList.size()) - 1; }

// The fleet at that place of the line, if there is one.
void ShowSlot(const Obj &slot, const std::vector<int> &fleets, int place)
{
	// Places count from 0. So do the fleets' numbers, which are shown one higher.
	const bool isFilled = place < int(fleets.size());
	Show(slot, "Image_Fleet", isFilled);
	Show(slot, "Image_Empty", !isFilled);
	if(!isFilled)
		return;
	SetText(slot, "Image_Fleet/Image_Fleet/Text", Format(fleets[size_t(place)] + 1));
	SetText(slot, "Image_Fleet/Text_Value", Format(FleetTotalBattleScore(fleets[size_t(place)]), "n0"));
}

void ShowDepth(const Obj &popup, const O_BattleDaily &depth)
{
	SetText(popup, "Text_EnemyLevel/Text_Value", Format(depth.EnemyLevel, "n0"));
	SetText(popup, "Text_Reward/00/Text", Format(depth.BermudaReward.ContainerRate, "0.##") + "%");
	SetText(popup, "Text_Reward/01/Text", Format(depth.BermudaReward.KeyRate, "0.##") + "%");
	SetText(popup, "Text_Reward/02/Text", Format(depth.ShipExp, "n0") + " + " + Format(depth.ShipAdditionalExp, "n0"));
	SetText(popup, "Text_Reward/03/Text", Format(depth.CrewExp, "n0") + " + " + Format(depth.CrewAdditionalExp, "n0"));
}

void ShowFinds(const Obj &panel)
{
	ShowGoods(panel->Find("Text_Reward/00"), {kCrate, Run().ContainerCount});
	ShowGoods(panel->Find("Text_Reward/01"), {kCrateKey, Run().KeyCount});
}

bool CanSupply(int fleet) { return ResourceCount(kSupplies) >= FleetTotalMaterial(fleet); }

} // namespace

// --- Before a run

void Manager_Battle::PrepareBermuda()
{
	SetText(Preparation(), "Text_TopDescription", LocalizationText("UI_Menu_Departure_Bermuda_Rule_00"));
	SetText(Preparation(), "Text_Description", LocalizationText("UI_Menu_Departure_Bermuda_Rule_01"));
	Lobby().OpenPopup("Bermuda", Lobby().Find("Popup_Bermuda"));
	CurrentBattleType = "Bermuda";
	ForgetShortcuts();
	// Has to precede the refresh, which would otherwise draw the fleets of the last run.
	ForgetBermudaRun();
	Battle_BermudaRefresh();
}

void Manager_Battle::ForgetBermudaRun()
{
	BermudaFleetList.clear();
	// -1 means that no place is being changed and the next chosen fleet joins at the end.
	BermudaChangeFleetSlot = -1;
	CurrentFleetSequence = CurrentBermudaFleetOR = 0;
	isBermudaPause = isBermudaEnd = false;
}

// The player's level is itself open: at level 2 the depths 0, 1 and 2 can be sailed.
bool Manager_Battle::IsDepthOpen() const { return BermudaDifficulty <= Player().PlayerData.BermudaLevel; }

// The start costs what the first fleet needs. The depth is drawn last: a locked one puts its own price in that place.
void Manager_Battle::Battle_BermudaRefresh()
{
	const Obj popup = Preparation();
	const int fleets = int(BermudaFleetList.size());
	for(int place = 0; place < kFleets; place++) {
		const Obj slot = popup->Find("Text_Squadron/" + Numbered(place));
		ShowSlot(slot, BermudaFleetList, place);
		// The cover is lifted only from the first free place, so the line fills without gaps: with
		// one fleet that is place 1.
		Show(slot, "Image_Empty/Image_Cover", place != fleets);
	}
	const int cost = fleets > 0 ? FleetTotalMaterial(BermudaFleetList[0]) : 0;
	// ResourceConditionSet comes before the test for fleets because it also draws the price, which
	// would otherwise be skipped for an empty line.
	ShowFaces(popup, Lobby().ResourceConditionSet(popup->Find("ResourceFrame"), kSupplies, cost) && fleets > 0);
	Battle_BermudaDifficultyRefresh();
}

void Manager_Battle::Battle_BermudaDifficultyRefresh()
{
	const Obj popup = Preparation();
	const O_BattleDaily &depth = *Tables().BattleBermudaList.at(size_t(BermudaDifficulty));
	ShowDepth(popup, depth);
	ShowFaces(popup->Find("Text_EnemyLevel/Group_Minus"), BermudaDifficulty > 0);
	ShowFaces(popup->Find("Text_EnemyLevel/Group_Plus"), BermudaDifficulty < LastDepth());
	// An open depth without a fleet shows a request for one where the price would stand.
	const bool needsFleet = BermudaFleetList.empty() && IsDepthOpen();
	Show(popup, "Text_Require", needsFleet);
	Show(popup, "ResourceFrame", !needsFleet);
	Show(popup, "Image_Purchase", !IsDepthOpen());
	if(IsDepthOpen())
		return;
	const bool canPay = Lobby().ResourceConditionSet(popup->Find("ResourceFrame"), kDiamonds, depth.UnlockDiamond);
	// Depths are bought in order: at level 1 only depth 2 is on sale, however many diamonds there
	// are.
	ShowFaces(popup->Find("Image_Purchase"), canPay && BermudaDifficulty == Player().PlayerData.BermudaLevel + 1);
	// A locked depth offers its purchase only, so both looks of the start button that the refresh
	// has just set are hidden again.
	Show(popup, "Image_Active", false);
	Show(popup, "Image_Inactive", false);
}

void Manager_Battle::Battle_EnemyLevelDir(const std::string &Dir)
{
	// The comparisons count as 1 or 0, so "Plus" adds one, "Minus" takes one off and any other
	// word changes nothing. At either end the depth stays put.
	BermudaDifficulty = std::clamp(BermudaDifficulty + (Dir == "Plus") - (Dir == "Minus"), 0, LastDepth());
	Battle_BermudaRefresh();
}

void Manager_Battle::Battle_BermudaFleetSelect(int Num)
{
	// A filled place or the first free one answers. Both pass -1, so the fleet is added to the
	// line; only Battle_BermudaFleetChange replaces one.
	if(Num <= int(BermudaFleetList.size()))
		PickBermudaFleet(-1);
}

void Manager_Battle::Battle_BermudaFleetChange(Obj Target) { PickBermudaFleet(NumberOf(Target)); }

// Opens the picker as soon as one fleet is found that has ships, is neither in overhaul nor on
// escort, and isn't in the line yet. If there is none, only a toast appears. The place is noted
// beforehand for the confirm to use.
void Manager_Battle::PickBermudaFleet(int slot)
{
	PlaySound();
	BermudaChangeFleetSlot = slot;
	for(int fleet = 0; const Ref<FleetData> &data : Player().FleetDataList) {
		if(!isEmptyFleet(*data) && !isOverhaulFleet(fleet) && !isEscortFleet(fleet) &&
		   !std::ranges::count(BermudaFleetList, fleet))
			return Screen<BattleEntry>()->PickBermudaFleet();
		fleet++;
	}
	Toast("UI_Menu_Departure_Bermuda_Select_Warning");
}

void Manager_Battle::Battle_BermudaFleetSelectConfirm(int Fleet)
{
	PlaySound();
	// Takes the noted place and resets it in one go. -1 becomes a huge number, fails the test
	// below and so leads to adding at the end, as long as the line has room.
	const size_t slot = size_t(std::exchange(BermudaChangeFleetSlot, -1));
	if(slot < BermudaFleetList.size())
		BermudaFleetList[slot] = Fleet;
	else if(BermudaFleetList.size() < kFleets)
		BermudaFleetList.push_back(Fleet);
	Battle_BermudaRefresh();
}

void Manager_Battle::Battle_BermudaFleetRelease(Obj Target)
{
	// Also stops a negative number, which the cast makes huge.
	if(size_t(NumberOf(Target)) >= BermudaFleetList.size())
		return;
	PlaySound();
	// The fleets behind move up one place. If the first one leaves, the next sets the cost, hence
	// the full refresh.
	BermudaFleetList.erase(BermudaFleetList.begin() + NumberOf(Target));
	Battle_BermudaRefresh();
}

// --- A run

void Manager_Battle::Battle_BermudaStart()
{
	PlaySound();
	// The timer's routine doubles as the sign of a run under way, so a second tap can't pay twice.
	if(BermudaFleetList.empty() || BermudaTimerRoutine)
		return;
	const int fleet = BermudaFleetList[0], cost = FleetTotalMaterial(fleet);
	if(ResourceCount(kSupplies) <= cost) // a run never begins on the very last supplies
		return;
	PaySupplies(cost, SupplyUse::Departure);
	SetFleetInfo(fleet);
	CurrentFleetSequence = 0;
	CurrentBermudaFleetOR = FleetTotalOperationRadius(fleet);
	// A fresh record for this run. It must exist before Battle_BermudaRoutine starts, which reads
	// its counts.
	Manager_UI_Loading::Instance()->BI_Ingame = std::make_shared<BattleInfo_Ingame>();
	BermudaTimerRoutine = StartRoutine(Battle_BermudaTimerRoutine());
	StartRoutine(Battle_BermudaRoutine(true));
}

std::string Manager_Battle::BermudaTime() const { return DayClock(World::Get().Clock.UtcNow().SecondsSince(BermudaStartTime)); }

// It runs on through the battles.
Routine Manager_Battle::Battle_BermudaTimerRoutine()
{
	const Handle<Text> clock = Find<Text>("Group_Bermuda/Image_SquadronInfo/Text_BattleTime/Text_Value");
	BermudaStartTime = World::Get().Clock.UtcNow();
	// The loop has no end of its own and runs until the routine is stopped. The text changes only
	// when a new second begins. During a pause `shown` is left alone, so the clock catches up
	// afterwards, and the paused time is counted.
	for(int shown = -1;; co_await NextFrame()) {
		const int seconds = int(World::Get().Clock.UtcNow().SecondsSince(BermudaStartTime));
		if(!isBermudaPause && std::exchange(shown, seconds) != seconds)
			clock->SetText(BermudaTime());
	}
}

Routine Manager_Battle::ShowBermudaChart()
{
	const Obj chart = Find("Group_Bermuda");
	Unfold(chart->Find("Group_FleetInfo"));
	PlayerIconMove = chart->Find<TweenMove>("Image_Map/Image_PlayerIcon");
	// The icon starts on point 00, from which the first move sets out.
	PlayerIconMove->GetObject().SetLocalPosition(chart->Find("Image_Map/Group_Route/00")->GetLocalPosition());
	Battle_BermudaFleetRefresh(0);
	Battle_BermudaInfoRefresh();
	SetText(RT_Battle, "Top/Group_Back/Text_BuildingLevel", "");
	SetText(RT_Battle, "Top/Group_Back/Text_Window", LocalizationText("UI_Menu_Departure_BermudaTriangle"));
	SetText(RT_Battle, "Top/Text_Goal", LocalizationText("UI_Menu_Departure_BermudaTriangle_Description"));
	Show(RT_Battle, "Top/Home", false);
	ShowTop();
	chart->Get<CanvasGroup>()->SetReceivesTouches(true);

	Lobby().TopBarEnable(false);
	// The popup fades on its own while the main group is awaited. The chart opens only after that
	// group is gone, and the first step waits for the chart.
	Lobby().StartRoutine(Lobby().UIObjEndPresentation(Lobby().Find("Popup_Bermuda")));
	co_await Lobby().UIObjEndPresentation(Find("Group_Main"));
	co_await Lobby().UIObjStartPresentation(chart);
}

// One step from battle to battle.
Routine Manager_Battle::Battle_BermudaRoutine(bool isFirst)
{
	if(isFirst)
		co_await ShowBermudaChart();
	const Obj chart = Find("Group_Bermuda");
	const int won = Run().BattleCount;
	SetText(RT_Battle, "Top/Text_BattleCount/Text_Value", Format(won, "n0"));
	Battle_BermudaInfoRefresh();
	// Decides on the fleet before the move is shown. It may switch to the next fleet and pay for
	// her supplies.
	if(!FindFleetToGoOn()) {
		EndBermudaRun();
		co_return;
	}
	// Each battle uses up one point of range. FindFleetToGoOn has just made sure that there is one
	// or has renewed the range.
	CurrentBermudaFleetOR--;
	Battle_BermudaFleetRefresh(CurrentFleetSequence);
	ShowTop();
	Show(RT_Battle, "Top/Text_BattleCount");
	// The icon goes round the points: from 0 to 1 after no battle, 1 to 2 after one, 2 to 0 after
	// two, and so on.
	MoveIcon(chart->Find("Image_Map/Group_Route"), won % kChartPoints, (won + 1) % kChartPoints);
	co_await Seconds(kMoveTime);
	Toast("UI_Menu_Departure_Frontline_Map_Battle_Notice");
	co_await Seconds(kNoticeTime);

	Show(RT_Battle, "Top", false);
	Show(RT_Battle, "Top/Text_BattleCount", false);
	const O_BattleDaily &depth = *Tables().BattleBermudaList.at(size_t(BermudaDifficulty));
	// A battle that can't be started ends the run with its result, as if no fleet could go on.
	if(!Manager_UI_Loading::Instance()->SetLevelStart_Bermuda(0, depth.Scene, depth.Index, SelectFleetNum, isFirst)) {
		EndBermudaRun();
		co_return;
	}
	// The chart is made invisible rather than closed, and Battle_BermudaEnd brings it back after
	// the battle.
	chart->Get<CanvasGroup>()->SetAlpha(0);
	chart->Get<CanvasGroup>()->SetReceivesTouches(false);
}

// A fleet sails until she is beaten, or has used up her range and can't be supplied. The next one that can be takes
// her place. Whoever abandons a battle has had enough of the whole run.
bool Manager_Battle::FindFleetToGoOn()
{
	// The old place is remembered to tell a change of fleet from a mere resupply.
	const int sailing = CurrentFleetSequence, fleets = int(BermudaFleetList.size());
	const bool isBeaten = Run().ResultType == ObjectiveResultType::Fail;
	if(isBeaten)
		CurrentFleetSequence++;
	if(CurrentFleetSequence >= fleets || (isBeaten && Run().AbandonCheck))
		return false;
	// Unbeaten and with range left, she sails on without paying.
	if(!isBeaten && CurrentBermudaFleetOR > 0)
		return true;
	// Starts with the fleet now in turn, which may be the one that ran out of range. Whoever can't
	// be supplied is passed over for good: if fleet 0 is beaten and fleet 1 costs too much, fleet
	// 2 sails.
	while(!CanSupply(BermudaFleetList[size_t(CurrentFleetSequence)]))
		if(++CurrentFleetSequence == fleets)
			return false;

	const int fleet = BermudaFleetList[size_t(CurrentFleetSequence)], cost = FleetTotalMaterial(fleet);
	// Set up anew only when another fleet takes over, not when the same one is resupplied.
	if(CurrentFleetSequence != sailing)
		SetFleetInfo(fleet);
	PaySupplies(cost, SupplyUse::UnderWay);
	CurrentBermudaFleetOR = FleetTotalOperationRadius(fleet);
	Manager_Playfab::Instance()->Firebase_ConsumeResource("Battle_Bermuda", kSupplies, cost);
	Toast("UI_Menu_Departure_Frontline_Map_Replenishment_Complete_Notice");
	return true;
}

void Manager_Battle::EndBermudaRun()
{
	// The result is filled in before the way back begins, as it shows the totals of this run and
	// stops its clock.
	Battle_BermudaResultRefresh(true);
	isBermudaEnd = true;
	PlaySound();
	BackButtonRoutine = StartRoutine(BackFromBermuda()); // whatever else the back action would close first
}

void Manager_Battle::Battle_BermudaEnd(bool)
{
	const Handle<CanvasGroup> chart = Find<CanvasGroup>("Group_Bermuda");
	// Undoes what the last step did to the chart, then takes the next step without opening it
	// again.
	chart->SetAlpha(1);
	chart->SetReceivesTouches(true);
	StartRoutine(Battle_BermudaRoutine(false));
}

void Manager_Battle::Battle_BermudaFleetRefresh(int BermudaFleetSequence)
{
	const Obj panel = Find("Group_Bermuda/Group_FleetInfo");
	// More than drawing: SelectFleetNum is the fleet that the next battle is started with, so this
	// must run after each change in the line.
	SelectFleetNum = BermudaFleetList.at(size_t(BermudaFleetSequence));
	FleetDataUIRefresh(panel);
	SetText(panel, "Group_Formation/Image_Range/Text_Value", Format(CurrentBermudaFleetOR, "n0"));
}

void Manager_Battle::Battle_BermudaInfoRefresh()
{
	const Obj panel = Find("Group_Bermuda/Image_SquadronInfo");
	for(int place = 0; place < kFleets; place++) {
		const Obj slot = panel->Find(Numbered(place));
		ShowSlot(slot, BermudaFleetList, place);
		Show(slot, "Image_Fleet/Image_isSelect", place == CurrentFleetSequence);
		// Each place before the current one counts as out, whether that fleet was beaten or passed
		// over for want of supplies.
		Show(slot, "Image_Fleet/Image_Retreat", place < CurrentFleetSequence);
	}
	SetText(panel, "Text_WarshipExp/Text_Value", Format(Run().ShipExpCount, "n0"));
	SetText(panel, "Text_CrewExp/Text_Value", Format(Run().CrewExpCount, "n0"));
	ShowFinds(panel);
}

// Fills the popup for two uses. A run that is over gets only a button to close it; a question
// whether to stop gets confirm and cancel.
void Manager_Battle::Battle_BermudaResultRefresh(bool isLose)
{
	const Obj totals = Find("Popup_BermudaCancel/Image_Popup");
	SetText(totals, "Text_Description",
	        LocalizationText(isLose ? "UI_Menu_Departure_Bermuda_Stop_Notice" : "UI_Menu_Departure_Bermuda_Stop_PopUp"));
	Show(totals, "Image_Confirm", !isLose);
	Show(totals, "Image_Cancel", !isLose);
	Show(totals, "Image_Close", isLose);
	SetText(totals, "Text_ShipExp/Text", Format(Run().ShipExpCount, "n0"));
	SetText(totals, "Text_CrewExp/Text", Format(Run().CrewExpCount, "n0"));
	SetText(totals, "Text_BattleCount/Text", Format(Run().BattleCount, "n0"));
	// Worked out from the start time, not from the clock's text, so it is right even if that text
	// was paused.
	SetText(totals, "Text_BattleTime/Text", BermudaTime());
	ShowFinds(totals);
	StopRoutine(BermudaTimerRoutine);
}

void Manager_Battle::Battle_BermudaCancel()
{
	const std::pair<const char *, int> gains[] = {
	        {kGold, Run().GoldCount}, {kPrium, Run().PriumCount}, {kLenium, Run().LeniumCount}, {kWreck, Run().WreckCount}};
	// The run's finds are added to the player's own stacks here; a material without a stack is
	// passed over. This comes before the test for the lobby, so it doesn't depend on a window
	// being there.
	for(const auto &[material, count] : gains)
		if(const Ref<MaterialData> &stack = FindIndex(Player().MaterialList, material))
			stack->Count += count;
	Show(RT_Battle, "Top", false);
	if(!Manager_UI::Instance())
		return;
	Lobby().StartRoutine(Lobby().UIObjEndPresentation(Find("Group_Bermuda")));
	Lobby().StartRoutine(Lobby().UIObjStartPresentation(Find("Group_Main")));
	Lobby().TopBarEnable(true);
	DropWindow();
	Battle_BackButton();
	Lobby().BackButton();
}
