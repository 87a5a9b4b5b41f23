/*
 * Runs the lab's screen: raising the levels of consumables, the aircraft research tree, the
 * analysis of a ship and the list of modules. A tap on a tab resets the choices and draws, while
 * changed records and items redraw the chosen tab and leave the choices alone. An analysis moves
 * from the ship picked in the list, to the ship set in the slot, to the one stored in the player's
 * lab data, which then takes precedence until the result is confirmed. Writes go out only after
 * the rules have accepted the change to the records.
 */
#include "facilities/production/manager_lab.h"

#include "backend/answer_views.h"
#include "backend/send_at_once.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "core/kit/on_tap.h"
#include "core/records/lookup.h"
#include "core/texts/texts.h"
#include "facilities/production/consumable_shelf.h"
#include "lobby/equipment/aircraft_research.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/module_popup.h"
#include "lobby/equipment/quick_info.h"
#include "lobby/frame/back_row.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/frame/lobby_dots.h"
#include "lobby/frame/prices.h"
#include "lobby/frame/window_clock.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "lobby/ships/ship_picker.h"
#include "rules/items.h"
#include "rules/workshops.h"
#include "specs/aircraft_spec.h"
#include "story/first_visit.h"

COMPONENT(Manager_Lab, RT_Lab)
HANDLERS(Manager_Lab, Lab_TypeClick, Lab_ConsumableClick, Lab_ConsumableLevelUp, Lab_AircraftNationClick,
         Lab_AnalysisTargetShipClick, Lab_AnalysisShipConfirm, Lab_AnalysisStart, Lab_AnalysisConfirm)

