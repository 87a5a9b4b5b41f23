/*
 * Shows one of the player's ships with her tabs, and keeps her in Manager_UI as Current_ShipData
 * and Current_ShipStatus, where the helpers here read her. A tap in a list, the arrows and a
 * redraw after new records meet in ShowShip, which recalculates her, draws title and base info and
 * ends in ShowTab; that shows one group and starts its contents. ShowShip has to run before the
 * refreshes, since Ship() and Spec() don't test for null.
 */
#include "lobby/ships/ship_window.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "engine/ui/graphic.h"
#include "facilities/command/manager_formation.h"
#include "facilities/command/manager_port.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/manager_ui.h"
#include "lobby/frame/prices.h"
#include "lobby/ships/dock_view.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "lobby/ships/ship_dress.h"
#include "lobby/ships/ship_stats.h"
#include "rules/items.h"
#include "rules/ship.h"
#include "rules/tactics.h"
#include "specs/calculate_ship.h"
#include "specs/ship_list.h"
#include "story/first_visit.h"

using namespace StaticFunction;

COMPONENT(ShipWindow)
HANDLERS(ShipWindow, Ship_TypeClick, Ship_InfoDirection, Ship_LockChange, Ship_SynergyClick)

namespace {

constexpr float kRadarSize = 100;
constexpr const char *kTabGroups[] = {"Group_Overview", "Group_Equipment", "Group_CarrierEquipment", "Group_Modernization",
                                      "Group_Customization"};

// Read afresh from Manager_UI at each call; a reference kept across ShowShip would still mean the
// ship before.
PossessionShip &Ship() { return *Manager_UI::Instance()->Current_ShipData; }
const O_ShipSpecStatus &Spec() { return *Manager_UI::Instance()->Current_ShipStatus->m_ShipSpecStatus; }
bool IsCarrier() { return Ship().Category == "CV"; }

// The ship before or after her in the list from which she was chosen; none at its ends.
Ref<PossessionShip> Neighbour(bool isLeft)
{
	const ItemLists &lists = *Screen<ItemLists>();
	const Records<PossessionShip> &list = IsCarrier() ? lists.SortCarrierList : lists.SortShipList;
	// A ship that isn't in the list gets place == size(), and going left from there would give a
	// valid index, hence the test of place as well as of next. Going left from place 0 wraps
	// size_t to its largest value and fails the test of next; in a list of 5, going right from 4
	// gives 5 and fails too.
	const size_t place = size_t(std::ranges::find(list, Manager_UI::Instance()->Current_ShipData) - list.begin());
	const size_t next = isLeft ? place - 1 : place + 1;
	return place < list.size() && next < list.size() ? list[next] : nullptr;
}

// She may have changed, and a sister of hers may be gone. The top bar gets its counters back too.
void RedrawScreenBeneath(BackAction &action)
{
	if(action.Path[1] == "Port")
		Screen<Manager_Port>()->ShowTab();
	else if(action.Path[1] == "Formation") {
		Manager_UI::Instance()->ResourceSetting(kHomeCounters);
		Screen<Manager_Formation>()->ShowAgain();
	}
}

void RedrawEquipment() { Screen<ShipWindow>()->Ship_EquipmentRefresh(); }

// Equipment, parts and crews share one redraw; modules redraw the modernization tab instead. The
// window is looked up when a change comes, not when the table is made.
const ItemChange s_Changes[] = {{Changed::Equipment, "ShipInfomation", RedrawEquipment},
                                {Changed::Parts, "ShipInfomation", RedrawEquipment},
                                {Changed::Crews, "ShipInfomation", RedrawEquipment},
                                {Changed::Modules, "ShipInfomation", [] { Screen<ShipWindow>()->Ship_ModernizationRefresh(); }}};

const BackRow s_Back(35, "ShipInfomation",
                     {.before = RedrawScreenBeneath, .closing = [](BackAction &) { return Screen<ShipWindow>()->Close(); }});

// The window may not exist or may be closed; ShowAgain reads Ship() and the chosen tab, so it runs
// just for an open one.
const TrueRecordsView s_TrueRecords([] {
	if(const Handle<ShipWindow> window = Screen<ShipWindow>(); window && window->Window()->IsActive())
		window->ShowAgain();
});

} // namespace

