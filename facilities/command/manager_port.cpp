/*
 * Runs the port's tabs from one table that ties a button's name to the top bar's resources and to
 * the method that fills the page. A press passes the escorts' lock, stores the tab and lets
 * ShowTab look up its row. The refreshes for ships, carriers, aircraft and parts sort a list in
 * ItemLists and then draw it through ShowOwned, which remembers the rows to decide whether the
 * scroll place is kept. Static objects register the port as a facility, redraw it when items
 * change, and lead back to the escorts after an escort battle.
 */
#include "facilities/command/manager_port.h"

#include "backend/answer_views.h"
#include "backend/manager_playfab.h"
#include "battle/control/battle_partners.h"
#include "core/helpers/static_function.h"
#include "core/kit/elements.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"
#include "facilities/command/port_escorts.h"
#include "lobby/buildings/storage_purchase.h"
#include "lobby/equipment/aircraft_window.h"
#include "lobby/equipment/cards.h"
#include "lobby/equipment/item_change.h"
#include "lobby/equipment/material_popup.h"
#include "lobby/equipment/part_popup.h"
#include "lobby/frame/facility.h"
#include "lobby/frame/facility_screen.h"
#include "lobby/frame/lobby.h"
#include "lobby/ships/item_lists.h"
#include "lobby/ships/list_view.h"
#include "lobby/ships/ship_window.h"
#include "specs/aircraft_spec.h"

COMPONENT(Manager_Port, RT_Port)
HANDLERS(Manager_Port, Port_TypeClick, Port_ShipLimitPurchase, Port_PartLimitPurchase)

namespace {

constexpr const char *kEscortStage = "1-8"; // opens the escorts

Manager_Port &Port() { return *Screen<Manager_Port>(); }

struct Tab {
	const char *name, *resources;
	// Called on the port in ShowTab. The methods must stay public, since this table outside the
	// class takes their addresses.
	void (Manager_Port::*refresh)();
};
// The names must match the buttons under Group_Type. A button without a row here could be chosen,
// but ShowTab would draw nothing for it.
constexpr Tab kTabs[] = {{"Ship", "Diamond", &Manager_Port::Port_ShipRefresh},
                         {"Carrier", "Diamond", &Manager_Port::Port_CarrierRefresh},
                         {"Aircraft", "Diamond", &Manager_Port::Port_AircraftRefresh},
                         {"Part", "Diamond", &Manager_Port::Port_PartRefresh},
                         {"Material", "Diamond", &Manager_Port::Port_MaterialRefresh},
                         {"Escort", "Gold_Material_Diamond", &Manager_Port::Port_EscortRefresh}};

// The closings run one after the other: the aircraft window's begins only when the ship window's
// has finished.
Routine CloseWindows()
{
	co_await Screen<ShipWindow>()->Close();
	co_await Screen<AircraftWindow>()->Close();
}

const FacilityScreen s_Port("Port", {.start = [] { Port().Port_Start(); },
                                     .end = [] { return Port().Port_EndPresentation(); },
                                     .beforeHome = CloseWindows,
                                     .root = [] { return Port().RT_Port; }});

const BattleReturn s_AfterEscort({BattleType::Escort}, [](BattleType) -> Routine {
	Lobby().LobbyButtonClick("Port");
	// The input is free for a moment between the home's fade and the port's.
	co_await While([] { return Lobby().RT_Lobby->IsActive(); });
	// One frame more carries the routine over that moment, so that the next wait meets the port's
	// own lock instead of passing too early.
	co_await NextFrame();
	co_await While([] { return Lobby().IsInputLocked(); });
	// Pressed last, because Port_Start chooses the ship or carrier tab itself and would replace an
	// earlier choice.
	Port().Port_TypeClick(Port().RT_Port->Find("Group_Type/Escort"));
});

// These call one refresh directly and not ShowTab, so the chosen tab and the top bar stay as they
// are.
const ItemChange s_Ships(Changed::ShipBar, "Port", [] { Port().Port_ShipRefresh(); });
const ItemChange s_Carriers(Changed::CarrierBar, "Port", [] { Port().Port_CarrierRefresh(); });
const ItemChange s_Aircraft(Changed::AircraftBar, "Port", [] { Port().Port_AircraftRefresh(); });
const ItemChange s_Parts(Changed::PartBar, "Port", [] { Port().Port_PartRefresh(); });
const ItemChange s_PartChange(Changed::Parts, "Port", [] { Port().Port_PartRefresh(); });
// Materials are not sorted through ItemLists, so redrawing the rows where they are is enough.
const ItemChange s_MaterialChange(Changed::Materials, "Port",
                                  [] { RedrawList(Port().RT_Port->Find("Group_Material/ScrollView")); });

// A window above it has the sorted lists to itself, and redraws the port when it closes.
const TrueRecordsView s_TrueRecords([] {
	if(Screen<Manager_Port>() && Lobby().CurrentWindow == "Lobby_Port")
		Port().ShowTab();
});

// Asks for the count under BattleFront(1-8). One is enough to open the tab.
bool AreEscortsOpen() { return Player().AnalyticsStatus.Get(std::string("BattleFront(") + kEscortStage + ")") >= 1; }

// A list whose rows are still the same keeps its place, so that a look at one item loses none.
template<class T, class Draw, class Tap>
void ShowOwned(const Obj &view, const std::vector<Ref<T>> &records, Draw draw, Tap tap)
{
	// The addresses are only compared. A record replaced by a new object counts as another row,
	// even if its contents are equal.
	std::vector<const void *> rows;
	for(const Ref<T> &record : records)
		rows.push_back(record.get());
	const Handle<RecyclingList> list = view->Get<RecyclingList>();
	// Read before the list is filled anew, as that may move it.
	const Vec2 place = list->GetNormalisedPosition();
	ShowRecords(view, records, draw, tap);
	// Stores the new rows and compares the old ones in one step, under the name of the list's
	// group, such as Group_Ship. The same rows in the same order get their place back; after a new
	// sort or a sale the list stays where ShowRecords leaves it. The rows are copied in, not
	// moved, because they are compared afterwards.
	if(std::exchange(Port().m_ShownRows[view->GetParent()->GetName()], rows) == rows)
		list->SetNormalisedPosition(place);
}

void OpenShip(const Ref<PossessionShip> &ship) { Screen<ShipWindow>()->Ship_ShipClick(ship); }

} // namespace