namespace {

constexpr int kTiers = 5, kPercentAStage = 20;
constexpr float kDim = 0.25f;
constexpr float kSpinnerTurn = 5; // degrees a second
// Read by the number of the chosen nation's button, so this order must match that of the buttons.
constexpr const char *kNations[] = {"US", "JP"};
// The first name finds the column on the screen, the second is the category looked for in the
// aircraft records.
constexpr std::pair<const char *, const char *> kColumns[] = {{"Fighter", "F"}, {"Torpedo", "T"}, {"Dive", "D"}};

Manager_Lab &Lab() { return *Screen<Manager_Lab>(); }
void Redraw() { Lab().ShowTab(); }

const FacilityScreen s_Lab("Lab", {.start = [] { Lab().Lab_Start(); },
                                   .end = [] { return Lab().Lab_EndPresentation(); },
                                   .root = [] { return Lab().RT_Lab; }});
const BackRow s_List(18, "AnalysisShipList", {.closes = "Popup_AnalysisShipList"});
const BackRow s_Question(54, "AnalysisConfirm", {.closes = "Popup_AnalysisConfirm", .topBar = false});
// A change in the ship list's bar runs the opening handler again, which sorts the ships and draws
// the picker anew.
const ItemChange s_Ships(Changed::ShipBar, "AnalysisShipList", [] { Lab().Lab_AnalysisTargetShipClick(); });
const ItemChange s_Modules(Changed::ModuleBar, "Lab", Redraw);
const ItemChange s_ModuleChange(Changed::Modules, "Lab", Redraw), s_Research(Changed::Research, "Lab", Redraw);
const TrueRecordsView s_TrueRecords([] {
	if(Screen<Manager_Lab>() && Lobby().CurrentWindow == "Lobby_Lab")
		Redraw();
});
const WindowClock s_Clock("Lobby_Lab", [] { Lab().ShowAnalysisTime(); });
// Whether the dot shows depends on the time as well as on the records. The check allows the lobby
// to ask while the lab's screen does not exist.
const LobbyDots s_Dots(
        [] {
	        if(Screen<Manager_Lab>())
		        Lab().ShowAnalysisDots();
        },
        LobbyDots::WithTime);

Color Lit(bool isLit) { return StaticFunction::White.WithAlpha(isLit ? 1 : kDim); }

// Returns the first match, or null when the nation has no such aircraft; the callers use null to
// hide a card and the connector before it. Grades count from one.
const O_AircraftSpecStatus *AircraftAt(const char *nation, const char *category, int grade)
{
	for(const Ref<O_AircraftSpecStatus> &type : Tables().AircraftSpecStatusList)
		if(type->Country == nation && type->Category == category && type->Grade == grade)
			return type.get();
	return nullptr;
}

bool Owns(const O_AircraftSpecStatus &type) { return FindIndex(Player().AircraftList, type.Index) != nullptr; }

// The connector between two tiers: lit as far as the research has come, with the button that leads on.
void Lab_AircraftResearchUISet(const Obj &connector, const O_AircraftSpecStatus &from, const O_AircraftSpecStatus &to)
{
	const auto &research = FindIndex(Player().BuildingData.LabData.AirCraftResearchDataList, to.Index);
	// There are three states. With neither research nor ownership, all is dim and the order button
	// shows, usable only if the earlier aircraft is owned. Under research, the upper line lights
	// and the progress shows. Once the next aircraft is owned, everything is lit and both signs
	// are gone, even if a research record remains.
	SetColor(connector, "Image_TopLine", Lit(Owns(to) || research));
	SetColor(connector, "Image_BottomLine", Lit(Owns(to)));
	SetColor(connector, "Image_BottomLine/Image_Arrow", Lit(Owns(to)));
	Show(connector, "Group_Order", !Owns(to) && !research);
	ShowFaces(connector->Find("Group_Order"), Owns(from));
	Show(connector, "Image_Research", !Owns(to) && research);
	// Progress is stored in stages of 20 percent, so a progress of 3 reads as 60.
	if(research)
		SetText(connector, "Image_Research/Text",
		        LocalizationText("UI_Menu_Lab_03_Research", research->ResearchProgress * kPercentAStage));
	// Both signs open the same research popup. The index is copied into the handler, which
	// outlives this call and its references.
	for(const char *button : {"Group_Order/Image_Active", "Image_Research"})
		OnTap(connector, button, [index = to.Index] { Lab().Lab_AircraftResearchClick(index); });
}

// `result` is empty until it may be told.
void ShowCandidates(const Obj &content, const PossessionShip &ship, const std::string &result)
{
	const Records<ModernizationStatus> modules = AnalysisCandidates(ship.Category);
	ShowMarks(content, "", int(modules.size()));
	for(const Obj &cell : content->Children()) {
		// Cells left over from a longer list remain as inactive children. Skipping them keeps the
		// cell's number within the modules, which are read by it without a check.
		if(!cell->IsActiveSelf())
			continue;
		const ModernizationStatus &module = *modules[size_t(NumberOf(cell))];
		SetPicture(cell, "Image_Icon", "ui_modernization", module.Resource);
		SetPicture(cell, "Image_Grade", "ui_modernization", "Line_" + Numbered(ship.Grade));
		Show(cell, "Image_ShipType", module.Equip != "All");
		if(module.Equip != "All")
			SetPicture(cell, "Image_ShipType", "ui_general", StaticFunction::GetShipCategoryImageName(module.Equip));
		SetText(cell, "Text_Name", LocalizationText(module.NameIndex));
		// The ship's grade counts from one and the module's values from zero, so a ship of grade 3
		// asks for entry 2.
		SetText(cell, "Text_Description",
		        StaticFunction::PartEffectDescription(module.Category, module.Type, module.ValueType,
		                                              Nearest(module.Grade, ship.Grade - 1)));
		// Once the result is told, every other candidate is covered. Without the first test, an
		// empty result would cover them all and so look like a finished analysis.
		Show(cell, "Image_Cover", !result.empty() && module.Index != result);
		Show(cell, "Image_isSelect", module.Index == result);
	}
}

} // namespace

void Manager_Lab::Lab_Start()
{
	OpenFacility("Lab", RT_Lab);
	Lab_TypeClick(RT_Lab->Find("Group_Type/Consumable"));
	StartRoutine(FadeInFacility(RT_Lab));
}

Routine Manager_Lab::Lab_EndPresentation()
{
	return FadeOutFacility(RT_Lab, {this, [this] { DropTab(RT_Lab, RT_Type_Select); }});
}

void Manager_Lab::Lab_TypeClick(Obj Target)
{
	// Answered before the tabs are switched, so the present tab and its choices stay as they are.
	if(Target->GetName() == "Potential") {
		PlaySound();
		return Toast("Text_WIP");
	}
	if(!SwitchTab(RT_Lab, RT_Type_Select, Target))
		return;
	// Each switch goes back to the first consumable and empties the analysis slot. An analysis
	// already under way is held in the player's records and is not affected.
	Choose(Lab_Consumable_Select, RT_Lab->Find("Group_Consumable/Scroll View/Content/00"));
	m_AnalysisShip.clear();
	// Aircraft leaves early because its own method must choose a nation before it can draw.
	// ShowTab skips that step, so a later redraw keeps the nation the player chose.
	if(Target->GetName() == "Aircraft")
		return Lab_AircraftRefresh();
	ShowTab();
	if(Target->GetName() == "Analysis")
		FirstVisit::Tutorial("Tutorial_121");
}

