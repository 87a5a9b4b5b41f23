// A stage's chart before the departure: what it brings and asks, the fleets that are sent, and the two panels beside it.

#include "backend/manager_playfab.h"
#include "backend/scenes/manager_ui_loading.h"
#include "core/kit/elements.h"
#include "core/kit/tweens.h"
#include "core/records/goods.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/prices.h"
#include "modes/sortie/battle_entry.h"
#include "modes/sortie/manager_battle.h"
#include "modes/sortie/sortie_parts.h"
#include "rules/fleet.h"
#include "specs/calculate_ship.h"
#include "specs/ship_list.h"
#include "specs/ship_spec.h"

// Opens the chart of the chosen stage, gathers the fleets for it, starts the sortie and folds the
// two panels. A chosen fleet comes in through SetSelectFleetNum, where CurrentSelectRouteNum
// decides whether it is placed on a shortcut or departs. The departure charges for the main fleet
// and the shortcut fleets together. After that SelectFleetNum changes from -1 to the fleet's
// number, which switches the chart from the stage's demands to the fleet's condition.
HANDLERS(Manager_Battle, Battle_FrontlineStageInfomationClick, Battle_FrontlineSelectFleetClick,
         Battle_FrontlineShortcurRouteFleetClick, Battle_RouteInfoArrow, Battle_FleetInfoArrow)

namespace {

// Slide, Swing and Folding wait equally long, so a panel's state leaves Moving only when its
// movement is over.
constexpr float kFoldTime = 0.2f;
constexpr int kTutorialRange = 5;

void ShowDemands(const Obj &panel, const O_BattleFront &front, int difficulty)
{
	ShowMaterialIcon(panel, "Text_Reward/00/Image_Icon", kWreck);
	SetText(panel, "Text_Reward/00/Text", "0 ~" + Format(front.Reward.WreckMax));
	ShowGoods(panel->Find("Text_Reward/01"), {kPrium, front.Reward.Prium});
	ShowGoods(panel->Find("Text_Reward/02"), {kLenium, front.Reward.Lenium});
	ShowGoods(panel->Find("Text_Reward/03"), {kGold, front.Reward.Gold});
	// The difficulty counts from zero, and at throws when the stage has no entry for it.
	SetText(panel, "Image_AvgBP/Text_Value", Format(front.DifficultyBattleScore.at(size_t(difficulty)), "n0"));
	SetText(panel, "Image_OperationRange/Text_Value", front.DifficultyRange.at(size_t(difficulty)));
	SetText(panel, "Image_EnemyLevel/Text_Value", EnemyLevel(front, difficulty));
}

// The markers of a route on which a shortcut's fleet can be placed.
std::vector<Obj> Shortcuts(const Obj &route)
{
	std::vector<Obj> markers = route ? route->Children() : std::vector<Obj>();
	// ForgetShortcuts relies on this also finding markers whose plus Depart has hidden, so the
	// test asks for the child and not for its visibility.
	std::erase_if(markers, [](const Obj &marker) { return !marker->TryFind("Image_Plus"); });
	return markers;
}

Quat Turned(float degrees) { return Euler(Vec3(0, 0, degrees)); }

// Also when the window is hidden meanwhile, which ends its own routines and tweens.
void RunToEnd(Routine routine) { Manager_UI_Loading::Instance()->StartRoutine(std::move(routine)); }

} // namespace

// --- The chart

void Manager_Battle::Battle_FrontlineStageInfomationClick()
{
	PlaySound();
	if(ChosenStage() > ReachedStage())
		return;
	Manager_UI &lobby = *Manager_UI::Instance();
	AddWindow("StageInfo", false);
	lobby.TopBarEnable(false);
	SetText(RT_Battle, "Top/Group_Back/Text_Window", SpacedName(ChosenStage()));
	SetText(RT_Battle, "Top/Group_Back/Text_BuildingLevel", LocalizationText("UI_Menu_Departure_Frontline_LowerCase"));
	SetText(RT_Battle, "Top/Text_Goal", LocalizationText(CurrentBattleFrontInfo->Description));
	ShowTop();
	for(const char *control : {"Top/Home", "Group_StageInfomation/Group_SelectFleet", "Group_StageInfomation/Group_Sail"})
		Show(RT_Battle, control);
	ShowChart(GetCurrentDifficulty());
	lobby.StartRoutine(
	        lobby.Presentation_End_Start(lobby.UIObjEndPresentation(Find("Group_Stage")), lobby.UIObjStartPresentation(Chart())));
	Battle_FrontlineStageInfomationRefresh();
}