void ShipWindow::Ship_ShipClick(Ref<PossessionShip> possessionShip)
{
	PlaySound();
	Manager_UI::Instance()->OpenPopup("ShipInfomation", Window());
	// The dock view must be open before the refresh, because ShowTab at its end frames and dresses
	// her there.
	Screen<DockView>()->Open(Window()->Find<RawImage>("Image_Dock"));
	Ship_ShipInfomationRefresh(possessionShip);
}

void ShipWindow::Ship_ShipInfomationRefresh(Ref<PossessionShip> possessionShip)
{
	ShowShip(possessionShip, Window()->Find("Group_Type/Overview"));
}

void ShipWindow::Ship_InfoDirection(bool isLeft)
{
	if(const Ref<PossessionShip> next = Neighbour(isLeft)) {
		PlaySound();
		ShowShip(next, RT_ShipType_Select);
	}
}

void ShipWindow::ShowAgain()
{
	// Found again by her id, since new records may hold her in another object. If she is gone, the
	// window stays as it was drawn.
	if(const Ref<PossessionShip> ship = FindShip(Ship().InstanceId))
		ShowShip(ship, RT_ShipType_Select);
}

Routine ShipWindow::Close()
{
	if(!Window()->IsActiveSelf())
		co_return;
	// Passes on just the Model of her dress. The dock view is closed after the fade has been
	// awaited, so that it lasts as long as the window is seen.
	Screen<DockView>()->Wear({.Model = DressOf(Ship()).Model});
	co_await Manager_UI::Instance()->UIObjEndPresentation(Window());
	Screen<DockView>()->Close();
}

void ShipWindow::ShowShip(Ref<PossessionShip> ship, Obj tab)
{
	Manager_UI &lobby = *Manager_UI::Instance();
	// Order matters: the calculation is renewed, then fetched by id, and both are in place before
	// anything below calls Ship(), Spec() or Neighbour().
	RecalculateShip(ship);
	lobby.Current_ShipData = ship;
	lobby.Current_ShipStatus = CalculationOf(ship->InstanceId);

	const Obj title = Find("Top/Group_Back");
	SetText(title, "Text_Window", LocalizationText(Spec().NameIndex));
	SetText(title, "Text_BuildingLevel", LevelText(ship->Level));
	Show(title, "Image_BuildingInfo", false);

	ShowBaseInfo();
	Show(Window(), "Group_Type/Modernization", !IsCarrier());
	for(const char *group : {"Group_Overview", "Group_Equipment", "Group_Customization"}) {
		Show(Window()->Find(group), "Image_Left", bool(Neighbour(true)));
		Show(Window()->Find(group), "Image_Right", bool(Neighbour(false)));
	}
	ShowTab(tab);
}

void ShipWindow::ShowBaseInfo() const
{
	const PossessionShip &ship = Ship();
	const Obj info = Window()->Find("Group_Overview/Group_BaseInfo");
	const int need = Nearest(Tables().ExpTable.Ship, ship.Level);
	SetText(info, "Text_ExpValue", OutOf(ship.Experience, need));
	SetFill(info, "Image_ExpFG", ship.Experience, need);
	// A need of 0 would divide by zero, so it counts as 0%. With 250 of 1000 points the text reads
	// 25%.
	SetText(info, "Text_ExpPerValue", Format(need == 0 ? 0 : float(ship.Experience) / float(need) * 100, "0.#") + "%");
	DrawLockPair(info, ship.isLock);

	ShowMarks(info, "", IsCarrier() ? 0 : Spec().Grade);
	SetText(info, "Text_Completeness", IsCarrier() ? "" : GetCompleteness(ship.Completeness),
	        GetCompletenessColor(ship.Completeness));
	SetText(info, "Text_Tier", IsCarrier() ? CarrierTier(ship.Grade) : "");
	Show(info, "Image_Active", CanRaiseCompleteness(ship));
	Show(info, "Image_Inactive", !IsCarrier() && !CanRaiseCompleteness(ship));
}

// --- Tabs

void ShipWindow::Ship_TypeClick(Obj Target)
{
	PlaySound();
	if(Target != RT_ShipType_Select)
		ShowTab(Target);
}