void Manager_Lab::ShowTab()
{
	// A redraw can be asked for while no tab is chosen; the empty name then matches none of the
	// branches.
	const std::string tab = RT_Type_Select ? RT_Type_Select->GetName() : "";
	if(tab == "Consumable") {
		Lobby().ResourceSetting("Prium_Lenium_Book");
		Lab_ConsumableRefresh();
		Lab_ConsumableInfoRefresh();
	} else if(tab == "Aircraft")
		Lab_AircraftResearchRefresh();
	else if(tab == "Analysis")
		Lab_AnalysisRefresh();
	else if(tab == "Modernization")
		Lab_ModernizationRefresh();
}

// --- Consumables

void Manager_Lab::Lab_ConsumableRefresh() const { ShowConsumables(RT_Lab->Find("Group_Consumable")); }

void Manager_Lab::Lab_ConsumableClick(Obj Target)
{
	PlaySound();
	if(Choose(Lab_Consumable_Select, Target))
		Lab_ConsumableInfoRefresh();
}

void Manager_Lab::Lab_ConsumableInfoRefresh() const
{
	const Obj group = RT_Lab->Find("Group_Consumable");
	const ConsumableStatus &consumable = ConsumableAt(Lab_Consumable_Select);
	// At the top level the next level equals the present one, so both columns read alike and the
	// comparison below keeps the button inactive. Otherwise level 2, for example, is shown beside
	// level 3.
	const int level = LevelOfConsumable(consumable.Index), next = level < kTopConsumableLevel ? level + 1 : level;
	SetPicture(group, "Image_Icon", "ui_material", consumable.ResourceIndex);
	SetText(group, "Text_Name", LocalizationText(consumable.Name));
	SetText(group, "Text_Before", LevelText(level));
	SetText(group, "Text_Before/Text_Effect", ConsumableEffect(consumable, level));
	SetText(group, "Text_After", LevelText(next));
	SetText(group, "Text_After/Text_Effect", ConsumableEffect(consumable, next));
	// ShowPrices must stand first: it draws the prices as well as answering, and with the operands
	// swapped it would be skipped at the top level.
	ShowFaces(group, ShowPrices(group, ConsumableLevelPrice(consumable)) && next > level);
}

void Manager_Lab::Lab_ConsumableLevelUp()
{
	const ConsumableStatus &consumable = ConsumableAt(Lab_Consumable_Select);
	// Taken before the level rises, so that the report names what was paid and not the price of
	// the level after it.
	const Price price = ConsumableLevelPrice(consumable);
	if(!RaiseConsumable(consumable.Index, WriteTime()))
		return;
	QueueWrite(kConsumableLevelWrite, {{"TargetIndex", consumable.Index}, {"StartTime", WriteTime()}});
	ReportSpending("Lab_ConsumableLevelup", price);
	PlaySound("Button_Purchase");
	Toast("UI_Menu_Lab_01_Notice");
	ShowTab();
}

// --- Aircraft

void Manager_Lab::Lab_AircraftRefresh()
{
	// The nation has to be chosen before the drawing, which reads the button's number without a
	// check.
	Choose(RT_AircraftNation_Select, RT_Lab->Find("Group_Aircraft/Group_Nation/00"));
	Lab_AircraftResearchRefresh();
	FirstVisit::Tutorial("Tutorial_120");
}

void Manager_Lab::Lab_AircraftResearchClick(const std::string &Index)
{
	Screen<AircraftResearch>()->Aircraft_ResearchRefresh(Index);
}

void Manager_Lab::Lab_AircraftNationClick(Obj Target)
{
	if(Choose(RT_AircraftNation_Select, Target))
		Lab_AircraftResearchRefresh();
}