// Puts the picture and one difficulty's route on the map and sets the player's icon on the route's
// node 00. CurrentBattleFrontInfo must be set before, and RT_CurrentStageRoute is what the
// shortcut methods work on afterwards.
void Manager_Battle::ShowChart(int difficulty)
{
	const Obj map = Chart()->Find("Image_Map");
	SetPicture(map, "", "ui_stage", CurrentBattleFrontInfo->Background);
	RT_CurrentStageRoute = map->Find("Group_Route/" + CurrentBattleFrontInfo->DifficultyPrefab.at(size_t(difficulty)));
	RT_CurrentStageRoute->SetActive(true);
	PlayerIconMove = map->Find<TweenMove>("Image_PlayerIcon");
	PlayerIconMove->GetObject().SetLocalPosition(RT_CurrentStageRoute->Find("00")->GetLocalPosition());
}

void Manager_Battle::Battle_FrontlineStageInfomationRefresh()
{
	const Obj chart = Chart();
	// -1 stands for no fleet at sea.
	const bool isOut = SelectFleetNum != -1;
	Show(chart, "Group_BasicInfo", !isOut);
	Show(chart, "Group_FleetInfo", isOut);
	ShowFaces(chart->Find("Group_SelectFleet"), !isOut);
	Show(chart, "Group_Replenishment", false);
	Show(chart, "Group_ReplaceFleet", false);
	ShowRange();
	if(isOut)
		FleetDataUIRefresh(chart->Find("Group_FleetInfo"));
	else
		ShowDemands(chart->Find("Group_BasicInfo"), *CurrentBattleFrontInfo, GetCurrentDifficulty());
}

// The first sortie, sailed from the title with the ships that its battles bring.
void Manager_Battle::BattleTutorial()
{
	// The record comes first because DescribeStage and ShowChart dereference it.
	CurrentBattleFrontInfo = FindIndex(Tables().BattleFrontList, "Battlefront_1_0");
	BF_Tutorial = true;
	BF_Difficulty = DifficultyType::Normal;
	SelectFleetNum = -1;
	// No fleet is selected here, so a fixed 5 takes the place of the operation radius that
	// TakeFleet would set.
	MaxOR = CurrentOR = kTutorialRange;
	DescribeStage();
	ShowChart(0);
	ShowRange();
	Show(Chart(), "Group_Sail");
	ShowFaces(Chart()->Find("Group_Sail"), false); // until the story points at it
	Show(RT_Battle, "Top/Home", false);
	Chart()->Get<CanvasGroup>()->SetAlpha(1);
	Chart()->SetActive(true);
	RT_Battle->SetActive(true);
}

// --- The fleets

void Manager_Battle::Battle_FrontlineSelectFleetClick()
{
	PlaySound();
	Screen<BattleEntry>()->PickFrontFleet();
}

// Shortcuts get their fleets first: the departure pays for all.
void Manager_Battle::Battle_FrontlineShortcurRouteFleetClick(Obj Target)
{
	// Once a fleet is out the supplies have been charged, so the markers take no more fleets.
	if(SelectFleetNum != -1)
		return;
	PlaySound();
	// The marker is remembered only when PickFrontFleet returns true. Otherwise the next fleet
	// meant for the departure would land on this marker.
	if(Screen<BattleEntry>()->PickFrontFleet())
		CurrentSelectRouteNum = NumberOf(Target);
}

// With marker 4 remembered and fleet 2 chosen, fleet 2 is placed on marker 4. The exchange sets
// the field back to -1 in the same step, so the next choice departs unless another marker is
// tapped first.
void Manager_Battle::SetSelectFleetNum(int Value)
{
	PlaySound();
	Log("CurrentSelectRouteNum : " + Format(CurrentSelectRouteNum));
	if(CurrentSelectRouteNum == -1)
		Depart(Value);
	else
		PlaceShortcutFleet(std::exchange(CurrentSelectRouteNum, -1), Value);
}