void Manager_Port::Port_Start()
{
	OpenFacility("Port", RT_Port);
	// Forgets the last visit's rows, so that a list with items does not return to its old place on
	// a new opening.
	m_ShownRows.clear();
	// The tab is still chosen from the last visit. Without the drop, pressing the same one below
	// could count as no change, and nothing would be drawn.
	DropTab(RT_Port, RT_Port_TypeSelect);
	DrawTab(RT_Port->Find("Group_Type/Escort"), AreEscortsOpen() ? TabLook::Unselected : TabLook::Locked);
	Port_TypeClick(RT_Port->Find(Player().CarrierList.empty() ? "Group_Type/Ship" : "Group_Type/Carrier"));
	StartRoutine(FadeInFacility(RT_Port));
}

Routine Manager_Port::Port_EndPresentation() { return FadeOutFacility(RT_Port); }

void Manager_Port::Port_TypeClick(Obj Target)
{
	// The lock is tested at the press, whatever the button looks like, and a refusal leaves the
	// chosen tab alone. Unlike the naval command, the port draws only if SwitchTab returns true.
	if(Target->GetName() == "Escort" && !AreEscortsOpen()) {
		PlaySound();
		Toast("UI_Menu_Unlock_FrontLineCleared", kEscortStage);
	} else if(SwitchTab(RT_Port, RT_Port_TypeSelect, Target))
		ShowTab();
}

void Manager_Port::ShowTab()
{
	// Needs a chosen tab. The names in the table differ, so at most one row matches.
	for(const Tab &tab : kTabs)
		if(RT_Port_TypeSelect->GetName() == tab.name) {
			Lobby().ResourceSetting(tab.resources);
			(this->*tab.refresh)();
		}
}

void Manager_Port::Port_ShipRefresh()
{
	ItemLists &lists = *Screen<ItemLists>();
	const Obj group = RT_Port->Find("Group_Ship");
	lists.ShipSort_UISet(group->Find("Bar"));
	// Fills SortShipList, so it has to run before the list is drawn. The other sorted tabs keep
	// the same order of bar, sort and draw.
	lists.ShipSorting();
	ShowOwned(
	        group->Find("ScrollView"), lists.SortShipList,
	        [](const Obj &cell, const PossessionShip &ship) { ShipFrameSetting(cell, ship, true); }, OpenShip);
	ShowStorage(group->Find("Image_LimitPurchase"), "Ship");
}

void Manager_Port::Port_CarrierRefresh()
{
	ItemLists &lists = *Screen<ItemLists>();
	lists.CarrierSort_UISet(RT_Port->Find("Group_Carrier/Bar"));
	lists.CarrierSorting();
	ShowOwned(
	        RT_Port->Find("Group_Carrier/ScrollView"), lists.SortCarrierList,
	        [](const Obj &cell, const PossessionShip &carrier) { CarrierFrameSetting(cell, carrier, true); }, OpenShip);
}

void Manager_Port::Port_AircraftRefresh()
{
	ItemLists &lists = *Screen<ItemLists>();
	lists.AircraftSort_UISet(RT_Port->Find("Group_Aircraft/Bar"));
	lists.AircraftSorting();
	// The rows are aircraft types, and a tap hands the window the type itself, where ships and
	// parts hand over their reference.
	ShowOwned(RT_Port->Find("Group_Aircraft/ScrollView"), lists.SortAircraftList, AircraftFrameSetting,
	          [](const Ref<O_AircraftSpecStatus> &type) { Screen<AircraftWindow>()->Aircraft_AircraftClick(*type); });
}

void Manager_Port::Port_PartRefresh()
{
	ItemLists &lists = *Screen<ItemLists>();
	const Obj group = RT_Port->Find("Group_Part");
	lists.PartSort_UISet(group->Find("Bar"));
	lists.PartSorting();
	ShowOwned(
	        group->Find("ScrollView"), lists.SortPartList,
	        [](const Obj &cell, const PossessionPart &part) { PartFrameSetting(cell, part); },
	        [](const Ref<PossessionPart> &part) { Screen<PartPopup>()->Part_PartClick(part); });
	ShowStorage(group->Find("Image_LimitPurchase"), "Part");
}

void Manager_Port::Port_MaterialRefresh()
{
	// Drawn straight from the player's records in their stored order, with no bar and no sort.
	ShowOwned(
	        RT_Port->Find("Group_Material/ScrollView"), Player().MaterialList,
	        [](const Obj &cell, const MaterialData &stack) { MaterialFrameSetting(cell, stack); },
	        [](const Ref<MaterialData> &stack) { Screen<MaterialPopup>()->Material_MaterialClick(*stack); });
}

void Manager_Port::Port_EscortRefresh() { Screen<PortEscorts>()->Port_EscortRefresh(); }

void Manager_Port::Port_ShipLimitPurchase() { OfferStorage("Ship"); }

void Manager_Port::Port_PartLimitPurchase() { OfferStorage("Part"); }