void Manager_Lab::Lab_AircraftResearchRefresh()
{
	const char *nation = kNations[NumberOf(RT_AircraftNation_Select)];
	for(const auto &[name, category] : kColumns) {
		const Obj content = RT_Lab->Find("Group_Aircraft/Group_ScrollView/" + std::string(name) + "/Content");
		for(int tier = 0; tier < kTiers; tier++) {
			// Tiers count from zero and grades from one: tier 0 shows grade 1, and its connector
			// leads to grade 2. The last tier, 4, looks for grade 6, and where there is none its
			// connector, if it has one, is hidden.
			const O_AircraftSpecStatus *type = AircraftAt(nation, category, tier + 1),
			                           *next = AircraftAt(nation, category, tier + 2);
			const std::string card = Numbered(tier);
			Show(content, card, type);
			// Not every card needs a connector after it, hence the search that may come back
			// empty. One that exists is shown only when there is an aircraft at both ends.
			if(const Obj connector = content->TryFind(card + "_Research")) {
				connector->SetActive(type && next);
				if(type && next)
					Lab_AircraftResearchUISet(connector, *type, *next);
			}
			if(!type)
				continue;
			AircraftFrameSetting(content->Find(card), *type);
			Show(content, card + "/Image_Cover", !Owns(*type));
			OnTap(content, card, [index = type->Index] { Aircraft_SimpleInfomation(index); });
		}
	}
}

// --- Analysis

void Manager_Lab::Lab_AnalysisRefresh()
{
	const Obj group = RT_Lab->Find("Group_Analysis");
	const LabData &lab = Player().BuildingData.LabData;
	const bool isStarted = !lab.AnalysisShipID.empty();
	// The stored ship goes before the one merely set in the slot, which counts only while no
	// analysis has been started. Either may be missing, and the ship is then null.
	const Ref<PossessionShip> ship = FindShip(isStarted ? lab.AnalysisShipID : m_AnalysisShip);
	// Stays null until the analysis is done, and also if the named module is not found. Everything
	// below takes null as "not to be told yet", which keeps the candidates from giving the outcome
	// away.
	const Ref<ModernizationStatus> result =
	        IsAnalysisDone(WriteTime()) ? FindIndex(Tables().ModernizationStatusList, lab.AnalysisResultIndex) : nullptr;

	Show(group, "Group_Before/Image_Empty", !isStarted);
	Show(group, "Group_Before/ShipSlot", bool(ship));
	ShowFaces(group->Find("Group_Button"), ship && !isStarted);
	for(const char *line : {"Group_Button/Image_AfterLine", "Group_Button/Image_AfterLine/Image_Arrow"})
		SetColor(group, line, Lit(bool(result)));
	for(const char *sign : {"Group_After/Image_Empty/Image_Icon", "Group_After/Image_Empty/Image_Progress"})
		SetColor(group, sign, StaticFunction::White.WithAlpha(isStarted ? 1 : 0.5f));
	Show(group, "Group_After/Image_Empty", !result);
	Show(group, "Group_After/ModernizeSlot", bool(result));
	Show(group, "Group_After/Image_Confirm", bool(result));
	Show(group, "Group_Infomation/Text_Empty", !ship);
	Show(group, "Group_Infomation/Scroll View", bool(ship));
	if(result)
		ModernizeFrameSetting(group->Find("Group_After/ModernizeSlot"), *result, nullptr, lab.AnalysisRsultGrade);
	// Leaves before the lines below, which follow the ship's pointer.
	if(!ship)
		return SetText(group, "Group_Button/Image_Inactive/Image_Time/Text", LongClock(0));
	ShipFrameSetting(group->Find("Group_Before/ShipSlot"), *ship, true);
	Show(group, "Group_Before/ShipSlot/Image_Cover", isStarted);
	// This is the full duration for the ship's grade, shown on the button before the start. The
	// time remaining goes on the inactive face and is written by ShowAnalysisTime.
	SetText(group, "Group_Button/Image_Active/Image_Time/Text", LongClock(AnalysisSeconds(ship->Grade)));
	ShowCandidates(group->Find("Group_Infomation/Scroll View/Content"), *ship, result ? result->Index : "");
}

void Manager_Lab::Lab_AnalysisTargetShipClick()
{
	// A stored ship locks the slot: no other can be picked until its analysis has been confirmed.
	if(!Player().BuildingData.LabData.AnalysisShipID.empty())
		return;
	PlaySound();
	const Obj popup = Find("Popup_AnalysisShipList");
	Lobby().OpenPopup("AnalysisShipList", popup);
	ItemLists &lists = *Screen<ItemLists>();
	lists.ShipSort_UISet(popup->Find("Image_Popup/Bar"));
	lists.ShipSorting({.UnlockCheck = true, .NoFleet = true, .EmptyShip = true, .Dismantle = true});
	// The picker works on its own variable, so leaving the list without confirming does not change
	// the ship in the slot.
	ShowShipPicker(popup, m_PickedShip, SecondTap::Keeps);
}

void Manager_Lab::Lab_AnalysisShipConfirm()
{
	if(m_PickedShip.empty())
		return;
	m_AnalysisShip = m_PickedShip;
	Lab_AnalysisRefresh();
	Lobby().BackButton();
}