// The two lists run in parallel: entry i of one belongs to entry i of the other. Removing the node
// first keeps it in the lists at most once, so a replaced fleet is not charged as well. The badge
// counts from one, so fleet 2 reads 3.
void Manager_Battle::PlaceShortcutFleet(int node, int fleet)
{
	RemoveShortcutFleet(node);
	ShortcutRouteNum.push_back(node);
	ShortcutFleetNum.push_back(fleet);
	const Obj badge = RT_CurrentStageRoute->Find(Numbered(node) + "/Image_Fleet");
	SetText(badge, "Text", Format(fleet + 1));
	badge->SetActive(true);
}

void Manager_Battle::RemoveShortcutFleet(int node)
{
	const auto placed = std::ranges::find(ShortcutRouteNum, node);
	if(placed == ShortcutRouteNum.end())
		return;
	// The fleet is erased first because its position comes from the iterator, which the second
	// erase invalidates. With nodes {2, 5} and fleets {0, 3}, removing node 5 gives position 1 and
	// takes fleet 3 with it.
	ShortcutFleetNum.erase(ShortcutFleetNum.begin() + (placed - ShortcutRouteNum.begin()));
	ShortcutRouteNum.erase(placed);
	Show(RT_CurrentStageRoute, Numbered(node) + "/Image_Fleet", false);
}

// Without a route yet, Shortcuts returns no markers and only the lists are emptied.
void Manager_Battle::ForgetShortcuts()
{
	ShortcutRouteNum.clear();
	ShortcutFleetNum.clear();
	for(const Obj &marker : Shortcuts(RT_CurrentStageRoute)) {
		Show(marker, "Image_Plus");
		Show(marker, "Image_Fleet", false);
	}
}

// A fleet of 300 with shortcut fleets of 120 and 80 costs 500.
int Manager_Battle::DepartureCost(int fleet) const
{
	int cost = StaticFunction::FleetTotalMaterial(fleet);
	for(int other : ShortcutFleetNum)
		cost += StaticFunction::FleetTotalMaterial(other);
	return cost;
}

void Manager_Battle::Depart(int fleet)
{
	// Payment stands before the changes below, so a refusal leaves the chart and the placed
	// shortcuts as they were.
	if(!PaySupplies(DepartureCost(fleet), SupplyUse::Departure))
		return;
	Show(RT_Battle, "Top/Home", false);
	Show(Chart(), "Group_SelectFleet", false);
	for(const Obj &marker : Shortcuts(RT_CurrentStageRoute))
		Show(marker, "Image_Plus", false);
	// Battle_FrontlineClick reads these two to reopen the campaign at this stage.
	lastchapter = ChosenStage().Chapter;
	laststage = ChosenStage().Stage;
	BF_Difficulty = DifficultyType(GetCurrentDifficulty());
	BF_Tutorial = false;
	BattleStartTime = float(World::Get().Clock.RealTime());
	TakeFleet(fleet);
	StartRoutine(PlayScene(0, Moment::Departure));
}

// She is whole and has her full range.
void Manager_Battle::TakeFleet(int fleet)
{
	// The number has to be set before the panel is refreshed, because the refresh returns at once
	// while it is negative.
	SelectFleetNum = fleet;
	SetFleetInfo(fleet);
	MaxOR = CurrentOR = StaticFunction::FleetTotalOperationRadius(fleet);
	FleetDataUIRefresh(Chart()->Find("Group_FleetInfo"));
	ShowRange();
}

// --- The panels

void Manager_Battle::FleetDataUIRefresh(Obj Parent) const
{
	if(SelectFleetNum < 0)
		return;
	const FleetData &fleet = *Player().FleetDataList.at(size_t(SelectFleetNum));
	SetText(Parent, "Group_Formation/Image_Fleet/Text", Format(SelectFleetNum + 1));
	ShowFormation(Parent->Find("Group_Formation/Group_Grid"), fleet);
	// Rows, ships and both hit point lists share the slot index. An empty slot hides its row and
	// is skipped before its hit points are read.
	for(size_t slot = 0; slot < fleet.ShipList.size(); slot++) {
		const Obj row = Parent->Find("Group_ShipInfo/" + Numbered(int(slot)));
		const Ref<O_CalculateShip> ship = CalculationOf(fleet.ShipList[slot]);
		row->SetActive(ship != nullptr);
		if(!ship)
			continue;
		const int left = battle_FleetInfo.Survivability_Current.at(slot), full = battle_FleetInfo.Survivability_Max.at(slot);
		SetText(row, "Text_Name", LocalizationText(ship->m_ShipSpecStatus->NameIndex));
		SetPicture(row, "Image_Type", "ui_general", ship->m_ShipSpecStatus->GetCategoryIcon());
		SetFill(row, "Health_FG", left, full);
		SetText(row, "Text_Health", OutOf(left, full));
	}
}