void ShipWindow::ShowTab(Obj tab)
{
	if(RT_ShipType_Select)
		DrawChoice(RT_ShipType_Select, false);
	DrawChoice(RT_ShipType_Select = tab, true);

	const std::string &name = tab->GetName();
	// The group follows from the name of the tab object: Overview gives Group_Overview, while
	// Equipment gives Group_CarrierEquipment for a carrier. Renaming a tab in the UI breaks this
	// and the branches below.
	const std::string shown = name == "Equipment" && IsCarrier() ? "Group_CarrierEquipment" : "Group_" + name;
	for(const char *group : kTabGroups)
		Show(Window(), group, group == shown);
	Screen<DockView>()->KeepInside(Window()->Find(shown + "/Frame"));

	Manager_UI &lobby = *Manager_UI::Instance();
	if(name == "Overview") {
		lobby.ResourceSetting("TestReport");
		Screen<DockView>()->Wear(DressOf(Ship()));
		Ship_OverviewRefresh();
	} else if(name == "Equipment") {
		lobby.ResourceSetting("");
		Screen<DockView>()->Wear(DressOf(Ship()));
		ForgetChosenSlots();
		Ship_EquipmentRefresh();
	} else if(name == "Modernization")
		Ship_ModernizationRefresh();
	else {
		lobby.ResourceSetting("SilverPaint_GoldPaint_Diamond");
		Screen<ShipDress>()->Begin();
	}
}

// --- The overview

void ShipWindow::Ship_OverviewRefresh()
{
	const O_CalculateShip &ship = *Manager_UI::Instance()->Current_ShipStatus;
	const Obj overview = Window()->Find("Group_Overview"), status = overview->Find("Group_Status");
	if(const Ref<SynergyStatus> &synergy = FindIndex(Tables().SynergyStatusList, Spec().SynergyIndex))
		SetPicture(overview, "Group_BaseInfo/Image_Synergy", "ui_synergy", synergy->Resource);
	ShowSlotSummary();
	ShowTactics();

	// What her fittings add shows beside every number.
	O_CalculateShip bare;
	// Built from index, level and completeness alone, she serves as the base for the score, the
	// bars and the table.
	bare.SetShipSpecOrigin(Ship().Index, Ship().Level, Ship().Completeness);
	SetPicture(status, "Image_TypeIcon", "ui_general", Spec().GetCategoryIcon());
	SetText(status, "Text_Type", GetShipCategory(Spec().Category));
	SetText(status, "Text_Score", Format(ship.m_BattleScore, "n0"));
	const int gain = ship.m_BattleScore - bare.m_BattleScore;
	// Format supplies the minus, so a loss gets a bare bracket. A gain of 300 reads (+300), and no
	// gain reads (+0), where ShowDifference would leave the text empty.
	SetText(status, "Text_UpScore", (gain < 0 ? "(" : "(+") + Format(gain, "n0") + ")");
	RaderChartRefresh(overview->Find("Group_RadarChart/RadarMesh"), kRadarSize, ship);
	ShowScoreBars(status, ship, &bare);
	Ship_DetailStatusSetting(overview->Find("Group_DetailStatus/Scroll View/Content"), bare, ship, true);
	FirstVisit::Tutorial("Tutorial_113");
}

// Apart from the overview's refresh because TacticsEditor::Apply calls it too, once other orders
// are in force.
void ShipWindow::ShowTactics()
{
	const Obj overview = Window()->Find("Group_Overview");
	Show(overview, "Image_Tactics", !IsCarrier());
	Show(overview, "Image_CVTactics", IsCarrier());
	if(!IsCarrier())
		SetText(overview, "Image_Tactics/Text", LocalizationText(OwnedTactics(Ship()).AppliedName()));
}

void ShipWindow::Ship_LockChange(bool isLock)
{
	PlaySound();
	Ship().isLock = isLock;
	ReplaceWrite(kShipLock, "TargetID", {{"TargetID", Ship().InstanceId}, {"isLock", isLock}});
	DrawLockPair(Window()->Find("Group_Overview/Group_BaseInfo"), isLock);
}

void ShipWindow::Ship_SynergyClick() { Manager_Playfab::Instance()->SynergySetting(-1, Spec().SynergyIndex); }