void Manager_Lab::Lab_AnalysisStart()
{
	if(m_AnalysisShip.empty())
		return;
	PlaySound();
	// The handler serves two presses. The first finds the question closed and only opens it; the
	// second comes while it is open and goes on to start the analysis.
	if(const Obj question = Find("Popup_AnalysisConfirm"); !question->IsActiveSelf())
		return Lobby().OpenPopup("AnalysisConfirm", question);
	// Emptied whether or not the start succeeds. After a success the stored ship takes over, and
	// once that is confirmed the slot is empty instead of showing the old ship again; after a
	// refusal the player has to pick anew.
	const std::string ship = std::exchange(m_AnalysisShip, "");
	if(StartAnalysis(ship, WriteTime()))
		QueueWrite(kAnalysisStartWrite, {{"TargetId", ship}, {"StartTime", WriteTime()}});
	Lab_AnalysisRefresh();
	Lobby().BackButton();
}

void Manager_Lab::Lab_AnalysisConfirm()
{
	if(!IsAnalysisDone(WriteTime()))
		return;
	PlaySound();
	// A refusal is reported as a lack of room. Nothing is sent and the tab stays as it was.
	if(!FinishAnalysis(WriteTime()))
		return Toast("UI_Menu_Lab_03_Analysis_Full_Notice");
	SendAtOnce(kAnalysisConfirmWrite, {{"EndTime", WriteTime()}});
	// The confirmed analysis no longer counts as waiting, so the dots are brought up to date here
	// together with the tab.
	ShowAnalysisDots();
	Lab_AnalysisRefresh();
}

// Once the time is up the tab is drawn again until the back end has named the result.
void Manager_Lab::ShowAnalysisTime()
{
	const LabData &lab = Player().BuildingData.LabData;
	const Obj group = RT_Lab->Find("Group_Analysis");
	// The clock runs for the whole lab window, so other tabs and an idle analysis are passed over
	// here.
	if(!group->IsActive() || lab.AnalysisShipID.empty())
		return;
	// Counts down from the end: an end 90 seconds ahead gives 90, and the value falls to zero and
	// below once it has passed.
	const double left = lab.AnalysisEndTime.SecondsSince(World::Get().Clock.UtcNow());
	SetText(group, "Group_Button/Image_Inactive/Image_Time/Text", LongClock(left));
	// Scaled by the frame's duration to keep the speed even: at 5 degrees a second, a frame of
	// 0.02 seconds turns the sign by 0.1 degrees.
	if(left > 0)
		group->Find("Group_After/Image_Empty/Image_Progress")->Rotate(kForward * (kSpinnerTurn * World::Get().Clock.Delta()));
	else if(!group->Find("Group_After/ModernizeSlot")->IsActiveSelf())
		Lab_AnalysisRefresh();
}

void Manager_Lab::ShowAnalysisDots() const
{
	const LabData &lab = Player().BuildingData.LabData;
	// The end time alone decides, so the dot can light before the result is known. The ship is
	// tested too, because a past end time without one would otherwise light it.
	const bool isOver = !lab.AnalysisShipID.empty() && lab.AnalysisEndTime <= WriteTime();
	Show(Lobby().RT_Lobby, "Group_Center/Lab/Image_RedDot", isOver);
	Show(RT_Lab, "Group_Type/Analysis/Image_RedDot", isOver);
}

// --- Modules

void Manager_Lab::Lab_ModernizationRefresh()
{
	const Obj group = RT_Lab->Find("Group_Modernization");
	ItemLists &lists = *Screen<ItemLists>();
	// The bar is set up first, then the list is sorted, and the drawing below shows what that
	// sorting left in SortModernizationList.
	lists.ModernizationSort_UISet(group->Find("Bar"));
	lists.ModernizationSort();
	// Counts all the modules the player holds against the room for them, not just those in the
	// sorted list.
	SetText(group, "Text_Limit", OutOf(int(Player().ModernizationList.size()), Player().PlayerData.ModernizationInventory));
	// The first function fills a cell from its module, the second answers a tap on it by opening
	// the module's popup.
	ShowRecords(
	        group->Find("ScrollView"), lists.SortModernizationList,
	        [](const Obj &cell, const ModernizationData &module) { ModernizeFrameSetting(cell, module); },
	        [](const Ref<ModernizationData> &module) { Screen<ModulePopup>()->Modernization_Click(module); });
}