void Manager_Battle::Battle_FleetInfoOpen(Obj Parent)
{
	if(FleetInfoState == Fold::Moving)
		return;
	PlaySound();
	// The campaign's panel and that of the foggy sea have one state, so they fold together.
	const Obj other = Find(Parent->IsBelow(Chart()) ? "Group_Bermuda/Group_FleetInfo" : "Group_StageInfomation/Group_FleetInfo");
	// Swing takes the state by value, so it must be called while that is still Open or Closed.
	// Folding comes last because it sets Moving, which Swing would treat as an opening.
	for(const Obj &panel : {Parent, other})
		RunToEnd(Swing(FleetInfoState, panel->Find("Image_Arrow"), 270, 90, panel->Find("Group_ShipInfo"), {1, 0, 1}));
	RunToEnd(Folding(&FleetInfoState));
}

void Manager_Battle::Battle_RouteInfoOpen(Obj Parent)
{
	if(RouteInfoState == Fold::Moving)
		return;
	PlaySound();
	const Handle<TweenMove> arrow = Parent->Find<TweenMove>("Image_Arrow");
	// The same order holds here: Folding starts after the two movements have taken the old state.
	RunToEnd(Slide(arrow, RouteInfoState));
	RunToEnd(Swing(RouteInfoState, &arrow->GetObject(), 0, 180, Parent->Find("Image_RouteInfo"), {0, 1, 1}));
	RunToEnd(Folding(&RouteInfoState));
}

// A panel in movement is left alone too, so one that is just closing still ends closed.
void Manager_Battle::Unfold(Obj fleetPanel)
{
	if(FleetInfoState != Fold::Open)
		Battle_FleetInfoOpen(fleetPanel);
}

// --- Each of these sets the last pose itself, for a window that is hidden on the way.

Routine Manager_Battle::Slide(Handle<TweenMove> arrow, Fold from)
{
	// Opening plays the tween backwards, so m_Start is the arrow's place when open and m_End its
	// place when closed.
	arrow->m_isReverse = from == Fold::Closed;
	arrow->TweenMoveStop();
	arrow->TweenMoveStart();
	co_await Seconds(kFoldTime);
	arrow->TweenMoveStop();
	arrow->GetObject().SetLocalPosition(arrow->m_isReverse ? arrow->m_Start : arrow->m_End);
}

// Closing the fleet panel turns the arrow from 270 to 90 degrees and scales the body from full
// size to {1, 0, 1}; opening runs the other way. The objects are passed by value because the
// routine goes on after its caller has returned.
Routine Manager_Battle::Swing(Fold from, Obj arrow, float openAngle, float closedAngle, Obj body, Vec3 closedScale)
{
	const bool closes = from == Fold::Open;
	const Quat start = Turned(closes ? openAngle : closedAngle), end = Turned(closes ? closedAngle : openAngle);
	const Vec3 scale = closes ? closedScale : kOne;
	TweenRotation(arrow, start, end, kFoldTime);
	TweenScale(body, closes ? kOne : closedScale, scale, kFoldTime);
	co_await Seconds(kFoldTime);
	arrow->SetLocalRotation(end);
	body->SetLocalScale(scale);
}

// Moving makes both open methods ignore taps until the wait ends. The field behind the pointer
// must live that long, as it is written afterwards.
Routine Manager_Battle::Folding(Fold *state)
{
	const Fold from = std::exchange(*state, Fold::Moving);
	co_await Seconds(kFoldTime);
	*state = from == Fold::Open ? Fold::Closed : Fold::Open;
}
